#pragma once
// Guarded: does something that may throw, logs what it throws with what was being done, and goes on.
//
//   Guarded("a listener of the weather", [&] { OnRain.Raise(strength); });
//
// Every call from the engine into game code goes through this or through Lifecycle::Send.

#include "engine/core/Log.h"

#include <exception>
#include <string_view>
#include <utility>

namespace engine {

// Whether `call` came to its end.
template <class Call>
bool Guarded(std::string_view doing, Call&& call) {
    try {
        std::forward<Call>(call)();
        return true;
    } catch (...) {
        Log::Exception(doing, std::current_exception());
        return false;
    }
}

} // namespace engine
