/*
 * Finds catalogue items by id and logs ids that occur more than once. Both walks pass over empty
 * places in the list.
 */
#include "game/devtools/bundles/AssetBundleInfo.h"

#include "engine/core/Format.h"
#include "game/foundation/logging/GameDebug.h"

#include <set>

using engine::Format;
using engine::Ref;
using foundation::GameDebug;

namespace devtools {

DATA_ASSET_CODE(AssetBundleClass)
DATA_ASSET_CODE(AssetBundleInfo)

Ref<AssetBundleClass> AssetBundleInfo::GetAssetFromID(AssetBundleID id) const {
    for (const Ref<AssetBundleClass>& item : assetBundleClasses) {
        if (item && item->id == id) {
            return item;
        }
    }
    GameDebug::LogError(Format("Unable to find asset of ID {0}", id));
    return {};
}

void AssetBundleInfo::Validate() const {
    std::set<AssetBundleID> found;
    for (const Ref<AssetBundleClass>& item : assetBundleClasses) {
        // insert gives false in second when the id is in the set already, so three items with one
        // id make two errors.
        if (item && !found.insert(item->id).second) {
            GameDebug::LogError(Format("Duplicate ID found: {0} in asset bundle class {1}", item->id, item->GetName()));
        }
    }
}

} // namespace devtools
