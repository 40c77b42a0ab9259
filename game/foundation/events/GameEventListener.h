#pragma once
// Listeners put on scene objects: they turn a raise of their channel into a response that the scene was built with.
// Each kind of channel has its own. Rows in the folders' Registration.cpp make them and show who listens to what.
//
//   GameEventListener_Int& listener = badge.AddComponent<GameEventListener_Int>();
//   listener.response.AddAuthored(&counter, &CountText::Show);
//   listener.Listen(passengerCount);

#include "engine/scene/Component.h"
#include "game/foundation/events/GameEventSO.h"

namespace foundation {

template <class Channel, class... Payload>
class GenericGameEventListener : public engine::Component, public IGenericGameEventListener<Payload...> {
public:
    engine::Ref<Channel> gameEvent;
    engine::Event<Payload...> response;

    // Changes the channel, also while the listener is enabled.
    void Listen(engine::Ref<Channel> channel) {
        WhenDisabled();
        gameEvent = channel;
        if (IsActiveAndEnabled()) {
            WhenEnabled();
        }
    }

    void OnEventRaised(Parameter<Payload>... payload) override { response.Raise(payload...); }

protected:
    void WhenEnabled() {
        if (gameEvent) {
            gameEvent->RegisterListener(this);
        }
    }

    void WhenDisabled() {
        if (gameEvent) {
            gameEvent->UnregisterListener(this);
        }
    }
};

class GameEventListener : public GenericGameEventListener<GameEventSO> {
    COMPONENT(GameEventListener, GenericGameEventListener<GameEventSO>)

public:
    FIELDS(gameEvent, response)
};

// A listener that is an asset itself. Its owner says when it listens.
class GameEventListernerSO : public engine::DataAsset, public IGameEventListener {
    DATA_ASSET(GameEventListernerSO, DataAsset)

public:
    engine::Ref<GameEventSO> Event;
    engine::Event<> Response;

    FIELDS(Event, Response)

    void CustomOnEnable();
    void CustomOnDisable();
    void OnEventRaised() override { Response.Raise(); }
};

} // namespace foundation
