#pragma once
// WayBack: where the ring was when something covered that, so that it returns there once the cover is gone.

#include "engine/maths/Vector.h"
#include "engine/ui/Selectable.h"
#include "game/ui/focus/FocusSearch.h"

#include <string>
#include <vector>

namespace ui {

class WayBack {
public:
    // With what the page's yellow button says. Not the answer to a question, which begins on its No each time, nor the
    // cross by which the player has closed something, nor what lies over all pages.
    void Remember(engine::Selectable& control, std::string deed, bool isWatched);
    // The last of these places that the ring can go to; it is taken off, with those that came after it. None where the
    // page has another yellow button since: that is what he has waited for.
    engine::Ref<engine::Selectable> Return(const Areas& open);
    // Whoever has driven on begins anew, as in the pause, and not where he was a minute ago.
    void EachFrame(bool isMenuOpen);

private:
    struct Place {
        engine::Ref<engine::Selectable> control;
        engine::Ref<engine::SceneObject> area;
        engine::Vector2 middle; // pixels
        bool isInList = false;
        bool isChosen = false;
        bool isWatched = false; // the advertisement that it brings has begun
        std::string deed;       // what the yellow button said
    };

    static engine::Ref<engine::Selectable> FindAgain(const Place& place);

    std::vector<Place> _places; // the last one behind
    double _lastOpen = 0.0;     // unscaled time, in a menu
};

} // namespace ui
