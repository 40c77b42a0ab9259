#pragma once
// TollMenu: asks for the toll before a closed boom. What is paid there is taken from the pay of the ride at its end, so
// nobody is held up for want of cash.

#include "engine/core/Event.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace services {
class WatchAdButtonArray;
}

namespace facilities {

class TollMenu : public engine::Component {
    COMPONENT(TollMenu, Component)

public:
    // For a scene that is being built.
    static TollMenu& Add(engine::Scene& scene);

    void Open();
    void Close();
    bool IsOpen() const { return isOpen; }
    // For as long as something else has its place.
    void SetHidden(bool isHidden) { canvasGroup->Show(isOpen && !isHidden); }
    void SetTollPrice(int price);

    int amountSpentedInToll = 0; // in this ride, in cash; made at run time

    // --- What it is built of ---

    engine::Ref<engine::CanvasGroup> canvasGroup;
    engine::Ref<engine::Button> tollPayButton;
    engine::Ref<services::WatchAdButtonArray> _noTollPayButton;
    engine::Ref<engine::Button> closeButton;
    FIELDS(canvasGroup, tollPayButton, _noTollPayButton, closeButton)

private:
    void WhenStarted();

    bool isOpen = false;
};

} // namespace facilities
