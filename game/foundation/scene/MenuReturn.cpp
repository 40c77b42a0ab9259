#include "game/foundation/scene/MenuReturn.h"

#include "engine/scene/Scene.h"

namespace foundation {

void MenuReturn::Hook() {
    constexpr int menuScene = 1;
    [[maybe_unused]] static const engine::Token listener =
        engine::Scenes::OnLoaded.Add([](engine::Scene& scene, engine::SceneLoadMode mode) {
            if (mode == engine::SceneLoadMode::Single && scene.GetBuildIndex() == menuScene) {
                Entered.Raise();
            }
        });
}

} // namespace foundation
