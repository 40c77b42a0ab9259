#include "game/career/player/AvatarPictures.h"

#include "game/ui/icons/IconShapes.h"

#include <array>

using engine::Color;
using engine::SpriteShape;
using engine::Vector2;
using namespace ui::shapes;

namespace career {

// --- Portraits ---

GAME_ENUM(Hair, int, Short, Parted, Curly, Long, Bun, Turban, Cap, Bald)
GAME_ENUM(Beard, int, None, Moustache, Full)

namespace {

struct Person {
    Hair hair;
    Beard beard;
    bool hasGlasses;
    std::uint32_t skin;
    std::uint32_t hairColor; // or that of what is worn over it
    std::uint32_t shirt;
    std::uint32_t background;
};

constexpr std::uint32_t black = 0x2A2226;
constexpr std::uint32_t brown = 0x4A3328;
constexpr std::uint32_t grey = 0xB9BCC4;

constexpr std::array<Person, 17> people = {{
    {Hair::Cap, Beard::Moustache, false, 0xB9794B, 0x2F5FA8, 0xF4EFE6, 0xFFB422},
    {Hair::Long, Beard::None, false, 0xC98A5B, black, 0xF04E58, 0x7CD0C0},
    {Hair::Parted, Beard::None, true, 0xA86A40, black, 0x2FBE74, 0xF6D9A8},
    {Hair::Bun, Beard::None, true, 0xB97C50, grey, 0x8B5FBF, 0xBFE3F5},
    {Hair::Turban, Beard::Full, false, 0xB27347, 0xF04E58, 0x34406F, 0xFFD98A},
    {Hair::Curly, Beard::None, false, 0x8A5331, black, 0xFFB422, 0x9ED8A6},
    {Hair::Short, Beard::Full, false, 0xC08355, brown, 0x2F8CF0, 0xF7C3B0},
    {Hair::Long, Beard::None, true, 0xA96C42, brown, 0x2FBE74, 0xE3C8F2},
    {Hair::Bald, Beard::Moustache, true, 0xB67A4D, grey, 0x9C3F3F, 0xCFE8B8},
    {Hair::Cap, Beard::None, false, 0xCB8D60, 0xF04E58, 0x232B4D, 0x8FC9F2},
    {Hair::Turban, Beard::Moustache, true, 0xA4673E, 0x2FBE74, 0xF4EFE6, 0xF9B98F},
    {Hair::Bun, Beard::None, false, 0x95592F, black, 0xF7C948, 0xF2A7B5},
    {Hair::Parted, Beard::Moustache, false, 0xBD8052, grey, 0x4F6D8F, 0xFFE0A3},
    {Hair::Curly, Beard::Full, true, 0x8F5733, black, 0xF04E58, 0xA9D6E5},
    {Hair::Long, Beard::None, false, 0xD19A70, 0x7A3B2E, 0x2F8CF0, 0xFFCB69},
    {Hair::Turban, Beard::Full, true, 0xB0714A, 0xFFB422, 0x6C3FA0, 0x9BE0D0},
    {Hair::Cap, Beard::Full, true, 0xA2653C, 0x232B4D, 0xFFB422, 0xF04E58},
}};

float Plate(Vector2 p) { return Disc(p, {}, 0.47f); }
float Head(Vector2 p) { return Block(p, {0, 0.03f}, {0.36f, 0.44f}, 0.17f); }

// What lies behind the head, and what lies over it.
float HairBehind(Vector2 p, Hair hair) {
    switch (hair) {
    case Hair::Long:
        return Common(Block(p, {0, -0.03f}, {0.54f, 0.62f}, 0.2f), Plate(p));
    case Hair::Bun:
        return Join({Disc(p, {0, 0.34f}, 0.1f), Block(p, {0, 0.1f}, {0.44f, 0.4f}, 0.19f)});
    case Hair::Curly:
        return Join({Disc(p, {0, 0.2f}, 0.2f), Disc(Mirrored(p), {0.17f, 0.14f}, 0.13f),
                     Disc(Mirrored(p), {0.21f, 0.0f}, 0.1f)});
    default:
        return 1.0f;
    }
}

float HairInFront(Vector2 p, Hair hair) {
    const float crown = Block(p, {0, 0.09f}, {0.42f, 0.4f}, 0.18f);
    switch (hair) {
    case Hair::Short:
    case Hair::Bun:
        return Common(crown, 0.15f - p.y);
    case Hair::Curly:
        return Common(crown, 0.17f - p.y);
    case Hair::Parted:
    case Hair::Long:
        return Without(crown, Disc(p, {0.07f, -0.08f}, 0.25f));
    case Hair::Turban:
        return Join({Common(Disc(p, {0, 0.16f}, 0.27f), 0.11f - p.y), Block(p, {0, 0.14f}, {0.5f, 0.1f}, 0.05f)});
    case Hair::Cap:
        return Join({Common(Disc(p, {0, 0.15f}, 0.23f), 0.15f - p.y), Block(p, {0.06f, 0.14f}, {0.5f, 0.06f}, 0.03f)});
    case Hair::Bald:
        return Common(Common(crown, 0.12f - p.y), 0.175f - Mirrored(p).x);
    }
    return 1.0f;
}

float BeardShape(Vector2 p, Beard beard) {
    const Vector2 q = Mirrored(p);
    const float moustache = Line(q, {{0, -0.065f}, {0.07f, -0.075f}, {0.1f, -0.06f}}, 0.045f);
    if (beard == Beard::Moustache) {
        return moustache;
    }
    const float jaw = Common(Head(p) - 0.015f, p.y + 0.045f);
    return Without(jaw, Block(p, {0, -0.1f}, {0.12f, 0.03f}, 0.015f));
}

} // namespace

std::vector<SpriteShape> DrawPortrait(AvatarID id) {
    const Person person = people.at(static_cast<std::size_t>(id));
    std::vector<SpriteShape> picture;
    const auto add = [&picture](std::uint32_t rgb, engine::DistanceFormula formula) {
        picture.push_back({std::move(formula), Color::FromHex(rgb), Color::FromHex(rgb)});
    };
    add(person.background, Plate);
    add(person.hairColor, [person](Vector2 p) { return HairBehind(p, person.hair); });
    add(person.shirt, [](Vector2 p) { return Common(Block(p, {0, -0.46f}, {0.66f, 0.36f}, 0.16f), Plate(p)); });
    add(person.skin, [](Vector2 p) {
        return Join({Head(p), Block(p, {0, -0.24f}, {0.16f, 0.18f}, 0.07f), Disc(Mirrored(p), {0.19f, 0.02f}, 0.045f)});
    });
    if (person.beard != Beard::None) {
        const std::uint32_t color = person.hair == Hair::Turban || person.hair == Hair::Cap ? black : person.hairColor;
        add(color, [person](Vector2 p) { return BeardShape(p, person.beard); });
    }
    add(person.hairColor, [person](Vector2 p) { return HairInFront(p, person.hair); });
    add(black, [person](Vector2 p) {
        const Vector2 q = Mirrored(p);
        const float eyes = Disc(q, {0.08f, 0.035f}, 0.024f);
        const float mouth = Arc(p, {0, -0.06f}, 0.06f, 0.018f, 130.0f, 230.0f);
        const float glasses = Join({Ring(q, {0.085f, 0.035f}, 0.062f, 0.016f), Block(p, {0, 0.04f}, {0.05f, 0.016f})});
        return Join({eyes, person.beard == Beard::Full ? 1.0f : mouth, person.hasGlasses ? glasses : 1.0f});
    });
    return picture;
}

// --- Badges ---

namespace {

float Wheel(Vector2 p) {
    const float spokes = Join({Line(p, {{0, -0.2f}, {0, 0.2f}}, 0.05f), Line(p, {{-0.2f, 0}, {0.2f, 0}}, 0.05f)});
    return Join({Ring(p, {}, 0.22f, 0.07f), spokes, Disc(p, {}, 0.08f)});
}

float Mountains(Vector2 p) {
    return Join({Polygon(p, {{-0.3f, -0.16f}, {-0.08f, 0.2f}, {0.14f, -0.16f}}, 0.02f),
                 Polygon(p, {{-0.02f, -0.16f}, {0.15f, 0.08f}, {0.32f, -0.16f}}, 0.02f)});
}

float Road(Vector2 p) {
    const float road = Polygon(p, {{-0.25f, -0.26f}, {-0.06f, 0.26f}, {0.06f, 0.26f}, {0.25f, -0.26f}}, 0.02f);
    const float line = Join({Block(p, {0, -0.17f}, {0.05f, 0.12f}), Block(p, {0, 0.03f}, {0.04f, 0.1f}),
                             Block(p, {0, 0.18f}, {0.03f, 0.07f})});
    return Without(road, line);
}

float Wings(Vector2 p) {
    const Vector2 q = Mirrored(p);
    return Join({Disc(p, {}, 0.09f), Line(q, {{0.12f, 0.08f}, {0.31f, 0.13f}}, 0.06f),
                 Line(q, {{0.13f, 0.0f}, {0.27f, 0.02f}}, 0.06f), Line(q, {{0.12f, -0.08f}, {0.22f, -0.08f}}, 0.06f)});
}

// A flower, a star or a sun, by the number of its points.
float Blossom(Vector2 p, int points) { return Without(Star(p, {}, points, 0.29f, 0.15f, 0.02f), Disc(p, {}, 0.06f)); }

constexpr std::array<std::uint32_t, 6> plates = {0xF04E58, 0x2F8CF0, 0x2FBE74, 0x34406F, 0x8B5FBF, 0xE07A1F};

} // namespace

std::vector<SpriteShape> DrawCompanyBadge(AvatarID id) {
    constexpr std::array emblems = {Wheel, Mountains, Road, Wings};
    const auto number = static_cast<std::size_t>(id);
    const Color plate = Color::FromHex(plates[number % plates.size()]);
    const Color emblem = number % 2 == 0 ? Color::FromHex(0xFFFBF5) : Color::FromHex(0xFFD98A);
    const auto drawEmblem = [number, emblems](Vector2 p) {
        // Every other badge has a blossom, with one more point each time.
        return number % 2 == 0 ? Blossom(p, 5 + static_cast<int>(number) / 2) : emblems[number / 2 % emblems.size()](p);
    };
    const auto drawRim = [](Vector2 p) { return Ring(p, {}, 0.4f, 0.025f); };
    return {{Plate, plate, plate}, {drawRim, emblem, emblem}, {drawEmblem, emblem, emblem}};
}

} // namespace career
