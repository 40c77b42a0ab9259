#include "game/cameras/LensSight.h"

#include "engine/maths/Flat.h"
#include "engine/navigation/OnFoot.h"
#include "engine/physics/Physics.h"
#include "engine/render/RenderScene.h"
#include "game/cameras/SimCameraTarget.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/Foliage.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/dressing/Roof.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

using namespace engine;

namespace cameras {

FilmedBus FilmedBus::Of(const SimCameraTarget& target) {
    constexpr float least = 2.5f; // metres that it is high; one whose length was named has a box about its origin
    const Vector3 min = target.GetLocalBounds().GetMin(), max = target.GetLocalBounds().GetMax();
    return {target.GetObject().GetPosition(), target.GetObject().GetRotation(),
            Bounds::FromMinMax({min.x, std::max(min.y, 0.0f), min.z}, {max.x, std::max(max.y, least), max.z})};
}

static constexpr LayerMask vehicles = foundation::MaskOf({foundation::Layer::AIVehicle});
static constexpr LayerMask solid = foundation::wallLayers | foundation::MaskOf({foundation::Layer::Obstacle});
static constexpr LayerMask fixed = foundation::groundLayers | solid;
static constexpr float foresight = 4.0f; // seconds, after which others may be anywhere
static constexpr float trunk = 0.3f;     // metres from a tree's middle

// --- What has no colliders ---

// Faces of boards hang from their middle, and only the posts of a roof are solid.
static bool FindScreen(const MeshRenderer& near, Bounds& box) {
    constexpr float thickestBoard = 0.35f, roof = 0.9f; // metres
    box = near.GetLocalBounds();
    const Vector3 size = box.GetSize();
    if (const Ref<world::Roof> above = near.GetComponent<world::Roof>(); above && !above->isOpen) {
        box = Bounds::FromMinMax({box.GetMin().x, box.GetMax().y - roof, box.GetMin().z}, box.GetMax());
        return true;
    }
    return size.z < thickestBoard && size.x > 1.2f && size.y > 0.5f && box.GetMin().y < -0.2f;
}

// As bins, the brushes of a wash, or the boom of a gate. Of what is larger most is air, or it has colliders.
static bool FillsBox(const Bounds& box) {
    constexpr float largest = 3.5f, thickest = 0.4f; // metres
    std::array sizes{box.GetSize().x, box.GetSize().y, box.GetSize().z};
    std::ranges::sort(sizes);
    return sizes[2] < largest || sizes[1] < thickest;
}

void LensSight::FindVehicles(Vector3 around) {
    std::array<Ref<Collider>, 128> found;
    const std::size_t count =
        Physics::OverlapBox(around, {90, 30, 90}, Quaternion::Identity(), found, {.layers = vehicles});
    for (std::size_t i = 0; i < count; ++i) {
        if (const Ref<Body> body = found[i]->GetComponentInParents<Body>()) {
            const SceneObject& other = body->GetObject();
            _vehicles.push_back({other.GetPosition(), other.GetRotation().Inverse(),
                                 found[i]->GetShapeSeenFrom(other).GetBounds(), body->GetVelocity()});
        }
    }
}

void LensSight::AddTree(const LodGroup& tree, const Bounds& near) {
    const Vector3 size = near.extents * Vector3{1.0f, 0.6f, 1.0f};
    Crown& crown = _crowns.emplace_back(near.center + Vector3::Up() * (near.extents.y - size.y), size, near);
    for (const LodLevel& level : tree.GetLevels()) {
        if (!level.renderers.empty()) {
            crown.tree.Encapsulate(level.renderers.front()->GetWorldBounds());
        }
    }
}

LensSight::LensSight(Vector3 around) {
    constexpr float reach = 170.0f; // metres
    constexpr float lowest = 0.9f;  // what is lower hides no bus
    const std::shared_ptr<Material> leaves = world::GetFoliageMaterial(), wires = world::GetWireMaterial();
    FindVehicles(around);
    for (const LodGroup* thing : RenderScene::FindGroups(around, reach)) {
        if (thing->GetLevels().empty() || thing->GetLevels().front().renderers.empty()) {
            continue;
        }
        const Ref<MeshRenderer> near = thing->GetLevels().front().renderers.front(); // others may cast its shadow
        if (!near || near->materials.empty()) {
            continue;
        }
        const SceneObject& object = near->GetObject();
        const bool isPlant = near->materials.front() == leaves;
        if (isPlant && near->GetWorldBounds().GetSize().y >= lowest) {
            AddTree(*thing, near->GetWorldBounds());
        } else if (near->materials.front() == wires) {
            _wires.push_back({object.GetPosition(), object.GetRotation().Inverse(), near->GetLocalBounds()});
        } else if (Bounds box; !isPlant && FindScreen(*near, box)) {
            _screens.push_back({object.GetPosition(), object.GetRotation().Inverse(), box});
        } else if (isPlant || (FillsBox(box) && !object.GetComponentInParents<Body>())) {
            _things.push_back({.position = object.GetPosition(),
                               .toOwnSpace = object.GetRotation().Inverse(),
                               .box = near->GetLocalBounds(),
                               .thing = &near->GetObject()});
        }
    }
}

bool LensSight::HasView(Vector3 eye, const FilmedBus& bus) const {
    constexpr float width = 1.5f, besideOthers = 3.0f; // metres to each side
    std::array<Ref<Collider>, 1> touched;
    if (IsUnderTree(eye) || Physics::OverlapSphere(eye, besideOthers, touched, {.layers = vehicles}) > 0) {
        return false;
    }
    const Vector3 above = bus.position + Vector3::Up() * (bus.body.GetMax().y + width);
    const Vector3 way = eye - above;
    Hit hit;
    return !Physics::SphereCast(above, width, way.Normalized(), way.Length(), hit, {.layers = fixed | vehicles});
}

bool LensSight::HasFreeFront(Vector3 eye, const FilmedBus& bus) {
    constexpr float width = 0.5f, depth = 5.0f; // metres to each side, and before the lens
    const Vector3 way = bus.position + bus.rotation * bus.body.center - eye;
    Hit hit;
    return !Physics::SphereCast(eye, width, way.Normalized(), std::min(way.Length(), depth), hit, {.layers = fixed});
}

// --- What hides a place ---

static bool MeetsBall(Vector3 middle, Vector3 reach, Vector3 place, Vector3 eye) {
    const Vector3 shrink{1.0f / reach.x, 1.0f / reach.y, 1.0f / reach.z}; // makes the ball round
    const Vector3 from = (place - middle) * shrink;
    const Vector3 way = (eye - place) * shrink;
    return (from + way * Clamp01(-Dot(from, way) / way.SquareLength())).SquareLength() < 1.0f;
}

static bool MeetsBox(const Bounds& box, Vector3 from, Vector3 to) {
    const std::array min{box.GetMin().x, box.GetMin().y, box.GetMin().z};
    const std::array max{box.GetMax().x, box.GetMax().y, box.GetMax().z};
    const std::array start{from.x, from.y, from.z};
    const std::array way{to.x - from.x, to.y - from.y, to.z - from.z};
    float enters = 0.0f, leaves = 1.0f;
    for (std::size_t i = 0; i < 3; ++i) {
        if (std::fabs(way[i]) < 1e-6f) {
            if (start[i] < min[i] || start[i] > max[i]) {
                return false;
            }
            continue;
        }
        const float one = (min[i] - start[i]) / way[i], other = (max[i] - start[i]) / way[i];
        enters = std::max(enters, std::min(one, other));
        leaves = std::min(leaves, std::max(one, other));
    }
    return enters <= leaves;
}

// How far on a way one is nearest to a place, seen from above, if that is near enough.
static std::optional<float> FindPassing(Vector3 place, float room, Vector3 from, Vector3 to) {
    const Vector3 way = Flat(to - from);
    const Vector3 there = Flat(place - from);
    const float share = Clamp01(Dot(there, way) / std::max(way.SquareLength(), 1e-6f));
    return (there - way * share).SquareLength() < room * room ? std::optional(share) : std::nullopt;
}

// A head before the lens hides more than a pole.
static bool MeetsAnybody(Vector3 from, Vector3 to) {
    constexpr float room = 0.9f, overhead = 2.3f; // metres
    return std::ranges::any_of(OnFoot::GetAll(), [&](const OnFoot::Person& person) {
        const std::optional<float> share = FindPassing(person.place, room, from, to);
        return share && std::fabs(Lerp(from.y, to.y, *share) - person.place.y) < overhead;
    });
}

bool LensSight::IsWayFree(Vector3 from, Vector3 to) {
    return !Physics::IsLineBlocked(from, to, {.layers = fixed}) && !MeetsAnybody(from, to);
}

// From the bus one looks: no ray meets a bridge from below, nor a van from within.
bool LensSight::IsHidden(Vector3 place, Vector3 eye, float ahead) const {
    const auto isBetween = [&](const Screen& screen) {
        return MeetsBox(screen.box, screen.ToOwnSpace(place, ahead), screen.ToOwnSpace(eye, ahead));
    };
    return Physics::IsLineBlocked(place, eye, {.layers = ahead > 0.0f ? fixed : fixed | vehicles}) ||
           std::ranges::any_of(_crowns,
                               [&](const Crown& crown) { return MeetsBall(crown.middle, crown.reach, place, eye); }) ||
           std::ranges::any_of(_screens, isBetween) ||
           (ahead > 0.0f && ahead < foresight && std::ranges::any_of(_vehicles, isBetween));
}

static constexpr float foreground = 4.5f; // metres from the lens

LensSight::Screen LensSight::Screen::AsItIsNow() const {
    Screen now = *this;
    if (thing) {
        now.position = thing->GetPosition();
        now.toOwnSpace = thing->GetRotation().Inverse();
    }
    return now;
}

bool LensSight::Screen::IsNear(Vector3 place, float room, float ahead) const {
    return Bounds{box.center, box.extents + Vector3::One() * room}.Contains(ToOwnSpace(place, ahead));
}

LensSight::Foreground LensSight::FindForeground(Vector3 eye, float ahead) const {
    constexpr Vector3 around{foreground, foreground, foreground};
    const bool isNow = ahead <= 0.0f; // then others are asked where they are
    Foreground found;
    for (const Crown& crown : _crowns) {
        if (Bounds{crown.tree.center, crown.tree.extents + around}.Contains(eye)) {
            found.plants.push_back(&crown);
        }
    }
    for (const std::vector<Screen>* things : {&_things, &_screens, &_vehicles}) {
        if (things == &_vehicles && (isNow || ahead >= foresight)) {
            continue;
        }
        for (const Screen& thing : *things) {
            if (thing.IsNear(eye, foreground, ahead)) {
                found.things.push_back(isNow ? thing.AsItIsNow() : thing);
            }
        }
    }
    std::array<Ref<Collider>, 1> touched;
    found.solids = isNow ? solid | vehicles : solid;
    found.hasSolids = Physics::OverlapSphere(eye, foreground, touched, {.layers = found.solids}) > 0;
    return found;
}

bool LensSight::IsTaken(const Foreground& near, Vector3 eye, Vector3 end, float ahead) {
    const auto isPlantBetween = [&](const Crown* plant) {
        return MeetsBall(plant->middle, plant->reach, end, eye) ||
               (eye.y < plant->middle.y && FindPassing(plant->tree.center, trunk, eye, end).has_value());
    };
    const auto isThingBetween = [&](const Screen& thing) {
        return MeetsBox(thing.box, thing.ToOwnSpace(eye, ahead), thing.ToOwnSpace(end, ahead));
    };
    return std::ranges::any_of(near.plants, isPlantBetween) || std::ranges::any_of(near.things, isThingBetween) ||
           (near.hasSolids && Physics::IsLineBlocked(eye, end, {.layers = near.solids}));
}

float LensSight::GetForegroundShare(Vector3 eye, Vector3 bus, float ahead) const {
    constexpr int columns = 11;                                 // from edge to edge
    constexpr float aside = 0.15f, aim = 1.5f;                  // from one to the next, at a metre; above the road
    constexpr std::array heights{-0.15f, -0.02f, 0.12f, 0.26f}; // what is lower is ground
    const Foreground near = FindForeground(eye, ahead);
    if (near.plants.empty() && near.things.empty() && !near.hasSolids) {
        return 0.0f;
    }
    const Quaternion look = Quaternion::LookRotation(bus + Vector3::Up() * aim - eye);
    int taken = 0;
    for (int column = 0; column < columns; ++column) {
        for (const float height : heights) {
            const Vector3 way{aside * static_cast<float>(column - columns / 2), height, 1.0f};
            taken += IsTaken(near, eye, eye + look * way.Normalized() * foreground, ahead) ? 1 : 0;
        }
    }
    return static_cast<float>(taken) / static_cast<float>(columns * heights.size());
}

float LensSight::GetSeenShare(Vector3 eye, const FilmedBus& bus, float ahead) const {
    constexpr std::array along{-0.9f, -0.45f, 0.0f, 0.45f, 0.9f}; // of half its length
    constexpr std::array heights{0.35f, 0.85f};                   // of the whole
    int seen = 0;
    for (const float z : along) {
        for (const float y : heights) {
            const Vector3 place{bus.body.center.x, Lerp(bus.body.GetMin().y, bus.body.GetMax().y, y),
                                bus.body.center.z + bus.body.extents.z * z};
            seen += IsHidden(bus.position + bus.rotation * place, eye, ahead) ? 0 : 1;
        }
    }
    return static_cast<float>(seen) / static_cast<float>(along.size() * heights.size());
}

bool LensSight::HasRoom(Vector3 eye, const FilmedBus& bus, float ahead) const {
    constexpr float room = 0.35f, besideBus = 1.0f, besideOthers = 1.2f; // metres
    constexpr float besideWires = 3.0f;                                  // from there they look like cables
    const Bounds body{bus.body.center, bus.body.extents + Vector3{besideBus, besideBus, besideBus}};
    std::array<Ref<Collider>, 1> touched;
    const auto isNear = [&](const Screen& other) { return other.IsNear(eye, besideOthers, ahead); };
    if (ahead > 0.0f ? ahead < foresight && std::ranges::any_of(_vehicles, isNear)
                     : Physics::OverlapSphere(eye, besideOthers, touched, {.layers = vehicles}) > 0) {
        return false;
    }
    return !body.Contains(bus.rotation.Inverse() * (eye - bus.position)) && !MeetsAnybody(eye, eye) &&
           std::ranges::none_of(_wires, [&](const Screen& wires) { return wires.IsNear(eye, besideWires, 0.0f); }) &&
           Physics::OverlapSphere(eye, room, touched, {.layers = fixed}) == 0 &&
           std::ranges::none_of(_crowns, [&](const Crown& crown) {
               return MeetsBall(crown.middle, crown.reach, eye, eye + Vector3{0, 0.01f, 0});
           });
}

bool LensSight::IsUnderTree(Vector3 eye) const {
    return std::ranges::any_of(_crowns, [eye](const Crown& crown) { return crown.tree.Contains(eye); });
}

// Only those beside the road are solid.
bool LensSight::IsBehindTrunk(Vector3 place, Vector3 eye) const {
    return std::ranges::any_of(
        _crowns, [&](const Crown& crown) { return FindPassing(crown.tree.center, trunk, place, eye).has_value(); });
}

bool LensSight::Sees(Vector3 eye, const FilmedBus& bus, float ahead) const {
    return HasRoom(eye, bus, ahead) && GetSeenShare(eye, bus, ahead) >= good;
}

} // namespace cameras
