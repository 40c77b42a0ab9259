#pragma once
// SlideInOptionsUI: a menu that slides in over the road, and out again. One is open at a time.
//
//   SlideInOptionsUI& options = SlideInOptionsUI::Add(drawer, {0, -60});   // it comes from below
//   options.Toggle();

#include "engine/animation/Tween.h"
#include "engine/core/Event.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"

namespace vehicle {

class SlideInOptionsUI : public engine::Component {
    COMPONENT(SlideInOptionsUI, Component)

public:
    // Closed. `way` is where it goes when it closes, from where the object is now.
    static SlideInOptionsUI& Add(engine::SceneObject& holder, engine::Vector2 way);

    void Open() { Set(true); }
    void Close() { Set(false); }
    void Toggle() { Set(!_isOpen); }
    bool IsOpen() const { return _isOpen; }
    static bool IsAnyOpen() { return _shown && _shown->_isOpen; }
    static void CloseAny() {
        if (_shown) {
            _shown->Close();
        }
    }

    // As long as it is open, the keys that close everything press the button that opens it, too.
    void AnswerWayOut(engine::Button& opener);

    engine::Event<bool> OnToggled;

    engine::Ref<engine::RectTransform> _holderRect;
    engine::Ref<engine::CanvasGroup> _holderGroup;
    engine::Vector2 _openPos;
    engine::Vector2 _closePos;
    float _duration = 0.25f; // seconds
    FIELDS(_holderRect, _holderGroup, _openPos, _closePos, _duration)

private:
    void Set(bool isOpen);

    static inline engine::Ref<SlideInOptionsUI> _shown;

    engine::Ref<engine::Tween> _moveTween;
    bool _isOpen = false;
};

} // namespace vehicle
