#include "game/people/figures/CharacterPropsRandomizer.h"

namespace people {

COMPONENT_CODE(CharacterPropsRandomizer)

void CharacterPropsRandomizer::WhenEnabled() {
    if (!_random) {
        _random.emplace(static_cast<std::uint64_t>(GetInstanceId()));
    }
    for (const engine::Ref<engine::SceneObject>& prop : _props) {
        prop->SetActive(false);
    }
    if (!_props.empty() && _random->Value() <= _percentage) {
        _props[static_cast<std::size_t>(_random->Range(0, static_cast<int>(_props.size())))]->SetActive(true);
    }
}

} // namespace people
