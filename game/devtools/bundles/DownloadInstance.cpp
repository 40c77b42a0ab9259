/*
 * Carries one bundle from the server or the cache to downloadResultEvent. Both ways set abc first,
 * since the results and messages are made from it, and meet in
 * LoadAssetBundleAndInvokeDownloadCompleteEvent, which opens the file and looks for the asset.
 * Every ending raises the event, with success set only when the asset was found and, for a
 * download, also stored.
 */
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/net/WebDownload.h"
#include "engine/scene/Background.h"
#include "game/devtools/bundles/AllAssetManager.h"
#include "game/foundation/logging/GameDebug.h"

using namespace engine;
using foundation::GameDebug;

namespace devtools {

COMPONENT_CODE(DownloadInstance)

DownloadResultDataNew DownloadInstance::MakeResult() const {
    // Leaves success and the asset at their defaults, so a result counts as a failure until
    // someone fills it in.
    return {.asset_name = abc->asset_name, .id = abc->id, .instance = &GetObject()};
}

Routine DownloadInstance::LoadAsset(Ref<AssetBundleClass> _abc, float time_limit) {
    abc = _abc;
    if (abc->bundleDownloadType == BundleDownloadType::StoreAssetDelivery) {
        GameDebug::LogWarning("This machine has no store that brings " + abc->asset_name);
        co_await NextFrame(); // whoever asked has yet to get ready
        InvokeDownloadFailureEvent(false);
        co_return;
    }
    const std::string link = AllAssetManager::GetServerLink() + abc->server_link;
    status += "\nload:" + link;
    const WebDownload file({.address = link, .longestTime = 120.0, .largestBody = BundleRecords::largestFile});
    std::size_t received = 0;
    double timer = Time::GetRealNow(); // when the last bytes came
    // isError is 0 while all is well, 1 after a bad answer and 2 when the server has fallen
    // silent.
    while (!file.IsDone() && isError == 0) {
        progressvalue = file.GetShare();
        percentage = progressvalue * 100.0f;
        status = Format("{0}  link:{1}", progressvalue, link);
        // time_limit measures silence, not the whole download. With a limit of 10, a download of
        // 60 seconds goes on as long as bytes keep coming, but ends once more than 10 seconds pass
        // without any. The 120 seconds above limit the whole.
        if (received != file.GetReceived()) {
            received = file.GetReceived();
            timer = Time::GetRealNow();
        } else if (Time::GetRealNow() - timer > time_limit) {
            isError = 2;
        }
        co_await NextFrame();
    }
    // The answer is only looked at when the loop ended without an error: after a silence the
    // download isn't done and has none to judge.
    isError = isError == 0 && !file.GetAnswer().IsGood() ? 1 : isError;
    if (isError != 0) {
        status += "\nAsset loading Error";
        GameDebug::LogWarning(isError == 2 ? link + " sends nothing any more." : file.GetAnswer().problem);
        InvokeDownloadFailureEvent(false);
        co_return;
    }
    progressvalue = 1.0f;
    percentage = 100.0f;
    status += "\ndownload complete";
    co_await LoadAssetBundleAndInvokeDownloadCompleteEvent(file.GetAnswer().body, false);
}

Routine DownloadInstance::LoadAssetFromLocal(Ref<AssetBundleClass> _abc) {
    abc = _abc;
    const std::string name = AssetBundleDownload::GetCacheName(*abc);
    // The name is copied into the work, which runs in the background and so doesn't touch this
    // component. A bundle that can't be read becomes an empty text.
    std::string file = co_await InBackground([name] { return BundleCache::Read(name).value_or(""); });
    co_await LoadAssetBundleAndInvokeDownloadCompleteEvent(std::move(file), true);
}

// What comes from a server is only kept once it has proved to be what was asked for, and what proves to be damaged in
// the cache goes, so that the next download can take its place.
Routine DownloadInstance::LoadAssetBundleAndInvokeDownloadCompleteEvent(std::string file, bool isLocal) {
    DownloadResultDataNew result = MakeResult();
    result.ab = co_await AssetBundle::Open(file);
    result.asset = result.ab ? result.ab->LoadAsset(abc->asset_name) : nullptr;
    const std::string name = AssetBundleDownload::GetCacheName(*abc);
    if (!result.asset) {
        if (isLocal) {
            BundleCache::Delete(name);
        }
        InvokeDownloadFailureEvent(true);
        co_return;
    }
    // Unlike in AssetsManager, a file that can't be stored makes the download a failure, even
    // though its asset was found.
    if (!isLocal && !BundleCache::Write(name, file)) {
        InvokeDownloadFailureEvent(false);
        co_return;
    }
    status += "\nAsset loaded" + abc->asset_name;
    // Marks where the asset came from: "Tarva407" becomes "Tarva407web" or "Tarva407local".
    result.asset->SetName(result.asset->GetName() + (isLocal ? "local" : "web"));
    result.success = true;
    // The opened bundle goes along in result.ab and isn't unloaded here.
    downloadResultEvent.Raise(result);
}

void DownloadInstance::InvokeDownloadFailureEvent(bool alreadyExists) {
    GameDebug::LogWarning("Couldn't load asset name:" + abc->asset_name);
    DownloadResultDataNew result = MakeResult();
    result.alreadyExists = alreadyExists;
    downloadResultEvent.Raise(result);
}

} // namespace devtools
