#pragma once
// GameEventSO: a channel, the data asset that stands for one kind of event. Senders and listeners share the asset and
// know nothing of each other. GenericGameEventSO<T> is the same with a value; the typed channels are in
// GameEventChannels.h.
//
//   Ref<GameEvent_Int> passengerCount;                                    // a field
//   passengerCount->AddListenerResponse(this, &Hud::ShowPassengers);      // from code
//   passengerCount->RaiseEvent(12);
//
// A raise calls the functions added by code first, in order, and then the listeners from the latest to the earliest.
// A listener may leave from inside its call; one that joins is called by the next raise. Channels outlive scenes:
// listeners join when they are enabled and leave when they are disabled.

#include "engine/assets/DataAsset.h"
#include "engine/core/Event.h"
#include "engine/core/Guarded.h"

#include <algorithm>
#include <vector>

namespace foundation {

// How a value is handed to listeners: small ones as they are, others by reference.
template <class T>
using Parameter = engine::detail::Parameter<T>;

template <class... Payload>
class IGenericGameEventListener {
public:
    virtual void OnEventRaised(Parameter<Payload>... payload) = 0;

protected:
    ~IGenericGameEventListener() = default;
};

using IGameEventListener = IGenericGameEventListener<>;

template <class... Payload>
class GenericGameEventSO : public engine::DataAsset {
public:
    using IListener = IGenericGameEventListener<Payload...>;

    // Once each, however often it is registered.
    void RegisterListener(engine::Ref<IListener> listener) {
        if (listener && !IsRegistered(listener)) {
            _listeners.push_back(listener);
        }
    }

    void UnregisterListener(engine::Ref<IListener> listener) { std::erase(_listeners, listener); }

    // An owner and its method, as for Event. Added twice, it is called twice.
    template <class... Callback>
    auto AddListenerResponse(Callback... callback) {
        return internalEventResponse.Add(callback...);
    }

    template <class... Callback>
    void RemoveListenerResponse(Callback... callback) {
        internalEventResponse.Remove(callback...);
    }

    // What a listener throws ends the raise and reaches the raiser.
    void RaiseEvent(Parameter<Payload>... payload) {
        internalEventResponse.Raise(payload...);
        VisitListeners([&](IListener& listener) { listener.OnEventRaised(payload...); });
    }

    // What a listener throws is logged, and the raise goes on with the next.
    void RaiseEventIsolated(Parameter<Payload>... payload) {
        const auto guard = [doing = "a listener of " + GetName()](auto&& call) { engine::Guarded(doing, call); };
        guard([&] { internalEventResponse.Raise(payload...); });
        VisitListeners([&](IListener& listener) { guard([&] { listener.OnEventRaised(payload...); }); });
    }

private:
    bool IsRegistered(const engine::Ref<IListener>& listener) const {
        return std::ranges::find(_listeners, listener) != _listeners.end();
    }

    template <class Visit>
    void VisitListeners(Visit&& visit) {
        const std::vector<engine::Ref<IListener>> listeners = _listeners;
        for (std::size_t i = listeners.size(); i-- > 0;) {
            if (listeners[i] && IsRegistered(listeners[i])) {
                visit(*listeners[i]);
            }
        }
    }

    std::vector<engine::Ref<IListener>> _listeners;
    engine::Event<Payload...> internalEventResponse;
};

class GameEventSO : public GenericGameEventSO<> {
    DATA_ASSET(GameEventSO, GenericGameEventSO<>)

public:
    using Listener = class GameEventListener;
};

} // namespace foundation
