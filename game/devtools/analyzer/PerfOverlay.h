#pragma once
// PerfOverlay: what the analyzer shows of its numbers: a chip in the corner, or a panel with four pages. Texts and
// graphs are made anew a few times a second, so that looking at frames doesn't slow them down.

#include "game/devtools/analyzer/PerfGraph.h"
#include "game/devtools/analyzer/PerfPanels.h"

#include <string>

namespace devtools {

class PerfMonitor;

GAME_ENUM(PerfHudMode, int, Hidden, Compact, Full)
GAME_ENUM(PerfTab, int, Overview, Render, Memory, Insights)

class PerfOverlay {
public:
    static constexpr float SmallestScale = 0.5f, LargestScale = 3.0f;

    explicit PerfOverlay(PerfMonitor& monitor) : _monitor(monitor) {}

    float UserScale = 1.0f;

    void Draw(engine::ImmediateGui& gui, PerfHudMode mode);

private:
    using Gui = engine::ImmediateGui;
    using GuiRect = engine::GuiRect;

    static constexpr double TextRefreshInterval = 0.2; // real seconds
    static constexpr double GraphRefreshInterval = 0.1;

    // As they were made last.
    struct Texts {
        std::string fps, frameMs, averageFps, low1;
        std::string stateChanges, batches, drawCalls, triangles, vertices, shadowCasters;
        std::string process, textures, graphics, meshes;
        std::string record, insights, renderNote, memoryNote, footer;
    };

    void RefreshTexts();
    void RefreshGraphs();
    void DrawChip(Gui& gui, GuiRect area);
    void DrawPanel(Gui& gui, GuiRect area);
    void DrawHeader(Gui& gui, GuiRect row);
    void DrawTabs(Gui& gui, GuiRect row);
    void DrawOverview(Gui& gui, PerfLayout& layout);
    void DrawRender(Gui& gui, PerfLayout& layout);
    void DrawMemory(Gui& gui, PerfLayout& layout);
    void DrawInsights(Gui& gui, PerfLayout& layout);
    void ToggleRecording();

    PerfMonitor& _monitor;
    PerfTab _tab = PerfTab::Overview;
    float _scroll = 0.0f;
    float _contentHeight = 0.0f; // of the page, in the last frame
    double _nextTexts = 0.0;     // real seconds
    double _nextGraphs = 0.0;
    Texts _texts;
    engine::Color _fpsColor = PerfSkin::Good;
    PerfGraph _graph{256, 52}; // of the open page
    std::string _graphLabel;
};

} // namespace devtools
