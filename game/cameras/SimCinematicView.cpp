#include "game/cameras/SimCinematicView.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/world/builders/Foliage.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimCinematicView)

std::vector<SimCinematicShot> MakeBusShots() {
    using enum SimShotKind;
    return {
        {"Roadside", Static, 3.0f, {12, 90}, {5, 11}, {1.3f, 2.2f}, 40.0f, 4.0f, 8.0f, {6, 100}, 3.0f},
        {"From above", Static, 2.5f, {25, 80}, {3, 6}, {7, 10}, 45.0f, 4.0f, 8.0f, {6, 100}, 1.0f},
        {"Beside the nose", Tracking, 0.0f, {7, 10}, {4.5f, 6}, {1.6f, 2.6f}, 45.0f, 4.0f, 8.0f, {0, 100}, 2.0f},
        {"Behind the wheel arch", Tracking, 0.0f, {-12, -9}, {3.5f, 5}, {1.2f, 2}, 48.0f, 4.0f, 8.0f, {0, 100}, 2.0f},
        {"Bird", Tracking, 0.0f, {-24, -18}, {0, 2}, {9, 12}, 42.0f, 4.0f, 8.0f, {0, 100}, 1.0f},
        {"Slow circle", Orbit, 0.0f, {12, 24}, {0, 0}, {2.5f, 5}, 45.0f, 4.0f, 8.0f, {0, 100}, 2.0f},
    };
}

static float PickFrom(Vector2 range) { return Random::Shared().Range(range.x, range.y); }

float SimCinematicShot::PickDuration() const { return PickFrom({MinDuration, std::max(MinDuration, MaxDuration)}); }

void SimCinematicView::OnBind() {
    GetVirtualCamera()->trackingTarget = &GetTarget()->GetObject();
    GetVirtualCamera()->lookAtTarget = &GetTarget()->GetObject();
    GetComponent<ComposerAim>()->targetOffset = {0.0f, _lookAtUpOffset, 0.0f};
    GetComponent<FollowBody>()->arm.obstacles = _occluderLayers;
}

void SimCinematicView::OnActivated() {
    _recent.clear();
    Cut(true);
}

void SimCinematicView::EachFrame() {
    if (!IsActive() || !GetTarget()) {
        return;
    }
    if (const SimCinematicShot* shot = GetCurrentShot(); shot && shot->Kind == SimShotKind::Orbit) {
        _orbitAngle += _orbitSpeed * Time::GetDelta();
        GetComponent<FollowBody>()->offset = GetOrbitOffset();
    }
    constexpr double patience = 0.6; // seconds: a post passes sooner
    if (!IsSubjectHidden()) {
        _lastSeenAt = Time::GetNow();
    }
    if (Time::GetNow() >= _shotEndsAt || HasSubjectLeft() || Time::GetNow() > _lastSeenAt + patience) {
        Cut();
    }
}

// --- Seeing ---

// Of whatever hides a bus: no grass.
static std::vector<Bounds> FindTrees() {
    constexpr float lowest = 2.0f; // metres
    const std::shared_ptr<Material> leaves = world::GetFoliageMaterial();
    std::vector<Bounds> trees;
    for (const Ref<LodGroup>& plant : Scenes::FindAll<LodGroup>()) {
        const Ref<MeshRenderer> near = plant->GetComponentInChildren<MeshRenderer>();
        if (near && !near->materials.empty() && near->materials.front() == leaves &&
            near->GetWorldBounds().GetSize().y > lowest) {
            trees.push_back(near->GetWorldBounds());
        }
    }
    return trees;
}

// The crown is a ball in the upper part of the box around its tree.
static bool HidesBehindLeaves(const Bounds& tree, Vector3 place, Vector3 eye) {
    const Vector3 reach = tree.extents * Vector3{1.0f, 0.6f, 1.0f};
    const Vector3 middle = tree.center + Vector3::Up() * (tree.extents.y - reach.y);
    const Vector3 shrink{1.0f / reach.x, 1.0f / reach.y, 1.0f / reach.z}; // makes the ball round
    const Vector3 from = (place - middle) * shrink;
    const Vector3 way = (eye - place) * shrink;
    return (from + way * Clamp01(-Dot(from, way) / way.SquareLength())).SquareLength() < 1.0f;
}

// Leaves have no colliders. A cut tries several places, and looking for all plants takes milliseconds.
const std::vector<Bounds>& SimCinematicView::GetTrees() {
    if (!_trees) {
        _trees = FindTrees();
    }
    return *_trees;
}

// One place along the bus, from which one looks: no ray meets a bridge from below, nor a van from within.
bool SimCinematicView::IsHiddenFrom(Vector3 eye, float along, LayerMask layers) {
    const Vector3 place = GetTarget()->GetObject().TransformPoint({0.0f, _lookAtUpOffset, along});
    return Physics::IsLineBlocked(place, eye, {.layers = layers}) ||
           std::ranges::any_of(GetTrees(), [&](const Bounds& tree) { return HidesBehindLeaves(tree, place, eye); });
}

// All of it, by a bridge, a tree or a van that overtakes.
bool SimCinematicView::IsSubjectHidden() {
    const LayerMask layers = _occluderLayers | foundation::MaskOf({foundation::Layer::AIVehicle});
    const Vector3 eye = GetComponent<VirtualCamera>()->GetPose().position;
    const float reach = 0.4f * GetTarget()->GetLength();
    return std::ranges::all_of(std::array{0.0f, reach, -reach},
                               [&](float along) { return IsHiddenFrom(eye, along, layers); });
}

bool SimCinematicView::HasSubjectLeft() const {
    const SimCinematicShot* shot = GetCurrentShot();
    if (!shot || shot->Kind != SimShotKind::Static) {
        return false;
    }
    const CameraPose& pose = GetComponent<VirtualCamera>()->GetPose();
    const Vector3 way = GetTarget()->GetObject().GetPosition() - pose.position;
    return way.Length() < 0.1f || Angle(way, pose.rotation * Vector3::Forward()) > _offScreenAngle;
}

// --- Choosing ---

bool SimCinematicView::IsAmongLeaves(Vector3 eye, Vector3 sight) {
    return std::ranges::any_of(GetTrees(), [&](const Bounds& tree) {
        const auto hides = [&](float ahead) { return tree.Contains(eye + sight.Normalized() * ahead); };
        return hides(0.0f) || hides(3.0f) || hides(6.0f);
    });
}

void SimCinematicView::AddAnchors(std::vector<Setup>& setups) {
    const SceneObject& bus = GetTarget()->GetObject();
    const Vector3 middle = bus.GetPosition() + Vector3::Up() * _lookAtUpOffset;
    for (const Ref<SimCinematicAnchor>& anchor : SimCinematicAnchor::GetActive()) {
        const Vector3 place = anchor->GetObject().GetPosition();
        if (anchor->Weight > 0.0f &&
            anchor->IsUsable(bus, GetTarget()->GetSignals().GetSpeed(), _occluderLayers, _lookAtUpOffset) &&
            !IsAmongLeaves(place, middle - place)) {
            setups.push_back({anchor->GetShot(), -1, anchor});
        }
    }
}

void SimCinematicView::AddShots(std::vector<Setup>& setups, bool prefersClose, bool avoidsRecent) const {
    const float speed = GetTarget()->GetSignals().GetSpeed();
    for (int i = 0; i < static_cast<int>(_shots.size()); ++i) {
        const SimCinematicShot& shot = _shots[static_cast<std::size_t>(i)];
        const bool isRecent = avoidsRecent && std::ranges::count(_recent, i) > 0;
        const bool isFar = prefersClose && shot.Kind == SimShotKind::Static;
        if (shot.Weight > 0.0f && shot.SuitsSpeed(speed) && !isRecent && !isFar) {
            setups.push_back({shot, i, {}});
        }
    }
}

// None when nothing suits.
std::optional<SimCinematicView::Setup> SimCinematicView::PickSetup(bool prefersClose) {
    std::vector<Setup> setups;
    if (_useEnvironmentAnchors && !prefersClose) {
        AddAnchors(setups);
    }
    AddShots(setups, prefersClose, true);
    if (setups.empty()) {
        AddShots(setups, prefersClose, false);
    }
    if (setups.empty()) {
        return prefersClose ? PickSetup(false) : std::nullopt;
    }
    float total = 0.0f;
    for (const Setup& setup : setups) {
        total += setup.shot.Weight;
    }
    float left = Random::Shared().Range(0.0f, total);
    const auto picked =
        std::ranges::find_if(setups, [&](const Setup& setup) { return (left -= setup.shot.Weight) <= 0.0f; });
    return picked == setups.end() ? setups.back() : *picked;
}

void SimCinematicView::Cut(bool prefersClose) {
    _trees.reset(); // the bus is elsewhere by now
    std::optional<Setup> picked = IsActive() && GetTarget() ? PickSetup(prefersClose) : std::nullopt;
    if (!picked) {
        return; // the old shot stays
    }
    _current = std::move(picked);
    const SimCinematicShot& shot = _current->shot;
    _shotEndsAt = Time::GetNow() + shot.PickDuration();
    _lastSeenAt = Time::GetNow();
    if (_current->anchor) {
        _current->anchor->MarkUsed();
        GetVirtualCamera()->lens.fieldOfView = shot.FieldOfView > 0.0f ? shot.FieldOfView : GetBaseFieldOfView();
        GetComponent<FollowBody>()->SetEnabled(false);
        GetObject().SetPosition(_current->anchor->GetObject().GetPosition());
    } else {
        _recent.push_back(_current->index);
        while (static_cast<int>(_recent.size()) > _antiRepeatMemory) {
            _recent.pop_front();
        }
        Apply(shot, prefersClose);
    }
    GetVirtualCamera()->InvalidatePreviousState();
    OnShotChanged.Raise(shot);
}

// --- Placing ---

void SimCinematicView::Apply(const SimCinematicShot& shot, bool isEntry) {
    GetVirtualCamera()->lens.fieldOfView = shot.FieldOfView > 0.0f ? shot.FieldOfView : GetBaseFieldOfView();
    const Vector2 range = shot.LeadRange;
    const float nearest = std::abs(range.x) <= std::abs(range.y) ? range.x : range.y;
    const float speed = GetTarget()->GetSignals().GetSpeed();
    const float lead = isEntry ? nearest : Clamp(speed * shot.LeadSeconds, range.x, range.y);
    GetComponent<FollowBody>()->SetEnabled(shot.Kind != SimShotKind::Static);
    if (shot.Kind == SimShotKind::Static) {
        StandAtRoad(shot, lead);
    } else if (shot.Kind == SimShotKind::Tracking) {
        const float lateral = PickFrom(shot.LateralRange);
        const float side = Random::Shared().Value() < 0.5f ? -1.0f : 1.0f;
        RideAlong({lateral * side, PickFrom(shot.HeightRange), lead}, 0.8f);
    } else {
        const float length = GetTarget()->GetLength();
        _orbitRadius = isEntry ? std::max(range.x, 0.9f * length) : Clamp(1.4f * length, range.x, range.y);
        _orbitHeight = PickFrom(shot.HeightRange);
        _orbitAngle = PickFrom({-180, 180});
        RideAlong(GetOrbitOffset(), 0.4f);
    }
}

Vector3 SimCinematicView::GetOrbitOffset() const {
    const float angle = _orbitAngle * degreesToRadians;
    return {std::sin(angle) * _orbitRadius, _orbitHeight, -std::cos(angle) * _orbitRadius};
}

void SimCinematicView::RideAlong(Vector3 offset, float damping) {
    FollowBody& follow = *GetComponent<FollowBody>();
    follow.offset = offset;
    follow.tracker.positionDamping = {damping, damping, damping};
}

void SimCinematicView::StandAtRoad(const SimCinematicShot& shot, float lead) {
    constexpr float aboveAll = 18.0f; // metres
    const float distance = PickFrom(shot.LateralRange);
    const float height = PickFrom(shot.HeightRange);
    const float lateral = Random::Shared().Chance(0.5f) ? -distance : distance;
    for (const float share : {1.0f, 0.6f, 0.3f}) { // less is hidden nearer to the bus
        if (TryPlace(lead * share, lateral, height) || TryPlace(lead * share, -lateral, height)) {
            return;
        }
    }
    TryPlace(lead, lateral, height + aboveAll);
}

// A roof has a parapet that only is seen, and on a road somebody drives through a low camera.
static bool IsPlaceToStand(const SceneObject& ground, float height) {
    constexpr float aboveTraffic = 5.0f; // metres
    const bool isRoof = (foundation::wallLayers & MaskOf({ground.GetLayer()})) != 0;
    return height > aboveTraffic || (!isRoof && ground.GetTag() != foundation::carriagewayTag);
}

// Puts the camera there in any case; false when that is no good place, or it doesn't see the bus.
bool SimCinematicView::TryPlace(float lead, float lateral, float height) {
    constexpr float above = 50.0f; // metres
    const SceneObject& bus = GetTarget()->GetObject();
    Vector3 forward = bus.GetForward();
    forward.y = 0.0f;
    forward = forward.Length() < 0.1f ? Vector3::Forward() : forward.Normalized();
    Vector3 place = bus.GetPosition() + forward * lead + Cross(Vector3::Up(), forward) * lateral;
    Hit ground;
    const Ray down{place + Vector3::Up() * above, -Vector3::Up()};
    bool isGood = true;
    if (Physics::Raycast(down, 200.0f, ground, {.layers = _occluderLayers})) {
        place = ground.point;
        isGood = IsPlaceToStand(ground.collider->GetObject(), height);
    }
    place += Vector3::Up() * std::max(_groundClearance, height);
    GetObject().SetPosition(place);
    const Vector3 sight = bus.GetPosition() + Vector3::Up() * _lookAtUpOffset - place;
    return isGood && !IsHiddenFrom(place, 0.0f, _occluderLayers) && !IsAmongLeaves(place, sight);
}

} // namespace cameras
