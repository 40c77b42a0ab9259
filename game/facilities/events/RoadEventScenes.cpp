#include "game/facilities/events/RoadEventScenes.h"

#include "engine/assets/Resources.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Synthesis.h"
#include "engine/physics/Collider.h"
#include "game/facilities/events/HazardLights.h"
#include "game/facilities/events/PoliceProtest.h"
#include "game/facilities/events/PoliceSirenEmission.h"
#include "game/facilities/stops/Lettering.h"
#include "game/foundation/Layers.h"
#include "game/people/figures/Residents.h"
#include "game/traffic/graph/WaypointBlocker.h"
#include "game/traffic/tiles/SignalHead.h"
#include "game/world/GivesWay.h"
#include "game/world/builders/Mason.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/PropParts.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/dressing/TextureOffsetAnimator.h"
#include "game/world/vehicles/RoadVehicles.h"
#include "game/world/vehicles/VehicleClasses.h"

using namespace engine;
using people::Figure;
using world::ModelAsset;
using world::VehicleKind;

namespace facilities {

namespace {

constexpr float barrierWidth = 2.07f; // metres, with the gap to the next one

world::Model BuildCone() {
    static constexpr Vector2 lower[] = {{0.0f, 0.04f}, {0.15f, 0.04f}, {0.115f, 0.28f}};
    static constexpr Vector2 band[] = {{0.115f, 0.28f}, {0.08f, 0.48f}};
    static constexpr Vector2 upper[] = {{0.08f, 0.48f}, {0.03f, 0.74f}, {0.0f, 0.75f}};
    const Color orange = world::Coat(world::Surface::Metal, Color::FromHex(0xF0531C));
    world::Mason mason;
    mason.AddBox({0, 0.02f, 0}, {0.42f, 0.04f, 0.42f}, world::Coat(world::Surface::Metal, Color::FromHex(0x2B2C30)));
    mason.AddLathe({}, lower, orange);
    mason.AddLathe({}, band, world::Coat(world::Surface::Metal, Color::FromHex(0xF4F1E8)));
    mason.AddLathe({}, upper, orange);
    mason.AddCollider({0, 0.38f, 0}, {0.36f, 0.75f, 0.36f});
    return mason.Finish();
}

const Color white = world::Coat(world::Surface::Metal, Color::FromHex(0xF4F1E8));
const Color blue = world::Coat(world::Surface::Metal, Color::FromHex(0x1D3F86));
const Color red = world::Coat(world::Surface::Metal, Color::FromHex(0xB8281E));

// Where a policeman sits when it rains. Its window looks at the road, which is on its right.
world::Model BuildPolicePost() {
    constexpr float half = 0.85f, height = 2.3f;
    world::Mason mason;
    mason.AddBox({0, 0.08f, 0}, {2.0f, 0.16f, 2.0f}, world::Coat(world::Surface::Concrete));
    mason.AddBox({0, 0.42f, 0}, {2 * half, 0.52f, 2 * half}, blue);
    mason.AddBox({0, 0.74f, 0}, {2 * half + 0.02f, 0.12f, 2 * half + 0.02f}, red);
    mason.AddBox({0, 0.92f, 0}, {2 * half, 0.24f, 2 * half}, white);
    for (const float x : {-1.0f, 1.0f}) {
        for (const float z : {-1.0f, 1.0f}) {
            mason.AddBox({x * (half - 0.06f), 1.6f, z * (half - 0.06f)}, {0.12f, 1.2f, 0.12f}, white);
        }
    }
    mason.AddBox({-half + 0.04f, 1.6f, 0}, {0.06f, 1.2f, 2 * half - 0.2f}, white);
    mason.AddBox({0, height, 0}, {2.3f, 0.16f, 2.3f}, blue);
    mason.AddBox({0, height - 0.1f, 0}, {2.1f, 0.06f, 2.1f}, white);
    mason.AddBox({0, height - 0.16f, 0}, {0.9f, 0.06f, 0.12f}, world::Coat(world::Surface::Lamplight));
    mason.AddCollider({0, 1.2f, 0}, {2 * half, 2.4f, 2 * half});
    return mason.Finish();
}

world::Model BuildPoliceBoard() {
    world::Mason mason;
    mason.AddBox({0, 0, 0}, {1.9f, 0.46f, 0.06f}, blue);
    mason.AddBox({0, 0.25f, 0}, {1.9f, 0.05f, 0.07f}, white);
    mason.AddBox({0, -0.25f, 0}, {1.9f, 0.05f, 0.07f}, red);
    return mason.Finish();
}

// Yellow, with arrows to the free lane. Its face looks back at those who come.
world::Model BuildDiversionSign() {
    constexpr float middle = 1.55f, half = 0.62f;
    const Color yellow = world::Coat(world::Surface::Metal, Color::FromHex(0xF5C518));
    const Color dark = world::Coat(world::Surface::Metal, Color::FromHex(0x1E2124));
    world::Mason mason;
    for (const float side : {-0.5f, 0.5f}) {
        mason.AddBox({side, 0.65f, 0.04f}, {0.05f, 1.3f, 0.05f}, dark, world::Detail::Middle, BoxSides::around);
        mason.AddBox({side, 0.04f, 0.04f}, {0.08f, 0.08f, 0.8f}, dark);
    }
    mason.AddBox({0, middle, 0}, {2 * half, 0.72f, 0.04f}, yellow, world::Detail::Far);
    for (const float left : {-0.5f, -0.14f, 0.22f}) { // three arrowheads
        for (const float way : {-1.0f, 1.0f}) {
            const Vector3 tail{left, middle + way * 0.24f, -0.025f}, tip{left + 0.2f, middle, -0.025f};
            const Vector3 thick{0.13f, 0, 0};
            mason.AddSheet({tail, tip, tip + thick, tail + thick}, dark);
        }
    }
    mason.AddCollider({0, 0.95f, 0}, {2 * half, 1.9f, 0.2f});
    return mason.Finish();
}

// What was dug out of the road.
world::Model BuildGravelHeap() {
    static constexpr Vector2 side[] = {{1.25f, -0.02f}, {1.0f, 0.16f}, {0.6f, 0.5f}, {0.25f, 0.7f}, {0, 0.74f}};
    world::Mason mason;
    mason.AddLathe({}, side, world::Coat(world::Surface::Soil, Color::FromHex(0xC9B9A2)), world::Detail::Far);
    mason.AddLathe({-0.2f, 0, 1.5f}, std::span(side).subspan(1),
                   world::Coat(world::Surface::Soil, Color::FromHex(0xB5A48C)));
    mason.AddCollider({0, 0.3f, 0.7f}, {1.6f, 0.6f, 2.6f});
    return mason.Finish();
}

world::Model BuildWarningTriangle() {
    const Color red = world::Coat(world::Surface::Metal, Color::FromHex(0xE0281C));
    world::Mason mason;
    const Vector3 corners[] = {{-0.28f, 0.06f, 0}, {0, 0.54f, 0}, {0.28f, 0.06f, 0}};
    for (std::size_t i = 0; i < 3; ++i) {
        world::AddRod(mason, corners[i], corners[(i + 1) % 3], 0.035f, red);
    }
    mason.AddBox({0, 0.02f, 0}, {0.5f, 0.04f, 0.22f}, red);
    mason.AddCollider({0, 0.25f, 0}, {0.5f, 0.5f, 0.2f});
    return mason.Finish();
}

// Four arrows of amber lamps on black, seen from the front.
std::shared_ptr<engine::Material> MakeArrowMaterial() {
    constexpr int width = 128, height = 32;
    auto picture = engine::Picture::Filled(width, height, Color::FromHex(0x0C0C0C));
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const int fromMiddle = std::abs(y - height / 2), tip = x % 32 + fromMiddle;
            const bool isLamp = tip >= 16 && tip < 26 && x / 32 % 2 == 0 && x % 4 != 0 && y % 4 != 0;
            if (isLamp) {
                picture.SetPixel(x, y, Color::FromHex(0xFFB020));
            }
        }
    }
    std::shared_ptr<engine::Material> material = engine::Material::Create("unlit", "Arrow Board");
    material->castsShadow = false;
    material->values.SetTexture("_MainTex", engine::Texture::FromPicture(std::move(picture)));
    return material;
}

// Puts one event together, slot by slot. Places are in metres from the slot: x to the right, z along the traffic.
class Stage {
public:
    explicit Stage(SceneObject& root) : _root(root), _layout(root.AddComponent<RoadEventLayout>()) {}

    SceneObject& AddSlot(RoadEventSlot slot) {
        SceneObject& place = _root.AddChild(std::string(ToText(slot)));
        place.SetLocalPosition(straightSlots[static_cast<std::size_t>(slot)]);
        _layout._slots.push_back({slot, &place, {&place}});
        return place;
    }

    // Closes the lane for AI vehicles and for the way that the driver is shown, from `before` metres ahead of the gate
    // to `beyond` metres past it. That is well past the last barrier: the tail of a bus that changes back is still
    // beside it.
    static void CloseLane(SceneObject& gate, float before, float beyond) {
        // Two blockers, not one: the parts of a gate that has fewer than four don't follow the road one by one.
        gate.AddChild("Closed Lane Before").AddComponent<traffic::WaypointBlocker>()._before = before;
        gate.AddChild("Closed Lane Beyond").AddComponent<traffic::WaypointBlocker>()._beyond = beyond;
    }

    static SceneObject& AddBarrier(SceneObject& slot, float across, float along, float turn = 0.0f) {
        static const ModelAsset barrier =
            ModelAsset::Make("Barrier", world::BuildBarrier(), world::GetTownMaterial(), {60, 150, 400});
        return AddLight(barrier, slot, {across, 0, along}, turn, 45.0f);
    }

    // From the shoulder's side of the lane to the other one. Vehicles have left the lane before the first cone.
    static void AddTaper(SceneObject& gate) {
        static const ModelAsset cone = ModelAsset::Make("Cone", BuildCone(), world::GetTownMaterial(), {40, 120, 300});
        constexpr int count = 6;
        CloseLane(gate, 28, 4);
        for (int i = 0; i < count; ++i) {
            const float share = static_cast<float>(i) / (count - 1);
            AddLight(cone, gate, {Lerp(-1.7f, 1.3f, share), 0, Lerp(-9.0f, 9.0f, share)}, 0.0f, 8.0f);
        }
        AddDiversionSign(gate);
    }

    // Lamps behind the barriers whose arrows run towards the free lane.
    static void AddArrowBoard(SceneObject& gate) {
        static const ModelAsset board = [] {
            world::Model model;
            model.levels.emplace_back().AddBox({}, {2.3f, 0.62f, 0}, Color::White(), 0, engine::BoxSides::front);
            ModelAsset made = ModelAsset::Make("Arrow Board", std::move(model), MakeArrowMaterial(), {260});
            made.castsShadow = false;
            return made;
        }();
        static const ModelAsset legs = [] {
            world::Mason mason;
            for (const float side : {-1.0f, 1.0f}) {
                mason.AddBox({side, 0.75f, 0.3f}, {0.07f, 1.5f, 0.05f},
                             world::Coat(world::Surface::Metal, Color::FromHex(0x2A2C30)));
            }
            return ModelAsset::Make("Arrow Board Legs", mason.Finish(), world::GetTownMaterial(), {40, 120});
        }();
        legs.PlaceWithoutColliders(gate, {-0.75f, 0, 0}, Quaternion::Identity());
        SceneObject& arrows = board.PlaceWithoutColliders(gate, {-0.75f, 1.75f, 0.25f}, Quaternion::Euler(0, 180, 0));
        auto& running = arrows.AddComponent<world::TextureOffsetAnimator>();
        running.mode = world::TextureOffsetAnimator::AnimationMode::Step;
        running.stepSize = {0.25f, 0};
        running.stepInterval = 0.35f;
    }

    static void AddDiversionSign(SceneObject& gate) {
        static const ModelAsset sign =
            ModelAsset::Make("Diversion Sign", BuildDiversionSign(), world::GetTownMaterial(), {50, 130, 400});
        SceneObject& board = AddLight(sign, gate, {-2.6f, 0, -11.0f}, 0.0f, 20.0f);
        AddLamp(board.AddComponent<HazardLights>(), {0, 2.0f, -0.05f}, Color::FromHex(0xFFA01C));
    }

    static void AddGravel(SceneObject& gate, float along) {
        static const ModelAsset heap =
            ModelAsset::Make("Gravel", BuildGravelHeap(), world::GetTownMaterial(), {40, 120, 300});
        heap.Place(gate, {-3.0f, 0, along}, Quaternion::Identity()); // beside the lane: whoever breaks through goes on
    }

    static void AddWarningTriangle(SceneObject& gate, Vector3 place) {
        static const ModelAsset triangle =
            ModelAsset::Make("Warning Triangle", BuildWarningTriangle(), world::GetTownMaterial(), {40, 120, 200});
        AddLight(triangle, gate, place, 0.0f, 3.0f);
    }

    static SceneObject& AddVehicle(SceneObject& slot, VehicleKind kind, float across, float along, float turn,
                                   const world::VehicleLook& look) {
        SceneObject& vehicle = world::PlaceVehicle(slot, kind, {across, 0, along}, Quaternion::Euler(0, turn, 0), look);
        vehicle.SetLayer(static_cast<int>(foundation::Layer::Environment));
        const world::ColliderBox box = world::GetVehicleBox(kind);
        vehicle.AddComponent<BoxCollider>().SetBox(box.center, box.size);
        vehicle.AddComponent<world::GivesWay>().mass = world::VehicleClasses::Get(kind).mass;
        return vehicle;
    }

    // On both of its rear corners, for those who come.
    static void AddHazardLights(SceneObject& vehicle, VehicleKind kind) {
        const world::ColliderBox box = world::GetVehicleBox(kind);
        auto& lights = vehicle.AddComponent<HazardLights>();
        for (const float side : {-1.0f, 1.0f}) {
            AddLamp(
                lights,
                {box.center.x + side * (box.size.x * 0.5f - 0.25f), 0.95f, box.center.z - box.size.z * 0.5f - 0.03f},
                Color::FromHex(0xFFA01C));
        }
    }

    // Looks back at those who come.
    static void AddLamp(HazardLights& lights, Vector3 place, Color color) {
        const SceneObject& lamp =
            traffic::AddGlowingLamp(lights.GetObject(), place, Quaternion::Euler(0, 180, 0), 0.6f, color);
        for (const Ref<MeshRenderer>& renderer : lamp.GetComponents<MeshRenderer>()) {
            lights._lamps.push_back(renderer);
        }
    }

    // White and blue, with a light bar that flashes.
    static void AddPoliceCar(SceneObject& slot, float across, float along) {
        world::VehicleLook look;
        look.paint = 0xF2F1EC;
        look.secondPaint = 0x1D3F86;
        look.lamps = world::VehicleLamps::nobodyInside;
        SceneObject& car = AddVehicle(slot, VehicleKind::Van, across, along, 0, look);
        const world::ColliderBox box = world::GetVehicleBox(VehicleKind::Van);
        const float roof = box.center.y + box.size.y * 0.5f;
        AddSiren(car, {0, roof + 0.08f, 0.4f}).pattern = SirenPattern::CycleAll;
    }

    // Looks back at those who come.
    static void AddPoliceBoard(SceneObject& parent, Vector3 place) {
        static const ModelAsset plate =
            ModelAsset::Make("Police Board", BuildPoliceBoard(), world::GetTownMaterial(), {300});
        SceneObject& board = plate.PlaceWithoutColliders(parent, place, Quaternion::Identity());
        AddLettering(board, {0, 0, -0.05f}, 0.34f, "POLICE");
    }

    // He waves those who come over to the free lane, and blows his whistle twice, again and again.
    static void AddTrafficOfficer(SceneObject& slot, int look, Vector3 place, float turn) {
        auto& source = slot.AddComponent<AudioSource>();
        source.clip = Resources::Load<AudioClip>("Sounds/Road Events/Whistle");
        source.loops = source.playsWhenEnabled = true;
        source.spatialBlend = 1.0f;
        source.nearDistance = 6.0f;
        source.farDistance = 70.0f;
        source.volume = 0.5f;
        source.group = "Master/World/Traffic";
        auto& protest = slot.AddComponent<PoliceProtest>();
        protest._officer = &AddPerson(slot, Figure::Policeman, look, place, turn, people::animations::waveHand);
        protest._whistle = &source;
    }

    static SceneObject& AddPerson(SceneObject& slot, Figure figure, int look, Vector3 place, float turn,
                                  int pastime = 0) {
        return people::AddResident(
            slot, {figure, look, place, turn, pastime != 0 ? std::vector<int>{pastime} : std::vector<int>{}});
    }

private:
    // It stands until somebody runs into it.
    static SceneObject& AddLight(const ModelAsset& asset, SceneObject& slot, Vector3 place, float turn, float mass) {
        SceneObject& object = asset.Place(slot, place, Quaternion::Euler(0, turn, 0));
        object.AddComponent<world::GivesWay>().mass = mass;
        return object;
    }

    SceneObject& _root;
    RoadEventLayout& _layout;
};

// Cones, and behind them two rows of barriers with lamps.
void BuildBarricade(SceneObject& root) {
    Stage stage(root);
    Stage::AddTaper(stage.AddSlot(RoadEventSlot::Gate1));
    for (const RoadEventSlot slot : {RoadEventSlot::Gate2, RoadEventSlot::Gate3}) {
        SceneObject& gate = stage.AddSlot(slot);
        for (const float across : {-0.75f - barrierWidth * 0.5f, -0.75f + barrierWidth * 0.5f}) {
            SceneObject& barrier = Stage::AddBarrier(gate, across, 0, across * 3.0f);
            Stage::AddLamp(barrier.AddComponent<HazardLights>(), {0, 1.25f, -0.05f}, Color::FromHex(0xFF3B20));
        }
    }
    Stage::AddArrowBoard(*root.FindChild("Gate2"));
    Stage::CloseLane(*root.FindChild("Gate2"), 28, 44);
    Stage::AddGravel(*root.FindChild("Gate2"), 6.0f);
    Stage::AddPerson(*root.FindChild("Gate2"), Figure::Youth, 6, {-0.9f, 0, 9.0f}, 200, people::animations::talk);
    Stage::AddPerson(*root.FindChild("Gate2"), Figure::Uncle, 4, {-1.6f, 0, 10.1f}, 60, people::animations::readPhone);
}

// The pea in it makes it trill.
Sound BlowWhistle(float seconds) {
    Sound blast(seconds);
    return blast.AddTone(2640, 0.5f).AddTone(2672, 0.5f).AddTone(5300, 0.08f).AddNoise(0.05f, 3).Fade(0.02f, 0.06f);
}

std::unique_ptr<AudioClip> MakeWhistle() {
    Sound round(9.0f);
    return round.Add(BlowWhistle(0.22f), 0.5f).Add(BlowWhistle(0.8f), 0.9f).Normalize(0.5f).ToClip("Whistle");
}

// Short and sharp: somebody is meant.
std::unique_ptr<AudioClip> MakeStopWhistle() {
    Sound round(1.6f);
    for (const float begin : {0.0f, 0.35f, 0.7f}) {
        round.Add(BlowWhistle(begin < 0.7f ? 0.22f : 0.8f), begin);
    }
    return round.Normalize(0.8f).ToClip("Stop Whistle");
}

// Two barriers that leave a narrow way between them, where policemen look into cars.
SceneObject& AddCheck(Stage& stage) {
    Stage::AddTaper(stage.AddSlot(RoadEventSlot::Gate1));
    SceneObject& gate = stage.AddSlot(RoadEventSlot::Gate2);
    for (const float across : {-1.8f, 0.4f}) {
        SceneObject& barrier = Stage::AddBarrier(gate, across, across * 1.5f - 6.0f, across * 6.0f);
        Stage::AddLamp(barrier.AddComponent<HazardLights>(), {0, 1.25f, -0.05f}, Color::FromHex(0xFF3B20));
    }
    Stage::CloseLane(gate, 28, 44);
    Stage::AddTrafficOfficer(gate, 1, {0.6f, 0, -2.5f}, 165);
    return gate;
}

void BuildPoliceCheck(SceneObject& root) {
    Stage stage(root);
    SceneObject& gate = AddCheck(stage);
    Stage::AddPerson(gate, Figure::Policeman, 4, {-1.9f, 0, 1.0f}, 95, people::animations::talk);
    Stage::AddPoliceCar(stage.AddSlot(RoadEventSlot::Section4), 0.1f, 0);
}

void BuildPoliceCheckPost(SceneObject& root) {
    static const ModelAsset post =
        ModelAsset::Make("Police Post", BuildPolicePost(), world::GetTownMaterial(), {60, 160, 400});
    Stage stage(root);
    AddCheck(stage);
    SceneObject& shoulder = stage.AddSlot(RoadEventSlot::Section3);
    SceneObject& hut = post.Place(shoulder, {-0.2f, 0, 2.0f}, Quaternion::Identity());
    Stage::AddPoliceBoard(hut, {0, 2.65f, -1.0f});
    Stage::AddPerson(shoulder, Figure::Policeman, 6, {-0.1f, 0, -0.6f}, 170, people::animations::talkOnMobile);
    Stage::AddPoliceCar(stage.AddSlot(RoadEventSlot::Section4), 0.1f, 0);
}

// Somebody waves the traffic over to the free lane.
void BuildRegulator(SceneObject& root) {
    BuildBarricade(root);
    Stage::AddTrafficOfficer(*root.FindChild("Gate2"), 2, {1.0f, 0, -2.0f}, 175);
    Stage::AddPerson(*root.FindChild("Gate3"), Figure::Policeman, 5, {-0.6f, 0, -6.0f}, 20,
                     people::animations::readPhone);
}

void BuildBreakdown(SceneObject& root, VehicleKind kind, std::uint32_t seed, float across) {
    Stage stage(root);
    Stage::AddTaper(stage.AddSlot(RoadEventSlot::Gate1));
    SceneObject& gate = stage.AddSlot(RoadEventSlot::Gate2);
    world::VehicleLook look = world::VehicleLook::Roll(kind, seed);
    look.lamps = world::VehicleLamps::nobodyInside;
    Stage::AddHazardLights(Stage::AddVehicle(gate, kind, across, 0, -2, look), kind);
    Stage::CloseLane(gate, 28, 36);
    Stage::AddWarningTriangle(gate, {across + 0.4f, 0, -13.0f});
    SceneObject& shoulder = stage.AddSlot(RoadEventSlot::Section3);
    Stage::AddPerson(shoulder, Figure::Uncle, 2, {-0.6f, 0, -6.5f}, 120, people::animations::talkOnMobile);
    if (kind == VehicleKind::Bus) {
        for (int i = 0; i < 5; ++i) {
            Stage::AddPerson(shoulder, static_cast<Figure>(2 + i), i,
                             {-0.9f - 0.5f * static_cast<float>(i % 2), 0, -3.0f + 1.3f * static_cast<float>(i)},
                             static_cast<float>(60 + 47 * i), i % 2 ? people::animations::talk : 0);
        }
    }
}

} // namespace

void RegisterRoadEventScenes() {
    AudioClip::Register("Sounds/Road Events/Whistle", &MakeWhistle);
    AudioClip::Register("Sounds/Road Events/Stop Whistle", &MakeStopWhistle);
    Resources::RegisterTemplate("Road Events/Barricade/Barriers", &BuildBarricade);
    Resources::RegisterTemplate("Road Events/PoliceCheck/Car", &BuildPoliceCheck);
    Resources::RegisterTemplate("Road Events/PoliceCheckPost/Post", &BuildPoliceCheckPost);
    Resources::RegisterTemplate("Road Events/TrafficRegulatorBarricade/Barriers", &BuildRegulator);
    Resources::RegisterTemplate("Road Events/Breakdown/Truck",
                                [](SceneObject& root) { BuildBreakdown(root, VehicleKind::Truck, 3, -1.1f); });
    Resources::RegisterTemplate("Road Events/Breakdown/Bus",
                                [](SceneObject& root) { BuildBreakdown(root, VehicleKind::Bus, 5, -1.0f); });
    Resources::RegisterTemplate("Road Events/Breakdown/Car",
                                [](SceneObject& root) { BuildBreakdown(root, VehicleKind::Hatchback, 9, -0.9f); });
}

std::vector<Ref<SceneObject>> LoadRoadEvents(RoadEventType type) {
    return Resources::LoadAll<SceneObject>("Road Events/" + std::string(ToText(type)));
}

} // namespace facilities
