#pragma once
// The views of the ride camera, and the two runs of views that the view button walks through.

#include "engine/core/Enum.h"

namespace cameras {

GAME_ENUM(SimViewId, int, Chase, Orbit, Interior, Bumper, TopDown, Passenger, Cinematic, CharacterFollow,
          CharacterShoulder, CharacterFocus, InteriorCam, PassengerDoor, RestStopView, DriverSeat, IntermediateStop)

// While driving, and while the vehicle stands and is boarded or serviced.
GAME_ENUM(SimCycleSet, int, Normal, Special)

// From the driver's seat, or that of a passenger.
constexpr bool IsInside(SimViewId view) {
    using enum SimViewId;
    return view == Interior || view == InteriorCam || view == DriverSeat || view == Passenger;
}

// For whoever sets out: not back into the cabin, from where he wouldn't see the road.
constexpr SimViewId TurnToRoad(SimViewId view) { return view == SimViewId::InteriorCam ? SimViewId::Chase : view; }

} // namespace cameras
