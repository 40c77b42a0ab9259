// The bus, the road and the weather.

#include "game/ui/icons/IconDrawings.h"
#include "game/ui/icons/IconShapes.h"

namespace ui {

using namespace engine;
using namespace shapes;

namespace {

// Points are measured from the icon's middle, with y upwards. A shape's value is below zero inside
// it, so the smaller of two values joins them.
constexpr float thin = 0.08f; // of fine lines

float FuelShape(Vector2 p) {
    // The window is cut before the hose and the foot are joined, so neither loses a piece. The
    // hose starts at x 0.12, inside the pump's edge at 0.15.
    const float pump =
        Without(Block(p, {-0.1f, 0.03f}, {0.5f, 0.78f}, 0.08f), Block(p, {-0.1f, 0.2f}, {0.32f, 0.24f}, 0.03f));
    const float hose = Line(
        p, {{0.12f, -0.08f}, {0.26f, -0.08f}, {0.26f, -0.24f}, {0.38f, -0.24f}, {0.38f, 0.16f}, {0.24f, 0.32f}}, 0.07f);
    return Join({pump, hose, Block(p, {-0.1f, -0.38f}, {0.64f, 0.09f}, 0.03f)});
}

float EngineShape(Vector2 p) {
    const float block = Polygon(
        p, {{-0.22f, 0.18f}, {0.12f, 0.18f}, {0.24f, 0.06f}, {0.24f, -0.3f}, {-0.08f, -0.3f}, {-0.22f, -0.16f}}, 0.04f);
    // Small blocks tie the outer parts to the body: the one at 0.3 spans 0.23 to 0.37, from the
    // body's edge at 0.24 into the plate that begins at 0.325.
    return Join({block, Line(p, {{-0.14f, 0.34f}, {0.12f, 0.34f}}, 0.08f), Block(p, {0, 0.26f}, {0.08f, 0.16f}),
                 Line(p, {{-0.4f, 0.1f}, {-0.4f, -0.18f}}, 0.08f), Block(p, {-0.32f, -0.04f}, {0.18f, 0.08f}),
                 Block(p, {0.38f, -0.09f}, {0.11f, 0.34f}, 0.04f), Block(p, {0.3f, -0.09f}, {0.14f, 0.14f})});
}

float WrenchShape(Vector2 p) {
    // The wrench is laid out upright in q and leans as a whole.
    const Vector2 q = Turned(p, 45.0f);
    const float head = Without(Disc(q, {0, 0.27f}, 0.19f), Block(q, {0, 0.4f}, {0.14f, 0.26f}, 0.04f));
    const float tail = Without(Disc(q, {0, -0.32f}, 0.13f), Disc(q, {0, -0.32f}, 0.05f));
    // The hole is taken from the handle as well as from the tail, since a part joined later could
    // cover it again.
    return Join({head, tail, Without(Block(q, {0, -0.05f}, {0.15f, 0.44f}), Disc(q, {0, -0.32f}, 0.05f))});
}

float HornShape(Vector2 p) {
    // The sound strokes use q too, so they tilt together with the horn.
    const Vector2 q = Turned(p, -15.0f);
    return Join({Polygon(q, {{-0.2f, 0.07f}, {0.2f, 0.28f}, {0.2f, -0.28f}, {-0.2f, -0.07f}}, 0.04f),
                 Disc(q, {-0.32f, 0}, 0.12f), Line(q, {{0.33f, 0.16f}, {0.41f, 0.2f}}, 0.07f),
                 Line(q, {{0.34f, 0}, {0.43f, 0}}, 0.07f), Line(q, {{0.33f, -0.16f}, {0.41f, -0.2f}}, 0.07f)});
}

float LampShape(Vector2 p) {
    // 0.1 - p.x is below zero to the right of 0.1, which leaves the right half of the disc. The
    // block, as high as the disc, gives it a flat back.
    const float lamp =
        Join({Common(Disc(p, {0.1f, 0}, 0.31f), 0.1f - p.x), Block(p, {0.08f, 0}, {0.1f, 0.62f}, 0.04f)});
    // Infinity is outside everything, so the first ray replaces it.
    float rays = infinity;
    for (const float y : {0.24f, 0.08f, -0.08f, -0.24f}) {
        rays = std::min(rays, Line(p, {{-0.08f, y}, {-0.4f, y - 0.05f}}, 0.07f));
    }
    return Join({lamp, rays});
}

float WiperShape(Vector2 p) {
    // The triangle opens upwards from its tip at the bottom and keeps only an arch of the ring.
    const float pane =
        Common(Ring(p, {0, -0.38f}, 0.64f, 0.09f), Polygon(p, {{0, -0.5f}, {-0.75f, 0.5f}, {0.75f, 0.5f}}));
    // The arm leans about 29 degrees to the right, and the sweep ends at 10, so the two stay
    // apart.
    return Join({pane, Line(p, {{0, -0.34f}, {0.24f, 0.1f}}, 0.08f), Disc(p, {0, -0.34f}, 0.08f),
                 Arc(p, {0, -0.38f}, 0.34f, 0.08f, -38.0f, 10.0f)});
}

// An outer mirror on its arm, with a car in it.
float MirrorShape(Vector2 p) {
    // The inner block is 0.14 smaller both ways, which leaves a rim of 0.07. The car is joined
    // after this cut and stands free in the opening.
    const float head =
        Without(Block(p, {0.08f, -0.06f}, {0.44f, 0.76f}, 0.11f), Block(p, {0.08f, -0.06f}, {0.3f, 0.62f}, 0.06f));
    const float car =
        Join({Block(p, {0.08f, -0.16f}, {0.2f, 0.14f}, 0.04f), Block(p, {0.08f, -0.06f}, {0.13f, 0.12f}, 0.04f)});
    return Join({head, car, Line(p, {{-0.34f, 0.42f}, {-0.02f, 0.38f}}, 0.08f)});
}

float DoorShape(Vector2 p) {
    // One leaf is drawn, from x 0.03 to 0.33, and folded over to the other side, which leaves a
    // slit of 0.06 between the two.
    const Vector2 q = Mirrored(p);
    const float leaves =
        Without(Block(q, {0.18f, 0}, {0.3f, 0.84f}, 0.06f), Block(q, {0.18f, 0.12f}, {0.17f, 0.4f}, 0.03f));
    return leaves;
}

float BrakeShape(Vector2 p) {
    const float sign = Join({Line(p, {{0, 0.13f}, {0, -0.03f}}, 0.08f), Disc(p, {0, -0.14f}, 0.045f)});
    // Degrees run clockwise from the top, so 50 to 130 is the right bracket and 230 to 310 the
    // left one. Their inner edge at 0.35 keeps 0.06 away from the ring.
    return Join({Ring(p, {}, 0.25f, 0.08f), Arc(p, {}, 0.39f, 0.08f, 50.0f, 130.0f),
                 Arc(p, {}, 0.39f, 0.08f, 230.0f, 310.0f), sign});
}

float SeatShape(Vector2 p) {
    // The cushion and the rail don't touch; the short post at x 0.06 connects them.
    return Join({Line(p, {{-0.2f, 0.3f}, {-0.12f, -0.1f}}, 0.2f), Line(p, {{-0.1f, -0.16f}, {0.22f, -0.16f}}, 0.18f),
                 Line(p, {{-0.12f, -0.38f}, {0.26f, -0.38f}}, 0.08f),
                 Line(p, {{0.06f, -0.2f}, {0.06f, -0.38f}}, 0.08f)});
}

float SteeringShape(Vector2 p) {
    // The spokes end at 0.36, beyond the ring's inner edge at 0.33, so they meet it without a gap.
    return Join({Ring(p, {}, 0.38f, 0.1f), Disc(p, {}, 0.12f), Line(p, {{-0.36f, 0.03f}, {0.36f, 0.03f}}, 0.09f),
                 Line(p, {{0, 0}, {0, -0.36f}}, 0.1f)});
}

float RouteShape(Vector2 p) {
    // The half circles have a radius of 0.15 because the rows are 0.3 apart: the right one links
    // -0.3 with 0, the left one 0 with 0.3. Moving a row means changing its circle too.
    const float road =
        Join({Line(p, {{-0.14f, -0.3f}, {0.2f, -0.3f}}, thin), Arc(p, {0.2f, -0.15f}, 0.15f, thin, 0.0f, 180.0f),
              Line(p, {{0.2f, 0}, {-0.16f, 0}}, thin), Arc(p, {-0.16f, 0.15f}, 0.15f, thin, 180.0f, 360.0f),
              Line(p, {{-0.16f, 0.3f}, {0.14f, 0.3f}}, thin)});
    return Join({road, Ring(p, {-0.26f, -0.3f}, 0.1f, thin), Disc(p, {0.27f, 0.3f}, 0.14f)});
}

float ClockShape(Vector2 p) {
    return Join({Ring(p, {}, 0.38f, 0.09f), Line(p, {{0, 0.2f}, {0, 0}, {0.14f, -0.08f}}, thin)});
}

float SpeedShape(Vector2 p) {
    // The dial covers 230 degrees and is open below. Needle and hub share its centre at y -0.08,
    // so all three must move together.
    return Join({Arc(p, {0, -0.08f}, 0.38f, 0.1f, -115.0f, 115.0f), Line(p, {{0, -0.08f}, {0.17f, 0.13f}}, 0.09f),
                 Disc(p, {0, -0.08f}, 0.09f)});
}

float DropShape(Vector2 p, Vector2 at, float size) {
    // Dividing the point by size scales the drop, and multiplying the result by size brings the
    // distance back to the icon's units: at 0.48, a distance of 0.1 in q is 0.048. Size must not
    // be 0.
    const Vector2 q = (p - at) * (1.0f / size);
    return size *
           Join({Disc(q, {0, -0.12f}, 0.28f), Polygon(q, {{-0.245f, 0.015f}, {0, 0.42f}, {0.245f, 0.015f}}, 0.01f)});
}

float WashShape(Vector2 p) { return Join({DropShape(p, {-0.12f, -0.08f}, 0.9f), DropShape(p, {0.28f, 0.2f}, 0.48f)}); }

float FoodShape(Vector2 p) {
    // The arc is the lower half of a circle, and its ends at x -0.29 and -0.07 are where the outer
    // prongs begin.
    const float fork =
        Join({Line(p, {{-0.18f, 0.02f}, {-0.18f, -0.38f}}, 0.09f), Arc(p, {-0.18f, 0.14f}, 0.11f, 0.07f, 90.0f, 270.0f),
              Line(p, {{-0.29f, 0.14f}, {-0.29f, 0.38f}}, 0.06f), Line(p, {{-0.18f, 0.06f}, {-0.18f, 0.38f}}, 0.06f),
              Line(p, {{-0.07f, 0.14f}, {-0.07f, 0.38f}}, 0.06f)});
    const float knife = Join({Line(p, {{0.2f, 0}, {0.2f, -0.38f}}, 0.09f),
                              Polygon(p, {{0.17f, -0.04f}, {0.17f, 0.38f}, {0.3f, 0.2f}, {0.3f, -0.04f}}, 0.03f)});
    return Join({fork, knife});
}

float LetterZ(Vector2 p, Vector2 at, float size) {
    // The stroke grows with the letter, 0.11 for a size of 0.2, so that the small one looks no
    // heavier.
    return Line(
        p, {at + Vector2{-size, size}, at + Vector2{size, size}, at + Vector2{-size, -size}, at + Vector2{size, -size}},
        size * 0.55f);
}

float SleepShape(Vector2 p) { return Join({LetterZ(p, {-0.14f, -0.14f}, 0.2f), LetterZ(p, {0.25f, 0.24f}, 0.12f)}); }

// To the right.
float TurnShape(Vector2 p) {
    // The outline is the same above and below y 0, so a mirrored x is enough for the other
    // direction.
    return Polygon(p,
                   {{-0.38f, 0.13f},
                    {0.02f, 0.13f},
                    {0.02f, 0.33f},
                    {0.4f, 0},
                    {0.02f, -0.33f},
                    {0.02f, -0.13f},
                    {-0.38f, -0.13f}},
                   0.03f);
}

float TemperatureShape(Vector2 p) {
    // Glass and inside share their centres, and the difference in width makes a wall of 0.06 on
    // tube and bulb alike.
    const float glass = Join({Line(p, {{0, 0.3f}, {0, -0.2f}}, 0.24f), Disc(p, {0, -0.24f}, 0.2f)});
    const float inside = Join({Line(p, {{0, 0.3f}, {0, -0.2f}}, 0.12f), Disc(p, {0, -0.24f}, 0.14f)});
    return Join({Without(glass, inside), Line(p, {{0, 0.1f}, {0, -0.2f}}, 0.06f), Disc(p, {0, -0.24f}, 0.09f),
                 Line(p, {{0.22f, 0.28f}, {0.32f, 0.28f}}, 0.06f), Line(p, {{0.22f, 0.12f}, {0.32f, 0.12f}}, 0.06f)});
}

float SunShape(Vector2 p) {
    float sun = Disc(p, {}, 0.2f);
    for (int i = 0; i < 8; ++i) {
        // The point is turned, not the ray: eight steps of 45 degrees go once around. The rays
        // begin at 0.32, clear of the disc's 0.2.
        sun = std::min(sun, Line(Turned(p, 45.0f * static_cast<float>(i)), {{0, 0.32f}, {0, 0.4f}}, 0.085f));
    }
    return sun;
}

// The smaller disc is shifted to the upper right, so the crescent opens that way.
float MoonShape(Vector2 p) { return Without(Disc(p, {-0.02f, 0}, 0.38f), Disc(p, {0.17f, 0.12f}, 0.31f)); }

float CloudShape(Vector2 p) {
    // Both outer discs and the block end at y -0.25, which gives the cloud its flat underside.
    return Join({Disc(p, {-0.2f, -0.06f}, 0.19f), Disc(p, {0.02f, 0.08f}, 0.25f), Disc(p, {0.25f, -0.07f}, 0.18f),
                 Block(p, {0.02f, -0.14f}, {0.5f, 0.22f}, 0.05f)});
}

float RainShape(Vector2 p) {
    float drops = infinity;
    for (const float x : {-0.2f, 0.02f, 0.24f}) {
        drops = std::min(drops, Line(p, {{x, -0.23f}, {x - 0.06f, -0.38f}}, 0.08f));
    }
    // Raised by 0.14, the cloud ends at -0.11 and leaves room for the drops, which start at -0.23.
    return Join({CloudShape(p - Vector2{0, 0.14f}), drops});
}

float ChargeShape(Vector2 p) {
    return Polygon(
        p, {{0.1f, 0.42f}, {-0.24f, -0.06f}, {-0.03f, -0.06f}, {-0.1f, -0.42f}, {0.24f, 0.08f}, {0.03f, 0.08f}}, 0.02f);
}

float StormShape(Vector2 p) {
    const float flash = Polygon(p,
                                {{0.06f, -0.04f},
                                 {-0.12f, -0.27f},
                                 {0.0f, -0.27f},
                                 {-0.06f, -0.45f},
                                 {0.16f, -0.2f},
                                 {0.04f, -0.2f},
                                 {0.14f, -0.04f}},
                                0.01f);
    // The flash begins at y -0.04, above the raised cloud's underside at -0.11. Merely joined, the
    // two would melt into one outline.
    return Inlay(CloudShape(p - Vector2{0, 0.14f}), flash, 0.05f);
}

} // namespace

IconDrawings DrawDrivingIcons() {
    // TurnLeft is TurnShape with x negated, so a change to that arrow reaches both directions.
    return {
        {Icon::Fuel, Flat(FuelShape)},         {Icon::Engine, Flat(EngineShape)},
        {Icon::Wrench, Flat(WrenchShape)},     {Icon::Horn, Flat(HornShape)},
        {Icon::Lamp, Flat(LampShape)},         {Icon::Wiper, Flat(WiperShape)},
        {Icon::Mirror, Flat(MirrorShape)},     {Icon::Door, Flat(DoorShape)},
        {Icon::Brake, Flat(BrakeShape)},       {Icon::Seat, Flat(SeatShape)},
        {Icon::Steering, Flat(SteeringShape)}, {Icon::Route, Flat(RouteShape)},
        {Icon::Clock, Flat(ClockShape)},       {Icon::Speed, Flat(SpeedShape)},
        {Icon::Wash, Flat(WashShape)},         {Icon::Food, Flat(FoodShape)},
        {Icon::Sleep, Flat(SleepShape)},       {Icon::TurnLeft, Flat([](Vector2 p) { return TurnShape({-p.x, p.y}); })},
        {Icon::TurnRight, Flat(TurnShape)},    {Icon::Temperature, Flat(TemperatureShape)},
        {Icon::Charge, Flat(ChargeShape)},     {Icon::Sun, Flat(SunShape)},
        {Icon::Moon, Flat(MoonShape)},         {Icon::Cloud, Flat(CloudShape)},
        {Icon::Rain, Flat(RainShape)},         {Icon::Storm, Flat(StormShape)}};
}

} // namespace ui
