#include "game/people/cabin/AmenityDefinition.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace people {

DATA_ASSET_CODE(AmenityDefinitionInfo)

template <class T>
static bool Accepts(const std::vector<T>& valid, T value) {
    return valid.empty() || std::ranges::find(valid, value) != valid.end();
}

bool AmenityReaction::IsValidForContext(const AmenityReactionContext& context) const {
    return Accepts(validAreas, context.areaType) && Accepts(validWeathers, context.weather) &&
           Accepts(validCabinStatuses, context.cabinStatus) && !dialogueLines.empty();
}

const AmenityReaction* AmenityDefinition::GetBestReaction(AmenityReactionCondition condition,
                                                          const AmenityReactionContext& context) const {
    const AmenityReaction* best = nullptr;
    for (const AmenityReaction& reaction : reactions) {
        if (reaction.condition == condition && reaction.IsValidForContext(context) &&
            (!best || reaction.priority > best->priority)) {
            best = &reaction;
        }
    }
    return best;
}

const AmenityDefinitionInfo& AmenityDefinitionInfo::Get() {
    static const auto info = engine::Resources::Load<AmenityDefinitionInfo>("People/Amenities");
    return *info;
}

const AmenityDefinition* AmenityDefinitionInfo::TryGetAmenityDefinition(vehicle::AmenityType type) const {
    const auto found = std::ranges::find(amenityDefinitions, type, &AmenityDefinition::amenityType);
    return found != amenityDefinitions.end() ? &*found : nullptr;
}

} // namespace people
