#pragma once
// SkyBirds: on fair days flocks of birds circle, glide or wander far ahead. When the sun is low or clouds gather, they
// leave.

#include "engine/maths/Matrix4x4.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

#include <memory>
#include <vector>

namespace weatherfx {

class SkyBirds : public engine::Component {
    COMPONENT(SkyBirds, Component)

public:
    static constexpr int MaxBirds = 16;
    CLASS_ENUM(Style, int, Kettle, Glide, Wander) // kettles go round in warm air that rises

    engine::Ref<engine::Camera> targetCamera;
    engine::Vector2 groupSize{3, 12};                 // birds, from and to
    engine::Vector2 spawnDistanceOfFar{0.13f, 0.18f}; // of how far the camera sees: nearer than 300 m one sees wings
    engine::Vector2 spawnElevation{6, 10};            // degrees: over roofs, and below the signs on the screen
    float despawnOfFar = 0.95f;
    float outOfViewElevation = 30.0f; // degrees
    float glideSpeed = 13.0f;         // metres a second
    engine::Vector2 gapSeconds{15, 60};
    float maxCloudCoverage = 0.6f;
    float minSunAltitude = 3.0f; // degrees

    FIELDS(targetCamera, groupSize, spawnDistanceOfFar, spawnElevation, despawnOfFar, outOfViewElevation, glideSpeed,
           gapSeconds, maxCloudCoverage, minSunAltitude)

    // For this camera; there is one flock at a time, smaller on weak machines.
    static SkyBirds& Install(const engine::Ref<engine::Camera>& camera);

    int GetCount() const { return static_cast<int>(_birds.size()); }
    bool IsLeaving() const { return _leaving; }
    bool SkyAllows() const;
    void SpawnGroup();
    engine::Vector3 GetGroupCentre() const;

private:
    struct Bird {
        engine::Vector3 position;
        float yaw = 0.0f;  // radians, 0 faces +z
        float bank = 0.0f; // radians
        float speed = 0.0f;
        engine::Vector3 centre; // of its circle
        float radius = 0.0f;
        float turn = 1.0f;  // 1 or -1
        float angle = 0.0f; // radians, on the circle
        float baseHeight = 0.0f;
        float seed = 0.0f;
        float flapPhase = 0.0f;
        float flap = 0.0f; // 0..1, how much it beats its wings
        float flapTimer = 0.0f;
        bool isFlapping = false;
        float scale = 1.0f;
    };

    void WhenEnabled();
    void EachFrame();
    void Draw(engine::Camera& camera);
    bool IsOutOfView(float deltaTime);
    void Leave();
    float Steer(Bird& bird, float deltaTime) const;
    void Fly(Bird& bird, float deltaTime) const;
    static void Flap(Bird& bird, float deltaTime);

    std::vector<Bird> _birds;
    std::vector<engine::Matrix4x4> _places; // lent to the renderer
    std::vector<engine::Vector4> _flaps;
    Style _style = Style::Kettle;
    float _time = 0.0f;
    float _gap = 0.0f; // seconds until the next flock
    float _behindTime = 0.0f;
    bool _leaving = false;
};

// A bird of 2.4 metres from wing to wing, looking along +z.
const std::shared_ptr<engine::Mesh>& GetSkyBirdMesh();

} // namespace weatherfx
