#pragma once
// AllAssetManager: the catalogue of bundles, the servers that have them, and what is thrown away again. One a scene:
//
//   scene.AddObject("Server").AddComponent<BundleServer>();
//   auto& manager = scene.AddObject("Bundles").AddComponent<AllAssetManager>();
//   manager.assetBundleInfo = Resources::Load<AssetBundleInfo>("Bundles/Catalogue");

#include "game/devtools/bundles/AssetBundleDownload.h"
#include "game/foundation/saving/RecordStore.h"

namespace devtools {

class AllAssetManager : public engine::Component {
    COMPONENT(AllAssetManager, Component)

public:
    engine::Ref<AssetBundleInfo> assetBundleInfo;
    std::vector<std::string> serverLinks; // each ends in "/"; at the start the BundleServer takes their place
    engine::Ref<AssetBundleDownload> assetBundleDownload;
    FIELDS(assetBundleInfo, serverLinks, assetBundleDownload)

    static inline engine::Ref<AllAssetManager> Instance; // the first that started

    // Of the server that downloads use now; an empty one when there is none.
    static std::string GetServerLink();

    engine::Ref<AssetBundleClass> GetAssetFromID(AssetBundleID id) const { return assetBundleInfo->GetAssetFromID(id); }

    // From the cache.
    void DeleteAllAssets();
    void DeleteAsset(AssetBundleType assetType);
    void DeleteParticularAssets(engine::Ref<AssetBundleClass> assetBundleClass);

    // Of the player's records; `data` is what follows the record's name in that of its file.
    void deleteSaveData(foundation::saving::SaveGameEnum _saveData, const std::string& data);
    void deleteSaveData(const std::string& data);

private:
    void WhenStarted();
};

} // namespace devtools
