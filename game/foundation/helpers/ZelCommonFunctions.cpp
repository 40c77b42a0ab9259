/*
 * Finds the name under which a material's shader keeps its metallic, smoothness or colour value.
 * The three public methods differ only in the candidates that they hand to FindName, which asks
 * the material for each in turn. The views that come back point at string literals, so they
 * outlive the material.
 */
#include "game/foundation/helpers/ZelCommonFunctions.h"

#include "game/foundation/logging/GameDebug.h"

#include <initializer_list>
#include <string>

namespace foundation {

using MaterialPointer = std::shared_ptr<engine::Material>;

namespace {

// The first of the names that the material's shader knows.
std::string_view FindName(const MaterialPointer& material, std::string_view asker,
                          std::initializer_list<std::string_view> names) {
    if (!material) {
        GameDebug::LogError("[ZelCommonFunctions/" + std::string(asker) + "]: material is null");
        return {};
    }
    // The order is the preference: a shader that knows both "_BaseColor" and "_Color" gives
    // "_BaseColor".
    for (const std::string_view name : names) {
        if (material->HasProperty(name)) {
            return name;
        }
    }
    return {};
}

} // namespace

std::string_view ZelCommonFunctions::GetMetallicKeywordName(const MaterialPointer& material) {
    return FindName(material, "GetMetallicKeyword", {"_Metallic"});
}

std::string_view ZelCommonFunctions::GetSmoothnessKeywordName(const MaterialPointer& material) {
    return FindName(material, "GetSmoothnessKeywordName", {"_Smoothness", "_Glossiness"});
}

std::string_view ZelCommonFunctions::GetColorKeywordName(const MaterialPointer& material) {
    return FindName(material, "GetColorKeywordName", {"_BaseColor", "_Color"});
}

} // namespace foundation
