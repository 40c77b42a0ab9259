#pragma once
// Color: red, green, blue and alpha as they are shown (sRGB), 0..1; brighter lights may go beyond.

#include "engine/core/Fields.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// A share of 0..1 as a byte of a picture; NaN gives 0.
constexpr std::uint8_t ToByte(float share) {
    return share > 0.0f ? static_cast<std::uint8_t>((share < 1.0f ? share : 1.0f) * 255.0f + 0.5f) : 0;
}

struct Color {
    float r = 1.0f;
    float g = 1.0f;
    float b = 1.0f;
    float a = 1.0f;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }

    // 0xRRGGBB, opaque.
    static constexpr Color FromHex(std::uint32_t rgb) {
        return {static_cast<float>(rgb >> 16 & 255) / 255.0f, static_cast<float>(rgb >> 8 & 255) / 255.0f,
                static_cast<float>(rgb & 255) / 255.0f, 1.0f};
    }

    // "#RGB", "#RRGGBB" or "#RRGGBBAA", with or without "#", or one of the usual colour names. False leaves `color`.
    static bool TryParse(std::string_view text, Color& color);
    // "RRGGBB" and "RRGGBBAA".
    std::string ToHtmlRgb() const;
    std::string ToHtmlRgba() const;
    // A byte each, red in the lowest, as the graphics card takes them.
    constexpr std::uint32_t ToBytes() const {
        return ToByte(r) | static_cast<std::uint32_t>(ToByte(g)) << 8 | static_cast<std::uint32_t>(ToByte(b)) << 16 |
               static_cast<std::uint32_t>(ToByte(a)) << 24;
    }

    // Hue, saturation and value, each 0..1.
    static Color FromHsv(float hue, float saturation, float value);
    void ToHsv(float& hue, float& saturation, float& value) const;

    // Between what is shown (sRGB) and the amount of light.
    Color ToLinear() const;
    Color ToSrgb() const;
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr bool operator==(const Color&) const = default;

    RECORD(Color, r, g, b, a)
};

constexpr Color operator*(Color c, float f) { return {c.r * f, c.g * f, c.b * f, c.a * f}; }
constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
constexpr Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }

// `share` is held within 0..1.
Color Lerp(Color a, Color b, float share);

} // namespace engine
