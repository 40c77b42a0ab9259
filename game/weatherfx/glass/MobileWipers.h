#pragma once
// MobileWipers: follows the blades of a bus over its windscreen, and keeps the mask of where they have been.

#include "engine/scene/SceneObject.h"
#include "game/weatherfx/glass/MobileRainWiperMask.h"

#include <deque>

namespace weatherfx {

class MobileWindshieldRain;

// One blade, by three objects that move with it.
struct MobileWiperObject {
    engine::Ref<engine::SceneObject> originPos; // its hinge
    engine::Ref<engine::SceneObject> startPos;  // the end near it
    engine::Ref<engine::SceneObject> endPos;    // its tip
};

class MobileWipers : public engine::Component {
    COMPONENT(MobileWipers, Component)

public:
    // All made at run time, by whoever adds the pane.
    int delay = 2; // updates from a blade's place to the one before it: a swept area is that wide
    engine::Ref<MobileWindshieldRain> rainScript;
    float wipingDisappearingRate = 1.0f;     // a second
    float m_IdleMovementThreshold = 0.0001f; // metres
    std::vector<MobileWiperObject> wipers;

    bool IsInitialized() const { return _isInitialized; }
    void ResetTargets(); // nothing was wiped yet
    // Whether a blade has moved, and so the mask has changed.
    bool PrepareWipers(float deltaTime);
    const std::vector<MobileWiper>& GetWipersData() const { return _wipersData; }
    const MobileRainWiperMask& GetMask() const { return _mask; }

private:
    struct Ends {
        engine::Vector2 start, end;
    };

    void WhenStarted();
    MobileWiper Sample(const MobileWiperObject& wiper) const;

    std::vector<MobileWiper> _wipersData;
    std::vector<std::deque<Ends>> _before; // of each blade
    MobileRainWiperMask _mask;
    bool _forceNextUpdate = true;
    bool _isInitialized = false;
};

} // namespace weatherfx
