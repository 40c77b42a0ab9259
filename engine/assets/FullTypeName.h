#pragma once
// For a class that has the same name as another one: it is registered under its full name, which the JSON files of a
// data asset then have as their "type".
//
//   DATA_ASSET_CODE_AS(Prices, "garage.Prices")      // in place of DATA_ASSET_CODE(Prices)
//   COMPONENT_CODE_AS(Door, "garage.Door")           // in place of COMPONENT_CODE(Door)

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"

#define ENGINE_TYPE_CODE_AS(Class, Type, Make, fullName)                                                               \
    const Type& Class::GetStaticType() {                                                                               \
        static const Type& type = []() -> const Type& {                                                                \
            static Type made = Make<Class>(fullName);                                                                  \
            ::engine::TypeInfo::Register(made);                                                                        \
            return made;                                                                                               \
        }();                                                                                                           \
        return type;                                                                                                   \
    }                                                                                                                  \
    [[maybe_unused]] static const Type& registered##Class = Class::GetStaticType();

#define DATA_ASSET_CODE_AS(Class, fullName)                                                                            \
    ENGINE_TYPE_CODE_AS(Class, ::engine::TypeInfo, ::engine::Access::MakeTypeInfo, fullName)

#define COMPONENT_CODE_AS(Class, fullName)                                                                             \
    ENGINE_TYPE_CODE_AS(Class, ::engine::ComponentType, ::engine::ComponentAccess::MakeComponentType, fullName)
