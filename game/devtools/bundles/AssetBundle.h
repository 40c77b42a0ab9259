#pragma once
// AssetBundle: an open bundle. It makes templates of its things when they are asked for, which are then copied into a
// scene like any other.
//
//   const std::shared_ptr<AssetBundle> bundle = co_await AssetBundle::Open(bytes);
//   Instantiate(*bundle->LoadAsset("Tarva407"));

#include "engine/scene/SceneObject.h"
#include "game/devtools/bundles/BundleRecords.h"

#include <map>
#include <memory>

namespace devtools {

class AssetBundle {
public:
    // None for bytes that are no bundle, or a damaged one; the log says why.
    static engine::Task<std::shared_ptr<AssetBundle>> Open(std::string file);

    explicit AssetBundle(BundleRecords content) : _content(std::move(content)) {}

    // The same name gives the same template; none when nothing has it.
    engine::Ref<engine::SceneObject> LoadAsset(const std::string& name);

    // Closes it: it has nothing any more. Its templates go with it, or else stay until all scenes do. Copies of them in
    // the scene always stay.
    void Unload(bool unloadAllLoadedObjects);

private:
    BundleRecords _content;
    std::map<std::string, std::unique_ptr<engine::SceneObject>> _loaded; // by name
};

} // namespace devtools
