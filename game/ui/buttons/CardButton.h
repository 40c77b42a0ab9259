#pragma once
// CardButton: a card that can be selected: a job, a bus, a colour, a tab. A CardButtonsSelector keeps at most one of
// its cards selected. The other components here follow whether a card is.

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/buttons/ButtonArray.h"

#include <span>

namespace ui {

class CardButton : public engine::Component {
    COMPONENT(CardButton, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    bool IsSelected() const { return _isSelected; }
    // Shows it and raises the event, also when nothing changes.
    void SetSelected(bool selected);
    engine::Event<bool> OnCardButtonSelected;

    Ref<ButtonArray> GetBtnArray(); // that of its own object, unless it has another one
    Ref<engine::Image> GetImg() const { return _image; }
    Ref<engine::SceneObject> GetMarker() const { return _markerGO; }

    Ref<ButtonArray> _buttonArray;
    Ref<engine::Image> _image;
    Ref<engine::SceneObject> _markerGO; // shown while it is selected
    Ref<engine::Image> _bgImage;        // shows one of these two
    Ref<engine::Sprite> _selectedBGSprite;
    Ref<engine::Sprite> _normalBGSprite;

    FIELDS(OnCardButtonSelected, _buttonArray, _image, _markerGO, _bgImage, _selectedBGSprite, _normalBGSprite,
           _isSelected)

private:
    bool _isSelected = false;
};

// Colours a text, and an image, by whether the card is selected.
class CardButtonColorChanger : public engine::Component {
    COMPONENT(CardButtonColorChanger, Component)

public:
    engine::Ref<CardButton> cardButton;           // that of its own object, unless it has another one
    engine::Ref<engine::Label> textColorToChange; // both may be none
    engine::Ref<engine::Image> imageColorToChange;
    engine::Color selectedColor;
    engine::Color unSelectedColor;

    FIELDS(cardButton, textColorToChange, imageColorToChange, selectedColor, unSelectedColor)

private:
    void WhenEnabled();
    void WhenDisabled();
    void ShowSelected(bool selected);
};

// The two colours of one text or image below an object that can be selected.
class UIComponentColorData : public engine::Component {
    COMPONENT(UIComponentColorData, Component)

public:
    engine::Color GetSelectedColor() const { return _selectedColor; }
    engine::Color GetNormalColor() const { return _normalColor; }
    engine::Ref<engine::Graphic> GetUIComponent() const { return _uiComponent; }

    // Colours what is below these objects: that of the selected one in its selected colours.
    static void SetSelected(std::span<engine::SceneObject* const> gameObjects, const engine::SceneObject* selected);

    engine::Color _selectedColor;
    engine::Color _normalColor;
    engine::Ref<engine::Graphic> _uiComponent;

    FIELDS(_selectedColor, _normalColor, _uiComponent)
};

} // namespace ui
