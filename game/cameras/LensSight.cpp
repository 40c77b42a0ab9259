#include "game/cameras/LensSight.h"

#include "engine/maths/Flat.h"
#include "engine/navigation/OnFoot.h"
#include "engine/physics/Physics.h"
#include "engine/render/RenderScene.h"
#include "game/cameras/SimCameraTarget.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/Foliage.h"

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
static constexpr LayerMask fixed =
    foundation::groundLayers | foundation::wallLayers | foundation::MaskOf({foundation::Layer::Obstacle});
static constexpr float foresight = 4.0f; // seconds, after which others may be anywhere

// --- What has no colliders ---

// Faces of boards hang from their middle, and only the posts of a roof are solid.
static bool FindScreen(const MeshRenderer& near, Bounds& box) {
    constexpr float thickestBoard = 0.35f, roof = 0.9f; // metres
    box = near.GetLocalBounds();
    const Vector3 size = box.GetSize();
    if (near.GetObject().GetName().ends_with("Roof")) {
        box = Bounds::FromMinMax({box.GetMin().x, box.GetMax().y - roof, box.GetMin().z}, box.GetMax());
        return true;
    }
    return size.z < thickestBoard && size.x > 1.2f && size.y > 0.5f && box.GetMin().y < -0.2f;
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
    constexpr float lowest = 0.9f; // metres: what is lower hides no bus
    if (near.GetSize().y < lowest) {
        return;
    }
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
    const std::shared_ptr<Material> leaves = world::GetFoliageMaterial();
    FindVehicles(around);
    for (const LodGroup* thing : RenderScene::FindGroups(around, reach)) {
        if (thing->GetLevels().empty() || thing->GetLevels().front().renderers.empty()) {
            continue;
        }
        const Ref<MeshRenderer> near = thing->GetLevels().front().renderers.front(); // others may cast its shadow
        if (!near || near->materials.empty()) {
            continue;
        }
        if (near->materials.front() == leaves) {
            AddTree(*thing, near->GetWorldBounds());
        } else if (Bounds box; FindScreen(*near, box)) {
            _screens.push_back({near->GetObject().GetPosition(), near->GetObject().GetRotation().Inverse(), box});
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

float LensSight::GetSeenShare(Vector3 eye, const FilmedBus& bus, float ahead) const {
    constexpr std::array along{-0.85f, 0.0f, 0.85f}; // of half its length
    constexpr std::array heights{0.35f, 0.85f};      // of the whole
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
    const Bounds body{bus.body.center, bus.body.extents + Vector3{besideBus, besideBus, besideBus}};
    std::array<Ref<Collider>, 1> touched;
    const auto isNear = [&](const Screen& other) {
        const Bounds around{other.box.center, other.box.extents + Vector3{besideOthers, besideOthers, besideOthers}};
        return around.Contains(other.ToOwnSpace(eye, ahead));
    };
    if (ahead > 0.0f ? ahead < foresight && std::ranges::any_of(_vehicles, isNear)
                     : Physics::OverlapSphere(eye, besideOthers, touched, {.layers = vehicles}) > 0) {
        return false;
    }
    return !body.Contains(bus.rotation.Inverse() * (eye - bus.position)) && !MeetsAnybody(eye, eye) &&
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
    constexpr float trunk = 0.3f; // metres from its middle
    return std::ranges::any_of(
        _crowns, [&](const Crown& crown) { return FindPassing(crown.tree.center, trunk, place, eye).has_value(); });
}

bool LensSight::Sees(Vector3 eye, const FilmedBus& bus, float ahead) const {
    return HasRoom(eye, bus, ahead) && GetSeenShare(eye, bus, ahead) >= good;
}

} // namespace cameras
