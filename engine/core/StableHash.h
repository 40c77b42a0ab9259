#pragma once
// StableHash: the same number for the same text in each run, on every machine and in every version. What is stored,
// reported or chosen by it stays as it is.

#include "engine/core/Text.h"

#include <cstdint>
#include <string_view>
#include <type_traits>

namespace engine {

// FNV-1a over whole units.
template <class Unit>
constexpr std::uint32_t HashUnits(std::basic_string_view<Unit> text) {
    std::uint32_t hash = 2166136261u;
    for (const Unit unit : text) {
        hash = (hash ^ static_cast<std::make_unsigned_t<Unit>>(unit)) * 16777619u;
    }
    return hash;
}

inline std::uint32_t StableHash(std::string_view text) { return HashUnits<char16_t>(ToUtf16(text)); }

} // namespace engine
