// What lines a road: trees, poles, spaces to park, boards.

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <ranges>

namespace world {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

// Poles start at half this spacing (17, 51, 85) while gantries are rounded to whole multiples of
// it (34, 68), so a gantry comes midway between two poles. Median lamps share the spacing but
// count from their median's start.
constexpr float poleSpacing = 34.0f; // metres

// Plans one side of one road. Distances are metres along the road's curve; those who drive on side
// -1 move with growing distance, those on side 1 against it, so "before" something is at a smaller
// distance for the first and a larger one for the second. Two passes use it, each with a new
// planner: PlanFixtures sets what must be seen, then PlanOthers fills the gaps. Results go to the
// shared plan, and claimed places to the shared taken ground, which later steps and other roads
// respect.
class RoadsidePlanner {
public:
    // Each side of each road has its own random sequence: road 3 adds 6 or 7 to the multiplied
    // seed. _isDivided and _length are read through _road, so _road must stay declared before
    // them.
    RoadsidePlanner(TilePlan& plan, TakenGround& taken, int road, float side)
        : _plan(plan), _taken(taken), _index(road), _road(plan.GetRoad(road)), _side(side),
          _isDivided(_road.road.section.IsDivided()), _length(_road.curve.GetLength()),
          _random(plan.description.seed * 31 + static_cast<std::uint64_t>(road * 2 + (side > 0 ? 1 : 0))) {}

    // Undivided roads get none of these. Boards come first because rails and poles look at the
    // ground they take; poles follow rails, so that their own circles cannot interrupt a rail.
    void PlanFixtures() {
        if (!_isDivided) {
            return;
        }
        AddBoards();
        AddGantries();
        AddRails();
        AddPoles();
        // The median belongs to both sides, so one of the two planners sets its lamps; otherwise
        // each would stand twice.
        if (_side > 0) {
            AddMedianLamps();
        }
    }

    // Trees claim their ground before props and stalls, which give way to them. Parking asks no
    // taken ground, as it lies on the carriageway.
    void PlanOthers() {
        AddTrees();
        AddParking();
        AddProps();
        if (_plan.description.IsVillage() && _isDivided) {
            AddStalls();
        }
    }

private:
    // Tells whether something of this half length would reach into a gap in the roadside. It looks
    // at cuts, side road mouths, tolls and yards, not at _taken, which callers ask separately.
    bool IsTaken(float distance, float reach) const {
        if (_road.IsCut(distance, reach)) {
            return true;
        }
        for (const PlannedMouth& mouth : _plan.mouths) {
            if (mouth.trunk == _index && mouth.side == _side &&
                std::fabs(distance - mouth.at) < mouth.halfWidth + mouthCorner + reach) {
                return true;
            }
        }
        // Tolls block both sides of the road: one at 300 with a reach of 6 keeps everything
        // between 280 and 320 away.
        for (const TileToll& toll : _plan.description.tolls) {
            if (toll.road == _index && std::fabs(distance - toll.at) < 14 + reach) {
                return true;
            }
        }
        // A yard pushes the plan's edge out beyond the road's own; the centimetre keeps rounding
        // from counting as one.
        return _plan.GetEdge(_index, distance, _side) > _road.GetEdge(distance) + 0.01f; // a yard
    }

    // Counts from the edge, yards included, and not from the centre line. A negative value comes
    // back onto the carriageway, as parking needs.
    Vector2 Beside(float distance, float away) const {
        return _road.curve.At(distance).Beside(_side * (_plan.GetEdge(_index, distance, _side) + away));
    }

    // In town the place is raised by the height of the footpath; elsewhere it rests on the ground.
    Vector3 Stand(Vector2 place, float distance) const {
        return _plan.IsInTown(_index, distance) ? _plan.Lift(place) + Vector3{0, footpathHeight, 0}
                                                : _plan.OnGround(place);
    }

    Quaternion LookAtTraffic(float distance) const { return _plan.LookAlong(_index, distance, _side); }

    // Takes its ground without asking whether it is free, so a caller who cares must check before.
    void AddBoard(BoardKind kind, float distance, float away, int speedLimit = 0,
                  TerrainMergeDirection exit = TerrainMergeDirection::None) {
        const Vector2 place = Beside(distance, away);
        _taken.Take(place, 1.0f);
        _plan.boards.push_back({kind, Stand(place, distance), LookAtTraffic(distance), exit, speedLimit});
    }

    // Where a yard lies, who drives by sees a board only before it.
    float FindBeforeYard(float distance) const {
        constexpr float step = 5.0f, post = 2.0f;
        // Steps back against the traffic, so the board still comes before the yard: on side -1
        // from 210 to 205, then 200. The bounds end the search where the road is taken right up to
        // its end.
        while (IsTaken(distance, post) && distance > 0 && distance < _length) {
            distance += _side * step;
        }
        return distance;
    }

    // On the left of those who drive in, so far from their lane that it never fills the view from behind a bus.
    void AddRestStopBoards() {
        constexpr float beforePlatform = 12.0f, away = 3.6f; // metres
        for (const PlannedForecourt& court : _plan.forecourts) {
            if (court.kind == ForecourtKind::RestStop && court.road == _index && court.side == _side) {
                // With a platform of 40 around 300, side -1 gets the board at 268: half the
                // platform and 12 more before its middle.
                AddBoard(BoardKind::RestStop, court.middle + _side * (court.platform * 0.5f + beforePlatform), away);
            }
        }
    }

    // For who overtakes: his lane ends there.
    void AddNarrowsBoard() {
        constexpr float before = 90.0f, inside = 12.0f; // metres; and from the tile's edge
        if (const auto [from, to] = _road.GetNarrows(); to > 0) {
            // Each side is warned before the end it reaches first. If the narrows begin at 60,
            // side -1 would need -30 and gets 12, just inside the tile.
            const float ahead = _side < 0 ? std::max(from - before, inside) : std::min(to + before, _length - inside);
            AddBoard(BoardKind::Narrows, FindBeforeYard(ahead), 1.2f);
        }
    }

    void AddBoards() {
        AddRestStopBoards();
        AddNarrowsBoard();
        // Side -1 leaves at the road's end and side 1 at its start, so each measures from the end
        // it drives to, as does the choice of exits below.
        const float ahead = FindBeforeYard(_side < 0 ? _length - PlannedRoad::cityBoard : PlannedRoad::cityBoard);
        for (const PlannedExit& exit : _plan.exits) { // on the left of those who leave
            if (exit.road == _index && exit.isAtEnd == (_side < 0)) {
                AddBoard(BoardKind::CityAhead, ahead, 1.6f, 0, exit.side);
            }
        }
        for (const LimitSign& sign : _plan.GetLimitSigns(_index, -_side)) {
            AddBoard(BoardKind::SpeedLimit, sign.distance, 1.2f, sign.limit);
        }
        const TileRoad& record = _road.road;
        // A townTo of zero stands for a road without a town. Otherwise both sides get the name 14
        // m before they enter, side 1 coming from beyond townTo.
        if (record.townTo > 0) {
            AddBoard(BoardKind::Town, _side < 0 ? record.townFrom - 14 : record.townTo + 14, 1.6f);
        } else if (_side < 0) {
            AddBoard(BoardKind::Milestone, FindBeforeYard(210), 1.0f);
            const float middle = _length * 0.62f, away = 9.0f;
            // Needs a gap in nothing, no view to spoil, clearance and free ground. AddBoard would
            // not check this.
            if (!IsTaken(middle, 3) && !HasView(middle) && _plan.GetClearance(Beside(middle, away)) > 7 &&
                _taken.IsFree(Beside(middle, away), 3)) {
                AddBoard(BoardKind::Billboard, middle, away);
            }
        }
    }

    // Before each crossing, between two poles, for those who drive on this side of the road.
    void AddGantries() {
        constexpr float ahead = 62.0f;
        for (const PlannedCrossing& crossing : _plan.crossings) {
            // If the first road is not this one, the second is assumed and then checked, which
            // skips crossings of other roads.
            const std::size_t own = crossing.roads[0] == _index ? 0 : 1;
            if (crossing.roads[own] != _index) {
                continue;
            }
            const float way = -_side;
            // Rounding puts it between two poles: for a crossing at 290, driven towards the end,
            // 228 becomes 238, between the poles at 221 and 255. It thus stands 45 to 79 m ahead.
            const float distance = poleSpacing * std::round((crossing.at[own] - way * ahead) / poleSpacing);
            if (distance < 20 || distance > _length - 20 || IsTaken(distance, 6)) {
                continue;
            }
            const int other = crossing.roads[1 - own];
            const Vector2 right = _road.curve.At(crossing.at[own]).right * way;
            // The other road may run either way across. If its forward direction points to the
            // driver's right, its end lies there and its start on the left; the spot then receives
            // the exits in the order left, ahead, right.
            const bool isEndRight = Dot(_plan.GetRoad(other).curve.At(crossing.at[1 - own]).forward, right) > 0;
            const Vector2 place = Beside(distance, 0.6f);
            _plan.gantries.push_back({Stand(place, distance), LookAtTraffic(distance), FindExit(other, !isEndRight),
                                      FindExit(_index, way > 0), FindExit(other, isEndRight)});
        }
    }

    // None means that this end of the road leads to no exit of the plan.
    TerrainMergeDirection FindExit(int road, bool isAtEnd) const {
        const auto exit = std::ranges::find_if(
            _plan.exits, [&](const PlannedExit& each) { return each.road == road && each.isAtEnd == isAtEnd; });
        return exit == _plan.exits.end() ? TerrainMergeDirection::None : exit->side;
    }

    // On the outer side of bends, and on both in the hills; never across a way in or out.
    void AddRails() {
        constexpr float step = 4.0f, shortest = 24.0f, fromEdge = 20.0f;
        const float last = _length - fromEdge;
        float from = fromEdge;
        // Runs one step past the last place, where no rail is wanted, so that a rail still open at
        // the end is closed and stored.
        for (float distance = fromEdge; distance <= last + step; distance += step) {
            if (distance <= last && NeedsRail(distance)) {
                continue;
            }
            // If rails are needed from 20 to 48 and no longer at 52, one from 20 to 48 is stored,
            // as 28 is long enough. A run from 20 to 40 is dropped.
            if (distance - step - from >= shortest) {
                _plan.rails.push_back({_index, _side, from, distance - step, IsInHills()});
            }
            from = distance + step;
        }
    }

    // Without reliefs, or in a city in the hills, the bend decides: curvature of 1/300 asks for a
    // rail on side -1, its outer side, and not on side 1, unless the tile is hilly. With other
    // reliefs the drop beside the road decides alone, whatever the bend.
    bool NeedsRail(float distance) const {
        constexpr float widest = 600.0f; // metres of radius beyond which a bend is hardly felt
        return !_plan.IsInTown(_index, distance) && !IsTaken(distance, 6) && !_plan.IsOnBridge(_index, distance) &&
               (_plan.reliefs.empty() || _plan.description.type == TerrainType::CityInHill
                    ? _taken.IsFree(Beside(distance, PlannedRail::away), 0.1f) &&
                          (IsInHills() || -_road.curve.At(distance).curvature * _side > 1.0f / widest)
                    : FallsAway(distance));
    }

    // Beyond the verge the ground lies much lower.
    bool FallsAway(float distance) const {
        constexpr float verge = 9.0f, least = 0.9f; // metres
        // Compares the road at its centre with the ground 9 m beyond the edge. Rails and views
        // both rest on this, so a change here also moves trees and billboards.
        return _plan.GetRoadHeight(_road.curve.At(distance).place) - _plan.GetGroundHeight(Beside(distance, verge)) >
               least;
    }

    bool IsInHills() const { return _plan.description.hills >= 10.0f || !_plan.reliefs.empty(); }

    void AddPoles() {
        // Index in the plan's poles of the one the wires come from, or -1 where a line begins. It
        // holds because poles are only appended here.
        int before = -1;
        for (float distance = poleSpacing * 0.5f; distance < _length; distance += poleSpacing) {
            const bool isInTown = _plan.IsInTown(_index, distance);
            constexpr float sharpest = 1 / 150.0f; // wires would hang over the road
            // Outside towns a single line on side 1 is enough; in town both sides have poles. Any
            // of these cases also ends the line, so no wire spans a mouth, a bridge or a sharp
            // bend.
            if (IsTaken(distance, 0) || (!isInTown && _side < 0) || _plan.IsOnBridge(_index, distance, 4) ||
                std::fabs(_road.curve.At(distance).curvature) > sharpest) {
                before = -1;
                continue;
            }
            const Vector2 place = Beside(distance, isInTown ? 0.5f : 2.2f);
            // Unlike above, the line goes on: the next pole is joined to the last one set, 68 m
            // away if one is left out.
            if (!isInTown && !_taken.IsFree(place, 0.5f)) {
                continue; // the wires reach farther
            }
            _taken.Take(place, 0.5f);
            // Poles on side -1 are stored without a link, so wires run along side 1 alone.
            _plan.poles.push_back({Stand(place, distance), LookAtTraffic(distance), isInTown, _side > 0 ? before : -1});
            before = static_cast<int>(_plan.poles.size()) - 1;
        }
    }

    void AddMedianLamps() {
        constexpr float room = 4.0f;
        constexpr Vector3 onKerb{0, 0.165f, 0};
        for (const auto& [from, to] : _road.GetMedians()) {
            // Counts anew for each median: one from 100 to 180 may have lamps at 104, 138 and 172,
            // wherever these lie in town.
            for (float distance = from + room; distance <= to - room; distance += poleSpacing) {
                if (_plan.IsInTown(_index, distance)) {
                    _plan.medianLamps.push_back(
                        {_plan.Beside(_index, distance, 0) + onKerb, _plan.LookAlong(_index, distance, 1)});
                }
            }
        }
    }

    void AddTrees() {
        for (float distance = 5; distance < _length; distance += _random.Range(13.0f, 22.0f)) {
            const bool isInTown = _plan.IsInTown(_index, distance);
            const Vector2 place = Beside(distance, isInTown ? 0.6f : _random.Range(3.0f, 5.5f));
            // The order matters: IsLined may draw a random number, so moving it changes the trees
            // that follow. TryTake stands last so that no ground is claimed for a tree that
            // another test refuses. Divided roads in town keep 24 m open before mouths and cuts.
            if (!IsTaken(distance, _isDivided && isInTown ? 24 : 4) && !HasView(distance) && IsLined() &&
                (_plan.reliefs.empty() || _plan.GetSteepness(place) < 0.3f) && !HidesFromRoad(_plan, place) &&
                _taken.TryTake(place, isInTown ? 0.4f : 1.6f)) {
                _plan.plants.push_back({isInTown ? PlantKind::Street : PlantKind::Avenue, Stand(place, distance),
                                        Quaternion::Euler(0, _random.Range(0.0f, 360.0f), 0), isInTown ? 0.6f : 1.6f});
            }
        }
    }

    void AddParking() {
        constexpr float length = 5.6f;
        if (!_isDivided && _side > 0) {
            return; // narrow streets keep one side free
        }
        const auto hidesWalkers = [this](float distance) {
            return std::ranges::any_of(_road.road.zebras, [=](float at) { return std::abs(at - distance) < 8; });
        };
        const auto isInBend = [this](float distance) { // where long vehicles need the room
            // Looks one length back and ahead as well, so that no car stands right at the start of
            // a bend tighter than 80 m of radius.
            return std::ranges::any_of(std::array{-length, 0.0f, length}, [=, this](float away) {
                return std::fabs(_road.curve.At(distance + away).curvature) > 1 / 80.0f;
            });
        };
        // Steps by one length, so neighbouring spaces adjoin without a gap.
        for (float distance = 12; distance < _length - 12; distance += length) {
            if (!hidesWalkers(distance) && !isInBend(distance) && _plan.IsInTown(_index, distance) &&
                !IsTaken(distance, 16) && !_road.IsCut(distance, PlannedCrossing::outOfTurn) &&
                _road.GetNarrowness(distance) == 0 && _plan.GetDensity(_road.curve.At(distance).place) > 0.3f) {
                // Just inside the edge, at road level, and turned with the traffic: the opposite
                // side value to that of LookAtTraffic.
                _plan.parking.push_back(
                    {_plan.Lift(Beside(distance, -0.95f)), _plan.LookAlong(_index, distance, -_side), length});
            }
        }
    }

    void AddStalls() {
        constexpr float behindFootpath = 1.5f, room = 1.3f;
        for (float distance = _road.road.townFrom + 8; distance < _road.road.townTo - 8; distance += 4.4f) {
            // A stall fills 0.2 to 2.8 m behind the footpath, which fits before village houses
            // that PlanSlots sets back 3.4 m where it is dense. Both use the same density limit of
            // 0.5, so change them together.
            const Vector2 place = Beside(distance, footpathBack + behindFootpath);
            if (_plan.GetDensity(place) > 0.5f && _random.Chance(0.8f) && _taken.TryTake(place, room)) {
                _plan.stalls.push_back(
                    {_plan.OnGround(place), LookAtTraffic(distance) * Quaternion::Euler(0, -90, 0), 2 * room});
            }
        }
    }

    // A full avenue draws no random number; otherwise each call draws one and may answer
    // differently.
    bool IsLined() { return _plan.description.avenue >= 1 || _random.Chance(_plan.description.avenue); }

    // So that one sees the valley, the lake or the sea.
    bool HasView(float distance) const {
        // A negative distance to the shore means water, tested 45 m beyond the edge.
        return _plan.GetShoreDistance(Beside(distance, 45.0f)) < 0 || (!_plan.reliefs.empty() && FallsAway(distance));
    }

    // Against the houses, out of the way of those who walk.
    void AddProps() {
        for (float distance = 9; distance < _length - 9; distance += _random.Range(10.0f, 18.0f)) {
            const Vector2 place = Beside(distance, 2.3f);
            if (_plan.IsInTown(_index, distance) && !IsTaken(distance, 6) && _taken.TryTake(place, 0.3f)) {
                _plan.props.push_back(
                    {Stand(place, distance), LookAtTraffic(distance) * Quaternion::Euler(0, -90, 0), 1.5f});
            }
        }
    }

    TilePlan& _plan;
    TakenGround& _taken;
    const int _index;
    const PlannedRoad& _road;
    // -1 or 1. It is compared exactly with the sides of mouths and forecourts and also serves as a
    // factor, so no other value works.
    const float _side;
    const bool _isDivided;
    const float _length;
    engine::Random _random;
};

} // namespace

// Makes a new planner for each side, so the random sequence starts afresh in each pass and does
// not depend on what other roads drew.
template <class Plan>
static void EachRoadside(TilePlan& plan, TakenGround& taken, Plan planOne) {
    for (int road = 0; road < static_cast<int>(plan.roads.size()); ++road) {
        for (const float side : {-1.0f, 1.0f}) {
            RoadsidePlanner planner(plan, taken, road, side);
            planOne(planner);
        }
    }
}

// Must run for all roads before PlanRoadsides, whose trees are tested against the boards and
// gantries set here. Shelters and signals claim their ground first, so that no pole lands on them.
void PlanFixtures(TilePlan& plan, TakenGround& taken) {
    for (const PlannedShelter& shelter : plan.shelters) {
        // Circles of 3.6 m every 5 m overlap and cover a strip of about 17 m along the shelter.
        for (const float along : {-5.0f, 0.0f, 5.0f}) {
            const Vector3 place = shelter.pavement + shelter.rotation * Vector3{0, 0, along};
            taken.Take(FromAbove(place), 3.6f);
        }
    }
    for (const PlannedSignal& signal : plan.signals) {
        taken.Take(FromAbove(signal.pole), 1.2f);
    }
    EachRoadside(plan, taken, [](RoadsidePlanner& planner) { planner.PlanFixtures(); });
}

void PlanRoadsides(TilePlan& plan, TakenGround& taken) {
    for (const GantrySpot& gantry : plan.gantries) {
        taken.Take(FromAbove(gantry.position), 5.0f); // no tree hides it
    }
    EachRoadside(plan, taken, [](RoadsidePlanner& planner) { planner.PlanOthers(); });
}

// Tests from above, without regard to height, whether a tree here would stand between a board or
// gantry and those who should read it.
static bool HidesBoard(const TilePlan& plan, Vector2 place) {
    constexpr float legible = 50.0f, crown = 5.5f; // metres
    const auto isBefore = [place](const auto& board) {
        const Vector3 away =
            board.rotation.Inverse() * Vector3{place.x - board.position.x, 0, place.y - board.position.z};
        // The kept space widens towards the lane with distance: 40 m before the board it reaches
        // 11.5 m to that side, but 5.5 m to the other.
        const float towardsLane = 0.15f * away.z; // on the left, as the board sees it
        return away.z > -2.0f && away.z < legible && away.x < crown && away.x > -crown - towardsLane;
    };
    // Milestones may be hidden; other kinds of board may not.
    const auto isLarge = [](const BoardSpot& board) { return board.kind != BoardKind::Milestone; };
    return std::ranges::any_of(plan.boards | std::views::filter(isLarge), isBefore) ||
           std::ranges::any_of(plan.gantries, isBefore);
}

bool HidesFromRoad(const TilePlan& plan, Vector2 place) { return HidesBoard(plan, place) || HidesSight(plan, place); }

} // namespace world
