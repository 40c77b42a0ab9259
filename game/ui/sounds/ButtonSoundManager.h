#pragma once
// ButtonSoundManager: plays what buttons sound like. ButtonOnClickSound: lets a button be heard.
//
// Every button of the theme is heard already; `soundType` of its ButtonOnClickSound says how. There is one manager for
// the whole game.

#include "engine/audio/AudioSource.h"

#include <vector>

namespace ui {

GAME_ENUM(ButtonSoundType, int, Click, Close, SwitchTab, LevelUp, Conguratulations, Tick)

struct ButtonSoundData {
    engine::Ref<engine::AudioSource> audioSource; // with its clip
    ButtonSoundType soundType = ButtonSoundType::Click;

    RECORD(ButtonSoundData, audioSource, soundType)
};

class ButtonSoundManager : public engine::Component {
    COMPONENT(ButtonSoundManager, Component)

public:
    static void Play(ButtonSoundType soundType);
    static engine::Ref<ButtonSoundManager> GetInstance() { return _instance; }

    void PlaySound(ButtonSoundType soundType);

    std::vector<ButtonSoundData> _buttonSoundDatas; // the first of a kind is played
    FIELDS(_buttonSoundDatas)

private:
    void WhenCreated();

    static inline engine::Ref<ButtonSoundManager> _instance;
};

class ButtonOnClickSound : public engine::Component {
    COMPONENT(ButtonOnClickSound, Component)

public:
    ButtonSoundType soundType = ButtonSoundType::Click;
    FIELDS(soundType)

    // For the button's event. Silent where there is no manager.
    void OnClick();
};

} // namespace ui
