/*
 * Listens to one event of the screen controller and answers whether the reported screen belongs to
 * a list. The toggler raises that answer as a bool, and a CanvasScreenIDToggler_CanvasGroup acts
 * on it by showing or hiding its panels. Both subscribe when enabled and unsubscribe when
 * disabled, so the controller and the list have to be set before that. ShowWithScreens joins two
 * such pairs into one rule for a group.
 */
#include "game/ui/buttons/CanvasScreenIDToggler.h"

#include "game/foundation/helpers/Utils.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(CanvasScreenIDToggler)
COMPONENT_CODE(CanvasScreenIDToggler_CanvasGroup)

Event<CanvasScreenIDToggler::ScreenId>& CanvasScreenIDToggler::GetControllerEvent() {
    switch (_currentTogglerType) {
    case TogglerType::ActiveScreenChange:
        break;
    case TogglerType::ScreenOpen:
        return _screenController->OnScreenOpened;
    case TogglerType::ScreenClose:
        return _screenController->OnScreenClosed;
    case TogglerType::ScreenLoadStart:
        return _screenController->OnScreenLoadStarted;
    case TogglerType::ScreenLoadComplete:
        return _screenController->OnScreenLoadCompleted;
    case TogglerType::ScreenLoadFail:
        return _screenController->OnScreenLoadFailed;
    }
    return _screenController->OnActiveScreenChanged;
}

void CanvasScreenIDToggler::WhenEnabled() {
    // Remembers the choice, so that WhenDisabled leaves the same event that was joined here even
    // if _togglerType has changed since.
    _currentTogglerType = _togglerType;
    if (_screenController) {
        GetControllerEvent().Add(this, &CanvasScreenIDToggler::OnActiveScreenChanged);
    }
}

void CanvasScreenIDToggler::WhenDisabled() {
    if (_screenController) {
        GetControllerEvent().Remove(this, &CanvasScreenIDToggler::OnActiveScreenChanged);
    }
}

void CanvasScreenIDToggler::OnActiveScreenChanged(ScreenId screenId) {
    const bool isInList = screenId && std::ranges::find(_screens, screenId) != _screens.end();
    // With a list of A and _contains true, A gives true and B false; with _contains false it is
    // the other way round, and no screen at all gives true.
    const bool isMatch = isInList == _contains;
    _event.Raise(isMatch);
    _screenEvent.Raise(screenId, isMatch);
}

// --- CanvasScreenIDToggler_CanvasGroup ---

void CanvasScreenIDToggler_CanvasGroup::WhenEnabled() {
    if (!screen) {
        screen = GetComponent<CanvasScreenIDToggler>();
    }
    screen->GetEvent().Add(this, &CanvasScreenIDToggler_CanvasGroup::ToggleScreen);
}

void CanvasScreenIDToggler_CanvasGroup::WhenDisabled() {
    if (screen) {
        screen->GetEvent().Remove(this, &CanvasScreenIDToggler_CanvasGroup::ToggleScreen);
    }
}

void CanvasScreenIDToggler_CanvasGroup::ToggleScreen(bool check) {
    // A false answer changes nothing, so one component can only show or only hide.
    if (check) {
        foundation::Utils::CanvasUpdate(_open ? 1.0f : 0.0f, _screen);
    }
}

void ShowWithScreens(CanvasGroup& group, Ref<CanvasScreenControllerSO> controller,
                     const std::vector<CanvasScreenIDToggler::ScreenId>& screens) {
    // Two listeners are needed, since each acts on true alone: the first opens the group for a
    // listed screen, the second closes it for others.
    for (const bool isShown : {true, false}) {
        SceneObject& listener = group.GetObject().AddChild(isShown ? "Shown with screens" : "Hidden without them");
        listener.SetActive(false); // until it knows its screens
        CanvasScreenIDToggler& toggler = listener.AddComponent<CanvasScreenIDToggler>();
        toggler._screenController = controller;
        toggler._screens = screens;
        toggler._contains = isShown;
        auto& panels = listener.AddComponent<CanvasScreenIDToggler_CanvasGroup>();
        panels._screen = {&group};
        panels._open = isShown;
        listener.SetActive(true);
    }
}

} // namespace ui
