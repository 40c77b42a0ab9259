#pragma once
// WeatherZone: a place with weather of its own, for as long as the player's vehicle is in it. Its collider is the
// place.

#include "engine/physics/Collider.h"
#include "game/sky/WeatherSchedule.h"

namespace sky {

class WeatherZone : public engine::Component {
    COMPONENT(WeatherZone, Component)

public:
    static constexpr bool isOnePerObject = true;

    engine::Ref<WeatherType> weather; // none leaves it to the schedule
    engine::Ref<WeatherSchedule> schedule;
    int priority = 0;                // of zones that overlap the highest counts, then the one entered last
    float transitionSeconds = -1.0f; // -1 is as the weather has it
    bool restoreOnExit = true;
    std::string activatorTag = "Player"; // empty is everybody
    engine::LayerMask activatorLayers = engine::allLayers;

    FIELDS(weather, schedule, priority, transitionSeconds, restoreOnExit, activatorTag, activatorLayers)

    bool IsActive() const { return _occupants > 0; }
    int GetOccupants() const { return _occupants; }
    bool HasSchedule() const { return schedule && schedule->HasAnyEntries(); }
    bool HasFixedWeather() const { return static_cast<bool>(weather); }
    // False when whoever entered it is gone.
    bool IsStillValid() const;

    // For whoever enters and leaves without a collider.
    void Enter();
    void Exit();
    void ForceExit();
    void ForgetOccupants();

private:
    void WhenCreated();
    void WhenDisabled() { ForceExit(); }
    void WhenTriggerEntered(engine::Collider& other);
    void WhenTriggerLeft(engine::Collider& other);
    bool Accepts(const engine::Collider& other) const;

    int _occupants = 0;
    bool _hasActivator = false;
    engine::Ref<engine::Collider> _lastActivator;
};

} // namespace sky
