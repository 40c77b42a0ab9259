#pragma once
// DrivingSounds: what is heard of a bus beside its engine: tyres and wind, air that leaves the brakes, and the relay of
// the indicators.

#include "engine/audio/AudioSource.h"
#include "engine/vehicle/VehicleSounds.h"

namespace engine {
class VehicleController;
class VehicleLights;
} // namespace engine

namespace vehicle {

class DrivingSounds : public engine::Component {
    COMPONENT(DrivingSounds, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::VehicleSounds>;

    float tyreVolume = 0.18f; // at 50 km/h
    float windVolume = 0.3f;  // at 100 km/h
    float airVolume = 0.3f;
    float relayVolume = 0.75f;

    FIELDS(tyreVolume, windVolume, airVolume, relayVolume)

private:
    void WhenStarted();
    void WhenDisabled();
    void EachFrame();
    void LetAirOut();
    void FollowSpeed();
    void FollowIndicators();

    engine::Ref<engine::VehicleController> _vehicle;
    engine::Ref<engine::VehicleLights> _lights;
    engine::Ref<engine::AudioSource> _tyres;
    engine::Ref<engine::AudioSource> _wind;
    engine::Ref<engine::AudioSource> _air;
    engine::Ref<engine::AudioSource> _relay;
    bool _wasIndicatorLit = false;
};

} // namespace vehicle
