#pragma once
// QuickJobOverrides: what may be set from afar about the lengths of quick jobs: their tiles
// ("quick_job_band_terrains"), and how often they have a rest stop or begin at a depot. A text with any fault is
// refused as a whole, with the reason in the log. The variant's name is stored with the board, for the reports.
//
//   {"variant": "B", "bands": [{"band": "short", "min": 3, "max": 4}, ...]}            all four are needed
//   {"variant": "B", "bands": [{"band": "short", "chance": 0.5}, ...]}

#include "game/jobs/generation/JobBandTable.h"

namespace jobs {

// How quick jobs are made and paid. The game always plays Tiered; boards of the others may still be stored.
GAME_ENUM(QuickJobExperimentVariant, int, Curated, Equal, Tiered)

struct QuickJobExperiment {
    // "curated", or {"variant": "curated"}.
    static bool TryParse(std::string_view raw, QuickJobExperimentVariant& variant);
    static std::string ToRemoteValue(QuickJobExperimentVariant variant);

    static QuickJobExperimentVariant GetActive(); // of the stored board
    static void StoreActive(QuickJobExperimentVariant variant);
};

struct QuickJobBandOverride {
    static bool TryResolveFromRemote(const JobBandTable& authored, JobBandTable& merged, std::string& variant);
    static bool TryResolveFromJson(const std::string& json, const JobBandTable& authored, JobBandTable& merged,
                                   std::string& variant);
    static bool TryParseBand(std::string_view raw, DistanceType& distanceType); // "Very Long", "very_long"

    static std::string GetActiveVariant(); // of the stored board; "control" is none
    static void StoreActiveVariant(const std::string& variant);
};

GAME_ENUM(QuickJobChanceTarget, int, RestStop, DepotSpawn)

struct QuickJobChanceOverride {
    static bool TryResolveFromRemote(QuickJobChanceTarget target, const JobBandTable& baseTable, JobBandTable& merged,
                                     std::string& variant);
    static bool TryResolveFromJson(QuickJobChanceTarget target, const std::string& json, const JobBandTable& baseTable,
                                   JobBandTable& merged, std::string& variant);
    static const char* RemoteKeyFor(QuickJobChanceTarget target);

    static std::string GetActiveVariant(QuickJobChanceTarget target);
    static void StoreActiveVariant(QuickJobChanceTarget target, const std::string& variant); // without a flush
};

} // namespace jobs
