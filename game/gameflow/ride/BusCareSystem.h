#pragma once
// BusCareSystem: how the bus of the ride is, who mends it, and who fetches it when it is stuck.

#include "game/gameflow/ride/RideSystem.h"
#include "game/gameflow/ride/StationBay.h"

#include <functional>
#include <optional>
#include <vector>

namespace facilities {
enum class TowChoice : int;
class RepairAreaUI;
class RepairBayItem;
class StopMarker;
class TowServiceUI;
} // namespace facilities

namespace garage {
class BusConditionConfigSO;
class BusConditionTracker;
} // namespace garage

namespace gameflow {

class BusCareSystem : public RideSystem {
    COMPONENT(BusCareSystem, RideSystem)

public:
    engine::Ref<facilities::RepairAreaUI> _repairAreaUI;
    engine::Ref<facilities::TowServiceUI> _towServiceUI;
    FIELDS(_repairAreaUI, _towServiceUI)

    // The bus is there: from now on it wears and gets dirty.
    void WatchBus();
    engine::Ref<garage::BusConditionTracker> PlayerBusConditionTracker; // made at run time

    // The player asks for help: the ride stands still until he has chosen.
    void RequestTowService();
    // Asks a driver whether to put the bus back onto the road, for nothing, as the pause does. False when he can't be
    // asked now.
    bool TryOfferWayBack(const std::string& why);
    engine::Event<> OnTowOffered;
    engine::Event<> OnTowed;

    struct Station {
        engine::Ref<facilities::StopMarker> marker;
        bool isRepairBay = false; // else it has pumps
    };
    // Where a stuck bus can be towed to; none when there is none near it.
    std::optional<Station> TryFindRecoverTarget() const;
    // Why the tow service brings the bus to no station now, as the player reads it; empty when it does.
    std::string FindRecoverRefusal() const;

protected:
    void Bind() override;
    void Tick() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void HandleRideBegun();
    void WatchDirt();
    void WatchDamage();
    void HandleConditionChanged(float condition, float capacity);
    void HandleHit();

    void HandleRepairBayReached(facilities::StopMarker& marker);
    void OfferRepairAtStation(facilities::StopMarker& place);
    void HandleRepairClosed();
    void FoldOffer(facilities::StopMarker& workshop);

    bool CanOfferWayBack() const;
    std::optional<Station> FindNearest(const std::vector<Station>& stations) const;
    bool WantsFuel() const;
    bool NeedsRepair() const;
    const std::vector<engine::Ref<facilities::RepairBayItem>>& GetWorkshops() const;
    bool NeedsOnlyFuel() const { return WantsFuel() && !NeedsRepair(); }
    std::string DescribeStation(const Station& station) const;
    void HandleTowClosed();
    void HandleTowChosen(facilities::TowChoice choice);
    void TowRespawn();
    void TowRecover();
    void TowRecoverByAd();
    void SellTow(int cost, const char* option, const std::function<void()>& tow);
    engine::Routine TowToStation(Station station, std::string payment);

    StationBay _station;
    engine::Ref<facilities::StopMarker> _repairPlace; // where the bus is mended
    bool _isTowing = false;                           // to a station
    double _standsSince = 0.0;                        // game time; with a driver who could drive on
    double _heldUpSince = 0.0;                        // and with somebody right before it
    double _nextLook = 0.0;                           // at how it stands
};

} // namespace gameflow
