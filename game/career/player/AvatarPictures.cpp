#include "game/career/player/AvatarPictures.h"

#include "game/ui/icons/IconShapes.h"

#include <array>

using engine::Color;
using engine::SpriteShape;
using engine::Vector2;
using ui::BeardStyle;
using ui::Hairstyle;
using namespace ui::shapes;

namespace career {

// --- Portraits ---

namespace {

constexpr std::uint32_t black = 0x2A2226;
constexpr std::uint32_t brown = 0x4A3328;
constexpr std::uint32_t grey = 0xB9BCC4;

// Hair, beard, glasses, whether a woman, skin, hair's colour, headwear, shirt, ground.
constexpr std::array<ui::Sitter, 17> sitters = {{
    {Hairstyle::Cap, BeardStyle::Moustache, false, false, 0xB9794B, black, 0x2F5FA8, 0xF4EFE6, 0xFFB422},
    {Hairstyle::Long, BeardStyle::None, false, true, 0xC98A5B, black, 0, 0xF04E58, 0x7CD0C0},
    {Hairstyle::Parted, BeardStyle::None, true, false, 0xA86A40, black, 0, 0x2FBE74, 0xF6D9A8},
    {Hairstyle::Bun, BeardStyle::None, true, true, 0xB97C50, grey, 0, 0x8B5FBF, 0xBFE3F5},
    {Hairstyle::Turban, BeardStyle::Full, false, false, 0xB27347, black, 0xF04E58, 0x34406F, 0xFFD98A},
    {Hairstyle::Curly, BeardStyle::None, false, true, 0x8A5331, black, 0, 0xFFB422, 0x9ED8A6},
    {Hairstyle::Short, BeardStyle::Full, false, false, 0xC08355, brown, 0, 0x2F8CF0, 0xF7C3B0},
    {Hairstyle::Long, BeardStyle::None, true, true, 0xA96C42, brown, 0, 0x2FBE74, 0xE3C8F2},
    {Hairstyle::Bald, BeardStyle::Moustache, true, false, 0xB67A4D, grey, 0, 0x9C3F3F, 0xCFE8B8},
    {Hairstyle::Cap, BeardStyle::None, false, true, 0xCB8D60, black, 0xF04E58, 0x232B4D, 0x8FC9F2},
    {Hairstyle::Turban, BeardStyle::Moustache, true, false, 0xA4673E, black, 0x2FBE74, 0xF4EFE6, 0xF9B98F},
    {Hairstyle::Bun, BeardStyle::None, false, true, 0x95592F, black, 0, 0xF7C948, 0xF2A7B5},
    {Hairstyle::Parted, BeardStyle::Moustache, false, false, 0xBD8052, grey, 0, 0x4F6D8F, 0xFFE0A3},
    {Hairstyle::Curly, BeardStyle::Full, true, false, 0x8F5733, black, 0, 0xF04E58, 0xA9D6E5},
    {Hairstyle::Long, BeardStyle::None, false, true, 0xD19A70, 0x7A3B2E, 0, 0x2F8CF0, 0xFFCB69},
    {Hairstyle::Turban, BeardStyle::Full, true, false, 0xB0714A, black, 0xFFB422, 0x6C3FA0, 0x9BE0D0},
    {Hairstyle::Cap, BeardStyle::Full, true, false, 0xA2653C, black, 0x232B4D, 0xFFB422, 0xF04E58},
}};

} // namespace

static_assert(sitters.size() == engine::memberCount<AvatarID>);

ui::Sitter GetSitter(AvatarID id) { return sitters.at(static_cast<std::size_t>(id)); }

// --- Badges ---

namespace {

float Plate(Vector2 p) { return Disc(p, {}, 0.47f); }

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
