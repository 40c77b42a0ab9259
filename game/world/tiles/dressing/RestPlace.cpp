#include "game/world/tiles/dressing/RestPlace.h"

#include "game/world/builders/HouseParts.h"
#include "game/world/builders/PropParts.h"

namespace world {

using engine::Color;
using engine::Vector2;

static const Color white = Coat(Surface::Plaster, Color::FromHex(0xF1F0EA));
static const Color blue = Coat(Surface::Metal, Color::FromHex(0x2D6FB4));
static const Color wood = Coat(Surface::Wood, Color::FromHex(0xB98A5A));

Model BuildTeaStall() {
    constexpr float half = 1.3f, depth = 1.3f;
    static const Color red = Coat(Surface::Metal, Color::FromHex(0xC23A2E));
    static const Color cream = Coat(Surface::Metal, Color::FromHex(0xF6EBD0));
    Mason mason;
    mason.AddBox({0, 0.5f, 0}, {2 * half, 1.0f, 0.5f}, wood, Detail::Far, engine::BoxSides::standing);
    mason.AddBox({0, 1.02f, 0}, {2 * half + 0.1f, 0.05f, 0.62f}, steel);
    mason.AddBox({0, 1.25f, -depth - 0.08f}, {2 * half, 2.5f, 0.08f}, red, Detail::Far);
    mason.AddBox({0, 0.3f, -depth - 0.1f}, {2 * half + 0.04f, 0.6f, 0.1f}, cream, Detail::Far);
    constexpr float shelves = 1.15f, lowest = 0.9f, highest = 2.35f, face = -depth - 0.03f;
    mason.AddSheet(
        {{shelves, lowest, face}, {shelves, highest, face}, {-shelves, highest, face}, {-shelves, lowest, face}},
        Coat(Surface::TeaStall));
    for (const float side : {-half, half}) {
        mason.AddBox({side, 0.5f, -depth * 0.5f}, {0.05f, 1.0f, depth}, red, Detail::Far);
    }
    for (const float x : {-half, half}) {
        for (const float z : {-depth, 0.2f}) {
            AddRod(mason, {x, 0, z}, {x, 2.6f, z}, 0.035f, steel);
        }
    }
    constexpr int stripes = 8;
    for (int i = 0; i < stripes; ++i) { // the awning
        const float left = -half - 0.15f + (2 * half + 0.3f) * static_cast<float>(i) / stripes;
        const float right = left + (2 * half + 0.3f) / stripes;
        mason.AddSheet(
            {{right, 2.25f, 0.75f}, {right, 2.75f, -depth - 0.1f}, {left, 2.75f, -depth - 0.1f}, {left, 2.25f, 0.75f}},
            i % 2 ? red : cream, Detail::Far);
    }
    static constexpr Vector2 kettle[] = {{0.1f, 0}, {0.15f, 0.06f}, {0.13f, 0.2f}, {0.05f, 0.28f}, {0, 0.3f}};
    static constexpr Vector2 jar[] = {{0.08f, 0}, {0.09f, 0.02f}, {0.09f, 0.2f}, {0.06f, 0.24f}, {0, 0.25f}};
    mason.AddLathe({-0.85f, 1.05f, 0.02f}, kettle, steel, Detail::Near);
    static constexpr std::uint32_t sweets[] = {0xE7A83A, 0xB4532A, 0xE9D7A0, 0x8A3B2A};
    for (int i = 0; i < 4; ++i) {
        mason.AddLathe({-0.2f + 0.3f * static_cast<float>(i), 1.05f, 0.08f}, jar,
                       Coat(Surface::Metal, Color::FromHex(sweets[i])), Detail::Near);
    }
    mason.AddCollider({0, 1.2f, -depth * 0.5f}, {2 * half, 2.4f, depth + 0.6f});
    mason.AddCollider({0, 2.55f, -0.33f}, {2 * half + 0.3f, 0.5f, 2.2f}); // or cameras look through the awning
    return mason.Finish();
}

Model BuildRestBed() {
    constexpr float head = 0.72f, tall = 0.8f; // metres; who walks against it doesn't step over it
    static const Color cotton = Coat(Surface::Plaster, Color::FromHex(0xF4EFE2));
    static const Color stripes[] = {Coat(Surface::Jali, Color::FromHex(0x2F7F8C)),
                                    Coat(Surface::Jali, Color::FromHex(0xD86A3A))};
    Mason mason;
    AddStringBed(mason, {}, Coat(Surface::Jali, Color::FromHex(0xE8DCC0)));
    for (int i = 0; i < 6; ++i) { // a cotton rug
        const float x = -0.72f + 0.21f * static_cast<float>(i);
        mason.AddBox({x, stringBedHeight + 0.005f, 0}, {0.21f, 0.02f, 0.86f}, stripes[i % 2]);
    }
    mason.AddBox({head, stringBedHeight + 0.035f, 0}, {0.26f, 0.08f, 0.56f}, cotton);
    mason.AddCollider({0, tall * 0.5f, 0}, {restBedSize.y, tall, restBedSize.x});
    return mason.Finish();
}

static constexpr float doorHeight = 1.95f;

static Color GetDoorPaint(bool isForWomen) { return Color::FromHex(isForWomen ? 0xC2477E : 0x2D6FB4); }

Model BuildRestrooms() {
    constexpr float width = 2.6f, height = 2.7f, door = restroomDoorWidth;
    constexpr float room = 1.4f; // metres from the door to its back wall
    Mason mason;
    auto walls = MakeWalls(width, restroomDepth, 0, height, white, white);
    for (int i = 0; i < 4; ++i) {
        const float middle = width * 0.5f + restroomWidth * (static_cast<float>(i) - 1.5f);
        walls[0].openings.push_back({.left = middle - door * 0.5f,
                                     .bottom = 0.01f,
                                     .width = door,
                                     .height = doorHeight,
                                     .panel = Surface::PanelDoor, // from far away
                                     .paint = GetDoorPaint(i >= 2),
                                     .depth = room + 0.02f});
    }
    mason.AddBox({0, height * 0.5f, restroomDepth * 0.5f - room - 0.05f}, {width - 0.2f, height, 0.1f}, white,
                 Detail::Near, engine::BoxSides::front);
    for (int i = 0; i <= 4; ++i) { // between them, or the sun would shine through the walls
        mason.AddBox(
            {restroomWidth * (static_cast<float>(i) - 2.0f), height * 0.5f, (restroomDepth - room) * 0.5f - 0.05f},
            {0.06f, height, room - 0.1f}, white);
    }
    for (const std::size_t side : {1U, 3U}) {
        AddWindowRow(walls[side], 3, {.bottom = 1.9f, .width = 0.5f, .height = 0.4f, .panel = Surface::SlidingWindow});
    }
    for (const Wall& wall : walls) {
        mason.AddWall(wall);
    }
    mason.GetLevel(Detail::Far).AddBox({0, height * 0.5f, 0}, {width, height, restroomDepth}, white);
    mason.AddBox({0, height + 0.08f, 0}, {width + 0.3f, 0.16f, restroomDepth + 0.3f}, white, Detail::Far);
    mason.AddBox({0, height - 0.28f, restroomDepth * 0.5f + 0.03f}, {width, 0.5f, 0.05f}, blue, Detail::Far);
    static constexpr Vector2 tank[] = {{0.5f, 0}, {0.55f, 0.2f}, {0.55f, 0.75f}, {0.4f, 0.95f}, {0, 1.05f}};
    mason.AddLathe({0.6f, height + 0.16f, -1.1f}, tank, Coat(Surface::Metal, Color::FromHex(0x24272B)));
    mason.AddCollider({0, height * 0.5f, 0}, {width, height, restroomDepth});
    return mason.Finish();
}

engine::MeshData BuildRestroomDoor(bool isForWomen) {
    constexpr float thickness = 0.03f;
    engine::MeshData mesh;
    mesh.AddBox({restroomDoorWidth * 0.5f, doorHeight * 0.5f, 0}, {restroomDoorWidth, doorHeight, thickness},
                Coat(Surface::PanelDoor, GetDoorPaint(isForWomen)));
    return mesh;
}

} // namespace world
