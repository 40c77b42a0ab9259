/*
 * Runs a label's number from one amount to another with a tween that writes each step as cash,
 * while a sound source, if set, plays from Begin until the tween completes.
 */
#include "game/ui/topbar/UpdateNumbersTextOverTime.h"

#include "engine/scene/SceneObject.h"
#include "game/foundation/helpers/CashFormatUtility.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(UpdateNumbersTextOverTime)

Label& UpdateNumbersTextOverTime::GetNumbersText() {
    if (!_numbersText) {
        _numbersText = GetComponent<Label>();
    }
    return *_numbersText;
}

Tween& UpdateNumbersTextOverTime::Begin(int from, int to, float seconds) {
    // Two counts at once would both write to the same label, so the former one ends first.
    if (tween) {
        tween->Kill();
    }
    if (_sfxSource) {
        _sfxSource->Stop();
        _sfxSource->Play();
    }
    const auto show = [this](std::int64_t amount) {
        GetNumbersText().SetText(foundation::CashFormatUtility::ToCashFormat(amount));
    };
    tween = &Count(this, from, to, show, seconds).SetUnscaled(); // or it would tick for as long as the world is held
    tween->OnCompleted.Add(this, [this] {
        if (_sfxSource) {
            _sfxSource->Stop();
        }
    });
    return *tween;
}

} // namespace ui
