#pragma once
// Resources: templates, data assets, textures, sounds ... by path, as "Menu/TopBar". The same path always gives the
// same object. A missing path, or one of another kind, gives none; an ending such as ".png" is dropped.

#include "engine/core/Event.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// An asynchronous load: done in a later frame, never inside the call.
struct ResourceRequest {
    std::string path;
    Ref<Object> resource; // none until it is done, and when the path is missing
    bool isDone = false;

    Event<Ref<Object>> OnCompleted;

    auto Done() const {
        return Until([this] { return isDone; });
    }
};

class Resources {
public:
    // An object template: built once, at first use, outside all scenes.
    static void RegisterTemplate(std::string path, std::function<void(SceneObject& root)> build);
    // After a template was built.
    static inline Event<SceneObject&> OnTemplateBuilt;

    // Anything else that a program makes. The resources own what it returns.
    static void Register(std::string path, std::function<std::unique_ptr<Object>()> build);

    // Data assets need no registration: they are the JSON files below the content folder. One that can't be read or has
    // a wrong field is refused: logged with file, field and reason, and read as none.
    template <class T>
    static Ref<T> Load(std::string_view path) {
        return LoadAny(path).As<T>();
    }

    static Ref<Object> LoadAny(std::string_view path);
    static Ref<SceneObject> LoadTemplate(std::string_view path) { return Load<SceneObject>(path); }
    static std::shared_ptr<ResourceRequest> LoadLater(std::string_view path);

    // Every resource of this kind below a folder, by path.
    template <class T>
    static std::vector<Ref<T>> LoadAll(std::string_view folder) {
        std::vector<Ref<T>> found;
        for (const std::string& path : GetPaths(folder)) {
            if (Ref<T> resource = Load<T>(path)) {
                found.push_back(resource);
            }
        }
        return found;
    }

    static std::vector<std::string> GetPaths(std::string_view folder);

    // The path that an object was loaded from; empty when it wasn't.
    static std::string GetPathOf(ObjectId resource);

    // Reads every data asset and returns how many were refused: a check for tests and authors.
    static int CheckContent();

private:
    friend class World;
    static void ReadAsset(const std::string& path, std::unique_ptr<Object>& place);
    static void FinishRequests();
};

} // namespace engine
