#pragma once
// WashSystem: the player's bus in a wash bay: it is put into its middle, seen from outside, and given back when the
// wash is over and its screen closed, whichever comes last.

#include "game/gameflow/ride/RideSystem.h"
#include "game/gameflow/ride/StationBay.h"

#include <optional>

namespace facilities {
class WashAreaUI;
class WashRigAnimator;
} // namespace facilities

namespace gameflow {

class WashSystem : public RideSystem {
    COMPONENT(WashSystem, RideSystem)

public:
    engine::Ref<facilities::WashAreaUI> _washAreaUI;
    FIELDS(_washAreaUI)

    engine::Event<> OnLedHere; // he had asked for the way, and is about to be offered a wash
    bool IsWashing() const { return _washing; }

    // For the console. False when there is none.
    bool DebugArriveAtNearestWashBay();

protected:
    void Bind() override;
    void Unbind() override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void HandleWashBayReached(facilities::WashRigAnimator& rig);
    void HandleWashed();
    void HandleClosed();
    engine::Routine PlayWashRig();
    void LeaveWashBay();
    void FoldOffer(const facilities::WashRigAnimator& rig);
    void SetWashEngineOff(bool isOff);

    engine::Ref<facilities::WashRigAnimator> _washBay; // where the bus is
    bool _washing = false;
    bool _washStoppedEngine = false;
    StationBay _station;
    std::optional<engine::Vector3> _resumedAt;
};

} // namespace gameflow
