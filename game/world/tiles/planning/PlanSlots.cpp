// Plots for buildings: along the footpaths first, then behind; and a few houses together beside highways.

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "game/world/tiles/planning/PlanSteps.h"
#include "game/world/tiles/planning/Plot.h"

#include <algorithm>

namespace world {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

// Each new building is a candidate slot that TryAdd accepts or drops; accepted ones claim ground,
// so whoever asks first wins. Buildings of forecourts are already settled and just take their
// place. One random sequence serves the whole tile, so an extra draw anywhere changes all that
// follows.
class SlotPlanner {
public:
    SlotPlanner(TilePlan& plan, TakenGround& taken) : _plan(plan), _taken(taken), _random(plan.description.seed) {}

    // Parks and forecourts claim their ground before any house is tried, and kerbs before the
    // space behind, or houses in the back would block the street front.
    void Plan() {
        for (const TilePark& park : _plan.description.parks) {
            _taken.Take(park.middle, park.radius);
        }
        for (PlannedForecourt& court : _plan.forecourts) {
            TakePlot(court.building);
            TakeCorners(court.building);
            // Writes the height back into the plan's own forecourt. For a depot LayOnYard then
            // replaces it.
            court.building.position.y = _plan.GetGroundHeight(FromAbove(court.building.position));
            if (court.kind == ForecourtKind::Depot) {
                LayOnYard(court);
            }
        }
        for (const EdgePath& path : _plan.kerbs) {
            FollowKerb(path);
        }
        FillBehind();
        // A tile without a town has nothing to fill behind, so it gets up to three hamlets, which
        // need a road to stand at.
        if (_plan.description.townReach == 0 && !_plan.roads.empty()) {
            for (int i = 0; i < 3; ++i) {
                AddHamlet();
            }
        }
    }

private:
    // A depot's hall is so long that a level floor would lie over the heads of those who walk before it.
    void LayOnYard(PlannedForecourt& court) {
        constexpr float footpath = yard::edge + 0.5f * footpathBack, overIt = 0.03f; // metres
        BuildingSlot& hall = court.building;
        const Vector3 back = _plan.InYard(court, -0.5f * static_cast<float>(hall.width), footpath);
        const Vector3 front = _plan.InYard(court, 0.5f * static_cast<float>(hall.width), footpath);
        const Vector3 toRoad = hall.rotation * Vector3::Forward();
        // Takes the mean height of the footpath at both ends of the hall and adds 3 cm: 2.0 and
        // 2.4 give 2.23.
        hall.position.y = 0.5f * (back.y + front.y) + overIt;
        // The floor leans along the slope of the footpath while the hall still faces the road.
        hall.rotation = Quaternion::LookRotation(toRoad, Cross(front - back, toRoad));
    }

    // A plot counts as circles along its width, each of which reaches to the middle of the next one.
    template <class Visit>
    static void VisitPlot(const BuildingSlot& slot, Visit&& visit) {
        const auto width = static_cast<float>(slot.width), depth = static_cast<float>(slot.depth);
        const float reach = 0.5f * std::min(width, depth);
        // The outermost circles just touch the plot's sides: 30 wide and 10 deep gives a reach of
        // 5 and centres at -10, -5, 0, 5 and 10. A plot deeper than wide has its circles all in
        // the middle.
        const float side = std::max(0.0f, width * 0.5f - reach);
        // At least one, since the loop divides by it.
        const int count = std::max(1, static_cast<int>(std::ceil(side / reach))); // to each side
        for (int i = -count; i <= count; ++i) {
            const float along = side * static_cast<float>(i) / static_cast<float>(count);
            visit(FromAbove(slot.position + slot.rotation * Vector3{along, 0, 0}), reach);
        }
    }

    void TakePlot(const BuildingSlot& slot) {
        VisitPlot(slot, [&](Vector2 place, float reach) { _taken.Take(place, reach); });
    }

    // Those of a large hall have room for a tree.
    void TakeCorners(const BuildingSlot& slot) {
        constexpr float room = 2.2f; // metres
        const Plot plot(slot);
        for (const Vector2 corner : plot.GetCorners()) {
            // Circles along the width leave the corners open. This one is moved inwards by its own
            // radius, so it touches the corner without reaching past it.
            _taken.Take(corner + (plot.middle - corner).Normalized() * room, room);
        }
    }

    // Nobody builds at a shore, in a forest or on a slope, nor before what one shall see.
    bool IsWild(const BuildingSlot& slot) const {
        const float steepest = _plan.description.type == TerrainType::CityInHill ? 0.34f : 0.12f;
        // Woods count for the whole tile: above 0.5, TryAdd accepts no house anywhere on it. The
        // slope matters just where there are reliefs.
        return _plan.GetShoreDistance(FromAbove(slot.position)) < 60 || _plan.description.woods > 0.5f ||
               HidesSight(_plan, FromAbove(slot.position)) ||
               (!_plan.reliefs.empty() && _plan.GetSteepness(FromAbove(slot.position)) > steepest);
    }

    // Changes nothing unless all tests pass, so callers may simply try the next place.
    bool TryAdd(BuildingSlot slot) {
        bool isFree = true;
        VisitPlot(slot, [&](Vector2 place, float reach) {
            // Slightly less than the full circle is asked for, so houses may touch: a reach of 5
            // needs 4.65 free and a clearance above 4.7.
            isFree = isFree && _taken.IsFree(place, reach * 0.93f) && _plan.GetClearance(place) > reach - 0.3f;
        });
        const Plot plot(slot);
        const auto isOn = [&](const Plot& other) { return plot.IsOn(other, 0.25f); };
        // Circles miss the corners, so the plots themselves are compared too.
        if (!isFree || IsWild(slot) || std::any_of(_plots.begin(), _plots.end(), isOn)) {
            return false;
        }
        _plots.push_back(plot);
        TakePlot(slot);
        const auto depth = static_cast<float>(slot.depth);
        // Measured half a metre before the front, so that the house meets the ground where one
        // walks in, even on a slope.
        slot.position.y =
            _plan.GetGroundHeight(FromAbove(slot.position + slot.rotation * Vector3{0, 0, depth * 0.5f + 0.5f}));
        _plan.slots.push_back(slot);
        return true;
    }

    // Nobody strolls along a pavement beside fields: it has houses up to its end.
    void FollowKerb(const EdgePath& path) {
        constexpr float leastAtPavement = 0.2f;
        // Length of the path up to each point. With no point or a single one the total is 0 and
        // the loop below does not run.
        std::vector<float> lengths{0};
        for (std::size_t i = 1; i < path.size(); ++i) {
            lengths.push_back(lengths.back() + engine::Distance(path[i - 1], path[i]));
        }
        const auto at = [&](float distance) {
            // Finds the first point beyond the distance; leaving out the last length and starting
            // at 1 keeps both ends of the segment inside the path. With lengths 0, 10 and 25, a
            // distance of 12 falls between the second and third points.
            const auto next = std::upper_bound(lengths.begin(), lengths.end() - 1, distance) - lengths.begin();
            const auto i = static_cast<std::size_t>(std::max<std::ptrdiff_t>(1, next));
            return Lerp(path[i - 1], path[i], engine::InverseLerp(lengths[i - 1], lengths[i], distance));
        };
        for (float distance = 1; distance < lengths.back() - 8;) {
            BuildingSlot slot;
            slot.width = 8 + 2 * _random.Range(0, 4);
            const auto width = static_cast<float>(slot.width);
            const Vector3 start = at(distance), end = at(distance + width), middle = at(distance + width * 0.5f);
            // The order of the path's points decides which side this is, so kerbs must run such
            // that it points away from the road.
            const Vector3 away = Cross(Vector3::Up(), (end - start).Normalized());
            slot.density = std::max(_plan.GetDensity(FromAbove(middle)), leastAtPavement);
            const bool isDense = slot.density > 0.5f; // houses touch there, and stand at the footpath
            const float market = 3.4f;                // room for stalls before them
            // The 3.4 m in villages leave room for what AddStalls sets there.
            const float setback = isDense && _plan.description.IsVillage() ? market
                                  : isDense                                ? 0.9f
                                                                           : _random.Range(4.5f, 7.0f);
            slot.position = middle + away * (footpathBack + setback + static_cast<float>(slot.depth) * 0.5f);
            slot.rotation = Quaternion::LookRotation(-Flat(away).Normalized());
            // On a bend the straight line between the ends is shorter than the width along the
            // kerb; more than 15 cm of difference rules the house out.
            const bool isStraight = engine::Distance(start, end) > width - 0.15f;
            if (!isStraight || !TryAdd(slot)) {
                // Tries again 2 m on, with a newly drawn width, so a narrower house may fit where
                // a wide one did not.
                distance += 2;
                continue;
            }
            distance += width + (isDense ? 0.0f : _random.Range(4.0f, 9.0f));
        }
    }

    void FillBehind() {
        constexpr float spacing = 13.5f;
        const float reach = _plan.description.townReach;
        // A grid whose points are shifted by up to 2 m, so that rows do not show. A reach of 0
        // gives no points.
        for (float z = -reach; z < reach; z += spacing) {
            for (float x = -reach; x < reach; x += spacing) {
                const Vector2 place{x + _random.Range(-2.0f, 2.0f), z + _random.Range(-2.0f, 2.0f)};
                BuildingSlot slot;
                slot.density = _plan.GetDensity(place);
                // Even at a density of 1, three in ten places stay empty.
                if (!_random.Chance(slot.density * 0.70f)) {
                    continue;
                }
                slot.width = 8 + 2 * _random.Range(0, 3);
                slot.position = {place.x, 0, place.y};
                slot.rotation = Quaternion::Euler(0, 90.0f * static_cast<float>(_random.Range(0, 4)), 0);
                slot.isBehind = true;
                TryAdd(slot);
            }
        }
    }

    // They look at the road, behind the grass on its verge.
    void AddHamlet() {
        constexpr int road = 0;                              // the one that leads through the tile
        constexpr float fromRoad = 26.5f, fromEdge = 140.0f; // metres
        const float side = _random.Chance(0.5f) ? 1.0f : -1.0f;
        const TileCurve& curve = _plan.GetRoad(road).curve;
        // Keeps the first house 140 m from both ends: on a road of 600 m it starts between 140 and
        // 460. Later ones follow towards the end.
        float distance = _random.Range(fromEdge, curve.GetLength() - fromEdge);
        for (int houses = _random.Range(3, 6); houses > 0; --houses) {
            const CurvePoint point = curve.At(distance);
            const float reach = _plan.GetEdge(road, distance, side) + fromRoad + _random.Range(0.0f, 6.0f);
            const Vector2 place = point.Beside(side * reach), toRoad = (point.place - place).Normalized();
            BuildingSlot slot;
            slot.width = 8 + 2 * _random.Range(0, 3);
            slot.density = 0.2f;
            slot.position = {place.x, 0, place.y};
            slot.rotation = Quaternion::LookRotation({toRoad.x, 0, toRoad.y});
            TryAdd(slot);
            // Moves on even if the house was refused, so a hamlet may have gaps or fewer houses
            // than drawn.
            distance += _random.Range(17.0f, 26.0f);
        }
    }

    TilePlan& _plan;
    TakenGround& _taken;
    // Plots of the houses TryAdd accepted. Forecourt buildings are not among them; the ground and
    // corners they took keep others away.
    std::vector<Plot> _plots;
    engine::Random _random;
};

} // namespace

// Reads parks, forecourts, kerbs and roads from the plan, so these must be settled before.
void PlanSlots(TilePlan& plan, TakenGround& taken) { SlotPlanner(plan, taken).Plan(); }

} // namespace world
