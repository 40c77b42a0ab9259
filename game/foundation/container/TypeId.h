#pragma once
// TypeId: names a C++ type, as the key under which the container keeps a service. Ordered by name.

#include "engine/core/TypeName.h"

#include <string>
#include <typeinfo>

namespace foundation {

class TypeId {
public:
    explicit TypeId(const std::type_info& type) : _type(&type) {}

    template <class T>
    static TypeId Create() {
        return TypeId(typeid(T));
    }

    // "menus.MainMenuController"
    std::string ToString() const { return engine::GetFullTypeName(*_type); }

    bool operator==(const TypeId& other) const { return *_type == *other._type; }
    bool operator<(const TypeId& other) const { return _type->before(*other._type); }

private:
    const std::type_info* _type;
};

} // namespace foundation
