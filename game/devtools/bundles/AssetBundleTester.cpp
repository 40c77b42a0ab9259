/*
 * Takes a bus and its cargo through download, display and removal by buttons. Download fills the
 * installer's queue and starts it when the permission allows; the installer's notice comes back to
 * Tell, which has Load show what is there. Load puts the truck first, because the cargo hangs on
 * its roof mount.
 */
#include "game/devtools/bundles/AssetBundleTester.h"

#include "game/devtools/bundles/AllAssetManager.h"
#include "game/devtools/bundles/BundleBus.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/ui/messages/Toast.h"

using namespace engine;
using namespace ui;

namespace devtools {

COMPONENT_CODE(AssetBundleTester)

void AssetBundleTester::WhenStarted() {
    TesterPanel& panel = TesterPanel::Add(GetObject());
    panel.AddButton("Download both", this, &AssetBundleTester::DownloadBothAssetBundles);
    panel.AddButton("Download bus", this, &AssetBundleTester::DownloadTruck);
    panel.AddButton("Download load", this, &AssetBundleTester::DownloadCargo);
    panel.AddButton("Show bus", this, &AssetBundleTester::LoadTruck);
    panel.AddButton("Show load", this, &AssetBundleTester::LoadCargo);
    panel.AddButton("Remove all", this, &AssetBundleTester::RemoveAllAssetBundles);
    panel.AddButton("Progress below", this, &AssetBundleTester::UseDownloadScreen1);
    panel.AddButton("Progress above", this, &AssetBundleTester::UseDownloadScreen2);
    assetInstaller->OnNotifyDownload.Add(this, &AssetBundleTester::Tell);
    // The answer goes straight to the installer, which starts the queue itself when the permission
    // is granted.
    permission->permissionStatusCallBack.Add(assetInstaller.Get(), &AssetInstaller::PermissionCallBackStatus);
}

void AssetBundleTester::Download(const std::vector<Ref<AssetBundleClass>>& items) {
    for (const Ref<AssetBundleClass>& item : items) {
        assetInstaller->IsAddedAsset(item);
    }
    if (!assetInstaller->AreAssetsAddedForDownload()) {
        ShowToast("All of it is here already");
    } else if (permission->PermissionAskingMethod()) {
        assetInstaller->Install_Asset();
    }
}

void AssetBundleTester::Tell(const DownloadNotificationData& data) {
    ShowToast(data.message);
    if (data.isSuccess) {
        StartRoutine(Load(true, true));
    }
}

Routine AssetBundleTester::Load(bool wantsTruck, bool wantsCargo) {
    const auto isThere = [](const Ref<AssetBundleClass>& item) { return AssetInstaller::CheckIfLocal(*item); };
    // The loader keeps one wanted id and one result, so a second load during the first would
    // overwrite both.
    if (assetDownloadAndLoader->IsLoading()) {
        co_return;
    }
    if (wantsTruck && isThere(tarva407)) {
        co_await assetDownloadAndLoader->LoadAsset(tarva407);
        if (_truck) {
            _truck->Destroy(); // with what lies on its roof
        }
        _truck = assetDownloadAndLoader->GetLoadedGameobject();
    }
    // Without a truck in the scene there is no roof to put the cargo on, so nothing is loaded.
    if (wantsCargo && _truck && isThere(tarva407Cargo)) {
        co_await assetDownloadAndLoader->LoadAsset(tarva407Cargo);
        if (_cargo) {
            _cargo->Destroy();
        }
        _cargo = assetDownloadAndLoader->GetLoadedGameobject();
        // Asks for the truck again, because the Remove button may have destroyed it during the
        // wait.
        if (_cargo && _truck) {
            _cargo->SetParent(&_truck->GetComponent<BundleBus>()->GetRoofMount(), false);
        }
    }
}

void AssetBundleTester::RemoveAllAssetBundles() {
    AllAssetManager::Instance->DeleteAllAssets();
    AssetBundleDownload::removeFromMemory();
    if (_truck) {
        // The cargo goes too, being a child of the truck's roof mount.
        _truck->Destroy();
    }
}

void AssetBundleTester::UseScreen(Ref<DownloadLoadingItem> screen) {
    // Hides the old panel before the exchange; a running download makes the new one visible with
    // its next ShowProgress.
    assetInstaller->downloadLoadingItem->detailCanvasGroup->alpha = 0.0f;
    assetInstaller->downloadLoadingItem = screen;
}

} // namespace devtools
