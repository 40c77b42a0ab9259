// A temple of the west, the centre, the north or the east: a tower that curves to its top, behind a porch.

#include "game/world/builders/HouseParts.h"

namespace world {

using engine::Color;
using engine::Vector2;
using engine::Vector3;

namespace {

struct SpireLook {
    std::uint32_t stone, ribs;
    float height;              // of the tower, metres
    float fullness;            // how long it stays wide
    bool hasSmallOnes = false; // on its shoulders
};

SpireLook GetLook(HouseStyle style) {
    switch (style) {
    case HouseStyle::Tiled:
        return {0xF6F0E2, 0xE8963C, 8.6f, 1.5f, true};
    case HouseStyle::Sandstone:
        return {0xE0B078, 0xC88E58, 9.6f, 2.0f, true};
    case HouseStyle::Shuttered:
        return {0xC87850, 0xE8D0A8, 8.4f, 3.4f};
    default:
        return {0xF4ECE0, 0xD0603C, 9.2f, 2.2f};
    }
}

Color Stone(std::uint32_t paint) { return Coat(Surface::Plaster, Color::FromHex(paint)); }

// A ribbed stone, a golden pot and a flag.
void AddCrown(Mason& mason, Vector3 foot, float reach, const SpireLook& look) {
    const Vector2 stone[] = {{reach * 0.8f, 0.0f},
                             {reach * 1.25f, reach * 0.25f},
                             {reach * 1.25f, reach * 0.45f},
                             {reach * 0.7f, reach * 0.7f}};
    const Vector2 pot[] = {{0.0f, 0.0f},
                           {reach * 0.5f, reach * 0.2f},
                           {reach * 0.2f, reach * 0.6f},
                           {reach * 0.3f, reach * 0.8f},
                           {0.0f, reach * 1.6f}};
    mason.AddLathe(foot, stone, Stone(look.ribs), Detail::Far);
    mason.AddLathe(foot + Vector3{0, reach * 0.7f, 0}, pot, Coat(Surface::Metal, Color::FromHex(0xE8B23A)),
                   Detail::Far);
}

// One course on the other, with a rib up the middle of each side.
void AddSpire(Mason& mason, Vector3 foot, float width, float height, const SpireLook& look) {
    constexpr int courses = 12;
    constexpr float top = 0.26f; // of its width
    const float step = height / courses;
    for (int i = 0; i < courses; ++i) {
        const float done = static_cast<float>(i) / courses;
        const float size = width * (1 - (1 - top) * std::pow(done, look.fullness));
        const Vector3 middle = foot + Vector3{0, (static_cast<float>(i) + 0.5f) * step, 0};
        mason.AddBox(middle, {size, step, size}, Stone(look.stone), Detail::Far);
        const float rib = size + 0.07f * width;
        mason.AddBox(middle, {size * 0.42f, step * 0.8f, rib}, Stone(look.ribs));
        mason.AddBox(middle, {rib, step * 0.8f, size * 0.42f}, Stone(look.ribs));
    }
    AddCrown(mason, foot + Vector3{0, height, 0}, width * top * 0.5f, look);
}

void AddPorch(Mason& mason, Vector3 foot, float width, float depth, float height, const SpireLook& look) {
    for (const float x : {-0.44f, -0.15f, 0.15f, 0.44f}) {
        for (const float z : {-0.1f, 0.42f}) {
            mason.AddBox(foot + Vector3{x * width, height * 0.5f, z * depth}, {0.34f, height, 0.34f}, Stone(look.stone),
                         Detail::Far, engine::BoxSides::around);
        }
    }
    constexpr int steps = 5;
    for (int i = 0; i < steps; ++i) {
        const float size = 1 - 0.19f * static_cast<float>(i);
        mason.AddBox(foot + Vector3{0, height + 0.2f + 0.4f * static_cast<float>(i), 0},
                     {(width + 0.5f) * size, 0.4f, (depth + 0.3f) * size}, Stone(i % 2 == 0 ? look.ribs : look.stone),
                     Detail::Far);
    }
    AddCrown(mason, foot + Vector3{0, height + 0.4f * steps, 0}, 0.4f, look);
}

} // namespace

void BuildSpireTemple(Mason& mason, HouseStyle style) {
    constexpr float plinth = 0.9f, hall = 3.9f, width = 5.0f, porch = 3.2f; // metres
    const SpireLook look = GetLook(style);
    const Vector3 shrine{0, plinth, -1.6f};
    const Vector3 front{0, plinth, shrine.z + (width + porch) * 0.5f};
    mason.AddBox({0, (plinth - footing) * 0.5f, 0}, {width + 1.4f, plinth + footing, width + porch + 1.0f},
                 Coat(Surface::Concrete, Color::FromHex(look.stone)), Detail::Far);
    for (int i = 0; i < 3; ++i) {
        const float height = plinth * static_cast<float>(3 - i) / 4;
        mason.AddBox({0, height * 0.5f, (width + porch + 1.0f) * 0.5f + 0.3f * (static_cast<float>(i) + 0.5f)},
                     {2.6f, height, 0.3f}, Coat(Surface::Concrete, Color::FromHex(look.stone)));
    }
    mason.AddBox(shrine + Vector3{0, hall * 0.5f, 0}, {width, hall, width}, Stone(look.stone), Detail::Far);
    for (const float height : {0.25f, hall * 0.55f, hall - 0.2f}) { // bands
        mason.AddBox(shrine + Vector3{0, height, 0}, {width + 0.3f, 0.3f, width + 0.3f}, Stone(look.ribs));
    }
    mason.AddBox(shrine + Vector3{0, 1.35f, width * 0.5f + 0.1f}, {1.7f, 2.7f, 0.3f},
                 Coat(Surface::Wood, Color::FromHex(0x6A3A20)));
    AddSpire(mason, shrine + Vector3{0, hall, 0}, width * 0.92f, look.height, look);
    if (look.hasSmallOnes) {
        for (const float x : {-1.0f, 1.0f}) {
            for (const float z : {-1.0f, 1.0f}) {
                AddSpire(mason, shrine + Vector3{x * width * 0.4f, hall, z * width * 0.4f}, width * 0.3f,
                         look.height * 0.42f, look);
            }
        }
    }
    AddPorch(mason, front, width * 0.9f, porch, 3.0f, look);
    mason.AddCollider({0, 4, 0}, {width + 1.4f, 8, width + porch + 1.0f});
}

} // namespace world
