#pragma once
// AssetBundleLoader: puts a thing of the catalogue into the scene: one that is built in, or one that was downloaded.
//
//   co_await loader.LoadAsset(item);
//   Use(*loader.GetLoadedGameobject());

#include "game/devtools/bundles/AssetBundleDownload.h"

namespace devtools {

class AssetBundleLoader : public engine::Component {
    COMPONENT(AssetBundleLoader, Component)

public:
    engine::Ref<AssetBundleDownload> assetBundleDownload;
    FIELDS(assetBundleDownload)

    // Waits for ever for what isn't on this machine: ask AssetInstaller::CheckIfLocal first.
    engine::Routine LoadAsset(engine::Ref<AssetBundleClass> assetBundleClass);
    bool IsLoading() const { return _isLoading; }
    // None when there was no such thing.
    engine::Ref<engine::SceneObject> GetLoadedGameobject() const { return _loadedGameobject; }

private:
    void DownloadResultEvent(const DownloadResultDataNew& result);

    bool _isLoading = false;
    AssetBundleID _wanted = AssetBundleID::None;
    engine::Ref<engine::SceneObject> _loadedGameobject;
};

} // namespace devtools
