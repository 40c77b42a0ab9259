#include "game/sky/SkyWeatherEvents.h"

#include "engine/core/Guarded.h"

#include <algorithm>

namespace sky {

using engine::Ref;

static bool Contains(const std::vector<Ref<ISkyWeatherListener>>& list, const Ref<ISkyWeatherListener>& listener) {
    return std::ranges::find(list, listener) != list.end();
}

void SkyWeatherEvents::Tell(const Ref<ISkyWeatherListener>& listener) {
    if (ISkyWeatherListener* target = listener.Get()) {
        engine::Guarded("a listener of the weather", [&] { target->OnWeatherState(_lastState); });
    }
}

void SkyWeatherEvents::AddListener(const Ref<ISkyWeatherListener>& listener) {
    if (!listener) {
        return;
    }
    if (_isDispatching) {
        if (!Contains(_listeners, listener) && !Contains(_pendingAdd, listener)) {
            _pendingAdd.push_back(listener);
        }
        std::erase(_pendingRemove, listener);
    } else if (!Contains(_listeners, listener)) {
        _listeners.push_back(listener);
        if (_hasLastState) {
            Tell(listener);
        }
    }
}

void SkyWeatherEvents::RemoveListener(const Ref<ISkyWeatherListener>& listener) {
    if (!listener) {
        return;
    }
    if (!_isDispatching) {
        std::erase(_listeners, listener);
        return;
    }
    std::erase(_pendingAdd, listener);
    if (Contains(_listeners, listener) && !Contains(_pendingRemove, listener)) {
        _pendingRemove.push_back(listener);
    }
}

void SkyWeatherEvents::NotifyWeatherState(const WeatherState& state) {
    _lastState = state;
    _hasLastState = true;
    std::erase(_listeners, nullptr); // those that are gone
    _hasNewState = true;
    if (_listeners.empty() || _isDispatching) {
        return; // a listener that changes the weather: all are told once more
    }
    _isDispatching = true;
    while (std::exchange(_hasNewState, false)) {
        std::ranges::for_each(_listeners, Tell);
    }
    _isDispatching = false;
    for (const Ref<ISkyWeatherListener>& gone : std::exchange(_pendingRemove, {})) {
        std::erase(_listeners, gone);
    }
    std::ranges::for_each(std::exchange(_pendingAdd, {}), AddListener);
}

void SkyWeatherEvents::ClearListeners() {
    _listeners.clear();
    _pendingAdd.clear();
    _pendingRemove.clear();
    _hasLastState = false;
    _lastState = {};
}

void SkyWeatherEvents::ResetStatics() {
    _isDispatching = false;
    ClearListeners();
    Lightning.Clear();
    SystemEnabled.Clear();
    SystemDisabled.Clear();
}

} // namespace sky
