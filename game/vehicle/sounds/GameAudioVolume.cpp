/*
 * Works out one volume for the whole game and gives it to the listener: the level times the
 * loading gate, or zero while suppressed. Changes either take effect at once through Snap or set a
 * target that the runner approaches frame by frame. The runner turns itself off when Step has
 * nothing left to move, and StartRunner wakes it again. All state is static, so there is one
 * volume for the program.
 */
#include "game/vehicle/sounds/GameAudioVolume.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/settings/SettingsSaveData.h"

#include <algorithm>
#include <utility>

using engine::Clamp01;

namespace vehicle {

// Moves the volume while it is on its way.
class GameAudioVolumeRunner : public engine::Component {
    COMPONENT(GameAudioVolumeRunner, Component)

public:
    static inline engine::Ref<GameAudioVolumeRunner> instance;

private:
    void EachFrame() {
        if (!GameAudioVolume::Step(engine::Time::GetUnscaledDelta())) {
            SetEnabled(false);
        }
    }
};

COMPONENT_CODE(GameAudioVolumeRunner)

void GameAudioVolume::StartRunner() {
    if (!GameAudioVolumeRunner::instance) {
        GameAudioVolumeRunner::instance = &foundation::MakePersistentService<GameAudioVolumeRunner>("GameAudioVolume");
    }
    GameAudioVolumeRunner::instance->SetEnabled(true);
}

void GameAudioVolume::Apply() { engine::AudioListener::SetVolume(_suppressed ? 0.0f : _level * _gate); }

void GameAudioVolume::Snap(float level) {
    // Setting the target too ends a fade that is under way; otherwise the runner would pull the
    // level back.
    _level = _target = level;
    Apply();
}

void GameAudioVolume::RampTo(float level) {
    _target = Clamp01(level);
    if (_fadeSeconds <= 0.0f) {
        Snap(_target);
    } else {
        StartRunner();
    }
}

void GameAudioVolume::SetPreference(float volume) {
    _preDuckLevel = Clamp01(volume);
    if (!_ducked) {
        Snap(_preDuckLevel);
    }
}

void GameAudioVolume::SetLevel(float volume) {
    // Remembered for the end of the ducking, which then stays at the level the player has chosen
    // by ear.
    _playerAdjustedWhileDucked |= _ducked;
    _preDuckLevel = Clamp01(volume);
    Snap(_preDuckLevel);
}

void GameAudioVolume::SetSuppressed(bool suppressed) {
    _suppressed = suppressed;
    Apply();
}

void GameAudioVolume::SetLoading(bool loading) {
    _gateTarget = loading ? 0.0f : 1.0f;
    if (loading) {
        // Closes at once, but opens through the runner, so that the sound comes back gradually.
        _gate = 0.0f;
        Apply();
    } else if (_gate < 1.0f) {
        StartRunner();
    }
}

void GameAudioVolume::SetDucked(bool ducked, float duckedLevel, float fadeSeconds) {
    if (std::exchange(_ducked, ducked) == ducked) {
        return;
    }
    _fadeSeconds = std::max(fadeSeconds, 0.0f);
    float goal = _playerAdjustedWhileDucked ? _level : _preDuckLevel;
    if (ducked) {
        _preDuckLevel = _target; // it may still be on its way up from the last time
        // From 0.8 with a duckedLevel of 0.45 the goal is 0.36. With 0.4 seconds for a full step,
        // those 0.44 take about 0.18 seconds.
        goal = Clamp01(duckedLevel) * _target;
    }
    _playerAdjustedWhileDucked = false;
    foundation::GameDebug::Log(
        engine::Format("{0} game audio {1:0.00} -> {2:0.00}", ducked ? "Duck" : "Unduck", _level, goal));
    RampTo(goal);
}

bool GameAudioVolume::Step(float seconds) {
    constexpr float gateSpeed = 2.0f; // a second
    constexpr float longestFrame = 1.0f / 30.0f;
    // The gate needs half a second to open. Capping the frame keeps a long one, as often follows
    // loading, from opening it in a single jump: it gains at most about 0.07 a frame.
    _gate = engine::MoveTowards(_gate, _gateTarget, gateSpeed * std::min(seconds, longestFrame));
    const float speed = _fadeSeconds > 0.0f ? seconds / _fadeSeconds : 1.0f;
    _level = engine::MoveTowards(_level, _target, speed);
    Apply();
    return _gate != _gateTarget || _level != _target;
}

void GameAudioVolume::FollowSettings() {
    using foundation::SettingsSaveData;
    // Being static, the listener is added once, however often this is called.
    [[maybe_unused]] static const engine::Token listener =
        SettingsSaveData::OnChanged.Add([](const SettingsSaveData& settings) {
            if (settings.volume != _preDuckLevel) { // another setting leaves the radio's share as it is
                SetLevel(settings.volume);
            }
        });
    SetPreference(SettingsSaveData::Instance()->volume);
}

void GameAudioVolume::Reset() {
    // A runner that is still on finds everything at its target in the next Step and turns itself
    // off.
    _level = _target = _gate = _gateTarget = _preDuckLevel = 1.0f;
    _fadeSeconds = 0.4f;
    _suppressed = _ducked = _playerAdjustedWhileDucked = false;
    Apply();
}

} // namespace vehicle
