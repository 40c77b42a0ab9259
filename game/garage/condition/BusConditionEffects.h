#pragma once
// BusConditionEffects: what a worn bus feels and sounds like: it no longer pulls at speed, its engine runs rough and
// rattles, and its brakes squeak. A repair ends it at once.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class AudioSource;
class VehicleController;
class VehicleSounds;
} // namespace engine

namespace garage {

class BusConditionTracker;

class BusConditionEffects : public engine::Component {
    COMPONENT(BusConditionEffects, Component)

public:
    // Once the tracker beside it knows its bus.
    void Initialize();

    bool IsSpeedReduced() const { return _speedReduced; }
    bool IsEngineDegraded() const { return _engineDegraded; }
    float CappedTopSpeedKph() const { return _cappedTopSpeedKph; } // of a worn bus

private:
    void WhenDisabled();
    void EachFrame();
    void HandleConditionChanged(float condition, float capacity);
    float ConditionPowerModifier() const;
    void ApplyEngineSound(bool isDegraded);
    void FollowEngine();
    void SqueakWhenBraking();

    engine::Ref<BusConditionTracker> _tracker;
    engine::Ref<engine::VehicleController> _vehicle;
    engine::Ref<engine::VehicleSounds> _sounds;
    engine::Token _powerModifier = 0;
    float _cappedTopSpeedKph = 0.0f;
    float _baseMaxDistortion = 0.0f;
    float _basePitchOffset = 0.0f;
    engine::Ref<engine::AudioSource> _degradedLoopSource; // both are made when they are first heard
    engine::Ref<engine::AudioSource> _squeakSource;
    double _nextSqueakTime = 0.0;
    bool _speedReduced = false;
    bool _engineDegraded = false;
    bool _brakeSqueak = false;
};

} // namespace garage
