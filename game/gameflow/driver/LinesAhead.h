#pragma once
// LinesAhead: where the bus has to wait whoever else is there: at red lights, before zebras on which people walk, and
// at booms, where it pays.

#include "game/gameflow/driver/OwnBus.h"
#include "game/gameflow/ride/StopLines.h"

#include <algorithm>

namespace gameflow {

class LinesAhead {
public:
    LinesAhead(const RouteDriver& driver, const OwnBus& bus) : _driver(driver), _bus(bus) {}

    void Look() { _lines.Look(_driver, _bus.GetNose(), _bus.GetSpeed()); } // each frame
    void PayToll() const;

    // Metres along the way to where its nose has to wait; infinite when it may drive on.
    float GetStopLine() const { return _lines.GetWait(); }
    float FindBoom() const;
    float FindNext() const { return std::min(GetStopLine(), FindBoom()); }
    bool IsClear(float ahead) const { return FindNext() > _bus.GetDistance() + ahead; } // for so many metres
    bool SeesSignal() const { return _lines.SeesSignal(); }

private:
    const RouteDriver& _driver;
    const OwnBus& _bus;
    StopLines _lines;
};

} // namespace gameflow
