// Money, gems and what else can be earned.

#include "game/ui/icons/IconDrawings.h"
#include "game/ui/icons/IconShapes.h"

#include <array>

namespace ui {

using namespace engine;
using namespace shapes;

namespace {

// Builds each reward icon as a list of layers, from the back to the front, each with a formula and
// its colours. Later layers cover earlier ones, so their order matters: rims and shadows come
// first, highlights last. Star, crown and ticket are single white shapes instead, in which details
// have to be cut out as holes. DrawRewardIcons gathers them all under their icons.
constexpr Color gold = Color::FromHex(0xFFC93C);
constexpr Color darkGold = Color::FromHex(0xF09A1A);
constexpr Color deepGold = Color::FromHex(0xB86A0C);
constexpr Color paleGold = Color::FromHex(0xFFE9A0);

float Rupee(Vector2 p, float scale) {
    // The point is divided by the scale and the distance multiplied by it, so that the result
    // stays in the icon's units. At 0.46, strokes of 0.13 come out about 0.06 wide.
    const Vector2 q = p * (1.0f / scale);
    const float width = 0.13f;
    return scale *
           Join({Line(q, {{-0.3f, 0.4f}, {0.3f, 0.4f}}, width), Line(q, {{-0.3f, 0.18f}, {0.3f, 0.18f}}, width),
                 Arc(q, {-0.08f, 0.18f}, 0.22f, width, 0.0f, 180.0f), Line(q, {{-0.3f, 0.4f}, {-0.08f, 0.4f}}, width),
                 Line(q, {{-0.3f, -0.04f}, {-0.08f, -0.04f}}, width),
                 Line(q, {{-0.26f, -0.04f}, {0.16f, -0.44f}}, width)});
}

std::vector<SpriteShape> DrawCash() {
    // The dark disc reaches down to -0.48 and the gold one only to -0.42, which leaves a rim of
    // 0.06 below and none at the top.
    return {{[](Vector2 p) { return Disc(p, {0, -0.02f}, 0.46f); }, deepGold, deepGold},
            {[](Vector2 p) { return Disc(p, {0, 0.02f}, 0.44f); }, gold, darkGold},
            {[](Vector2 p) { return Ring(p, {0, 0.02f}, 0.345f, 0.045f); }, paleGold, gold},
            {[](Vector2 p) { return Rupee(p - Vector2{0.01f, 0.02f}, 0.46f); }, deepGold, deepGold}};
}

std::vector<SpriteShape> DrawGem() {
    const auto body = [](Vector2 p) {
        return Polygon(p, {{-0.27f, 0.33f}, {0.27f, 0.33f}, {0.43f, 0.1f}, {0, -0.4f}, {-0.43f, 0.1f}}, 0.03f);
    };
    // Only the body is rounded, by 0.03. Its top edge therefore lies at 0.36, above the facets'
    // 0.33, and a thin rim stays visible around them.
    return {{body, Color::FromHex(0x5EE6F5), Color::FromHex(0x1278D8)},
            {[](Vector2 p) { return Polygon(p, {{-0.18f, 0.1f}, {0.18f, 0.1f}, {0, -0.38f}}); },
             Color::FromHex(0x8DF2FC), Color::FromHex(0x2C9BE8)},
            {[](Vector2 p) { return Polygon(p, {{-0.25f, 0.33f}, {0.0f, 0.33f}, {-0.18f, 0.12f}}); },
             Color::FromHex(0xD9FDFF), Color::FromHex(0xA6F4FB)},
            {[](Vector2 p) { return Polygon(p, {{0.04f, 0.33f}, {0.25f, 0.33f}, {0.2f, 0.13f}}); },
             Color::FromHex(0xA9F5FC), Color::FromHex(0x7DEAF7)}};
}

float KeyShape(Vector2 p) {
    // Drawn upright and turned as a whole, so the bow ends up at the top right. The parts overlap:
    // the shaft reaches up to 0.09, the bow down to 0.04.
    const Vector2 q = Turned(p, 45.0f);
    const float bow = Without(Disc(q, {0, 0.24f}, 0.2f), Disc(q, {0, 0.27f}, 0.07f));
    return Join({bow, Block(q, {0, -0.16f}, {0.12f, 0.5f}, 0.04f), Block(q, {0.1f, -0.34f}, {0.18f, 0.09f}, 0.03f),
                 Block(q, {0.08f, -0.19f}, {0.14f, 0.09f}, 0.03f)});
}

std::vector<SpriteShape> DrawKey() {
    // Adding to the point moves the shape the other way, so this dark copy lies 0.03 lower and
    // shows as an edge beneath the gold one.
    return {{[](Vector2 p) { return KeyShape(p + Vector2{0, 0.03f}); }, deepGold, deepGold},
            {KeyShape, gold, darkGold}};
}

std::vector<SpriteShape> DrawTrophy() {
    const auto handles = [](Vector2 p) { return Ring(Mirrored(p), {0.26f, 0.2f}, 0.13f, 0.07f); };
    const auto cup = [](Vector2 p) {
        // The disc is cut off level at 0.38. The block is as wide as the disc, 0.58, and turns its
        // upper part into straight walls.
        return Join({Common(Disc(p, {0, 0.12f}, 0.29f), p.y - 0.38f), Block(p, {0, 0.28f}, {0.58f, 0.2f}, 0.04f)});
    };
    return {{handles, darkGold, deepGold},
            {[](Vector2 p) {
                 // The stem ends at -0.08, above the cup's lowest point at -0.17; the cup is
                 // painted later and hides the joint.
                 return Join({Block(p, {0, -0.2f}, {0.1f, 0.24f}), Block(p, {0, -0.37f}, {0.42f, 0.13f}, 0.04f)});
             },
             darkGold, deepGold},
            {cup, gold, darkGold},
            {[](Vector2 p) { return Star(p, {0, 0.16f}, 5, 0.15f, 0.07f, 0.01f); }, paleGold, paleGold}};
}

std::vector<SpriteShape> DrawGift() {
    const Color ribbon = Color::FromHex(0xFFD34E);
    return {{[](Vector2 p) { return Block(p, {0, -0.17f}, {0.68f, 0.48f}, 0.05f); }, Color::FromHex(0xE5484D),
             Color::FromHex(0xB92A38)},
            {[](Vector2 p) { return Block(p, {0, 0.12f}, {0.82f, 0.2f}, 0.05f); }, Color::FromHex(0xFF6B62),
             Color::FromHex(0xE5484D)},
            {[](Vector2 p) {
                 const Vector2 q = Mirrored(p);
                 // The mirrored point makes two loops out of one ring. They reach down to about
                 // 0.18, below the lid's top at 0.22, so the bow touches it.
                 return Join({Block(p, {0, -0.09f}, {0.14f, 0.62f}),
                              Ring(Turned(q, 30.0f, {0.14f, 0.31f}), {0.14f, 0.31f}, 0.1f, 0.065f)});
             },
             ribbon, darkGold}};
}

// Two lower tips reach only 0.34 down while the top one reaches 0.42 up; the shift by -0.03 evens
// that out.
float StarShape(Vector2 p) { return Star(p, {0, -0.03f}, 5, 0.42f, 0.2f, 0.045f); }

float CrownShape(Vector2 p) {
    const Vector2 q = Mirrored(p);
    return Join({Polygon(p,
                         {{-0.34f, -0.2f},
                          {0.34f, -0.2f},
                          {0.41f, 0.2f},
                          {0.18f, 0.04f},
                          {0, 0.32f},
                          {-0.18f, 0.04f},
                          {-0.41f, 0.2f}},
                         0.02f),
                 Block(p, {0, -0.32f}, {0.72f, 0.1f}, 0.03f), Disc(q, {0.41f, 0.24f}, 0.06f),
                 Disc(p, {0, 0.36f}, 0.06f)});
}

float TicketShape(Vector2 p) {
    const Vector2 q = Turned(p, 20.0f);
    // Mirrored after turning, so that the notches follow the tilted paper. Their centres lie on
    // its short edges, 0.45 from the middle, and half of each disc bites in.
    const float paper = Without(Block(q, {0, 0}, {0.9f, 0.52f}, 0.06f), Disc(Mirrored(q), {0.45f, 0}, 0.1f));
    return Without(paper, Join({Block(q, {0.14f, 0.15f}, {0.045f, 0.09f}), Block(q, {0.14f, 0}, {0.045f, 0.09f}),
                                Block(q, {0.14f, -0.15f}, {0.045f, 0.09f})}));
}

// The wheel of luck: its fields in the rewards' colours.
std::vector<SpriteShape> DrawWheel() {
    constexpr std::array fields{Color::FromHex(0xF25C54), Color::FromHex(0xFFB627), Color::FromHex(0x3FB968),
                                Color::FromHex(0x2CA6E8), Color::FromHex(0x4C63D2), Color::FromHex(0xB65CD9)};
    // Six fields give 60 degrees each. The wedge below has fixed corners that span about 59.5
    // degrees, so another number of colours needs other corners too.
    constexpr float width = 360.0f / fields.size();
    std::vector<SpriteShape> shapes{{[](Vector2 p) { return Disc(p, {}, 0.46f); }, Color::White(), Color::White()}};
    for (size_t i = 0; i < fields.size(); ++i) {
        // The turn is copied, as the formula is called after the loop has moved on. Field 0 is
        // centred on the top, field 1 at 60 degrees clockwise.
        const auto field = [turn = width * i](Vector2 p) {
            const float wedge = Polygon(Turned(p, turn), {{0, 0}, {-0.4f, 0.7f}, {0.4f, 0.7f}});
            // The 0.008 shrinks each wedge, so about 0.016 of the white disc shows between
            // neighbours. The circle cuts off the wedge's far side at 0.7.
            return Common(Disc(p, {}, 0.4f), wedge + 0.008f);
        };
        shapes.push_back({field, fields[i], fields[i]});
    }
    shapes.push_back({[](Vector2 p) { return Disc(p, {}, 0.1f); }, Color::White(), Color::White()});
    return shapes;
}

} // namespace

// Each icon may stand here once: a map keeps the first entry for a key and silently drops later
// ones.
IconDrawings DrawRewardIcons() {
    return {{Icon::Cash, DrawCash()},        {Icon::Gem, DrawGem()},
            {Icon::Key, DrawKey()},          {Icon::Trophy, DrawTrophy()},
            {Icon::Gift, DrawGift()},        {Icon::Star, Flat(StarShape)},
            {Icon::Crown, Flat(CrownShape)}, {Icon::Ticket, Flat(TicketShape)},
            {Icon::Wheel, DrawWheel()}};
}

} // namespace ui
