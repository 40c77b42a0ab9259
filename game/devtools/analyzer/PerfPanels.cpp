/*
 * Turns samples, limits and insights into rows, meters and cards, drawn with the colours and
 * styles of PerfSkin. PerfLayout hands out rectangles from top to bottom, and the other functions
 * draw into the one they are given. Cards with wrapped text come in pairs: the caller asks the
 * height function first, takes a row of that height and then draws the card into it. The numbers
 * in a height function repeat the rows and gaps of its card, so both have to change together.
 */
#include "game/devtools/analyzer/PerfPanels.h"

#include "engine/core/Format.h"
#include "engine/maths/Maths.h"

#include <algorithm>

using namespace engine;

namespace devtools {

// Moves y on by height and gap: at 10, Row(24, 8) returns 10 to 34 and leaves y at 42. Nothing
// stops it at the area's bottom; pages that scroll depend on that.
GuiRect PerfLayout::Row(float height, float gapAfter) {
    const GuiRect row{area.x, y, area.width, height};
    y += height + gapAfter;
    return row;
}

GuiRect PerfLayout::Cell(GuiRect row, int index, int count, float gap) {
    // One gap is added to the width because the last cell has none behind it. For 300 wide, 4
    // cells and a gap of 4 the step is 76 and each cell 72, so the last one runs from 228 to 300.
    // count must not be zero.
    const float step = (row.width + gap) / static_cast<float>(count);
    return {row.x + static_cast<float>(index) * step, row.y, step - gap, row.height};
}

// --- Rows ---

std::string PerfPanels::Num(float value, std::string_view pattern) {
    return PerfSample::Has(value) ? FormatNumber(value, pattern) : "—";
}

std::string PerfPanels::MsLabel(float milliseconds) {
    return PerfSample::Has(milliseconds) ? FormatNumber(milliseconds, "0.0") + " ms" : "—";
}

float PerfPanels::WrapHeight(Gui& gui, std::string_view text, float width) {
    // Measures in the Wrap style, so the text has to be drawn in that style and at the same width
    // to fit.
    return gui.Measure(text, PerfSkin::Wrap, width).y;
}

void PerfPanels::InfoRow(Gui& gui, GuiRect rect, std::string_view label, std::string_view value, Color color) {
    const float middle = rect.width * 0.55f;
    gui.Text({rect.x, rect.y, middle, rect.height}, label, PerfSkin::Small);
    gui.Text({rect.x + middle, rect.y, rect.width - middle, rect.height}, value, PerfSkin::Value, color);
}

void PerfPanels::SectionHeader(Gui& gui, GuiRect rect, std::string_view title, std::string_view note) {
    // Title and note get 60% each, from opposite sides, so they share the middle fifth: of 100
    // units, 0 to 60 and 40 to 100. Long texts on both sides would meet there.
    const float width = rect.width * 0.6f;
    gui.Text({rect.x, rect.y, width, rect.height}, title, PerfSkin::Tiny);
    gui.Text({rect.GetRight() - width, rect.y, width, rect.height}, note, PerfSkin::Mono, PerfSkin::TextDim);
    gui.Fill({rect.x, rect.GetBottom() - 1, rect.width, 1}, PerfSkin::Line);
}

Color PerfPanels::ChipColor(PerfAffects affects) {
    const auto has = [affects](PerfAffects flag) { return (static_cast<int>(affects) & static_cast<int>(flag)) != 0; };
    // For several flags the first match in this order decides: Gpu with Ram gets the Gpu colour,
    // and so does CpuRender with Gpu.
    return has(PerfAffects::Gpu)         ? PerfSkin::Gpu
           : has(PerfAffects::CpuRender) ? PerfSkin::CpuRender
           : has(PerfAffects::CpuMain)   ? PerfSkin::CpuMain
           : has(PerfAffects::Ram)       ? PerfSkin::Ram
                                         : PerfSkin::TextMid;
}

static float GetWarnMark(const PerfThreshold& thresholds) {
    // The warning's place as a share of the critical value: 1700 of 2000 gives 0.85. Without a
    // critical value it is 0, which avoids dividing by zero.
    return thresholds.critical > 0.0f ? thresholds.warn / thresholds.critical : 0.0f;
}

void PerfPanels::MeterRow(Gui& gui, GuiRect rect, const PerfMeter& meter) {
    constexpr float textHeight = 16.0f;
    // A missing value still gets its row, with a dash, an empty bar and no warning mark, so the
    // rows below keep their places.
    const bool isThere = PerfSample::Has(meter.value);
    const Color color = PerfSkin::ForSeverity(meter.thresholds.Grade(meter.value));
    const float half = rect.width / 2;
    gui.Text({rect.x, rect.y, half, textHeight}, meter.label, PerfSkin::Small);
    gui.Text({rect.x + half, rect.y, half - 4, textHeight}, isThere ? meter.text : "—", PerfSkin::Value,
             isThere ? color : PerfSkin::TextDim);
    const GuiRect bar{rect.x, rect.y + 19, rect.width, 5};
    PerfSkin::Meter(gui, bar, isThere ? meter.thresholds.Fill01(meter.value) : 0.0f, color,
                    isThere ? GetWarnMark(meter.thresholds) : 0.0f);
    if (meter.affects == PerfAffects::None) {
        return;
    }
    const std::string_view chip = InsightEngine::AffectsLabel(meter.affects);
    const float chipWidth = PerfSkin::ChipWidth(gui, chip) + 6;
    const float chipPlace = gui.Measure(meter.label, PerfSkin::Small).x + 8;
    // For a row of 400 the chip has to end by 220. If the label is too long for that, the chip is
    // left out and the label stays whole.
    if (chipPlace <= rect.width * 0.55f - chipWidth) { // else it would reach the value
        PerfSkin::ChipLabel(gui, {rect.x + chipPlace, rect.y + 2, chipWidth, 12}, chip, ChipColor(meter.affects));
    }
}

// --- What the frame waits for ---

GuiRect PerfPanels::StripedCard(Gui& gui, GuiRect rect, Color color, float radius) {
    PerfSkin::CardBg(gui, rect, radius);
    // Starts and ends 2 units inside the rounded corners: with radius 10 and a height of 100 it
    // runs from 8 to 92. The returned rectangle begins 6 further right, clear of the strip.
    gui.Fill({rect.x, rect.y + radius - 2, 3, rect.height - 2 * radius + 4}, color, 2);
    return {rect.x + 6, rect.y, rect.width - 6, rect.height};
}

float PerfPanels::BoundCardHeight(Gui& gui, const BoundResult& bound, float width) {
    // The 26 is the strip's 6 plus a padding of 10 on both sides. The 72 holds the fixed rows of
    // BoundCard with their gaps, 13 + 2 + 24 + 6 = 45, then 20 of padding and 7 to spare.
    return WrapHeight(gui, bound.detail, width - 26) + 72;
}

void PerfPanels::BoundCard(Gui& gui, GuiRect rect, const BoundResult& bound) {
    const Color color = PerfSkin::ForBound(bound.bound);
    PerfLayout layout(StripedCard(gui, rect, color, 10), 10);
    gui.Text(layout.Row(13, 2), "WHAT'S LIMITING THE FRAME", PerfSkin::Tiny);
    const GuiRect headline = layout.Row(24, 6);
    gui.Text(headline, bound.headline.empty() ? "—" : bound.headline, PerfSkin::Big, color);
    // An unknown limit has no confidence worth showing. Otherwise 0.5, for example, reads as
    // moderate.
    if (bound.bound != PerfBound::Unknown) {
        const char* confidence = bound.confidence >= 0.66f   ? "high confidence"
                                 : bound.confidence >= 0.33f ? "moderate confidence"
                                                             : "low confidence";
        gui.Text({headline.GetRight() - 130, rect.y + 10, 130, 13}, confidence, PerfSkin::Mono, PerfSkin::TextDim);
    }
    gui.Text(layout.Row(WrapHeight(gui, bound.detail, layout.area.width), 0), bound.detail, PerfSkin::Wrap);
}

void PerfPanels::FrameBreakdown(Gui& gui, GuiRect rect, const BoundResult& bound) {
    PerfSkin::CardBg(gui, rect, 10);
    PerfLayout layout(rect, 10);
    gui.Text(layout.Row(13, 3), "FRAME BREAKDOWN — in parallel, the longest one sets your frame rate", PerfSkin::Tiny);
    // The 0 keeps the scale from going negative, and the 5% leaves some room behind the longest
    // bar.
    const float longest = std::max({bound.cpuMainBusyMs, bound.cpuRenderMs, bound.gpuMs, bound.frameMs, 0.0f}) * 1.05f;
    // Keeps the budget line at 80% of the width or further left. With a budget of 16 and a longest
    // stage of 12 the scale is 20; with a longest of 40 it is 42 and the line moves to about 38%.
    const float scale = std::max(longest, bound.budgetMs * 1.25f);
    const Stage stages[] = {
        {"Main thread", bound.cpuMainBusyMs, PerfSkin::CpuMain, bound.bound == PerfBound::CpuMain},
        {"Render thread", bound.cpuRenderMs, PerfSkin::CpuRender, bound.bound == PerfBound::CpuRender},
        {"GPU", bound.gpuMs, PerfSkin::Gpu, bound.bound == PerfBound::Gpu},
        {"Waiting (VSync)", bound.presentWaitMs, PerfSkin::Idle, bound.bound == PerfBound::PresentLimited},
    };
    for (const Stage& stage : stages) {
        StageRow(gui, layout.Row(18, 0), stage, scale, bound.budgetMs);
    }
}

void PerfPanels::StageRow(Gui& gui, GuiRect rect, const Stage& stage, float scale, float budget) {
    constexpr float labelWidth = 92.0f, valueWidth = 56.0f;
    const bool isThere = PerfSample::Has(stage.milliseconds);
    const Color textColor = stage.isMarked ? PerfSkin::TextHi : PerfSkin::TextMid;
    // The bar gets what label and value leave, less a gap of 6: 246 of 400.
    const GuiRect bar{rect.x + labelWidth, rect.y + 5, rect.width - labelWidth - valueWidth - 6, rect.height - 10};
    gui.Text({rect.x, rect.y, labelWidth, rect.height}, stage.label, PerfSkin::Small, textColor);
    gui.Text({rect.GetRight() - valueWidth, rect.y, valueWidth, rect.height}, MsLabel(stage.milliseconds),
             PerfSkin::Mono, isThere ? textColor : PerfSkin::TextDim);
    gui.Fill(bar, PerfSkin::Track, 4);
    // The empty track and the dash are already drawn, so a stage without a time keeps its row.
    if (!isThere) {
        return;
    }
    const auto getPlace = [&](float milliseconds) {
        return scale > 0.0f ? bar.width * Clamp01(milliseconds / scale) : 0.0f;
    };
    // At least 2 units wide, so that a very short stage can still be seen.
    gui.Fill({bar.x, bar.y, std::max(2.0f, getPlace(stage.milliseconds)), bar.height},
             stage.color.WithAlpha(stage.isMarked ? 1.0f : 0.55f), 4);
    if (scale > 0.0f && budget > 0.0f) {
        gui.Fill({bar.x + getPlace(budget), bar.y - 3, 1, bar.height + 6}, Color::White().WithAlpha(0.45f));
    }
}

// --- What to do about it ---

float PerfPanels::InsightHeight(Gui& gui, const PerfInsight& insight, float width) {
    // The text is narrower by 40: the 26 of strip and padding, and the 14 that InsightCard indents
    // for the arrow. The 4 is the gap between effect and action.
    const float action = insight.action.empty() ? 0.0f : WrapHeight(gui, insight.action, width - 40) + 4;
    // The 30 is the upper padding of 10 and the title's 16 + 4, the 8 is the meter's 4 + 4, and
    // the last 10 is the lower padding.
    return WrapHeight(gui, insight.effect, width - 26) + 30 + action + (insight.hasMeter ? 8.0f : 0.0f) + 10;
}

void PerfPanels::InsightCard(Gui& gui, GuiRect rect, const PerfInsight& insight) {
    const Color color = PerfSkin::ForSeverity(insight.severity);
    PerfLayout layout(StripedCard(gui, rect, color, 8), 10);
    GuiRect title = layout.Row(16, 4);
    if (insight.affects != PerfAffects::None) {
        const std::string_view chip = InsightEngine::AffectsLabel(insight.affects);
        const float width = PerfSkin::ChipWidth(gui, chip) + 6;
        PerfSkin::ChipLabel(gui, {title.GetRight() - width, title.y + 2, width, 13}, chip, ChipColor(insight.affects));
        // Shortens the title by the chip and a gap of 6, so that the two don't overlap.
        title.width -= width + 6;
    }
    gui.Text(title, insight.title, PerfSkin::Bold);
    if (insight.hasMeter) {
        PerfSkin::Meter(gui, layout.Row(4, 4), insight.Fill01(), color, GetWarnMark({insight.warn, insight.critical}));
    }
    gui.Text(layout.Row(WrapHeight(gui, insight.effect, layout.area.width), 4), insight.effect, PerfSkin::Wrap);
    if (!insight.action.empty()) {
        // Must stay the same as the indent contained in the 40 of InsightHeight, or the action
        // wraps into more lines than its card has room for.
        constexpr float indent = 14.0f;
        GuiRect action = layout.Row(WrapHeight(gui, insight.action, layout.area.width - indent), 0);
        gui.Text({action.x, action.y, indent, indent}, "→", PerfSkin::Wrap, PerfSkin::TextDim);
        gui.Text({action.x + indent, action.y, action.width - indent, action.height}, insight.action, PerfSkin::Wrap,
                 PerfSkin::TextDim);
    }
}

} // namespace devtools
