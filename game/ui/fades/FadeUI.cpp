#include "game/ui/fades/FadeUI.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(FadeUI)

Ref<CanvasGroup> FadeUI::GetContainer() {
    if (!_container) {
        _container = GetComponent<CanvasGroup>();
    }
    return _container;
}

void FadeUI::WhenStarted() {
    GetContainer()->alpha = 0.0f;
    GetContainer()->interactable = false;
    GetContainer()->blocksPointers = false;
}

void FadeUI::Begin(Routine fade) {
    StopRoutine(_running);
    GetObject().SetActive(true);
    _running = StartRoutine(std::move(fade));
}

Routine FadeUI::CanvasFadeInCoroutine(float speed) {
    GetObject().SetActive(true);
    while (GetContainer()->alpha < 1.0f) {
        _container->alpha = MoveTowards(_container->alpha, 1.0f, speed * Time::GetDelta());
        co_await NextFrame();
    }
    _container->interactable = true;
    _container->blocksPointers = true;
}

Routine FadeUI::CanvasFadeOutCoroutine(float speed) {
    GetContainer()->interactable = false;
    _container->blocksPointers = false;
    while (_container->alpha > 0.0f) {
        _container->alpha = MoveTowards(_container->alpha, 0.0f, speed * Time::GetDelta());
        co_await NextFrame();
    }
}

} // namespace ui
