// What a driver puts onto his dashboard, or hangs before the windscreen. He looks at all of it from behind.

#include "game/world/builders/BusAccessories.h"
#include "game/world/builders/BusParts.h"

namespace world {

using engine::Color;
using engine::Matrix4x4;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int town = static_cast<int>(AccessorySlot::Town);
constexpr int chrome = static_cast<int>(AccessorySlot::Chrome);

Color Paint(std::uint32_t hex) { return Coat(Surface::Plaster, Color::FromHex(hex)); }
Color Gilt() { return Coat(Surface::Metal, Color::FromHex(0xE0A83A)); }

void AddString(MeshData& mesh, Vector3 from, Vector3 to, std::uint32_t color = 0x241C18) {
    const Vector3 path[] = {from, to};
    const float radius[] = {0.0022f};
    mesh.AddTube(path, radius, 4, Paint(color), town);
}

void AddBead(MeshData& mesh, Vector3 center, float radius, Color color, float tall = 1.0f) {
    AddBall(mesh, center, radius, color, tall, town);
}

// Discs, one before the other, that face the driver: the largest first.
struct Disc {
    float radius;
    std::uint32_t color;
};

void AddDiscs(MeshData& mesh, Vector3 center, std::span<const Disc> discs) {
    MeshData flat;
    float height = 0;
    for (const Disc& disc : discs) {
        flat.AddCylinder({0, height, 0}, disc.radius, disc.radius * 0.96f, 0.005f, 20, Paint(disc.color), town);
        height += 0.0045f;
    }
    mesh.Append(flat, Matrix4x4::Trs(center, Quaternion::Euler(-90, 0, 0), Vector3::One()));
}

} // namespace

// Seven chillies and a lemon keep bad luck away.
MeshData BuildLemonAndChillies() {
    MeshData charm;
    AddString(charm, {}, {0, -0.17f, 0});
    static constexpr Vector2 chilli[] = {{0.0015f, -0.075f}, {0.006f, -0.05f}, {0.008f, -0.02f}, {0.005f, 0.0f}};
    for (int i = 0; i < 7; ++i) {
        const float turn = 360.0f / 7 * static_cast<float>(i);
        MeshData one;
        one.AddLathe({}, chilli, 6, Paint(i % 3 == 1 ? 0xC4211A : 0x2E7D2A), town);
        charm.Append(one, Matrix4x4::Trs({0, -0.045f - 0.006f * static_cast<float>(i), 0},
                                         Quaternion::Euler(0, turn, 0) * Quaternion::Euler(-38, 0, 0), Vector3::One()));
    }
    AddBead(charm, {0, -0.175f, 0}, 0.026f, Paint(0xF2D21F), 1.15f);
    AddBead(charm, {0, -0.212f, 0}, 0.008f, Paint(0x1B1A1A), 1.3f); // charcoal
    return charm;
}

MeshData BuildAmulet() {
    static constexpr Disc eye[] = {{0.042f, 0x163E9E}, {0.027f, 0xF4F4F0}, {0.018f, 0x4FA7DE}, {0.009f, 0x0C0D12}};
    MeshData amulet;
    AddString(amulet, {}, {0, -0.09f, 0});
    AddBead(amulet, {0, -0.07f, 0}, 0.009f, Gilt());
    AddDiscs(amulet, {0, -0.125f, 0.004f}, eye);
    static constexpr Vector2 tassel[] = {{0.011f, -0.075f}, {0.008f, -0.02f}, {0.004f, 0.0f}};
    amulet.AddLathe({0, -0.165f, 0}, tassel, 8, Paint(0x163E9E), town);
    return amulet;
}

// Across the whole windscreen, longer towards the sides, where they hide nothing of the road.
MeshData BuildFlowerStrings() {
    constexpr int strings = 30;
    MeshData flowers;
    for (int string = 0; string <= strings; ++string) {
        const float x = -1.02f + 2.04f * static_cast<float>(string) / strings;
        const int length = 1 + static_cast<int>(8.0f * x * x);
        for (int i = 0; i < length; ++i) {
            const bool isLast = i + 1 == length;
            AddBead(flowers, {x, -0.038f * static_cast<float>(i), 0}, isLast ? 0.024f : 0.018f,
                    Paint(isLast       ? 0xC2182E
                          : string % 2 ? 0xF5EFE2
                                       : 0xFFC21E),
                    0.85f);
        }
    }
    return flowers;
}

MeshData BuildTableClock() {
    static constexpr Disc face[] = {{0.060f, 0xF5F1E4}};
    MeshData clock;
    clock.AddBevelledBox({0, 0.010f, 0}, {0.10f, 0.020f, 0.05f}, 0.006f, Paint(0x5A2E1A), town);
    static constexpr Vector2 ring[] = {{0.060f, 0.0f}, {0.072f, 0.0f}, {0.074f, 0.018f}, {0.060f, 0.024f}};
    MeshData bezel;
    bezel.AddLathe({}, ring, 24, Color::White(), chrome);
    clock.Append(bezel, Matrix4x4::Trs({0, 0.088f, 0.010f}, Quaternion::Euler(-90, 0, 0), Vector3::One()));
    AddDiscs(clock, {0, 0.088f, 0.006f}, face);
    const Color ink = Paint(0x16171B);
    for (int hour = 0; hour < 12; ++hour) {
        const float angle = 2 * engine::pi * static_cast<float>(hour) / 12;
        clock.AddBox({0.049f * std::sin(angle), 0.088f + 0.049f * std::cos(angle), -0.0005f}, {0.005f, 0.005f, 0.003f},
                     ink, town);
    }
    clock.AddBox({0, 0.106f, -0.001f}, {0.0035f, 0.040f, 0.003f}, ink, town); // ten to three would lean over the hours
    clock.AddBox({0.013f, 0.088f, -0.001f}, {0.028f, 0.005f, 0.003f}, ink, town);
    return clock;
}

// His family, before a hill.
MeshData BuildPhotoFrame() {
    MeshData frame;
    frame.AddBevelledBox({0, 0.075f, 0.010f}, {0.16f, 0.13f, 0.012f}, 0.005f, Gilt(), town);
    const auto addSheet = [&](Vector2 middle, Vector2 size, float layer, std::uint32_t color) {
        frame.AddBox({middle.x, middle.y, 0.003f - 0.0015f * layer}, {size.x, size.y, 0.002f}, Paint(color), town);
    };
    addSheet({0, 0.075f}, {0.132f, 0.102f}, 0, 0x9CC7DE);
    addSheet({0, 0.042f}, {0.132f, 0.036f}, 1, 0x5E8F45);
    const std::uint32_t clothes[] = {0xC4382C, 0xF0B030, 0x2E5E9E};
    for (int i = 0; i < 3; ++i) {
        const float x = -0.034f + 0.034f * static_cast<float>(i);
        const float tall = i == 1 ? 0.026f : 0.044f; // a child between its parents
        addSheet({x, 0.036f + 0.5f * tall}, {0.026f, tall}, 2, clothes[i]);
        AddBead(frame, {x, 0.046f + tall, 0.0f}, 0.0085f, Paint(0x8A5A3C));
    }
    const Vector3 strut[] = {{0, 0.11f, 0.016f}, {0, 0.004f, 0.055f}};
    const float radius[] = {0.004f};
    frame.AddTube(strut, radius, 5, Gilt(), town);
    return frame;
}

MeshData BuildTableFan() {
    constexpr float high = 0.15f;
    constexpr float cage = 0.085f;
    MeshData fan;
    static constexpr Vector2 foot[] = {{0.045f, 0.0f}, {0.042f, 0.012f}, {0.012f, 0.022f}, {0.010f, 0.09f}};
    fan.AddLathe({}, foot, 14, Paint(0xE9E4D6), town);
    MeshData head; // looks up
    static constexpr Vector2 motor[] = {{0.0f, -0.06f}, {0.026f, -0.055f}, {0.028f, -0.01f}, {0.0f, -0.005f}};
    head.AddLathe({}, motor, 14, Paint(0xE9E4D6), town);
    for (int blade = 0; blade < 3; ++blade) {
        MeshData one;
        one.AddBox({0.040f, 0.008f, 0}, {0.062f, 0.003f, 0.042f}, Paint(0x3D8FC0), town);
        head.Append(one,
                    Matrix4x4::Trs(
                        {}, Quaternion::Euler(0, 120.0f * static_cast<float>(blade), 0) * Quaternion::Euler(18, 0, 0),
                        Vector3::One()));
    }
    const float wire[] = {0.0018f};
    for (int spoke = 0; spoke < 12; ++spoke) {
        const float angle = 2 * engine::pi * static_cast<float>(spoke) / 12;
        const Vector3 out{std::cos(angle), 0, std::sin(angle)};
        const Vector3 path[] = {out * 0.014f + Vector3{0, 0.030f, 0}, out * 0.06f + Vector3{0, 0.027f, 0}, out * cage,
                                out * 0.03f + Vector3{0, -0.02f, 0}};
        head.AddTube(path, wire, 4, Color::White(), chrome);
    }
    static constexpr Vector2 rim[] = {{cage - 0.003f, 0.0f}, {cage, -0.003f}, {cage + 0.003f, 0.0f}, {cage, 0.003f}};
    head.AddLathe({}, rim, 24, Color::White(), chrome);
    head.AddCylinder({0, 0.026f, 0}, 0.016f, 0.014f, 0.006f, 12, Paint(0xC4382C), town);
    fan.Append(head, Matrix4x4::Trs({0, high, 0}, Quaternion::Euler(-82, 0, 0), Vector3::One()));
    return fan;
}

MeshData BuildJukeBox() {
    MeshData box;
    box.AddBevelledBox({0, 0.085f, 0.03f}, {0.30f, 0.17f, 0.13f}, 0.018f, Paint(0x7A1E22), town);
    box.AddBevelledBox({0, 0.085f, -0.032f}, {0.275f, 0.145f, 0.012f}, 0.005f, Paint(0x17181B), town);
    static constexpr Disc speaker[] = {{0.048f, 0xB9BDC2}, {0.041f, 0x202227}, {0.016f, 0x55585E}};
    for (float side : {-1.0f, 1.0f}) {
        AddDiscs(box, {side * 0.085f, 0.080f, -0.037f}, speaker);
    }
    constexpr std::uint32_t lights[] = {0xFF3A28, 0xFFC030, 0x38D060, 0xFFC030, 0xFF3A28};
    for (int bar = 0; bar < 5; ++bar) {
        const float tall = 0.03f + 0.012f * static_cast<float>(2 - std::abs(bar - 2));
        box.AddBox({0.0085f * static_cast<float>(bar - 2), 0.055f + 0.5f * tall, -0.040f}, {0.006f, tall, 0.004f},
                   Coat(Surface::Lamplight, Color::FromHex(lights[bar])), town);
    }
    const Vector3 handle[] = {
        {-0.11f, 0.165f, 0.03f}, {-0.09f, 0.20f, 0.03f}, {0.09f, 0.20f, 0.03f}, {0.11f, 0.165f, 0.03f}};
    const float radius[] = {0.006f};
    box.AddTube(handle, radius, 6, Color::White(), chrome);
    return box;
}

} // namespace world
