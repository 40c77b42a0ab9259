#pragma once
// PlayerSegments: what kind of player this is, on four axes: how far he has come, how often he plays, what he watches,
// and whether he is drifting away. It is found out once a start. Few players are held out: they are only watched, so
// that one sees what the others' treatment does.

#include "game/services/rules/SegmentConfig.h"

#include <array>
#include <string>

namespace liveops {

class PlayerSegments {
public:
    static constexpr std::array<const char*, 4> axes = {"lifecycle", "engagement", "monetization", "risk"};

    static void ResetStatics();
    static void SnapshotForSession();

    static std::string Current(const std::string& axis);    // empty when nobody knows
    static std::string Targetable(const std::string& axis); // the same; "holdout" for whoever is held out
    static bool IsHoldout();
    static std::string AnalyticsCompact(); // "mid|casual|unknown|healthy|treated"
};

} // namespace liveops
