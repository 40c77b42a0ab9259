#pragma once
// IBus: a bus as its passengers see it, the player's as well as any other. IPlayerBus: the player's as stops see it.

#include "engine/scene/Component.h"
#include "game/vehicle/passengers/BusState.h"

namespace people {
class BusDoor;
class LuggageContainer;
class SittingRow;
} // namespace people

namespace facilities {
class BusStop;
}

namespace vehicle {

// Whoever a bus counts as a passenger. Implemented by components and other engine objects.
class IPassenger {
protected:
    virtual ~IPassenger() = default;
};

class IBus {
public:
    // Passengers follow it, and are its children while they are aboard.
    virtual engine::SceneObject& GetBusTransform() const = 0;

    virtual BusState GetBusState() const = 0;
    virtual void SetBusState(BusState state) = 0;

    // None when the bus has none, or none that is free.
    virtual engine::Ref<people::BusDoor> TryGetBusDoor() = 0;               // any of them
    virtual engine::Ref<people::SittingRow> TryGetRandomSittingPoint() = 0; // with a free seat
    virtual engine::Ref<people::LuggageContainer> TryGetLuggageContainer() = 0;

    // The stop that it stands in when that is a T, as TryGetBusStop<RestStop>(); else none.
    template <class T>
    engine::Ref<T> TryGetBusStop() const {
        return GetStopComponent().template As<T>();
    }

    virtual void AddPassenger(engine::Ref<IPassenger> passenger) = 0;
    virtual void RemovePassenger(engine::Ref<IPassenger> passenger) = 0;

protected:
    virtual ~IBus() = default;
    virtual engine::Ref<engine::Component> GetStopComponent() const = 0;
};

// Only what carries one is noticed by stops.
class IPlayerBus {
public:
    virtual void SetCurrentBusStop(engine::Ref<facilities::BusStop> stop) = 0;

protected:
    virtual ~IPlayerBus() = default;
};

} // namespace vehicle
