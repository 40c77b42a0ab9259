#pragma once
// CinematicFeatureGate: whether the player may be filmed while the bus drives by itself. On, unless it is switched off
// from afar.

namespace gameflow {

struct CinematicFeatureGate {
    static bool IsEnabled();
};

} // namespace gameflow
