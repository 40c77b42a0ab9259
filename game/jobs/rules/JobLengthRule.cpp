/*
 * Sorts rides by their number of tiles: up to 4 is short, 5 to 7 medium, 8 and more long. The rest
 * stop rule builds on the same classes.
 */
#include "game/jobs/rules/JobLengthRule.h"

#include "engine/core/Random.h"

namespace jobs {

JobLength JobLengthRule::Classify(int noOfTerrains) {
    constexpr int longestShort = 4;
    constexpr int longestMedium = 7;
    return noOfTerrains <= longestShort    ? JobLength::Short
           : noOfTerrains <= longestMedium ? JobLength::Medium
                                           : JobLength::Long;
}

DistanceType JobLengthRule::ToDistanceType(JobLength length) {
    return length == JobLength::Long     ? DistanceType::Long
           : length == JobLength::Medium ? DistanceType::Medium
                                         : DistanceType::Short;
}

bool JobLengthRule::ShouldHaveRestStop(int noOfTerrains) {
    const JobLength length = Classify(noOfTerrains);
    // Only medium rides draw a random number, so asking twice about the same one may give
    // different answers.
    return length == JobLength::Long || (length == JobLength::Medium && engine::Random::Shared().Value() < 0.5f);
}

} // namespace jobs
