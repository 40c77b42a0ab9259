#include "game/facilities/foot/WayGiver.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/navigation/OnFoot.h"
#include "game/facilities/foot/ThirdPersonController.h"
#include "game/people/boarding/TripWalker.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using people::TripWalker;

namespace facilities {

COMPONENT_CODE(WayGiver)

static constexpr float room = 0.55f; // metres between him and the middle of whoever passes

// To the nearest of these places.
static float GetGap(Vector3 place, const std::vector<Vector3>& others) {
    float gap = infinity;
    for (const Vector3 other : others) {
        gap = std::min(gap, Flat(other - place).Length());
    }
    return gap;
}

void WayGiver::WhenCreated() {
    _legs = GetComponent<ThirdPersonController>();
    _walker = &GetObject().GetOrAddComponent<TripWalker>();
}

void WayGiver::WhenDisabled() { _legs->SetEnabled(true); }

void WayGiver::EachFrame() {
    constexpr float foreseen = 1.8f; // seconds
    constexpr double pause = 6.0;
    if (_walker->IsAtEnd()) {
        _walker->End();
        _legs->SetEnabled(true);
    }
    const bool wantsToGoOn = _legs->move != Vector2{};
    if (_walker->IsWalking() || (wantsToGoOn && Time::GetNow() < _nextStep) ||
        GetGap(GetObject().GetPosition(), TripWalker::FindPlacesAhead(GetObject(), foreseen)) > room) {
        return;
    }
    if (const std::optional<Vector3> place = FindPlaceAside()) {
        StepTo(*place);
        _nextStep = Time::GetNow() + pause;
    }
}

// The nearest one where he is in nobody's way.
std::optional<Vector3> WayGiver::FindPlaceAside() const {
    constexpr float later = 4.0f, turn = 30.0f; // seconds; degrees
    const Vector3 here = GetObject().GetPosition();
    std::vector<Vector3> others = TripWalker::FindPlacesAhead(GetObject(), later);
    for (const OnFoot::Person& other : OnFoot::GetAll()) {
        if (other.who != &GetObject() && AreOnSameGround(other.place.y, here.y)) {
            others.push_back(other.place);
        }
    }
    for (const float distance : {0.25f, 0.35f, 0.45f, 0.55f, 0.7f, 0.85f, 1.0f}) {
        std::optional<Vector3> best;
        float widest = room;
        for (float yaw = 0.0f; yaw < 360.0f; yaw += turn) {
            const Vector3 way = Quaternion::Euler(0, yaw, 0) * Vector3{0, 0, distance};
            const float gap = GetGap(here + way, others);
            if (const auto ground = gap > widest ? _legs->FindGroundBeside(way) : std::nullopt) {
                widest = gap;
                best = ground;
            }
        }
        if (best) {
            return best;
        }
    }
    return std::nullopt;
}

// Without turning: both feet come together after each step.
void WayGiver::StepTo(Vector3 place) {
    constexpr float longest = 0.6f, quick = 0.36f; // metres, seconds
    const SceneObject& self = GetObject();
    SceneObject& space = *self.GetParent();
    const Vector3 start = self.GetLocalPosition(), way = space.InverseTransformPoint(place) - start;
    const float yaw = self.GetLocalEulerAngles().y;
    std::vector<people::Mark> marks;
    if (way.Length() > longest) {
        marks.assign(2, {start + way * 0.5f, yaw, quick});
    }
    marks.push_back({start + way, yaw, quick});
    people::Trip trip(_walker->GetBody(), start, yaw, 0);
    trip.Walk(std::move(marks), 0, Dot(place - self.GetPosition(), self.GetRight()) > 0 ? 1 : 0);
    _legs->SetEnabled(false);
    _walker->Begin(std::move(trip), space);
}

} // namespace facilities
