// What grows in parks, gardens, on medians and in the country.

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/maths/Noise.h"
#include "engine/maths/RandomPoints.h"
#include "game/world/tiles/planning/DrawnGround.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace world {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

class PlantPlanner {
public:
    PlantPlanner(TilePlan& plan, TakenGround& taken)
        : _plan(plan), _taken(taken), _ground(plan), _random(plan.description.seed + 100) {}

    void Plan() {
        for (const TilePark& park : _plan.description.parks) {
            FillPark(park);
        }
        for (int road = 0; road < static_cast<int>(_plan.roads.size()); ++road) {
            if (_plan.GetRoad(road).road.section.IsDivided()) {
                FillMedian(road);
                SowVerge(road, -1);
                SowVerge(road, 1);
            }
        }
        FillGardens();
        AddWoods();
        for (int road = 0; road < static_cast<int>(_plan.roads.size()); ++road) {
            if (_plan.GetRoad(road).road.section.IsDivided() && _plan.description.woods == 0) {
                SowFields(road, -1);
                SowFields(road, 1);
            }
        }
        AddGroves();
        AddShores();
        TakeWalls();
        AddWild();
    }

private:
    void Add(PlantKind kind, Vector3 position, float room) {
        _plan.plants.push_back({kind, position, Quaternion::Euler(0, _random.Range(0.0f, 360.0f), 0), room});
    }

    void FillPark(const TilePark& park) {
        TakenGround inside; // the park itself is taken as a whole
        if (park.hasTemple) {
            inside.Take(park.middle, 13);
        }
        for (int i = 0; i < 70; ++i) {
            const Vector2 place = park.middle + engine::InsideUnitCircle(_random) * park.radius;
            if (_plan.GetClearance(place) > 1 && inside.TryTake(place, 2.6f)) {
                Add(PlantKind::Park, _plan.OnGround(place), 2.6f);
            }
        }
    }

    void FillMedian(int index) {
        const PlannedRoad& road = _plan.GetRoad(index);
        constexpr Vector3 onKerb{0, 0.2f, 0};
        for (float distance = 4; distance < road.curve.GetLength() - 3; distance += _random.Range(4.2f, 7.5f)) {
            const bool isAtToll =
                std::any_of(_plan.description.tolls.begin(), _plan.description.tolls.end(), [&](const TileToll& toll) {
                    return toll.road == index && std::fabs(distance - toll.at) < 10;
                });
            const bool isAtZebra = std::any_of(road.road.zebras.begin(), road.road.zebras.end(),
                                               [&](float at) { return std::fabs(distance - at) < 9; });
            if (!road.IsCut(distance, 16) && !isAtToll && !isAtZebra && road.GetNarrowness(distance + 3) == 0 &&
                road.GetNarrowness(distance - 3) == 0) {
                Add(PlantKind::Median, _plan.Beside(index, distance, _random.Range(-0.25f, 0.25f)) + onKerb, 0.6f);
            }
        }
    }

    // By a shelter, or before the building of a yard.
    bool IsPaved(Vector2 place) const {
        constexpr float patch = 3.6f; // metres that grass covers around it
        const auto isOn = [&](Vector3 middle, Quaternion rotation, Vector2 size) {
            const Vector3 away = rotation.Inverse() * (Vector3{place.x, 0, place.y} - middle);
            return std::fabs(away.x) < size.x * 0.5f + patch && std::fabs(away.z) < size.y * 0.5f + patch;
        };
        return std::ranges::any_of(_plan.shelters,
                                   [&](const PlannedShelter& shelter) {
                                       return isOn(shelter.pavement, shelter.rotation, PlannedShelter::pavementSize);
                                   }) ||
               std::ranges::any_of(_plan.forecourts, [&](const PlannedForecourt& court) {
                   const BuildingSlot& house = court.building;
                   const float depth = static_cast<float>(house.depth) + 2 * yard::apron;
                   return isOn(house.position, house.rotation, {static_cast<float>(house.width), depth});
               });
    }

    // Patch by patch beside the asphalt; behind the first row many are missing.
    void SowVerge(int index, float side) {
        const int rows = _plan.description.woods > 0 ? 3 : _plan.reliefs.empty() ? 2 : 1;
        constexpr float half = vergePatch.y * 0.5f;
        for (float distance = 4; distance < _plan.GetRoad(index).curve.GetLength(); distance += vergePatch.y) {
            if (_plan.IsInTown(index, distance - half) || _plan.IsInTown(index, distance + half)) {
                continue; // footpaths begin there
            }
            for (int row = 0; row < rows; ++row) {
                SowPatch(index, distance, side, row);
            }
        }
    }

    void SowPatch(int index, float distance, float side, int row) {
        constexpr float half = vergePatch.x * 0.5f, gap = 0.3f, path = 1.2f; // metres
        const CurvePoint point = _plan.GetRoad(index).curve.At(distance);
        const float bulge = vergePatch.y * vergePatch.y / 8 * std::max(0.0f, side * point.curvature); // of the road
        const float away =
            _plan.GetEdge(index, distance, side) + gap + bulge + half + static_cast<float>(row) * (vergePatch.x + path);
        const Vector2 place = point.Beside(side * away), end = point.Beside(side * (away + half));
        if (_plan.GetClearance(place) >= half && !IsPaved(place) && !_plan.IsTrodden(place, 2) &&
            _plan.GetShoreDistance(end) >= 2 && _plan.GetSand(end) <= 0.1f && IsEven(place, half + 1, 0.2f) &&
            !_random.Chance(row == 0 ? 0.08f : 0.5f)) {
            AddFlat(PlantKind::Grass, place, point.forward * side, 3.2f);
        }
    }

    // What lies on the ground as that slopes.
    void AddFlat(PlantKind kind, Vector2 place, Vector2 forward, float room) {
        const Vector2 along = forward * (0.75f * room), aside{along.y, -along.x};
        const Vector3 x = _plan.OnGround(place + aside) - _plan.OnGround(place - aside);
        const Vector3 z = _plan.OnGround(place + along) - _plan.OnGround(place - along);
        _plan.plants.push_back({kind, _plan.OnGround(place), Quaternion::LookRotation(z, Cross(z, x)), room});
    }

    // Plots side by side and behind each other; some lie fallow.
    void SowFields(int index, float side) {
        const PlannedRoad& road = _plan.GetRoad(index);
        constexpr float verge = 17.0f, besideYard = 3.0f, bank = 1.2f; // metres
        constexpr float room = 10.0f;
        for (float distance = 30; distance < road.curve.GetLength() - 30; distance += plotSize.x + bank) {
            if (_plan.IsInTown(index, distance)) {
                continue;
            }
            const CurvePoint point = road.curve.At(distance);
            const float edge = _plan.GetEdge(index, distance, side);
            const bool isAtYard = edge > road.GetEdge(distance) + 3; // whose owner lets nothing go to waste
            const bool areLorriesBetween = _plan.IsTrodden(point.Beside(side * (edge + 6)), 8);
            const float nearest = !isAtYard ? verge : areLorriesBetween ? yard::trodden.x : besideYard;
            for (int row = 0; row < 3; ++row) {
                const float away = nearest + (plotSize.y + bank) * (static_cast<float>(row) + 0.5f);
                const Vector2 place = point.Beside(side * (edge + away));
                if (_plan.GetRoughClearance(place) > room + (isAtYard ? 0 : 4) && _plan.GetSand(place) == 0 &&
                    _random.Chance(isAtYard ? 0.9f : 0.6f) && IsEven(place, room) && _taken.TryTake(place, room)) {
                    AddFlat(PlantKind::Field, place, point.forward, room);
                }
            }
        }
    }

    // Flat enough for what lies on it as one piece, which may stand off by `most` metres.
    bool IsEven(Vector2 place, float reach, float most = 0.5f) const {
        if (_plan.reliefs.empty()) {
            return true;
        }
        const float middle = _plan.GetGroundHeight(place);
        const auto isStraight = [&](Vector2 way) {
            return std::fabs(_plan.GetGroundHeight(place + way) + _plan.GetGroundHeight(place - way) - 2 * middle) <
                   2 * most;
        };
        return isStraight({reach, 0}) && isStraight({0, reach}) && _plan.GetSteepness(place) < 0.35f;
    }

    // Rows of single trees at the road, groves behind them.
    void AddWoods() {
        for (int index = 0; _plan.description.woods > 0 && index < static_cast<int>(_plan.roads.size()); ++index) {
            const float length = _plan.GetRoad(index).curve.GetLength();
            for (float distance = 12; distance < length - 12; distance += 6.0f) {
                for (const float side : {-1.0f, 1.0f}) {
                    for (const float away : {2.4f, 6.0f, 10.0f, 14.5f, 20.0f}) {
                        AddToWood(index, distance, side, away);
                    }
                }
            }
        }
    }

    void AddToWood(int road, float distance, float side, float away) {
        const float along = distance + _random.Range(-2.5f, 2.5f);
        const float edge = _plan.GetEdge(road, along, side);
        const Vector2 place =
            _plan.GetRoad(road).curve.At(along).Beside(side * (edge + away + _random.Range(0.0f, 3.0f)));
        if (_plan.GetClearance(place) > 2.4f && _random.Chance(_plan.description.woods) &&
            !HidesFromRoad(_plan, place) && _taken.TryTake(place, 1.6f)) {
            Add(_random.Chance(0.3f) ? PlantKind::Undergrowth : PlantKind::Wood, _plan.OnGround(place), 1.6f);
        }
    }

    void FillGardens() {
        const float town = _plan.description.townReach;
        for (int i = 0; i < static_cast<int>(town * 8); ++i) {
            const Vector2 place = engine::InsideUnitCircle(_random) * (town * 1.1f);
            if (_plan.GetRoughClearance(place) < 2.5f || !_taken.IsFree(place, 0.8f) || HidesFromRoad(_plan, place)) {
                continue;
            }
            const float room = _taken.IsFree(place, 2.6f) ? 2.6f : 0.8f;
            _taken.Take(place, 2.2f);
            Add(PlantKind::Garden, _plan.OnGround(place), room);
        }
        if (town > 0) {
            return;
        }
        for (const BuildingSlot& slot : _plan.slots) { // those beside highways have room
            for (int i = 0; i < 4; ++i) {
                const Vector2 place = FromAbove(slot.position) + engine::InsideUnitCircle(_random) * 16;
                if (_plan.GetRoughClearance(place) > 14 && !HidesFromRoad(_plan, place) &&
                    _taken.TryTake(place, 2.6f)) {
                    Add(PlantKind::Garden, _plan.OnGround(place), 2.6f);
                }
            }
        }
    }

    void AddGroves() {
        const float room = engine::Lerp(19.0f, 9.0f, _plan.description.woods);
        const int attempts = _plan.description.woods > 0 ? 3000 : 420;
        for (int i = 0; i < attempts; ++i) {
            const Vector2 place{_random.Range(-490.0f, 490.0f), _random.Range(-490.0f, 490.0f)};
            const float clearance = _plan.GetRoughClearance(place);
            const bool isHidden = _plan.description.woods > 0 && !_random.Chance(1.3f - clearance / 170); // by others
            if (!isHidden && clearance > engine::Lerp(55.0f, 29.0f, _plan.description.woods) &&
                _plan.GetDensity(place) == 0 && _plan.GetSteepness(place) < 0.3f && !HidesSight(_plan, place) &&
                _taken.TryTake(place, room)) {
                AddGrove(place, room);
            }
        }
    }

    // Of the ground around a place.
    std::pair<float, float> FindLowestAndHighest(Vector2 place, float reach) {
        float lowest = _ground.GetHeight(place), highest = lowest;
        for (const Vector2 way : {Vector2{reach, 0}, {0, reach}, {-reach, 0}, {0, -reach}}) {
            const float height = _ground.GetHeight(place + way);
            lowest = std::min(lowest, height);
            highest = std::max(highest, height);
        }
        return {lowest, highest};
    }

    // Where cells are large and the land is steep, the ground from afar may lie so low that one would see but a crown.
    // On a wall of rock its root would hang in the air.
    void AddTree(PlantKind kind, Vector2 place) {
        constexpr float deepest = 2.5f, room = 1.5f, trunk = 0.6f, root = 0.6f; // metres
        const float height = _ground.GetHeight(place);
        if (_plan.GetGroundHeight(place) - height < deepest &&
            height - FindLowestAndHighest(place, trunk).first < root) {
            Add(kind, {place.x, height, place.y}, room);
        }
    }

    // Its trees stand on one plane, which lies as low as the lowest of them. Where the others would sink in too deep
    // some stand by themselves.
    void AddGrove(Vector2 middle, float room) {
        constexpr float reach = 15.0f, deepest = 2.0f; // metres
        const auto [lowest, highest] = FindLowestAndHighest(middle, reach);
        if (highest - lowest < deepest) {
            Add(PlantKind::Grove, {middle.x, lowest + 0.3f, middle.y}, room);
            return;
        }
        for (int i = 0; i < 3; ++i) {
            AddTree(PlantKind::Wild, middle + engine::InsideUnitCircle(_random) * reach);
        }
    }

    // Bushes and reeds hide how even the banks of rivers and lakes are. On a beach nothing grows.
    void AddShores() {
        constexpr int attempts = 330;
        constexpr float farthest = 190.0f, reeds = 3.2f; // metres
        if (_plan.roads.empty() || _plan.description.waters.empty() || _plan.description.waters.front().isSalty) {
            return;
        }
        const TileWater& water = _plan.description.waters.front();
        const float crest = -water.level / water.slope; // metres from the shore
        const TileCurve& curve = _plan.GetRoad(0).curve;
        for (int i = 0; i < attempts; ++i) {
            const Vector2 beside =
                curve.At(_random.Range(0.0f, curve.GetLength())).Beside(_random.Range(-farthest, farthest));
            const Vector2 place = FindShore(beside, _random.Range(1.0f, crest + 1));
            const bool isBuiltOn = std::ranges::any_of(_plan.description.landmarks, [&](const TileLandmark& landmark) {
                return engine::Distance(place, landmark.place) < GetLandmarkRoom(landmark.kind) + 8;
            });
            if (isBuiltOn || engine::SmoothNoise(place * 0.03f, 17) < 0.4f || _plan.GetRoughClearance(place) < 6) {
                continue;
            }
            if (_random.Chance(0.35f)) {
                AddFlat(PlantKind::Grass, place, {0, 1}, reeds);
            } else {
                Add(PlantKind::Bush, _plan.OnGround(place), 1.5f);
            }
        }
    }

    // The nearest place that is so many metres from the water.
    Vector2 FindShore(Vector2 place, float wanted) const {
        constexpr float step = 2.0f;
        for (int i = 0; i < 4; ++i) {
            const float distance = _plan.GetShoreDistance(place);
            const Vector2 away{_plan.GetShoreDistance(place + Vector2{step, 0}) - distance,
                               _plan.GetShoreDistance(place + Vector2{0, step}) - distance};
            place += away.Normalized() * (wanted - distance);
        }
        return place;
    }

    // Between a road and its shore only some stand.
    bool HidesWater(Vector2 place, float clearance) {
        return _plan.GetShoreDistance(place) < 70 && clearance < 60 && !_random.Chance(0.2f);
    }

    // Tea grows between the small woods of a mountain.
    bool IsCleared(Vector2 place) const {
        return !_plan.reliefs.empty() && engine::FractalNoise(place * 0.016f, 2, 41) < 0.52f;
    }

    bool IsRock(Vector2 place) const { return !_plan.reliefs.empty() && _plan.GetSteepness(place) > 0.8f; }

    // Some are canals. Fields lie close beside them, but no tree stands in one.
    void TakeWalls() {
        constexpr float room = 3.0f; // with that of a tree as far as the corners of a piece
        for (const WaysideSpot& spot : _plan.waysides) {
            if (spot.kind == WaysideKind::Wall) {
                _taken.Take(FromAbove(spot.position), room);
            }
        }
    }

    // The farther from the road, the fewer.
    void AddWild() {
        const bool isLand = _plan.roads.empty();
        const int usual = isLand ? 60 : _plan.description.woods > 0 ? 300 : _plan.reliefs.empty() ? 1500 : 9000;
        const int attempts = engine::RoundToInt(_plan.description.growth * static_cast<float>(usual));
        for (int i = 0; i < attempts; ++i) {
            const Vector2 place{_random.Range(-505.0f, 505.0f), _random.Range(-505.0f, 505.0f)};
            const float clearance = _plan.GetRoughClearance(place);
            const bool isBush = _random.Chance(0.26f);
            if (clearance < 4 || (!isLand && !_random.Chance(1.2f - clearance / 190)) || HidesWater(place, clearance) ||
                IsCleared(place) || (isBush && (clearance > 70 || isLand)) || HidesFromRoad(_plan, place) ||
                IsRock(place) || !_taken.TryTake(place, 1.5f)) {
                continue;
            }
            AddTree(isBush ? PlantKind::Bush : PlantKind::Wild, place);
        }
    }

    TilePlan& _plan;
    TakenGround& _taken;
    DrawnGround _ground;
    engine::Random _random;
};

} // namespace

void PlanPlants(TilePlan& plan, TakenGround& taken) { PlantPlanner(plan, taken).Plan(); }

} // namespace world
