/*
 * Works out the light of a hall for a given lamp power: the scene's lighting, the glow inside a
 * bus and a sign with shining letters. The reflection is not taken from the built room: rays from
 * the stage are cut with a box of HallMeasures and coloured by formula into a cube texture. That
 * cube is made once and shared by later calls, while power only scales intensities. The sign is
 * painted as a picture, then given its halo, then made a texture.
 */
#include "game/world/yard/HallLight.h"

#include "engine/render/MeshRenderer.h"
#include "game/world/builders/SurfacePainter.h"
#include "game/world/yard/HallRoom.h"

#include <bit>
#include <cmath>
#include <span>

using namespace engine;

namespace world {

namespace {

using Hall = HallMeasures;

// Packs a float into 16 bits by moving the exponent's bias from 127 to 15 and cutting the mantissa
// to its top 10 bits: 1.0 has exponent 127, so 15, and gives 0x3C00. Negative values and those
// below 2^-14 become 0. Nothing guards the upper end; the brightest light here is about 16, far
// below the format's limit.
std::uint16_t ToHalf(float value) {
    const auto bits = std::bit_cast<std::uint32_t>(std::max(value, 0.0f));
    const int exponent = static_cast<int>(bits >> 23) - 112;
    return exponent <= 0 ? 0 : static_cast<std::uint16_t>((exponent << 10) | ((bits >> 13) & 0x3FFu));
}

// What lies in this direction from the stage.
Vector3 GetLightFrom(Vector3 way) {
    const Vector3 eye{0, 1.5f, 0};
    // The distance along the ray to the wall it heads for on one axis. A ray almost parallel to
    // that axis's walls gets 1e9, so it never wins the minimum below and nothing is divided by
    // zero.
    const auto reach = [](float from, float step, float low, float high) {
        return std::fabs(step) < 1e-5f ? 1e9f : ((step > 0 ? high : low) - from) / step;
    };
    const float y = reach(eye.y, way.y, 0, Hall::ceiling);
    const float far = std::min({reach(eye.x, way.x, -Hall::halfWidth, Hall::halfWidth), y,
                                reach(eye.z, way.z, Hall::frontWall, Hall::backWall)});
    const Vector3 place = eye + way * far;
    const Vector3 warm{1.0f, 0.80f, 0.55f};
    // Comparing floats for equality works here because std::min hands back one of its arguments
    // unchanged.
    if (far == y && way.y > 0) {
        float light = 0.03f;
        // Strips across the whole width, at full strength up to 0.25 m from their middle and gone
        // at 0.42 m. Four of them share their z with the tubes that AddBeams hangs, so move both
        // together.
        for (float tube : {-20.5f, -14.5f, -8.5f, -2.5f, 3.5f}) {
            light += 16.0f * Clamp01((0.42f - std::fabs(place.z - tube)) * 6.0f);
        }
        return warm * light;
    }
    if (far == y) { // the red floor
        return Vector3{0.10f, 0.035f, 0.022f} * (0.6f + 0.04f * std::sqrt(place.x * place.x + place.z * place.z));
    }
    // Large soft windows high on the walls, a lit ledge below them.
    const auto rise = [&place](float from, float steepness) { return SmoothStep(0, 1, (place.y - from) * steepness); };
    // Fades in from 2.6 to 3.05 m and out from 4.95 to 5.40 m, as 1 / 2.2 is 0.45 m.
    const float pane = rise(2.6f, 2.2f) * (1 - rise(4.95f, 2.2f));
    const float ledge = rise(1.75f, 8.0f) * (1 - rise(1.855f, 8.0f));
    const Vector3 wall = Lerp(Vector3{0.05f, 0.055f, 0.065f}, Vector3{0.16f, 0.17f, 0.20f}, Clamp01(place.y / 6.0f));
    return wall + Vector3{0.86f, 0.93f, 1.0f} * (2.1f * pane) + warm * (2.0f * ledge);
}

std::shared_ptr<Texture> MakeReflection() {
    constexpr int size = 128;
    auto cube = Texture::Create(
        size, size, {.format = TextureFormat::Rgba16F, .isCube = true, .isSrgb = false, .wrap = TextureWrap::Clamp});
    std::vector<std::uint16_t> pixels;
    for (int side = 0; side < 6; ++side) {
        pixels.clear();
        for (int i = 0; i < size * size; ++i) {
            const float u = (static_cast<float>(i % size) + 0.5f) / size * 2 - 1;
            const float v = (static_cast<float>(i / size) + 0.5f) / size * 2 - 1;
            // One direction per face, in the order +x, -x, +y, -y, +z, -z that cube textures use;
            // the signs of u and v set how each face is turned.
            const Vector3 ways[] = {{1, -v, -u}, {-1, -v, u}, {u, 1, v}, {u, -1, -v}, {u, -v, 1}, {-u, -v, -1}};
            const Vector3 light = GetLightFrom(ways[side].Normalized());
            pixels.insert(pixels.end(), {ToHalf(light.x), ToHalf(light.y), ToHalf(light.z), ToHalf(1.0f)});
        }
        cube->UploadRaw(std::as_bytes(std::span(pixels)), side);
    }
    return cube;
}

// A mean over `reach` pixels to both sides, along rows or columns.
void Soften(std::vector<float>& cover, int step, int reach) {
    // The sums go into a second array, since averaging in place would read pixels that are already
    // softened. Places before the first or after the last pixel count as 0.
    std::vector<float> soft(cover.size());
    const auto get = [&cover](int place) {
        return place >= 0 && place < static_cast<int>(cover.size()) ? cover[static_cast<std::size_t>(place)] : 0.0f;
    };
    for (int i = 0; i < static_cast<int>(cover.size()); ++i) {
        for (int away = -reach; away <= reach; ++away) {
            soft[static_cast<std::size_t>(i)] += get(i + away * step) / static_cast<float>(2 * reach + 1);
        }
    }
    cover = std::move(soft);
}

// What letters of light throw onto the wall behind them.
void AddHalo(Picture& picture) {
    constexpr int reach = 13;
    const float light[] = {1.0f, 0.42f, 0.10f};
    std::vector<float> cover;
    for (std::size_t i = 3; i < picture.rgba.size(); i += 4) {
        cover.push_back(static_cast<float>(picture.rgba[i]) / 255.0f);
    }
    // Two passes along rows and two along columns: a repeated mean falls off smoothly, where a
    // single one would leave a boxy edge. Each pass spreads the light by 13 pixels, so it ends 26
    // away.
    for (int step : {1, 1, picture.width, picture.width}) {
        Soften(cover, step, reach);
    }
    for (std::size_t i = 0; i < cover.size(); ++i) {
        std::uint8_t* pixel = &picture.rgba[i * 4];
        const float letter = static_cast<float>(pixel[3]) / 255.0f;
        // Full letters get no halo and keep their colour; where there is no letter, only the
        // halo's colour remains. With letter 0.5 and cover 0.5 the halo is 0.155 and the new alpha
        // 0.655, and both colours are weighted by their share of it.
        const float halo = 0.62f * cover[i] * (1 - letter);
        const float all = std::max(letter + halo, 1e-3f);
        for (int channel = 0; channel < 3; ++channel) {
            pixel[channel] = static_cast<std::uint8_t>(
                (static_cast<float>(pixel[channel]) * letter + 255 * light[channel] * halo) / all);
        }
        pixel[3] = static_cast<std::uint8_t>(255.0f * Clamp01(letter + halo));
    }
}

} // namespace

SceneLighting GetHallLight(float power) {
    // Painted on the first call only, as it does not depend on power.
    static const std::shared_ptr<Texture> reflection = MakeReflection();
    SceneLighting light;
    light.sunDirection = Vector3{-0.30f, 0.70f, -0.62f}.Normalized();
    light.sunColor = Color::FromHex(0xFFEBD2);
    // Dark lamps leave 15 % of the sun, 0.465 of 3.1, so the hall is never quite black.
    light.sunIntensity = 3.1f * Lerp(0.15f, 1.0f, power);
    light.shadowStrength = 0.85f;
    light.shadowDistance = 45.0f;
    light.ambientSky = Color::FromHex(0xA9B4C8);
    light.ambientEquator = Color::FromHex(0x8A8C96);
    light.ambientGround = Color::FromHex(0x6B4238);
    light.ambientIntensity = 0.85f * Lerp(0.35f, 1.0f, power);
    light.hasFog = false;
    light.reflection = reflection;
    light.reflectionIntensity = Lerp(0.08f, 1.0f, power);
    light.exposure = 0.62f;
    return light;
}

LitRoom GetCabinLight(const SceneObject& bus, float power) {
    const Ref<MeshRenderer> renderer = bus.FindChild("Body")->GetComponent<MeshRenderer>();
    constexpr float low = 0.75f; // above the road
    float ceiling = 3.05f;
    // The last material with a cabin height above `low` decides; without one the ceiling stays at
    // 3.05 m.
    for (const auto& material : renderer->materials) {
        if (const Vector4 cabin = material->values.GetVector("_Cabin"); cabin.w > low) {
            ceiling = cabin.w + 0.09f;
        }
    }
    LitRoom room;
    room.brightness = room.brightnessInFront = 2.0f * power;
    room.halfSize = {1.25f, 0.5f * (ceiling - low), 0.5f * renderer->GetLocalBounds().GetSize().z - 0.2f};
    // First into the space of the bus, then down by the height of the cabin's middle, so that the
    // box lies around the origin. With the default ceiling that is 1.9 m, and half the height is
    // 1.15 m.
    room.fromWorld = Matrix4x4::Trs({0, -0.5f * (ceiling + low), 0}, Quaternion::Identity(), Vector3::One()) *
                     bus.GetLocalToWorld().Inverse();
    return room;
}

std::shared_ptr<Texture> PaintLightSign(std::string_view text) {
    SurfacePainter painter(1024, 128, Color::Clear(), 3);
    constexpr float margin = 1.4f; // on narrow screens the ends of the board lie outside
    painter.Write(text, {margin, 0.16f}, {8.0f - margin, 0.84f}, Color::FromHex(0xFFC766));
    Picture picture = painter.GetPicture();
    AddHalo(picture);
    return Texture::FromPicture(picture, {.wrap = TextureWrap::Clamp});
}

} // namespace world
