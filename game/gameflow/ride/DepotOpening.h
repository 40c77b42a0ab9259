#pragma once
// DepotOpening: how a ride opens that begins at a depot: three shots of the yard, which the driver may skip.

#include "engine/core/Event.h"
#include "engine/ui/Canvas.h"

namespace engine {
class Scene;
}

namespace gameflow {

// What lies over the shots: the way to skip them.
class CutSceneCanvas : public engine::Component {
    COMPONENT(CutSceneCanvas, Component)

public:
    static CutSceneCanvas& Add(engine::Scene& scene); // hidden

    void Show(bool isShown) { _group->Show(isShown); }

    engine::Event<> OnSkipBtnClicked;

    engine::Ref<engine::CanvasGroup> _group;
    FIELDS(_group)
};

// All depots get their shots from now on.
void FitDepotOpenings();

} // namespace gameflow
