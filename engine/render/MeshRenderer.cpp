#include "engine/render/MeshRenderer.h"

#include "engine/render/RenderScene.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

COMPONENT_CODE(MeshRenderer)
COMPONENT_CODE(LodGroup)

MeshRenderer::~MeshRenderer() { RenderScene::Remove(*this); }
LodGroup::~LodGroup() { RenderScene::RemoveGroup(*this); }

void MeshRenderer::WhenEnabled() { RenderScene::Add(*this); }
void MeshRenderer::WhenDisabled() { RenderScene::Remove(*this); }

void MeshRenderer::SetMesh(std::shared_ptr<Mesh> newMesh, std::shared_ptr<Material> material) {
    mesh = std::move(newMesh);
    const int count = mesh ? mesh->GetSubmeshCount() : 1;
    materials.assign(static_cast<std::size_t>(count), material);
}

Material& MeshRenderer::MakeOwnMaterial(int slot) {
    std::shared_ptr<Material>& material = materials.at(static_cast<std::size_t>(slot));
    if (!material) {
        throw std::out_of_range(Describe() + " has no material in slot " + std::to_string(slot));
    }
    if (material.use_count() > 1) {
        material = material->Copy();
    }
    return *material;
}

const ShaderValues* MeshRenderer::FindOverrides(int slot) const {
    const auto found = _overrides.find(slot);
    return found != _overrides.end() && !found->second.IsEmpty() ? &found->second : nullptr;
}

bool MeshRenderer::HasOverrides() const {
    return std::ranges::any_of(_overrides, [](const auto& slot) { return !slot.second.IsEmpty(); });
}

Bounds MeshRenderer::GetLocalBounds() const { return mesh ? mesh->GetBounds() : Bounds{}; }

Bounds MeshRenderer::GetWorldBounds() const { return GetLocalBounds().Transformed(GetObject().GetLocalToWorld()); }

// --- Levels of detail ---

void LodGroup::WhenEnabled() {
    RenderScene::AddGroup(*this);
    LinkRenderers();
}

void LodGroup::WhenDisabled() {
    UnlinkRenderers();
    RenderScene::RemoveGroup(*this);
}

void LodGroup::SetLevels(std::vector<LodLevel> levels) {
    if (levels.size() > mostLevels) {
        throw std::invalid_argument(Describe() + " can't have more than eight levels");
    }
    const bool isOn = _place != 0;
    if (isOn) {
        WhenDisabled();
    }
    _levels = std::move(levels);
    if (isOn) {
        WhenEnabled();
    }
}

void LodGroup::LinkRenderers() {
    UnlinkRenderers(); // each then stands in no level
    for (std::size_t level = 0; level < _levels.size(); ++level) {
        for (const Ref<MeshRenderer>& renderer : _levels[level].renderers) {
            if (renderer) {
                renderer->_lodLevels =
                    static_cast<std::uint8_t>((renderer->_lodGroup == _place ? renderer->_lodLevels : 0) | 1u << level);
                renderer->_lodGroup = _place;
                RenderScene::UpdateLod(*renderer);
            }
        }
    }
}

void LodGroup::UnlinkRenderers() {
    for (const LodLevel& level : _levels) {
        for (const Ref<MeshRenderer>& renderer : level.renderers) {
            if (renderer) {
                renderer->_lodGroup = 0;
                renderer->_lodLevels = 0xFF;
                RenderScene::UpdateLod(*renderer);
            }
        }
    }
}

} // namespace engine
