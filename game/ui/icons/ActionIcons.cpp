// What buttons do.

#include "game/ui/icons/IconDrawings.h"
#include "game/ui/icons/IconShapes.h"

namespace ui {

using namespace engine;
using namespace shapes;

namespace {

// Widths are whole, not halves, in units in which the shapes reach about 0.4 from the icon's
// middle.
constexpr float thick = 0.12f; // of lines
constexpr float thin = 0.08f;

// Pointing up.
float ChevronShape(Vector2 p) { return Line(p, {{-0.3f, -0.15f}, {0, 0.15f}, {0.3f, -0.15f}}, 0.14f); }

// Takes a point measured from the middle, with y upwards, and returns a value that is below zero
// inside the shape. The shaft ends at 0.32, within the stroke of the head, so that no gap shows
// under the tip.
float ArrowShape(Vector2 p) {
    return Join(
        {Line(p, {{-0.27f, 0.07f}, {0, 0.34f}, {0.27f, 0.07f}}, 0.13f), Line(p, {{0, 0.32f}, {0, -0.34f}}, 0.13f)});
}

float CloseShape(Vector2 p) {
    return Join(
        {Line(p, {{-0.26f, -0.26f}, {0.26f, 0.26f}}, 0.14f), Line(p, {{-0.26f, 0.26f}, {0.26f, -0.26f}}, 0.14f)});
}

float CheckShape(Vector2 p) { return Line(p, {{-0.32f, -0.01f}, {-0.09f, -0.23f}, {0.32f, 0.22f}}, 0.14f); }

float MinusShape(Vector2 p) { return Line(p, {{-0.3f, 0}, {0.3f, 0}}, 0.15f); }

// The upright has the length and width of MinusShape; whoever changes one must change the other.
float PlusShape(Vector2 p) { return Join({MinusShape(p), Line(p, {{0, -0.3f}, {0, 0.3f}}, 0.15f)}); }

float MenuShape(Vector2 p) {
    // Rows 0.24 apart and 0.12 thick leave gaps as wide as the bars.
    return Join({Line(p, {{-0.3f, 0.24f}, {0.3f, 0.24f}}, thick), Line(p, {{-0.3f, 0}, {0.3f, 0}}, thick),
                 Line(p, {{-0.3f, -0.24f}, {0.3f, -0.24f}}, thick)});
}

float SettingsShape(Vector2 p) {
    float wheel = Disc(p, {}, 0.31f);
    // Four bars through the middle make eight teeth, since both ends stick out: 0.43 against the
    // disc's 0.31.
    for (int i = 0; i < 4; ++i) {
        wheel = std::min(wheel, Block(Turned(p, 45.0f * static_cast<float>(i)), {}, {0.18f, 0.86f}, 0.05f));
    }
    // Cut last, as the bars cross the middle and would fill the hole.
    return Without(wheel, Disc(p, {}, 0.14f));
}

float SearchShape(Vector2 p) {
    // The handle begins at 0.14, just inside the ring's outer edge, which is at about 0.146 on
    // that diagonal.
    return Join({Ring(p, {-0.07f, 0.07f}, 0.25f, 0.11f), Line(p, {{0.14f, -0.14f}, {0.35f, -0.35f}}, 0.14f)});
}

float EditShape(Vector2 p) {
    // Drawn upright and turned as a whole. Gaps of about 0.05 keep the end, the shaft and the tip
    // apart.
    const Vector2 q = Turned(p, 45.0f);
    return Join({Block(q, {0, 0.35f}, {0.2f, 0.13f}, 0.04f), Block(q, {0, 0.03f}, {0.2f, 0.4f}),
                 Polygon(q, {{-0.1f, -0.22f}, {0.1f, -0.22f}, {0, -0.45f}})});
}

float RefreshShape(Vector2 p) {
    // Degrees run clockwise from the top. The arc leaves 80 of them open, and the triangle sits on
    // its end at 340, pointing into the gap.
    return Join({Arc(p, {}, 0.29f, 0.11f, 60.0f, 340.0f),
                 Polygon(p, {{-0.14f, 0.12f}, {-0.14f, 0.43f}, {0.1f, 0.28f}}, 0.02f)});
}

float PlayShape(Vector2 p) { return Polygon(p, {{-0.22f, -0.3f}, {-0.22f, 0.3f}, {0.32f, 0}}, 0.06f); }

// Mirrored folds the left half onto the right, so one block from 0.07 to 0.27 makes both bars.
float PauseShape(Vector2 p) { return Block(Mirrored(p), {0.17f, 0}, {0.2f, 0.68f}, 0.06f); }

float LockBody(Vector2 p) {
    const float keyhole = Join({Disc(p, {0, -0.11f}, 0.065f), Block(p, {0, -0.2f}, {0.05f, 0.14f}, 0.02f)});
    return Without(Block(p, {0, -0.15f}, {0.66f, 0.5f}, 0.09f), keyhole);
}

float LockShape(Vector2 p) {
    // 0.16 - p.y is below zero above that height, so only the ring's upper half is left. The legs
    // reach from 0.17 down to 0.03, into the body, whose top is at 0.1.
    const float bow =
        Join({Common(Ring(p, {0, 0.16f}, 0.18f, 0.1f), 0.16f - p.y), Block(Mirrored(p), {0.18f, 0.1f}, {0.1f, 0.14f})});
    return Join({LockBody(p), bow});
}

float UnlockShape(Vector2 p) {
    const Vector2 q = p - Vector2{0, 0.06f};
    // The bow is raised by 0.06 and has a left leg only. That one is placed by p and is longer,
    // from 0.04 to 0.24, to meet both the body and the raised bow.
    const float bow =
        Join({Common(Ring(q, {0, 0.16f}, 0.18f, 0.1f), 0.16f - q.y), Block(p, {-0.18f, 0.14f}, {0.1f, 0.2f})});
    return Join({LockBody(p), bow});
}

// Here sign is the finished value of the inner shape at the same point, not a position.
float InRing(Vector2 p, float sign) { return Join({Ring(p, {}, 0.38f, 0.09f), sign}); }

float InfoShape(Vector2 p) {
    return InRing(p, Join({Disc(p, {0, 0.17f}, 0.065f), Line(p, {{0, 0.02f}, {0, -0.18f}}, 0.1f)}));
}

float HelpShape(Vector2 p) {
    return InRing(p, Join({Arc(p, {0, 0.1f}, 0.105f, 0.08f, -90.0f, 125.0f),
                           Line(p, {{0.07f, 0.03f}, {0, -0.07f}}, 0.08f), Disc(p, {0, -0.2f}, 0.055f)}));
}

float WarningShape(Vector2 p) {
    const float triangle = Polygon(p, {{-0.36f, -0.28f}, {0, 0.33f}, {0.36f, -0.28f}}, 0.08f);
    // The mark is cut out, because joined to the filled triangle it would not show.
    return Without(triangle, Join({Line(p, {{0, 0.13f}, {0, -0.06f}}, 0.09f), Disc(p, {0, -0.22f}, 0.055f)}));
}

float SpeakerShape(Vector2 p) {
    // Stays in the left half, so that SoundShape and MuteShape have the right one for their waves
    // and cross.
    return Join({Block(p, {-0.31f, 0}, {0.2f, 0.28f}, 0.04f),
                 Polygon(p, {{-0.28f, 0.1f}, {-0.06f, 0.3f}, {-0.06f, -0.3f}, {-0.28f, -0.1f}}, 0.03f)});
}

float SoundShape(Vector2 p) {
    return Join(
        {SpeakerShape(p), Arc(p, {0, 0}, 0.16f, thin, 45.0f, 135.0f), Arc(p, {0, 0}, 0.34f, thin, 45.0f, 135.0f)});
}

float MuteShape(Vector2 p) {
    return Join({SpeakerShape(p), Line(p, {{0.12f, 0.13f}, {0.38f, -0.13f}}, 0.09f),
                 Line(p, {{0.12f, -0.13f}, {0.38f, 0.13f}}, 0.09f)});
}

float ShareShape(Vector2 p) {
    return Join({Disc(p, {-0.26f, 0}, 0.13f), Disc(p, {0.24f, 0.27f}, 0.13f), Disc(p, {0.24f, -0.27f}, 0.13f),
                 Line(p, {{0.24f, 0.27f}, {-0.26f, 0}, {0.24f, -0.27f}}, 0.07f)});
}

float TrashShape(Vector2 p) {
    const float can = Polygon(p, {{-0.27f, 0.14f}, {0.27f, 0.14f}, {0.22f, -0.36f}, {-0.22f, -0.36f}}, 0.04f);
    const float stripes = Join({Line(Mirrored(p), {{0.1f, 0.03f}, {0.09f, -0.25f}}, 0.055f)});
    return Join({Without(can, stripes), Block(p, {0, 0.27f}, {0.74f, 0.09f}, 0.04f),
                 Block(p, {0, 0.34f}, {0.26f, 0.12f}, 0.04f)});
}

float EyeShape(Vector2 p) {
    // Two large discs, shifted up and down by 0.26, share a lens that is 0.54 high and about 0.92
    // wide.
    const float lid = Common(Disc(p, {0, -0.26f}, 0.53f), Disc(p, {0, 0.26f}, 0.53f));
    // The pupil is joined after the cut, which leaves a ring 0.07 wide open around it.
    return Join({Without(lid, Disc(p, {}, 0.17f)), Disc(p, {}, 0.1f)});
}

} // namespace

IconDrawings DrawActionIcons() {
    // Arrow and chevron are both drawn pointing up and turned to opposite sides here. Ad shares
    // the drawing of Play.
    return {{Icon::Back, Flat([](Vector2 p) { return ArrowShape(Turned(p, -90.0f)); })},
            {Icon::Forward, Flat([](Vector2 p) { return ChevronShape(Turned(p, 90.0f)); })},
            {Icon::Up, Flat(ChevronShape)},
            {Icon::Down, Flat([](Vector2 p) { return ChevronShape(Turned(p, 180.0f)); })},
            {Icon::Close, Flat(CloseShape)},
            {Icon::Check, Flat(CheckShape)},
            {Icon::Plus, Flat(PlusShape)},
            {Icon::Minus, Flat(MinusShape)},
            {Icon::Menu, Flat(MenuShape)},
            {Icon::Settings, Flat(SettingsShape)},
            {Icon::Search, Flat(SearchShape)},
            {Icon::Edit, Flat(EditShape)},
            {Icon::Refresh, Flat(RefreshShape)},
            {Icon::Play, Flat(PlayShape)},
            {Icon::Ad, Flat(PlayShape)},
            {Icon::Pause, Flat(PauseShape)},
            {Icon::Lock, Flat(LockShape)},
            {Icon::Unlock, Flat(UnlockShape)},
            {Icon::Info, Flat(InfoShape)},
            {Icon::Help, Flat(HelpShape)},
            {Icon::Warning, Flat(WarningShape)},
            {Icon::Sound, Flat(SoundShape)},
            {Icon::Mute, Flat(MuteShape)},
            {Icon::Share, Flat(ShareShape)},
            {Icon::Trash, Flat(TrashShape)},
            {Icon::Eye, Flat(EyeShape)}};
}

} // namespace ui
