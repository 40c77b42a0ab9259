/*
 * Writes an amount to a label, either at once or as a count with a sound. Begin and Write take a
 * new number from Announce, which makes earlier announcements stale. Show takes none, so a late
 * writer asks IsNewest before calling it. Whichever way is used, the count before it is stopped
 * first.
 */
#include "game/ui/widgets/UpdateNumbersTextOverTime.h"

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

void UpdateNumbersTextOverTime::Stop() {
    if (tween) {
        tween->Kill();
    }
    if (_sfxSource) {
        _sfxSource->Stop();
    }
}

void UpdateNumbersTextOverTime::Write(int amount) {
    Announce();
    Show(amount);
}

void UpdateNumbersTextOverTime::Show(int amount) {
    Stop();
    GetNumbersText().SetText(foundation::CashFormatUtility::ToCashFormat(amount));
}

void UpdateNumbersTextOverTime::Begin(int from, int to, float seconds) {
    if (from == to) {
        return Write(to);
    }
    Announce();
    // The old tween has to end before its reference is replaced, or both would write to the label.
    Stop();
    if (_sfxSource) {
        _sfxSource->clip = to > from ? _increaseClip : _decreaseClip;
        _sfxSource->Play();
    }
    const auto show = [this](std::int64_t amount) {
        GetNumbersText().SetText(foundation::CashFormatUtility::ToCashFormat(static_cast<double>(amount)));
    };
    tween = &Count(this, from, to, show, seconds).SetUnscaled(); // or it would tick for as long as the world is held
    tween->OnCompleted.Add(this, [this] {
        if (_sfxSource) {
            _sfxSource->Stop();
        }
    });
}

} // namespace ui
