#pragma once
// ButtonArray: several buttons on the screen that do the same, as one.
//
//   card.GetBtnArray()->AddListener(this, &Shop::Buy);       // called for whichever is tapped
//
// IButtonArray: what else can be pressed, or be made unusable, like one button.

#include "engine/ui/Button.h"

#include <vector>

namespace ui {

class IButtonArray {
public:
    virtual ~IButtonArray() = default;
    virtual void SetInteractable(bool interactable) = 0;

    // What Event::Add takes: an object and its method, or a lambda.
    template <class... Listener>
    void AddListener(Listener... listener) {
        GetPressedEvent().Add(listener...);
    }

    // An object and its method.
    template <class... Listener>
    void RemoveListener(Listener... listener) {
        GetPressedEvent().Remove(listener...);
    }

protected:
    virtual engine::Event<>& GetPressedEvent() = 0;
};

class ButtonArray : public engine::Component {
    COMPONENT(ButtonArray, Component)

public:
    using Buttons = std::vector<engine::Ref<engine::Button>>;

    // What was set last; the buttons themselves count until then.
    bool IsInteractable() const { return _interactable; }
    void SetInteractable(bool interactable);

    const Buttons& GetBtns() const { return _buttons; }
    void SetBtns(Buttons buttons) { _buttons = std::move(buttons); }
    void SetButtonGameObjectsStatus(bool status);

    template <class... Listener>
    void AddListener(Listener... listener) {
        for (const engine::Ref<engine::Button>& button : _buttons) {
            button->OnClicked.Add(listener...);
        }
    }

    template <class... Listener>
    void RemoveListener(Listener... listener) {
        for (const engine::Ref<engine::Button>& button : _buttons) {
            button->OnClicked.Remove(listener...);
        }
    }

    // But for those that the buttons were built with.
    void RemoveAllListeners();

    FIELDS(_interactable, _buttons)

private:
    bool _interactable = true;
    Buttons _buttons;
};

} // namespace ui
