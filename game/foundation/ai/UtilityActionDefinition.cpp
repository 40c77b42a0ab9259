#include "game/foundation/ai/UtilityActionDefinition.h"

#include "engine/maths/Maths.h"

#include <algorithm>

namespace foundation {

using engine::Clamp01;
using engine::Ref;

DATA_ASSET_CODE(UtilityActionDefinition)

float UtilityActionDefinition::CalculatePreUtility(const AIContext& context, bool isCurrentlyActive,
                                                   float timeSinceLastUsed) const {
    if (cooldown > timeSinceLastUsed) {
        return 0.0f;
    }
    float sum = 0.0f;
    int count = 0;
    for (const Ref<Consideration>& consideration : preConsiderations) {
        if (!consideration) {
            continue;
        }
        const float value = consideration->GetWeightedScore(context);
        const bool isHard = consideration->gate == Gate::Hard;
        if (isHard && value <= 0.0f) {
            return 0.0f;
        }
        if (!isHard || hardGatesContributeToAverage) {
            sum += value;
            ++count;
        }
    }
    const float average = count > 0 ? sum / static_cast<float>(count) : 0.0f;
    float utility = Clamp01(average + baseUtility);
    if (isCurrentlyActive) {
        utility = Clamp01(utility + inertiaBonus);
    }
    return utility < minimumUtility ? 0.0f : utility;
}

bool UtilityActionDefinition::HardGatesOpen(const AIContext& context) const {
    return std::ranges::none_of(preConsiderations, [&context](const Ref<Consideration>& consideration) {
        return consideration && consideration->gate == Gate::Hard && consideration->GetWeightedScore(context) <= 0.0f;
    });
}

} // namespace foundation
