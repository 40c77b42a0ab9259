#pragma once
// FoldsAway: closes what lies over the driver's road after some seconds of the ride, unless he uses it, or moves the
// ring to what he looks for.
//
//   ui::FoldAway(drawer, button);   // the button closes it

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"

namespace ui {

class FoldsAway : public engine::Component {
    COMPONENT(FoldsAway, Component)

public:
    engine::Ref<engine::CanvasGroup> group; // open as long as it can be used; hidden, it waits
    engine::Ref<engine::Button> wayOut;
    float seconds = 0.0f;
    FIELDS(group, wayOut, seconds)

    void Stay() { _idle = 0.0f; } // for as long again

private:
    void EachFrame();

    float _idle = 0.0f; // seconds since it was opened or used
    engine::Ref<engine::Selectable> _focus;
};

void FoldAway(engine::CanvasGroup& group, engine::Button& wayOut, float seconds = 6.0f);

} // namespace ui
