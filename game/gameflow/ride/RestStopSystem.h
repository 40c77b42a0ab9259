#pragma once
// RestStopSystem: the rest stops of a ride. Some rides have to visit one: then it leads the driver there. It gives the
// ride's parking box to the one that he drives to, and pays the commission when all are back in the bus.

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
    void OpenCommission(); // his company's share of what his passengers have spent
    // Where a bus halts at those that it hasn't visited yet.
    std::vector<engine::Vector3> GetPlaces() const;
    // The driver is on his way to one of them.
    void Expect(engine::Vector3 place);
    // The one that the job asks for was visited, or passed.
    bool IsDone() const { return _isDone; }

    // The driver may want to rest on a ride that doesn't have to: there is a place before him.
    bool CanPlanBreak() const;
    void PlanBreak();
    void CancelBreak();
    bool IsBreakPlanned() const { return _isBreakPlanned; }

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;
    void TileGone(world::AssignedTerrainInfo& info, world::TerrainRoot& root) override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void HandleParked(bool isParked);
    void HandleVisited();
    void HandleBoarded();
    void HandleCollected();
    bool ShouldShowRestStopInterstitial() const;
    engine::Routine AnnounceInterstitial();
    void AddExtraIncome(const facilities::ExtraIncome& income);
    void LeadThere();
    void GiveUp();
    std::optional<int> FindLaterTile() const;
    void ShowWayAhead();
    void EndBreak();

    std::vector<engine::Ref<facilities::RestStopMapItem>> _restStops;
    float _sinceLook = 0.0f; // seconds
    int _misses = 0;         // times that none could be reached
    bool _isBreakPlanned = false;
    bool _isDone = false;
};

} // namespace gameflow
