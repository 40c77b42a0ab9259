/*
 * Keeps whether a card is selected and shows it by background, marker and an event.
 * CardButtonColorChanger follows that event for one card. UIComponentColorData works without
 * events: its static method recolours whole groups of objects when called.
 */
#include "game/ui/buttons/CardButton.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(CardButton)
COMPONENT_CODE(CardButtonColorChanger)
COMPONENT_CODE(UIComponentColorData)

Ref<ButtonArray> CardButton::GetBtnArray() {
    if (!_buttonArray) {
        _buttonArray = GetComponent<ButtonArray>();
    }
    return _buttonArray;
}

void CardButton::SetSelected(bool selected) {
    _isSelected = selected;
    // Background and marker are optional; the event is raised last, when the card already looks
    // right.
    if (_bgImage) {
        _bgImage->SetSprite(selected ? _selectedBGSprite : _normalBGSprite);
    }
    if (_markerGO) {
        _markerGO->SetActive(selected);
    }
    OnCardButtonSelected.Raise(selected);
}

// --- Colours ---

void CardButtonColorChanger::WhenEnabled() {
    if (!cardButton) {
        cardButton = GetComponent<CardButton>();
    }
    if (cardButton) {
        cardButton->OnCardButtonSelected.Add(this, &CardButtonColorChanger::ShowSelected);
        // The event tells only of later changes, so the present state is shown at once on
        // enabling.
        ShowSelected(cardButton->IsSelected());
    }
}

void CardButtonColorChanger::WhenDisabled() {
    if (cardButton) {
        cardButton->OnCardButtonSelected.Remove(this, &CardButtonColorChanger::ShowSelected);
    }
}

void CardButtonColorChanger::ShowSelected(bool selected) {
    const Color color = selected ? selectedColor : unSelectedColor;
    if (textColorToChange) {
        textColorToChange->SetColor(color);
    }
    if (imageColorToChange) {
        imageColorToChange->SetColor(color);
    }
}

void UIComponentColorData::SetSelected(std::span<SceneObject* const> gameObjects, const SceneObject* selected) {
    for (const SceneObject* object : gameObjects) {
        for (const Ref<UIComponentColorData>& data : object->GetComponentsInChildren<UIComponentColorData>()) {
            const Ref<Graphic> graphic = data->_uiComponent;
            if (graphic.As<Label>() || graphic.As<Image>()) {
                // If the selected object is null or not among those given, all of them get their
                // normal colours.
                graphic->SetColor(object == selected ? data->_selectedColor : data->_normalColor);
            }
        }
    }
}

} // namespace ui
