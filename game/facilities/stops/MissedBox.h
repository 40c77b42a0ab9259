#pragma once
// MissedBox: tells a driver who halts beside a box on the ground which way and how far it is, as long as he stands
// there, and one who stands before a post on his way there how to get past.

#include "engine/maths/Vector.h"

#include <string>

namespace engine {
class SceneObject;
class VehicleController;
} // namespace engine

namespace facilities {

class MissedBox {
public:
    // Each frame. He has missed it while he is near, wants to go there, and isn't in it; as soon as that is over, what
    // he reads goes. True each time that he is told.
    bool TryTell(const engine::SceneObject& box, const engine::VehicleController& bus, bool isMissed);

private:
    void Tell(const std::string& advice); // an empty one takes the last one back
    void CountPushing(const engine::VehicleController& bus);

    float _stoodFor = 0.0f; // seconds
    engine::Vector3 _pushesAt;
    float _pushedFor = 0.0f; // seconds with his foot on the throttle there
    bool _isHeldUp = false;  // something was in his way when he was told last
    std::string _told;       // the last advice, as long as it holds
};

} // namespace facilities
