#pragma once
// StopLines: where a bus that drives itself has to wait on its way: at red lights, and before zebras on which people
// walk. When a light is no longer green it makes up its mind: a bus that can halt without throwing anybody off his feet
// halts, others drive through.
//
//   lines.Look(*driver, nose, speed);            // each frame
//   float room = lines.GetWait() - driver->GetDistance() - nose;

#include "engine/maths/Maths.h"

#include <map>

namespace gameflow {

class RouteDriver;

class StopLines {
public:
    // `nose` is how far the bus reaches before its middle, in metres; `speed` is in m/s.
    void Look(const RouteDriver& driver, float nose, float speed);

    float GetWait() const { return _wait; } // metres along the way; infinite when it may drive on
    bool SeesSignal() const { return _seesSignal; }

private:
    float _wait = engine::infinity;
    bool _seesSignal = false;
    std::map<int, bool> _goesOn; // through the controls before it that aren't green, by their ids
};

} // namespace gameflow
