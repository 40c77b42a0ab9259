#include "game/devtools/square/Needs.h"

#include "engine/core/Random.h"

#include <algorithm>

namespace devtools {

DATA_ASSET_CODE(NeedConsideration)

Needs::Needs(foundation::AIContext& context) : AbstractAIElement(context) {
    for (std::size_t i = 1; i < _values.size(); ++i) {
        _values[i] = engine::Random::Shared().Value();
        _growth[i] = engine::Random::Shared().Range(0.003f, 0.02f);
    }
}

bool Needs::Relieve(Need need, float amount) {
    float& value = _values[static_cast<std::size_t>(need)];
    value = std::max(0.0f, value - amount);
    return value == 0.0f;
}

void Needs::Update(float deltaTime) {
    for (std::size_t i = 0; i < _values.size(); ++i) {
        _values[i] = std::min(1.0f, _values[i] + _growth[i] * deltaTime);
    }
}

} // namespace devtools
