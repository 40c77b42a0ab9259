/*
 * A stack of free numbers is used up first; only when it is empty does a counter go on from the
 * highest number made so far, up to the bound if one is set.
 */
#include "game/traffic/graph/IndexPool.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"

namespace traffic {

IndexPool::IndexPool(int maxCount) : lastIndex(maxCount - 1) {
    engine::Log::Info(engine::Format("maxCount  {0}", maxCount));
    // Pushed from the top down, since GetIndex takes from the back: with 3, the pool is 2, 1, 0
    // and 0 goes out first.
    for (int index = maxCount - 1; index >= 0; --index) {
        pool.push_back(index);
    }
}

int IndexPool::GetIndex() {
    if (!pool.empty()) {
        const int index = pool.back();
        pool.pop_back();
        return index;
    }
    // With a bound of 4, 3 is the last new number: after it, 3 + 1 reaches the bound.
    if (_maxIndexExclusive >= 1 && lastIndex + 1 >= _maxIndexExclusive) {
        engine::Log::Error(engine::Format("[IndexPool] Out of indices: {0} already live. "
                                          "Handing out another would alias an existing id and silently drop its data. "
                                          "Check that every registration is paired with an unregistration.",
                                          _maxIndexExclusive));
        return -1;
    }
    return ++lastIndex;
}

void IndexPool::Return(int index) {
    if (index >= 0) {
        pool.push_back(index);
    }
}

} // namespace traffic
