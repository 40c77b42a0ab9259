#include "game/foundation/ai/AIContext.h"

#include <algorithm>

namespace foundation {

void AIContext::SetElement(const void* type, std::shared_ptr<IAIElement> element, void* typed) {
    if (!element) {
        return;
    }
    const auto found = std::ranges::find(_data, type, &Element::type);
    if (found != _data.end()) {
        *found = {type, std::move(element), typed};
    } else {
        _data.push_back({type, std::move(element), typed});
    }
}

const AIContext::Element* AIContext::Find(const void* type) const {
    const auto found = std::ranges::find(_data, type, &Element::type);
    return found == _data.end() ? nullptr : &*found;
}

void AIContext::Update(float deltaTime) {
    _deltaTime = deltaTime;
    for (std::size_t i = 0; i < _data.size(); ++i) { // an element may add others
        const std::shared_ptr<IAIElement> element = _data[i].element;
        element->Update(deltaTime);
    }
}

void AIContext::ClearAIElements(bool reset) {
    if (!reset) {
        return;
    }
    for (std::size_t i = 0; i < _data.size(); ++i) { // an element may add others
        const std::shared_ptr<IAIElement> element = _data[i].element;
        element->Reset();
    }
    _data.clear();
}

} // namespace foundation
