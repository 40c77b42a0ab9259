#pragma once
// UpdateNumbersTextOverTime: owns the text of an amount: lets it run from one value to another, so that money is seen
// to come and go, or sets it. Of several who write it, whoever came last has the say.

#include "engine/animation/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Label.h"

namespace ui {

class UpdateNumbersTextOverTime : public engine::Component {
    COMPONENT(UpdateNumbersTextOverTime, Component)

public:
    engine::Ref<engine::AudioSource> _sfxSource; // ticks while it counts; optional, with both clips
    engine::Ref<engine::AudioClip> _increaseClip;
    engine::Ref<engine::AudioClip> _decreaseClip;
    engine::Ref<engine::Label> _numbersText; // that of its own object when unset
    FIELDS(_sfxSource, _increaseClip, _decreaseClip, _numbersText)

    // Takes over from a count that still runs. An amount that stays the same is only shown.
    void Begin(int from, int to, float seconds);
    void Write(int amount);

    // For an amount that writes later, as coins that still fly: it shows itself as long as nothing newer has come.
    int Announce() { return ++_newest; }
    bool IsNewest(int announcement) const { return announcement == _newest; }
    void Show(int amount);

    bool IsRunning() const { return tween && tween->IsPlaying(); }
    engine::Label& GetNumbersText();

private:
    void Stop();

    int _newest = 0; // the amount that has the say
    engine::Ref<engine::Tween> tween;
};

} // namespace ui
