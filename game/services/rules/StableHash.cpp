#include "game/services/rules/StableHash.h"

#include "engine/core/Text.h"

namespace services {

std::uint32_t HashUtf16(std::string_view text) {
    std::uint32_t hash = 2166136261u;
    for (const char16_t unit : engine::ToUtf16(text)) {
        hash = (hash ^ unit) * 16777619u;
    }
    return hash;
}

} // namespace services
