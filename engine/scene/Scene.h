#pragma once
// Scenes: the boot screen, the menu, the ride, a tile of the world. Each is built by one function.
//
//   Scenes::Register({.buildIndex = 1, .name = "01 - Menu", .build = BuildMenu});
//   Scenes::Load(1);                                   // replaces what is there, at the start of the next frame
//   const std::shared_ptr<SceneLoad> tile = Scenes::Load(30, SceneLoadMode::Additive);
//   co_await tile->Done();
//   Scenes::Unload(*tile->scene);
//
// A whole scene stands, with its references, before its first callback runs. On a single load the old scene is gone
// before the new one wakes. The same scene may be loaded several times at once.
//
// Building stops the game for as long as it takes. A scene that is to come and go while the player looks on, as a tile
// of the world does, is registered with `isKept`: it is built once, best behind a loading screen, and each load then
// copies it, spread over frames.
//
//   Scenes::Register({.buildIndex = 30, .name = "tile_bend", .build = BuildBend, .isKept = true});
//   Scenes::Prepare(30);

#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Cloner;

GAME_ENUM(SceneLoadMode, int, Single, Additive)

class Scene final : public Object {
    friend class SceneObject;
    friend class Scenes;
    friend struct Cloner;

public:
    ~Scene() override;

    int GetBuildIndex() const { return _buildIndex; }
    const std::string& GetName() const { return _name; }
    std::string_view GetDisplayName() const override { return _name; }

    // From when its objects woke until its unloading begins.
    bool IsLoaded() const { return _isStanding; }
    SceneObject& AddObject(std::string name);
    // The objects at the top, in their order.
    std::vector<SceneObject*> GetRootObjects() const;

private:
    Scene(int buildIndex, std::string name) : _buildIndex(buildIndex), _name(std::move(name)) {}

    int _buildIndex;
    std::string _name;
    std::vector<std::unique_ptr<SceneObject>> _roots;
    bool _isStanding = false; // objects of a scene that is being built are inactive
};

struct SceneDefinition {
    int buildIndex = -1;
    std::string name;
    std::function<void(Scene&)> build;
    // Built once and copied for each load. So it holds only what copies have, too: the fields in FIELDS and the
    // listeners that were added with AddAuthored.
    bool isKept = false;
};

// A load or an unload that has been asked for.
struct SceneLoad {
    int buildIndex = -1;
    SceneLoadMode mode = SceneLoadMode::Single;
    Ref<Scene> scene; // none until it is done, and when building failed
    bool isDone = false;

    // The scene stands whole and still sleeps: the cheapest time to move it to its place.
    Event<Scene&> OnBuilt;
    Event<Ref<Scene>> OnCompleted;

    auto Done() const {
        return Until([this] { return isDone; });
    }
};

class Scenes {
public:
    static void Register(SceneDefinition definition);
    static const SceneDefinition* Find(int buildIndex);
    static const SceneDefinition* Find(std::string_view name);
    static std::vector<SceneDefinition> GetDefinitions(); // by build index

    // Asked for now, done at the start of a later frame, one at a time and in order; also while the world is held.
    // Throws std::invalid_argument for an unknown scene.
    static std::shared_ptr<SceneLoad> Load(int buildIndex, SceneLoadMode mode = SceneLoadMode::Single);
    static std::shared_ptr<SceneLoad> Load(std::string_view name, SceneLoadMode mode = SceneLoadMode::Single);
    static std::shared_ptr<SceneLoad> Unload(Scene& scene);
    // Builds now what the loads of a kept scene copy, unless it stands already. Else its first load does.
    static void Prepare(int buildIndex);
    static bool IsPrepared(int buildIndex);

    // The scene that new objects go to: the one loaded last in single mode, unless another was chosen.
    static Scene& GetActive();
    static void SetActive(Scene& scene);
    static std::vector<Scene*> GetLoaded();

    // Moves the whole tree that the object stands in to the scene that outlives all loads.
    static void KeepAcrossLoads(SceneObject& object);

    // The first component, or all, of a class or interface in the loaded scenes, kept objects included.
    template <class T>
    static Ref<T> FindFirst(bool withInactive = false) {
        Ref<T> found;
        VisitRoots([&](const SceneObject& root) {
            found = root.GetComponentInChildren<T>(withInactive);
            return !found;
        });
        return found;
    }

    template <class T>
    static std::vector<Ref<T>> FindAll(bool withInactive = false) {
        std::vector<Ref<T>> found;
        VisitRoots([&](const SceneObject& root) {
            for (const Ref<T>& component : root.GetComponentsInChildren<T>(withInactive)) {
                found.push_back(component);
            }
            return true;
        });
        return found;
    }

    // Active objects only.
    static SceneObject* FindObject(std::string_view name);

    // After the scene was built and before its objects wake: the last place to connect them.
    static inline Event<Scene&> OnBuilt;
    // After the scene's objects woke and before their WhenStarted.
    static inline Event<Scene&, SceneLoadMode> OnLoaded;
    // After the scene's objects are gone.
    static inline Event<int /*build index*/, const std::string& /*name*/> OnUnloaded;
    // When a single load has taken all scenes away and builds its own next: what the last ones left behind can go.
    static inline Event<> OnAllUnloaded;

private:
    friend class SceneObject;
    friend class World;
    friend struct Cloner;

    static void VisitRoots(const std::function<bool(const SceneObject&)>& visit);
    static Scene& GetForNewObjects();
    static void FinishRequests();
    static bool GoOnCopying(std::unique_ptr<Cloner>& cloner, int buildIndex);
    static Ref<Scene> Build(SceneLoad& load, Cloner* copied);
    static void Wake(Scene& scene);
    static void UnloadNow(Scene& scene);
    static void UnloadAll();
    static void Clear();
};

} // namespace engine
