// What people have built among the fields of a highway, see WaysideKind.

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/maths/Noise.h"
#include "game/world/builders/waysides/Waysides.h"
#include "game/world/tiles/planning/PlanSteps.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace world {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int road = 0; // the one that leads through the tile
constexpr float sightRoom = 40.0f;
constexpr float viewFrom = 170.0f;     // metres along the road, before a sight and behind it
constexpr float landmarkFrom = 110.0f; // the same for what is seen over trees

float GetDistanceToLine(Vector2 place, Vector2 from, Vector2 to) {
    const Vector2 way = to - from;
    const float share = engine::Clamp01(Dot(place - from, way) / way.SquareLength());
    return engine::Distance(place, from + way * share);
}

class WaysidePlanner {
public:
    WaysidePlanner(TilePlan& plan, TakenGround& taken, std::uint64_t salt)
        : _plan(plan), _taken(taken), _curve(plan.GetRoad(road).curve), _length(_curve.GetLength()),
          _random(plan.description.seed * 17 + salt) {}

    // Where drivers of both ways see most of it.
    void AddSight() {
        constexpr int attempts = 90;
        constexpr float least = 1.0f;
        WaysideSpot best;
        float bestScore = least;
        for (int i = 0; i < attempts; ++i) {
            const float distance = _random.Range(120.0f, _length - 120.0f), side = _random.Chance(0.5f) ? 1.0f : -1.0f;
            const CurvePoint point = _curve.At(distance);
            const float away = trunkSection.GetEdge() + sightRoom + _random.Range(26.0f, 66.0f);
            const Vector2 place = point.Beside(side * away);
            const std::optional<float> foot = FindFoot(place, (point.place - place).Normalized());
            if (!foot) {
                continue;
            }
            const float score = Judge(place, distance, side) + _random.Range(0.0f, 0.4f);
            if (score > bestScore) {
                bestScore = score;
                best = {WaysideKind::Sight, {place.x, *foot, place.y}, LookAtRoad(place, point), sightRoom};
            }
        }
        if (bestScore > least) {
            _plan.waysides.push_back(best);
            const Vector2 place = FromAbove(best.position);
            _taken.Take(place, sightRoom);
            AddView(place, viewFrom);
        }
    }

    // From both ways. Trees may stand right beside it, where no driver looks.
    void AddView(Vector2 sight, float reach) {
        constexpr float nearest = 0.35f; // of the reach
        const float distance = _curve.Find(sight).distance;
        for (const float way : {-1.0f, 1.0f}) {
            const auto at = [&](float away) {
                return _curve.At(engine::Clamp(distance + way * away, 0.0f, _length)).place;
            };
            _plan.views.push_back({at(nearest * reach), at(reach), sight});
        }
    }

    void AddSmall() {
        constexpr float room = 9.0f;
        int left = 7;
        for (int attempt = 0; left > 0 && attempt < 280; ++attempt) {
            const float distance = _random.Range(90.0f, _length - 90.0f), side = _random.Chance(0.5f) ? 1.0f : -1.0f;
            const CurvePoint point = _curve.At(distance);
            const float away = _plan.GetEdge(road, distance, side) + room + _random.Range(7.0f, 22.0f);
            const Vector2 place = point.Beside(side * away);
            if (std::max(std::fabs(place.x), std::fabs(place.y)) + room < tileReach &&
                _plan.GetRoughClearance(place) > room + 4 && _plan.GetShoreDistance(place) > room + 3 &&
                _plan.GetSteepness(place) < 0.12f && !HidesSight(_plan, place) && _taken.TryTake(place, room)) {
                _plan.waysides.push_back({WaysideKind::Small, _plan.OnGround(place), LookAtRoad(place, point), room});
                --left;
            }
        }
    }

    // Some stretches of the road have them.
    void AddWalls(float side) {
        constexpr float fromRoad = 15.0f, fromEnd = 40.0f;
        constexpr float room = 5.0f; // a canal ends in a bank of earth
        const float phase = _random.Range(0.0f, 1000.0f);
        for (float distance = fromEnd; distance < _length - fromEnd; distance += wallPiece) {
            const float edge = _plan.GetEdge(road, distance, side);
            const Vector2 place = _curve.At(distance).Beside(side * (edge + fromRoad));
            const bool isAtYard = edge > _plan.GetRoad(road).GetEdge(distance) + 0.01f;
            if (!isAtYard && engine::SmoothNoise({(distance + phase) * 0.008f, side * 9}, 3) > 0.55f &&
                _plan.GetRoughClearance(place) > fromRoad - 2 && _plan.GetShoreDistance(place) > 30 &&
                _taken.IsFree(place, room)) {
                _plan.waysides.push_back(
                    {WaysideKind::Wall, _plan.OnGround(place), _plan.LookAlong(road, distance, 1), room});
            }
        }
    }

private:
    static Quaternion LookAtRoad(Vector2 place, const CurvePoint& point) {
        const Vector2 way = (point.place - place).Normalized();
        return Quaternion::LookRotation({way.x, 0, way.y});
    }

    // How high a sight would stand; nothing where it hasn't room. In the hills its back may stand in a slope,
    // but no side of it over one.
    std::optional<float> FindFoot(Vector2 place, Vector2 toRoad) const {
        constexpr float reach = sightRoom * 0.8f, uneven = 3.0f, slope = 13.0f; // metres; deeper it has no foot
        if (std::max(std::fabs(place.x), std::fabs(place.y)) + sightRoom > tileReach ||
            _plan.GetRoughClearance(place) < sightRoom + 12 || _plan.GetShoreDistance(place) < sightRoom ||
            !_taken.IsFree(place, sightRoom)) {
            return std::nullopt;
        }
        const float middle = _plan.GetGroundHeight(place), front = _plan.GetGroundHeight(place + toRoad * reach);
        if (!_plan.reliefs.empty()) {
            const Vector2 aside = Vector2{toRoad.y, -toRoad.x} * reach;
            const float lowest =
                std::min({middle, _plan.GetGroundHeight(place + aside), _plan.GetGroundHeight(place - aside)});
            const bool hasFoot = lowest > front - uneven && middle < front + slope;
            return hasFoot ? std::optional(front) : std::nullopt;
        }
        const bool isEven =
            std::ranges::all_of(std::initializer_list<Vector2>{{1, 0}, {0, 1}, {-1, 0}, {0, -1}}, [&](Vector2 way) {
                return std::fabs(_plan.GetGroundHeight(place + way * reach) - middle) < uneven;
            });
        return isEven ? std::optional(middle) : std::nullopt;
    }

    // One for each place on the road from which a driver sees it without turning his head.
    float Judge(Vector2 place, float distance, float side) const {
        float seen = 0;
        for (const float way : {1.0f, -1.0f}) {
            for (const float before : {60.0f, 110.0f, 160.0f, 210.0f}) {
                const CurvePoint eye = _curve.At(engine::Clamp(distance - way * before, 0.0f, _length));
                const Vector2 look = (place - eye.place).Normalized();
                const float ahead = Dot(look, eye.forward) * way;
                const bool isHidden = IsHiddenByYard(eye.place, place, side) || IsHiddenByTower(eye.place, place);
                seen += isHidden ? 0.0f : engine::SmoothStep(0, 1, (ahead - 0.6f) * 4);
            }
        }
        return seen;
    }

    bool IsHiddenByYard(Vector2 eye, Vector2 place, float side) const {
        return std::ranges::any_of(_plan.forecourts, [&](const PlannedForecourt& court) {
            const Vector3 house = court.building.position, roof = court.position;
            return court.side == side &&
                   (GetDistanceToLine(FromAbove(house), eye, place) < static_cast<float>(court.building.width) * 0.5f ||
                    GetDistanceToLine(FromAbove(roof), eye, place) < 13.0f);
        });
    }

    bool IsHiddenByTower(Vector2 eye, Vector2 place) const {
        return std::ranges::any_of(_plan.description.landmarks, [&](const TileLandmark& landmark) {
            return landmark.kind == LandmarkKind::TempleTower &&
                   GetDistanceToLine(landmark.place, eye, place) < sightRoom * 0.7f;
        });
    }

    TilePlan& _plan;
    TakenGround& _taken;
    const TileCurve& _curve;
    const float _length;
    engine::Random _random;
};

} // namespace

void PlanSights(TilePlan& plan, TakenGround& taken) {
    if (plan.roads.empty() || !plan.IsOpenRoad()) {
        return;
    }
    WaysidePlanner planner(plan, taken, 1);
    for (const TileLandmark& landmark : plan.description.landmarks) {
        if (landmark.kind == LandmarkKind::TempleTower || landmark.kind == LandmarkKind::Lighthouse) {
            planner.AddView(landmark.place, landmarkFrom);
        }
    }
    if (plan.description.woods == 0) {
        planner.AddSight();
    }
}

void PlanWaysides(TilePlan& plan, TakenGround& taken) {
    if (plan.roads.empty() || !plan.IsOpenRoad()) {
        return;
    }
    WaysidePlanner planner(plan, taken, 2);
    planner.AddSmall();
    if (plan.description.woods == 0 && plan.reliefs.empty()) {
        planner.AddWalls(-1);
        planner.AddWalls(1);
    }
}

bool HidesSight(const TilePlan& plan, Vector2 place) {
    constexpr float reach = 5.0f; // of crowns and roofs, metres
    const auto toTheLeft = [place](Vector2 from, Vector2 to) {
        const Vector2 way = (to - from).Normalized();
        return way.x * (place.y - from.y) - way.y * (place.x - from.x);
    };
    return std::ranges::any_of(plan.views, [&](const PlannedView& view) {
        const float a = toTheLeft(view.from, view.to), b = toTheLeft(view.to, view.sight),
                    c = toTheLeft(view.sight, view.from);
        return std::min({a, b, c}) > -reach || std::max({a, b, c}) < reach;
    });
}

} // namespace world
