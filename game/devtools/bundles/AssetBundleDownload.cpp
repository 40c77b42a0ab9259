/*
 * Runs each request on a child object and gathers all results in one event. A thing in a bundle
 * that is still open is served by loadFromCache; the rest goes to a DownloadInstance, whose result
 * passes through OnDownloadComplete. Both ways finish in EndRequest, which reports when no request
 * is left. The open bundles are static, thus shared by all coordinators, while the list of
 * requests belongs to each.
 */
#include "game/devtools/bundles/AssetBundleDownload.h"

#include <algorithm>

using namespace engine;

namespace devtools {

COMPONENT_CODE(AssetBundleDownload)

// --- Requests ---

DownloadInstance& AssetBundleDownload::AddRequest(Ref<AssetBundleClass> _abc, BundleType _type) {
    auto& request = GetObject().AddChild(_abc->asset_name).AddComponent<DownloadInstance>();
    request.abc = _abc;
    request.bundleType = _type;
    request.downloadResultEvent.Add(this, &AssetBundleDownload::OnDownloadComplete);
    InstanceList.push_back(&request);
    return request;
}

void AssetBundleDownload::downloadAsset(Ref<AssetBundleClass> _abc, BundleType _type) {
    typeS = "web" + std::to_string(counter++);
    DownloadInstance& request = AddRequest(_abc, _type);
    // Temporary requests may wait 12 seconds for a byte, the others 10.
    request.StartRoutine(request.LoadAsset(_abc, _type == BundleType::Temporary ? 12.0f : 10.0f));
}

// The bundle that was opened last of those that have the thing; none for none.
static std::shared_ptr<AssetBundle> FindOpen(const std::string& name, Ref<SceneObject>& asset) {
    auto& open = AssetBundleDownload::assetsCache;
    const auto found = std::find_if(open.rbegin(), open.rend(), [&](const std::shared_ptr<AssetBundle>& bundle) {
        // The test fills the caller's asset as well, so one search yields both bundle and
        // template. LoadAsset builds the template if that bundle hasn't made it yet.
        asset = bundle->LoadAsset(name);
        return asset != nullptr;
    });
    return found == open.rend() ? nullptr : *found;
}

void AssetBundleDownload::loadFromLocal(Ref<AssetBundleClass> _abc, BundleType _type) {
    Ref<SceneObject> asset;
    if (const std::shared_ptr<AssetBundle> open = FindOpen(_abc->asset_name, asset)) {
        StartRoutine(loadFromCache(_abc, open));
        return;
    }
    typeS = "local";
    DownloadInstance& request = AddRequest(_abc, _type);
    request.StartRoutine(request.LoadAssetFromLocal(_abc));
}

Routine AssetBundleDownload::loadFromCache(Ref<AssetBundleClass> _abc, std::shared_ptr<AssetBundle> _cache) {
    // Nothing is loaded for this request; it stands in InstanceList so that it is counted and
    // ended like the others.
    const Ref<SceneObject> request = &AddRequest(_abc, BundleType::Manual).GetObject();
    const DownloadResultDataNew result{.asset = _cache->LoadAsset(_abc->asset_name),
                                       .asset_name = _abc->asset_name,
                                       .success = true,
                                       .id = _abc->id,
                                       .ab = _cache,
                                       .instance = request};
    // Lets loadFromLocal return before the result is raised, so a caller never gets it in the
    // middle of its own call.
    co_await NextFrame();
    downloadResultEvent.Raise(result);
    for (int frame = 0; frame < 4; ++frame) { // whoever counts the open requests sees it for a moment
        co_await NextFrame();
    }
    EndRequest(*request);
}

// --- Results ---

void AssetBundleDownload::OnDownloadComplete(const DownloadResultDataNew& _drd) {
    DownloadResultDataNew result = _drd;
    const BundleType type = result.instance->GetComponent<DownloadInstance>()->bundleType;
    if (result.success) {
        result.asset->SetName(result.asset->GetName() + "duplicate" + typeS);
        if (type == BundleType::Manual) {
            assetsCache.push_back(result.ab);
        }
    } else if (result.alreadyExists) {
        // The file was of no use, but an open bundle may have the thing; then the failure becomes
        // a success.
        result.ab = FindOpen(result.asset_name, result.asset);
        result.success = result.ab != nullptr;
    }
    downloadResultEvent.Raise(result);
    // Asks the original result, not the changed one: a bundle found by FindOpen belongs to
    // assetsCache and must stay open. Closing comes after the event, so listeners can still copy a
    // Temporary template before it is destroyed.
    if (_drd.success && type != BundleType::Manual) {
        result.ab->Unload(type == BundleType::Temporary);
    }
    EndRequest(*result.instance);
}

void AssetBundleDownload::EndRequest(SceneObject& request) {
    // References whose request has gone are dropped as well, or the list would never become empty.
    // With two requests open, the first to end raises nothing, the second raises the completed
    // event.
    std::erase_if(InstanceList,
                  [&request](const Ref<DownloadInstance>& other) { return !other || &other->GetObject() == &request; });
    request.Destroy();
    if (InstanceList.empty()) {
        DownloadResultCompletedEvent.Raise();
    }
}

void AssetBundleDownload::removeFromMemory() {
    for (const std::shared_ptr<AssetBundle>& bundle : assetsCache) {
        // Clearing the list alone would only drop its share; a bundle that someone else still
        // holds would keep its templates.
        bundle->Unload(true);
    }
    assetsCache.clear();
}

// --- The cache ---

CheckResult AssetBundleDownload::CheckIfExists(const AssetBundleClass& _abc) {
    return BundleCache::Check(GetCacheName(_abc));
}

bool AssetBundleDownload::checkIfLocal(const AssetBundleClass& _abc) {
    return _abc.bundleDownloadType == BundleDownloadType::AssetBundleFromServer &&
           CheckIfExists(_abc) == CheckResult::downloaded;
}

bool AssetBundleDownload::deleteLocalData(const AssetBundleClass& _abc) {
    // What a store delivers counts as deleted without a look at the cache.
    return _abc.bundleDownloadType == BundleDownloadType::StoreAssetDelivery || BundleCache::Delete(GetCacheName(_abc));
}

} // namespace devtools
