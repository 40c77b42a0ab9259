#pragma once
// MobileWindshieldRain: rain on one pane. Its drops move in steps of their own, and what they leave stands in a texture
// that the pane's material shows. Its object is the middle of the pane, which it looks out of.

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "game/weatherfx/glass/MobileRainDropRenderer.h"
#include "game/weatherfx/glass/MobileWipers.h"

#include <memory>

namespace weatherfx {

class MobileWindshieldRain : public engine::Component {
    COMPONENT(MobileWindshieldRain, Component)

public:
    // All made at run time, by whoever adds the pane.
    MobileRainSimulation::Settings settings;
    MobileRainWiperMask::Resolution m_Resolution{512, 256}; // of all textures
    float m_ShapeRandomness = 0.35f;
    float m_RainStreakDecayRate = 1.0f; // of trails, a second
    float filmRate = 0.0f;              // how fast a film grows between drops, a second; below 0 it dries
    float rainedBefore = 0.0f;          // seconds before its first frame
    engine::Ref<MobileWipers> m_WipersScript;
    std::shared_ptr<engine::Material> m_RainMaterial; // gets the texture as _HeightMap

    engine::Vector2 WorldPosToWindshieldPos(engine::Vector3 world) const;
    void ResetRain(); // dry again
    void SetUpdateInterval(float seconds);
    float GetUpdateInterval() const { return _interval; }
    const MobileRainSimulation& GetSimulation() const { return _simulation; }

private:
    static constexpr int MaxCatchUpTicks = 4;

    void WhenStarted();
    void EachFrame();
    void RainBefore();
    void Step(double now, float deltaTime);
    void Draw(engine::Camera& camera);
    void MakeTextures();

    MobileRainSimulation _simulation;
    std::unique_ptr<MobileRainDropRenderer> _renderer; // with the first picture, as are all textures
    std::shared_ptr<engine::Material> _accumulate;
    std::shared_ptr<engine::Texture> _dropsTexture, _wiped, _heights, _nextHeights;
    float _interval = 0.05f;
    double _lastUpdateTime = 0.0;
    float _undrawn = 0.0f; // seconds of rain that no picture has shown
    bool _isInitialized = false;
    bool _isWiped = false; // the mask has changed since the last picture
};

// Drops run down, are blown up by the wind of the drive, and swing with the bus.
class MobileDropletsAcceleration : public engine::Component {
    COMPONENT(MobileDropletsAcceleration, Component)

public:
    // All made at run time, by whoever adds the pane.
    engine::Ref<MobileWindshieldRain> m_RainScript; // none: the one beside it
    engine::Ref<engine::SceneObject> m_VelocitySource;
    float m_AccelerationScale = 1.0f;
    float m_AddVelocityFactor = 0.5f;
    float m_ForwardSpeedVerticalFactor = 1.0f;
    engine::Vector3 m_GravityForce{0, -1, 0};

private:
    void WhenStarted();
    void EachPhysicsStep();

    engine::Vector3 _lastPosition;
    engine::Vector3 _lastVelocity;
};

} // namespace weatherfx
