#include "game/foundation/ai/Consideration.h"

#include "engine/maths/Maths.h"

namespace foundation {

DATA_ASSET_CODE(Consideration)

float Consideration::GetWeightedScore(const AIContext& context) const {
    const float value = engine::Clamp01(Evaluate(context));
    return engine::Clamp01(weight * (invert ? 1.0f - value : value));
}

} // namespace foundation
