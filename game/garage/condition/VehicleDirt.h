#pragma once
// VehicleDirt: shows on the paint of a bus how dirty it is, and makes it dirtier while it drives. The player's own bus
// keeps its dirt in the garage.
//
//   VehicleDirt::Attach(bus, uniqueID);                       // as it is
//   VehicleDirt::Attach(bus, uniqueID, kilometresPerMetre);   // and from now on it gets dirtier

#include "engine/scene/Component.h"
#include "game/garage/record/VehicleDirtState.h"

#include <string>

namespace vehicle {
class WiperReference;
}

namespace garage {

class VehicleDirt : public engine::Component {
    COMPONENT(VehicleDirt, Component)

public:
    // Without an id the bus is clean, and nothing is kept. Roads are shorter than the way that they stand for: so many
    // kilometres does a metre count; 0 for a bus that is only looked at.
    static VehicleDirt& Attach(engine::SceneObject& bus, const std::string& uniqueID, float kilometresPerMetre = 0.0f);

    float GetVisibility() const { return _state.GetShare(); } // 0 is clean
    bool IsClean() const { return GetVisibility() <= WashAlreadyCleanAt; }
    float GetDust() const { return _state.visibility; } // without the mud that rain throws up
    void SetVisibility(float share);

    // The bus that one sees now; an empty id is one that is lent for a ride. None when it isn't there.
    static engine::Ref<VehicleDirt> FindLive(const std::string& uniqueID);
    // While it lives, all buses look clean, as in pictures that show what becomes of them.
    class CleanCaptureScope {
    public:
        CleanCaptureScope() { Show(true); }
        ~CleanCaptureScope() { Show(false); }
        CleanCaptureScope(const CleanCaptureScope&) = delete;
        CleanCaptureScope& operator=(const CleanCaptureScope&) = delete;

    private:
        static void Show(bool isClean);
    };
    static CleanCaptureScope CleanForCapture() { return {}; }

    static constexpr float WashAlreadyCleanAt = 0.05f; // share of dirt
    // Clean in the garage at once, and to the eye after `WashFadeSeconds`.
    void Wash();
    float WashFadeSeconds = 0.0f; // made at run time
    void EndWash();               // it is seen clean from now on

private:
    void WhenDisabled() { Flush(); }
    void WhenQuitting() { Flush(); }
    void EachFrame();
    void Flush(); // what has gathered since the last save
    void TickWashFade(float time);
    void Apply();
    void Write(const VehicleDirtState& state);
    void Save();

    VehicleDirtState _state;
    std::string _uniqueID;
    float _kilometresPerMetre = 0.0f;
    float _savedVisibility = 0.0f;
    float _savedMudguard = 0.0f;
    float _rainSeconds = 0.0f; // since it began to rain
    std::uint32_t _applied = 0;
    engine::Ref<vehicle::WiperReference> _wipers;
    float _washFrom = 0.0f; // dirt before the wash
    float _washMudguardFrom = 0.0f;
    float _washLeft = 0.0f; // seconds
};

} // namespace garage
