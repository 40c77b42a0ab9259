#pragma once
// WrapperClass: a panel for an AssetsManager. The first bundles of the server's list have buttons that bring them from
// the server or out of the cache into the scene, and throw them out of the cache.

#include "game/devtools/bundles/AssetsManager.h"
#include "game/devtools/testground/TesterPanel.h"

namespace devtools {

class WrapperClass : public engine::Component {
    COMPONENT(WrapperClass, Component)

public:
    engine::Ref<AssetsManager> assMan;
    int total_packages = 3;
    FIELDS(assMan, total_packages)

private:
    engine::Routine WhenStarted();
    void AddPackage(engine::SceneObject& column, int package);
    std::string Describe() const;
    void onDownloaded(const DownloadResultData& result);

    engine::Ref<engine::SceneObject> _shown;
};

} // namespace devtools
