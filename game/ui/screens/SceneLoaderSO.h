#pragma once
// SceneLoaderSO: connects a screen with the scene that it loads beside the present one.

#include "engine/assets/DataAsset.h"
#include "game/ui/screens/ScreenData.h"

namespace ui {

class SceneLoaderSO : public engine::DataAsset {
    DATA_ASSET(SceneLoaderSO, DataAsset)

public:
    engine::Event<ScreenData> OnSceneLoaded; // with what the screen has for the scene
    engine::Event<> UnloadScene;             // asks the screen to take the scene away
};

} // namespace ui
