#pragma once
// BundleServer: a small server on this machine, to try bundles with: whoever changes a file in content/Bundles/Served
// sees it with the next download, without a new build. It runs as long as its object, and sends slowly enough to watch.
//
//   /assetbundles/NAME.assetBundles     the bundle of the file NAME.bundle
//   listPath                            the list of all, as AssetsManager reads it

#include "engine/scene/Component.h"

#include <memory>
#include <string>

namespace devtools {

class BundleServer : public engine::Component {
    COMPONENT(BundleServer, Component)

public:
    static constexpr const char* listPath = "/OnlineAssets/OnlineAssetProject/Android/AssetVersions.txt";
    static inline std::string address; // "http://127.0.0.1:8080"; empty while none runs

private:
    struct Running;

    void WhenCreated();
    void WhenDestroyed();

    std::shared_ptr<Running> _running;
};

} // namespace devtools
