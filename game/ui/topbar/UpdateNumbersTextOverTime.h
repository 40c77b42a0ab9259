#pragma once
// UpdateNumbersTextOverTime: lets an amount run from one value to another, so that money is seen to come and go.

#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Label.h"

namespace ui {

class UpdateNumbersTextOverTime : public engine::Component {
    COMPONENT(UpdateNumbersTextOverTime, Component)

public:
    engine::Ref<engine::AudioSource> _sfxSource; // ticks while it counts; optional
    engine::Ref<engine::Label> _numbersText;     // that of its own object when unset
    FIELDS(_sfxSource, _numbersText)

    // Takes over from a count that still runs.
    engine::Tween& Begin(int from, int to, float seconds);
    bool IsRunning() const { return tween && tween->IsPlaying(); }
    engine::Label& GetNumbersText();

private:
    engine::Ref<engine::Tween> tween;
};

} // namespace ui
