#pragma once
// FoldsAway: closes what lies over the driver's road after six seconds of the ride, unless he uses it, or moves the
// ring to what he looks for.
//
//   ui::FoldAway(drawer, button);   // the button closes it

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"

namespace ui {

class FoldsAway : public engine::Component {
    COMPONENT(FoldsAway, Component)

public:
    static constexpr float seconds = 6.0f;

    engine::Ref<engine::CanvasGroup> group; // open as long as it can be used; hidden, it waits
    engine::Ref<engine::Button> wayOut;
    FIELDS(group, wayOut)

    void Stay() { _idle = 0.0f; } // for as long again

private:
    void EachFrame();

    float _idle = 0.0f; // seconds since it was opened or used
    engine::Ref<engine::Selectable> _focus;
};

void FoldAway(engine::CanvasGroup& group, engine::Button& wayOut);

} // namespace ui
