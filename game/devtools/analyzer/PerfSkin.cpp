/*
 * Defines the shared text styles and draws small panel parts straight into the gui it is handed.
 * The caller gives each part its rectangle and repeats the call whenever the panel is drawn. Only
 * the accent strip's sprite is kept from one call to the next. Each part lays down its background
 * first, then its outline, mark or text.
 */
#include "game/devtools/analyzer/PerfSkin.h"

#include "engine/device/Window.h"
#include "engine/maths/Maths.h"

#include <algorithm>

using namespace engine;

namespace devtools {

// --- Texts ---

const GuiStyle PerfSkin::Label{.color = TextHi};
const GuiStyle PerfSkin::Small{.size = 11, .color = TextMid};
const GuiStyle PerfSkin::Tiny{.size = 10, .color = TextDim};
const GuiStyle PerfSkin::Bold{.weight = FontStyle::Bold, .color = TextHi};
const GuiStyle PerfSkin::Value{.weight = FontStyle::Bold, .horizontal = HorizontalAlignment::Right, .color = TextHi};
const GuiStyle PerfSkin::Huge{.size = 38, .weight = FontStyle::Bold, .color = TextHi};
const GuiStyle PerfSkin::Big{.size = 17, .weight = FontStyle::Bold, .color = TextHi};
const GuiStyle PerfSkin::Mono{.size = 11, .horizontal = HorizontalAlignment::Right, .color = TextMid};
const GuiStyle PerfSkin::Wrap{.size = 11, .vertical = VerticalAlignment::Top, .wraps = true, .color = TextMid};
const GuiStyle PerfSkin::Chip{
    .size = 9, .weight = FontStyle::Bold, .horizontal = HorizontalAlignment::Center, .color = TextHi};
const GuiStyle PerfSkin::Button{
    .size = 11, .weight = FontStyle::Bold, .horizontal = HorizontalAlignment::Center, .color = TextMid};

// --- Colours ---

Color PerfSkin::ForSeverity(PerfSeverity severity) {
    switch (severity) {
    case PerfSeverity::Critical:
        return Bad;
    case PerfSeverity::Warning:
        return Warn;
    // Whatever is neither Critical nor Warning counts as good, so a severity added later turns
    // green until it gets a case of its own.
    default:
        return Good;
    }
}

Color PerfSkin::ForBound(PerfBound bound) {
    switch (bound) {
    case PerfBound::PresentLimited:
        return Good;
    case PerfBound::CpuMain:
        return CpuMain;
    case PerfBound::CpuRender:
        return CpuRender;
    case PerfBound::Gpu:
        return Gpu;
    case PerfBound::Mixed:
        return Warn;
    default:
        return TextDim;
    }
}

// --- Parts ---

float PerfSkin::FitToScreen() {
    constexpr float smallScreen = 620.0f; // pixels
    const Vector2 pixels = Window::GetSize();
    // The shorter side decides, so turning a screen on its side changes nothing. 1920 x 1080 gives
    // 1080 / 620 = 1.74, a side of 600 is raised to 1, and one of 2160 (3.48) is held at 3.2.
    return Clamp(std::min(pixels.x, pixels.y) / smallScreen, 1.0f, 3.2f);
}

void PerfSkin::CardBg(Gui& gui, GuiRect rect, float radius, bool isHighlighted) {
    gui.Fill(rect, isHighlighted ? CardHi : Card, radius);
    gui.Outline(rect, Line, 1, radius);
}

void PerfSkin::Meter(Gui& gui, GuiRect rect, float fill01, Color color, float warnMark01) {
    const float radius = std::min(rect.height / 2, 6.0f);
    const float fill = Clamp01(fill01);
    gui.Fill(rect, Track, radius);
    if (fill > 0.001f) {
        // A bar is never narrower than it is high, which leaves room for its rounded ends. In a
        // track of 100 x 8, a fill of 0.02 would be 2 wide and is drawn 8 wide.
        gui.Fill({rect.x, rect.y, std::max(rect.height, rect.width * fill), rect.height}, color, radius);
    }
    // The default mark of 0 falls outside this open range, so no line is drawn. Otherwise it
    // stands out by one unit above and below the track.
    if (warnMark01 > 0.0f && warnMark01 < 1.0f) {
        gui.Fill({rect.x + rect.width * warnMark01, rect.y - 1, 1, rect.height + 2}, Color::White().WithAlpha(0.35f));
    }
}

void PerfSkin::ChipLabel(Gui& gui, GuiRect rect, std::string_view text, Color color) {
    gui.Fill(rect, color.WithAlpha(0.18f), rect.height / 2);
    gui.Text(rect, text, Chip, color);
}

float PerfSkin::ChipWidth(Gui& gui, std::string_view text) {
    constexpr float padding = 6.0f; // on both sides
    // Measures with the style that ChipLabel draws with; a change to one needs the other. A text
    // 30 wide gives a chip of 42.
    return gui.Measure(text, Chip).x + 2 * padding;
}

bool PerfSkin::FlatButton(Gui& gui, GuiRect rect, std::string_view label, bool isActive, Color tint) {
    constexpr float radius = 5.0f;
    const bool isHovered = gui.IsHovered(rect);
    gui.Fill(rect, isActive ? tint : isHovered ? CardHi : Card, radius);
    if (!isActive) {
        gui.Outline(rect, Line, 1, radius);
    }
    gui.Text(rect, label, Button, isActive ? AccentText : isHovered ? TextHi : TextMid);
    return gui.Button(rect);
}

void PerfSkin::AccentStrip(Gui& gui, GuiRect rect) {
    // Made at the first call and reused after that, so the texture isn't built again each time.
    static const Sprite strip = [] {
        constexpr int width = 128;
        constexpr float middle = 0.55f;
        Picture picture = Picture::Filled(width, 1, StripMid);
        for (int i = 0; i < width; ++i) {
            // Divides by width - 1 so that the last pixel reaches exactly 1, the full StripDeep.
            // Both blends meet in StripMid at 0.55, which leaves no seam: pixel 69 (0.543) is
            // still in the first, pixel 70 (0.551) in the second.
            const float t = static_cast<float>(i) / (width - 1);
            picture.SetPixel(i, 0,
                             t < middle ? Lerp(StripLight, StripMid, t / middle)
                                        : Lerp(StripMid, StripDeep, (t - middle) / (1 - middle)));
        }
        return Sprite("Accent strip", Texture::FromPicture(picture, {.hasMips = false, .wrap = TextureWrap::Clamp}));
    }();
    gui.Show(rect, strip, rect.height / 2);
}

} // namespace devtools
