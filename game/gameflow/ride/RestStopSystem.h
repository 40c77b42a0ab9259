#pragma once
// RestStopSystem: the rest stops of a ride. Some rides have to visit one, and on others the driver may want to. It
// gives the ride's parking box to the one that he drives to, and pays the commission when all are back in the bus.

#include "game/gameflow/ride/RideSystem.h"

#include <optional>
#include <vector>

namespace facilities {
class BaseInteraction;
struct ExtraIncome;
class CommissionScreenController;
class RestStopMapItem;
} // namespace facilities

namespace gameflow {

class RestStopSystem : public RideSystem {
    COMPONENT(RestStopSystem, RideSystem)

public:
    engine::Ref<facilities::CommissionScreenController> _commissionScreenController;
    FIELDS(_commissionScreenController)

    // What the driver can use on foot where his bus stands.
    std::vector<engine::Ref<facilities::BaseInteraction>> GetSpots() const;
    // Of the passengers who get out there.
    struct Visitors {
        int all = 0;
        int back = 0; // in the bus again
    };
    Visitors CountVisitors() const;
    int CountCustomers() const;
    void OpenCommission(); // his company's share of what his passengers have spent
    // The parking places of those rest stops that the bus hasn't visited yet.
    std::vector<engine::Vector3> GetPlaces() const;
    // The driver is on his way to one of them.
    void Expect(engine::Vector3 place);
    bool IsAnyWithin(float metres) const;                 // of the bus, whether the driver has a break there or not
    bool IsBusAtOne() const { return IsAnyWithin(8.0f); } // half a box
    bool IsAnyLoaded() const { return !_restStops.empty(); }
    // The next tile that will have one, whether the job asks for it or not; none behind the last one.
    std::optional<int> FindLaterTile() const;

    // The driver wants to rest on a ride whose job asks for no rest stop.
    void PlanBreak();
    void CancelBreak();
    bool IsBreakPlanned() const { return _isBreakPlanned; }
    void GiveUp(bool isNear); // the driver has passed it; while it's near he can still be put back before it
    // The job asks for a rest stop, and the driver has passed it. If he comes back, it still counts.
    bool IsMissed() const;
    void TakeUpAgain();

    engine::Event<bool> OnParked; // the bus halts at one, or leaves it
    engine::Event<> OnCommissionDue;
    engine::Event<> OnBreakEnded; // or the driver no longer wants one

protected:
    void Bind() override;
    void Unbind() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;
    void TileGone(world::AssignedTerrainInfo& info, world::TerrainRoot& root) override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    engine::Ref<facilities::RestStopMapItem> FindNearest() const;
    void HandleParked(bool isParked);
    void HandleVisited();
    void HandleBoarded();
    void HandleCollected();
    bool ShouldShowRestStopInterstitial() const;
    engine::Routine AnnounceInterstitial();
    void AddExtraIncome(const facilities::ExtraIncome& income);
    void EndBreak();

    std::vector<engine::Ref<facilities::RestStopMapItem>> _restStops;
    bool _isBreakPlanned = false;
    bool _isVisited = false; // passengers have got out at one
};

} // namespace gameflow
