#pragma once
// IMenuController: what the menu's screens ask the root of their scene for.

#include "engine/core/Object.h"
#include "game/gameflow/menu/MenuID.h"

#include <any>
#include <map>

namespace gameflow {

class IMenuController {
public:
    virtual ~IMenuController() = default;

    // None outside the menu.
    static IMenuController* GetInstance();

    // What is left for a menu until it opens, as which city to show. At most one value each.
    std::map<MenuID, std::any> ScreenParameters;

    // Takes it. A value of another type stays.
    template <class T>
    bool TryGetScreenParameter(MenuID menuID, T& parameter) {
        const auto found = ScreenParameters.find(menuID);
        T* const value = found != ScreenParameters.end() ? std::any_cast<T>(&found->second) : nullptr;
        parameter = value ? std::move(*value) : T();
        if (value) {
            ScreenParameters.erase(found);
        }
        return value;
    }
};

} // namespace gameflow
