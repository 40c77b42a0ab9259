#pragma once
// FireworksDirector: in the evening and at night fireworks burst over the towns that the bus drives through, mostly
// where the player looks. They are as large on the screen as their distance asks for, and their bang comes late.

#include "engine/audio/AudioSource.h"
#include "engine/render/Camera.h"
#include "game/weatherfx/skylife/FireworkShell.h"

#include <array>
#include <optional>

namespace weatherfx {

class FireworksDirector : public engine::Component {
    COMPONENT(FireworksDirector, Component)

public:
    static void RegisterSounds();
    static FireworksDirector& Add(engine::SceneObject& parent);

    engine::Ref<engine::SceneObject> bus; // of the player; made at run time

    float _farVolume = 0.5f;     // of a bang from the farthest place
    float _minDistance = 200.0f; // metres from the bus
    float _maxDistance = 900.0f;
    engine::Vector2 _cooldown{15, 30}; // seconds between two
    float _startHour = 18.0f;
    float _endHour = 6.0f;
    float _lateCooldownScale = 0.5f;         // after midnight
    float _frontBias = 0.85f;                // how often one bursts where the camera looks
    float _frontScreenUse = 0.8f;            // of the screen's width
    engine::Vector2 _skyHeight{0.7f, 0.93f}; // of the screen's height, from near to far
    engine::Vector2 _rocketLife{0.9f, 1.5f}; // seconds, from near to far
    float _heightBoost = 1.5f;
    float _minElevation = 5.0f;                  // degrees
    engine::Vector2 _apparentRadius{6.5f, 2.2f}; // degrees, from near to far
    float _burstReach = 40.0f;                   // of a shell at scale 1
    float _burstDuration = 8.0f;                 // seconds
    float _farPlaneUse = 0.9f;                   // of what the camera sees

    FIELDS(_farVolume, _minDistance, _maxDistance, _cooldown, _startHour, _endHour, _lateCooldownScale, _frontBias,
           _frontScreenUse, _skyHeight, _rocketLife, _heightBoost, _minElevation, _apparentRadius, _burstReach,
           _burstDuration, _farPlaneUse)

    bool IsShowTime(float hour) const { return hour >= _startHour || hour < _endHour; }
    std::optional<engine::Vector3> TryPickPoint();
    void Fire(engine::Vector3 point);

    // The tangent of half the angle that a burst fills from so far away.
    float GetRadiusRatio(float distance) const;

private:
    struct Shot {
        engine::Ref<FireworkShell> Shell;
        engine::Ref<engine::AudioSource> Audio;
        engine::Vector3 Target;
        double End = -1.0;
        float Climb = 0.0f;
        float Radius = 0.0f;
    };

    engine::Routine WhenStarted();
    void EachLateFrame();
    float FitToCamera(const Shot& shot) const;
    void PlayBang(const Shot& shot, float delay);
    engine::Vector3 Place(engine::Vector3 point);
    bool IsHidden(engine::Vector3 point) const;
    engine::Vector3 AimIntoSky(engine::Vector3 point);
    engine::Vector3 GetOnScreen(float x, float y, float distance) const;
    engine::Vector3 GetEye() const;
    float GetFlatDistance(engine::Vector3 point) const;
    float GetFarness(float distance) const;
    float Raise(float height) const;
    float GetLeastHeight(float distance) const;

    engine::Ref<engine::Camera> _camera; // of the present frame
    std::array<Shot, 2> _shots;          // both may burn at once
    std::size_t _nextShot = 0;
    int _lastBang = -1;
    float _pickedRadius = 0.0f;
};

} // namespace weatherfx
