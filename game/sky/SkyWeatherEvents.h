#pragma once
// SkyWeatherEvents: what others hear of the sky without knowing who makes it. A new listener to the weather is told the
// last one at once, and may add or remove listeners while he is told.

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"
#include "game/sky/WeatherState.h"

#include <vector>

namespace sky {

class SkyWeatherSystem;

// Implemented by components and other engine objects: one that is destroyed is called no more.
struct ISkyWeatherListener {
    virtual void OnWeatherState(const WeatherState& state) = 0;

protected:
    ~ISkyWeatherListener() = default;
};

class SkyWeatherEvents {
public:
    static inline engine::Event<engine::Vector3, float> Lightning; // where, and how bright: 0..1
    static inline engine::Event<SkyWeatherSystem&> SystemEnabled;
    static inline engine::Event<SkyWeatherSystem&> SystemDisabled;

    static const WeatherState& GetLastWeatherState() { return _lastState; }
    static void AddListener(const engine::Ref<ISkyWeatherListener>& listener);
    static void RemoveListener(const engine::Ref<ISkyWeatherListener>& listener);
    static void NotifyWeatherState(const WeatherState& state); // for the weather's controller only
    static void ClearListeners();
    static void ResetStatics();

private:
    using Listeners = std::vector<engine::Ref<ISkyWeatherListener>>;

    static void Tell(const engine::Ref<ISkyWeatherListener>& listener);

    static inline Listeners _listeners;
    static inline Listeners _pendingAdd; // while listeners are told
    static inline Listeners _pendingRemove;
    static inline bool _isDispatching = false;
    static inline bool _hasLastState = false;
    static inline bool _hasNewState = false;
    static inline WeatherState _lastState;
};

} // namespace sky
