/*
 * Looks up what a class of buses may ask for, and draws levels and amenities at random from the
 * asset's tables. A caller takes a row from TryGetJobRequirementDatas and passes that same row to
 * GetRandomLevel, which reads the following row to learn where the class ends. Amenities come from
 * a table of their own.
 */
#include "game/jobs/requirements/JobRequirementPossibilitySO.h"

#include "engine/core/Random.h"

#include <algorithm>

using engine::Random;
using garage::AmenityType;
using garage::BusType;

namespace jobs {

DATA_ASSET_CODE(JobRequirementPossibilitySO)

const JobRequirementData* JobRequirementPossibilitySO::TryGetJobRequirementDatas(BusType type) const {
    const auto row = std::ranges::find(jobRequirementPossibilityDatas, type, &JobRequirementData::busType);
    return row != jobRequirementPossibilityDatas.end() ? &*row : nullptr;
}

bool JobRequirementPossibilitySO::GetRandomLevel(const JobRequirementData& data, int playerMasterLevel,
                                                 int& randomLevel) const {
    constexpr int highest = 30;
    randomLevel = 1;
    // The row is found by its address, not its contents, because its neighbour is needed next. A
    // copy of a row is therefore refused with false and level 1.
    const auto row = std::ranges::find_if(jobRequirementPossibilityDatas,
                                          [&data](const JobRequirementData& each) { return &each == &data; });
    if (row == jobRequirementPossibilityDatas.end()) {
        return false;
    }
    const int lowest = data.unlockedAtMasterLevel;
    const auto next = std::next(row);
    // Range leaves out its upper end, so rows unlocked at 5 and 12 give levels 5 to 11. The last
    // row runs up to 30.
    const int end = next != jobRequirementPossibilityDatas.end() ? next->unlockedAtMasterLevel : highest + 1;
    if (end <= lowest) {
        randomLevel = lowest;
        return true;
    }
    int level = Random::Shared().Range(lowest, end);
    if (maxLevelRequirementOverPlayer >= 1) {
        // A player below the class is counted as standing at its lowest level: at level 2, with a
        // class from 5 and a margin of 3, the cap is 8. A margin below 1 means no cap.
        level = std::min(level, std::max(playerMasterLevel, lowest) + maxLevelRequirementOverPlayer);
    }
    randomLevel = std::clamp(std::max(level, lowest), 1, highest);
    return true;
}

bool JobRequirementPossibilitySO::TryGetRandomAmenity(BusType type, AmenityType& amenity) const {
    const auto row = std::ranges::find(jobRequirementAmenitiesDatas, type, &JobRequirementAmenitiesData::busType);
    const bool hasSome = row != jobRequirementAmenitiesDatas.end() && !row->amenityTypes.empty();
    amenity = hasSome ? row->amenityTypes[static_cast<std::size_t>(
                            Random::Shared().Range(0, static_cast<int>(row->amenityTypes.size())))]
                      : AmenityType::None;
    return hasSome;
}

} // namespace jobs
