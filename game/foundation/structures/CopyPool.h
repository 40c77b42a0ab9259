#pragma once
// CopyPool: copies of a template that are used again and again. All pools are built on it:
//
//   ObjectPool        for what comes and goes in the world; what is free waits outside all scenes
//   SampleCardPool    for the cards of a list on a screen
//
// Code that needs neither of the two keeps a CopyPool, as the messages of a ride do.

#include "engine/scene/Scene.h"

#include <algorithm>
#include <vector>

namespace foundation {

template <class T>
class CopyPool {
    using Copy = engine::Ref<T>;

public:
    // The one that has been free for longest, or else a new one below `parent`.
    T& Take(T& sample, engine::SceneObject* parent) {
        std::erase(_free, nullptr); // destroyed elsewhere
        if (_free.empty()) {
            return engine::Instantiate(sample, parent);
        }
        const Copy copy = _free.front();
        _free.erase(_free.begin());
        return *copy;
    }

    // Given back twice, it would be handed out to two at once: the second time changes nothing.
    void GiveBack(T& copy) {
        if (!IsFree(copy)) {
            _free.emplace_back(&copy);
        }
    }

    bool IsFree(T& copy) const { return std::ranges::find(_free, Copy(&copy)) != _free.end(); }

private:
    std::vector<Copy> _free;
};

} // namespace foundation
