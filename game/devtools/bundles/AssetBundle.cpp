/*
 * Reads a bundle's records in the background and builds detached templates from them on demand.
 * Each bundle owns the templates it made until Unload, which destroys them or hands them to a list
 * that all bundles share.
 */
#include "game/devtools/bundles/AssetBundle.h"

#include "engine/scene/Background.h"
#include "engine/scene/Scene.h"
#include "game/devtools/bundles/BundleBus.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <exception>

using namespace engine;

namespace devtools {

// Templates of closed bundles.
static std::vector<std::unique_ptr<SceneObject>>& GetKept() {
    static std::vector<std::unique_ptr<SceneObject>> kept;
    return kept;
}

[[maybe_unused]] static const Token keptGo = Scenes::OnAllUnloaded.Add([] { GetKept().clear(); });

Task<std::shared_ptr<AssetBundle>> AssetBundle::Open(std::string file) {
    try {
        // The job takes the bytes with it, so they don't depend on the caller's string.
        BundleRecords content = co_await InBackground([file = std::move(file)] { return BundleRecords::Read(file); });
        co_return std::make_shared<AssetBundle>(std::move(content));
    } catch (const std::exception& problem) {
        foundation::GameDebug::LogWarning(problem.what());
    }
    co_return nullptr;
}

Ref<SceneObject> AssetBundle::LoadAsset(const std::string& name) {
    const auto record = std::ranges::find(_content.records, name, &BundleRecord::name);
    if (record == _content.records.end()) {
        return {};
    }
    // A reference into the map: filling it stores the template for the next call. It comes after
    // the search, or unknown names would leave empty entries behind.
    std::unique_ptr<SceneObject>& object = _loaded[name];
    if (!object) {
        object = SceneObject::CreateDetached(name);
        if (record->bus) {
            object->AddComponent<BundleBus>().bus = *record->bus;
        } else {
            world::AddRoofCarrier(*object, record->roofLoad);
        }
    }
    return object.get();
}

void AssetBundle::Unload(bool unloadAllLoadedObjects) {
    // Without records, LoadAsset finds nothing from here on.
    _content = {};
    for (auto& [name, object] : _loaded) {
        if (!unloadAllLoadedObjects) {
            // Only the ownership moves; the object stays where it is, so pointers to it remain
            // good.
            GetKept().push_back(std::move(object));
        }
    }
    _loaded.clear();
}

} // namespace devtools
