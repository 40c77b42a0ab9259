#pragma once
// CanvasScreenIDToggler: tells other objects whether the screen that has just opened, closed or loaded is one of its
// list. CanvasScreenIDToggler_CanvasGroup: shows or hides panels by that.

#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <vector>

namespace ui {

// Which event of the screen controller counts.
GAME_ENUM(TogglerType, int, ActiveScreenChange, ScreenOpen, ScreenClose, ScreenLoadStart, ScreenLoadComplete,
          ScreenLoadFail)

class CanvasScreenIDToggler : public engine::Component {
    COMPONENT(CanvasScreenIDToggler, Component)

public:
    using ScreenId = engine::Ref<CanvasScreenIdSO>;

    TogglerType _togglerType = TogglerType::ActiveScreenChange; // read when it is enabled
    engine::Ref<CanvasScreenControllerSO> _screenController;
    std::vector<ScreenId> _screens;
    bool _contains = true; // false turns the answer round

    engine::Event<bool>& GetEvent() { return _event; }
    engine::Event<ScreenId, bool>& GetScreenEvent() { return _screenEvent; }

    FIELDS(_togglerType, _screenController, _screens, _contains, _event, _screenEvent)

private:
    void WhenEnabled();
    void WhenDisabled();
    void OnActiveScreenChanged(ScreenId screenId);
    engine::Event<ScreenId>& GetControllerEvent();

    engine::Event<bool> _event;
    engine::Event<ScreenId, bool> _screenEvent;
    TogglerType _currentTogglerType = TogglerType::ActiveScreenChange; // that it listens to
};

class CanvasScreenIDToggler_CanvasGroup : public engine::Component {
    COMPONENT(CanvasScreenIDToggler_CanvasGroup, Component)

public:
    std::vector<engine::Ref<engine::CanvasGroup>> _screen;
    bool _open = true;                         // false hides them
    engine::Ref<CanvasScreenIDToggler> screen; // that of its own object, unless it has another one

    FIELDS(_screen, _open, screen)

private:
    void WhenEnabled();
    void WhenDisabled();
    void ToggleScreen(bool check);
};

// Lets the group be seen only while one of these screens is the active one, from the next change on.
void ShowWithScreens(engine::CanvasGroup& group, engine::Ref<CanvasScreenControllerSO> controller,
                     const std::vector<CanvasScreenIDToggler::ScreenId>& screens);

} // namespace ui
