#pragma once
// RideLoadGuard: notices that a ride never finished loading, as when the machine ran out of memory, and lets the next
// ones do with less: at safe level 1 without rain, at 2 with a clear sky only. Three good loads lower the level by one.
//
// RideLoadTiming: when each phase of loading a ride was over. The latest one stays on the device, so that the next
// start can report where an unfinished load stopped.
//
//   RideLoadTiming::Mark(ridePhase::busReady);
//   RideLoadGuard::End();                             // the ride begins

#include <string>
#include <string_view>

namespace gameflow {

// In the order in which a ride reaches them.
namespace ridePhase {
inline constexpr std::string_view loadStarted = "load_started";
inline constexpr std::string_view sceneLoaded = "scene_loaded";
inline constexpr std::string_view firstTerrain = "first_terrain";
inline constexpr std::string_view bootStart = "boot_start";
inline constexpr std::string_view busSpawned = "bus_spawned";
inline constexpr std::string_view busReady = "bus_ready";
inline constexpr std::string_view screenMinTime = "screen_min_time";
inline constexpr std::string_view weather = "weather";
inline constexpr std::string_view busOnRoad = "bus_on_road";
inline constexpr std::string_view splines = "splines";
} // namespace ridePhase

class RideLoadGuard {
public:
    static void Begin(); // the loader does, for each load of the ride
    static void End();
    static void Leave();       // the player did, which says nothing about the machine
    static int GetSafeLevel(); // 0..2
};

class RideLoadTiming {
public:
    static void Begin();
    // The first mark of a phase counts. Ignored while no load is measured.
    static void Mark(std::string_view phase);
    static int Get(std::string_view phase); // ms; -1 when it wasn't reached
    // Sends the times, and ends the measurement. `rideNumber` counts from 1.
    static void Report(bool isTutorial, int rideNumber);

    // Of the load before this one, when that never ended.
    static std::string GetPreviousLastPhase();
    static int GetPreviousLastPhaseMs();
};

} // namespace gameflow
