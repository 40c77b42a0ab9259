/*
 * Reactions of small widgets to touches and calls. ToggleColor has two modes: with
 * _usePointerEvents only a press tints it, otherwise a click moves _switchIndex on and Refresh
 * derives the tint from that. The two button components subscribe to their button's click when
 * they start.
 */
#include "game/ui/widgets/Toggles.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/foundation/helpers/SafeUrl.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(ToggleColor)
COMPONENT_CODE(ToggleSprite)
COMPONENT_CODE(ImageSpriteSwap)
COMPONENT_CODE(ToggleGameObjectsButton)
COMPONENT_CODE(URLButton)

// --- ToggleColor ---

void ToggleColor::WhenCreated() {
    if (!_targetImage) {
        _targetImage = GetComponent<Image>();
    }
    if (!_targetImage) {
        foundation::GameDebug::LogError("[ToggleColor] No Image assigned or found", this);
        return;
    }
    Refresh();
}

void ToggleColor::WhenPointerDown(PointerEvent& /*event*/) {
    if (!_disableEvents) {
        // Tints in switch mode too, as an answer to the press; the release then shows what the
        // index says.
        SetPointerDown();
    }
}

// Doesn't ask for _disableEvents, so the tint of a press goes away even if events were disabled
// meanwhile.
void ToggleColor::WhenPointerUp(PointerEvent& /*event*/) { Refresh(); }

void ToggleColor::WhenPointerLeft(PointerEvent& /*event*/) { Refresh(); }

void ToggleColor::WhenPointerClicked(PointerEvent& /*event*/) {
    if (_usePointerEvents || _disableEvents) {
        return;
    }
    // With a _resetIndex of 2 the taps lead from 0 to 1, 2 and back to 0.
    _switchIndex = _switchIndex < _resetIndex ? _switchIndex + 1 : 0;
    Refresh();
}

void ToggleColor::Refresh() {
    if (!_usePointerEvents && _switchIndex != 0) {
        SetPointerDown();
    } else {
        SetPointerUp();
    }
}

void ToggleColor::Tint(Color color) {
    if (_targetImage) {
        _targetImage->SetColor(color);
    }
}

// --- ImageSpriteSwap ---

void ImageSpriteSwap::SetSpriteIndex(int id) {
    // If several entries have the same id, the first one counts.
    const auto found = std::ranges::find(_spriteAndIndexDatas, id, &SpriteAndIdData::id);
    if (found == _spriteAndIndexDatas.end()) {
        Log::Error(Format("Unable to find and swap sprite with id:{0}, make sure the id in inspector and the passed id "
                          "matches! ({1})",
                          id, Describe()));
        return;
    }
    _image->SetSprite(found->sprite);
}

// --- ToggleGameObjectsButton ---

void ToggleGameObjectsButton::WhenStarted() {
    GetComponent<Button>()->OnClicked.Add(this, &ToggleGameObjectsButton::Toggle);
}

void ToggleGameObjectsButton::Toggle() {
    // Objects follow the flag and not their own state: with the default the first tap switches
    // them all on.
    currentStatus = !currentStatus;
    for (const Ref<SceneObject>& object : gameObjects) {
        if (object) {
            object->SetActive(currentStatus);
        }
    }
}

// --- URLButton ---

void URLButton::WhenStarted() { GetButton()->OnClicked.Add(this, &URLButton::OpenURL); }

void URLButton::OpenURL() { foundation::SafeUrl::Open(URL); }

} // namespace ui
