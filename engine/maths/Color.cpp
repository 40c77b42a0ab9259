#include "engine/maths/Color.h"

#include "engine/core/Text.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace engine {

namespace {

struct NamedColor {
    std::string_view name;
    std::uint32_t rgb;
};

constexpr std::array namedColors{
    NamedColor{"aqua", 0x00FFFF},   NamedColor{"black", 0x000000},   NamedColor{"blue", 0x0000FF},
    NamedColor{"brown", 0xA52A2A},  NamedColor{"cyan", 0x00FFFF},    NamedColor{"fuchsia", 0xFF00FF},
    NamedColor{"gray", 0x808080},   NamedColor{"green", 0x008000},   NamedColor{"grey", 0x808080},
    NamedColor{"lime", 0x00FF00},   NamedColor{"magenta", 0xFF00FF}, NamedColor{"maroon", 0x800000},
    NamedColor{"navy", 0x000080},   NamedColor{"olive", 0x808000},   NamedColor{"orange", 0xFFA500},
    NamedColor{"purple", 0x800080}, NamedColor{"red", 0xFF0000},     NamedColor{"silver", 0xC0C0C0},
    NamedColor{"teal", 0x008080},   NamedColor{"white", 0xFFFFFF},   NamedColor{"yellow", 0xFFFF00}};

std::string PrintBytes(std::initializer_list<float> shares) {
    std::string bytes;
    for (const float share : shares) {
        bytes += static_cast<char>(ToByte(share));
    }
    return ToUpper(ToHex(bytes));
}

float ToLight(float shown) { return shown <= 0.04045f ? shown / 12.92f : std::pow((shown + 0.055f) / 1.055f, 2.4f); }

float ToShown(float light) {
    return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1.0f / 2.4f) - 0.055f;
}

} // namespace

bool Color::TryParse(std::string_view text, Color& color) {
    const std::string name = ToLower(text);
    if (const auto* named = std::ranges::find(namedColors, name, &NamedColor::name); named != namedColors.end()) {
        color = FromHex(named->rgb);
        return true;
    }
    if (text.starts_with('#')) {
        text.remove_prefix(1);
    }
    std::string digits(text);
    if (digits.size() == 3 || digits.size() == 4) { // "F80" is short for "FF8800"
        digits.clear();
        for (const char digit : text) {
            digits.append(2, digit);
        }
    }
    std::uint32_t value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    if (error != std::errc() || end != digits.data() + digits.size() || (digits.size() != 6 && digits.size() != 8)) {
        return false;
    }
    color =
        digits.size() == 6 ? FromHex(value) : FromHex(value >> 8).WithAlpha(static_cast<float>(value & 255) / 255.0f);
    return true;
}

std::string Color::ToHtmlRgb() const { return PrintBytes({r, g, b}); }
std::string Color::ToHtmlRgba() const { return PrintBytes({r, g, b, a}); }

Color Color::FromHsv(float hue, float saturation, float value) {
    const auto channel = [&](float offset) {
        const float k = Repeat(offset + hue * 6.0f, 6.0f);
        return value - value * saturation * Clamp01(std::min(k, 4.0f - k));
    };
    return {channel(5), channel(3), channel(1), 1.0f};
}

void Color::ToHsv(float& hue, float& saturation, float& value) const {
    value = std::max({r, g, b});
    const float spread = value - std::min({r, g, b});
    saturation = value > 0.0f ? spread / value : 0.0f;
    if (spread <= 0.0f) {
        hue = 0.0f;
    } else if (value == r) {
        hue = Repeat((g - b) / spread / 6.0f, 1.0f);
    } else if (value == g) {
        hue = ((b - r) / spread + 2.0f) / 6.0f;
    } else {
        hue = ((r - g) / spread + 4.0f) / 6.0f;
    }
}

Color Color::ToLinear() const { return {ToLight(r), ToLight(g), ToLight(b), a}; }
Color Color::ToSrgb() const { return {ToShown(r), ToShown(g), ToShown(b), a}; }

Color Lerp(Color a, Color b, float share) {
    const float t = Clamp01(share);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

} // namespace engine
