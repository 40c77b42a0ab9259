/*
 * Builds the meshes of a hall from HallMeasures, with the middle of the stage as origin. The room
 * and the sign carry a part number in the alpha of their vertices, while the things standing about
 * carry surface coats instead, so the two kinds need different materials and stay separate meshes.
 * Small helpers append their pieces to one MeshData, which the builder then returns.
 */
#include "game/world/yard/HallRoom.h"

#include "game/world/builders/Surfaces.h"

#include <cmath>

using namespace engine;

namespace world {

namespace {

using Hall = HallMeasures;

// Which the shader finds in a vertex's alpha.
enum class Part {
    // The order is a contract with the shader: Wall is 0, Tube is 3. A new part belongs at the
    // end, or the numbers after it shift.
    Wall,
    Tiles,
    Steel,
    Tube,
    Sign
};

// Alpha holds the number in steps of 1 / 255, so it is no opacity: Sign becomes 4 / 255.
Color Of(Part part, std::uint32_t paint = 0xFFFFFF) {
    return Color::FromHex(paint).WithAlpha(static_cast<float>(part) / 255.0f);
}

// `left` and `right` as seen from inside.
void AddWall(MeshData& mesh, Vector3 left, Vector3 right) {
    constexpr float dado = 1.35f; // of tiles
    const auto at = [](Vector3 foot, float y) { return Vector3{foot.x, y, foot.z}; };
    mesh.AddQuad(at(left, 0), at(left, dado), at(right, dado), at(right, 0), Of(Part::Tiles));
    mesh.AddQuad(at(left, dado), at(left, Hall::ceiling), at(right, Hall::ceiling), at(right, dado),
                 Of(Part::Wall, 0x8C8078));
    // Points into the room only if left and right are given as seen from inside: for the back
    // wall, up crossed with +x is -z. The rail needs just its axis, hence the fabs: it gets 0.08 m
    // thicker across the wall, not along it.
    const Vector3 inwards = Cross(Vector3::Up(), right - left).Normalized();
    const Vector3 size{std::fabs(right.x - left.x) + 0.05f, 0.07f, std::fabs(right.z - left.z) + 0.05f};
    mesh.AddBox(at((left + right) * 0.5f, dado), size + Vector3{std::fabs(inwards.x), 0, std::fabs(inwards.z)} * 0.08f,
                Of(Part::Steel, 0xC99A3E));
}

void AddBeams(MeshData& mesh) {
    const Color steel = Of(Part::Steel, 0x2A3038);
    const Color warm = Of(Part::Tube, 0xFFE2B4);
    constexpr float length = Hall::backWall - Hall::frontWall;
    // Seven beams, from x = -15.6 to 15.6; the lamps hang half a gap further on, the last at 18.2,
    // still inside the side wall at 19.
    for (float x = -3 * Hall::lampGap; x < Hall::halfWidth; x += Hall::lampGap) {
        mesh.AddBox({x, Hall::ceiling * 0.5f, Hall::backWall - 0.12f}, {0.28f, Hall::ceiling, 0.24f}, steel);
        mesh.AddBox({x, Hall::ceiling - 0.25f, Hall::backWall - 0.5f * length}, {0.20f, 0.42f, length}, steel);
        const float lamp = x + 0.5f * Hall::lampGap; // lights the wall
        mesh.AddBox({lamp, 6.72f, Hall::backWall - 0.35f}, {0.5f, 0.10f, 0.12f}, warm);
        mesh.AddBox({lamp, 6.82f, Hall::backWall - 0.30f}, {0.62f, 0.12f, 0.5f}, steel);
    }
    for (float z : {-14.5f, -8.5f, -2.5f, 3.5f}) { // tubes over the stage
        // Starts at -13, so the six tubes of a row hang midway between the beams, and 4.4 m of
        // light fit a bay of 5.2 m.
        for (float x = -2.5f * Hall::lampGap; x < 14.0f; x += Hall::lampGap) {
            mesh.AddBox({x, 7.30f, z}, {4.4f, 0.07f, 0.16f}, warm);
            mesh.AddBox({x, 7.40f, z}, {4.5f, 0.12f, 0.30f}, steel);
            for (float end : {-1.9f, 1.9f}) {
                mesh.AddBox({x + end, 7.85f, z}, {0.02f, 0.8f, 0.02f}, steel);
            }
        }
    }
}

Color Metal(std::uint32_t paint) { return Coat(Surface::Metal, Color::FromHex(paint)); }
Color Clay(std::uint32_t paint) { return Coat(Surface::Plaster, Color::FromHex(paint)); }

void AddTyres(MeshData& mesh) {
    // Pairs of radius and height, turned around the upright axis: a ring 0.28 m thick with a hole
    // of 0.29 m radius.
    static constexpr Vector2 tyre[] = {{0.29f, 0.04f}, {0.33f, 0.0f},  {0.46f, 0.0f},  {0.51f, 0.05f},
                                       {0.51f, 0.23f}, {0.46f, 0.28f}, {0.33f, 0.28f}, {0.29f, 0.24f}};
    const auto addPile = [&mesh](float x, float z, int count) {
        for (int i = 0; i < count; ++i) {
            // Each tyre lies 0.285 m above the last, which leaves 5 mm between them, and every
            // second one is pushed 3 cm aside.
            mesh.AddLathe({x + 0.03f * static_cast<float>(i % 2), 0.285f * static_cast<float>(i), z}, tyre, 24,
                          Clay(0x18181A));
        }
    };
    addPile(-12.4f, 8.1f, 5);
    addPile(-11.2f, 8.3f, 3);
}

void AddToolChest(MeshData& mesh) {
    mesh.AddBevelledBox({-9.2f, 0.62f, 8.5f}, {1.3f, 1.05f, 0.62f}, 0.04f, Metal(0xC4281E));
    for (int drawer = 0; drawer < 5; ++drawer) {
        // Seams are 0.19 m apart, each with its handle 7 cm above; both sit on the chest's front
        // at z = 8.19, the side towards the stage.
        const float y = 0.26f + 0.19f * static_cast<float>(drawer);
        mesh.AddBox({-9.2f, y, 8.18f}, {1.18f, 0.016f, 0.02f}, Metal(0x14161A));
        mesh.AddBox({-9.2f, y + 0.07f, 8.17f}, {0.8f, 0.025f, 0.03f}, Metal(0xD5D8DC));
    }
}

void AddDrums(MeshData& mesh) {
    for (int drum = 0; drum < 3; ++drum) {
        const Vector3 place{9.6f + 0.72f * static_cast<float>(drum), 0, 8.5f - 0.3f * static_cast<float>(drum % 2)};
        mesh.AddCylinder(place, 0.30f, 0.30f, 0.9f, 20, Metal(drum == 1 ? 0xE0A21E : 0x1E6FA8));
        // The hoops are 12 mm wider than the drum, so they stand out from its side.
        for (float hoop : {0.3f, 0.6f}) {
            mesh.AddCylinder(place + Vector3{0, hoop, 0}, 0.312f, 0.312f, 0.03f, 20, Metal(0x22262C));
        }
    }
}

// Marigolds, wound from beam to beam.
void AddGarlands(MeshData& mesh) {
    constexpr int flowers = 44;
    static constexpr Vector2 bloom[] = {{0.0f, -0.05f}, {0.065f, -0.02f}, {0.06f, 0.03f}, {0.0f, 0.05f}};
    for (float x = -3 * Hall::lampGap; x < 15.0f; x += Hall::lampGap) {
        for (int flower = 0; flower <= flowers; ++flower) {
            const float share = static_cast<float>(flower) / flowers;
            // A parabola: 4 * share * (1 - share) is 0 at both beams and 1 halfway, where the
            // garland hangs 0.95 m lower, at 6.6 m.
            const float sag = 0.95f * 4 * share * (1 - share);
            mesh.AddLathe({x + Hall::lampGap * share, 7.55f - sag, 5.9f}, bloom, 6,
                          Clay(flower % 2 ? 0xF07A10 : 0xFFC21E));
        }
    }
}

} // namespace

MeshData BuildHallRoom() {
    constexpr float side = Hall::halfWidth;
    MeshData mesh;
    // Each wall runs from its left to its right end as seen from inside, which takes the four
    // around the room clockwise from above. Swapped ends would turn the faces outwards.
    AddWall(mesh, {-side, 0, Hall::backWall}, {side, 0, Hall::backWall});
    AddWall(mesh, {-side, 0, Hall::frontWall}, {-side, 0, Hall::backWall});
    AddWall(mesh, {side, 0, Hall::backWall}, {side, 0, Hall::frontWall});
    AddWall(mesh, {side, 0, Hall::frontWall}, {-side, 0, Hall::frontWall});
    mesh.AddQuad({-side, Hall::ceiling, Hall::backWall}, {-side, Hall::ceiling, Hall::frontWall},
                 {side, Hall::ceiling, Hall::frontWall}, {side, Hall::ceiling, Hall::backWall},
                 Of(Part::Steel, 0x161B24));
    AddBeams(mesh);
    return mesh;
}

MeshData BuildHallThings() {
    static constexpr Vector2 pot[] = {{0.0f, 0.0f},   {0.24f, 0.0f},  {0.36f, 0.52f},
                                      {0.40f, 0.52f}, {0.40f, 0.58f}, {0.0f, 0.55f}};
    MeshData mesh;
    AddTyres(mesh);
    AddToolChest(mesh);
    AddDrums(mesh);
    AddGarlands(mesh);
    for (const Vector3& place : hallPots) {
        mesh.AddLathe(place, pot, 20, Clay(0xB4552E));
    }
    // Comes last because it works on the mesh as it is then; things added later would miss it.
    LaySurfaces(mesh);
    return mesh;
}

MeshData BuildHallSign() {
    // At z = 9.15 the board hangs in front of the pillars, whose faces are at 9.26.
    constexpr float left = -8.1f, right = 4.7f, foot = 4.34f, z = Hall::backWall - 0.35f;
    // 12.8 m wide, so 1.6 m high: the 8 to 1 of the picture from PaintLightSign. Another ratio
    // would stretch the letters.
    constexpr float top = foot + (right - left) / 8.0f; // as its picture
    MeshData mesh;
    mesh.AddQuad({left, foot, z}, {left, top, z}, {right, top, z}, {right, foot, z}, Of(Part::Sign));
    return mesh;
}

} // namespace world
