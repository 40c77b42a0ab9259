#pragma once
// CabinLightManager: the light inside the player's bus: none, over the driver's place, or in the whole cabin. In the
// evening it comes on by itself, once; after that only the driver switches it.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "game/world/builders/BusAssembly.h"

namespace vehicle {

GAME_ENUM(CabinLightMode, int, Off, Cabin, CabinAndInterior)

class CabinLightManager : public engine::Component {
    COMPONENT(CabinLightManager, Component)

public:
    static void Add(const world::Bus& bus);

    CabinLightMode GetMode() const { return _mode; }
    bool IsOn() const { return _mode != CabinLightMode::Off; }
    bool IsInteriorOn() const { return _mode == CabinLightMode::CabinAndInterior; }
    void SetMode(CabinLightMode mode);
    void Toggle(); // to the next mode
    engine::Event<bool /*is on*/> OnChanged;

    void WatchForEvening() { _isWatching = !_wasEvening; }

    engine::Vector3 middle; // of the cabin
    engine::Vector3 half;   // of its size
    FIELDS(OnChanged, middle, half)

private:
    void EachFrame();
    void EachLateFrame();
    void WhenDisabled();

    CabinLightMode _mode = CabinLightMode::Off;
    bool _isWatching = false;
    bool _wasEvening = false;
    float _cabinLevel = 0.0f; // 0..1, as it comes on and goes out
    float _interiorLevel = 0.0f;
};

} // namespace vehicle
