// What is screwed to the outside of the bus: lamps, bumpers, mirrors, rails; and the parts that turn.

#include "engine/core/StableHash.h"
#include "game/world/builders/BusParts.h"

#include <string>

namespace world {

using engine::Color;
using engine::Matrix4x4;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int trim = Slot(BusSlot::Trim);

// A round lamp that looks along `direction`, with a chrome ring.
void AddRoundLamp(MeshData& mesh, Vector3 center, float direction, float radius, BusSlot slot) {
    // Both outlines are in units of the lamp's radius, so one drawing serves headlamps and
    // indicators; `scaled` turns them into metres. At radius 0.115 the ring reaches 1.22 * 0.115 =
    // 0.14 m. Only the lens goes into the slot given by the caller, so it can light up apart from
    // the ring.
    static constexpr Vector2 lens[] = {{1.0f, 0.0f}, {0.85f, 0.14f}, {0.5f, 0.24f}, {0.0f, 0.28f}};
    static constexpr Vector2 ring[] = {{1.22f, 0.0f}, {1.2f, 0.15f}, {1.0f, 0.2f}, {1.0f, 0.0f}};
    const auto scaled = [&](auto& profile) {
        std::vector<Vector2> points;
        for (Vector2 point : profile) {
            points.push_back(point * radius);
        }
        return points;
    };
    MeshData lamp;
    lamp.AddLathe({}, scaled(lens), 16, Color::White(), Slot(slot));
    lamp.AddLathe({}, scaled(ring), 16, Coat(Surface::Metal, Color::FromHex(0xB8BCC2)), trim);
    // A lathe turns about y. With `direction` 1 the lamp is tipped to look along +z, with -1 along
    // -z.
    mesh.Append(lamp, Matrix4x4::Trs(center, Quaternion::Euler(90 * direction, 0, 0), Vector3::One()));
}

// The arm runs from the body to the upper edge of the mirror, half its height above its place. The
// lift is added here, because GetMirrorPlace knows nothing of it; the shift along z comes later,
// when AddBusFittings moves the whole front. The housing is 4.5 cm larger than the mirror, which
// leaves an even border.
void AddMirror(MeshData& mesh, float side, float lift) {
    const Vector3 foot{side * 1.16f, 2.62f + lift, 5.72f};
    const Matrix4x4 place = GetMirrorPlace(side);
    const Vector3 head = place.GetPosition() + Vector3{0, 0.5f * mirrorSize.y + lift, 0};
    const Vector3 path[] = {foot, {side * 1.42f, 2.70f + lift, 5.95f}, head};
    const float radius[] = {0.022f};
    mesh.AddTube(path, radius, 6, Plastic(), trim);
    MeshData housing;
    housing.AddBevelledBox({}, {mirrorSize.x + 0.045f, mirrorSize.y + 0.045f, 0.085f}, 0.03f, Plastic(), trim);
    mesh.Append(housing, MoveBy({0, lift, 0}) * place);
}

// On its plates; the same for a model in each run. Its route is the first two digits, as on the buses of other
// companies.
std::string GetNumber(const BusDesign& design) {
    const std::uint32_t hash = engine::StableHash(design.name) >> 8; // upper bits depend on all letters
    // The result lies between 1000 and 9999, so it has four digits without leading zeros.
    // AddNumberPlate divides its width by four, and AddBack takes the first two as the route, so
    // both need that length. Designs of one name get the same number.
    return std::to_string(1000 + hash % 9000);
}

// `size` is that of a digit.
void AddDigits(MeshData& mesh, const std::string& number, Vector3 center, Vector3 right, Vector2 size,
               const BusBoard& zero) {
    // Digits are spread evenly about the center: four of them give middle = 1.5 and offsets of
    // -1.5, -0.5, 0.5 and 1.5 widths. `number` must not be empty and must hold digits only.
    const float middle = 0.5f * static_cast<float>(number.size() - 1);
    for (std::size_t i = 0; i < number.size(); ++i) {
        // The digits stand side by side in the picture, so `zero` is the place of the 0 and a 7 is
        // found seven steps further on.
        const Vector2 shift{digitStep * static_cast<float>(number[i] - '0'), 0};
        AddBoard(mesh, center + right * (size.x * (static_cast<float>(i) - middle)), right, size,
                 {zero.low + shift, zero.high + shift});
    }
}

// The number stands below state and district.
void AddNumberPlate(MeshData& mesh, const std::string& number, Vector3 center, Vector3 right) {
    // `half` is one of two strips of equal height, so the plate is 0.36 x 0.17 m. Each strip is
    // moved from the center by half its own height, 0.0425 m, so that they meet without a gap.
    constexpr Vector2 half{0.36f, 0.085f};
    const Vector3 up{0, 0.5f * half.y, 0};
    AddBoard(mesh, center + up, right, half, plateBoard);
    AddDigits(mesh, number, center - up, right, {half.x / 4, half.y}, plateDigit);
}

// An index of classWords.
std::size_t FindClassWord(const BusDesign& design) {
    constexpr float reclining = 0.7f; // metres from row to row
    // The order of the questions matters. With berths, seatPitch is the length of a berth, so it
    // may be compared with the limit only after berths are ruled out. A coach with seats 0.76 m
    // apart gets 2, one with 0.65 m gets 1.
    return design.hasStraps ? 0 : design.hasBerths ? 3 : design.seatPitch > reclining ? 2 : 1;
}

// At the drawn front.
void AddFront(MeshData& mesh, float lift, const std::string& number) {
    for (float side : {-1.0f, 1.0f}) {
        AddRoundLamp(mesh, {side * 0.86f, 0.78f, 6.02f}, 1, 0.115f, BusSlot::HeadLamp);
        AddRoundLamp(mesh, {side * 0.58f, 0.78f, 6.035f}, 1, 0.095f, BusSlot::HeadLamp);
        AddRoundLamp(mesh, {side * 1.07f, 0.80f, 5.965f}, 1, 0.055f,
                     side < 0 ? BusSlot::LeftIndicator : BusSlot::RightIndicator);
        AddMirror(mesh, side, lift);
    }
    for (int bar = 0; bar < 4; ++bar) { // the grille
        mesh.AddBevelledBox({0, 0.67f + 0.075f * static_cast<float>(bar), 6.065f}, {0.72f, 0.03f, 0.03f}, 0.01f,
                            Steel(), trim);
    }
    mesh.AddBox({0, 0.78f, 6.045f}, {0.78f, 0.34f, 0.03f}, Plastic(), trim);
    mesh.AddBevelledBox({0, 0.42f, 5.98f}, {2.44f, 0.24f, 0.26f}, 0.05f, Plastic(), trim);
    // Whoever reads the front plate looks along -z and has the bus's left at the right hand, hence
    // Vector3::Left(). The plate at the back is read looking forwards and takes Right().
    AddNumberPlate(mesh, number, {0, 0.42f, 6.115f}, Vector3::Left());
}

// At the back of a bus of the drawn length.
void AddBack(MeshData& mesh, float lift, const std::string& number) {
    for (float side : {-1.0f, 1.0f}) {
        const float x = side * 1.04f;
        mesh.AddBevelledBox({x, 1.05f, -6.02f}, {0.24f, 0.78f, 0.03f}, 0.01f, Plastic(), trim);
        mesh.AddBevelledBox({x, 0.82f, -6.04f}, {0.19f, 0.26f, 0.04f}, 0.015f, Color::White(), Slot(BusSlot::TailLamp));
        mesh.AddBevelledBox({x, 1.08f, -6.04f}, {0.19f, 0.18f, 0.04f}, 0.015f, Color::White(),
                            Slot(side < 0 ? BusSlot::LeftIndicator : BusSlot::RightIndicator));
        mesh.AddBevelledBox({x, 1.29f, -6.04f}, {0.19f, 0.16f, 0.04f}, 0.015f, Color::White(),
                            Slot(BusSlot::ReverseLamp));
    }
    for (int slat = 0; slat < 7; ++slat) { // air for the engine
        mesh.AddBox({0, 0.72f + 0.085f * static_cast<float>(slat), -6.01f}, {1.5f, 0.035f, 0.03f}, Plastic(), trim);
    }
    mesh.AddBevelledBox({0, 0.42f, -5.98f}, {2.44f, 0.22f, 0.22f}, 0.05f, Plastic(), trim);
    AddNumberPlate(mesh, number, {0, 0.62f, -6.035f}, Vector3::Right());
    // The route number hangs on the upper part of the body and so rises with the lift, unlike the
    // lamps and the plate below it.
    AddDigits(mesh, number.substr(0, 2), {0, 2.66f + lift, -5.94f}, Vector3::Right(), {0.12f, 0.2f}, routeDigit);
}

void AddRoof(MeshData& mesh, const BusMeasures& bus) {
    const Color white = Coat(Surface::Metal, Color::FromHex(0xDCDDDA));
    // This box keeps its z on a bus of any length, while the two hatches below are measured from
    // the front and the back.
    mesh.AddBevelledBox({0, bus.height + 0.01f, -1.4f}, {1.5f, 0.20f, 2.6f}, 0.07f, white, trim);
    for (float z : {bus.front - 3.4f, bus.back + 1.8f}) {
        mesh.AddBevelledBox({0, bus.height - 0.03f, z}, {0.75f, 0.08f, 0.75f}, 0.03f, white, trim);
    }
}

void AddUnderside(MeshData& mesh, const BusMeasures& bus) {
    mesh.AddBox({0, 0.40f, 0}, {2.1f, 0.14f, bus.length - 0.4f}, Rubber(), trim);
    for (float axle : {bus.frontAxle, bus.rearAxle}) {
        // The axle lies 0.51 m above the road, the same as BusMeasures::wheelRadius, so that it
        // meets the middle of the wheels.
        const Vector3 path[] = {{-0.95f, 0.51f, axle}, {0.95f, 0.51f, axle}};
        const float radius[] = {0.09f};
        mesh.AddTube(path, radius, 6, Plastic(), trim);
    }
}

// Covers where the panels meet the net above them, except at the doors.
void AddRubbingStrips(MeshData& mesh, const BusMeasures& bus) {
    const Color strip = Coat(Surface::Metal, Color::FromHex(0x1A1B1E));
    const auto add = [&](float side, float back, float front) {
        mesh.AddBox({side * 1.278f, 1.15f, (back + front) * 0.5f}, {0.02f, 0.05f, front - back}, strip, trim);
    };
    add(1, bus.back + 0.25f, bus.front - 0.26f);
    // The right side has no doors and takes one strip. On the left, the doorways are stored from
    // front to back and are walked in reverse, so `back` moves forwards from one opening to the
    // next. The default bus gets strips from -5.75 to 0.01 and from 1.39 to 4.38, and none before
    // the front door.
    float back = bus.back + 0.25f;
    for (auto doorway = bus.doorways.rbegin(); doorway != bus.doorways.rend(); ++doorway) {
        add(-1, back, doorway->back);
        back = doorway->front;
    }
}

} // namespace

Color Rubber() { return Coat(Surface::Plaster, Color::FromHex(0x1C1C1E)); }
Color Plastic() { return Coat(Surface::Metal, Color::FromHex(0x2E3033)); }
Color Laminate() { return Coat(Surface::Metal, Color::FromHex(0xCFCBBF)); }
Color Steel() { return Coat(Surface::Metal, Color::FromHex(0xA9ADB2)); }
Color Chrome() { return Coat(Surface::Metal, Color::FromHex(0xC8CBCE)); }
Color RailYellow() { return Coat(Surface::Metal, Color::FromHex(0xE0A41E)); }

// `right` is the reader's right hand and so decides which way the board faces; it should be level
// and of length 1, as the board is always upright.
void AddBoard(MeshData& mesh, Vector3 center, Vector3 right, Vector2 size, const BusBoard& board, int slot) {
    const Vector3 side = right * (size.x * 0.5f);
    const Vector3 up{0, size.y * 0.5f, 0};
    mesh.AddQuad(center - side - up, center - side + up, center + side + up, center + side - up,
                 Coat(Surface::BusBoards), slot);
    // Relies on AddQuad putting its four vertices at the end of the list, with uv from 0 to 1 over
    // the quad. They are then squeezed into the board's part of the picture: 0 becomes `low` and 1
    // becomes `high`. Anything added between the quad and this loop would have its uv changed
    // instead.
    for (std::size_t i = mesh.vertices.size() - 4; i < mesh.vertices.size(); ++i) {
        Vector2& uv = mesh.vertices[i].uv;
        uv = {engine::Lerp(board.low.x, board.high.x, uv.x), engine::Lerp(board.low.y, board.high.y, uv.y)};
    }
}

void AddBusFittings(MeshData& mesh, const BusDesign& design, const BusMeasures& bus) {
    const float above = bus.lintel + 0.21f; // between the windows and the roof
    for (float side : {-1.0f, 1.0f}) {
        // On the right side the reader looks along -x and has the front of the bus at the right
        // hand, on the left side the back. Multiplying by `side` turns the direction, so neither
        // text is mirrored.
        AddBoard(mesh, {side * 1.236f, above, -1.4f}, Vector3::Forward() * side, {1.4f, 0.17f},
                 GetClassBoard(FindClassWord(design)));
    }
    const std::string number = GetNumber(design);
    // Front and back are drawn for the drawn length in meshes of their own, so that each can be
    // moved to its real end. The lift is handed in and not part of the move, since only some parts
    // rise with the floor. Roof, underside and strips use the real measures and need no move.
    MeshData front;
    AddFront(front, bus.lift, number);
    mesh.Append(front, MoveBy({0, 0, bus.front - drawnFront}));
    MeshData back;
    AddBack(back, bus.lift, number);
    mesh.Append(back, MoveBy({0, 0, bus.back + drawnFront}));
    AddRoof(mesh, bus);
    AddUnderside(mesh, bus);
    AddRubbingStrips(mesh, bus);
}

// The middle of the mirror for the drawn bus, without lift or shift along z. MakeMounts and
// AddMirror both start from here, which keeps the mount in line with the housing; each adds what
// is missing for its own bus.
Matrix4x4 GetMirrorPlace(float side) {
    return Matrix4x4::Trs({side * 1.53f, 2.10f, 5.98f}, Quaternion::Euler(0, side * mirrorTurn, 0), Vector3::One());
}

MeshData BuildBusWheel(bool isTwin, bool isFar) {
    // From the hub to the inner edge of the tyre: (radius, metres outwards).
    static constexpr Vector2 rim[] = {{0.0f, 0.03f},  {0.07f, 0.03f}, {0.09f, 0.0f},   {0.15f, -0.02f}, {0.15f, -0.02f},
                                      {0.20f, 0.03f}, {0.24f, 0.03f}, {0.27f, -0.03f}, {0.29f, 0.02f}};
    static constexpr Vector2 tyre[] = {{0.29f, 0.02f},  {0.33f, 0.045f}, {0.44f, 0.045f}, {0.49f, 0.02f},
                                       {0.51f, -0.02f}, {0.51f, -0.22f}, {0.48f, -0.27f}, {0.3f, -0.26f}};
    const int sides = isFar ? 10 : 26;
    MeshData wheel;
    // A lathe turns about y and wants its line from bottom to top.
    const auto addTurned = [&](std::span<const Vector2> profile, Color color, float shift) {
        std::vector<Vector2> points;
        for (auto point = profile.rbegin(); point != profile.rend(); ++point) {
            points.push_back({point->x, point->y + shift});
        }
        wheel.AddLathe({}, points, sides, color, trim);
    };
    addTurned(rim, Coat(Surface::Metal, Color::FromHex(0x85898E)), 0);
    addTurned(tyre, Rubber(), 0);
    if (isTwin) {
        // The second tyre sits 0.27 m further in. Rim and tyre share the point (0.29, 0.02), so
        // there is no gap between them.
        addTurned(tyre, Rubber(), -0.27f);
    }
    // A far wheel has no nuts and 10 sides in place of 26, which saves triangles where nobody
    // could see them.
    for (int nut = 0; nut < 10 && !isFar; ++nut) {
        const float angle = 2 * engine::pi * static_cast<float>(nut) / 10.0f;
        wheel.AddCylinder({std::cos(angle) * 0.12f, -0.02f, std::sin(angle) * 0.12f}, 0.014f, 0.012f, 0.035f, 4,
                          Steel(), trim, false);
    }
    MeshData turned;
    // Tips the axis from y to +x, so the outer face of the finished wheel looks along +x.
    turned.Append(wheel, Matrix4x4::Trs({}, Quaternion::Euler(0, 0, -90), Vector3::One()));
    return turned;
}

// The leaf stands on y = 0 and reaches along z from 0 to `width`, so its origin lies at the lower
// end of one upright edge. The glass fills what is left between the closed part and the upper
// frame: at a height of 2.0 m it runs from 0.55 to 1.94 m, with its middle at 1.245 m. Both sizes
// must leave room for frame and closed part.
MeshData BuildDoorLeaf(float width, float height) {
    MeshData leaf;
    const Color black = Coat(Surface::Metal, Color::FromHex(0x141517));
    const float edge = 0.06f;
    const float middle = width * 0.5f;
    const float kick = 0.55f; // closed below, glass above
    leaf.AddBox({0, height * 0.5f, edge * 0.5f}, {0.035f, height, edge}, black, trim);
    leaf.AddBox({0, height * 0.5f, width - edge * 0.5f}, {0.035f, height, edge}, black, trim);
    leaf.AddBox({0, height - edge * 0.5f, middle}, {0.035f, edge, width - 2 * edge}, black, trim);
    leaf.AddBox({0, kick * 0.5f, middle}, {0.03f, kick, width - 2 * edge}, black, trim);
    leaf.AddBox({0, (kick + height) * 0.5f - 0.03f, middle}, {0.008f, height - kick - edge, width - 2 * edge},
                Color::White(), Slot(BusSlot::Glass), engine::BoxSides::left | engine::BoxSides::right);
    const Vector3 rail[] = {{0.06f, 0.75f, width - 0.12f}, {0.06f, 1.45f, width - 0.12f}};
    const float radius[] = {0.015f};
    leaf.AddTube(rail, radius, 6, RailYellow(), trim);
    return leaf;
}

// The wiper turns about the origin and points up along y. The arm ends at 0.55 of the length and
// gets thinner on the way. The blade is centred at 0.62 and 0.72 long, so it covers from 0.26 to
// 0.98 of the length and overlaps the arm's end.
MeshData BuildWiper(float length) {
    MeshData wiper;
    const Vector3 arm[] = {{0, 0, 0.02f}, {0, length * 0.55f, 0.05f}};
    const float radii[] = {0.012f, 0.007f};
    wiper.AddTube(arm, radii, 5, Plastic(), trim);
    wiper.AddBox({0, length * 0.62f, 0.03f}, {0.02f, length * 0.72f, 0.025f}, Rubber(), trim);
    return wiper;
}

} // namespace world
