#pragma once
// PerfGraph: a field of the last samples as a picture, which is drawn at once.
//
//   graph.Begin(PerfGraph::AutoMax(history, PerfField::FrameMs, count, budget));
//   graph.AddSeries(history, PerfField::FrameMs, color, count, 0.2f, 2);
//   graph.AddThreshold(budget, white, true);
//   graph.Apply();
//   graph.Draw(gui, {0, 0, 400, 52}, "frame time", "");      // as often as one likes

#include "engine/render/Texture.h"
#include "engine/ui/ImmediateGui.h"
#include "game/devtools/analyzer/PerfHistory.h"

#include <string_view>

namespace devtools {

class PerfGraph {
public:
    PerfGraph(int width, int height); // pixels

    float GetMax() const { return _max; } // what the top row stands for
    const engine::Picture& GetPicture() const { return _pixels; }

    void Begin(float max);
    // A round number that leaves some room above the highest values, but for rare ones.
    static float AutoMax(PerfHistory& history, PerfField field, int count, float floor);
    // The newest `count` samples from left to right: a column shows the highest of its own.
    void AddSeries(const PerfHistory& history, PerfField field, engine::Color color, int count, float fillAlpha,
                   int lineThickness);
    void AddThreshold(float value, engine::Color color, bool isDashed);
    void Apply();
    // Labels may be empty.
    void Draw(engine::ImmediateGui& gui, engine::GuiRect rect, std::string_view topLabel,
              std::string_view bottomLabel) const;

private:
    int GetRow(float value) const;
    void Blend(int x, int y, std::uint32_t ink); // its bytes

    engine::Picture _pixels;
    engine::Sprite _sprite;
    float _max = 1.0f;
    bool _dirty = false;
};

} // namespace devtools
