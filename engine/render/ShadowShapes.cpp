#include "engine/render/ShadowShapes.h"

#include <unordered_map>

namespace engine {

static std::unordered_map<ObjectId, Ref<Mesh>> simplerMeshes; // by the id of the detailed one

void ShadowShapes::Set(const Mesh& mesh, Mesh& simpler) { simplerMeshes[mesh.GetId()] = &simpler; }

Mesh& ShadowShapes::Find(Mesh& mesh) {
    const auto simpler = simplerMeshes.find(mesh.GetId());
    return simpler != simplerMeshes.end() && simpler->second ? *simpler->second : mesh;
}

} // namespace engine
