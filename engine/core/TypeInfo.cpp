#include "engine/core/TypeInfo.h"

#include <vector>

namespace engine {

static std::vector<const TypeInfo*>& GetRegisteredTypes() {
    static std::vector<const TypeInfo*> types;
    return types;
}

void TypeInfo::Register(TypeInfo& type) {
    GetRegisteredTypes().push_back(&type);
    type.index = static_cast<std::uint32_t>(GetRegisteredTypes().size());
}

const TypeInfo* TypeInfo::Find(std::string_view name) {
    for (const TypeInfo* type : GetRegisteredTypes()) {
        if (type->name == name) {
            return type;
        }
    }
    return nullptr;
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
