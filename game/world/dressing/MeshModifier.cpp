#include "game/world/dressing/MeshModifier.h"

#include "game/world/roads/splines/CustomSplineMesh.h"
#include "game/world/tiles/dressing/Rails.h"

#include <algorithm>

namespace world {

void MeshModifier::ChangeMapItemMeshes(engine::SceneObject& tile, std::span<const MapItemMeshSO> meshes) {
    const engine::SceneObject* rails = tile.FindChild(railsName);
    if (!rails || meshes.empty()) {
        return;
    }
    for (const engine::Ref<CustomSplineMesh>& rail : rails->GetComponentsInChildren<CustomSplineMesh>(true)) {
        for (int channel = 0; channel < rail->GetChannelCount(); ++channel) {
            const std::string& part = rail->_channels[static_cast<std::size_t>(channel)].name;
            const auto mesh = std::ranges::find(meshes, part, &MapItemMeshSO::meshType);
            if (mesh == meshes.end()) {
                continue;
            }
            if (const std::shared_ptr<engine::Mesh> piece = FindRailPiece(mesh->meshObjectPath)) {
                rail->TrySetChannelMesh(channel, piece);
            }
        }
    }
}

} // namespace world
