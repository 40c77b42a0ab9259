#pragma once
// PerfSkin: colours, texts and small parts that the analyzer's panel and the panels of other tools are drawn with.

#include "engine/ui/ImmediateGui.h"
#include "game/devtools/analyzer/BoundAnalyzer.h"

#include <optional>
#include <string_view>

namespace devtools {

class PerfSkin {
    using Color = engine::Color;
    using Gui = engine::ImmediateGui;
    using GuiRect = engine::GuiRect;
    using Style = engine::GuiStyle;

public:
    // --- Colours ---

    static constexpr Color Accent{0.247f, 0.682f, 0.329f};
    static constexpr Color AccentText{0.055f, 0.176f, 0.086f};
    static constexpr Color StripLight{0.549f, 0.776f, 0.247f}, StripMid = Accent, StripDeep{0.122f, 0.541f, 0.298f};
    static constexpr Color Backdrop{0.055f, 0.063f, 0.078f, 0.94f};
    static constexpr Color Card{0.137f, 0.153f, 0.184f};
    static constexpr Color CardHi{0.18f, 0.2f, 0.239f};
    static constexpr Color Line{0.239f, 0.263f, 0.31f};
    static constexpr Color Track{0, 0, 0, 0.35f}; // of empty bars and graphs
    static constexpr Color TextHi{0.949f, 0.949f, 0.949f};
    static constexpr Color TextMid{0.647f, 0.69f, 0.749f};
    static constexpr Color TextDim{0.6f, 0.6f, 0.6f}; // captions, and what is missing
    static constexpr Color Good{0.3f, 0.75f, 0.4f};
    static constexpr Color Warn{0.95f, 0.7f, 0.2f};
    static constexpr Color Bad{1, 0.361f, 0.424f};
    // What the machine is busy with.
    static constexpr Color CpuMain{0.431f, 0.659f, 0.996f};
    static constexpr Color CpuRender{0.71f, 0.549f, 1};
    static constexpr Color Gpu{1, 0.541f, 0.361f};
    static constexpr Color Ram{0.31f, 0.82f, 0.771f};
    static constexpr Color Idle{0.29f, 0.318f, 0.384f};

    static Color ForSeverity(PerfSeverity severity);
    static Color ForBound(PerfBound bound);

    // --- Texts ---

    static const Style Label, Small, Tiny, Bold, Value, Huge, Big, Mono, Wrap, Chip, Button;

    // Pixels a unit, so that all of this is about as large on each screen.
    static float FitToScreen();

    // --- Parts ---

    static void CardBg(Gui& gui, GuiRect rect, float radius, bool isHighlighted = false);
    // Filled from the left. A mark stands between 0 and 1, or nowhere.
    static void Meter(Gui& gui, GuiRect rect, float fill01, Color color, float warnMark01 = 0.0f);
    static void ChipLabel(Gui& gui, GuiRect rect, std::string_view text, Color color);
    static float ChipWidth(Gui& gui, std::string_view text);
    // True when it was tapped. An active one has the colour of its tint.
    static bool FlatButton(Gui& gui, GuiRect rect, std::string_view label, bool isActive = false, Color tint = Accent);
    static void AccentStrip(Gui& gui, GuiRect rect);
};

} // namespace devtools
