#include "game/world/vehicles/RoadVehicles.h"

#include "engine/core/Random.h"
#include "engine/maths/Maths.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/ContactShade.h"
#include "game/world/builders/LodDistance.h"
#include "game/world/vehicles/VehicleArt.h"
#include "game/world/vehicles/VehicleKinds.h"

#include <cmath>

namespace world {

using engine::Quaternion;
using engine::Vector3;

namespace {

// Metres at which the levels end, for a view of 60 degrees.
constexpr float levelEnds[vehicles::levelCount] = {60, 160, 600};

struct Asset {
    std::string name;
    float detailShare = 1; // small vehicles change earlier
    std::array<std::shared_ptr<engine::Mesh>, vehicles::levelCount> levels;
    std::shared_ptr<engine::Material> near, far, glass;
    engine::Bounds bounds; // of what is solid: glows and light on the road don't count
    VehicleAxles axles;
};

engine::Bounds GetSolidBounds(const engine::MeshData& mesh) {
    engine::MeshData solid;
    for (std::uint32_t corner : mesh.submeshes[0]) {
        solid.vertices.push_back(mesh.vertices[corner]);
    }
    return solid.GetBounds();
}

// `order` is a number of its own among all of them.
Asset MakeAsset(vehicles::VehicleShape shape, const std::string& name, int order, float detailShare) {
    const auto makeMaterial = [&](const char* shader) {
        auto material = engine::Material::Create(shader, name);
        material->values.SetTexture("_MainTex", vehicles::GetVehicleArt());
        material->values.SetVector("_FrontHub", shape.frontHub);
        material->values.SetVector("_Driver", shape.driver);
        material->values.SetVector("_Gaps", shape.gaps);
        material->values.SetVector("_GapHeights", shape.gapHeights);
        material->values.SetVector("_Door", shape.door);
        return material;
    };
    Asset asset;
    asset.name = name;
    asset.detailShare = detailShare;
    asset.near = makeMaterial("vehicle");
    asset.near->isTwoSided = true; // the inside of the doors is seen through the glass
    asset.far = makeMaterial("vehicle");
    asset.glass = makeMaterial("vehicleglass");
    asset.glass->isTwoSided = true;
    asset.glass->castsShadow = false;
    // With a place of its own in the queue, all panes of a kind are one draw.
    asset.glass->renderQueue = engine::RenderQueue::transparent + 1 + order;
    asset.bounds = GetSolidBounds(shape.levels[1]);
    const engine::Vector4 hub = shape.frontHub;
    asset.axles = {{hub.x, hub.y, hub.z}, {shape.rearHub.value_or(hub.x), hub.y, hub.w}, shape.wheelRadius};
    for (std::size_t i = 0; i < asset.levels.size(); ++i) {
        asset.levels[i] = engine::Mesh::Create(std::move(shape.levels[i]), name);
        asset.levels[i]->Release();
    }
    return asset;
}

float GetDetailShare(VehicleKind kind) {
    return kind == VehicleKind::Scooter ? 0.5f : kind >= VehicleKind::Truck ? 1.3f : 1.0f;
}

// All at once, while the first road is loaded: later it would be felt.
const Asset& GetAsset(VehicleKind kind) {
    static const std::vector<Asset> assets = [] {
        std::vector<Asset> made;
        for (VehicleKind each : engine::EnumValues<VehicleKind>()) {
            made.push_back(MakeAsset(vehicles::BuildVehicle(each), std::string(engine::ToText(each)),
                                     static_cast<int>(each), GetDetailShare(each)));
        }
        return made;
    }();
    return assets[static_cast<std::size_t>(kind)];
}

const Asset& GetTrailerAsset() {
    static const Asset asset = MakeAsset(vehicles::BuildTrailer(), "Trailer", engine::memberCount<VehicleKind>,
                                         GetDetailShare(VehicleKind::Truck));
    return asset;
}

using Paints = std::array<std::uint32_t, 2>;

Paints RollPaints(VehicleKind kind, engine::Random& random) {
    constexpr Paints taxi = {0x17181B, 0xF3B91C};
    constexpr std::uint32_t cars[] = {0xF2F1EC, 0xF2F1EC, 0xA9AFB4, 0x6E757C, 0xB5201C, 0x1F4F86,
                                      0xC9BFA4, 0x24272B, 0x7A2430, 0x2E8C9A, 0xD8702A};
    constexpr std::uint32_t scooters[] = {0xB81E1E, 0x1E4A8A, 0xE8E6E0, 0x2A2C30, 0x3E9A8A, 0xE0A020};
    constexpr std::uint32_t helmets[] = {0xE8E6E0, 0x1C1E22, 0xC02820, 0x1C1E22, 0x2A5A9A};
    constexpr std::uint32_t vans[] = {0xF2F1EC, 0xF2F1EC, 0xB9BEC2, 0xE8E2CC};
    constexpr std::uint32_t bands[] = {0x2A6AA8, 0xF2F1EC, 0xC8402A, 0x3A8A5A};
    constexpr std::uint32_t trucks[] = {0xD8601A, 0x1F6AA0, 0xB82A22, 0x2E7A4A, 0xE8B020};
    constexpr Paints buses[] = {{0xF0E8D0, 0x2A7A4A}, {0xE8E6DE, 0x1F5A96}, {0xF2D9A0, 0xA8341E}};
    const auto pick = [&](const auto& list) { return list[random.Range(0, static_cast<int>(std::size(list)))]; };
    const auto pickBoth = [&](const auto& first, const auto& second) {
        const std::uint32_t paint = pick(first);
        return Paints{paint, pick(second)};
    };
    switch (kind) {
    case VehicleKind::Scooter:
        return pickBoth(scooters, helmets);
    case VehicleKind::ThreeWheeler:
        return {random.Chance(0.6f) ? 0x1C7A40u : 0x1B1C1Fu, 0xF3B91C};
    case VehicleKind::Van:
        return pickBoth(vans, bands);
    case VehicleKind::Truck:
        return pickBoth(trucks, trucks);
    case VehicleKind::Bus:
        return pick(buses);
    case VehicleKind::Hatchback:
    case VehicleKind::Saloon:
        const std::uint32_t paint = pick(cars);
        return random.Chance(0.14f) ? taxi : Paints{paint, paint};
    }
}

// Four springs of 6 bits; the shader knows the same 12 cm.
std::uint32_t PackSprings(const std::array<float, 4>& springs) {
    constexpr float most = 0.12f; // metres
    std::uint32_t packed = 0;
    for (std::size_t i = 0; i < springs.size(); ++i) {
        const int steps = engine::Clamp(engine::RoundToInt(32 + springs[i] / most * 32), 0, 63);
        packed |= static_cast<std::uint32_t>(steps) << (6 * i);
    }
    return packed;
}

} // namespace

VehicleLook VehicleLook::Roll(VehicleKind kind, std::uint32_t seed) {
    engine::Random random(seed * 7919 + 13);
    VehicleLook look;
    look.seed = static_cast<std::uint32_t>(random.Range(0, 65536));
    look.rolled = random.Range(0.0f, 6.0f);
    const Paints paints = RollPaints(kind, random);
    look.paint = paints[0];
    look.secondPaint = paints[1];
    return look;
}

// Whole turns of the wheels, which nobody sees, tell how far the door is open.
static float PackRolled(const VehicleLook& look) {
    constexpr float turn = 2 * engine::pi, steps = 255; // the shader knows the same
    const float rolled = std::fmod(look.rolled, turn);
    return (rolled < 0 ? rolled + turn : rolled) + turn * std::round(engine::Clamp01(look.door) * steps);
}

void ShowLook(engine::SceneObject& vehicle, const VehicleLook& look) {
    const engine::Color tint{static_cast<float>(look.paint), static_cast<float>(look.secondPaint), PackRolled(look),
                             static_cast<float>(PackSprings(look.springs))};
    const int steering = engine::Clamp(engine::RoundToInt(128 + look.steering * 127), 0, 255);
    const std::uint32_t value =
        (look.lamps & 255u) | static_cast<std::uint32_t>(steering) << 8 | (look.seed & 0xFFFFu) << 16;
    for (const auto& renderer : vehicle.GetComponents<engine::MeshRenderer>()) {
        renderer->tint = tint;
        renderer->userValue = value;
    }
}

static engine::SceneObject& Place(engine::SceneObject& parent, const Asset& asset, Vector3 position,
                                  Quaternion rotation, const VehicleLook& look) {
    engine::SceneObject& object = parent.AddChild(asset.name);
    object.SetLocalPose(position, rotation);
    const Vector3 size = asset.bounds.GetSize();
    const auto addRenderer = [&](std::size_t level, engine::ShadowCasting shadowCasting) {
        auto& renderer = object.AddComponent<engine::MeshRenderer>();
        renderer.mesh = asset.levels[level];
        renderer.materials = {level == 0 ? asset.near : asset.far, asset.glass};
        renderer.shadowCasting = shadowCasting;
        return engine::Ref<engine::MeshRenderer>(&renderer);
    };
    // From near, too, the shadow is that of the middle level.
    const engine::Ref<engine::MeshRenderer> shadow = addRenderer(1, engine::ShadowCasting::ShadowsOnly);
    std::vector<engine::LodLevel> levels(asset.levels.size());
    for (std::size_t i = 0; i < levels.size(); ++i) {
        levels[i].transitionHeight = GetLodHeight(size.Length(), levelEnds[i] * asset.detailShare);
        levels[i].renderers = {addRenderer(i, i == 0 ? engine::ShadowCasting::Off : engine::ShadowCasting::On)};
    }
    levels[0].renderers.push_back(shadow);
    auto& group = object.AddComponent<engine::LodGroup>();
    group.localCenter = asset.bounds.center;
    group.size = size.Length();
    group.SetLevels(std::move(levels));
    AddContactShade(object, {size.x * 0.9f, asset.axles.front.x == 0 && asset.axles.rear.x == 0 ? 1.2f : size.z});
    ShowLook(object, look);
    return object;
}

engine::SceneObject& PlaceVehicle(engine::SceneObject& parent, VehicleKind kind, Vector3 position, Quaternion rotation,
                                  const VehicleLook& look) {
    return Place(parent, GetAsset(kind), position, rotation, look);
}

engine::SceneObject& PlaceTrailer(engine::SceneObject& parent, const VehicleLook& look) {
    return Place(parent, GetTrailerAsset(), {}, {}, look);
}

ColliderBox GetTrailerBox() {
    constexpr float bedEnd = 2.5f; // the drawbar turns below the truck
    const Vector3 low = GetTrailerAsset().bounds.GetMin(), high = GetTrailerAsset().bounds.GetMax();
    const engine::Bounds bed = engine::Bounds::FromMinMax(low, {high.x, high.y, bedEnd});
    return {bed.center, bed.GetSize()};
}
VehicleAxles GetTrailerAxles() { return GetTrailerAsset().axles; }

engine::SceneObject& ParkVehicle(engine::SceneObject& parent, VehicleKind kind, Vector3 position, Quaternion rotation,
                                 std::uint32_t seed) {
    VehicleLook look = VehicleLook::Roll(kind, seed);
    look.lamps = VehicleLamps::nobodyInside;
    engine::SceneObject& vehicle = PlaceVehicle(parent, kind, position, rotation, look);
    vehicle.SetLayer(static_cast<int>(foundation::Layer::Environment));
    return vehicle;
}

ColliderBox GetVehicleBox(VehicleKind kind) {
    const engine::Bounds& bounds = GetAsset(kind).bounds;
    return {bounds.center, bounds.GetSize()};
}

VehicleAxles GetAxles(VehicleKind kind) { return GetAsset(kind).axles; }

} // namespace world
