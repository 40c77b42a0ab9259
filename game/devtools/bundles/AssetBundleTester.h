#pragma once
// AssetBundleTester: a panel with a button for each step of a bundle's way: downloaded, shown, and thrown away again.

#include "game/devtools/bundles/AssetBundleLoader.h"
#include "game/devtools/bundles/AssetInstaller.h"

namespace devtools {

class AssetBundleTester : public engine::Component {
    COMPONENT(AssetBundleTester, Component)

public:
    engine::Ref<AssetInstaller> assetInstaller;
    engine::Ref<AssetBundleLoader> assetDownloadAndLoader;
    engine::Ref<PermissionCheckingStatus> permission;
    engine::Ref<AssetBundleClass> tarva407;
    engine::Ref<AssetBundleClass> tarva407Cargo;
    engine::Ref<DownloadLoadingItem> downloadLoadingItem1;
    engine::Ref<DownloadLoadingItem> downloadLoadingItem2;
    FIELDS(assetInstaller, assetDownloadAndLoader, permission, tarva407, tarva407Cargo, downloadLoadingItem1,
           downloadLoadingItem2)

    void DownloadTruck() { Download({tarva407}); }
    void DownloadCargo() { Download({tarva407Cargo}); }
    void DownloadBothAssetBundles() { Download({tarva407Cargo, tarva407}); } // the last one comes first
    void LoadTruck() { StartRoutine(Load(true, false)); }
    void LoadCargo() { StartRoutine(Load(false, true)); }
    void RemoveAllAssetBundles();
    void UseDownloadScreen1() { UseScreen(downloadLoadingItem1); }
    void UseDownloadScreen2() { UseScreen(downloadLoadingItem2); }

private:
    void WhenStarted();
    void Download(const std::vector<engine::Ref<AssetBundleClass>>& items);
    void Tell(const DownloadNotificationData& data);
    engine::Routine Load(bool wantsTruck, bool wantsCargo);
    void UseScreen(engine::Ref<DownloadLoadingItem> screen);

    engine::Ref<engine::SceneObject> _truck; // that is shown
    engine::Ref<engine::SceneObject> _cargo; // on its roof
};

} // namespace devtools
