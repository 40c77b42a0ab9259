// Where screens lead, and who and what is found there.

#include "game/ui/icons/IconDrawings.h"
#include "game/ui/icons/IconShapes.h"

namespace ui {

using namespace engine;
using namespace shapes;

namespace {

// Draws the icons for screens, people and things as single white shapes. Solid parts are joined,
// then windows, doors and gaps are cut out, so that whatever lies behind the icon shows through.
// The order counts: a part that stands inside a hole must be joined after the cut, or it would
// vanish with it. PersonShape is shared by the icons that show people, and DrawScreenIcons lists
// the results.
constexpr float thin = 0.08f; // of fine lines

float HomeShape(Vector2 p) {
    const float walls = Block(p, {0, -0.17f}, {0.58f, 0.5f}, 0.05f);
    const float roof = Polygon(p, {{-0.4f, 0.02f}, {0, 0.38f}, {0.4f, 0.02f}}, 0.05f);
    // The door reaches down to -0.44, past the walls' end at -0.42, so it is open at the bottom
    // instead of leaving a sill.
    return Without(Join({walls, roof}), Block(p, {0, -0.28f}, {0.18f, 0.32f}, 0.05f));
}

float BusShape(Vector2 p) {
    const Vector2 q = Mirrored(p);
    const float body = Block(p, {0, 0.05f}, {0.66f, 0.74f}, 0.13f);
    const float mirrors = Block(q, {0.41f, 0.12f}, {0.09f, 0.22f}, 0.04f);
    // The wheels begin inside the body, which ends at -0.32, and stick out below it down to -0.45.
    const float wheels = Block(q, {0.2f, -0.36f}, {0.15f, 0.18f}, 0.05f);
    const float holes = Join({Block(p, {0, 0.1f}, {0.52f, 0.26f}, 0.05f), Block(p, {0, 0.33f}, {0.34f, 0.07f}, 0.03f),
                              Disc(q, {0.2f, -0.17f}, 0.055f)});
    return Join({Without(Join({body, wheels}), holes), mirrors});
}

float GarageShape(Vector2 p) {
    const float house = Polygon(p, {{-0.4f, -0.38f}, {-0.4f, 0.14f}, {0, 0.36f}, {0.4f, 0.14f}, {0.4f, -0.38f}}, 0.04f);
    // Three cuts leave two slats of about 0.06 standing. The lowest cut goes to -0.43, just past
    // the house's rounded foot at -0.42.
    const float gate = Join({Block(p, {0, 0.04f}, {0.58f, 0.09f}), Block(p, {0, -0.11f}, {0.58f, 0.09f}),
                             Block(p, {0, -0.32f}, {0.58f, 0.22f})});
    return Without(house, gate);
}

float CompanyShape(Vector2 p) {
    const float houses =
        Join({Block(p, {-0.12f, 0}, {0.46f, 0.84f}, 0.05f), Block(p, {0.25f, -0.14f}, {0.34f, 0.56f}, 0.05f)});
    // Starts with the door; the windows are added to the same distance, so that everything is cut
    // out in one go.
    float windows = Block(p, {-0.12f, -0.34f}, {0.13f, 0.2f}, 0.02f);
    for (const float y : {0.24f, 0.05f, -0.14f}) {
        for (const float x : {-0.23f, -0.01f}) {
            windows = std::min(windows, Block(p, {x, y}, {0.1f, 0.1f}, 0.02f));
        }
    }
    // The taller house covers the lower one up to 0.11, so these windows sit right of that house's
    // own middle, at 0.28 instead of 0.25.
    windows =
        Join({windows, Block(p, {0.28f, -0.02f}, {0.1f, 0.1f}, 0.02f), Block(p, {0.28f, -0.21f}, {0.1f, 0.1f}, 0.02f)});
    return Without(houses, windows);
}

float PersonShape(Vector2 p, Vector2 at, float scale) {
    const Vector2 q = (p - at) * (1.0f / scale);
    // Keeps only the part of the disc above -0.4, for a flat bottom. It rises to -0.06 and the
    // head starts at 0, so a gap of 0.06, times the scale, parts them.
    const float shoulders = Common(Disc(q, {0, -0.42f}, 0.36f), -0.4f - q.y);
    return scale * Join({Disc(q, {0, 0.2f}, 0.2f), shoulders});
}

float PeopleShape(Vector2 p) {
    const float front = PersonShape(p, {-0.1f, -0.02f}, 0.92f);
    // The person behind is cut back around the one in front. A point 0.02 outside the front one
    // gets at least 0.06 - 0.02 = 0.04 from the other and stays empty.
    return Inlay(PersonShape(p, {0.22f, 0.05f}, 0.74f), front, 0.06f);
}

float DriverShape(Vector2 p) {
    // The half disc above 0.2 and the brim make the cap. Inlay then clears the head beneath it and
    // a gap of 0.035.
    const float cap =
        Join({Common(Disc(p, {0, 0.22f}, 0.23f), 0.2f - p.y), Block(p, {0, 0.2f}, {0.58f, 0.08f}, 0.04f)});
    return Inlay(PersonShape(p, {0, -0.04f}, 0.95f), cap, 0.035f);
}

float JobShape(Vector2 p) {
    const float bag = Block(p, {0, -0.08f}, {0.84f, 0.58f}, 0.09f);
    // The frame's lower bar, from 0.09 to 0.175, disappears in the bag, whose top is at 0.21. Only
    // the arch above stays visible.
    const float handle = Frame(p, {0, 0.22f}, {0.34f, 0.26f}, 0.08f, 0.085f);
    const float seam = Join({Block(p, {-0.28f, -0.05f}, {0.36f, 0.05f}), Block(p, {0.28f, -0.05f}, {0.36f, 0.05f})});
    return Without(Join({bag, handle}), seam);
}

float PinShape(Vector2 p) {
    // The triangle's upper corners lie about 0.305 from the disc's centre, just within its radius
    // of 0.31, so the sides run on from the circle without a step.
    const float drop =
        Join({Disc(p, {0, 0.12f}, 0.31f), Polygon(p, {{-0.265f, -0.03f}, {0.265f, -0.03f}, {0, -0.42f}}, 0.02f)});
    return Without(drop, Disc(p, {0, 0.12f}, 0.12f));
}

float MapShape(Vector2 p) {
    // Neighbouring panels slope in opposite directions, like folds. Of the 0.08 between their
    // corners, the rounding takes 0.025 on each side and leaves 0.03.
    const float left = Polygon(p, {{-0.4f, 0.24f}, {-0.17f, 0.34f}, {-0.17f, -0.26f}, {-0.4f, -0.36f}}, 0.025f);
    const float middle = Polygon(p, {{-0.09f, 0.34f}, {0.09f, 0.26f}, {0.09f, -0.34f}, {-0.09f, -0.26f}}, 0.025f);
    const float right = Polygon(p, {{0.17f, 0.26f}, {0.4f, 0.36f}, {0.4f, -0.24f}, {0.17f, -0.34f}}, 0.025f);
    return Join({left, middle, right});
}

float StoreShape(Vector2 p) {
    float roof = Polygon(p, {{-0.36f, 0.36f}, {0.36f, 0.36f}, {0.42f, 0.08f}, {-0.42f, 0.08f}}, 0.02f);
    // Discs of radius 0.11 stand 0.22 apart, so they just touch and form a scalloped edge.
    for (const float x : {-0.33f, -0.11f, 0.11f, 0.33f}) {
        roof = std::min(roof, Disc(p, {x, 0.07f}, 0.11f));
    }
    const float walls =
        Without(Block(p, {0, -0.18f}, {0.7f, 0.44f}, 0.04f), Block(p, {0.12f, -0.23f}, {0.2f, 0.36f}, 0.02f));
    return Join({roof, Without(walls, Block(p, {-0.16f, -0.18f}, {0.2f, 0.18f}, 0.02f))});
}

float SkillsShape(Vector2 p) {
    const Vector2 q = Mirrored(p);
    // The stem lies on the middle line; the branch and the lower disc use the mirrored point and
    // so appear on both sides.
    return Join({Disc(p, {0, 0.3f}, 0.14f), Disc(q, {0.3f, -0.28f}, 0.14f), Line(p, {{0, 0.3f}, {0, 0.0f}}, thin),
                 Line(q, {{0, 0.0f}, {0.3f, 0.0f}, {0.3f, -0.28f}}, thin)});
}

float CalendarShape(Vector2 p) {
    const Vector2 q = Mirrored(p);
    const float page =
        Without(Block(p, {0, -0.03f}, {0.78f, 0.74f}, 0.1f), Block(p, {0, -0.13f}, {0.62f, 0.4f}, 0.04f));
    // The days lie within the page's hole and are joined after it is cut. Of the two pegs, only
    // what rises above the page's top at 0.34 stands out.
    return Join({page, Line(q, {{0.2f, 0.42f}, {0.2f, 0.26f}}, 0.09f),
                 Block(p, {-0.14f, -0.06f}, {0.13f, 0.13f}, 0.02f), Block(p, {0.1f, -0.06f}, {0.13f, 0.13f}, 0.02f),
                 Block(p, {-0.14f, -0.23f}, {0.13f, 0.1f}, 0.02f)});
}

float ChartShape(Vector2 p) {
    // All bars stand on -0.38: a bar that grows by 0.24 needs its centre raised by half of that,
    // 0.12.
    return Join({Block(p, {-0.28f, -0.2f}, {0.18f, 0.36f}, 0.05f), Block(p, {0, -0.08f}, {0.18f, 0.6f}, 0.05f),
                 Block(p, {0.28f, 0.04f}, {0.18f, 0.84f}, 0.05f)});
}

float MailShape(Vector2 p) {
    // The line ends short of the edges, so the outline of the envelope stays closed.
    return Without(Block(p, {0, 0}, {0.86f, 0.62f}, 0.09f),
                   Line(p, {{-0.38f, 0.24f}, {0, -0.06f}, {0.38f, 0.24f}}, 0.06f));
}

float RadioShape(Vector2 p) {
    const float body = Block(p, {0, -0.1f}, {0.86f, 0.54f}, 0.09f);
    const float holes = Join({Disc(p, {-0.2f, -0.1f}, 0.15f), Block(p, {0.18f, 0.02f}, {0.3f, 0.08f}, 0.03f),
                              Disc(p, {0.1f, -0.2f}, 0.045f), Disc(p, {0.26f, -0.2f}, 0.045f)});
    // The small disc goes back into the larger hole and leaves a ring of 0.08 around it. The
    // aerial starts just inside the body, so no gap shows.
    return Join(
        {Without(body, holes), Line(p, {{-0.26f, 0.16f}, {0.26f, 0.38f}}, 0.065f), Disc(p, {-0.2f, -0.1f}, 0.07f)});
}

float CameraShape(Vector2 p) {
    const float body = Join({Block(p, {0, -0.05f}, {0.88f, 0.58f}, 0.1f), Block(p, {0, 0.22f}, {0.34f, 0.2f}, 0.06f)});
    // The inner disc is joined after the cut, or the hole would swallow it.
    return Join({Without(body, Disc(p, {0, -0.05f}, 0.2f)), Disc(p, {0, -0.05f}, 0.12f)});
}

} // namespace

IconDrawings DrawScreenIcons() {
    return {
        {Icon::Home, Flat(HomeShape)},       {Icon::Bus, Flat(BusShape)},       {Icon::Garage, Flat(GarageShape)},
        {Icon::Company, Flat(CompanyShape)}, {Icon::People, Flat(PeopleShape)}, {Icon::Driver, Flat(DriverShape)},
        {Icon::Job, Flat(JobShape)},         {Icon::Map, Flat(MapShape)},       {Icon::Pin, Flat(PinShape)},
        {Icon::Store, Flat(StoreShape)},     {Icon::Skills, Flat(SkillsShape)}, {Icon::Calendar, Flat(CalendarShape)},
        {Icon::Chart, Flat(ChartShape)},     {Icon::Mail, Flat(MailShape)},     {Icon::Radio, Flat(RadioShape)},
        {Icon::Camera, Flat(CameraShape)}};
}

} // namespace ui
