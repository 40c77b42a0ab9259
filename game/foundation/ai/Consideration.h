#pragma once
// Consideration: a data asset that judges one side of an agent's situation, as how tired it is: 0 speaks against an
// action, 1 for it.

#include "engine/assets/DataAsset.h"
#include "game/foundation/ai/AIContext.h"

namespace foundation {

// A hard one rules the action out when its value is 0.
GAME_ENUM(Gate, int, Soft, Hard)

class Consideration : public engine::DataAsset {
    DATA_ASSET(Consideration, DataAsset)

public:
    Gate gate = Gate::Soft;
    float weight = 1.0f;
    bool invert = false; // 1 minus the value

    FIELDS(gate, weight, invert)

    virtual float Evaluate(const AIContext& context) const = 0;

    // 0..1
    float GetWeightedScore(const AIContext& context) const;
};

} // namespace foundation
