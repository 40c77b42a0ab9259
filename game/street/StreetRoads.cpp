/*
 * Makes the main road from fixed knots and then the side street from a point on the finished main
 * curve, which is why the main road has to come first. Markings are stretches in metres along
 * their own road, worked out from the crossing and the junction so that they move along with them.
 * The course that a ride follows is made once, on first use, and kept; each call of Make builds
 * new roads of the same shape.
 */
#include "game/street/StreetRoads.h"

namespace street {

using engine::Vector3;
using world::RoadKnot;
using world::RoadPaint;

namespace {

constexpr float fieldWidth = 8.4f; // metres of asphalt
constexpr float townWidth = 12.0f; // with room to stop at the kerb
constexpr float sideWidth = 7.0f;

constexpr RoadKnot mainKnots[] = {
    {{0, 0, -640}, fieldWidth},  {{0, 0, -520}, fieldWidth},     {{22, 1, -400}, fieldWidth},
    {{86, 4, -285}, townWidth},  {{128, 8.5f, -165}, townWidth}, {{116, 12, -45}, townWidth},
    {{56, 13, 65}, townWidth},   {{-8, 10, 175}, townWidth},     {{-34, 5.5f, 300}, townWidth},
    {{-12, 2, 420}, fieldWidth}, {{44, 0.5f, 525}, fieldWidth},  {{78, 0, 640}, fieldWidth},
};

world::Road MakeMain() {
    world::Road road{world::RoadCurve(mainKnots), {}, {}};
    constexpr float half = 2.0f; // of the zebra crossing
    constexpr float crossing = StreetRoads::crossing;
    // 3.5 + 6 = 9.5 m to each side of the junction's middle, so the main road is bare from 680.5
    // to 699.5 m.
    constexpr float mouth = sideWidth * 0.5f + 6.0f;
    // Each stretch from the first solid line to the bare junction begins where the last one ends:
    // solid to 636.5, stop line to 636.9, bare to 638, zebra to 642, bare to 643.1, stop line to
    // 643.5, then solid to 680.5.
    road.markings = {
        {StreetRoads::townStart - 60, StreetRoads::townStart - 57, RoadPaint::Hump},
        {crossing - 45, crossing - half - 1.5f, RoadPaint::Solid},
        {crossing - half - 1.5f, crossing - half - 1.1f, RoadPaint::StopLeft},
        {crossing - half - 1.1f, crossing - half, RoadPaint::Bare},
        {crossing - half, crossing + half, RoadPaint::Crossing},
        {crossing + half, crossing + half + 1.1f, RoadPaint::Bare},
        {crossing + half + 1.1f, crossing + half + 1.5f, RoadPaint::StopRight},
        {crossing + half + 1.5f, StreetRoads::junction - mouth, RoadPaint::Solid},
        {StreetRoads::junction - mouth, StreetRoads::junction + mouth, RoadPaint::Bare},
        {StreetRoads::townEnd + 57, StreetRoads::townEnd + 60, RoadPaint::Hump},
    };
    road.bays.push_back({StreetRoads::busStop - 10, StreetRoads::busStop + 12, -1.0f, 2.0f});
    return road;
}

world::Road MakeSide(const world::Road& main) {
    const world::RoadPoint mouth = main.curve.At(StreetRoads::junction);
    const Vector3 out = -mouth.right;
    const float edge = main.GetEdge(StreetRoads::junction, -1.0f);
    // Begins at the left edge of the main road, not at its middle, so that the side street doesn't
    // run across it.
    const Vector3 start = mouth.Beside(-edge);
    const RoadKnot knots[] = {
        {start, sideWidth},
        {start + out * 60 + Vector3{0, -1.0f, 0}, sideWidth},
        {start + out * 125 + mouth.forward * 14 + Vector3{0, -2.5f, 0}, sideWidth},
        {start + out * 190 + mouth.forward * 44 + Vector3{0, -4.0f, 0}, sideWidth},
    };
    world::Road road{world::RoadCurve(knots), {}, {}};
    // The last stretch is given longer than the street, which is only about 200 m long, so it
    // reaches the end in any case.
    road.markings = {{0, 8, RoadPaint::Bare}, {8, 8.4f, RoadPaint::StopRight}, {8.4f, 400, RoadPaint::Bare}};
    return road;
}

} // namespace

float StreetRoads::GetDensity(float distance) {
    constexpr float reach = 130.0f;
    // The change is centred on the town's border: 0 at 335 m, a half at 400 m, 1 from 465 m on.
    // The other end mirrors it, from 1 at 865 m to 0 at 995 m.
    const float in = engine::SmoothStep(0, 1, (distance - townStart + reach * 0.5f) / reach);
    const float out = engine::SmoothStep(0, 1, (townEnd + reach * 0.5f - distance) / reach);
    return in * out;
}

StreetRoads StreetRoads::Make() {
    world::Road main = MakeMain();
    world::Road side = MakeSide(main);
    return {std::move(main), std::move(side)};
}

const world::RoadCurve& StreetRoads::GetCourse() {
    static const StreetRoads roads = Make();
    return roads.main.curve;
}

std::array<float, 2> StreetRoads::GetHalts() { return {busStop, GetCourse().GetLength() - 60.0f}; }

} // namespace street
