#pragma once
// AssetsManager: the older and simpler way to a bundle: a list on a server has an address for each, and one asks for
// them by their place in it. WrapperClass is the panel for it.
//
//   co_await manager.downloadWhatsRequired();                    // the list
//   manager.downloadResultEvent.Add(this, &Panel::onDownloaded);
//   co_await manager.LoadAsset(0);                               // from the server, and into the cache
//   co_await manager.LoadAssetFromLocal(0);                      // from there

#include "engine/net/WebRequest.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/devtools/bundles/AssetBundle.h"
#include "game/devtools/bundles/AssetList.h"
#include "game/devtools/bundles/BundleCache.h"

namespace devtools {

struct DownloadResultData {
    engine::Ref<engine::SceneObject> asset = {}; // a template
    bool success = false;
    int id = -1; // its place in the list
};

class AssetsManager : public engine::Component {
    COMPONENT(AssetsManager, Component)

public:
    std::string online_XML_URL;           // of the list; else that of the BundleServer
    std::string localXML = Serialize({}); // the list until the server's has come; the first one is kept
    engine::Event<const DownloadResultData&> downloadResultEvent;
    FIELDS(online_XML_URL, localXML, downloadResultEvent)

    engine::Routine downloadWhatsRequired();
    engine::Routine LoadAsset(int i);
    engine::Routine LoadAssetFromLocal(int index);

    // The server's, once it is there.
    const std::vector<AssetType>& GetItems() const {
        return isInitialized ? online_asset_bundles : current_asset_bundles;
    }
    bool IsInitialized() const { return isInitialized; }
    float GetPercentage() const { return percentage; }
    const std::string& GetStatus() const { return status; }

    bool deleteLocalData(int index) { return BundleCache::Delete(GetLabel(index)); }
    CheckResult checkIfExists(int index) { return BundleCache::Check(GetLabel(index)); }

private:
    void WhenStarted();
    void syncLocalXML(bool store);
    std::string GetLabel(int index) const { return GetItems().at(static_cast<std::size_t>(index)).label; }
    // Into the cache, too, unless it comes from there.
    engine::Routine Deliver(int index, std::string file, bool isLocal);
    engine::Routine Fetch(std::string address, std::shared_ptr<engine::WebAnswer> answer);

    std::vector<AssetType> current_asset_bundles;
    std::vector<AssetType> online_asset_bundles;
    bool isInitialized = false; // the server's list is there
    float percentage = 0.0f;    // of the present download
    std::string status;         // grows with each step
};

} // namespace devtools
