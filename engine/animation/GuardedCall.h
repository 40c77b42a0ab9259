#pragma once
// What a tween's listeners throw is logged, and the tween goes on.

#include "engine/core/Log.h"

namespace engine {

template <class Call>
bool GuardedCall(Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        Log::Exception("a tween's callback failed", std::current_exception());
        return false;
    }
}

} // namespace engine
