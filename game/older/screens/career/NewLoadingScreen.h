#pragma once
// NewLoadingScreen: the slide show that earlier versions had while they loaded: pictures that come and go, each with a
// hint.

#include "engine/ui/Controls.h"
#include "game/ui/screens/CanvasScreen.h"

namespace engine {
class CanvasGroup;
}

namespace older {

class NewLoadingScreen : public ui::CanvasScreen {
    COMPONENT(NewLoadingScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::CanvasGroup> _BGCanvas;
    engine::Ref<engine::Image> _BGImage;
    engine::Ref<engine::Label> _tipText;
    FIELDS(_BGCanvas, _BGImage, _tipText)

protected:
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    engine::Routine LoopBG();

    engine::RoutineRef _show;
};

} // namespace older
