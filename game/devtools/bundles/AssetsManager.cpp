/*
 * Fetches a list of bundles and then single bundles by their place in it. WhenStarted fills the
 * local list from the stored setting; downloadWhatsRequired puts the server's list in its place,
 * so an index may mean another bundle afterwards. Both web routines share Fetch, and Deliver ends
 * the way from server and cache alike by opening the bundle and raising downloadResultEvent.
 */
#include "game/devtools/bundles/AssetsManager.h"

#include "engine/core/StoredSettings.h"
#include "engine/net/WebDownload.h"
#include "engine/scene/Background.h"
#include "game/devtools/bundles/BundleServer.h"
#include "game/foundation/logging/GameDebug.h"

#include <exception>

using namespace engine;
using foundation::GameDebug;

namespace devtools {

COMPONENT_CODE(AssetsManager)

static constexpr const char* listSetting = "XMLString";

void AssetsManager::WhenStarted() {
    syncLocalXML(false);
    current_asset_bundles = Deserialize(localXML);
}

void AssetsManager::syncLocalXML(bool store) {
    // At the first start no setting exists, so the field's list is stored; from then on the stored
    // text replaces whatever the field holds.
    if (store || !StoredSettings::HasKey(listSetting)) {
        StoredSettings::SetText(listSetting, localXML);
    } else {
        localXML = StoredSettings::GetText(listSetting);
    }
}

// A routine can't hand back a value, so the answer goes into an object shared with the caller.
Routine AssetsManager::Fetch(std::string address, std::shared_ptr<WebAnswer> answer) {
    const WebDownload file({.address = address, .longestTime = 30.0, .largestBody = BundleRecords::largestFile});
    while (!file.IsDone()) {
        percentage = file.GetShare() * 100.0f;
        co_await NextFrame();
    }
    *answer = file.GetAnswer();
    percentage = answer->IsGood() ? 100.0f : 0.0f;
}

Routine AssetsManager::downloadWhatsRequired() {
    const auto answer = std::make_shared<WebAnswer>();
    co_await Fetch(online_XML_URL.empty() ? BundleServer::address + BundleServer::listPath : online_XML_URL, answer);
    if (!answer->IsGood()) {
        status += "\nError Downloading XML";
        GameDebug::LogWarning(answer->problem);
        co_return;
    }
    try {
        // When Deserialize throws, the assignment doesn't happen: the list fetched before and
        // isInitialized stay as they were.
        online_asset_bundles = Deserialize(answer->body);
        isInitialized = true;
        status += "\nSerialized" + (online_asset_bundles.empty() ? "" : online_asset_bundles.front().label);
    } catch (const std::invalid_argument& problem) {
        status += std::string("\nSerialize  error") + problem.what();
    }
}

Routine AssetsManager::LoadAsset(int i) {
    // at() throws for a place outside the list, and a negative i becomes a huge number and throws
    // as well.
    const std::string link = GetItems().at(static_cast<std::size_t>(i)).link;
    status += "\nload:" + GetLabel(i);
    const auto answer = std::make_shared<WebAnswer>();
    co_await Fetch(link, answer);
    if (!answer->IsGood()) {
        status += "\nAsset loading Error";
        GameDebug::LogWarning("Web download had an error:" + answer->problem);
        // Only the id is set: success stays false and asset empty.
        downloadResultEvent.Raise({.id = i});
        co_return;
    }
    status += "\ndownload complete";
    co_await Deliver(i, std::move(answer->body), false);
}

Routine AssetsManager::LoadAssetFromLocal(int index) {
    const std::string label = GetLabel(index);
    std::string file = co_await InBackground([label] { return BundleCache::Read(label).value_or(""); });
    co_await Deliver(index, std::move(file), true);
}

Routine AssetsManager::Deliver(int index, std::string file, bool isLocal) {
    const std::string label = GetLabel(index);
    const std::shared_ptr<AssetBundle> bundle = co_await AssetBundle::Open(file);
    // Without a bundle both expressions stop before LoadAsset, which gives an empty asset and no
    // success.
    const DownloadResultData result{.asset = bundle ? bundle->LoadAsset(label) : nullptr,
                                    .success = bundle && bundle->LoadAsset(label),
                                    .id = index};
    // A file is written only after the asset was found in it. A failed write shows in the status,
    // but the result still counts as a success.
    if (result.success) {
        const bool isKept = isLocal || BundleCache::Write(label, file);
        status += "\nAsset loaded" + label + (isKept ? "" : "\nCouldn't save file");
    }
    downloadResultEvent.Raise(result);
    if (bundle) {
        bundle->Unload(false);
    }
}

} // namespace devtools
