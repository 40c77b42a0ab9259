/*
 * Builds the interface sounds from tones and hands them to the two sound managers.
 * RegisterInterfaceSounds ties a resource path to a function that makes the clip;
 * CreateSoundManagers then sets up the objects and starts LoadSounds, which loads the same paths
 * over the following frames. Both sides take the path from GetPath, so they cannot drift apart.
 * Registration has to come first, since the loads ask for the registered paths.
 */
#include "game/ui/sounds/InterfaceSounds.h"

#include "engine/assets/Resources.h"
#include "engine/audio/SoundRecipes.h"
#include "engine/audio/Synthesis.h"
#include "game/ui/sounds/ButtonSoundManager.h"
#include "game/ui/sounds/SoundManager.h"

#include <array>
#include <cmath>
#include <string>

using namespace engine;

namespace ui {

namespace {

// Hertz.
constexpr float c5 = 523.25f;
constexpr float d5 = 587.33f;
constexpr float e5 = 659.26f;
constexpr float f5 = 698.46f;
constexpr float g5 = 783.99f;
constexpr float a5 = 880.0f;
constexpr float c6 = 1046.5f;
constexpr float e6 = 1318.51f;
constexpr float g6 = 1567.98f;

// An amount that runs: quick ticks up or down the notes of the music behind it, two on each. `from` counts them from a
// D on.
std::unique_ptr<AudioClip> MakeTicks(int from, int direction) {
    // Counted from D: D, E, F sharp, A and C sharp, the notes that the melody of the ride end uses
    // too.
    constexpr std::array<float, 5> scale = {0, 2, 4, 7, 11}; // semitones
    constexpr int count = 14;
    constexpr float secondsBetween = 0.055f;
    // The last tick starts at 13 * 0.055 = 0.715 s and lasts 0.06 s, so the extra 0.1 s keeps it
    // whole.
    Sound ticks(count * secondsBetween + 0.1f);
    for (int i = 0; i < count; ++i) {
        const int note = from + direction * (i / 2);
        // Past the fifth note the scale starts again an octave higher: note 7 is scale[2] + 12 =
        // 16 semitones above d5, about 1480 Hz. A note must not fall below 0, or the index would
        // be out of range; counting down from 7 ends at 7 - 6 = 1.
        const float semitones = scale[static_cast<std::size_t>(note % 5)] + 12.0f * static_cast<float>(note / 5);
        const float frequency = d5 * std::exp2(semitones / 12.0f);
        const Sound tick =
            Sound(0.06f).AddTone(frequency, 0.7f).AddTone(2.0f * frequency, 0.2f).Fade(0.001f, 0.01f).Decay(0.05f);
        ticks.Add(tick, secondsBetween * static_cast<float>(i), 0.6f + 0.4f * static_cast<float>(i) / (count - 1));
    }
    return ticks.Normalize(0.5f).ToClip("Ticks");
}

// Somebody who hums: two short notes.
std::unique_ptr<AudioClip> MakeHum(float first, float second) {
    const auto note = [](float frequency) {
        return Sound(0.16f).AddTone(frequency, 0.6f).AddTone(frequency * 2, 0.2f).Fade(0.02f, 0.06f);
    };
    // The second note starts 0.01 s after the first has ended and is over at 0.33 s.
    return Sound(0.36f).Add(note(first)).Add(note(second), 0.17f).Normalize(0.5f).ToClip("Hum");
}

// A chime with coins that fall over it.
std::unique_ptr<AudioClip> MakePurchase() {
    const std::unique_ptr<AudioClip> chime = MakeChime({c5, e5, g5, c6}, 0.09f);
    const std::unique_ptr<AudioClip> coins = MakeCoins(8);
    // The chime sets the length, and the coins lie under it at half its level.
    return Sound(chime->GetLength()).Add(Sound(*coins), 0.0f, 0.5f).Add(Sound(*chime)).Normalize(0.7f).ToClip("Buy");
}

std::unique_ptr<AudioClip> MakeWarning() {
    // The two tones are about a semitone apart and sound together, which makes the warning rough.
    const Sound tone = Sound(0.14f).AddTone(440.0f, 0.6f, Wave::Triangle).AddTone(466.0f, 0.4f).Fade(0.004f, 0.04f);
    return Sound(0.4f).Add(tone).Add(tone, 0.2f).Normalize(0.6f).ToClip("Warning");
}

std::unique_ptr<AudioClip> MakeSound(SoundType type) {
    switch (type) {
    case SoundType::None:
        break;
    case SoundType::pointreached:
        return MakeChime({g5, c6});
    case SoundType::moneyincrease:
        return MakeTicks(3, 1);
    case SoundType::moneydecrease:
        return MakeTicks(7, -1);
    case SoundType::XPincrease:
        return MakeTicks(0, 1);
    case SoundType::Congurat:
        return MakeChime({c5, e5, g5}, 0.1f);
    case SoundType::Intro:
        return MakeChime({g5, e5, c6}, 0.22f);
    case SoundType::PassengerAgreed:
        return MakeHum(262.0f, 349.0f);
    case SoundType::PassengerDisagreed:
        return MakeHum(262.0f, 196.0f);
    case SoundType::Conguratulations:
        return MakeChime({c5, e5, g5, c6, g5, c6}, 0.13f);
    case SoundType::TruckPurchase:
        return MakePurchase();
    case SoundType::CashCollect:
        return MakeCoins(6);
    case SoundType::GemCollect:
        return MakeChime({c6, e6, g6}, 0.05f);
    case SoundType::HqUpgrade:
        return MakeChime({c5, f5, a5, c6}, 0.15f);
    case SoundType::CityReward:
        return MakeChime({d5, g5, c6, e6}, 0.11f);
    case SoundType::MessageWarning:
        return MakeWarning();
    }
    return nullptr;
}

std::unique_ptr<AudioClip> MakeSound(ButtonSoundType type) {
    switch (type) {
    case ButtonSoundType::Click:
        return MakeClick();
    case ButtonSoundType::Close:
        return MakeClick(0.7f);
    case ButtonSoundType::SwitchTab:
        return MakeClick(1.35f);
    case ButtonSoundType::LevelUp:
        return MakeChime({c5, g5, c6, e6}, 0.08f);
    case ButtonSoundType::Conguratulations:
        return MakeChime({c5, e5, g5, c6}, 0.12f);
    case ButtonSoundType::Tick: // of the prize wheel
        return Sound(0.025f).AddTone(1200.0f, 0.7f, Wave::Triangle).Fade(0.001f, 0.01f).Normalize(0.5f).ToClip("Tick");
    }
    return nullptr;
}

// The name of the enum value is part of the path, so renaming a value renames its resource.
std::string GetPath(SoundType type) { return "Sounds/Interface/" + std::string(ToText(type)); }

std::string GetPath(ButtonSoundType type) { return "Sounds/Buttons/" + std::string(ToText(type)); }

// Heard everywhere alike, also while the ride is held.
void SetUp(AudioSource& source, float volume) {
    source.volume = volume;
    source.ignoresPause = true;
    source.group = "Master/UI";
    source.priority = 0;
}

} // namespace

void RegisterInterfaceSounds() {
    for (const SoundType type : EnumValues<SoundType>()) {
        if (type != SoundType::None) {
            // `type` is captured by value, because the function may run long after this loop has
            // ended.
            AudioClip::Register(GetPath(type), [type] { return MakeSound(type); });
        }
    }
    for (const ButtonSoundType type : EnumValues<ButtonSoundType>()) {
        AudioClip::Register(GetPath(type), [type] { return MakeSound(type); });
    }
}

static void AddSource(ButtonSoundManager& manager, ButtonSoundType type) {
    SceneObject& object = manager.GetObject().AddChild(std::string(ToText(type)));
    AudioSource& source = object.AddComponent<AudioSource>();
    SetUp(source, 0.5f);
    // The entry goes in without a clip; LoadSounds fills it in later through the same source.
    manager._buttonSoundDatas.push_back({&source, type});
}

// One a frame: drawing all of them at once would hold up the start. A button that is tapped before is silent.
static Task<> LoadSounds(Ref<ButtonSoundManager> buttons, Ref<SoundManager> sounds) {
    // Walks a copy, since the list could change while the routine waits for a frame and that would
    // break the loop. The copied entries still refer to the real sources, so the clips arrive
    // there.
    for (const ButtonSoundData& data : std::vector(buttons->_buttonSoundDatas)) {
        data.audioSource->clip = Resources::Load<AudioClip>(GetPath(data.soundType));
        co_await NextFrame();
    }
    for (const SoundType type : EnumValues<SoundType>()) {
        if (type != SoundType::None) {
            // Until its entry is added, a sound is skipped by SoundManager::PlayAudio without a
            // message, and GetLength gives 0 for it.
            sounds->soundDatas.push_back({type, Resources::Load<AudioClip>(GetPath(type))});
            co_await NextFrame();
        }
    }
}

void CreateSoundManagers() {
    SceneObject& sounds = SceneObject::Create("SoundManager");
    // The source is added before the SoundManager, whose WhenCreated looks for it on the same
    // object.
    SetUp(sounds.AddComponent<AudioSource>(), 0.7f);
    ButtonSoundManager& buttons = SceneObject::Create("ButtonSoundManager").AddComponent<ButtonSoundManager>();
    for (const ButtonSoundType type : EnumValues<ButtonSoundType>()) {
        AddSource(buttons, type);
    }
    // Started after all button sources exist: LoadSounds copies their list once, and an entry
    // added later would get no clip.
    LoadSounds(&buttons, &sounds.AddComponent<SoundManager>());
}

} // namespace ui
