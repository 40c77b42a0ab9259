#include "game/ui/focus/WayBack.h"

#include "engine/core/Time.h"
#include "engine/ui/ScrollView.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusSearch.h"

using namespace engine;

namespace ui {

void WayBack::Remember(Selectable& control, std::string deed, bool isWatched) {
    constexpr std::size_t longest = 4;
    const Ref<FocusArea> area = control.GetComponentInParents<FocusArea>(true);
    const bool isInList = control.GetComponentInParents<ScrollView>(true) != nullptr;
    const bool isLeft = isInList && !control.IsActiveAndEnabled(); // as a list of cities, from which he has chosen one
    if (!area || area->kind == AreaKind::Question || area->kind == AreaKind::Aside || IsWayOut(control) || isLeft) {
        return;
    }
    _places.push_back({.control = &control,
                       .area = &area->GetObject(),
                       .middle = GetMiddle(control),
                       .isInList = isInList,
                       .isChosen = IsChosen(control),
                       .isWatched = isWatched,
                       .deed = std::move(deed)});
    if (_places.size() > longest) {
        _places.erase(_places.begin());
    }
}

// Where a list was written anew since, what is chosen there now takes the place of what was, and any other row has a
// neighbour. Where a button is gone, as the one that has repaired a bus, the page begins anew; but whoever has watched
// for one thing may want the other one, too.
Ref<Selectable> WayBack::FindAgain(const Place& place) {
    const bool isThere = place.control && place.control->IsActiveAndEnabled();
    if (isThere && IsWithinReach(*place.control)) {
        return place.control;
    }
    const Ref<Selectable> film =
        place.isWatched && place.area ? FindNearest({place.area}, place.middle, true) : Ref<Selectable>();
    if (film || isThere) {
        return film;
    }
    if (!place.area || !place.isInList) {
        return nullptr;
    }
    const Ref<Selectable> chosen = place.isChosen ? FindChosen({place.area}) : nullptr;
    return chosen ? chosen : FindNearest({place.area}, place.middle);
}

Ref<Selectable> WayBack::Return(const Areas& open) {
    for (std::size_t i = _places.size(); i > 0; --i) {
        if (const Ref<Selectable> again = FindAgain(_places[i - 1])) {
            const Ref<Selectable> deed = FindDeed(open);
            const bool isOther = deed && GetWords(*deed) != _places[i - 1].deed;
            _places.resize(i - 1);
            return isOther && !GetCost(*deed) ? nullptr : again;
        }
    }
    return nullptr;
}

void WayBack::EachFrame(bool isMenuOpen) {
    constexpr double betweenScreens = 1.0; // seconds, at most
    if (isMenuOpen) {
        _lastOpen = Time::GetUnscaledNow();
    } else if (Time::GetUnscaledNow() - _lastOpen > betweenScreens) {
        _places.clear();
    }
}

} // namespace ui
