#pragma once
// PerfSample: what was measured in one frame. Everything that wasn't is -1 and an empty cell in tables.

#include "engine/core/Enum.h"

#include <string>
#include <string_view>

namespace devtools {

struct PerfSample {
    static constexpr float Missing = -1.0f;

    int frame = 0;
    float time = 0.0f; // real seconds since the game started
    float frameMs = Missing;
    float fps = Missing;
    float cpuMainMs = Missing; // of the main thread, with its waits
    float cpuPresentWaitMs = Missing;
    float cpuRenderMs = Missing; // of a thread that only draws
    float gpuMs = Missing;
    float stateChanges = Missing;
    float drawCalls = Missing; // things that would take a call each if none were drawn together
    float batches = Missing;   // calls that were made for them
    float triangles = Missing;
    float vertices = Missing;
    float shadowCasters = Missing;
    float totalUsedMB = Missing;
    float totalReservedMB = Missing;
    float gcUsedMB = Missing; // of a heap that is collected
    float gfxUsedMB = Missing;
    float textureMB = Missing;
    float meshMB = Missing;
    float systemUsedMB = Missing; // as the system sees the process
    float gcAllocKB = Missing;    // in this frame

    static PerfSample CreateEmpty() { return {}; }
    static bool Has(float value) { return value >= 0.0f; }

    // The main thread's own work, without waiting for the screen.
    float CpuMainBusyMs() const;

    static constexpr std::string_view CsvHeader =
        "frame,time,frameMs,fps,cpuMainMs,cpuPresentWaitMs,cpuRenderMs,gpuMs,stateChanges,drawCalls,batches,triangles,"
        "vertices,shadowCasters,totalUsedMB,totalReservedMB,gcUsedMB,gfxUsedMB,textureMB,meshMB,systemUsedMB,gcAllocKB";
    void AppendCsvRow(std::string& text) const; // without an end of line
    static std::string F(float value);          // at most three decimals
};

// All that is measured, in the order of the table's columns.
inline constexpr float PerfSample::* measuredFields[] = {&PerfSample::frameMs,      &PerfSample::fps,
                                                         &PerfSample::cpuMainMs,    &PerfSample::cpuPresentWaitMs,
                                                         &PerfSample::cpuRenderMs,  &PerfSample::gpuMs,
                                                         &PerfSample::stateChanges, &PerfSample::drawCalls,
                                                         &PerfSample::batches,      &PerfSample::triangles,
                                                         &PerfSample::vertices,     &PerfSample::shadowCasters,
                                                         &PerfSample::totalUsedMB,  &PerfSample::totalReservedMB,
                                                         &PerfSample::gcUsedMB,     &PerfSample::gfxUsedMB,
                                                         &PerfSample::textureMB,    &PerfSample::meshMB,
                                                         &PerfSample::systemUsedMB, &PerfSample::gcAllocKB};

// Those that the renderer counts.
inline constexpr float PerfSample::* renderFields[] = {&PerfSample::stateChanges, &PerfSample::drawCalls,
                                                       &PerfSample::batches,      &PerfSample::triangles,
                                                       &PerfSample::vertices,     &PerfSample::shadowCasters};

GAME_ENUM(PerfField, int, FrameMs, Fps, CpuMainBusyMs, CpuRenderMs, GpuMs, CpuPresentWaitMs, StateChangeCalls,
          DrawCalls, Batches, Triangles, Vertices, ShadowCasters, TotalUsedMB, TotalReservedMB, GcUsedMB, GfxUsedMB,
          TextureMB, MeshMB, SystemUsedMB, GcAllocKB)

// What can be measured here at all.
struct PerfCapabilities {
    bool renderCounters = false;
    bool memoryCounters = false;
    bool frameTimings = false;
    bool frameTimingsLikelyDisabled = false;
    bool developmentBuild = false;
    bool isEditor = false;
    bool editorSampling = false;
    bool gpuTimingSuspect = false;
};

} // namespace devtools
