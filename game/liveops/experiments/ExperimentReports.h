#pragma once
// ExperimentReports: tells once which variant of each remote value this player has, and again when it changes.

#include <string>

namespace liveops {

class ExperimentReports {
public:
    static void Listen(); // at start-up

    // "-A b-" is "a_b"; nothing is "unknown".
    static std::string SanitizeAnalyticsToken(const std::string& text);

private:
    static void FireExperimentAssignedEvents();
};

} // namespace liveops
