#include "game/cameras/SimCinematicAnchor.h"

#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimCinematicAnchor)

SimCinematicShot SimCinematicAnchor::GetShot() const {
    SimCinematicShot shot;
    shot.Name = GetObject().GetName();
    shot.FieldOfView = FieldOfView;
    shot.MinDuration = MinDuration;
    shot.MaxDuration = MaxDuration;
    shot.SpeedRange = SpeedRange;
    shot.Weight = Weight;
    return shot;
}

void SimCinematicAnchor::MarkUsed() { _availableAt = Time::GetNow() + Cooldown; }

bool SimCinematicAnchor::IsUsable(const SceneObject& subject, float speed, LayerMask occluders, float aimHeight) const {
    const Vector3 way = subject.GetPosition() - GetObject().GetPosition();
    const float distance = way.Length();
    if (Time::GetNow() < _availableAt || speed < SpeedRange.x || speed > SpeedRange.y || distance < Range.x ||
        distance > Range.y) {
        return false;
    }
    if (Arc > 0.0f && Arc < 360.0f && Angle(GetObject().GetForward(), way) > Arc * 0.5f) {
        return false;
    }
    if (RequireApproaching && Dot(subject.GetForward(), way) >= 0.0f) {
        return false;
    }
    const Vector3 sight = way + Vector3::Up() * aimHeight;
    Hit wall;
    return !RequireLineOfSight || !Physics::Raycast({GetObject().GetPosition(), sight.Normalized()}, sight.Length(),
                                                    wall, {.layers = occluders});
}

// Across the road from the landmark, one for all that stand close to each other.
static void AddAnchors(SceneObject& root) {
    constexpr float farthest = 260.0f, apart = 150.0f; // metres from the road, and between two anchors
    constexpr float besideRoad = 3.0f, eyes = 1.8f;
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile) {
        return;
    }
    const world::TilePlan& plan = *tile->plan;
    std::vector<float> taken;
    for (const world::TileLandmark& landmark : plan.description.landmarks) {
        const world::TileCurve::Place seen = plan.GetRoad(0).curve.Find(landmark.place);
        const auto isNear = [&](float other) { return std::fabs(other - seen.distance) < apart; };
        if (std::fabs(seen.across) > farthest || std::ranges::any_of(taken, isNear)) {
            continue;
        }
        taken.push_back(seen.distance);
        const float side = seen.across < 0.0f ? 1.0f : -1.0f;
        const float across = side * (plan.GetEdge(0, seen.distance, side) + besideRoad);
        const Vector3 place = plan.Beside(0, seen.distance, across);
        SceneObject& anchor = root.AddChild(std::string(ToText(landmark.kind)) + " Shot");
        anchor.SetLocalPose(place + Vector3::Up() * eyes,
                            Quaternion::LookRotation(plan.Beside(0, seen.distance, 0) - place));
        anchor.AddComponent<SimCinematicAnchor>();
    }
}

void SimCinematicAnchor::StandAtLandmarks() {
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add(&AddAnchors);
}

} // namespace cameras
