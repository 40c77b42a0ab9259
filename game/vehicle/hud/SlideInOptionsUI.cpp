#include "game/vehicle/hud/SlideInOptionsUI.h"

#include "engine/ui/UiTweens.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideKeys.h"

using namespace engine;

namespace vehicle {

COMPONENT_CODE(SlideInOptionsUI)

SlideInOptionsUI& SlideInOptionsUI::Add(SceneObject& holder, Vector2 way) {
    SlideInOptionsUI& options = holder.AddComponent<SlideInOptionsUI>();
    options._holderRect = holder.GetComponent<RectTransform>();
    options._holderGroup = &holder.GetOrAddComponent<CanvasGroup>();
    options._openPos = options._holderRect->GetAnchoredPosition();
    options._closePos = options._openPos + way;
    options._holderRect->SetAnchoredPosition(options._closePos);
    options._holderGroup->Show(false);
    return options;
}

void SlideInOptionsUI::AnswerWayOut(Button& opener) {
    ui::ButtonKey& wayOut = ui::AnswerKeys(opener, ui::RideKey::Close);
    wayOut.SetEnabled(false);
    OnToggled.Add(&wayOut, [&wayOut](bool isOpen) { wayOut.SetEnabled(isOpen); });
}

// It can be used as soon as it comes, and no longer once it goes.
void SlideInOptionsUI::Set(bool isOpen) {
    if (std::exchange(_isOpen, isOpen) == isOpen) {
        return;
    }
    if (isOpen) {
        if (_shown && !(_shown == this)) {
            _shown->Close();
        }
        _shown = this;
    }
    if (_moveTween) {
        _moveTween->Kill();
    }
    const float alpha = _holderGroup->alpha;
    _holderGroup->Show(isOpen);
    _holderGroup->alpha = alpha;
    Tweens::KillOf(*_holderGroup);
    FadeTo(*_holderGroup, isOpen ? 1.0f : 0.0f, _duration).SetUnscaled();
    _moveTween = &AnchoredMoveTo(*_holderRect, isOpen ? _openPos : _closePos, _duration).SetUnscaled();
    OnToggled.Raise(isOpen);
}

} // namespace vehicle
