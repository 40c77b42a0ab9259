#pragma once
// WheelSplash: a lighter spray than VehicleWheelSplash, for any points that move over puddles: drops and a thin mist.

#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace weatherfx {

class WheelSplash : public engine::Component {
    COMPONENT(WheelSplash, Component)

public:
    std::vector<engine::Ref<engine::SceneObject>> emitters; // none: those of the scene's CollisionRippleManager
    float puddleThreshold = 0.06f;                          // least water that splashes, 0..1
    float minSpeed = 1.5f;                                  // m/s
    float fullSpeed = 9.0f;
    float sprayRate = 170.0f; // a second
    float spraySize = 0.17f;  // metres
    float sprayLife = 0.55f;  // seconds
    float mistRate = 90.0f;
    float mistSize = 4.0f;
    float mistLife = 1.1f;
    engine::Color tint{0.86f, 0.9f, 0.98f, 0.7f};
    float tierScale = 1.0f; // 0 is none
    FIELDS(emitters, puddleThreshold, minSpeed, fullSpeed, sprayRate, spraySize, sprayLife, mistRate, mistSize,
           mistLife, tint, tierScale)

    std::size_t CountParticles() const;

private:
    struct Point {
        engine::Ref<engine::SceneObject> object;
        engine::Ref<engine::Particles> spray;
        engine::Ref<engine::Particles> mist;
        float sprayDue = 0.0f; // shares of particles
        float mistDue = 0.0f;
        engine::Vector3 last;
        bool hasLast = false;
    };

    void WhenStarted();
    void EachFrame();
    void Splash(Point& point, engine::Vector3 place, engine::Vector3 way, float strength, float speedShare);

    std::vector<Point> _points;
};

} // namespace weatherfx
