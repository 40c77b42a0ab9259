/*
 * Turns one catalogue item into an object in the scene. LoadAsset takes it from what is built in
 * or from the cache, and both ways end in DownloadResultEvent, which clears _isLoading and so lets
 * the waiting routine go on.
 */
#include "game/devtools/bundles/AssetBundleLoader.h"

#include "engine/assets/Resources.h"
#include "game/foundation/logging/GameDebug.h"

using namespace engine;

namespace devtools {

COMPONENT_CODE(AssetBundleLoader)

Routine AssetBundleLoader::LoadAsset(Ref<AssetBundleClass> assetBundleClass) {
    const AssetBundleClass& item = *assetBundleClass;
    _loadedGameobject = nullptr;
    _isLoading = true;
    _wanted = item.id;
    if (item.GetDownloadState() == DownloadState::built_in) {
        const std::shared_ptr<ResourceRequest> request = Resources::LoadLater(item.resourcePath);
        co_await request->Done();
        DownloadResultEvent(
            {.asset = request->resource.As<SceneObject>(), .asset_name = item.asset_name, .id = item.id});
    } else if (AssetBundleDownload::checkIfLocal(item)) {
        // Listens before the load begins, so that a result raised during the call isn't missed.
        assetBundleDownload->downloadResultEvent.Add(this, &AssetBundleLoader::DownloadResultEvent);
        assetBundleDownload->loadFromLocal(assetBundleClass, BundleType::Permanent);
    } else {
        foundation::GameDebug::Log("[AssetBundleLoader/LoadAsset]: " + item.asset_name + " is Not local!", this);
    }
    co_await Until([this] { return !_isLoading; });
}

void AssetBundleLoader::DownloadResultEvent(const DownloadResultDataNew& result) {
    if (result.id != _wanted) {
        return; // somebody else's
    }
    assetBundleDownload->downloadResultEvent.Remove(this, &AssetBundleLoader::DownloadResultEvent);
    // Cleared with or without an asset, so a failed load ends the wait too; _loadedGameobject then
    // stays null, as LoadAsset left it.
    _isLoading = false;
    if (result.asset) {
        _loadedGameobject = &Instantiate(*result.asset);
        _loadedGameobject->SetName(result.asset_name);
    }
}

} // namespace devtools
