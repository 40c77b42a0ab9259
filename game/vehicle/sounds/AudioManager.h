#pragma once
// AudioManager: mixes a ride as it is heard from outside, from the cab, or behind the screen at its end.

#include "engine/scene/Component.h"

namespace vehicle {

class AudioManager : public engine::Component {
    COMPONENT(AudioManager, Component)

public:
    static constexpr const char* UiVolumeParam = "uiVolume";

    // Nothing changes any more once the end screen is open.
    void SetCabinView(bool inCabin);
    void EnterEndScreen();
    static bool IsInCabin() { return _isInCabin; }

    // Names the three mixes.
    static void RegisterMixes();

    FIELDS(_viewTransitionSeconds, _gameUiVolumeDb)

private:
    void WhenCreated();
    void WhenDestroyed();

    float _viewTransitionSeconds = 0.25f;
    float _gameUiVolumeDb = -1.9f;
    bool _endScreenActive = false;
    static inline bool _isInCabin = false;
};

} // namespace vehicle
