#pragma once
// RestStop: where passengers get out on the way, and come back. RestStopMapItem, beside it, waits for them: all who
// came with the bus leave with it.

#include "game/facilities/foot/BaseInteraction.h"
#include "game/facilities/stops/StopMapItem.h"
#include "game/people/boarding/RestStopPoints.h"

namespace people {
class CommonPassengerAgent;
}

namespace facilities {

class RestStop : public BusStop, public people::IRestStop {
    COMPONENT(RestStop, BusStop)

public:
    std::vector<engine::Ref<people::Restroom>> _restrooms;
    FIELDS(_restrooms)

    engine::Ref<people::Restroom> TryGetRestroom(people::Gender gender) const override;

    // Those who came with a bus. Gone ones aren't waited for.
    void Receive(std::vector<engine::Ref<people::CommonPassengerAgent>> guests);
    int GetVisitorCount() const { return _visitorCount; } // those of them who get out; the others stay in the bus
    int CountAway() const;                                // and aren't back yet
    int MeasureProgress();                                // grows whenever one of them gets on
    void SkipAllPassengersToBus() override;

protected:
    vehicle::BusState GetPlace() const override { return vehicle::BusState::AtReststop; }

private:
    std::vector<engine::Ref<people::CommonPassengerAgent>> _guests;
    int _visitorCount = 0;
};

class RestStopMapItem : public StopMapItem {
    COMPONENT(RestStopMapItem, StopMapItem)

public:
    engine::Ref<RestStop> _restStopPoint;
    float _longestStandstill = 45.0f; // seconds without anybody getting on, after which all are taken back at once
    std::vector<engine::Ref<BaseInteraction>> restStopInteractions; // for the driver, when he gets out, too
    FIELDS(_restStopPoint, _longestStandstill, restStopInteractions)

    bool IsVisited() const { return _isSequenceCompleted; }

    engine::Event<> OnAllPassengersVisitedRestStop; // they are getting out
    engine::Event<> OnAllPassengersBoarded;

protected:
    BusStop& GetStop() const override { return *_restStopPoint; }
    int GetRequiredPassengersCount() const override;
    void HandleParked() override;

private:
    void EachFrame();

    bool _isReceived = false;
    int _progress = 0;
    float _standstill = 0.0f; // seconds
};

// All rest stops of tiles get theirs from now on.
void RegisterRestStops();

} // namespace facilities
