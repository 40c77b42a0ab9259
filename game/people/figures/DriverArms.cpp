#include "game/people/figures/DriverArms.h"

#include <array>

namespace people {

using engine::Color;
using engine::MeshData;
using engine::Vector3;

namespace {

constexpr Color skin = Color::FromHex(0x7E5340);
constexpr Color palm = Color::FromHex(0x946650);
constexpr Color khaki = Color::FromHex(0xA08350);

template <std::size_t count>
void AddLimb(MeshData& mesh, const std::array<Vector3, count>& path, const std::array<float, count>& radii, Color color,
             int sides = 8) {
    mesh.AddTube(path, radii, sides, color);
}

std::shared_ptr<engine::Mesh> Finish(MeshData mesh, const char* name) {
    auto made = engine::Mesh::Create(std::move(mesh), name);
    made->Release();
    return made;
}

} // namespace

std::shared_ptr<engine::Mesh> GetGrippingHand() {
    static const std::shared_ptr<engine::Mesh> mesh = [] {
        MeshData hand;
        for (int finger = 0; finger < 4; ++finger) { // from the first to the little one, round the bar
            const float y = 0.034f - 0.0215f * static_cast<float>(finger);
            const float size = finger == 3 ? 0.84f : finger == 1 ? 1.04f : 1.0f;
            const float out = 0.058f - 0.004f * static_cast<float>(finger == 3);
            AddLimb<7>(hand,
                       {Vector3{out - 0.012f, y, -0.020f},
                        {out, y, 0.000f},
                        {out - 0.006f, y, 0.022f},
                        {0.028f, y + 0.001f, 0.036f},
                        {0.002f, y + 0.002f, 0.033f},
                        {-0.018f, y + 0.003f, 0.016f},
                        {-0.022f, y + 0.004f, 0.008f}},
                       {0.0105f * size, 0.0118f * size, 0.0110f * size, 0.0102f * size, 0.0096f * size, 0.0085f * size,
                        0.0008f},
                       skin);
        }
        // The back of the hand, from the wrist to the knuckles: four soft ridges that run together.
        for (int ridge = 0; ridge < 4; ++ridge) {
            const float y = 0.031f - 0.0205f * static_cast<float>(ridge);
            AddLimb<4>(hand,
                       {gripWrist + Vector3{0.0f, 0.010f - 0.006f * static_cast<float>(ridge), -0.006f},
                        Vector3{0.062f, y * 0.72f - 0.008f, -0.046f},
                        {0.060f, y, -0.018f},
                        {0.056f, y, 0.004f}},
                       {0.017f, 0.0165f, 0.0140f, 0.0105f}, skin);
        }
        AddLimb<4>(hand,
                   {gripWrist + Vector3{-0.008f, 0, 0.006f},
                    Vector3{0.036f, -0.020f, -0.040f},
                    {0.024f, -0.004f, -0.026f},
                    {0.020f, 0.012f, -0.020f}},
                   {0.019f, 0.020f, 0.016f, 0.004f}, palm); // ball of the thumb
        AddLimb<6>(hand,
                   {Vector3{0.040f, -0.020f, -0.046f},
                    {0.022f, 0.002f, -0.040f},
                    {0.008f, 0.026f, -0.031f},
                    {0.000f, 0.044f, -0.025f},
                    {-0.004f, 0.057f, -0.021f},
                    {-0.005f, 0.062f, -0.019f}},
                   {0.0150f, 0.0138f, 0.0122f, 0.0112f, 0.0082f, 0.0008f}, skin);
        return Finish(std::move(hand), "Gripping Hand");
    }();
    return mesh;
}

std::shared_ptr<engine::Mesh> GetForearm() {
    static const std::shared_ptr<engine::Mesh> mesh = [] {
        MeshData arm;
        AddLimb<6>(arm,
                   {Vector3{0, 0, -0.016f},
                    {0, 0, 0.01f},
                    {0, 0, 0.05f},
                    {0, -0.002f, 0.12f},
                    {0, -0.004f, 0.19f},
                    {0, -0.004f, 0.26f}},
                   {0.0225f, 0.0265f, 0.0285f, 0.0370f, 0.0440f, 0.0450f}, skin, 14);
        AddLimb<2>(arm, {Vector3{0, 0, 0.022f}, {0, 0, 0.030f}}, {0.0295f, 0.0300f}, Color::FromHex(0xB8241C),
                   14); // a thread
        AddLimb<5>(arm,
                   {Vector3{0, -0.004f, 0.196f},
                    {0, -0.004f, 0.190f},
                    {0, -0.004f, 0.215f},
                    {0, -0.004f, 0.30f},
                    {0, 0.0f, 0.46f}},
                   {0.0450f, 0.0555f, 0.0575f, 0.0600f, 0.0660f}, khaki, 14);
        return Finish(std::move(arm), "Forearm");
    }();
    return mesh;
}

} // namespace people
