#pragma once
// InstanceDrawer: many copies of a template that need no scene objects, as a wood of one kind of tree. What scene
// objects show needs none of this: the renderer gathers what looks alike, leaves out what is hidden and makes shaders
// ready by itself, and the counts here are its own.
//
//   const auto tree = InstanceDrawer::GetInstance()->GetPrefabPrototype(Resources::LoadTemplate("World/Neem"));
//   tree->Add(this, places);
//   tree->Remove(this);

#include "engine/maths/Matrix4x4.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Component.h"

#include <map>
#include <memory>
#include <vector>

namespace rendering {

// One template, and where it stands.
class InstancePrototype {
public:
    explicit InstancePrototype(const engine::SceneObject& prefab);

    bool IsValid() const { return !_draws.empty(); } // something of it can be seen
    bool HasRegistrations() const { return !_places.empty(); }

    // Replaces what stood there for this owner.
    void Add(const void* owner, std::vector<engine::Matrix4x4> places) { _places[owner] = std::move(places); }
    bool Remove(const void* owner) { return _places.erase(owner) > 0; }

    void Draw(engine::Camera& camera, float distance) const;

private:
    struct Part {
        std::shared_ptr<engine::Mesh> mesh;
        int submesh = 0;
        std::shared_ptr<engine::Material> material;
        engine::ShadowCasting shadowCasting = engine::ShadowCasting::On;
        int layer = 0;
        engine::Matrix4x4 localToRoot;
        float lodNear = 0.0f; // metres, for a copy of the template's own size
        float lodFar = engine::infinity;
    };

    void AddParts(const engine::MeshRenderer& renderer, const engine::Matrix4x4& worldToRoot, float near, float far);

    std::vector<Part> _draws;
    std::map<const void*, std::vector<engine::Matrix4x4>> _places; // by owner
};

class InstanceDrawer : public engine::Component {
    COMPONENT(InstanceDrawer, Component)

public:
    static bool IsSupported();
    static engine::Ref<InstanceDrawer> GetInstance(); // made when it is first needed; none where it isn't supported

    // The same one each time; null without a template.
    std::shared_ptr<InstancePrototype> GetPrefabPrototype(const engine::Ref<engine::SceneObject>& prefab);

    // Of the last picture, all that was in it.
    static int GetLastDrawCalls() { return engine::Renderer::GetCounters().draws; }
    static int GetLastInstances() { return engine::Renderer::GetCounters().instances; }
    static double GetLastCullMs() { return engine::Renderer::GetCounters().prepareMilliseconds; }
    static int GetWarmupDone(); // shaders since the start

private:
    void WhenEnabled();
    void WhenDisabled();
    void Draw(engine::Camera& camera);
    void OnMenuEntered();

    static inline engine::Ref<InstanceDrawer> _instance;
    std::map<engine::ObjectId, std::pair<engine::Ref<engine::SceneObject>, std::shared_ptr<InstancePrototype>>>
        _byTemplate;
};

} // namespace rendering
