#pragma once
// MissedBox: tells a driver who halts just beside a box on the ground how to get into it, as long as he stands there.
// His bus hides it from him.

namespace engine {
class SceneObject;
class VehicleController;
} // namespace engine

namespace facilities {

class MissedBox {
public:
    // Each frame, with whether he is near and wants to go there, and isn't in it: else what he reads goes. True as he
    // is told, each time.
    bool TryTell(const engine::SceneObject& box, const engine::VehicleController& bus, bool isMissed);

private:
    float _stoodFor = 0.0f; // seconds
    const char* _told = nullptr;
};

} // namespace facilities
