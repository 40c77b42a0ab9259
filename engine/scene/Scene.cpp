/*
 * Keeps a table of scene definitions by build index and a queue of load and unload requests, and
 * carries the requests out. Load and Unload only append to the queue; FinishRequests completes at
 * most one request per call, from the front. A load of a kept scene first goes through
 * GoOnCopying, over several calls if need be; then Build creates the scene, fills it and passes it
 * to Wake, while UnloadNow takes a scene down again. While a scene is being filled,
 * sceneBeingBuilt draws new objects to it, and objects that are to outlive loads wait in toBeKept
 * until Wake moves them.
 */
#include "engine/scene/Scene.h"

#include "engine/core/FrameBudget.h"
#include "engine/core/Guarded.h"
#include "engine/scene/Cloner.h"

#include <algorithm>
#include <deque>
#include <map>
#include <stdexcept>

namespace engine {

namespace {

struct Request {
    std::shared_ptr<SceneLoad> load;
    Ref<Scene> unloaded; // none for loads
    // Needed beside `unloaded`, which is also none when the scene has gone before its unload gets
    // its turn.
    bool isUnload = false;
    std::unique_ptr<Cloner> cloner = {}; // while a kept scene is copied
};

// A local static is constructed on first use, so scenes can be registered from static initializers
// of other files as well.
std::map<int, SceneDefinition>& GetAllDefinitions() {
    static std::map<int, SceneDefinition> definitions;
    return definitions;
}

std::vector<std::unique_ptr<Scene>> loadedScenes;
std::unique_ptr<Scene> keptScene;                     // outlives all loads
std::map<int, std::unique_ptr<Scene>> preparedScenes; // never wake: loads copy them
std::deque<Request> requests;                         // builders may add to it
Ref<Scene> activeScene;
Scene* sceneBeingBuilt = nullptr;
std::vector<Ref<SceneObject>> toBeKept; // asked for while their scene was being built

// New objects go to this scene until the end of the block.
class Building {
public:
    // Blocks may nest: each puts back the scene it found, so a Prepare inside another scene's
    // builder returns to that scene, also when the builder throws.
    explicit Building(Scene& scene) : _before(std::exchange(sceneBeingBuilt, &scene)) {}
    ~Building() { sceneBeingBuilt = _before; }
    Building(const Building&) = delete;
    Building& operator=(const Building&) = delete;

private:
    Scene* _before;
};

} // namespace

// --- Scene ---

Scene::~Scene() = default;

SceneObject& Scene::AddObject(std::string name) {
    std::unique_ptr<SceneObject> object = SceneObject::CreateDetached(std::move(name));
    SceneObject& added = *object;
    // Called through `added`, since `object` gives up its ownership in this very call.
    added.Enter(this, nullptr, std::move(object), false);
    return added;
}

std::vector<SceneObject*> Scene::GetRootObjects() const {
    std::vector<SceneObject*> objects;
    for (const auto& root : _roots) {
        if (!root->_isBeingDestroyed) {
            objects.push_back(root.get());
        }
    }
    return objects;
}

// --- Definitions ---

void Scenes::Register(SceneDefinition definition) {
    const int buildIndex = definition.buildIndex;
    // The prepared scene came from the former definition; without this, later loads would go on
    // copying it.
    preparedScenes.erase(buildIndex);
    // An index that is taken is overwritten in place, so pointers from Find stay valid but show
    // the new definition. The clash is logged only if the names differ.
    SceneDefinition& known = GetAllDefinitions()[buildIndex];
    if (!known.name.empty() && known.name != definition.name) {
        Log::Error("The scene \"" + definition.name + "\" takes the build index of \"" + known.name + "\".");
    }
    known = std::move(definition);
}

const SceneDefinition* Scenes::Find(int buildIndex) {
    const auto found = GetAllDefinitions().find(buildIndex);
    return found == GetAllDefinitions().end() ? nullptr : &found->second;
}

// Goes through the map in order of build index, so of two scenes with the same name the one with
// the lower index is found.
const SceneDefinition* Scenes::Find(std::string_view name) {
    for (const auto& [buildIndex, definition] : GetAllDefinitions()) {
        if (definition.name == name) {
            return &definition;
        }
    }
    return nullptr;
}

std::vector<SceneDefinition> Scenes::GetDefinitions() {
    std::vector<SceneDefinition> all;
    for (const auto& [buildIndex, definition] : GetAllDefinitions()) {
        all.push_back(definition);
    }
    return all;
}

// --- Loading ---

std::shared_ptr<SceneLoad> Scenes::Load(int buildIndex, SceneLoadMode mode) {
    // Checked here so that the caller gets the exception. FinishRequests and Build later use the
    // result of Find without a check, which holds because definitions are replaced but never
    // removed.
    if (!Find(buildIndex)) {
        throw std::invalid_argument("there is no scene with the build index " + std::to_string(buildIndex));
    }
    auto load = std::make_shared<SceneLoad>();
    load->buildIndex = buildIndex;
    load->mode = mode;
    requests.push_back({load, {}, false});
    return load;
}

std::shared_ptr<SceneLoad> Scenes::Load(std::string_view name, SceneLoadMode mode) {
    const SceneDefinition* definition = Find(name);
    if (!definition) {
        throw std::invalid_argument("there is no scene named \"" + std::string(name) + "\"");
    }
    return Load(definition->buildIndex, mode);
}

std::shared_ptr<SceneLoad> Scenes::Unload(Scene& scene) {
    auto load = std::make_shared<SceneLoad>();
    load->buildIndex = scene.GetBuildIndex();
    load->mode = SceneLoadMode::Additive;
    // Held as a Ref: if the same scene is unloaded twice, the second request finds none, skips
    // UnloadNow and still completes.
    requests.push_back({load, &scene, true});
    return load;
}

void Scenes::FinishRequests() {
    if (requests.empty()) {
        return;
    }
    Request& next = requests.front(); // one a frame
    // An unfinished copy stays at the front with its cloner, so later requests wait and the order
    // holds. The reference `next` survives a builder that asks for more loads, as push_back on a
    // deque doesn't move its elements.
    if (!next.isUnload && Find(next.load->buildIndex)->isKept && !GoOnCopying(next.cloner, next.load->buildIndex)) {
        return;
    }
    // Taken out of the queue before anything is built or raised, so that callbacks may queue
    // further requests. The local also keeps the SceneLoad alive when the caller has dropped its
    // own pointer.
    const Request request = std::move(next);
    requests.pop_front();
    SceneLoad& load = *request.load;
    if (!request.isUnload) {
        load.scene = Build(load, request.cloner.get());
    } else if (request.unloaded) {
        UnloadNow(*request.unloaded);
    }
    // Set for failures too, where `scene` is none, so whoever awaits Done goes on in either case.
    // It comes before the event, so listeners already see a finished load.
    load.isDone = true;
    Guarded("a listener of a scene's loading", [&load] { load.OnCompleted.Raise(load.scene); });
}

void Scenes::Prepare(int buildIndex) {
    const SceneDefinition* definition = Find(buildIndex);
    if (!definition || !definition->isKept) {
        throw std::invalid_argument("there is no kept scene with the build index " + std::to_string(buildIndex));
    }
    if (IsPrepared(buildIndex)) {
        return;
    }
    // Held locally until it is whole: if the builder throws, no half-built scene enters
    // preparedScenes. As _isStanding is never set, its objects stay asleep.
    std::unique_ptr<Scene> scene(new Scene(buildIndex, definition->name));
    {
        const Building building(*scene);
        definition->build(*scene);
    }
    // The exchange empties the list even when this throws, so that objects of this scene don't
    // turn up in the next Wake.
    if (!std::exchange(toBeKept, {}).empty()) {
        throw std::invalid_argument(definition->name + " holds objects that outlive it: it can't be copied");
    }
    preparedScenes[buildIndex] = std::move(scene);
}

bool Scenes::IsPrepared(int buildIndex) { return preparedScenes.contains(buildIndex); }

// Whether the copies are whole, or can't be made, which leaves no cloner.
bool Scenes::GoOnCopying(std::unique_ptr<Cloner>& cloner, int buildIndex) {
    bool isWhole = false;
    const bool isWell = Guarded("the scene " + Find(buildIndex)->name + " could not be copied", [&] {
        if (!cloner) {
            Prepare(buildIndex);
            cloner = std::make_unique<Cloner>(preparedScenes.at(buildIndex)->GetRootObjects());
        }
        // To enter the world takes as long as a frame may, and so waits for the next one.
        isWhole = cloner->IsWhole() || (cloner->GoOn() && !FrameBudget::HasLimit());
    });
    if (!isWell) {
        cloner.reset();
    }
    // A failure counts as finished, else the request would block the queue for good. Build
    // recognises it by the missing cloner.
    return isWhole || !isWell;
}

Ref<Scene> Scenes::Build(SceneLoad& load, Cloner* copied) {
    const SceneDefinition& definition = *Find(load.buildIndex);
    // Comes before UnloadAll, so a single load whose copying failed leaves the present scenes
    // standing. A builder that throws further down does so after they are gone.
    if (definition.isKept && !copied) {
        return {};
    }
    if (load.mode == SceneLoadMode::Single) {
        UnloadAll();
        Guarded("a listener between two scenes", [] { OnAllUnloaded.Raise(); });
    }
    loadedScenes.push_back(std::unique_ptr<Scene>(new Scene(load.buildIndex, definition.name)));
    // Refers to the scene itself, not to the vector's slot, so it stays valid when loadedScenes
    // grows.
    Scene& scene = *loadedScenes.back();
    const bool isBuilt = Guarded("the scene " + definition.name + " could not be built", [&] {
        const Building building(scene);
        if (copied) {
            for (std::unique_ptr<SceneObject>& root : copied->Take()) {
                SceneObject& entering = *root;
                entering.Enter(&scene, nullptr, std::move(root), false);
            }
        } else {
            definition.build(scene);
        }
        // Raised while `building` is still in force: objects that these listeners make go into the
        // new scene and wake with the others.
        OnBuilt.Raise(scene);
        load.OnBuilt.Raise(scene);
    });
    if (!isBuilt) {
        UnloadNow(scene);
        return {};
    }
    if (load.mode == SceneLoadMode::Single) {
        // Must precede Wake: `building` has ended, so objects made by waking callbacks go to the
        // active scene. On an additive load that remains the scene that was active before.
        SetActive(scene);
    }
    Wake(scene);
    Guarded("a listener of a loaded scene", [&] { OnLoaded.Raise(scene, load.mode); });
    return &scene;
}

// Everything in the scene wakes as if it stood under one object that is switched on: by execution order.
void Scenes::Wake(Scene& scene) {
    // Must be set before the loop at the end, as KeepAcrossLoads only puts objects of a sleeping
    // scene back on the list.
    scene._isStanding = true;
    std::vector<Ref<Component>> woken;
    for (const auto& root : scene._roots) {
        root->CollectActivityChanges(true, woken);
    }
    // Gets the components of all roots in one list, so that execution order holds across the whole
    // scene and not just within each tree.
    SceneObject::BeginCallsInOrder(std::move(woken));
    for (const Ref<SceneObject>& object : std::exchange(toBeKept, {})) {
        if (object) {
            KeepAcrossLoads(*object);
        }
    }
}

void Scenes::UnloadNow(Scene& scene) {
    std::vector<Ref<Component>> asleep;
    for (const auto& root : scene._roots) {
        root->CollectActivityChanges(false, asleep);
    }
    scene._isStanding = false;
    SceneObject::EndCalls(asleep);
    while (!scene._roots.empty()) { // what the last callbacks add here never wakes
        scene._roots.front()->Kill();
    }
    // Copied because the erase below destroys the scene, and the listeners are told of it
    // afterwards.
    const int buildIndex = scene._buildIndex;
    const std::string name = scene._name;
    std::erase_if(loadedScenes, [&scene](const std::unique_ptr<Scene>& loaded) { return loaded.get() == &scene; });
    Guarded("a listener of an unloaded scene", [&] { OnUnloaded.Raise(buildIndex, name); });
}

// The newest first. Not those that a last callback or a listener makes meanwhile, as some would do so for ever.
void Scenes::UnloadAll() {
    std::vector<Ref<Scene>> scenes;
    for (const std::unique_ptr<Scene>& scene : loadedScenes) {
        scenes.emplace(scenes.begin(), scene.get());
    }
    for (const Ref<Scene>& scene : scenes) {
        if (scene) {
            UnloadNow(*scene);
        }
    }
}

void Scenes::Clear() {
    constexpr int mostRounds = 8; // last callbacks may make new objects, which are to be gone as well
    // Each round takes what the one before left behind; the limit ends this even if callbacks make
    // new objects every time.
    for (int round = 0; round < mostRounds && (!loadedScenes.empty() || (keptScene && !keptScene->_roots.empty()));
         ++round) {
        UnloadAll();
        if (keptScene) {
            // The count is fixed at the start of the round. With three roots, one of which adds a
            // fourth as it dies, three are killed now and the remaining one in the next round.
            for (std::size_t count = keptScene->_roots.size(); count > 0 && !keptScene->_roots.empty(); --count) {
                keptScene->_roots.front()->Kill();
            }
        }
    }
    requests.clear();
    preparedScenes.clear();
    toBeKept.clear();
    activeScene = nullptr;
}

// --- The loaded ones ---

Scene& Scenes::GetActive() {
    if (activeScene) {
        return *activeScene;
    }
    // This scene stands at once, without Wake, and is an ordinary member of loadedScenes, so the
    // next single load takes it away.
    if (loadedScenes.empty()) { // a test, or the game's very start: there is always a place for new objects
        loadedScenes.push_back(std::unique_ptr<Scene>(new Scene(-1, "Nameless")));
        loadedScenes.back()->_isStanding = true;
    }
    // Reached when no scene was chosen or the chosen one is gone: the newest takes over and stays
    // active until another is set.
    activeScene = loadedScenes.back().get();
    return *activeScene;
}

void Scenes::SetActive(Scene& scene) { activeScene = &scene; }

std::vector<Scene*> Scenes::GetLoaded() {
    std::vector<Scene*> scenes;
    for (const auto& scene : loadedScenes) {
        scenes.push_back(scene.get());
    }
    return scenes;
}

Scene& Scenes::GetForNewObjects() { return sceneBeingBuilt ? *sceneBeingBuilt : GetActive(); }

void Scenes::KeepAcrossLoads(SceneObject& object) {
    SceneObject& root = object.GetRoot();
    if (!root._scene) {
        return; // a template, which no load touches
    }
    // The kept scene is standing, so moving the tree now would bring it there before its own scene
    // is whole. Wake calls again for each entry; a root listed twice is moved once, as the second
    // call finds it in keptScene.
    if (!root._scene->_isStanding) {
        toBeKept.emplace_back(&root);
        return;
    }
    // Not part of loadedScenes, which is why UnloadAll passes it by and only Clear empties it.
    if (!keptScene) {
        keptScene.reset(new Scene(-1, "Kept"));
        keptScene->_isStanding = true;
    }
    if (root._scene != keptScene.get()) {
        root.Enter(keptScene.get(), nullptr, root.LeaveParent(), true);
    }
}

// Stops altogether at the first false. Kept objects come last, so a search for the first match
// prefers the loaded scenes. The roots are iterated in place: `visit` must not add or remove any.
void Scenes::VisitRoots(const std::function<bool(const SceneObject&)>& visit) {
    std::vector<Scene*> scenes = GetLoaded();
    if (keptScene) {
        scenes.push_back(keptScene.get());
    }
    for (const Scene* scene : scenes) {
        for (const auto& root : scene->_roots) {
            if (!visit(*root)) {
                return;
            }
        }
    }
}

SceneObject* Scenes::FindObject(std::string_view name) {
    SceneObject* found = nullptr;
    VisitRoots([&](const SceneObject& root) {
        return root.VisitTree(false, [&](const SceneObject& object) {
            // Overwritten at each object, but the visit ends at the first match, so what remains
            // is that match or null.
            found = object.GetName() == name ? const_cast<SceneObject*>(&object) : nullptr;
            return !found;
        });
    });
    return found;
}

} // namespace engine
