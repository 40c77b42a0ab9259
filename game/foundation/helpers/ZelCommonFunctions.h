#pragma once
// ZelCommonFunctions: what the shader of a material calls its look. Empty when it has no such property.

#include "engine/render/Material.h"

#include <memory>
#include <string_view>

namespace foundation {

class ZelCommonFunctions {
public:
    // A missing material is logged.
    static std::string_view GetMetallicKeywordName(const std::shared_ptr<engine::Material>& material);
    static std::string_view GetSmoothnessKeywordName(const std::shared_ptr<engine::Material>& material);
    static std::string_view GetColorKeywordName(const std::shared_ptr<engine::Material>& material);
};

} // namespace foundation
