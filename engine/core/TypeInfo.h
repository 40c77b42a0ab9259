#pragma once
// TypeInfo: what the engine knows of a registered class: its name, its base, its fields and how to make one.

#include "engine/core/Fields.h"
#include "engine/core/Object.h"

#include <memory>
#include <string_view>

namespace engine {

struct TypeInfo {
    std::string_view name;
    const TypeInfo* base = nullptr;
    RecordInfo fields;
    std::unique_ptr<Object> (*create)() = nullptr; // null for abstract classes
    std::uint32_t index = 0;                       // 1, 2, 3 ... in the order of registration

    bool IsA(const TypeInfo& other) const;

    static const TypeInfo* Find(std::string_view name);
    // Called by the macros of components and data assets.
    static void Register(TypeInfo& type);
};

// May look into the private parts of components and data assets, to find their callbacks and fields.
struct Access {
    template <class T>
    static TypeInfo MakeTypeInfo(std::string_view name) {
        static_assert(std::is_same_v<typename T::Self, T>, "the macro on top of this class names another class");
        TypeInfo type;
        type.name = name;
        type.base = &T::Super::GetStaticType();
        type.fields.name = name;
        type.fields.base = &type.base->fields;
        type.fields.shift = GetShiftFromObject<T>();
        if constexpr (requires { typename T::FieldsOwner_; }) {
            if constexpr (std::is_same_v<typename T::FieldsOwner_, T>) {
                std::tie(type.fields.fields, type.fields.fieldCount) = T::template GetFieldTable_<T>();
            }
        }
        if constexpr (HasOwnSavedFields<T>()) {
            std::tie(type.fields.savedFields, type.fields.savedFieldCount) = T::template GetSavedFieldTable_<T>();
        }
        if constexpr (!std::is_abstract_v<T>) {
            type.create = []() -> std::unique_ptr<Object> { return std::unique_ptr<Object>(new T); };
        }
        return type;
    }

private:
    // How far T lies behind the Object that it is. Worked out on an address, as there is no T yet.
    template <class T>
    static std::ptrdiff_t GetShiftFromObject() {
        constexpr std::uintptr_t anywhere = 1 << 16;
        const auto* object = static_cast<const Object*>(reinterpret_cast<const T*>(anywhere));
        return static_cast<std::ptrdiff_t>(anywhere - reinterpret_cast<std::uintptr_t>(object));
    }

    // A derived class that saves nothing of its own also sees its base's table.
    template <class T>
    static constexpr bool HasOwnSavedFields() {
        if constexpr (requires { T::template GetSavedFieldTable_<T>; }) {
            using Super = typename T::Super;
            if constexpr (requires { Super::template GetSavedFieldTable_<Super>; }) {
                return &T::template GetSavedFieldTable_<T> != &Super::template GetSavedFieldTable_<T>;
            }
            return true;
        }
        return false;
    }
};

} // namespace engine
