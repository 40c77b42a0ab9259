#include "game/cameras/SimCinematicView.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/physics/Physics.h"
#include "game/vehicle/input/CourseDriver.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimCinematicView)

std::vector<SimCinematicShot> MakeBusShots() {
    using enum SimShotKind;
    return {
        {"Roadside", Static, 3.0f, {12, 90}, {7, 13}, {1.3f, 2.2f}, 40.0f, 4.0f, 8.0f, {6, 100}, 3.0f},
        {"From above", Static, 2.5f, {25, 80}, {3, 6}, {7, 10}, 45.0f, 4.0f, 8.0f, {6, 100}, 1.0f},
        {"Beside the nose", Tracking, 0.0f, {12, 15}, {4.5f, 6}, {1.6f, 2.6f}, 45.0f, 4.0f, 8.0f, {0, 100}, 2.0f},
        {"Behind the wheel arch", Tracking, 0.0f, {-14, -11}, {3.5f, 5}, {1.2f, 2}, 48.0f, 4.0f, 8.0f, {0, 100}, 2.0f},
        {"Bird", Tracking, 0.0f, {-24, -18}, {0, 2}, {9, 12}, 42.0f, 4.0f, 8.0f, {0, 100}, 1.0f},
        {"Slow circle", Orbit, 0.0f, {12, 24}, {0, 0}, {2.5f, 5}, 45.0f, 4.0f, 8.0f, {0, 100}, 2.0f},
    };
}

static constexpr float slow = 5.0f; // m/s, as in yards: a pole or the bus's own wall stays in the picture

static float PickFrom(Vector2 range) { return Random::Shared().Range(range.x, range.y); }

Vector3 SimCinematicView::Setup::GetPlaceAfter(float degrees) const {
    return Quaternion::Euler(0.0f, -(orbitAngle + degrees), 0.0f) * place;
}

float SimCinematicShot::PickDuration() const { return PickFrom({MinDuration, std::max(MinDuration, MaxDuration)}); }

void SimCinematicView::OnBind() {
    GetVirtualCamera()->trackingTarget = &GetTarget()->GetObject();
    GetVirtualCamera()->lookAtTarget = &GetTarget()->GetObject();
    GetComponent<ComposerAim>()->targetOffset = {0.0f, _lookAtUpOffset, 0.0f};
}

void SimCinematicView::OnActivated() {
    _recent.clear();
    Cut(true);
}

void SimCinematicView::EachFrame() {
    if (!IsActive() || !GetTarget()) {
        return;
    }
    const double now = Time::GetNow();
    if (_current && _current->shot.Kind == SimShotKind::Orbit) {
        GetComponent<FollowBody>()->offset = _current->GetPlaceAfter(_orbitSpeed * static_cast<float>(now - _begunAt));
    }
    if (now >= _shotEndsAt || HasSubjectLeft() || HasLostSight(now)) {
        Cut();
    }
}

// --- Seeing ---

// Something hides the bus or comes into the lens. Who drives along with that is beside it now, and what stands comes
// soon.
bool SimCinematicView::HasLostSight(double now) {
    constexpr double patience = 0.1, least = 0.5; // seconds: a post passes sooner
    constexpr float ahead = 0.25f;                // seconds, so that it cuts before the bus is lost
    const Vector3 eye = GetVirtualCamera()->GetPose().position;
    const FilmedBus bus = FilmedBus::Of(*GetTarget()), soon = ForeseeBus(ahead);
    const bool isStanding = _current && _current->shot.Kind == SimShotKind::Static;
    const Vector3 eyeSoon = isStanding ? eye : eye + soon.position - bus.position;
    if (IsGood(eye, bus) && IsGood(eyeSoon, soon)) {
        _lastSeenAt = std::max(_lastSeenAt, now);
    }
    const bool isTouched = now > _begunAt + least && !(_sight.HasRoom(eye, bus) && _sight.HasRoom(eyeSoon, soon));
    return isTouched || now > _lastSeenAt + patience;
}

bool SimCinematicView::IsGood(Vector3 eye, const FilmedBus& bus) const {
    return _sight.GetSeenShare(eye, bus) >= LensSight::enough &&
           _sight.GetForegroundShare(eye, bus.position) <= LensSight::mostForeground;
}

// Along its lane when it drives by itself, or else straight on.
FilmedBus SimCinematicView::ForeseeBus(float seconds) const {
    constexpr float start = 0.7f, cruising = 10.0f; // m/s²: it may just be driving off; m/s
    FilmedBus bus = FilmedBus::Of(*GetTarget());
    const float speed = std::max(GetTarget()->GetSignals().GetSpeed(), 0.0f);
    const float way = speed * seconds + (speed < cruising ? start * 0.5f * seconds * seconds : 0.0f);
    const SceneObject& object = GetTarget()->GetObject();
    const Ref<vehicle::CourseDriver> driver = object.GetComponent<vehicle::CourseDriver>();
    constexpr float halfBus = 4.0f; // metres
    if (!driver || !driver->IsActiveAndEnabled() || way < halfBus) {
        bus.position = bus.position + object.GetForward() * way;
        return bus;
    }
    const Vector3 along = driver->GetLaneAhead(way + halfBus) - driver->GetLaneAhead(way - halfBus);
    if (along.Length() > halfBus) {
        bus.position = bus.position + driver->GetLaneAhead(way) - driver->GetLaneAhead(0.0f);
        bus.rotation = Quaternion::LookRotation(along.Normalized());
    }
    return bus;
}

Vector3 SimCinematicView::GetEye(const Setup& setup, const FilmedBus& bus, float seconds) const {
    if (setup.shot.Kind == SimShotKind::Static) {
        return setup.place;
    }
    Vector3 forward = bus.rotation * Vector3::Forward();
    forward.y = 0.0f;
    const Vector3 offset =
        setup.shot.Kind == SimShotKind::Orbit ? setup.GetPlaceAfter(_orbitSpeed * seconds) : setup.place;
    return bus.position + Quaternion::LookRotation(forward.Normalized()) * offset;
}

// It is small by then, while one that comes grows.
static bool HasDrivenAway(const FilmedBus& bus, Vector3 eye) {
    constexpr float farthest = 50.0f; // metres
    const Vector3 way = bus.position - eye;
    return way.Length() > farthest && Dot(way, bus.rotation * Vector3::Forward()) > 0.0f;
}

// Its wall would fill the picture.
static bool PassesTooNear(const FilmedBus& bus, Vector3 eye) {
    constexpr float nearest = 3.0f; // metres
    const Bounds around{bus.body.center, bus.body.extents + Vector3{nearest, nearest, 0.0f}};
    return around.Contains(bus.rotation.Inverse() * (eye - bus.position));
}

// All the way from one place to the next, as it moves on by some metres.
bool SimCinematicView::HasForeground(Vector3 from, Vector3 to, const FilmedBus& bus, float ahead, float most) const {
    constexpr float step = 1.5f; // metres
    const int steps = std::max(static_cast<int>(std::ceil(Distance(from, to) / step)), 1);
    for (int i = 1; i <= steps; ++i) {
        const Vector3 back = (from - to) * (1.0f - static_cast<float>(i) / static_cast<float>(steps));
        if (_sight.GetForegroundShare(to + back, bus.position + back, ahead) > most) {
            return true;
        }
    }
    return false;
}

// Seconds until then.
float SimCinematicView::ForeseeLoss(const Setup& setup) const {
    constexpr float step = 0.5f, steepest = 1.0f; // seconds; a roof isn't worth a picture
    const bool isStanding = setup.shot.Kind == SimShotKind::Static;
    const bool staysAtPoles = isStanding || GetTarget()->GetSignals().GetSpeed() < slow;
    const float mostForeground = staysAtPoles ? LensSight::mostStaying : LensSight::mostForeground;
    if (isStanding && _sight.IsUnderTree(setup.place)) {
        return 0.0f;
    }
    Vector3 before;
    for (float at = 0.0f; at < setup.duration; at += step) {
        const FilmedBus bus = ForeseeBus(at);
        const Vector3 eye = GetEye(setup, bus, at);
        const bool isBelow = isStanding && Flat(eye - bus.position).Length() < steepest * (eye.y - bus.position.y);
        const bool isBehindPole = staysAtPoles && !LensSight::HasFreeFront(eye, bus);
        const bool isBadDistance = isStanding && (HasDrivenAway(bus, eye) || PassesTooNear(bus, eye));
        if (isBelow || isBehindPole || isBadDistance || !_sight.Sees(eye, bus, at) ||
            (at > 0.0f && !LensSight::IsWayFree(before, eye)) ||
            HasForeground(at > 0.0f ? before : eye, eye, bus, at, mostForeground)) {
            return at;
        }
        before = eye;
    }
    return setup.duration;
}

bool SimCinematicView::HasSubjectLeft() const {
    const SimCinematicShot* shot = GetCurrentShot();
    if (!shot || shot->Kind != SimShotKind::Static) {
        return false;
    }
    const CameraPose& pose = GetComponent<VirtualCamera>()->GetPose();
    const Vector3 way = GetTarget()->GetObject().GetPosition() - pose.position;
    // One that halts so near shows no more than its wall.
    const bool isAtLens = way.Length() < 0.8f * GetTarget()->GetLength() && GetTarget()->GetSignals().GetSpeed() < slow;
    return way.Length() < 0.1f || isAtLens || Angle(way, pose.rotation * Vector3::Forward()) > _offScreenAngle;
}

// --- Choosing ---

void SimCinematicView::AddAnchors(std::vector<Setup>& setups) {
    const SceneObject& bus = GetTarget()->GetObject();
    for (const Ref<SimCinematicAnchor>& anchor : SimCinematicAnchor::GetActive()) {
        if (anchor->Weight > 0.0f &&
            anchor->IsUsable(bus, GetTarget()->GetSignals().GetSpeed(), _occluderLayers, _lookAtUpOffset)) {
            setups.push_back({.shot = anchor->GetShot(), .anchor = anchor});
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
            setups.push_back({.shot = shot, .index = i});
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

static constexpr float shortest = 1.5f; // seconds: where nothing sees the bus, the picture doesn't flicker

// The first that sees the bus long enough, or else the one that does longest.
std::optional<SimCinematicView::Setup> SimCinematicView::FindSetup(bool prefersClose) {
    constexpr int tries = 12; // all that a frame has time for
    std::optional<Setup> best;
    for (int i = 0; i < tries; ++i) {
        std::optional<Setup> setup = PickSetup(prefersClose);
        if (!setup) {
            break;
        }
        setup->duration = setup->shot.PickDuration();
        Place(*setup, prefersClose);
        if (!best || setup->seen > best->seen) {
            best = std::move(setup);
        }
        if (best->seen >= std::min(best->duration, best->shot.MinDuration)) {
            break;
        }
    }
    return best;
}

// Between walls most places see none of the bus. Then the old shot stays while the next frames look for others, and a
// first one only until then.
void SimCinematicView::Cut(bool prefersClose) {
    constexpr int longestSearch = 7; // frames
    if (!IsActive() || !GetTarget()) {
        return;
    }
    _sight = LensSight(GetTarget()->GetObject().GetPosition()); // the bus is elsewhere by now
    std::optional<Setup> found = FindSetup(prefersClose);
    if (!found) {
        return; // the old shot stays
    }
    const bool isHidden = found->seen < shortest, isFirst = !_current;
    if (isHidden && !isFirst && ++_searches < longestSearch) {
        return;
    }
    _searches = 0;
    _current = std::move(found);
    _begunAt = Time::GetNow();
    _shotEndsAt = isHidden && isFirst ? _begunAt : _begunAt + std::max(_current->seen, shortest);
    _lastSeenAt = _current->seen < shortest ? _shotEndsAt : _begunAt;
    if (_current->anchor) {
        _current->anchor->MarkUsed();
    } else {
        _recent.push_back(_current->index);
        while (static_cast<int>(_recent.size()) > _antiRepeatMemory) {
            _recent.pop_front();
        }
    }
    Apply(*_current);
    OnShotChanged.Raise(_current->shot);
}

// --- Placing ---

void SimCinematicView::Place(Setup& setup, bool isEntry) const {
    const SimCinematicShot& shot = setup.shot;
    const Vector2 range = shot.LeadRange;
    const float nearest = std::abs(range.x) <= std::abs(range.y) ? range.x : range.y;
    const float speed = GetTarget()->GetSignals().GetSpeed();
    const float lead = isEntry ? nearest : Clamp(speed * shot.LeadSeconds, range.x, range.y);
    if (setup.anchor) {
        setup.place = setup.anchor->GetObject().GetPosition();
    } else if (shot.Kind == SimShotKind::Static) {
        StandAtRoad(setup, lead);
        return;
    } else if (shot.Kind == SimShotKind::Tracking) {
        const float lateral = PickFrom(shot.LateralRange);
        const float side = Random::Shared().Value() < 0.5f ? -1.0f : 1.0f;
        setup.place = {lateral * side, PickFrom(shot.HeightRange), lead};
    } else {
        const float length = GetTarget()->GetLength();
        const float radius = isEntry ? std::max(range.x, 0.9f * length) : Clamp(1.4f * length, range.x, range.y);
        setup.place = {0.0f, PickFrom(shot.HeightRange), -radius};
        setup.orbitAngle = PickFrom({-180, 180});
    }
    setup.seen = ForeseeLoss(setup);
}

void SimCinematicView::Apply(const Setup& setup) {
    const SimCinematicShot& shot = setup.shot;
    GetVirtualCamera()->lens.fieldOfView = shot.FieldOfView > 0.0f ? shot.FieldOfView : GetBaseFieldOfView();
    FollowBody& follow = *GetComponent<FollowBody>();
    follow.SetEnabled(shot.Kind != SimShotKind::Static);
    if (shot.Kind == SimShotKind::Static) {
        GetObject().SetPosition(setup.place);
    } else {
        const float damping = shot.Kind == SimShotKind::Orbit ? 0.4f : 0.8f;
        follow.offset = shot.Kind == SimShotKind::Orbit ? setup.GetPlaceAfter(0.0f) : setup.place;
        follow.tracker.positionDamping = {damping, damping, damping};
    }
    GetVirtualCamera()->InvalidatePreviousState();
}

void SimCinematicView::StandAtRoad(Setup& setup, float lead) const {
    constexpr float aboveAll = 18.0f; // metres
    const float distance = PickFrom(setup.shot.LateralRange);
    const float height = PickFrom(setup.shot.HeightRange);
    const float lateral = Random::Shared().Chance(0.5f) ? -distance : distance;
    for (const float share : {1.0f, 0.6f, 0.3f}) { // less is hidden nearer to the bus
        if (TryPlace(setup, lead * share, lateral, height) || TryPlace(setup, lead * share, -lateral, height)) {
            return;
        }
    }
    TryPlace(setup, lead, lateral, height + aboveAll);
}

// A roof has a parapet that only is seen, and on a road somebody drives through a low camera.
static bool IsPlaceToStand(const SceneObject& ground, float height) {
    constexpr float aboveTraffic = 5.0f; // metres
    const bool isRoof = (foundation::wallLayers & MaskOf({ground.GetLayer()})) != 0;
    return height > aboveTraffic || (!isRoof && ground.GetTag() != foundation::carriagewayTag);
}

// Places it there in any case; false when that is no good place, or it loses the bus too soon.
bool SimCinematicView::TryPlace(Setup& setup, float lead, float lateral, float height) const {
    constexpr float above = 50.0f; // metres
    const SceneObject& bus = GetTarget()->GetObject();
    Vector3 forward = bus.GetForward();
    forward.y = 0.0f;
    forward = forward.Length() < 0.1f ? Vector3::Forward() : forward.Normalized();
    setup.place = bus.GetPosition() + forward * lead + Cross(Vector3::Up(), forward) * lateral;
    Hit ground;
    const Ray down{setup.place + Vector3::Up() * above, -Vector3::Up()};
    bool isGood = true;
    if (Physics::Raycast(down, 200.0f, ground, {.layers = _occluderLayers})) {
        setup.place = ground.point;
        isGood = IsPlaceToStand(ground.collider->GetObject(), height);
    }
    setup.place += Vector3::Up() * std::max(_groundClearance, height);
    setup.seen = isGood ? ForeseeLoss(setup) : 0.0f;
    return isGood && setup.seen >= std::min(setup.duration, setup.shot.MinDuration);
}

} // namespace cameras
