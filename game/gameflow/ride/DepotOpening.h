#pragma once
// DepotOpening: how a ride opens that begins at a depot: three shots of the yard, which the driver may skip.

#include "engine/core/Event.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace engine {
class Scene;
}

namespace gameflow {

// What lies over the shots: bars from above and below, and the way to skip them. A tap anywhere does.
class CutSceneCanvas : public engine::Component {
    COMPONENT(CutSceneCanvas, Component)

public:
    static CutSceneCanvas& Add(engine::Scene& scene); // hidden

    void Show(bool isShown);

    engine::Event<> OnSkipBtnClicked;

    engine::Ref<engine::CanvasGroup> _group; // all but the bars
    engine::Ref<engine::RectTransform> topBar;
    engine::Ref<engine::RectTransform> bottomBar;
    engine::Ref<engine::Label> tapToContinue;
    FIELDS(_group, topBar, bottomBar, tapToContinue)
};

// All depots get their shots from now on.
void FitDepotOpenings();

} // namespace gameflow
