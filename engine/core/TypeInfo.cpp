#include "engine/core/TypeInfo.h"

#include <stdexcept>
#include <string>
#include <unordered_map>

namespace engine {

static std::unordered_map<std::string_view, const TypeInfo*>& GetRegisteredTypes() {
    static std::unordered_map<std::string_view, const TypeInfo*> types;
    return types;
}

void TypeInfo::Register(TypeInfo& type) {
    if (!GetRegisteredTypes().emplace(type.name, &type).second) {
        throw std::logic_error("Two classes are registered as \"" + std::string(type.name) +
                               "\": give one of them its full name as in engine/assets/FullTypeName.h.");
    }
    type.index = static_cast<std::uint32_t>(GetRegisteredTypes().size());
}

const TypeInfo* TypeInfo::Find(std::string_view name) {
    const auto found = GetRegisteredTypes().find(name);
    return found == GetRegisteredTypes().end() ? nullptr : found->second;
}

bool TypeInfo::IsA(const TypeInfo& other) const {
    for (const TypeInfo* type = this; type; type = type->base) {
        if (type == &other) {
            return true;
        }
    }
    return false;
}

} // namespace engine
