#pragma once
// Closures: slower before a closed lane, another way round when the route ends before one, and room for those who have
// to merge.

#include "game/ai_vehicles/boards/MergeRequests.h"
#include "game/ai_vehicles/brain/DriverPart.h"

#include <optional>
#include <set>
#include <utility>

namespace ai_vehicles {

class Leads;
class OwnRoute;
class RoutePlanner;

class Closures : public DriverPart {
public:
    Closures(OwnVehicle& own, OwnRoute& route, Leads& leads, RoutePlanner& planner)
        : DriverPart(own), _route(route), _leads(leads), _planner(planner) {}

    void Reset(); // for another life

    NodeStatus ClosurePass();
    NodeStatus ClosureSpeed();
    bool RouteEndBlocked() const;
    bool WalkEndsBlocked(const std::vector<int>& walk) const;

    // Asks those in the next lane to let it in there.
    void PostMergeRequest(int landing);
    void RepeatMergeRequest(); // if it has asked at all

    // Nobody has asked for room or told of a closure yet.
    static void ForgetAll() {
        MergeRequests::ResetStatics();
        s_told.clear();
    }

private:
    enum class ClosedLane : std::uint8_t {
        None,
        Beside,
        Own
    };

    // Another way round
    bool DeadEndStub() const;
    void StartClosureLeg();
    void TickClosureLeg();
    void EndClosureLeg();
    void FailClosure(const std::string& why);
    void TellIfItWaits();
    static void TellOfClosure(Vector3 place);
    int FindClosureGoal();
    int WalkPastClosure(int from, int back, bool pastClosure) const;
    bool RowClosed(int waypoint) const;
    bool HasClosedLaneBeside(int waypoint) const;

    // Slower before it
    ClosedLane ClosureAt(int waypoint) const;
    void DistanceToClosure(float& own, float& beside) const;
    float ApproachCap(float kmh, float distance) const;

    // Merging
    bool HoldForMandatoryHop();
    void WithdrawMergeRequest();
    bool FallsBehind(const MergeRequest& request, float gap) const;
    void YieldToMerger();
    bool InLaneOf(int landing) const;

    OwnRoute& _route;
    Leads& _leads;
    RoutePlanner& _planner;

    double _closureRetryAt = 0.0;
    float _closureHopelessBase = 0.0f;
    std::optional<double> _standsThereSince; // before a closure that it can't get round
    bool _closureChanger = false;
    VehicleId _courteousTo{};   // whom it has let in last,
    float _courtesyTime = 0.0f; // and for how long it waited for him

    static inline std::set<std::pair<int, int>> s_told; // of which places, however many vehicles come there
};

} // namespace ai_vehicles
