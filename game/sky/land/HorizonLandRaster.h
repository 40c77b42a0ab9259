#pragma once
// HorizonLandRaster: paints the plan of a horizon, column by column, on any thread. Red, green and blue say how much
// far ridges, near hills and what stands before them cover; alpha is the shade of the foremost, and what it is made of.

#include "game/sky/land/HorizonLandPlan.h"

#include <cstddef>
#include <span>

namespace sky {

class HorizonLandRaster {
public:
    explicit HorizonLandRaster(const HorizonLandPlan& plan);

    // Into a picture of landWidth x landHeight pixels of four bytes, whose first row is the ground.
    void PaintColumn(int x, std::span<std::byte> pixels) const;

private:
    struct Column;

    void FillHeight(Column& column, int layer, int line, float baseShade, float relief) const;
    void FillPrim(Column& column, const Prim& prim) const;
    float GetHeight(int line, float x) const;
    float GetHillHeight(float u) const;
    float GetHillShape(const Hill& hill, float t, int index) const;
    float GetCoverage(const Prim& prim, engine::Vector2 place, engine::Vector2 pixel, float& shade) const;

    const HorizonLandPlan& _plan;
    std::vector<std::vector<int>> _bins; // which shapes touch which columns
};

} // namespace sky
