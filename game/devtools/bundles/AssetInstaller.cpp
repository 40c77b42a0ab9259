/*
 * Works off assetList from its back, one download at a time. Install_Asset starts the last item,
 * and OnDownloadComplete takes it off the queue or counts a failure, has ServerCountData choose
 * the server and calls Install_Asset again. When the queue is empty, the network is gone or three
 * failures have come together, the panel fades and OnNotifyDownload is raised. Meanwhile two
 * routines keep the panel up to date.
 */
#include "game/devtools/bundles/AssetInstaller.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "engine/ui/UiTweens.h"
#include "game/devtools/bundles/AllAssetManager.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/ui/Icons.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using foundation::GameDebug;

namespace devtools {

COMPONENT_CODE(AssetInstaller)

std::string DownloadNotificationData::Print() const {
    return "Message : " + message + "\nIsSuccess : " + (isSuccess ? "DOWNLOAD SUCCESS" : "DOWNLOAD FAILED");
}

static bool IsNetworkReachable() {
    return Device::IsOnline() || AllAssetManager::GetServerLink().starts_with("http://127.0.0.1"); // needs none
}

// --- The queue ---

bool AssetInstaller::IsAddedAsset(Ref<AssetBundleClass> assets) {
    const auto isSame = [&assets](const Ref<AssetBundleClass>& item) { return item->id == assets->id; };
    // The test for null has to come first, since isSame and CheckIfLocal both look into the item.
    if (!assets || std::ranges::any_of(assetList, isSame) || CheckIfLocal(*assets)) {
        return false;
    }
    assetList.push_back(assets);
    return true;
}

float AssetInstaller::DownloadTotalSize() const {
    float size = 0.0f;
    for (const Ref<AssetBundleClass>& item : assetList) {
        size += item->file_size;
    }
    return size;
}

bool AssetInstaller::CheckIfLocal(const AssetBundleClass& assetBundleClass) {
    // The state kept in the asset is enough when it says built in or downloaded; otherwise the
    // cache is asked.
    return assetBundleClass.GetDownloadState() != DownloadState::not_downloaded ||
           AssetBundleDownload::checkIfLocal(assetBundleClass);
}

// --- Downloads ---

Routine AssetInstaller::ChooseServer() {
    co_await NextFrame(); // the manager has its servers by then
    const Ref<AllAssetManager> manager = AllAssetManager::Instance;
    const int servers = manager ? static_cast<int>(manager->serverLinks.size()) : 0;
    // serverCount is shared, so an installer that starts later chooses anew for all of them.
    serverCount = servers > 0 ? Random::Shared().Range(0, servers) : 0;
}

void AssetInstaller::Install_Asset() {
    if (assetList.empty()) {
        GameDebug::Log("Assets list is empty, nothing to install here!", this);
        return;
    }
    if (downloadstate == AssetDownloadState::Downloading) {
        return;
    }
    // The item stays in the queue until it has succeeded, so that a failed one is still there for
    // the next try.
    assets = assetList.back();
    downloadstate = AssetDownloadState::Downloading;
    ShowProgress();
    assetBundleDownload->downloadResultEvent.Add(this, &AssetInstaller::OnDownloadComplete);
    assetBundleDownload->downloadAsset(assets, BundleType::Manual);
    // This runs again for the next item of a run, and routines that are known already are kept
    // rather than started a second time.
    _cDownloadBar = _cDownloadBar ? _cDownloadBar : StartRoutine(DownloadProgress());
    _cIndication = _cIndication ? _cIndication : StartRoutine(DownLoadIndication());
}

void AssetInstaller::OnDownloadComplete(const DownloadResultDataNew& _drdn) {
    if (_drdn.id != assets->id) {
        return; // somebody else's
    }
    GameDebug::Log("Download Complete");
    assetBundleDownload->downloadResultEvent.Remove(this, &AssetInstaller::OnDownloadComplete);
    // Has to be set before Install_Asset is called below, which returns at once while the state is
    // Downloading.
    downloadstate = AssetDownloadState::Not_downloading;
    ServerCountData(!_drdn.success);
    if (_drdn.success) {
        std::erase(assetList, assets); // others may have been added behind it
        ++downloadedAssets;
    } else {
        ++retry;
    }
    // After the first and second failure it goes on; the third ends the run even if items are
    // left.
    if (!assetList.empty() && IsNetworkReachable() && retry < 3) {
        Install_Asset();
        return;
    }
    DownloadStatus(assetList.empty() && IsNetworkReachable());
    DownloadNotification();
}

// The next server after each failure, and after every second success.
void AssetInstaller::ServerCountData(bool isRetry) {
    ++serverDownloadCount;
    // With servers 0, 1 and 2: a first success on 0 makes the count 1 and stays there, a second
    // makes it 2 and moves on to 1. A failure moves on whatever the count is.
    if (serverDownloadCount <= 1 && !isRetry) {
        return;
    }
    const auto servers = static_cast<int>(AllAssetManager::Instance->serverLinks.size());
    // Goes back to 0 behind the last server, and stays at 0 when there is one or none.
    serverCount = serverCount + 1 < servers ? serverCount + 1 : 0;
    serverDownloadCount = 0;
}

void AssetInstaller::PermissionCallBackStatus(FolderPermissionType _folderPermissionType) {
    if (_folderPermissionType == FolderPermissionType::Permission_Granted) {
        Install_Asset();
    } else {
        DownloadStatus(false);
    }
}

// --- What is shown ---

void AssetInstaller::DownloadStatus(bool status) {
    downloadedAssets = 0;
    DownloadInstance::percentage = 0.0f;
    StopRoutine(_cDownloadBar);
    StopRoutine(_cIndication);
    FadeTo(*downloadLoadingItem->detailCanvasGroup, 0.0f, 0.3f);
    // On these three screens a run that failed switches the panel off at once, without waiting for
    // the fade. ShowProgress switches it on again.
    if (screenNaming == ScreenNames::TrainBuilder || screenNaming == ScreenNames::builder ||
        screenNaming == ScreenNames::railNetwork) {
        downloadLoadingItem->GetObject().SetActive(status);
    }
}

void AssetInstaller::DownloadNotification() {
    DownloadNotificationData data{"ALL ASSETS WERE DOWNLOADED SUCESSFULLY", true};
    // The network is asked first, so its message wins over the one about items that are left.
    if (!IsNetworkReachable()) {
        data = {"PLEASE CHECK YOUR NETWORK", false};
    } else if (!assetList.empty()) {
        data = {"SOME ASSETS WERE NOT DOWNLOADED", false};
    }
    GameDebug::Log(data.Print());
    OnNotifyDownload.Raise(data);
}

// "0.4/1.2 MB". Most bundles have figures alone, and are far smaller.
static std::string PrintSize(float percentage, float megabytes) {
    // Under 0.1 MB it counts in KB: 50 percent of 0.05 MB gives "25/50 KB", while 40 percent of
    // 1.2 MB gives "0.48/1.2 MB".
    const bool isSmall = megabytes < 0.1f;
    const float size = isSmall ? megabytes * 1000.0f : megabytes;
    return Format("{0:0.##}/{1:0.##} {2}", percentage * size / 100.0f, size, isSmall ? "KB" : "MB");
}

// All of it each time: the panel may be another one than before.
void AssetInstaller::ShowProgress() {
    const DownloadLoadingItem& panel = *downloadLoadingItem;
    // Finished items have left the queue, so adding them keeps the total steady: one done and two
    // left are 3, shown as "2 OF 3 ASSETS".
    const auto count = static_cast<int>(assetList.size()) + downloadedAssets;
    const float share = DownloadInstance::percentage;
    const bool isVehicle = assets->assetType == AssetBundleType::Truck;
    panel.GetObject().SetActive(true);
    panel.detailCanvasGroup->alpha = 1.0f;
    panel.currentDownloadIcon->SetSprite(ui::GetIcon(isVehicle ? ui::Icon::Bus : ui::Icon::Job));
    panel.currentDownloadObjName->SetText(assets->nameInDownloadScreen);
    panel.currentDownloadingObjSize->SetText(PrintSize(share, assets->file_size));
    panel.downloadType->SetText(ToUpper(ToText(assets->assetType)));
    panel.overallDownloadCount->SetText(Format("{0} OF {1} ASSETS", downloadedAssets + 1, count));
    // Each item counts for 100 points. With one of three done and the second at 50 percent, the
    // bar stands at 150 / 300, or half.
    panel.ProgressBar->SetFillAmount(std::nearbyint(share + 100.0f * static_cast<float>(downloadedAssets)) /
                                     (100.0f * static_cast<float>(count)));
}

Routine AssetInstaller::DownloadProgress() {
    while (!assetList.empty()) {
        // Waits first, because Install_Asset has just drawn the panel itself.
        co_await NextFrame();
        ShowProgress();
    }
}

Routine AssetInstaller::DownLoadIndication() {
    // bright changes between 0 and 1, so the two lights swap colours every half second.
    for (std::size_t bright = 0; !assetList.empty(); bright = 1 - bright) {
        downloadLoadingItem->Indication[bright]->SetColor(myColors::logoGold);
        downloadLoadingItem->Indication[1 - bright]->SetColor(myColors::logoGoldDark);
        co_await RealSeconds(0.5);
    }
}

} // namespace devtools
