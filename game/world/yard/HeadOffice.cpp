/*
 * Builds a company's house from a plan and rebuilds it when that plan changes. Refresh asks
 * askCompany for the plan and compares it with the one last built; only a difference, or a missing
 * house, leads to new geometry. The plan's level picks a row of a table, and from that row come
 * width, floors, gates, porch, clock and glass. A Mason collects the parts from the ground up, and
 * the name is painted on a separate board that hangs on the house. Everything is built looking
 * along +z, and the object that holds it is turned around.
 */
#include "game/world/yard/HeadOffice.h"

#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/world/builders/BusLivery.h"
#include "game/world/builders/HouseParts.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/SurfacePainter.h"

#include <algorithm>
#include <cmath>
#include <iterator>

using namespace engine;

namespace world {

COMPONENT_CODE(HeadOffice)

namespace {

// Metres from front to back. The house is centred on its origin, so the front wall stands at z =
// 4.5.
constexpr float depth = 9.0f;
constexpr float groundHeight = 4.3f; // a bus fits through its gates
// Ties the board's shape to its picture of 1024 by 128 pixels, one unit of the painter being the
// board's height. Change both together.
constexpr float boardShare = 8.0f;   // the width of the name's board, in its heights

// What the house is like at one level.
struct Stage {
    float width;
    // Counts the ground floor, so a house with 1 has no upper floor.
    int floors;
    int gates = 0;         // for buses
    bool hasPorch = false; // on columns, before the whole front; else there are awnings
    bool hasClock = false; // in a tower on the roof
    int floorsOfGlass = 0; // the highest ones
};
// The first row is level 1. Fields left out keep their defaults, so level 2 has no gates and the
// last level has no clock.
constexpr Stage stages[] = {{8.4f, 1},
                            {11.4f, 2},
                            {11.4f, 3, 2},
                            {11.4f, 4, 2, true},
                            {11.4f, 5, 2, true, true},
                            {11.4f, 8, 2, true, false, 6}};

// Levels outside the table get its nearest end: 0 gives the first row, 9 the sixth.
const Stage& GetStage(int level) { return stages[std::clamp(level, 1, static_cast<int>(std::size(stages))) - 1]; }

// Width and depth of a floor; those of glass are slimmer.
Vector2 GetExtent(const Stage& stage, int floor) {
    // On the last level, 8 floors with 6 of glass make floors 2 to 7 slimmer, by 0.8 m on each
    // side. With no floors of glass the condition is never met, as the highest floor is floors -
    // 1.
    const float inset = floor >= stage.floors - stage.floorsOfGlass ? 1.6f : 0.0f;
    return {stage.width - inset, depth - inset};
}

// Floor 0 is the ground floor and has its own height, so floor 1 starts at 4.3 m. Asked for the
// number of floors, it gives the height of the roof.
float GetFoot(int floor) { return floor == 0 ? 0.0f : groundHeight + floorHeight * static_cast<float>(floor - 1); }

struct Coats {
    Color wall, accent, pale;
    HousePaint paint;
};

// Each colour is kept in two forms: coated, for geometry added here directly, and plain in
// `paint`, for openings and for helpers that take a HousePaint.
Coats MixCoats(const HeadOfficePlan& plan) {
    const Color pale = Color::FromHex(0xF4EFE4);
    return {.wall = Coat(Surface::Plaster, plan.wall),
            .accent = Coat(Surface::Plaster, plan.accent),
            .pale = Coat(Surface::Plaster, pale),
            .paint = {.wall = plan.wall, .accent = plan.accent, .trim = pale, .doors = plan.accent}};
}

// --- The ground floor ---

void AddAwning(Mason& mason, const Wall& front, const Opening& window, const Coats& coats) {
    constexpr int stripes = 8;
    constexpr float out = 1.2f;
    constexpr float fringe = 0.2f;
    // The cloth starts 0.3 m above the window, falls by 0.5 m over its 1.2 m of depth and reaches
    // 0.2 m past both sides. For a window from 0.8 to 2.6 m that means from 2.9 down to 2.4 m.
    const float high = window.bottom + window.height + 0.3f;
    const float low = high - 0.5f;
    const float stripe = (window.width + 0.4f) / stripes;
    for (int i = 0; i < stripes; ++i) {
        const float from = window.left - 0.2f + stripe * static_cast<float>(i);
        const float to = from + stripe;
        const Color cloth = i % 2 ? coats.pale : coats.accent;
        mason.AddSheet({front.At(from, low, out), front.At(from, high), front.At(to, high), front.At(to, low, out)},
                       cloth);
        // The fringe hangs straight down from the outer edge in the colour of its stripe.
        mason.AddSheet({front.At(from, low - fringe, out), front.At(from, low, out), front.At(to, low, out),
                        front.At(to, low - fringe, out)},
                       cloth);
    }
}

void AddPorch(Mason& mason, const Wall& front, const Coats& coats) {
    constexpr float out = 3.0f;
    constexpr float height = 3.75f;
    constexpr int columns = 5;
    const float middle = front.corner.z + out * 0.5f;
    mason.AddBox({0, height, middle}, {front.width + 1.2f, 0.3f, out + 0.4f}, coats.accent);
    mason.AddBox({0, height + 0.19f, middle}, {front.width + 1.4f, 0.1f, out + 0.6f}, coats.pale);
    for (int i = 0; i < columns; ++i) {
        // Spreads the columns from end to end of the front: i / 4 - 0.5 runs from -0.5 to 0.5,
        // which on a front of 11.4 m puts them 2.85 m apart.
        const float x = front.width * (static_cast<float>(i) / (columns - 1) - 0.5f);
        mason.AddBox({x, height * 0.5f, front.corner.z + out}, {0.34f, height, 0.34f}, coats.pale);
    }
}

void AddGroundFloor(Mason& mason, const Stage& stage, const Coats& coats) {
    auto walls = MakeWalls(stage.width, depth, 0, groundHeight, coats.wall, coats.pale);
    // A reference, not a copy: the openings pushed below must end up in `walls`, which is built
    // further down.
    Wall& front = walls[0];
    constexpr float doorWidth = 1.7f;
    constexpr float gap = 0.4f;
    constexpr int bays = 2; // a gate or a window each, with the door between them
    // What remains of the front after the door and four gaps, one at each end and one on either
    // side of the door. At 11.4 m each bay is 4.05 m wide: 0.4 to 4.45, then the door from 4.85 to
    // 6.55, then 6.95 to 11.
    const float width = (stage.width - doorWidth - 4 * gap) / bays;
    for (int bay = 0; bay < bays; ++bay) {
        const float left = bay == 0 ? gap : stage.width - gap - width;
        // Gates fill the bays from the left; a stage with one gate would keep a window on the
        // right.
        const bool isGate = bay < stage.gates;
        front.openings.push_back(isGate ? Opening{.left = left,
                                                  .bottom = 0.05f,
                                                  .width = width,
                                                  .height = 3.4f,
                                                  .panel = Surface::Shutter,
                                                  .paint = coats.paint.accent,
                                                  .depth = 0.35f}
                                        : Opening{.left = left,
                                                  .bottom = 0.8f,
                                                  .width = width,
                                                  .height = 1.8f,
                                                  .panel = Surface::SlidingWindow,
                                                  .depth = 0.2f});
        // Awnings depend on the gates alone. Level 3 has two gates and no porch yet, so it gets
        // neither awning nor porch.
        if (!isGate) {
            AddAwning(mason, front, front.openings.back(), coats);
        }
    }
    front.openings.push_back({.left = (stage.width - doorWidth) * 0.5f,
                              .bottom = 0.1f,
                              .width = doorWidth,
                              .height = 2.5f,
                              .panel = Surface::PanelDoor,
                              .paint = coats.paint.doors,
                              .depth = 0.3f});
    // The two side walls; the back, number 2, stays without windows.
    for (const std::size_t side : {1u, 3u}) {
        AddWindowRow(walls[side], 2, {.bottom = 1.2f, .width = 1.4f, .height = 1.3f, .panel = Surface::SlidingWindow});
    }
    // Only now, when each wall has its full list of openings.
    for (const Wall& wall : walls) {
        mason.AddWall(wall);
    }
    // A slab 0.1 m high that ends level with the back wall and reaches 0.8 m out in front; the
    // door's lower edge lies at its top.
    mason.AddBox({0, 0.05f, 0.4f}, {stage.width + 0.5f, 0.1f, depth + 0.8f}, Coat(Surface::Concrete));
    if (stage.hasPorch) {
        AddPorch(mason, front, coats);
    }
}

// --- Above it ---

void AddUpperFloor(Mason& mason, const Stage& stage, int floor, const Coats& coats) {
    const bool isOfGlass = floor >= stage.floors - stage.floorsOfGlass;
    const Vector2 extent = GetExtent(stage, floor);
    const float bottom = GetFoot(floor);
    auto walls = MakeWalls(extent.x, extent.y, bottom, floorHeight, coats.wall, coats.pale);
    constexpr int bays = 5;
    const float bay = extent.x / bays;
    // Glass fills its bay but for 0.14 m, so its width follows the extent: 9.8 / 5 - 0.14 is 1.82
    // m. The other windows keep a fixed size whatever the width of the house.
    const Opening window =
        isOfGlass
            ? Opening{.bottom = 0.35f,
                      .width = bay - 0.14f,
                      .height = floorHeight - 0.6f,
                      .panel = Surface::SlidingWindow,
                      .depth = 0.08f}
            : Opening{.bottom = 0.9f, .width = 1.25f, .height = 1.5f, .panel = Surface::SlidingWindow, .hasHood = true};
    for (std::size_t side = 0; side < walls.size(); ++side) {
        // Five windows on front and back, three on the shorter sides. They must be in the wall
        // before the mason adds it.
        AddWindowRow(walls[side], side % 2 ? 3 : bays, window);
        mason.AddWall(walls[side]);
    }
    AddFloorEdge(mason, extent.x, extent.y, bottom - 0.09f, 0.14f, coats.accent);
}

// A disc that looks along +z, with its hands at ten past ten.
void AddClock(Mason& mason, Vector3 middle, const Coats& coats) {
    constexpr float radius = 1.15f;
    MeshData clock;
    clock.AddCylinder({}, radius + 0.14f, radius + 0.14f, 0.1f, 24, coats.accent);
    clock.AddCylinder({0, 0.1f, 0}, radius, radius, 0.04f, 24, coats.pale);
    // The clock is built lying flat, with twelve towards -z, and an hour is 30 degrees. The long
    // hand is therefore given in hours too: 2.0 is 60 degrees, ten minutes past.
    const auto addHand = [&clock](float hour, float length) {
        MeshData hand;
        hand.AddBox({0, 0.17f, -length * 0.5f}, {0.12f, 0.04f, length}, Coat(Surface::Metal, Color::FromHex(0x23262C)));
        clock.Append(hand, Matrix4x4::Trs({}, Quaternion::Euler(0, 30.0f * hour, 0), Vector3::One()));
    };
    addHand(2.0f, radius * 0.85f);
    addHand(10.2f, radius * 0.6f);
    // The quarter turn about x brings the face round to +z and twelve to the top. Only the near
    // level of detail gets the clock.
    mason.GetLevel(Detail::Near).Append(clock, Matrix4x4::Trs(middle, Quaternion::Euler(90, 0, 0), Vector3::One()));
}

void AddClockTower(Mason& mason, float roof, const Coats& coats) {
    constexpr float width = 3.4f;
    constexpr float height = 4.2f;
    static constexpr Vector2 dome[] = {{2.0f, 0.0f},  {1.9f, 0.5f},  {1.5f, 1.1f}, {0.8f, 1.6f},
                                       {0.15f, 1.9f}, {0.08f, 2.6f}, {0.0f, 2.7f}};
    // Puts the tower's front 0.2 m behind the front wall of the house.
    const float z = depth * 0.5f - width * 0.5f - 0.2f;
    mason.AddBox({0, roof + height * 0.5f, z}, {width, height, width}, coats.wall);
    mason.AddBox({0, roof + height + 0.12f, z}, {width + 0.6f, 0.24f, width + 0.6f}, coats.pale);
    mason.AddLathe({0, roof + height + 0.24f, z}, dome, coats.accent);
    // On the tower's front face, a little above half its height.
    AddClock(mason, {0, roof + height * 0.58f, z + width * 0.5f}, coats);
}

// The company's flag, in the wind from the left.
void AddFlag(Mason& mason, Vector3 foot, const Coats& coats) {
    constexpr float height = 4.5f;
    constexpr float flagHeight = 1.3f;
    mason.AddBox(foot + Vector3{0, height * 0.5f, 0}, {0.1f, height, 0.1f}, Coat(Surface::Metal));
    constexpr int pieces = 6;
    constexpr float length = 2.2f;
    // A point on the cloth. At share 0 the sine is 0, so the flag stays on its pole; towards the
    // free end it waves in z and sinks by up to 0.25 m. Neighbouring pieces ask for the same
    // points, which leaves no gaps.
    const auto at = [&](int piece, float up) {
        const float share = static_cast<float>(piece) / pieces;
        return foot +
               Vector3{-length * share, height - flagHeight + up - 0.25f * share, 0.22f * std::sin(share * 6.0f)};
    };
    for (int piece = 0; piece < pieces; ++piece) {
        mason.AddSheet({at(piece, 0), at(piece, flagHeight), at(piece + 1, flagHeight), at(piece + 1, 0)},
                       coats.accent);
    }
}

// --- The name over the door ---

std::shared_ptr<Material> PaintBoard(const HeadOfficePlan& plan) {
    SurfacePainter painter(1024, 128, plan.accent, 3);
    // The painter's ground is the accent colour, and this field leaves 0.05 of it showing all
    // around as a frame.
    painter.Rect({0.05f, 0.05f}, {boardShare - 0.05f, 0.95f}, plan.wall, 0.06f, 0.01f);
    constexpr float legible = 2.5f;
    // The company's ink is used only if it stands out enough from the wall colour; otherwise one
    // that contrasts with the wall takes its place. The name is on the board either way.
    painter.Write(plan.name, {0.2f, 0.16f}, {boardShare - 0.2f, 0.84f},
                  MeasureContrast(plan.ink, plan.wall) < legible ? GetContrast(plan.wall) : plan.ink);
    auto material = Material::Create("lit", "Office Board");
    material->castsShadow = false;
    material->values.SetTexture("_MainTex", Texture::FromPicture(painter.GetPicture(), {.wrap = TextureWrap::Clamp}));
    return material;
}

void AddBoard(SceneObject& house, const HeadOfficePlan& plan) {
    const Stage& stage = GetStage(plan.level);
    const float half = (stage.width - 1.2f) * 0.5f;
    // The width follows the house and the height follows the width: 7.2 by 0.9 m at level 1, 10.2
    // by 1.275 m on the wider stages.
    const float height = 2 * half / boardShare;
    const float bottom = groundHeight - 0.15f;
    // With a porch the board moves out to z = 7.7, above the porch's front edge; else it hangs 0.3
    // m before the wall.
    const float z = depth * 0.5f + (stage.hasPorch ? 3.2f : 0.3f);
    MeshData board;
    // Starts at +x because that is the left side for someone facing the front, looking along -z.
    // Starting at -x would turn the name away.
    board.AddQuad({half, bottom, z}, {half, bottom + height, z}, {-half, bottom + height, z}, {-half, bottom, z});
    // A child of the house rather than of this object, because Refresh destroys only the house.
    house.AddChild("Board").AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(board), "Office Board"),
                                                                 PaintBoard(plan));
}

// Looks along +z.
Model BuildHouse(const HeadOfficePlan& plan) {
    const Stage& stage = GetStage(plan.level);
    const Coats coats = MixCoats(plan);
    Mason mason;
    AddGroundFloor(mason, stage, coats);
    for (int floor = 1; floor < stage.floors; ++floor) {
        AddUpperFloor(mason, stage, floor, coats);
    }
    const float roof = GetFoot(stage.floors);
    // The roof fits the highest floor, which may be slimmer than the ground floor.
    const Vector2 extent = GetExtent(stage, stage.floors - 1);
    // A fixed seed, so a rebuilt house gets the same roof again.
    Random random(2); // no bars wait for another floor
    AddFlatRoof(mason, random, extent.x, extent.y, roof, coats.paint);
    if (stage.hasClock) {
        AddClockTower(mason, roof, coats);
    } else {
        AddFlag(mason, {0, roof, depth * 0.3f}, coats);
    }
    return mason.Finish();
}

} // namespace

HeadOffice& HeadOffice::Add(SceneObject& yard, Vector3 place) {
    SceneObject& object = yard.AddChild("Head Office");
    object.SetLocalPose(place, Quaternion::Euler(0, 180, 0)); // towards the camera
    // The house itself is not built here: WhenStarted calls Refresh, so askCompany should be set
    // before that.
    return object.AddComponent<HeadOffice>();
}

Ref<HeadOffice> HeadOffice::Find() { return Scenes::FindFirst<HeadOffice>(true); }

float HeadOffice::GetHeight() const {
    // Goes by the plan last built, not by what askCompany would say now; before the first Refresh
    // that is the default, level 1, and the result 4.3 + 1 = 5.3 m.
    const Stage& stage = GetStage(_plan.level);
    return GetFoot(stage.floors) + (stage.hasClock ? 7.0f : 1.0f);
}

void HeadOffice::Refresh() {
    // An empty std::function would throw here, so askCompany must always hold something to call.
    const HeadOfficePlan plan = askCompany();
    // The check for a house is needed as well: a company whose plan equals the default would
    // otherwise never get one.
    if (_house && plan == _plan) {
        return;
    }
    _plan = plan;
    if (_house) {
        _house->Destroy();
    }
    // Placed at this object's origin without a turn of its own, so it takes over the pose set in
    // Add.
    _house = &ModelAsset::Make("House", BuildHouse(plan), GetTownMaterial(), {400})
                  .PlaceWithoutColliders(GetObject(), {}, Quaternion::Identity());
    if (!plan.name.empty()) {
        AddBoard(*_house, plan);
    }
}

} // namespace world
