/*
 * Using a spot hides its arrow and then tells the listeners; SpawnArrowMarker hangs the arrow a
 * frame later, and only once, however often it is called.
 */
#include "game/facilities/foot/BaseInteraction.h"

#include "engine/assets/Resources.h"
#include "game/facilities/foot/ArrowMarkers.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(BaseInteraction)
COMPONENT_CODE(CashCollectionInteraction)
COMPONENT_CODE(FoodInteraction)
COMPONENT_CODE(RestRoomInteraction)

void BaseInteraction::Interact() {
    // Before the event, so that a listener can show the arrow again.
    TogglePinkMarker(false);
    OnInteract.Raise();
}

Routine BaseInteraction::SpawnArrowMarker() {
    co_await NextFrame();
    if (!_arrowObj) {
        _arrowObj = HangArrow(pinkArrow, pinkMarkerPoint, GetObject());
    }
    TogglePinkMarker(true);
}

void BaseInteraction::TogglePinkMarker(bool isShown) {
    if (_arrowObj) {
        _arrowObj->SetActive(isShown);
    }
}

} // namespace facilities
