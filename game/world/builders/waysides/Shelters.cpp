// Where people wait for buses beside highways.

#include "game/world/builders/StreetProps.h"
#include "game/world/builders/waysides/WaysideParts.h"
#include "game/world/builders/waysides/Waysides.h"

namespace world {

using engine::Color;
using engine::Vector3;

namespace {

// Shared by the walls and by the collider in AddBench, which have to move together.
constexpr float width = 6.4f, back = -0.85f; // metres

// Also adds the collider of the rear wall, so a shelter calls this once and adds none for that
// wall itself. At 2.8 high it also closes the open space above the low wall of a roofed shelter.
void AddBench(Mason& mason) {
    AddBlock(mason, {0, 0, -0.38f}, {4.6f, 0.46f, 0.42f}, concrete);
    AddBlock(mason, {0, 0.46f, -0.36f}, {4.8f, 0.06f, 0.5f}, Paint(0xB8907A, Surface::Concrete));
    mason.AddCollider({0, 1.4f, back}, {width, 2.8f, 0.25f});
    mason.AddCollider({0, 0.3f, -0.38f}, {4.6f, 0.6f, 0.5f});
}

// A roof on posts, over a wall as high as one's back.
void BuildRoofedShelter(Mason& mason, Color wall, Color posts, Color roof) {
    AddBlock(mason, {0, 0, back}, {width, 1.1f, 0.25f}, wall);
    AddBlock(mason, {0, 1.1f, back}, {width + 0.1f, 0.08f, 0.35f}, concrete);
    // Posts reach 2.5, past the beam at 2.32 and the eaves at 2.35, so their heads end inside the
    // roof.
    AddPosts(mason, {0, 0, 0.05f}, {6.0f, 2.5f, 1.7f}, 3, 0.24f, posts);
    AddBlock(mason, {0, 2.32f, 0.05f}, {6.4f, 0.16f, 2.0f}, posts, Detail::Middle);
    AddHipRoof(mason, {0, 2.35f, 0.05f}, {8.0f, 3.7f}, 1.5f, roof);
    AddBench(mason);
}

// Of concrete, with a painted foot and a slab for a roof.
void BuildPaintedShelter(Mason& mason, std::uint32_t wall, std::uint32_t band, bool hasDomes) {
    const Color coat = Paint(wall), edge = Paint(band);
    AddBlock(mason, {0, 0, back}, {width, 2.6f, 0.25f}, coat);
    // The wall's face is at back + 0.125, and this strip stands about 0.035 before it. Any further
    // back and the paint would sink into the wall.
    mason.AddBox({0, 0.5f, back + 0.14f}, {width, 1.0f, 0.04f}, edge, Detail::Far);
    for (const float side : {-1.0f, 1.0f}) {
        // Centred at 3.05 and 0.3 thick, the side walls end at 3.2, flush with the rear wall, and
        // the arches below are set on that outer face.
        AddBlock(mason, {side * 3.05f, 0, 0}, {0.3f, 2.6f, 1.9f}, coat);
        mason.AddCollider({side * 3.05f, 1.3f, 0}, {0.3f, 2.6f, 1.9f});
        const Wall end = MakeFace({side * 3.2f, 0, 0}, Vector3::Right() * side, 1.9f, 2.6f);
        AddArch(mason, end, {0, 0.9f, 0.9f, 1.3f}, edge);
    }
    // The slab lies on the walls at 2.6 and ends at 2.86, the height at which the front board and
    // the domes stand.
    AddBlock(mason, {0, 2.6f, 0.1f}, {7.2f, 0.26f, 2.7f}, edge);
    AddBlock(mason, {0, 2.86f, 1.3f}, {6.0f, 0.55f, 0.12f}, coat);
    for (const float x : {-2.3f, 0.0f, 2.3f}) {
        if (hasDomes) {
            AddOnionDome(mason, {x, 2.86f, -0.1f}, x == 0 ? 0.85f : 0.6f, coat);
        }
    }
    AddBench(mason);
}

} // namespace

// The steel shelter comes ready from the street props. The others pass their builder's parameters
// through Make in order: wall, posts and roof for the roofed ones, and wall, band and domes for
// the painted ones.
std::vector<NamedModel> BuildShelters() {
    const Color white = Paint(0xF4EEE0), wood = Paint(0x9A7858, Surface::Wood);
    return {{"Shelters/Steel", BuildBusShelter(4)},
            {"Shelters/Tiled",
             Make(BuildRoofedShelter, Paint(0xDCD8D0, Surface::Brick), white, Paint(0xFFFFFF, Surface::RoofTile))},
            {"Shelters/Thatched", Make(BuildRoofedShelter, Paint(0xD8B890), wood, Paint(0xB8965A, Surface::Turf))},
            {"Shelters/Hill",
             Make(BuildRoofedShelter, Paint(0xC8C4BA, Surface::Brick), wood, Paint(0x5A9A6E, Surface::Sheet))},
            {"Shelters/Yellow", Make(BuildPaintedShelter, 0xF4CC4Au, 0x2A5A9Au, false)},
            {"Shelters/Domed", Make(BuildPaintedShelter, 0xE8B888u, 0xB86A4Au, true)},
            {"Shelters/Striped", Make(BuildPaintedShelter, 0xF4F0E4u, 0xB03A2Au, false)}};
}

} // namespace world
