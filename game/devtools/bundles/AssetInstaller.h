#pragma once
// AssetInstaller: downloads a queue of things one after the other, from one server after the other, and shows on a
// panel how far it is. What fails is tried again; after three failures it gives up for good.
//
//   installer.IsAddedAsset(item);                          // false when it is here already
//   installer.OnNotifyDownload.Add(this, &Shelf::Tell);    // once, at the end
//   installer.Install_Asset();

#include "game/devtools/bundles/AssetBundleDownload.h"
#include "game/devtools/bundles/DownloadLoadingItem.h"
#include "game/devtools/bundles/PermissionCheckingStatus.h"

namespace devtools {

GAME_ENUM(AssetDownloadState, int, Downloading, Not_downloading)

// The screen that an installer serves.
GAME_ENUM(ScreenNames, int, None, Home, MainMenu, Store, Career, Setting, TrainBuilder, CorvaneZone, RewardScreen,
          CommonPop, builder, CustomMode, railNetwork, seansonChapterLobby, seasonChapter, mapViewLevelLevelController,
          mapViewCommonCanvas)

struct DownloadNotificationData {
    std::string message;
    bool isSuccess = false;

    std::string Print() const;
};

class AssetInstaller : public engine::Component {
    COMPONENT(AssetInstaller, Component)

public:
    std::vector<engine::Ref<AssetBundleClass>> assetList; // the queue; the last one comes first
    engine::Ref<DownloadLoadingItem> downloadLoadingItem; // may be exchanged on the way
    ScreenNames screenNaming = ScreenNames::None;
    engine::Ref<AssetBundleDownload> assetBundleDownload;
    engine::Event<const DownloadNotificationData&> OnNotifyDownload;
    FIELDS(assetList, downloadLoadingItem, screenNaming, assetBundleDownload, OnNotifyDownload)

    static inline int serverCount = 0; // which of the manager's servers is asked now, by all installers

    // False for nothing, for what is in the queue already, and for what needs no download.
    bool IsAddedAsset(engine::Ref<AssetBundleClass> assets);
    bool AreAssetsAddedForDownload() const { return !assetList.empty(); }
    float DownloadTotalSize() const; // megabytes
    static bool CheckIfLocal(const AssetBundleClass& assetBundleClass);

    // Does nothing while it is at work.
    void Install_Asset();
    void PermissionCallBackStatus(FolderPermissionType _folderPermissionType);

    AssetDownloadState GetDownloadState() const { return downloadstate; }

private:
    void WhenStarted() { StartRoutine(ChooseServer()); }
    engine::Routine ChooseServer();
    void OnDownloadComplete(const DownloadResultDataNew& _drdn);
    void ServerCountData(bool isRetry);
    void DownloadStatus(bool status);
    void DownloadNotification();

    void ShowProgress();
    engine::Routine DownloadProgress();
    engine::Routine DownLoadIndication();

    AssetDownloadState downloadstate = AssetDownloadState::Not_downloading;
    engine::Ref<AssetBundleClass> assets; // that is on its way
    int retry = 0;                        // failures in the life of this installer
    int downloadedAssets = 0;             // of this run
    int serverDownloadCount = 0;          // on the present server
    engine::RoutineRef _cDownloadBar;
    engine::RoutineRef _cIndication;
};

} // namespace devtools
