#include "game/rendering/instancing/InstanceDrawer.h"

#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/ShaderProgram.h"
#include "engine/scene/Scene.h"
#include "game/foundation/scene/MenuReturn.h"
#include "game/rendering/instancing/VegetationInstancingSettings.h"

#include <algorithm>
#include <cmath>
#include <set>

using namespace engine;
using foundation::MenuReturn;

namespace rendering {

COMPONENT_CODE(InstanceDrawer)

// --- A template ---

static float GetLargestScale(const Matrix4x4& place) {
    float largest = 0.0f;
    for (int column = 0; column < 3; ++column) {
        largest = std::max(largest, Vector3{place.At(0, column), place.At(1, column), place.At(2, column)}.Length());
    }
    return largest;
}

InstancePrototype::InstancePrototype(const SceneObject& prefab) {
    const Matrix4x4 worldToRoot = prefab.GetLocalToWorld().Inverse();
    std::set<const MeshRenderer*> inGroups;
    for (const Ref<LodGroup>& group : prefab.GetComponentsInChildren<LodGroup>(true)) {
        float near = 0.0f;
        for (const LodLevel& level : group->GetLevels()) {
            const float far = level.transitionHeight > 0.0f ? group->size * 0.5f / level.transitionHeight : infinity;
            for (const Ref<MeshRenderer>& renderer : level.renderers) {
                if (renderer && inGroups.insert(&*renderer).second) {
                    AddParts(*renderer, worldToRoot, near, far);
                }
            }
            near = far;
        }
    }
    for (const Ref<MeshRenderer>& renderer : prefab.GetComponentsInChildren<MeshRenderer>(true)) {
        if (!inGroups.contains(&*renderer)) {
            AddParts(*renderer, worldToRoot, 0.0f, infinity);
        }
    }
}

void InstancePrototype::AddParts(const MeshRenderer& renderer, const Matrix4x4& worldToRoot, float near, float far) {
    const int count =
        renderer.mesh ? std::min(renderer.mesh->GetSubmeshCount(), static_cast<int>(renderer.materials.size())) : 0;
    for (int i = 0; i < count; ++i) {
        if (const std::shared_ptr<Material>& material = renderer.materials[static_cast<std::size_t>(i)]) {
            _draws.push_back({.mesh = renderer.mesh,
                              .submesh = i,
                              .material = material,
                              .shadowCasting = renderer.shadowCasting,
                              .layer = renderer.GetObject().GetLayer(),
                              .localToRoot = worldToRoot * renderer.GetObject().GetLocalToWorld(),
                              .lodNear = near,
                              .lodFar = far});
        }
    }
}

void InstancePrototype::Draw(Camera& camera, float distance) const {
    const Vector3 eye = camera.GetObject().GetPosition();
    const float detail = Renderer::lodBias * camera.GetProjection().At(1, 1);
    std::vector<Matrix4x4> shown;
    for (const Part& part : _draws) {
        shown.clear();
        Bounds bounds;
        for (const auto& [owner, places] : _places) {
            for (const Matrix4x4& place : places) {
                const float away = Distance({place.At(0, 3), place.At(1, 3), place.At(2, 3)}, eye);
                const float scale = GetLargestScale(place) * detail;
                if (away < part.lodNear * scale || away >= std::min(part.lodFar * scale, distance)) {
                    continue;
                }
                shown.push_back(place * part.localToRoot);
                const Bounds box = part.mesh->GetBounds().Transformed(shown.back());
                if (shown.size() == 1) {
                    bounds = box;
                } else {
                    bounds.Encapsulate(box);
                }
            }
        }
        if (!shown.empty()) {
            Renderer::Draw({.mesh = part.mesh,
                            .submesh = part.submesh,
                            .material = part.material,
                            .places = shown,
                            .bounds = bounds,
                            .layer = part.layer,
                            .shadowCasting = part.shadowCasting,
                            .onlyCamera = &camera});
        }
    }
}

// --- All of them ---

bool InstanceDrawer::IsSupported() { return Device::Get().hasInstancing; }

Ref<InstanceDrawer> InstanceDrawer::GetInstance() {
    if (!_instance && IsSupported() && VegetationInstancingSettings::IsVegetationInstancingEnabled()) {
        SceneObject& object = SceneObject::Create("InstanceDrawer");
        Scenes::KeepAcrossLoads(object);
        _instance = &object.AddComponent<InstanceDrawer>();
    }
    return _instance;
}

std::shared_ptr<InstancePrototype> InstanceDrawer::GetPrefabPrototype(const Ref<SceneObject>& prefab) {
    if (!prefab) {
        return nullptr;
    }
    auto& [object, prototype] = _byTemplate[prefab.GetId()];
    if (!prototype) {
        object = prefab;
        prototype = std::make_shared<InstancePrototype>(*prefab);
        if (!prototype->IsValid()) {
            Log::Warning("[InstanceDrawer] '" + prefab->GetName() + "' produced no instanced draws");
        }
    }
    return prototype;
}

int InstanceDrawer::GetWarmupDone() { return ShaderProgram::madeCount; }

void InstanceDrawer::WhenEnabled() {
    Camera::OnBeforeAny.Add(this, &InstanceDrawer::Draw);
    MenuReturn::Entered.Add(this, &InstanceDrawer::OnMenuEntered);
}

void InstanceDrawer::WhenDisabled() {
    Camera::OnBeforeAny.Remove(this, &InstanceDrawer::Draw);
    MenuReturn::Entered.Remove(this, &InstanceDrawer::OnMenuEntered);
}

void InstanceDrawer::Draw(Camera& camera) {
    const Ref<VegetationInstancingSettings> settings = VegetationInstancingSettings::GetCurrent();
    for (const auto& [id, entry] : _byTemplate) {
        const auto& [prefab, prototype] = entry;
        if (prefab && prototype->HasRegistrations()) {
            prototype->Draw(camera, settings->ResolveDrawDistance(*prefab, camera));
        }
    }
}

void InstanceDrawer::OnMenuEntered() {
    std::erase_if(_byTemplate, [](const auto& entry) { return !entry.second.second->HasRegistrations(); });
}

} // namespace rendering
