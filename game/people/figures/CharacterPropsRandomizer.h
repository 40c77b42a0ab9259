#pragma once
// CharacterPropsRandomizer: somebody carries one of a few things, or none of them: he is dealt anew each time that he
// comes.

#include "engine/core/Random.h"
#include "engine/scene/SceneObject.h"

#include <optional>
#include <vector>

namespace people {

class CharacterPropsRandomizer : public engine::Component {
    COMPONENT(CharacterPropsRandomizer, Component)

public:
    std::vector<engine::Ref<engine::SceneObject>> _props;
    float _percentage = 0.5f; // 0..1, how often he carries something
    FIELDS(_props, _percentage)

private:
    void WhenEnabled();

    std::optional<engine::Random> _random; // his own
};

} // namespace people
