#include "game/people/boarding/TripWalker.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/navigation/OnFoot.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Figures.h"

#include <algorithm>

namespace people {

using engine::Quaternion;
using engine::Ref;
using engine::Vector3;

COMPONENT_CODE(TripWalker)

namespace {

constexpr float leastGap = 0.58f;      // metres between two who are under way
constexpr float besideAisle = 0.46f;   // metres from its middle: others can pass
constexpr float cabinFloor = 0.8f;     // metres above the road from which on somebody is inside
constexpr float doorway = 3.0f;        // metres before the middle, where the seats end
constexpr float fadeIn = 0.25f;        // seconds
constexpr float posedDistance = 45.0f; // metres up to which each step can be seen

std::vector<const TripWalker*>& GetWalkers() {
    static auto& walkers = *new std::vector<const TripWalker*>;
    return walkers;
}

bool IsBetweenSeats(Vector3 place) {
    return place.y > cabinFloor && std::abs(place.x) > besideAisle && place.z < doorway;
}

} // namespace

void TripWalker::WhenCreated() {
    _figure = GetComponent<GPUAnimatorInstance>();
    _animator = GetComponent<GPUAnimator>();
    _shade = GetObject().FindChild("Shade");
}

void TripWalker::Begin(Trip trip, engine::SceneObject& space) {
    End();
    _before = _figure->GetPose();
    _trip = std::move(trip);
    _start = engine::Time::GetNow();
    _space = &space;
    GetWalkers().push_back(this);
    Show();
}

void TripWalker::End() {
    if (!_trip) {
        return;
    }
    _trip.reset();
    std::erase(GetWalkers(), this);
    _figure->EndPose();
    _animator->SetFloat(animations::locomotion, 0.0f);
}

bool TripWalker::IsInRow() const { return _trip && IsBetweenSeats(GetPlace()); }

float TripWalker::GetTime() const { return static_cast<float>(engine::Time::GetNow() - _start); }

void TripWalker::Show() {
    if (!_trip || !_space) {
        return;
    }
    const float time = GetTime();
    const Vector3 place = _trip->GetPlace(time);
    const Quaternion turn = Quaternion::Euler(0, _trip->GetYaw(time), 0);
    engine::SceneObject& self = GetObject();
    if (self.GetParent() == _space.Get()) {
        self.SetLocalPose(place, turn);
    } else {
        self.SetPose(_space->TransformPoint(place), _space->GetRotation() * turn);
    }
    if (_shade) {
        _shade->SetActive(place.y < cabinFloor);
    }
    // What is seen when the trip is over, or from far away.
    _animator->SetBool(_trip->HasBerth() ? animations::lie : animations::sit, _trip->IsSitting(time));
    const float speed = Distance(_trip->GetPlace(time + 0.1f), _trip->GetPlace(time - 0.1f)) / 0.2f;
    _animator->SetFloat(animations::locomotion, std::min(speed / 1.3f, 1.0f));
    if (FigureDriver::GetSquaredDistance(self.GetPosition()) > posedDistance * posedDistance) {
        _figure->EndPose();
        return;
    }
    Poser pose(GetBody());
    const auto now = static_cast<float>(std::fmod(engine::Time::GetNow(), 1000.0));
    _trip->Pose(pose, time, Motion::Stand, now);
    if (time < fadeIn && !_trip->IsSitting(time)) {
        Poser before = *_before;
        before.Fade(pose, engine::SmoothStep(0, 1, time / fadeIn));
        pose = before;
    }
    _figure->ShowPose(pose);
}

std::vector<TripWalker::Bystander> TripWalker::FindBystanders(const engine::SceneObject& bus, const TripWalker& self) {
    constexpr float reach = 8.0f, steps = 0.6f; // metres from its middle line; and above the road
    std::vector<Bystander> bystanders;
    for (const engine::OnFoot::Person& person : engine::OnFoot::GetAll()) {
        const Ref<TripWalker> walker = person.who->GetComponent<TripWalker>();
        const Vector3 place = bus.InverseTransformPoint(person.place);
        const bool isUnderWay = walker && walker->IsWalking();
        if (person.who != &self.GetObject() && !isUnderWay && !person.who->IsChildOf(bus) && place.y < steps &&
            std::abs(place.x) < reach) {
            bystanders.push_back({Flat(place), Flat(bus.InverseTransformDirection(person.velocity))});
        }
    }
    return bystanders;
}

std::vector<Vector3> TripWalker::FindPlacesAhead(const engine::SceneObject& person, float seconds) {
    constexpr float step = 0.1f, reach = 5.0f; // seconds; metres
    const Vector3 here = person.GetPosition();
    std::vector<Vector3> places;
    for (const TripWalker* walker : GetWalkers()) {
        if (&walker->GetObject() == &person || !walker->_space ||
            Distance(walker->GetObject().GetPosition(), here) > reach) {
            continue;
        }
        const float now = walker->GetTime(), end = std::min(now + seconds, walker->_trip->GetEnd());
        for (float time = now; time <= end; time += step) {
            const Vector3 place = walker->_space->TransformPoint(walker->_trip->GetPlace(time));
            if (engine::AreOnSameGround(place.y, here.y)) {
                places.push_back(place);
            }
        }
    }
    return places;
}

// He may halt anywhere on his way. Whoever stands there is passed.
static bool DoesAnybodyComeAlong(const Trip& trip, const std::vector<TripWalker::Bystander>& bystanders) {
    constexpr float step = 0.1f, foreseen = 1.2f, walking = 0.2f, room = 0.4f; // seconds; m/s; metres
    return std::ranges::any_of(bystanders, [&](const TripWalker::Bystander& other) {
        bool isInWay = false;
        for (float time = 0; time < foreseen && !isInWay; time += step) {
            const Vector3 way = other.velocity * time, here = Flat(trip.GetPlace(time)) - other.place;
            const float share = engine::Clamp01(Dot(here, way) / std::max(way.SquareLength(), 1e-6f));
            isInWay = Distance(here, way * share) < room;
        }
        return isInWay && other.velocity.Length() > walking;
    });
}

bool TripWalker::IsClear(const Trip& trip, const engine::SceneObject& bus, const TripWalker& self) {
    constexpr float step = 0.1f;      // seconds
    constexpr float lingering = 0.7f; // the same, before the door, until whoever has got out goes on
    for (const TripWalker* other : GetWalkers()) {
        if (other == &self || other->_space.Get() != &bus) {
            continue;
        }
        const float ahead = other->GetTime();
        const float end = std::min(trip.GetEnd(), other->_trip->GetEnd() - ahead + lingering);
        for (float time = 0; time < end; time += step) {
            const Vector3 here = trip.GetPlace(time), there = other->_trip->GetPlace(time + ahead);
            if (!IsBetweenSeats(here) && !IsBetweenSeats(there) && Distance(here, there) < leastGap) {
                return false;
            }
        }
    }
    return !DoesAnybodyComeAlong(trip, FindBystanders(bus, self));
}

} // namespace people
