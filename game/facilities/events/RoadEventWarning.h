#pragma once
// RoadEventWarning: tells the driver of a road event in time, as his own bus hides cones in its lane: with a sign on
// his map, and a word while he can still change lanes.

#include "game/facilities/events/RoadEventPoint.h"

#include <string>

namespace facilities {

class RoadEventWarning : public engine::Component {
    COMPONENT(RoadEventWarning, Component)

public:
    // Once it stands where it belongs.
    static void Attach(engine::SceneObject& event, RoadEventType type);

private:
    void EachFrame();
    bool IsHaltBefore(float bus) const;

    std::string _text;
    bool _isTold = false;
};

} // namespace facilities
