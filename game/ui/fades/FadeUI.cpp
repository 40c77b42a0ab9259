/*
 * Runs one fade at a time on a CanvasGroup, which is hidden at the start and remembered on first
 * use. Begin stops the fade before it, activates the object and starts the new routine.
 */
#include "game/ui/fades/FadeUI.h"

#include "game/foundation/helpers/CanvasGroups.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(FadeUI)

Ref<CanvasGroup> FadeUI::GetContainer() {
    if (!_container) {
        _container = GetComponent<CanvasGroup>();
    }
    return _container;
}

void FadeUI::WhenStarted() { GetContainer()->Show(false); }

void FadeUI::Begin(Routine fade) {
    StopRoutine(_running);
    GetObject().SetActive(true);
    _running = StartRoutine(std::move(fade));
}

Routine FadeUI::CanvasFadeInCoroutine(float speed) {
    GetObject().SetActive(true);
    co_await foundation::CanvasGroupFade(GetContainer(), 1.0f, speed);
    // Comes after the fade, so the panel is fully on only when its opacity has arrived.
    _container->Show(true);
}

Routine FadeUI::CanvasFadeOutCoroutine(float speed) {
    foundation::SetCanvasGroupStatus(GetContainer(), _container->alpha, false, false);
    co_await foundation::CanvasGroupFade(_container, 0.0f, speed);
}

} // namespace ui
