#pragma once
// RouteLine: the way from the first stop to the last, with the bus on it. It stands for the ride wherever that is
// shown. What lies behind the bus is green, and a yellow ring marks the next stop.

#include "engine/ui/Graphic.h"

#include <vector>

namespace ui {

class RouteLine : public engine::Graphic {
    COMPONENT(RouteLine, Graphic)

public:
    float GetShare() const { return _share; }
    void SetShare(float share); // of the way that is behind the bus; held within 0..1

    // Where the stops lie, as shares of the way, in their order. At first there is one at each end.
    const std::vector<float>& GetStops() const { return _stops; }
    void SetStops(std::vector<float> stops);

    bool isOnGlass = true; // else on paper
    bool hasBus = true;
    FIELDS(_stops, _share, isOnGlass, hasBus)

protected:
    void Paint(engine::CanvasPainter& painter, engine::Color color) const override;

private:
    std::vector<float> _stops{0.0f, 1.0f};
    float _share = 0.0f;
};

RouteLine& AddRouteLine(engine::SceneObject& parent, float width, bool isOnGlass = true);

} // namespace ui
