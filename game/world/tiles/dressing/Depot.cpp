#include "game/world/tiles/dressing/Depot.h"

#include "engine/maths/Maths.h"
#include "game/world/builders/PropParts.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/dressing/PlaceBuilder.h"

namespace world {

using engine::Color;

static const Color wall = Coat(Surface::Plaster, Color::FromHex(0xE9E2CF));
static const Color sheet = Coat(Surface::Sheet, Color::FromHex(0xA9B6BC));
static const Color iron = Coat(Surface::Metal, Color::FromHex(0x3E5568));
static const Color yellow = Coat(Surface::Metal, Color::FromHex(0xE3A81F));

static constexpr float eaves = 5.0f, ridge = 6.2f; // metres, at the back and at the front

Model BuildDepotHall(float width, float depth) {
    const float half = width * 0.5f, front = depth * 0.5f;
    Mason mason;
    mason.AddBox({0, eaves * 0.5f, -front + 0.12f}, {width, eaves, 0.24f}, wall, Detail::Far,
                 engine::BoxSides::standing);
    mason.AddCollider({0, eaves * 0.5f, -front + 0.12f}, {width, eaves, 0.24f});
    for (const float side : {-1.0f, 1.0f}) {
        const float x = side * (half - 0.12f);
        mason.AddBox({x, eaves * 0.5f, 0}, {0.24f, eaves, depth}, wall, Detail::Far, engine::BoxSides::standing);
        mason.AddCollider({x, eaves * 0.5f, 0}, {0.24f, eaves, depth});
    }
    const float out = front + 1.6f;
    mason.AddSheet({{half, ridge, out}, {half, eaves, -front}, {-half, eaves, -front}, {-half, ridge, out}}, sheet,
                   Detail::Far);
    const int bays = engine::RoundToInt(width / depotBay);
    for (int i = 0; i <= bays; ++i) {
        const float x = engine::Lerp(-half + 0.2f, half - 0.2f, static_cast<float>(i) / static_cast<float>(bays));
        const float top = ridge - 0.2f;
        mason.AddBox({x, top * 0.5f, front}, {0.3f, top, 0.3f}, iron, Detail::Far, engine::BoxSides::around);
        mason.AddBox({x, 0.6f, front}, {0.36f, 1.2f, 0.36f}, yellow, Detail::Middle, engine::BoxSides::standing);
        mason.AddCollider({x, top * 0.5f, front}, {0.36f, top, 0.36f});
        AddRod(mason, {x, ridge - 0.14f, out}, {x, eaves - 0.1f, -front}, 0.07f, iron);
        if (i < bays) {
            const float middle = x + width * 0.5f / static_cast<float>(bays);
            mason.AddBox({middle, eaves + 0.35f, 1.0f}, {1.5f, 0.05f, 0.18f}, Coat(Surface::Lamplight));
        }
    }
    AddApron(mason, width, depth);
    // The floor, on which buses stand.
    mason.AddBox({0, footpathHeight - 0.75f, 0}, {width, 1.5f, depth}, Coat(Surface::Concrete), Detail::Far);
    return mason.Finish();
}

Model BuildDepotBand(float width, float depth) {
    Mason mason;
    const Color white = Coat(Surface::Metal, Color::White());
    mason.AddBox({0, ridge - 0.1f, depth * 0.5f + 1.65f}, {width + 0.2f, 1.0f, 0.12f}, white, Detail::Far);
    return mason.Finish();
}

Model BuildGateLeaf(float length) {
    constexpr float height = 2.1f, bottom = 0.15f, spacing = 0.42f;
    Mason mason;
    for (const float y : {bottom, bottom + height * 0.5f, bottom + height}) {
        mason.AddBox({length * 0.5f, y, 0}, {length, 0.07f, 0.06f}, iron, Detail::Far);
    }
    for (float x = 0.05f; x < length; x += spacing) {
        mason.AddBox({x, bottom + height * 0.5f, 0}, {0.035f, height, 0.035f}, iron, Detail::Middle,
                     engine::BoxSides::around);
    }
    AddRod(mason, {0.05f, bottom + height, 0}, {length - 0.05f, bottom, 0}, 0.025f, iron);
    mason.AddBox({length * 0.5f, bottom + height * 0.5f, 0}, {length * 0.7f, 0.3f, 0.08f}, yellow, Detail::Far);
    return mason.Finish();
}

Model BuildGatePost() {
    constexpr float height = 2.9f;
    Mason mason;
    mason.AddBox({0, height * 0.5f, 0}, {0.5f, height, 0.5f}, wall, Detail::Far, engine::BoxSides::around);
    mason.AddBox({0, height + 0.08f, 0}, {0.66f, 0.16f, 0.66f}, iron, Detail::Far);
    mason.AddCollider({0, height * 0.5f, 0}, {0.5f, height, 0.5f});
    return mason.Finish();
}

Model BuildDepotFence(float length) {
    constexpr float foot = 0.5f, height = 1.9f, spacing = 2.5f;
    Mason mason;
    mason.AddBox({0, foot * 0.5f, 0}, {length, foot, 0.2f}, wall, Detail::Far, engine::BoxSides::standing);
    for (const float y : {foot + 0.25f, height}) {
        mason.AddBox({0, y, 0}, {length, 0.05f, 0.05f}, iron, Detail::Far);
    }
    for (float x = -length * 0.5f + 0.1f; x <= length * 0.5f; x += spacing) {
        mason.AddBox({x, height * 0.5f, 0}, {0.12f, height, 0.12f}, iron, Detail::Middle, engine::BoxSides::around);
    }
    for (float x = -length * 0.5f + 0.2f; x < length * 0.5f; x += 0.25f) {
        mason.AddBox({x, (foot + height) * 0.5f, 0}, {0.03f, height - foot, 0.03f}, iron, Detail::Near,
                     engine::BoxSides::around);
    }
    mason.AddCollider({0, height * 0.5f, 0}, {length, height, 0.2f});
    return mason.Finish();
}

} // namespace world
