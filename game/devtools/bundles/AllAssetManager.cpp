/*
 * Picks the server address for downloads and deletes cached bundles and saved records. Deleting by
 * type or altogether walks the catalogue, so assetBundleInfo must be set first; both end in
 * DeleteParticularAssets, which deletes only what AssetBundleDownload finds in the cache.
 */
#include "game/devtools/bundles/AllAssetManager.h"

#include "engine/core/Files.h"
#include "game/devtools/bundles/AssetInstaller.h"
#include "game/devtools/bundles/BundleServer.h"

using engine::Ref;

namespace devtools {

COMPONENT_CODE(AllAssetManager)

void AllAssetManager::WhenStarted() {
    // A manager that starts while another is registered leaves that one in place.
    Instance = Instance ? Instance : Ref<AllAssetManager>(this);
    serverLinks = {BundleServer::address + "/assetbundles/"};
}

std::string AllAssetManager::GetServerLink() {
    // The cast turns a negative count into a huge number, so the one comparison below rejects both
    // ends.
    const auto server = static_cast<std::size_t>(AssetInstaller::serverCount);
    return Instance && server < Instance->serverLinks.size() ? Instance->serverLinks[server] : "";
}

// --- What is thrown away ---

void AllAssetManager::DeleteParticularAssets(Ref<AssetBundleClass> assetBundleClass) {
    if (assetBundleClass && AssetBundleDownload::checkIfLocal(*assetBundleClass)) {
        AssetBundleDownload::deleteLocalData(*assetBundleClass);
    }
}

void AllAssetManager::DeleteAllAssets() {
    for (const Ref<AssetBundleClass>& item : assetBundleInfo->assetBundleClasses) {
        DeleteParticularAssets(item);
    }
}

void AllAssetManager::DeleteAsset(AssetBundleType assetType) {
    for (const Ref<AssetBundleClass>& item : assetBundleInfo->assetBundleClasses) {
        if (item && item->assetType == assetType) {
            DeleteParticularAssets(item);
        }
    }
}

void AllAssetManager::deleteSaveData(foundation::saving::SaveGameEnum _saveData, const std::string& data) {
    deleteSaveData(std::string(engine::ToText(_saveData)) + data);
}

void AllAssetManager::deleteSaveData(const std::string& data) {
    // "slot1" is its own file name and passes; "../slot1" has the file name "slot1", differs, and
    // deletes nothing.
    if (std::filesystem::path(data).filename() == data) { // nothing outside of the folder
        std::error_code missing;
        // With an error code, remove doesn't throw when the file is missing or can't be deleted.
        std::filesystem::remove(engine::Files::GetDataFolder() / "Temp" / (data + ".dat"), missing);
    }
}

} // namespace devtools
