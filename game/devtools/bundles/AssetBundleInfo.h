#pragma once
// AssetBundleInfo: the catalogue of all that can be downloaded: the data asset "Bundles/Catalogue". Each item is an
// asset of its own beside it.

#include "engine/assets/DataAsset.h"
#include "engine/core/Fields.h"

#include <string>
#include <vector>

namespace devtools {

// A vehicle in the 100s, and what it carries with the same last digits in the 200s.
GAME_ENUM(AssetBundleID, int, None, TarvaAC = 100, TarvaStandardTruck = 101, AshvinLorneMiniTruck = 102,
          MarvenoAlfin = 103, Tarva407 = 104, MarvenoTolaro = 105, TarvaEkar = 106, TarvaACCargo = 200,
          TarvaStandardTruckCargo = 201, AshvinLorneMiniTruckCargo = 202, MarvenoAlfinCargo = 203, Tarva407Cargo = 204,
          MarvenoTolaroCargo = 205, TarvaEkarCargo = 206)
GAME_ENUM(AssetBundleType, int, Truck, Cargo, none)
GAME_ENUM(BundleDownloadType, int, AssetBundleFromServer, StoreAssetDelivery)
GAME_ENUM(DownloadState, int, built_in, not_downloaded, fully_downloaded)

class AssetBundleClass : public engine::DataAsset {
    DATA_ASSET(AssetBundleClass, DataAsset)

public:
    AssetBundleType assetType = AssetBundleType::none;
    BundleDownloadType bundleDownloadType = BundleDownloadType::AssetBundleFromServer;
    AssetBundleID id = AssetBundleID::None;
    int version = 1;
    int supported_bundle_version = 1;
    std::string server_link;  // below the server's address
    std::string local_link;   // folder of the cache; empty, or with a "/" at its end
    std::string asset_name;   // of the main thing in the bundle, and of the file in the cache
    std::string resourcePath; // of what is built in
    std::string nameInDownloadScreen;
    bool isThumbnail = false;
    std::string description;
    float file_size = 0.0f; // megabytes, as shown
    FIELDS(_downloadState, assetType, bundleDownloadType, id, version, supported_bundle_version, server_link,
           local_link, asset_name, resourcePath, nameInDownloadScreen, isThumbnail, description, file_size)

    DownloadState GetDownloadState() const { return _downloadState; }

private:
    DownloadState _downloadState = DownloadState::not_downloaded;
};

class AssetBundleInfo : public engine::DataAsset {
    DATA_ASSET(AssetBundleInfo, DataAsset)

public:
    std::vector<engine::Ref<AssetBundleClass>> assetBundleClasses;
    FIELDS(assetBundleClasses)

    // The first with this id. None is an error in the log.
    engine::Ref<AssetBundleClass> GetAssetFromID(AssetBundleID id) const;
    // Tells the log of ids that several have.
    void Validate() const;

protected:
    void WhenLoaded() override { Validate(); }
};

} // namespace devtools
