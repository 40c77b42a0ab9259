#pragma once
// RideScreen: the one owner of the places on the ride's screen. Whoever may open something there says so once:
//
//   GetRide().screen->Add(RidePanel::Toll, *_tollMenu);
//
// From then on it gives way to whatever is more important in its place. So nothing lies on another thing, no message
// covers a button, and the keys that answer reach one question at a time.

#include "game/gameflow/ride/RideSystem.h"

#include <functional>
#include <map>

namespace facilities {
class FoldedOffer;
}

namespace people {
class SpokenCaption;
}

namespace ui {
class MessageRouter;
}

namespace gameflow {

// By rank: each gives way to those before it as long as they have one of its places. Which places that are stands in
// GetPlaces in RideScreen.cpp.
GAME_ENUM(RidePanel, int, Standstill, Paper, Weighing, Walk, Meal, RestMenu, Boarding, Obstacle, Drawer, Lesson, Film,
          Toll, Penalty, SeatMap, Question, Objectives, LowerObjectives, FoldedOffer, Need, Detour, Greeting, Toasts,
          Radio, Hint, Speech, FoldedBreak, FoldedTickets, ViewHint, LeftMirror, RightMirror)

class RideScreen : public RideSystem {
    COMPONENT(RideScreen, RideSystem)

public:
    engine::Ref<ui::MessageRouter> messages;          // what the driver is told
    engine::Ref<people::SpokenCaption> speech;        // what people say around him
    engine::Ref<facilities::FoldedOffer> foldedOffer; // what he has put aside where the bus stands
    FIELDS(messages, speech, foldedOffer)

    // `setHidden` is called in each frame. What has none stays in sight whatever else is open.
    using IsOpen = std::function<bool()>;
    using SetHidden = std::function<void(bool isHidden)>;
    void Add(RidePanel panel, IsOpen isOpen, SetHidden setHidden = {});

    // A menu that has both.
    template <class Menu>
    void Add(RidePanel panel, Menu& menu) {
        Add(
            panel, [menu = engine::Ref<Menu>(&menu)] { return menu->IsOpen(); },
            [menu = engine::Ref<Menu>(&menu)](bool isHidden) { menu->SetHidden(isHidden); });
    }

protected:
    void Bind() override;
    void Unbind() override { _panels.clear(); }
    void Tick() override;

private:
    struct Panel {
        IsOpen isOpen;
        SetHidden setHidden;
    };

    void AddHud();
    void AddMessages();
    void EachLateFrame();

    std::map<RidePanel, Panel> _panels;
};

} // namespace gameflow
