#pragma once
// SoundManager: plays the sounds of what happens to the player: money that comes and goes, rewards, warnings.
//
//   SoundManager::Play(SoundType::CashCollect);
//   counter.CountTo(cash, SoundManager::GetLength(SoundType::moneyincrease));     // as long as it is heard
//
// There is one for the whole game. Without it all of this is silent.

#include "engine/audio/AudioSource.h"

#include <vector>

namespace ui {

GAME_ENUM(SoundType, int, None, pointreached, moneyincrease, moneydecrease, XPincrease, Congurat, Intro,
          PassengerAgreed, PassengerDisagreed, Conguratulations, TruckPurchase, CashCollect, GemCollect, HqUpgrade,
          CityReward = 15, MessageWarning)

struct SoundData {
    SoundType soundType = SoundType::None;
    engine::Ref<engine::AudioClip> audioClip;

    RECORD(SoundData, soundType, audioClip)
};

class SoundManager : public engine::Component {
    COMPONENT(SoundManager, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::AudioSource>;

    // `check` is for callers that have a condition, as a switch in the settings.
    static void Play(SoundType soundType, bool check = true);
    // Seconds; 0 without such a sound.
    static float GetLength(SoundType soundType);
    // All of them.
    static void Stop();

    static engine::Ref<SoundManager> GetInstance() { return _instance; }

    void PlayAudio(SoundType soundType);

    std::vector<SoundData> soundDatas; // the first of a kind is played
    FIELDS(soundDatas)

private:
    void WhenCreated();

    engine::Ref<engine::AudioSource> audioSource;

    static inline engine::Ref<SoundManager> _instance;
};

} // namespace ui
