#pragma once
// PoliceProtest: a policeman who has closed a lane doesn't let anybody drive through it in silence: he turns to the
// bus, blows his whistle and calls after it. Sits on the gate where he stands.

#include "engine/audio/AudioSource.h"

namespace facilities {

class PoliceProtest : public engine::Component {
    COMPONENT(PoliceProtest, Component)

public:
    engine::Ref<engine::SceneObject> _officer;
    engine::Ref<engine::AudioSource> _whistle;
    FIELDS(_officer, _whistle)

private:
    void EachFrame();
    void Protest();

    double _looksUntil = 0.0; // after the bus; on the game's clock
    bool _hasProtested = false;
};

} // namespace facilities
