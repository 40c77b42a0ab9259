#pragma once
// ReferencePaths: how documents name the objects that fields refer to: by the paths of resources. engine/assets, which
// knows them, sets both functions.

#include "engine/core/Object.h"

#include <string>
#include <string_view>

namespace engine {

struct ReferencePaths {
    static inline std::string (*getPath)(ObjectId object) = nullptr; // empty for what is no resource
    static inline Ref<Object> (*load)(std::string_view path) = nullptr;
};

} // namespace engine
