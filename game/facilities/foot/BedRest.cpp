/*
 * Sends somebody on foot to a bed, keeps him there and brings him back to his feet. LieDown takes
 * his controls away and starts a trip in the bedside's own space. GetUp only notes the wish if he
 * is already sitting or lying; EachFrame waits for the running trip to end, starts a second one
 * that stands him up, and calls Finish after that. Finish gives the controls back, and disabling
 * the component leads there too.
 */
#include "game/facilities/foot/BedRest.h"

#include "engine/maths/Maths.h"
#include "game/facilities/foot/PlayerCharacterCameraInput.h"
#include "game/facilities/foot/ThirdPersonController.h"
#include "game/facilities/foot/WayGiver.h"
#include "game/people/boarding/TripWalker.h"
#include "game/people/figures/Figures.h"

#include <algorithm>
#include <cmath>
#include <iterator>

using namespace engine;
using people::Mark;
using people::Trip;

namespace facilities {

COMPONENT_CODE(BedRest)

static constexpr float backToTheBed = 90.0f;         // degrees
static constexpr Vector2 fromHisFeet{24.0f, 205.0f}; // degrees; papers lie on the left

void BedRest::WhenCreated() { _walker = &GetObject().GetOrAddComponent<people::TripWalker>(); }

void BedRest::LieDown(SceneObject& bedside) {
    SetFree(false);
    _bedside = &bedside;
    _hasSlept = false;
    // The angles are meant relative to the bed, so its heading is added: at 90 degrees the view
    // becomes {24, 295}.
    GetComponent<PlayerCharacterCameraInput>()->view = fromHisFeet + Vector2{0.0f, bedside.GetEulerAngles().y};
    _walker->Begin(PlanWay(), bedside);
}

// Round its corner, and with his back to it at last.
Trip BedRest::PlanWay() const {
    constexpr float trifle = 0.1f; // metres
    const Vector3 start = _bedside->InverseTransformPoint(GetObject().GetPosition());
    const Vector3 ahead = _bedside->InverseTransformDirection(GetObject().GetForward());
    float yaw = std::atan2(ahead.x, ahead.z) * radiansToDegrees;
    Trip trip(_walker->GetBody(), start, yaw, 0);
    std::vector<Mark> marks;
    Vector3 place = start;
    const auto turnTo = [&](float wanted) {
        // Goes the short way round, even past 180: from -170 to a wanted 170 it turns by -20 and
        // ends at -190, not through 340 degrees.
        const float next = yaw + DeltaAngle(yaw, wanted);
        std::ranges::copy(people::TurnRound(place, yaw, next), std::back_inserter(marks));
        yaw = next;
    };
    // The bed lies towards negative x. From {-1.5, 0, 2} he first walks to {0, 0, 2} and then
    // along its side to the origin; from a positive x the first corner is where he stands, and is
    // skipped as a trifle.
    for (const Vector3 corner : {Vector3{std::max(start.x, 0.0f), 0, start.z}, Vector3::Zero()}) {
        const Vector3 way = corner - place;
        if (way.Length() > trifle) {
            turnTo(std::atan2(way.x, way.z) * radiansToDegrees);
            people::WalkStraight(marks, place, corner, yaw);
            place = corner;
        }
    }
    turnTo(backToTheBed);
    marks.push_back({place, yaw});
    trip.Walk(std::move(marks), 0, 0);
    trip.UseBerth(mattress);
    trip.SitDown(0);
    return trip;
}

void BedRest::GetUp() {
    _hasSlept = bool(_bedside);
    if (_walker->GetSitShare() == 0.0f) {
        Finish(); // he hasn't been there yet
    }
}

// And takes a step away from it.
void BedRest::EachFrame() {
    constexpr Vector3 aside{0.35f, 0.0f, 0.0f}; // metres
    if (!_hasSlept || !_walker->IsAtEnd()) {
        return;
    }
    if (_walker->GetSitShare() == 0.0f) {
        Finish();
        return;
    }
    // Sitting down is dated before zero, so that this trip begins with him already on the bed and
    // StandUp can follow at 0.
    Trip trip(_walker->GetBody(), _walker->GetPlace(), backToTheBed, -2 * Trip::sitSeconds);
    trip.UseBerth(mattress);
    trip.SitDown(-2 * Trip::sitSeconds);
    trip.StandUp(0);
    trip.Walk({{_walker->GetPlace() + aside, backToTheBed}}, 0, 0);
    _walker->Begin(std::move(trip), *_bedside);
}

void BedRest::SetFree(bool isFree) {
    GetComponent<WayGiver>()->SetEnabled(isFree);
    GetComponent<ThirdPersonController>()->SetEnabled(isFree);
}

void BedRest::Finish() {
    // Finish may be called when nothing is going on, as from GetUp or on disabling; without a
    // bedside it leaves everything as it is.
    if (_bedside) {
        _bedside = nullptr;
        _hasSlept = false;
        _walker->End();
        GetComponent<people::GPUAnimator>()->SetBool(people::animations::lie, false);
        GetComponent<PlayerCharacterCameraInput>()->view.reset();
        SetFree(true);
    }
}

} // namespace facilities
