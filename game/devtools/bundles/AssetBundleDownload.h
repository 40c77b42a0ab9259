#pragma once
// AssetBundleDownload: brings the things of the catalogue into the game: from a server, from the cache, or from a
// bundle that is still open. Every result, good or bad, comes by one event; a listener that waits for its own looks at
// the id.
//
//   download.downloadResultEvent.Add(this, &Shelf::Take);
//   download.downloadAsset(item, BundleType::Permanent);
//
// DownloadInstance: one request, on an object of its own below the coordinator, which ends it when it goes.

#include "game/devtools/bundles/AssetBundle.h"
#include "game/devtools/bundles/AssetBundleInfo.h"
#include "game/devtools/bundles/BundleCache.h"

namespace devtools {

// What becomes of a bundle once its thing was handed over: it is closed and the template stays; it is closed and the
// template goes, too; it stays open, and serves whoever asks for the same later.
GAME_ENUM(BundleType, int, Permanent, Temporary, Manual)

struct DownloadResultDataNew {
    engine::Ref<engine::SceneObject> asset = {}; // a template
    std::string asset_name = {};
    bool success = false;
    bool alreadyExists = false; // there was a file, which is no bundle or lacks the thing
    AssetBundleID id = AssetBundleID::None;
    std::shared_ptr<AssetBundle> ab = {};
    engine::Ref<engine::SceneObject> instance = {}; // of the request
};

using DownloadResult = engine::Event<const DownloadResultDataNew&>;

class DownloadInstance : public engine::Component {
    COMPONENT(DownloadInstance, Component)

public:
    // All made at run time.
    engine::Ref<AssetBundleClass> abc;
    BundleType bundleType = BundleType::Permanent;
    std::string status; // for developers to read
    int isError = 0;    // 1 the request failed, 2 nothing came for too long
    DownloadResult downloadResultEvent;

    // Of the download that is on its way: 0..100, and 0..1.
    static inline float percentage = 0.0f;
    static inline float progressvalue = 0.0f;

    // `time_limit` is how many seconds may pass without a byte.
    engine::Routine LoadAsset(engine::Ref<AssetBundleClass> _abc, float time_limit);
    engine::Routine LoadAssetFromLocal(engine::Ref<AssetBundleClass> _abc);

private:
    engine::Routine LoadAssetBundleAndInvokeDownloadCompleteEvent(std::string file, bool isLocal);
    void InvokeDownloadFailureEvent(bool alreadyExists);
    DownloadResultDataNew MakeResult() const;
};

class AssetBundleDownload : public engine::Component {
    COMPONENT(AssetBundleDownload, Component)

public:
    DownloadResult downloadResultEvent;
    engine::Event<> DownloadResultCompletedEvent; // no request is open any more
    FIELDS(downloadResultEvent, DownloadResultCompletedEvent)

    static inline std::vector<std::shared_ptr<AssetBundle>> assetsCache; // open ones, in their order

    void downloadAsset(engine::Ref<AssetBundleClass> _abc, BundleType _type);
    void loadFromLocal(engine::Ref<AssetBundleClass> _abc, BundleType _type);
    const std::vector<engine::Ref<DownloadInstance>>& GetInstanceList() const { return InstanceList; }

    static void removeFromMemory(); // closes all that are open

    // --- The cache ---

    static CheckResult CheckIfExists(const AssetBundleClass& _abc);
    // False for what a store brings.
    static bool checkIfLocal(const AssetBundleClass& _abc);
    static bool deleteLocalData(const AssetBundleClass& _abc);
    static std::string GetCacheName(const AssetBundleClass& _abc) { return _abc.local_link + _abc.asset_name; }

private:
    DownloadInstance& AddRequest(engine::Ref<AssetBundleClass> _abc, BundleType _type);
    engine::Routine loadFromCache(engine::Ref<AssetBundleClass> _abc, std::shared_ptr<AssetBundle> _cache);
    void OnDownloadComplete(const DownloadResultDataNew& _drd);
    void EndRequest(engine::SceneObject& request);

    std::vector<engine::Ref<DownloadInstance>> InstanceList; // open requests
    std::string typeS;                                       // where the last one looks: "local", or "web0", "web1" ...
    int counter = 0;                                         // of downloads
};

} // namespace devtools
