#pragma once
// CinematicFeatureGate: whether the player may hold the camera's button to be filmed. On, unless it is switched off
// from afar.

namespace gameflow {

struct CinematicFeatureGate {
    static bool IsEnabled();
};

} // namespace gameflow
