// How a road event is fitted into the world: its parts onto the road, and nobody in its way.

#include "engine/core/Format.h"
#include "engine/maths/Flat.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/Layers.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/ride/RoadEventManager.h"
#include "game/traffic/spawning/TrafficSpawnSystem.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using foundation::Layer;
using foundation::MaskOf;

namespace gameflow {

namespace {

constexpr float SnapReach = 5.0f; // metres above and below

bool HasLook(const SceneObject& object) { return bool(object.GetComponentInChildren<MeshRenderer>(true)); }

// Several things that only stand together: each follows the road by itself.
bool IsPropPack(const SceneObject& object) {
    constexpr int least = 4;
    return !object.GetComponent<MeshRenderer>() && object.GetChildCount() >= least;
}

std::vector<SceneObject*> FindParts(const SceneObject& root) {
    std::vector<SceneObject*> parts;
    for (SceneObject* child : root.GetChildren()) {
        if (IsPropPack(*child)) {
            std::ranges::copy_if(child->GetChildren(), std::back_inserter(parts),
                                 [](const SceneObject* part) { return HasLook(*part); });
        } else if (HasLook(*child)) {
            parts.push_back(child);
        }
    }
    return parts;
}

Bounds GetBounds(const std::vector<Ref<Collider>>& colliders) {
    Bounds bounds = colliders.front()->GetWorldBounds();
    for (const Ref<Collider>& collider : colliders) {
        bounds.Encapsulate(collider->GetWorldBounds());
    }
    return bounds;
}

std::vector<Ref<Collider>> GetSolids(const SceneObject& object) {
    std::vector<Ref<Collider>> colliders = object.GetComponentsInChildren<Collider>();
    std::erase_if(colliders, [](const Ref<Collider>& each) { return each->IsTrigger() || !each->IsEnabled(); });
    return colliders;
}

// The nearest ground that isn't the event itself.
std::optional<float> FindGround(const SceneObject& root, Vector3 place) {
    for (const LayerMask layers : {MaskOf({Layer::Road, Layer::Terrain}), MaskOf({Layer::Default})}) {
        std::array<Hit, 16> hits;
        const Ray down{place + Vector3::Up() * SnapReach, Vector3::Down()};
        const std::size_t count = Physics::RaycastAll(down, 2.0f * SnapReach, hits, {.layers = layers});
        const Hit* nearest = nullptr;
        for (const Hit& hit : std::span(hits).first(count)) {
            if (!hit.collider->GetObject().IsChildOf(root) && (!nearest || hit.distance < nearest->distance)) {
                nearest = &hit;
            }
        }
        if (nearest) {
            return nearest->point.y;
        }
    }
    return {};
}

// Long things lie along the slope.
void Pitch(const SceneObject& root, SceneObject& part, const Bounds& bounds) {
    constexpr float least = 2.0f; // metres, of half the length
    const Vector3 forward = Flat(part.GetForward()).Normalized();
    const float half = std::abs(bounds.extents.z * forward.z) + std::abs(bounds.extents.x * forward.x);
    if (half <= least) {
        return;
    }
    const float reach = 0.8f * half;
    const Vector3 foot{part.GetPosition().x, bounds.GetMin().y, part.GetPosition().z};
    const auto front = FindGround(root, foot + forward * reach);
    const auto back = FindGround(root, foot - forward * reach);
    if (front && back) {
        const float angle = std::atan2(*front - *back, 2.0f * reach) * radiansToDegrees;
        part.SetRotation(Quaternion::AngleAxis(-angle, Cross(Vector3::Up(), forward)) * part.GetRotation());
    }
}

struct Settled {
    Vector3 place;
    float lift = 0.0f;
};

float GetFlatDistance(Vector3 a, Vector3 b) { return Flat(a - b).Length(); }

} // namespace

// What can't be bumped into goes up and down with its neighbour.
void RoadEventManager::SnapToGround(SceneObject& root) {
    std::vector<Settled> settled;
    std::vector<SceneObject*> light;
    std::string left;
    for (SceneObject* part : FindParts(root)) {
        const std::vector<Ref<Collider>> solids = GetSolids(*part);
        if (solids.empty()) {
            light.push_back(part);
            continue;
        }
        const Bounds bounds = GetBounds(solids);
        const Vector3 place = part->GetPosition();
        const auto ground = FindGround(root, {place.x, bounds.GetMin().y, place.z});
        if (!ground) {
            left += (left.empty() ? "" : ", ") + part->GetName();
            continue;
        }
        Pitch(root, *part, bounds);
        const float lift = *ground - bounds.GetMin().y;
        part->SetPosition(place + Vector3::Up() * lift);
        settled.push_back({part->GetPosition(), lift});
    }
    for (SceneObject* part : light) {
        const auto nearest = std::ranges::min_element(
            settled, {}, [&](const Settled& other) { return GetFlatDistance(other.place, part->GetPosition()); });
        if (nearest != settled.end()) {
            part->SetPosition(part->GetPosition() + Vector3::Up() * nearest->lift);
        }
    }
    if (!left.empty()) {
        foundation::GameDebug::Log(
            Format("[RoadEvents] '{0}': no road or ground within {1} m under {2}; left as authored.", root.GetName(),
                   SnapReach, left),
            &root);
    }
}

// Nobody stands in it when it comes, or drives into it.
void RoadEventManager::ClearTraffic(const SceneObject& root) const {
    constexpr Vector3 ClearMargin{0, 5, 50}; // metres
    const std::vector<Ref<Collider>> solids = GetSolids(root);
    if (!_traffic || solids.empty()) {
        return;
    }
    std::optional<Bounds> box;
    for (const Ref<Collider>& solid : solids) {
        const Bounds local = solid->GetWorldBounds().Transformed(root.GetWorldToLocal());
        box ? box->Encapsulate(local) : void(box = local);
    }
    std::array<Ref<Collider>, 128> found;
    const std::size_t count = Physics::OverlapBox(root.TransformPoint(box->center), box->extents + ClearMargin,
                                                  root.GetRotation(), found, {.layers = MaskOf({Layer::AIVehicle})});
    for (std::size_t i = 0; i < count; ++i) {
        const Ref<Body> body = found[i] ? found[i]->GetBody() : nullptr;
        if (body && _traffic->Despawn(&body->GetObject())) {
            foundation::GameDebug::Log(Format("[RoadEvents] despawned '{0}': '{1}' spawned on or just ahead of it.",
                                              body->GetObject().GetName(), root.GetName()),
                                       &root);
        }
    }
}

} // namespace gameflow
