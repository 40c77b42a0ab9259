#pragma once
// HeadlessPace: how long frames last that nobody watches: those of World::StepFor, and all of a game without a window.
// Physics steps are the same at any pace. Whole rides take longer frames, as half as many cost half the time.

namespace engine {

struct HeadlessPace {
    static constexpr double usual = 1.0 / 60.0; // seconds a frame
    static constexpr double ofRides = 1.0 / 30.0;
    static inline double frame = usual;
};

} // namespace engine
