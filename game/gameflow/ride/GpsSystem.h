#pragma once
// GpsSystem: leads the driver to the ride's next destination: see RideWay. It knows how far the bus has to drive to any
// place.

#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/MarkedPlaces.h"
#include "game/gameflow/ride/RideSystem.h"

#include <optional>
#include <string>

namespace vehicle {
class GPSInfoUI;
}

namespace gameflow {

class RideWay;

class GpsSystem : public RideSystem {
    COMPONENT(GpsSystem, RideSystem)

public:
    engine::Ref<RideWay> way; // none in rides without a map
    FIELDS(way)

    // The bus stands on its road.
    void InitializeGpsInfoUi();
    // To where the bus is to go now. False while there is no such place.
    bool TryDrawRoute();
    // Tiles have come or gone.
    void RefreshDestinationAndExtendRoute();
    // Whoever wants him elsewhere before that says where.
    engine::Event<std::optional<engine::Vector3>& /*place*/> OnChoosingPlace;

    // Metres that are left to where he is led. Near its box they count straight to that, as he may have passed it. None
    // for who has parked there.
    float GetDistanceTo(engine::Vector3 box) const;
    // Metres that the bus has to drive to any place; infinite when it can't get there.
    float MeasureWay(engine::Vector3 place) const;
    std::string DescribeWay(float metres) const; // as on his map

    // Shows the message that tells him where to go now, until the next one, which takes its place.
    void Lead(const std::string& messageId);
    void StopLeading(); // he has done what it says: it is ticked off

protected:
    void Bind() override;
    void Tick() override;
    void TileReady(world::RoadSetData& /*roads*/, world::AssignedTerrainInfo& /*info*/) override {
        RefreshDestinationAndExtendRoute();
    }
    void TileGone(world::AssignedTerrainInfo& /*info*/, world::TerrainRoot& /*root*/) override {
        RefreshDestinationAndExtendRoute();
    }

private:
    void ShowCash() const;
    bool IsAtLastStand() const;
    void HandlePutBack();
    void TellWayBack(const std::string& trouble, const char* usualMessage);
    bool HasHalted() const;
    bool IsInOtherLane() const;
    void LeadBackToFirstStand();
    void LeadBackToWay();
    bool IsLastStandPassed();
    bool HasWayToLastStand();

    MarkedPlaces _markedPlaces;
    engine::Ref<vehicle::GPSInfoUI> _info;
    std::string _currentTargetDestination; // the message that led him last
    bool _isDetour = false;
    bool _wasLedToStand = false;
    std::string _trouble;              // the message of what keeps him from his way; empty when nothing does
    double _stillSince = 0.0;          // game time from which that hasn't changed
    double _nextLook = 0.0;            // at whether he has to be led back
    std::optional<BusWay> _wayToStand; // that was found last; none once tiles or the stand have changed
    engine::Vector3 _searchedFrom;
    engine::Vector3 _searchedAhead; // where the bus looked then
};

} // namespace gameflow
