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
    // Each frame. He has missed it while he is near, wants to go there, and isn't in it; as soon as that is over, what
    // he reads goes. True each time that he is told.
    bool TryTell(const engine::SceneObject& box, const engine::VehicleController& bus, bool isMissed);

private:
    void Tell(const char* advice); // null takes the last one back

    float _stoodFor = 0.0f;      // seconds
    const char* _told = nullptr; // the last advice, as long as it holds
};

} // namespace facilities
