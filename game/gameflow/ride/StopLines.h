#pragma once
// StopLines: where a bus that drives itself has to wait on its way: at red lights, and before zebras on which people
// walk. When a light is no longer green it halts if it can do so without throwing anybody off his feet.
//
//   lines.Look(*driver, nose, speed);            // each frame
//   float room = lines.GetWait() - driver->GetDistance() - nose;

#include "engine/maths/Maths.h"
#include "game/ai_vehicles/brain/YellowChoice.h"

#include <map>

namespace gameflow {

class RouteDriver;

class StopLines {
public:
    // `nose` is how far the bus reaches before its middle, in metres; `speed` is in m/s.
    void Look(const RouteDriver& driver, float nose, float speed);

    float GetWait() const { return _wait; } // metres along the way, for its nose; infinite when it may drive on
    bool SeesSignal() const { return _seesSignal; }

private:
    float _wait = engine::infinity;
    bool _seesSignal = false;
    std::map<int, ai_vehicles::YellowChoice> _choices; // at the controls before it that aren't green, by their ids
};

} // namespace gameflow
