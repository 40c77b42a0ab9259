#pragma once
// TowServiceUI: what can be done for a bus that is stuck: back onto the road, or to the nearest station. It only shows
// what the ride found, and tells what the player chose.

#include "engine/core/Event.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

#include <string>

namespace engine {
class Scene;
}

namespace facilities {

GAME_ENUM(TowChoice, int, Respawn, RecoverCash, RecoverAd)

class TowServiceUI : public engine::Component {
    COMPONENT(TowServiceUI, Component)

public:
    struct Options {
        bool canRespawn = false;
        std::string recoverRefusal = {}; // why it isn't towed to a station; empty when it can be
        std::string station = {};        // where it is, as "230 m ahead"
        int respawnCost = 0;             // cash
        int recoverCost = 0;
        bool recoverAdAvailable = false;
    };

    // On a canvas of its own, hidden.
    static TowServiceUI& Add(engine::Scene& scene);

    void Open(const Options& options);
    void Close(); // without a choice
    bool IsOpen() const { return _isOpen; }

    engine::Event<TowChoice> OnChosen; // either this or the other, once
    engine::Event<> OnClosed;

    // --- What it is built of ---

    struct Card {
        engine::Ref<engine::CanvasGroup> group;
        engine::Ref<engine::Label> body;
        engine::Ref<engine::Button> button;
        RECORD(Card, group, body, button)
    };

    engine::Ref<engine::CanvasGroup> _container;
    Card _respawnCard;
    Card _recoverCard;
    engine::Ref<engine::Button> _recoverAdButton;
    FIELDS(_container, _respawnCard, _recoverCard, _recoverAdButton)

private:
    void WhenCreated();
    void Choose(TowChoice choice);

    bool _isOpen = false;
};

} // namespace facilities
