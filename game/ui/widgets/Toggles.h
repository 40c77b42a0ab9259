#pragma once
// Small things that show a state: a tint, one of two pictures, the picture of a number, objects that come and go, and a
// button that opens a link.

#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"

#include <string>
#include <vector>

namespace ui {

// Tints an image. Either while a finger holds it, or as a switch that goes on by one with each tap; all its positions
// but the first are tinted.
class ToggleColor : public engine::Component {
    COMPONENT(ToggleColor, Component)

public:
    engine::Color _pointerUpColor = engine::Color::White();
    engine::Color _pointerDownColor{0.5f, 0.5f, 0.5f, 1.0f};
    engine::Ref<engine::Image> _targetImage; // that of its own object, unless it has another one
    int _switchIndex = 0;
    int _resetIndex = 1;            // the last position
    bool _usePointerEvents = false; // tinted only while it is held
    bool _disableEvents = false;    // ignores fingers

    FIELDS(_pointerUpColor, _pointerDownColor, _targetImage, _switchIndex, _resetIndex, _usePointerEvents,
           _disableEvents)

    void SetPointerDown() { Tint(_pointerDownColor); }
    void SetPointerUp() { Tint(_pointerUpColor); }
    // Shown from the next touch on.
    void SetSwitchIndex(int index) { _switchIndex = index; }

private:
    void WhenCreated();
    void WhenPointerDown(engine::PointerEvent& event);
    void WhenPointerUp(engine::PointerEvent& event);
    void WhenPointerLeft(engine::PointerEvent& event);
    void WhenPointerClicked(engine::PointerEvent& event);
    void Refresh();
    void Tint(engine::Color color);
};

class ToggleSprite : public engine::Component {
    COMPONENT(ToggleSprite, Component)

public:
    engine::Ref<engine::Sprite> _firstSprite;
    engine::Ref<engine::Sprite> _secondSprite;
    engine::Ref<engine::Image> targetImage;
    FIELDS(_firstSprite, _secondSprite, targetImage)

    void SetFirstSprite() { targetImage->SetSprite(_firstSprite); }
    void SetSecondSprite() { targetImage->SetSprite(_secondSprite); }
};

struct SpriteAndIdData {
    engine::Ref<engine::Sprite> sprite;
    int id = 0;

    RECORD(SpriteAndIdData, sprite, id)
};

class ImageSpriteSwap : public engine::Component {
    COMPONENT(ImageSpriteSwap, Component)

public:
    engine::Ref<engine::Image> _image;
    std::vector<SpriteAndIdData> _spriteAndIndexDatas;
    FIELDS(_image, _spriteAndIndexDatas)

    // The picture stays when none has this id.
    void SetSpriteIndex(int id);
};

// Beside a button that switches these objects on and off. They stay as they are until it is first tapped.
class ToggleGameObjectsButton : public engine::Component {
    COMPONENT(ToggleGameObjectsButton, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Button>;

    std::vector<engine::Ref<engine::SceneObject>> gameObjects; // may have gaps
    bool currentStatus = false;
    FIELDS(gameObjects, currentStatus)

private:
    void WhenStarted();
    void Toggle();
};

// Beside a button that opens a page outside the game.
class URLButton : public engine::Component {
    COMPONENT(URLButton, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Button>;

    std::string URL;
    FIELDS(URL)

    engine::Ref<engine::Button> GetButton() const { return GetComponent<engine::Button>(); }
    void OpenURL();

private:
    void WhenStarted();
};

} // namespace ui
