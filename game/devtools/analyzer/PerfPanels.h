#pragma once
// PerfPanels: what the analyzer's panel consists of: rows with values, bars that say whether a value is too high, and
// cards that explain something. PerfLayout places them one below the other.

#include "game/devtools/analyzer/InsightEngine.h"
#include "game/devtools/analyzer/PerfSkin.h"

#include <string>
#include <string_view>

namespace devtools {

struct PerfLayout {
    engine::GuiRect area;
    float y; // of the next row

    PerfLayout(engine::GuiRect whole, float padding) : area(whole.Shrunk(padding)), y(area.y) {}
    engine::GuiRect Row(float height, float gapAfter);
    // One of `count` that share a row.
    static engine::GuiRect Cell(engine::GuiRect row, int index, int count, float gap = 4.0f);
};

// A value that is shown and judged; affects None has no chip.
struct PerfMeter {
    std::string_view label;
    float value = PerfSample::Missing;
    std::string_view text = {};
    PerfThreshold thresholds = {};
    PerfAffects affects = PerfAffects::None;
};

class PerfPanels {
    using Gui = engine::ImmediateGui;
    using GuiRect = engine::GuiRect;

public:
    static constexpr float FrameBreakdownHeight = 104.0f;

    static void InfoRow(Gui& gui, GuiRect rect, std::string_view label, std::string_view value,
                        engine::Color color = PerfSkin::TextHi);
    static void SectionHeader(Gui& gui, GuiRect rect, std::string_view title, std::string_view note = {});
    static void MeterRow(Gui& gui, GuiRect rect, const PerfMeter& meter);

    // What the frame waits for.
    static float BoundCardHeight(Gui& gui, const BoundResult& bound, float width);
    static void BoundCard(Gui& gui, GuiRect rect, const BoundResult& bound);
    static void FrameBreakdown(Gui& gui, GuiRect rect, const BoundResult& bound);

    // What to do about it.
    static float InsightHeight(Gui& gui, const PerfInsight& insight, float width);
    static void InsightCard(Gui& gui, GuiRect rect, const PerfInsight& insight);

    static engine::Color ChipColor(PerfAffects affects);
    static std::string MsLabel(float milliseconds);
    static std::string Num(float value, std::string_view pattern);

private:
    struct Stage {
        std::string_view label;
        float milliseconds;
        engine::Color color;
        bool isMarked; // the frame waits for it
    };
    static void StageRow(Gui& gui, GuiRect rect, const Stage& stage, float scale, float budget);
    static float WrapHeight(Gui& gui, std::string_view text, float width);
    // A card with a stripe in this colour; returns what lies beside that.
    static GuiRect StripedCard(Gui& gui, GuiRect rect, engine::Color color, float radius);
};

} // namespace devtools
