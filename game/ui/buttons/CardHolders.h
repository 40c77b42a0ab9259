#pragma once
// Cards and buttons that only hold their parts together, for the screens that fill them.

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <vector>

namespace ui {

class CustomButton : public engine::Component {
    COMPONENT(CustomButton, Component)

public:
    engine::Ref<engine::Label> text;
    engine::Ref<engine::Image> image;

    engine::Ref<engine::Button> GetButton(); // that of its own object, unless it has another one

    engine::Ref<engine::Button> _button;
    FIELDS(text, image, _button)
};

class BasicDisplayCard : public engine::Component {
    COMPONENT(BasicDisplayCard, Component)

public:
    engine::Ref<engine::Image> displayIcon;
    engine::Ref<engine::Label> displayText;
    FIELDS(displayIcon, displayText)
};

// Of one value of an enumeration: a kind of weather, a time of the day. What derives from it lists both fields.
template <class T>
class CustomModeCard : public engine::Component {
public:
    T type = {};
    engine::Ref<engine::Image> cardIcon;
};

// A setting with its value, a button that changes it, and the reason why it can't be changed.
class EditableButton : public engine::Component {
    COMPONENT(EditableButton, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    Ref<engine::Image> icon;
    Ref<engine::Image> lockIcon;
    Ref<engine::Label> value;
    Ref<engine::Label> label;
    Ref<engine::Label> valueFeed;
    Ref<engine::Label> buttonText;
    Ref<engine::Label> reasonText;
    Ref<engine::Button> mainButton;
    std::vector<Ref<engine::Button>> subBtn;
    std::vector<Ref<engine::Component>> uiEffect;
    std::vector<Ref<engine::Sprite>> lock_Download;
    Ref<engine::SceneObject> reason;
    Ref<engine::CanvasGroup> reasonCanvasGroup;
    Ref<engine::CanvasGroup> canvasGroup;
    Ref<engine::RectTransform> start_target_pos;
    Ref<engine::RectTransform> start_pos;
    Ref<engine::RectTransform> end_pos;

    FIELDS(icon, lockIcon, value, label, valueFeed, buttonText, reasonText, mainButton, subBtn, uiEffect, lock_Download,
           reason, reasonCanvasGroup, canvasGroup, start_target_pos, start_pos, end_pos)
};

} // namespace ui
