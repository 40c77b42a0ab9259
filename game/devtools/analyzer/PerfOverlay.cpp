/*
 * Draws the analyzer's chip or panel anew on each call, from strings and one graph that are kept
 * between calls and renewed on timers. Colours, meter bars and the frame breakdown mostly come
 * straight from the collector, so they can be slightly ahead of the kept texts. Clicks are handled
 * while drawing: they change the open tab or go to the monitor, which keeps mode, scale and
 * recording. Setting _nextTexts or _nextGraphs to zero makes the next Draw renew that part at
 * once. The page's height is known only after it is drawn, so scrolling relies on the height from
 * the previous call.
 */
#include "game/devtools/analyzer/PerfOverlay.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "game/devtools/analyzer/PerfMonitor.h"
#include "game/devtools/analyzer/PerfSceneCensus.h"

#include <algorithm>

using namespace engine;

namespace devtools {

constexpr Color limitLine{1, 0.36f, 0.42f, 0.6f};

void PerfOverlay::Draw(Gui& gui, PerfHudMode mode) {
    const double now = Time::GetRealNow();
    // Zero at first, so the first Draw fills the texts before they are shown. The next time counts
    // from now, not from when it was due: if 10.2 was due and the frame comes at 10.9, the next is
    // at 11.1, with no catching up.
    if (now >= _nextTexts) {
        _nextTexts = now + TextRefreshInterval;
        RefreshTexts();
    }
    // The chip has no graph, so this work is left out until the panel is open.
    if (now >= _nextGraphs && mode == PerfHudMode::Full) {
        _nextGraphs = now + GraphRefreshInterval;
        RefreshGraphs();
    }
    // Clamped here too, since the monitor loads the stored scale as it is, without going through
    // SetHudScale.
    gui.SetScale(PerfSkin::FitToScreen() * Clamp(UserScale, SmallestScale, LargestScale));
    // mode is a copy, so a click below that changes the monitor's mode shows in the next Draw.
    // Hidden needs no case, because the monitor disables the gui for it.
    if (mode == PerfHudMode::Compact) {
        DrawChip(gui, gui.GetSafeArea());
    } else {
        DrawPanel(gui, gui.GetSafeArea());
    }
}

// --- Texts and graphs ---

void PerfOverlay::RefreshTexts() {
    const PerfCollector& collector = _monitor.GetCollector();
    const PerfSample& sample = collector.GetSmoothed();
    const PerfTierBudget& tier = collector.GetTier();
    PerfHistory& history = _monitor.GetCollector().GetHistory();
    // Average and 1% low cover everything the history holds, not just the time since the last
    // refresh.
    const int all = history.GetCount();
    // A value that isn't there becomes a bare dash, without the unit.
    const auto withUnit = [](float value, std::string_view pattern, const char* unit) {
        return PerfSample::Has(value) ? FormatNumber(value, pattern) + unit : "—";
    };
    const auto showMB = [&](float value) { return withUnit(value, "0", " MB"); };

    _texts.fps = PerfPanels::Num(sample.fps, "0");
    _texts.frameMs = PerfPanels::MsLabel(sample.frameMs);
    _texts.averageFps = withUnit(history.AverageFps(all), "0", " FPS");
    _texts.low1 = withUnit(history.OnePercentLowFps(all), "0", " FPS");
    _texts.stateChanges = PerfPanels::Num(sample.stateChanges, "0");
    _texts.batches = PerfPanels::Num(sample.batches, "0");
    _texts.drawCalls = PerfPanels::Num(sample.drawCalls, "0");
    _texts.triangles = InsightEngine::FormatCount(sample.triangles);
    _texts.vertices = InsightEngine::FormatCount(sample.vertices);
    _texts.shadowCasters = PerfPanels::Num(sample.shadowCasters, "0");
    _texts.process = showMB(sample.systemUsedMB);
    _texts.textures = showMB(sample.textureMB);
    _texts.graphics = showMB(sample.gfxUsedMB);
    _texts.meshes = showMB(sample.meshMB);

    const PerfSessionRecorder& recorder = _monitor.GetRecorder();
    _texts.record = recorder.IsRecording() ? Format("■ {0}", recorder.GetRowCount()) : "● REC";
    // The tab's number adds critical insights and warnings; insights of other kinds are listed on
    // the page but not counted here.
    const int problems = collector.GetInsights().GetCriticalCount() + collector.GetInsights().GetWarningCount();
    _texts.insights = problems > 0 ? Format("Insights ({0})", problems) : "Insights";
    _texts.renderNote = "graded for " + tier.tierName;
    _texts.memoryNote = Format("budget {0:0} MB", tier.memoryBudgetMB);

    const auto target = static_cast<float>(tier.EffectiveTargetFps());
    const DeviceFacts& device = Device::Get();
    // Some devices report no model; the processor's name stands in for it in the footer.
    const std::string& name = device.model.empty() ? device.processor : device.model;
    _texts.footer =
        Format("{0} · {1} tier · target {2} FPS · HUD cost {3:0.00} ms{4}", name, collector.GetBudget().ResolvedTier(),
               target, collector.GetSelfCostMs(), device.isDebugBuild ? "" : " · RELEASE BUILD");
    // Graded by the share of the target reached: with a target of 60, green from 57 FPS, a warning
    // from 48, bad below that. A missing value is tested first, so that it isn't graded as a slow
    // frame.
    _fpsColor = !PerfSample::Has(sample.fps)   ? PerfSkin::TextDim
                : sample.fps >= 0.95f * target ? PerfSkin::Good
                : sample.fps >= 0.8f * target  ? PerfSkin::Warn
                                               : PerfSkin::Bad;
}

void PerfOverlay::RefreshGraphs() {
    PerfHistory& history = _monitor.GetCollector().GetHistory();
    const PerfTierBudget& tier = _monitor.GetCollector().GetTier();
    const int all = history.GetCount();
    // Leaves graph and label as they are until the first sample has come.
    if (all == 0) {
        return;
    }
    // The floor gives the graph's top a lower bound taken from the limits, so that the limit line
    // still fits in while the values are low. A frame budget of 16 ms asks for a top of at least
    // 24 ms, which puts the line at two thirds of the height or lower.
    const auto getTop = [&](PerfField field, float floor) { return PerfGraph::AutoMax(history, field, all, floor); };
    if (_tab == PerfTab::Overview) {
        _graph.Begin(getTop(PerfField::FrameMs, tier.FrameBudgetMs() * 1.5f));
        _graph.AddSeries(history, PerfField::FrameMs, PerfSkin::CpuMain, all, 0.22f, 2);
        _graph.AddThreshold(tier.FrameBudgetMs(), Color::White().WithAlpha(0.5f), true);
        _graphLabel = Format("frame time — 0 to {0:0} ms", _graph.GetMax());
    } else if (_tab == PerfTab::Render) {
        // Both series share one scale, so it takes the larger of the two tops; with just one of
        // them the other series could run out of the graph.
        _graph.Begin(std::max(getTop(PerfField::Batches, tier.batches.critical),
                              getTop(PerfField::StateChangeCalls, tier.stateChanges.critical)));
        _graph.AddSeries(history, PerfField::Batches, PerfSkin::CpuMain, all, 0.14f, 1);
        _graph.AddSeries(history, PerfField::StateChangeCalls, PerfSkin::CpuRender, all, 0.2f, 2);
        _graph.AddThreshold(tier.stateChanges.critical, limitLine, true);
        _graphLabel = Format("state changes (violet) & batches (blue) — 0 to {0:0}", _graph.GetMax());
    } else if (_tab == PerfTab::Memory) {
        _graph.Begin(getTop(PerfField::SystemUsedMB, tier.memoryBudgetMB));
        _graph.AddSeries(history, PerfField::SystemUsedMB, PerfSkin::Ram, all, 0.22f, 2);
        _graph.AddThreshold(tier.memoryBudgetMB, limitLine, true);
        _graphLabel = Format("process memory — 0 to {0:0} MB", _graph.GetMax());
    }
    _graph.Apply();
}

// --- The chip ---

void PerfOverlay::DrawChip(Gui& gui, GuiRect area) {
    // A radius of 13 is half the height of 26, which makes the ends round.
    const GuiRect chip{area.x + 8, area.y + 8, 176, 26};
    const PerfBound bound = _monitor.GetCollector().GetBound().bound;
    gui.Fill(chip, PerfSkin::Backdrop, 13);
    gui.Outline(chip, PerfSkin::Line, 1, 13);
    PerfSkin::AccentStrip(gui, {chip.x + 5, chip.y + 7, 3, 12});
    gui.Text({chip.x + 12, chip.y, 44, chip.height}, _texts.fps, PerfSkin::Bold, _fpsColor);
    gui.Text({chip.x + 52, chip.y, 52, chip.height}, _texts.frameMs, PerfSkin::Small);
    PerfSkin::ChipLabel(gui, {chip.x + 102, chip.y + 6, 66, 14}, BoundAnalyzer::ShortLabel(bound),
                        PerfSkin::ForBound(bound));
    // The button covers the whole chip, so a click anywhere on it opens the panel.
    if (gui.Button(chip)) {
        _monitor.SetMode(PerfHudMode::Full);
    }
}

// --- The panel ---

void PerfOverlay::DrawPanel(Gui& gui, GuiRect area) {
    // Keeps 6 units free on each side and stops growing at 430 by 620: an area 400 wide gives a
    // panel of 388, one of 1000 gives 430.
    const GuiRect panel{area.x + 6, area.y + 6, std::min(area.width - 12, 430.0f), std::min(area.height - 12, 620.0f)};
    gui.Fill(panel, PerfSkin::Backdrop, 12);
    gui.Outline(panel, PerfSkin::Line, 1, 12);
    PerfSkin::AccentStrip(gui, {panel.x + 12, panel.y + 3, panel.width - 24, 3});
    PerfLayout layout(panel, 10);
    DrawHeader(gui, layout.Row(24, 8));
    DrawTabs(gui, layout.Row(24, 8));

    // The 26 units left out at the bottom are for the footer, which starts 22 above the edge and
    // is 14 high.
    const GuiRect body{layout.area.x, layout.y, layout.area.width, panel.GetBottom() - layout.y - 26};
    // Gives up 10 units for the scroll bar when the page was too high in the last Draw. After a
    // change of tabs this is still the former page's height, for one call.
    const float barRoom = _contentHeight > body.height ? 10.0f : 0.0f;
    gui.BeginScroll(body, _contentHeight, _scroll);
    // Inside the scroll view places count from its own corner, hence 0, 0 instead of the body's
    // place.
    PerfLayout page({0, 0, body.width - barRoom, body.height}, 0);
    switch (_tab) {
    case PerfTab::Overview:
        DrawOverview(gui, page);
        break;
    case PerfTab::Render:
        DrawRender(gui, page);
        break;
    case PerfTab::Memory:
        DrawMemory(gui, page);
        break;
    case PerfTab::Insights:
        DrawInsights(gui, page);
        break;
    }
    gui.EndScroll();
    // Each Row has moved y down, so after the page is drawn it is the full height, gaps included.
    // A page must take its space through layout.Row, or the end of it can't be scrolled to.
    _contentHeight = page.y;
    gui.Text({panel.x + 10, panel.GetBottom() - 22, panel.width - 20, 14}, _texts.footer, PerfSkin::Tiny);
}

void PerfOverlay::DrawHeader(Gui& gui, GuiRect row) {
    constexpr float gap = 6.0f;
    float right = row.GetRight();
    // Places buttons from right to left, so the first call gets the outermost place. With the row
    // ending at 420, a width of 26 takes 394 to 420 and leaves right at 388, where the next one
    // ends.
    const auto add = [&](float width, std::string_view label, bool isActive = false) {
        right -= width + gap;
        return PerfSkin::FlatButton(gui, {right + gap, row.y + 1, width, 22}, label, isActive, PerfSkin::Bad);
    };
    if (add(26, "✕")) {
        _monitor.SetMode(PerfHudMode::Hidden);
    }
    if (add(30, "–")) {
        _monitor.SetMode(PerfHudMode::Compact);
    }
    if (add(66, _texts.record, _monitor.GetRecorder().IsRecording())) {
        ToggleRecording();
    }
    if (add(30, "A±")) {
        // Steps through 1, 1.2, 1.4, 1.6, 0.8 and back to 1. The limit of 1.45 lies between two
        // steps, so rounding in the sums can't change which one wraps around.
        _monitor.SetHudScale(UserScale >= 1.45f ? 0.8f : UserScale + 0.2f);
    }
    // Comes last, because only now is it known how much room the buttons have left.
    gui.Text({row.x, row.y, right - row.x, row.height}, "PERFORMANCE ANALYZER", PerfSkin::Bold);
}

void PerfOverlay::ToggleRecording() {
    if (!_monitor.GetRecorder().IsRecording()) {
        // Infinity means no end by time; this button or the game's end stops it.
        _monitor.Record(infinity, Scenes::GetActive().GetName());
    } else {
        _monitor.GetRecorder().Stop();
        // Reads the path after Stop, so the recorder has to keep it until the next Start.
        Log::Info("[Corvane Performance Analyzer] Session saved: " + _monitor.GetRecorder().GetCurrentPath().string());
    }
    // Renews the button's label in the next Draw instead of up to 0.2 seconds later.
    _nextTexts = 0.0;
}

void PerfOverlay::DrawTabs(Gui& gui, GuiRect row) {
    // In the order of PerfTab, whose values serve as the index. A new tab needs a label here and a
    // higher count in the call of Cell below.
    const std::string_view labels[] = {"Overview", "Render", "Memory", _texts.insights};
    const InsightEngine& insights = _monitor.GetCollector().GetInsights();
    for (const PerfTab tab : EnumValues<PerfTab>()) {
        const int place = static_cast<int>(tab);
        const GuiRect cell = PerfLayout::Cell(row, place, 4, 3);
        if (PerfSkin::FlatButton(gui, cell, labels[place], tab == _tab, PerfSkin::CpuMain)) {
            _tab = tab;
            _scroll = 0.0f;
            // The graph still holds the former tab's series; zero has it rebuilt in the next Draw.
            // The scroll place goes back to the top, as it belonged to another page.
            _nextGraphs = 0.0;
        }
        // A dot points to open problems while another tab is shown, red as soon as one of them is
        // critical.
        if (tab == PerfTab::Insights && tab != _tab && insights.GetCriticalCount() + insights.GetWarningCount() > 0) {
            gui.Fill({cell.GetRight() - 7, cell.y + 3, 4, 4},
                     insights.GetCriticalCount() > 0 ? PerfSkin::Bad : PerfSkin::Warn, 2);
        }
    }
}

// --- Its pages ---

void PerfOverlay::DrawOverview(Gui& gui, PerfLayout& layout) {
    const GuiRect card = layout.Row(66, 8);
    PerfSkin::CardBg(gui, card, 10);
    gui.Text({card.x + 12, card.y + 4, 130, 44}, _texts.fps, PerfSkin::Huge, _fpsColor);
    gui.Text({card.x + 14, card.y + 46, 130, 14}, "FPS", PerfSkin::Tiny);
    PerfLayout values({card.x + 126, card.y + 8, card.width - 138, card.height}, 0);
    PerfPanels::InfoRow(gui, values.Row(15, 2), "Frame time", _texts.frameMs);
    PerfPanels::InfoRow(gui, values.Row(15, 2), "Average", _texts.averageFps, PerfSkin::TextMid);
    PerfPanels::InfoRow(gui, values.Row(15, 2), "1% low", _texts.low1, PerfSkin::TextMid);

    const BoundResult& bound = _monitor.GetCollector().GetBound();
    _graph.Draw(gui, layout.Row(84, 8), _graphLabel, "budget line = target frame rate");
    // The height is measured for the same width the row will have. With another width the text
    // would wrap differently and not fit its card.
    PerfPanels::BoundCard(gui, layout.Row(PerfPanels::BoundCardHeight(gui, bound, layout.area.width), 8), bound);
    PerfPanels::FrameBreakdown(gui, layout.Row(PerfPanels::FrameBreakdownHeight, 0), bound);
}

void PerfOverlay::DrawRender(Gui& gui, PerfLayout& layout) {
    // Just a note on top; the rest of the page follows either way, with dashes for values that
    // aren't there.
    if (!_monitor.GetCollector().GetCapabilities().renderCounters) {
        const GuiRect note = layout.Row(46, 8);
        PerfSkin::CardBg(gui, note, 8);
        gui.Text({note.x + 10, note.y + 6, note.width - 20, 34},
                 "Nothing is drawn without a window, so nothing is counted. FPS, timings and memory are still real.",
                 PerfSkin::Wrap, PerfSkin::Warn);
    }
    const PerfSample& sample = _monitor.GetCollector().GetSmoothed();
    const PerfTierBudget& tier = _monitor.GetCollector().GetTier();
    using enum PerfAffects;
    _graph.Draw(gui, layout.Row(70, 8), _graphLabel, "");
    PerfPanels::SectionHeader(gui, layout.Row(16, 6), "DRAW SUBMISSION", _texts.renderNote);
    // Each meter takes the number for its bar and the kept text beside it, so the bar may move
    // while the figure waits for the next refresh.
    const PerfMeter meters[] = {
        {"State changes", sample.stateChanges, _texts.stateChanges, tier.stateChanges, CpuRender | Gpu},
        {"Batches", sample.batches, _texts.batches, tier.batches, CpuRender},
        {"Triangles", sample.triangles, _texts.triangles, tier.triangles, Gpu},
    };
    for (const PerfMeter& meter : meters) {
        PerfPanels::MeterRow(gui, layout.Row(34, 4), meter);
    }
    PerfPanels::SectionHeader(gui, layout.Row(16, 6), "WHAT IS DRAWN");
    PerfPanels::InfoRow(gui, layout.Row(16, 3), "Things, merged into these batches", _texts.drawCalls);
    PerfPanels::InfoRow(gui, layout.Row(16, 3), "Vertices", _texts.vertices);
    PerfPanels::InfoRow(gui, layout.Row(16, 8), "Shadow casters", _texts.shadowCasters);
    GuiRect button = layout.Row(24, 0);
    button.width = 150;
    if (PerfSkin::FlatButton(gui, button, "Scene census → file")) {
        // Writes the file within this click. An empty path means that it failed, and then no
        // success is logged.
        if (const std::filesystem::path file = PerfSceneCensus::WriteReport(); !file.empty()) {
            Log::Info("[Corvane Performance Analyzer] Scene census written: " + file.string());
        }
    }
}

void PerfOverlay::DrawMemory(Gui& gui, PerfLayout& layout) {
    const PerfSample& sample = _monitor.GetCollector().GetSmoothed();
    const PerfTierBudget& tier = _monitor.GetCollector().GetTier();
    // The tier has a single figure for the whole process, so the warning is set at 85% of it: a
    // budget of 2000 MB warns at 1700 and is critical at 2000.
    const PerfThreshold whole{0.85f * tier.memoryBudgetMB, tier.memoryBudgetMB};
    using enum PerfAffects;
    _graph.Draw(gui, layout.Row(70, 8), _graphLabel, "");
    PerfPanels::SectionHeader(gui, layout.Row(16, 6), "MEMORY", _texts.memoryNote);
    const PerfMeter meters[] = {
        {"Process total", sample.systemUsedMB, _texts.process, whole, Ram},
        {"Textures", sample.textureMB, _texts.textures, tier.textureMB, Gpu | Ram},
        {"Graphics card", sample.gfxUsedMB, _texts.graphics, tier.gfxMB, Gpu | Ram},
    };
    for (const PerfMeter& meter : meters) {
        PerfPanels::MeterRow(gui, layout.Row(34, 4), meter);
    }
    PerfPanels::InfoRow(gui, layout.Row(16, 0), "Meshes", _texts.meshes);
}

void PerfOverlay::DrawInsights(Gui& gui, PerfLayout& layout) {
    const std::vector<PerfInsight>& insights = _monitor.GetCollector().GetInsights().GetInsights();
    if (insights.empty()) {
        gui.Text(layout.Row(40, 0), "Collecting…", PerfSkin::Small, PerfSkin::TextDim);
    }
    for (const PerfInsight& insight : insights) {
        // InsightHeight must agree with what InsightCard draws, since the next card starts right
        // below this row.
        PerfPanels::InsightCard(gui, layout.Row(PerfPanels::InsightHeight(gui, insight, layout.area.width), 6),
                                insight);
    }
}

} // namespace devtools
