#include "game/world/builders/BusAccessories.h"

#include "engine/assets/Resources.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/BusParts.h"

namespace world {

using engine::Color;
using engine::Material;
using engine::Matrix4x4;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int town = static_cast<int>(AccessorySlot::Town);
constexpr int chrome = static_cast<int>(AccessorySlot::Chrome);

std::shared_ptr<Material> GetChrome() {
    static const auto material = [] {
        auto made = Material::Create("lit", "Chrome");
        made->values.SetColor("_Color", Color::FromHex(0x9A9DA2));
        made->values.SetFloat("_Smoothness", 0.94f);
        made->values.SetFloat("_Reflectivity", 0.62f);
        return made;
    }();
    return material;
}

Matrix4x4 Place(Vector3 position, Vector3 turn) {
    return Matrix4x4::Trs(position, Quaternion::Euler(turn), Vector3::One());
}

void AddPipe(MeshData& mesh, const std::vector<Vector3>& path, float radius, Color color = Color::White(),
             int slot = chrome) {
    const float radii[] = {radius};
    mesh.AddTube(path, radii, 10, color, slot);
}

// A lamp in a chrome bowl that looks up.
MeshData BuildSpotLamp(float radius, std::uint32_t light) {
    static constexpr Vector2 bowl[] = {{0.25f, -0.90f}, {0.80f, -0.60f}, {1.05f, 0.10f}, {0.95f, 0.22f}};
    static constexpr Vector2 lens[] = {{0.95f, 0.14f}, {0.60f, 0.30f}, {0.0f, 0.36f}};
    const auto scaled = [radius](auto& profile) {
        std::vector<Vector2> points;
        for (Vector2 point : profile) {
            points.push_back(point * radius);
        }
        return points;
    };
    MeshData lamp;
    lamp.AddLathe({}, scaled(bowl), 18, Color::White(), chrome);
    lamp.AddLathe({}, scaled(lens), 18, Coat(Surface::Lamplight, Color::FromHex(light)), town);
    return lamp;
}

constexpr std::uint32_t amber = 0xFFA22A;
constexpr std::uint32_t warmWhite = 0xFFEBC0;

} // namespace

// --- Wheels ---

static void AddHub(MeshData& flat) {
    static constexpr Vector2 hub[] = {{0.105f, 0.0f}, {0.105f, 0.05f}, {0.085f, 0.075f}, {0.045f, 0.085f}, {0, 0.088f}};
    flat.AddLathe({}, hub, 24, Color::White(), chrome);
}

static void AddNuts(MeshData& flat) {
    constexpr int nuts = 10;
    for (int nut = 0; nut < nuts; ++nut) {
        const float angle = 2 * engine::pi * static_cast<float>(nut) / nuts;
        flat.AddCylinder({std::cos(angle) * 0.145f, 0.015f, std::sin(angle) * 0.145f}, 0.017f, 0.009f, 0.055f, 6,
                         Color::White(), chrome);
    }
}

MeshData BuildRimCover(int style) {
    MeshData flat; // turned about y; up is outwards
    static constexpr Vector2 ring[] = {
        {0.232f, 0.0f}, {0.240f, 0.030f}, {0.272f, 0.052f}, {0.300f, 0.035f}, {0.292f, 0.0f}};
    flat.AddLathe({}, ring, 32, Color::White(), chrome);
    if (style == 1) { // a cap with its nuts
        static constexpr Vector2 cap[] = {{0.238f, 0.012f}, {0.20f, 0.030f}, {0.15f, 0.020f}, {0.10f, 0.022f}};
        flat.AddLathe({}, cap, 32, Color::White(), chrome);
        AddNuts(flat);
    } else if (style == 2) { // spokes before a dark drum
        flat.AddCylinder({0, -0.01f, 0}, 0.24f, 0.24f, 0.012f, 24, Coat(Surface::Metal, Color::FromHex(0x121316)),
                         town);
        for (int spoke = 0; spoke < 8; ++spoke) {
            MeshData one;
            one.AddBevelledBox({0.165f, 0.030f, 0}, {0.15f, 0.026f, 0.052f}, 0.010f, Color::White(), chrome);
            flat.Append(one, Place({}, {0, 45.0f * static_cast<float>(spoke), 0}));
        }
    } else { // painted, in a white tyre wall
        static constexpr Vector2 disc[] = {{0.238f, 0.012f}, {0.19f, 0.026f}, {0.14f, 0.014f}, {0.10f, 0.018f}};
        static constexpr Vector2 wall[] = {{0.440f, 0.022f}, {0.425f, 0.0275f}, {0.325f, 0.0275f}, {0.300f, 0.012f}};
        flat.AddLathe({}, disc, 32, Coat(Surface::Metal, Color::FromHex(0xB3261E)), town);
        flat.AddLathe({}, wall, 32, Coat(Surface::Plaster, Color::FromHex(0xECE6D6)), town);
        AddNuts(flat);
    }
    AddHub(flat);
    MeshData turned;
    turned.Append(flat, Place({0.022f, 0, 0}, {0, 0, -90}));
    return turned;
}

// --- Outside ---

// An arch of pipe with round corners, whose feet reach back to the bumper.
static std::vector<Vector3> GetHoop(float low, float high, float half, float z) {
    constexpr float bend = 0.16f;
    constexpr int steps = 6;
    std::vector<Vector3> path{{-half, low, z - 0.22f}, {-half, low, z}};
    const auto addCorner = [&](float x, float from) {
        for (int step = 0; step <= steps; ++step) {
            const float angle = from - 0.5f * engine::pi * static_cast<float>(step) / steps;
            path.push_back({x + bend * std::cos(angle), high - bend + bend * std::sin(angle), z});
        }
    };
    addCorner(-half + bend, engine::pi);
    addCorner(half - bend, engine::pi * 0.5f);
    path.insert(path.end(), {{half, low, z}, {half, low, z - 0.22f}});
    return path;
}

MeshData BuildBumperGuard(bool isChrome) {
    const int slot = isChrome ? chrome : town;
    const Color color = isChrome ? Color::White() : Coat(Surface::Metal, Color::FromHex(0x17181B));
    constexpr float z = 0.05f; // close to the bumper: that is what touches others
    MeshData guard;
    AddPipe(guard, GetHoop(-0.02f, 0.68f, 0.78f, z), 0.036f, color, slot);
    AddPipe(guard, {{-1.16f, 0.02f, z - 0.20f}, {-1.10f, 0.02f, z}, {1.10f, 0.02f, z}, {1.16f, 0.02f, z - 0.20f}},
            0.040f, color, slot);
    AddPipe(guard, {{-0.78f, 0.20f, z}, {0.78f, 0.20f, z}}, 0.022f, color, slot);
    for (float x : {-0.30f, 0.30f}) {
        AddPipe(guard, {{x, 0.02f, z}, {x, 0.68f, z}}, 0.022f, color, slot);
    }
    for (float side : {-1.0f, 1.0f}) { // for fog
        guard.Append(BuildSpotLamp(0.10f, amber), Place({side * 0.98f, 0.16f, z + 0.02f}, {90, 0, 0}));
    }
    return guard;
}

MeshData BuildRoofLamps() {
    MeshData roof;
    AddPipe(roof, {{-0.96f, -0.10f, 0}, {-0.90f, 0.08f, 0}, {0.90f, 0.08f, 0}, {0.96f, -0.10f, 0}}, 0.022f);
    for (int i = 0; i < 5; ++i) {
        const float x = -0.72f + 0.36f * static_cast<float>(i);
        roof.Append(BuildSpotLamp(0.105f, i % 2 == 0 ? warmWhite : amber), Place({x, 0.19f, 0.04f}, {84, 0, 0}));
    }
    static constexpr Vector2 horn[] = {{0.018f, 0.0f}, {0.024f, 0.36f}, {0.05f, 0.50f}, {0.10f, 0.56f}, {0, 0.50f}};
    for (float x : {-0.20f, 0.20f}) {
        MeshData one;
        one.AddLathe({}, horn, 18, Color::White(), chrome);
        roof.Append(one, Place({x, 0.12f, -0.80f}, {88, 0, 0}));
    }
    return roof;
}

static void AddTrunk(MeshData& mesh, const LuggagePiece& trunk) {
    const Vector3 middle = trunk.place + Vector3{0, trunk.size.y * 0.5f, 0};
    mesh.AddBevelledBox(middle, trunk.size, 0.04f, Coat(Surface::Metal, trunk.color), town);
    for (float share : {-0.3f, 0.3f}) { // straps
        mesh.AddBox(middle + Vector3{0, 0, trunk.size.z * share}, trunk.size * Vector3{1.01f, 1.02f, 0.06f},
                    Coat(Surface::Metal, Color::FromHex(0xC99A3E)), town);
    }
}

// Of bedding or cloth, across the roof.
static void AddRoll(MeshData& mesh, const LuggagePiece& roll) {
    static constexpr Vector2 profile[] = {{0.0f, -0.5f}, {0.9f, -0.5f}, {1.0f, -0.33f},
                                          {1.0f, 0.33f}, {0.9f, 0.5f},  {0.0f, 0.5f}};
    MeshData upright; // of width and height 1
    upright.AddLathe({}, profile, 16, Coat(Surface::Plaster, roll.color), town);
    const Vector3 middle = roll.place + Vector3{0, roll.size.y * 0.5f, 0};
    mesh.Append(upright, Matrix4x4::Trs(middle, Quaternion::Euler(0, 0, 90),
                                        {roll.size.y * 0.5f, roll.size.x, roll.size.z * 0.5f}));
}

static constexpr LuggagePiece usualLuggage[] = {
    {LuggageKind::Trunk, {-0.30f, 0, -1.14f}, {0.95f, 0.42f, 0.72f}, Color::FromHex(0x1F6F8F)},
    {LuggageKind::Trunk, {0.28f, 0, -1.99f}, {0.85f, 0.50f, 0.80f}, Color::FromHex(0xB4321E)},
    {LuggageKind::Trunk, {-0.25f, 0, -2.84f}, {1.00f, 0.38f, 0.70f}, Color::FromHex(0x3A6B3C)},
    {LuggageKind::Roll, {0.1f, 0, -3.40f}, {1.2f, 0.38f, 0.38f}, Color::FromHex(0xE2B34A)}};

MeshData BuildRoofCarrier(std::span<const LuggagePiece> luggage) {
    constexpr float half = 0.86f;
    constexpr float front = -0.64f;
    constexpr float length = 3.0f;
    constexpr float high = 0.34f;
    constexpr float low = 0.16f;
    constexpr float back = front - length;
    MeshData rack;
    for (float side : {-half, half}) {
        for (float rise : {low, high}) {
            AddPipe(rack, {{side, rise, back}, {side, rise, front}}, 0.016f);
        }
        for (int post = 0; post <= 5; ++post) {
            const float z = back + length * static_cast<float>(post) / 5;
            AddPipe(rack, {{side, -0.06f, z}, {side, high, z}}, 0.016f);
        }
    }
    for (float z : {back, front}) {
        for (float rise : {low, high}) {
            AddPipe(rack, {{-half, rise, z}, {half, rise, z}}, 0.016f);
        }
    }
    for (const LuggagePiece& piece : luggage) {
        piece.kind == LuggageKind::Trunk ? AddTrunk(rack, piece) : AddRoll(rack, piece);
    }
    return rack;
}

// Over the housing, which keeps its pane on the driver's side.
MeshData BuildMirrorCap(bool hasTassels) {
    MeshData cap;
    const Vector3 size{mirrorSize.x + 0.065f, mirrorSize.y + 0.065f, 0.07f};
    cap.AddBevelledBox({0, 0, 0.024f}, size, 0.025f, Color::White(), chrome);
    if (!hasTassels) {
        return cap;
    }
    const Color colors[] = {Coat(Surface::Plaster, Color::FromHex(0xC2182E)),
                            Coat(Surface::Plaster, Color::FromHex(0xFFC21E)),
                            Coat(Surface::Plaster, Color::FromHex(0x1E7A46))};
    static constexpr Vector2 tassel[] = {
        {0.022f, -0.30f}, {0.018f, -0.12f}, {0.010f, -0.08f}, {0.018f, -0.05f}, {0.006f, 0.0f}};
    for (int i = 0; i < 3; ++i) {
        cap.AddLathe({0.07f * static_cast<float>(i - 1), -0.5f * size.y, 0.02f}, tassel, 8, colors[i], town);
    }
    return cap;
}

// --- Templates ---

static void Hang(engine::SceneObject& root, MeshData mesh, bool castsShadow) {
    mesh.submeshes.resize(2);
    LaySurfaces(mesh);
    auto& renderer = root.AddComponent<engine::MeshRenderer>();
    if (mesh.submeshes[town].empty()) {
        renderer.materials = {GetChrome()};
        mesh.submeshes.erase(mesh.submeshes.begin());
    } else if (mesh.submeshes[chrome].empty()) {
        renderer.materials = {GetTownMaterial()};
        mesh.submeshes.pop_back();
    } else {
        renderer.materials = {GetTownMaterial(), GetChrome()};
    }
    renderer.mesh = engine::Mesh::Create(std::move(mesh), root.GetName());
    renderer.shadowCasting = castsShadow ? engine::ShadowCasting::On : engine::ShadowCasting::Off;
}

static void Register(const char* name, std::function<MeshData()> build, bool castsShadow) {
    engine::Resources::RegisterTemplate(
        std::string("Bus Parts/") + name,
        [build = std::move(build), castsShadow](engine::SceneObject& root) { Hang(root, build(), castsShadow); });
}

void AddRoofCarrier(engine::SceneObject& root, std::span<const LuggagePiece> luggage) {
    Hang(root, BuildRoofCarrier(luggage), true);
}

void RegisterBusAccessories() {
    for (int style = 1; style <= 3; ++style) {
        const std::string name = "Tyres/Type" + std::to_string(style);
        Register(name.c_str(), [style] { return BuildRimCover(style); }, false); // in the shade of the tyre
    }
    Register("Front_Guard/Type1", [] { return BuildBumperGuard(true); }, true);
    Register("Front_Guard/Type2", [] { return BuildBumperGuard(false); }, true);
    Register("Front_Top_Carrier/Type1", &BuildRoofLamps, true);
    Register("Front_Top_Carrier/Type2", [] { return BuildRoofCarrier(usualLuggage); }, true);
    Register("Mirror/Type1", [] { return BuildMirrorCap(false); }, true);
    Register("Mirror/Type2", [] { return BuildMirrorCap(true); }, true);
    const std::pair<const char*, MeshData (*)()> trinkets[] = {{"FlowerGarland/Type1", &BuildGarland},
                                                               {"Ganesh/Type1", &BuildShrine},
                                                               {"Lemon_And_Chilli/Type1", &BuildLemonAndChillies},
                                                               {"Evil_Eye/Type1", &BuildAmulet},
                                                               {"HangingFlower/Type1", &BuildFlowerStrings},
                                                               {"Clock/Type1", &BuildTableClock},
                                                               {"Photoframe/Type1", &BuildPhotoFrame},
                                                               {"Fan/Type1", &BuildTableFan},
                                                               {"AudioJukeBox/Type1", &BuildJukeBox}};
    for (const auto& [name, build] : trinkets) {
        Register(name, build, false);
    }
}

} // namespace world
