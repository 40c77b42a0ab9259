#pragma once
// AdditiveSceneBounds: the place of a tile whose scene comes and goes. Whoever streams asks it each frame either to
// load or to unload; it does what is possible and says what it began.
//
// A tile stays for 10 s of game time after it was first asked to go, counted only while somebody asks. Asking for it
// again until then keeps it.

#include "engine/scene/Pieces.h"
#include "engine/scene/Scene.h"
#include "game/world/streaming/CustomBounds.h"

#include <functional>
#include <memory>
#include <vector>

namespace world {

GAME_ENUM(AdditiveLoadSceneState, int, NotLoaded, Loading, Loaded, Unloading)
GAME_ENUM(AdditiveLoadOperationCode, int, None, Load, Unload)

class AdditiveSceneBounds : public engine::Component {
    COMPONENT(AdditiveSceneBounds, Component)

public:
    using RequiredComponents = engine::ComponentList<CustomBounds>;
    static constexpr float MAX_UNLOAD_TIME = 10.0f; // seconds

    int _sceneIndex = -1;
    FIELDS(_sceneIndex)

    engine::Event<> OnSceneLoading;
    // The scene stands whole and still sleeps: the time to put it in its place.
    engine::Event<engine::Scene&, AdditiveSceneBounds&> OnSceneBuilt;
    // Its parts begin to wake, and from now on to be seen.
    engine::Event<AdditiveSceneBounds&> OnSceneWaking;
    engine::Event<engine::Scene&, AdditiveSceneBounds&> OnSceneLoaded;
    engine::Event<engine::Scene&, AdditiveSceneBounds&> OnPreSceneUnload;
    engine::Event<int /*build index*/, AdditiveSceneBounds&> OnSceneUnloaded; // also after a load that failed

    // What is to be done before the scene wakes, over as many frames as it takes. Gives what wakes with it.
    std::function<engine::Task<engine::Pieces>(engine::Scene&)> dress; // made at run time

    AdditiveLoadOperationCode LoadSceneIfPossible();
    AdditiveLoadOperationCode UnloadSceneIfPossible();

    CustomBounds& GetBounds() const { return *GetComponent<CustomBounds>(); }
    int GetSceneIndex() const { return _sceneIndex; }
    void SetSceneIndex(int index) { _sceneIndex = index; }
    AdditiveLoadSceneState GetState() const { return _additiveLoadSceneState; }

private:
    void WhenDestroyed();
    void BeginLoad();
    void PrepareScene(engine::Scene& scene);
    engine::Routine FinishLoad(engine::Ref<engine::Scene> scene);
    AdditiveLoadOperationCode CountDown();
    engine::Routine Unload();

    AdditiveLoadSceneState _additiveLoadSceneState = AdditiveLoadSceneState::NotLoaded;
    std::shared_ptr<engine::SceneLoad> _load; // while it runs
    engine::Ref<engine::Scene> _scene;
    engine::Pieces _parts; // of it, that wake and go one after the other
    float _unloadTimer = MAX_UNLOAD_TIME;
};

} // namespace world
