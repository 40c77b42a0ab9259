// Where lorries rest, beside yards and on lay-bys, with a stall where their drivers get tea.

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/planning/PlanSteps.h"

namespace world {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float lorryLength = 9.0f, stallDepth = 3.0f; // metres

// Fills one piece of trodden earth.
class LorryPlanner {
public:
    LorryPlanner(TilePlan& plan, TakenGround& taken, std::uint64_t seed) : _plan(plan), _taken(taken), _random(seed) {}

    // Side by side from the building on, looking at the road or away from it.
    void FillYard(const PlannedForecourt& court) {
        constexpr float apart = 4.4f, fromBuilding = 14.5f; // metres
        const float side = _random.Chance(0.5f) ? 1.0f : -1.0f;
        const int lorries = _random.Range(0, 5);
        const auto at = [&](float along, float away) { return _plan.InYard(court, along, yard::edge + away); };
        float along = fromBuilding;
        for (int i = 0; i < lorries; ++i, along += apart) {
            const float away = lorryLength * 0.5f + _random.Range(1.7f, 3.5f);
            const float turn = (_random.Chance(0.3f) ? -90.0f : 90.0f) + _random.Range(-5.0f, 5.0f);
            TryPark(at(side * along, away), _plan.LookThrough(court, side * along) * Quaternion::Euler(0, turn, 0));
        }
        along = side * (lorries > 0 ? along + 2.0f : fromBuilding);
        TryAddStall(at(along, 4.5f), _plan.LookThrough(court, along));
    }

    // Behind each other, as they have come off the road.
    void FillLayBy(const PlannedLayBy& layBy) {
        constexpr float apart = 11.5f, first = -17.0f; // metres
        const int lorries = _random.Range(0, 4);
        const auto at = [&](float along, float away) {
            return layBy.position + layBy.rotation * Vector3{-away, 0, along};
        };
        float along = first + _random.Range(0.0f, 5.0f);
        for (int i = 0; i < lorries; ++i, along += apart) {
            const Quaternion turn = Quaternion::Euler(0, _random.Range(-3.0f, 3.0f), 0);
            TryPark(at(along, _random.Range(2.3f, 3.6f)), layBy.rotation * turn);
        }
        if (lorries > 0) {
            TryAddStall(at(along, 6.5f), layBy.rotation);
        }
    }

private:
    bool IsFit(Vector2 ground) const { return _plan.GetShoreDistance(ground) > 6 && _plan.GetSteepness(ground) < 0.1f; }

    void TryPark(Vector3 place, Quaternion rotation) {
        constexpr float halfWidth = 1.9f, toEnds = 2.6f; // metres, of two circles that cover it
        const Vector2 middle = FromAbove(place), ahead = FromAbove(rotation * Vector3{0, 0, toEnds});
        if (IsFit(middle) && _taken.IsFree(middle + ahead, halfWidth) && _taken.TryTake(middle - ahead, halfWidth)) {
            _taken.Take(middle + ahead, halfWidth);
            _plan.lorries.push_back({_plan.OnGround(middle), rotation, lorryLength});
        }
    }

    // It looks at the road.
    void TryAddStall(Vector3 place, Quaternion alongTraffic) {
        const Vector2 ground = FromAbove(place);
        if (IsFit(ground) && _taken.TryTake(ground, 2.4f)) {
            _plan.teaStalls.push_back({_plan.OnGround(ground), alongTraffic * Quaternion::Euler(0, 90, 0), stallDepth});
        }
    }

    TilePlan& _plan;
    TakenGround& _taken;
    engine::Random _random;
};

} // namespace

void PlanLorries(TilePlan& plan, TakenGround& taken) {
    std::uint64_t seed = plan.description.seed * 29;
    for (const PlannedForecourt& court : plan.forecourts) {
        if (GetYardKind(court.kind).hasLorries) {
            LorryPlanner(plan, taken, ++seed).FillYard(court);
        }
    }
    for (const PlannedLayBy& layBy : plan.layBys) {
        LorryPlanner(plan, taken, ++seed).FillLayBy(layBy);
    }
}

} // namespace world
