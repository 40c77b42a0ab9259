#pragma once
// MobileRainWiperMask: where blades have passed over a pane. Each texel knows how far it is to the blade that swept it,
// and how long ago that was.

#include "game/weatherfx/glass/MobileWiper.h"

#include <cstdint>
#include <span>
#include <vector>

namespace weatherfx {

class MobileRainWiperMask {
public:
    struct Resolution {
        int x = 1;
        int y = 1;
        bool operator==(const Resolution&) const = default;
    };

    void Reset(Resolution resolution, engine::Vector2 plane);
    // `decay` is what is left of older sweeps.
    void Update(std::span<const MobileWiper> blades, float decay);

    // xy lead from there onto the blade; z is 1 where it has just passed, and fades. What is sampled is one update old.
    engine::Vector3 Sample(engine::Vector2 position) const;
    const std::vector<engine::Vector3>& GetNewest() const { return _previous; } // by rows
    Resolution GetResolution() const { return _resolution; }

private:
    struct Sweep;
    struct Box {
        int x0, x1, y0, y1; // texels, the last ones included
    };

    static Sweep Prepare(const MobileWiper& blade);
    Box FindBox(const Sweep& sweep) const;
    void UpdateTile(std::size_t tile, std::span<const Sweep> sweeps, std::span<const Box> boxes, float decay);

    Resolution _resolution;
    engine::Vector2 _plane{1, 1};
    std::vector<engine::Vector3> _previous, _current;
    std::vector<std::uint8_t> _previousTiles, _currentTiles; // whether a tile holds anything
    int _tilesX = 0;
};

} // namespace weatherfx
