#pragma once
// What drives the people of the square: needs that grow until somebody sees to them.

#include "game/foundation/ai/Consideration.h"

#include <array>

namespace devtools {

GAME_ENUM(Need, int, None, Thirst, Tiredness, Loneliness)

class Needs : public foundation::AbstractAIElement {
public:
    // Everybody begins with needs of his own.
    explicit Needs(foundation::AIContext& context);

    float Get(Need need) const { return _values[static_cast<std::size_t>(need)]; } // 0..1
    // Less of it, by a share a second; true when nothing is left.
    bool Relieve(Need need, float amount);
    void Update(float deltaTime) override;

private:
    std::array<float, 4> _values{};
    std::array<float, 4> _growth{}; // a second
};

class NeedConsideration : public foundation::Consideration {
    DATA_ASSET(NeedConsideration, Consideration)

public:
    Need need = Need::None;

    FIELDS(need)

    float Evaluate(const foundation::AIContext& context) const override { return context.TryGet<Needs>()->Get(need); }
};

} // namespace devtools
