#pragma once
// UtilityActionDefinition: a data asset that says how much an action is worth to an agent at the moment.

#include "game/foundation/ai/Consideration.h"

#include <string>
#include <vector>

namespace foundation {

class UtilityActionDefinition : public engine::DataAsset {
    DATA_ASSET(UtilityActionDefinition, DataAsset)

public:
    std::string actionId;        // of the action that it stands for
    float baseUtility = 0.0f;    // decides between actions that are worth about the same
    float cooldown = 0.25f;      // seconds from the action's end until it can be chosen again
    float inertiaBonus = 0.1f;   // while it is being done
    float minimumUtility = 0.0f; // what is worth less isn't done at all
    // Whether hard considerations that let it pass count in the average as well: an action that has only such ones is
    // then worth all there is. Where they don't, the base utility alone orders those actions.
    bool hardGatesContributeToAverage = true;
    std::vector<engine::Ref<Consideration>> preConsiderations;

    FIELDS(actionId, baseUtility, cooldown, inertiaBonus, minimumUtility, hardGatesContributeToAverage,
           preConsiderations)

    // 0..1; what scores 0 can't be chosen. The time is in seconds.
    float CalculatePreUtility(const AIContext& context, bool isCurrentlyActive, float timeSinceLastUsed) const;

    // Whether no hard consideration rules it out.
    bool HardGatesOpen(const AIContext& context) const;
};

} // namespace foundation
