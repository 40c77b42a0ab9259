/*
 * Makes the type entry that all data assets descend from, and owns the assets that are made in
 * code. CreateAsset builds an object through its type's create function, names it and moves it
 * into a list; DestroyAsset finds it there by address and frees it.
 */
#include "engine/assets/DataAsset.h"

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <vector>

namespace engine {

const TypeInfo& DataAsset::GetStaticType() {
    static const TypeInfo& type = []() -> const TypeInfo& {
        static TypeInfo made;
        made.name = "DataAsset";
        made.fields.name = made.name;
        TypeInfo::Register(made);
        return made;
    }();
    return type;
}

static std::vector<std::unique_ptr<DataAsset>>& GetCreatedAssets() {
    static std::vector<std::unique_ptr<DataAsset>> assets;
    return assets;
}

DataAsset& CreateAsset(const TypeInfo& type, std::string name) {
    if (!type.create || !type.IsA(DataAsset::GetStaticType())) {
        throw std::invalid_argument(std::string(type.name) + " is not a data asset that can be made");
    }
    // The cast rests on the IsA check above.
    std::unique_ptr<DataAsset> asset(static_cast<DataAsset*>(type.create().release()));
    asset->SetName(std::move(name));
    GetCreatedAssets().push_back(std::move(asset));
    return *GetCreatedAssets().back();
}

void DestroyAsset(DataAsset& asset) {
    // An asset that isn't in the list, such as one read from a file, is left alone.
    std::erase_if(GetCreatedAssets(),
                  [&asset](const std::unique_ptr<DataAsset>& other) { return other.get() == &asset; });
}

} // namespace engine
