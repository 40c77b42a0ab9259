#pragma once
// BusEvents: what happens to the player's bus during a ride. Listeners are components, which leave the list with their
// scene.

#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "game/vehicle/passengers/Comfort.h"

namespace vehicle {

// Where the bus drives. The names are stored.
GAME_ENUM(ZELAreaType, int, None, BusStand, CitySmall, CityMedium, CityLarge, CityHill, Highway, RestStop)

struct BusEvents {
    // Stops.
    static inline engine::Event<float> OnBusParked;       // how exactly, 0..1; when the doors open for the first time
    static inline engine::Event<> OnBusReachedCheckPoint; // it is held at a stop
    static inline engine::Event<> OnBusNotificationsTriggerComplete;

    // The way.
    static inline engine::Event<float> OnTripProgressUpdated; // 0..1
    static inline engine::Event<ZELAreaType> OnAreaChanged;
    static inline engine::Event<const std::string&> OnScenarioTriggered; // a place that people talk about
    static inline engine::Event<int> OnSpeedLimitUpdate;                 // km/h

    // How it is driven.
    static inline engine::Event<> OnSuddenBrake;
    static inline engine::Event<> OnOverspeed;
    static inline engine::Event<> OnSpeedMaintained;
    static inline engine::Event<> OnIndicatorMissed;
    static inline engine::Event<> OnIndicatorWrong;
    static inline engine::Event<> OnIndicatorCorrect;
    static inline engine::Event<> OnOffRoad; // it shakes over a field or a verge
    static inline engine::Event<> OnStray;   // at least once a second while a wheel isn't on its carriageway
    static inline engine::Event<> OnAccident;
    static inline engine::Event<> SignalRuleBraked;   // it drove over a stop line at red
    static inline engine::Event<> SignalRuleFollowed; // at green
    static inline engine::Event<> SetIndicatorToNone; // asks for it

    // In the cabin. Temperatures are in °C.
    static inline engine::Event<AmenityType, bool /*isOn*/> OnAmenityStatusUpdated;
    static inline engine::Event<float> OnACCoolingUpdated; // degrees a second
    static inline engine::Event<float> OnCabinTemperatureChanged;
    static inline engine::Event<CabinTemperatureStatus> OnCabinTemperatureStatusChanged;
    static inline engine::Event<float> OnCabinTooHot; // again and again while it is
    static inline engine::Event<float> OnCabinTooCold;
    static inline engine::Event<Weather> OnWeatherChanged;
};

} // namespace vehicle
