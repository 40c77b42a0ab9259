#pragma once
// GameAudioVolume: how loud the whole game is: as the player likes it, silent while something holds the game or loads,
// and lower under the radio.

#include "engine/core/Object.h"

namespace vehicle {

class GameAudioVolume {
public:
    static float GetLevel() { return _level; } // 0..1

    // What the stored settings say. Under the radio it counts once that ends.
    static void SetPreference(float volume);
    // The player changes it now, and hears it also under the radio.
    static void SetLevel(float volume);
    // Silent at once, whatever the rest says.
    static void SetSuppressed(bool suppressed);
    // Silent while a loading screen shows; then the sound fades in.
    static void SetLoading(bool loading);
    // Under the radio: down to this share of the level, `fadeSeconds` for each full step of volume, and back. Telling
    // it twice changes nothing.
    static void SetDucked(bool ducked, float duckedLevel = 0.45f, float fadeSeconds = 0.4f);

    // From now on the volume is that of the stored settings.
    static void FollowSettings();

    // As at the start of the game.
    static void Reset();

private:
    friend class GameAudioVolumeRunner;

    static void Apply();
    static void Snap(float level);
    static void RampTo(float level);
    static void StartRunner();
    static bool Step(float seconds); // false when nothing is on its way any more

    static inline float _level = 1.0f;
    static inline float _target = 1.0f;
    static inline float _fadeSeconds = 0.4f;
    static inline float _gate = 1.0f; // closed while loading
    static inline float _gateTarget = 1.0f;
    static inline float _preDuckLevel = 1.0f;
    static inline bool _suppressed = false;
    static inline bool _ducked = false;
    static inline bool _playerAdjustedWhileDucked = false;
};

} // namespace vehicle
