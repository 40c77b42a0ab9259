// What runs along a road before the fields.

#include "engine/core/Random.h"
#include "game/world/builders/waysides/RockShape.h"
#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

namespace world {

using engine::Color;
using engine::Random;
using engine::Vector3;

namespace {

constexpr float length = wallPiece + 0.05f; // they overlap

void BuildLowWall(Mason& mason, Surface surface, std::uint32_t paint, float height) {
    AddBlock(mason, {}, {0.45f, height, length}, Paint(paint, surface));
    AddBlock(mason, {0, height, 0}, {0.6f, 0.12f, length}, Paint(paint, Surface::Concrete));
    mason.AddCollider({0, 0.6f, 0}, {0.5f, 1.2f, wallPiece});
}

// Stones as the fields gave them, one on the other.
void BuildDryWall(Mason& mason) {
    AddBlock(mason, {}, {0.5f, 0.72f, length}, Paint(0x9A9084, Surface::Concrete));
    Random random(5);
    for (int i = 0; i < 15; ++i) {
        const float z = -wallPiece * 0.5f + 0.28f + 0.53f * static_cast<float>(i), size = random.Range(0.26f, 0.4f);
        for (const Detail detail : {Detail::Near, Detail::Middle}) {
            if (detail == Detail::Near || i % 2 == 0) {
                mason.GetLevel(detail).Append(BuildRock({.radius = 1,
                                                         .height = 1.1f,
                                                         .top = 0.6f,
                                                         .rock = 0xB4A898,
                                                         .scree = 0xA89C8C,
                                                         .sides = 5,
                                                         .seed = static_cast<std::uint32_t>(i)}),
                                              engine::Matrix4x4::Trs({random.Range(-0.08f, 0.08f), 0.62f, z}, {},
                                                                     Vector3{size, size, size * 1.2f}));
            }
        }
    }
    mason.AddCollider({0, 0.5f, 0}, {0.6f, 1, wallPiece});
}

// Water for the fields, between walls that earth is heaped against.
void BuildCanal(Mason& mason) {
    const Color lining = Paint(0xC8C0B0, Surface::Concrete), earth = Paint(0xF4F0C8, Surface::Turf);
    for (const float side : {-1.0f, 1.0f}) {
        AddBlock(mason, {side * 1.75f, 0, 0}, {0.35f, 0.62f, length}, lining);
        const float end = side * length * 0.5f, crest = side * 1.85f, foot = side * 3.1f;
        mason.AddSheet({{foot, -0.3f, -end}, {crest, 0.46f, -end}, {crest, 0.46f, end}, {foot, -0.3f, end}}, earth,
                       Detail::Far);
    }
    mason.AddBox({0, 0.36f, 0}, {3.3f, 0.04f, length}, Paint(0x7EA8B0, Surface::Glass), Detail::Far);
    for (const float end : {-0.5f, 0.5f}) { // sills: on a slope its pieces lie in steps
        mason.AddBox({0, 0.1f, end * wallPiece}, {3.8f, 0.7f, 0.24f}, lining, Detail::Far);
    }
    mason.AddCollider({0, 0.3f, 0}, {4, 0.6f, wallPiece});
}

// Where it ends, its water goes on below the field. Its piece lies before it.
void BuildCulvert(Mason& mason) {
    const Color lining = Paint(0xC8C0B0, Surface::Concrete), earth = Paint(0xF4F0C8, Surface::Turf);
    AddBlock(mason, {0, 0, 0.12f}, {4.4f, 1.16f, 0.34f}, lining);
    mason.AddBox({0, 1.2f, 0.12f}, {4.6f, 0.12f, 0.5f}, Paint(0xDCD4C4, Surface::Concrete));
    mason.AddBox({0, 0.62f, -0.06f}, {2.3f, 0.5f, 0.06f}, Paint(0x16181A), Detail::Far); // its mouth
    constexpr float top = 1.06f, foot = -0.3f;
    const Vector3 back{2.9f, foot, 4.4f}, crest{2.2f, top, 0.2f}, beside{3.4f, foot, 0.2f}, inside{2.2f, foot, 0.2f};
    const auto onLeft = [](Vector3 place) { return Vector3{-place.x, place.y, place.z}; };
    mason.AddSheet({back, crest, onLeft(crest), onLeft(back)}, earth, Detail::Far);
    mason.AddSheet({beside, crest, crest, back}, earth, Detail::Far);
    mason.AddSheet({onLeft(back), onLeft(crest), onLeft(crest), onLeft(beside)}, earth, Detail::Far);
    mason.AddSheet({inside, crest, crest, beside}, earth, Detail::Far); // beside the wall
    mason.AddSheet({onLeft(beside), onLeft(crest), onLeft(crest), onLeft(inside)}, earth, Detail::Far);
    mason.AddCollider({0, 0.5f, 0.9f}, {4.4f, 1.1f, 1.9f});
}

} // namespace

std::vector<NamedModel> BuildFieldWalls() {
    return {{"Walls/Laterite", Make(BuildLowWall, Surface::Brick, 0xDCD8D0u, 1.25f)},
            {"Walls/Mud", Make(BuildLowWall, Surface::Plaster, 0xD8A878u, 1.0f)},
            {"Walls/Dry Stone", Make(BuildDryWall)},
            {"Walls/Canal", Make(BuildCanal)},
            {"Walls/Culvert", Make(BuildCulvert)}};
}

} // namespace world
