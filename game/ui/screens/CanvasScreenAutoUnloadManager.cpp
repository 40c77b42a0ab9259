#include "game/ui/screens/CanvasScreenAutoUnloadManager.h"

#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(CanvasScreenAutoUnloadManager)

void CanvasScreenAutoUnloadManager::Initialize(Ref<CanvasScreenControllerSO> screenController, float checkInterval) {
    _screenController = screenController;
    _checkInterval = checkInterval;
    if (!_unloadCoroutine) {
        _unloadCoroutine = StartRoutine(CheckNowAndThen());
    }
}

Routine CanvasScreenAutoUnloadManager::CheckNowAndThen() {
    while (_screenController) {
        co_await Seconds(_checkInterval);
        if (_screenController) {
            _screenController->CheckAndUnloadUnusedScreens();
        }
    }
}

void CanvasScreenAutoUnloadManager::WhenDestroyed() {
    if (_screenController) {
        _screenController->UnloadAllLoadedScreens();
    }
}

} // namespace ui
