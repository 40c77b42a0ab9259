#include "game/gameflow/loading/BootServices.h"

#include "engine/scene/Scene.h"
#include "game/analytics/breadcrumbs/BootBreadcrumbs.h"
#include "game/services/ads/AdController.h"
#include "game/services/plugins/GamePluginManager.h"
#include "game/services/store/InGameUpdate.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/weatherfx/skylife/FestiveDressing.h"

using namespace engine;
using analytics::BootBreadcrumbs;

namespace gameflow {

template <class Service>
static Service& AddService(SceneObject& parent, std::string name) {
    return parent.AddChild(std::move(name)).AddComponent<Service>();
}

Routine StartBootServices() {
    BootBreadcrumbs::Note("boot_gate_open");
    SceneObject& all = SceneObject::Create("AllPlugins");
    Scenes::KeepAcrossLoads(all);
    auto& update = AddService<services::InGameUpdate>(all, "InGameUpdate");
    BootBreadcrumbs::Start("update_check");
    co_await Ended(update.StartRoutine(update.CheckForUpdate()));
    BootBreadcrumbs::Done("update_check", {}, true);
    AddService<services::InGameReviewManager>(all, "IngameReviewManager");
    services::AdController::Instance()->ScreenController = ui::GetScreenController("Menu");

    // On the manager itself: the others start as well when a developer's command leads away from here.
    const Ref<services::GamePluginManager> plugins = services::GamePluginManager::Get();
    co_await Ended(plugins->StartRoutine(plugins->Initialize()));
    weatherfx::FestiveDressing::ReadSwitch(); // it may have come from afar
}

} // namespace gameflow
