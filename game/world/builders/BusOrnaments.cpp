// What a driver decorates his place with: flowers along the windscreen, and a shrine.

#include "game/world/builders/BusParts.h"

namespace world {

using engine::Color;
using engine::Matrix4x4;
using engine::MeshData;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int trim = Slot(BusSlot::Trim);

Color Paint(std::uint32_t hex) { return Coat(Surface::Plaster, Color::FromHex(hex)); }
Color Gold() { return Coat(Surface::Metal, Color::FromHex(0xE0A83A)); }
Color Marigold(int number) { return Paint(number % 2 ? 0xF08414 : 0xF6C626); }

void AddBead(MeshData& mesh, Vector3 center, float radius, Color color, float tall = 1.0f) {
    AddBall(mesh, center, radius, color, tall, trim);
}

// Its gilded arch; `scale` widens the outline.
std::vector<Vector2> GetArch(Vector2 scale) {
    std::vector<Vector2> arch{{-0.085f, 0.03f}, {-0.085f, 0.15f}, {-0.055f, 0.205f}, {0.0f, 0.235f},
                              {0.055f, 0.205f}, {0.085f, 0.15f},  {0.085f, 0.03f}};
    for (Vector2& point : arch) {
        point = {point.x * scale.x, point.y * scale.y};
    }
    return arch;
}

// A row of coloured bulbs.
void AddBulbs(MeshData& mesh, const std::vector<Vector2>& arch) {
    static constexpr std::uint32_t colors[] = {0xFF3A28, 0x38D060, 0xFFC030, 0x4A80FF};
    int number = 0;
    for (std::size_t i = 0; i + 1 < arch.size(); ++i) {
        for (float share : {0.0f, 0.5f}) {
            const Vector2 point = Lerp(arch[i], arch[i + 1], share);
            AddBead(mesh, {point.x, point.y, 0.030f}, 0.0052f,
                    Coat(Surface::Lamplight, Color::FromHex(colors[number++ % 4])));
        }
    }
}

void AddLump(MeshData& mesh, Vector3 center, Vector3 half, Color color) {
    static constexpr Vector2 ball[] = {{0, -1}, {0.6f, -0.8f}, {0.95f, -0.3f}, {0.95f, 0.3f}, {0.6f, 0.8f}, {0, 1}};
    MeshData lump;
    lump.AddLathe({}, ball, 10, color, trim);
    mesh.Append(lump, Matrix4x4::Trs(center, Quaternion::Identity(), half));
}

// An arm or a trunk, round at its end.
void AddLimb(MeshData& mesh, std::initializer_list<Vector3> path, std::initializer_list<float> radii) {
    mesh.AddTube(std::span(path.begin(), path.size()), std::span(radii.begin(), radii.size()), 6, Gold(), trim);
    AddBead(mesh, *(path.end() - 1), *(radii.end() - 1) * 1.1f, Gold());
}

// Ganesh sits cross-legged, 15 cm tall, and looks at the driver.
void AddIdol(MeshData& mesh, Vector3 place) {
    MeshData idol;
    const Color cloth = Paint(0xD8541C);
    AddLump(idol, {0, 0.015f, -0.006f}, {0.045f, 0.015f, 0.030f}, cloth);
    AddLump(idol, {0, 0.046f, -0.003f}, {0.029f, 0.032f, 0.025f}, Gold());
    AddLump(idol, {0, 0.072f, 0.002f}, {0.031f, 0.014f, 0.017f}, Gold());
    AddLump(idol, {0, 0.097f, -0.006f}, {0.020f, 0.020f, 0.018f}, Gold());
    AddLimb(idol, {{0, 0.094f, -0.021f}, {0, 0.078f, -0.031f}, {-0.005f, 0.063f, -0.033f}, {-0.017f, 0.056f, -0.031f}},
            {0.0095f, 0.0080f, 0.0065f, 0.0050f}); // the trunk reaches for a sweet
    AddBead(idol, {-0.021f, 0.053f, -0.032f}, 0.0065f, Paint(0xF2E6C8));
    for (const float side : {-1.0f, 1.0f}) {
        AddLump(idol, {side * 0.031f, 0.012f, -0.016f}, {0.017f, 0.012f, 0.017f}, cloth); // knees
        AddLump(idol, {side * 0.029f, 0.099f, 0.0f}, {0.015f, 0.019f, 0.005f}, Gold());   // ears
        AddLimb(idol, {{side * 0.026f, 0.074f, 0}, {side * 0.048f, 0.078f, 0}, {side * 0.050f, 0.103f, -0.004f}},
                {0.0070f, 0.0060f, 0.0055f});
        AddLimb(idol, {{side * 0.026f, 0.070f, 0}, {side * 0.043f, 0.054f, -0.008f}, {side * 0.032f, 0.045f, -0.027f}},
                {0.0070f, 0.0060f, 0.0055f});
    }
    static constexpr Vector2 crown[] = {{0.019f, 0},      {0.020f, 0.007f}, {0.014f, 0.012f},
                                        {0.015f, 0.018f}, {0.006f, 0.032f}, {0, 0.037f}};
    idol.AddLathe({0, 0.112f, -0.004f}, crown, 10, Gold(), trim);
    AddBead(idol, {0, 0.108f, -0.024f}, 0.0035f, Paint(0xB81E1E), 1.5f); // on his forehead
    mesh.Append(idol, Matrix4x4::Trs(place, Quaternion::Identity(), Vector3::One()));
}

} // namespace

// Marigolds on a string, with leaves between them and an end that hangs down on each side.
MeshData BuildGarland() {
    constexpr int flowers = 34;
    constexpr float half = 0.98f;
    constexpr float sag = 0.11f;
    MeshData garland;
    for (int i = 0; i <= flowers; ++i) {
        const float share = static_cast<float>(i) / flowers;
        const Vector3 place{engine::Lerp(-half, half, share), -sag * 4 * share * (1 - share), 0};
        if (i % 6 == 3) {
            AddBead(garland, place, 0.016f, Paint(0x3E7A2C), 1.6f);
        } else {
            AddBead(garland, place, 0.023f, Marigold(i), 0.85f);
        }
    }
    constexpr int hanging = 7;
    for (float side : {-1.0f, 1.0f}) {
        for (int i = 1; i <= hanging; ++i) {
            const Vector3 place{side * half, -0.036f * static_cast<float>(i), 0};
            AddBead(garland, place, i == hanging ? 0.028f : 0.021f, i == hanging ? Paint(0xC8281E) : Marigold(i), 0.9f);
        }
    }
    return garland;
}

MeshData BuildShrine() {
    MeshData shrine;
    shrine.AddBevelledBox({0, 0.018f, 0}, {0.24f, 0.036f, 0.13f}, 0.010f, Gold(), trim);
    shrine.AddBevelledBox({0, 0.040f, -0.004f}, {0.20f, 0.012f, 0.10f}, 0.004f, Paint(0x9A1E22), trim);
    const std::vector<Vector2> border = GetArch({1.16f, 1.07f});
    shrine.AddPlate(border, 0.035f, 0.050f, Gold(), trim);
    shrine.AddPlate(GetArch(Vector2::One()), 0.030f, 0.036f, Paint(0x8E1C2A), trim);
    AddBulbs(shrine, border);
    AddIdol(shrine, {0, 0.045f, -0.002f});
    for (float side : {-1.0f, 1.0f}) { // oil lamps
        shrine.AddCylinder({side * 0.078f, 0.045f, -0.030f}, 0.012f, 0.017f, 0.014f, 8, Gold(), trim);
        AddBead(shrine, {side * 0.078f, 0.069f, -0.030f}, 0.0065f, Coat(Surface::Lamplight, Color::FromHex(0xFFB648)),
                1.7f);
    }
    for (int i = -3; i <= 3; ++i) {
        AddBead(shrine, {0.022f * static_cast<float>(i), 0.052f, -0.052f}, 0.012f, Marigold(i & 1), 0.8f);
    }
    return shrine;
}

} // namespace world
