#include "game/devtools/proving/Rod.h"

#include "engine/render/MeshRenderer.h"
#include "game/world/builders/Surfaces.h"

using namespace engine;

namespace devtools {

SceneObject& AddRod(SceneObject* parent, const char* name, Vector3 size, Vector3 center, Color color) {
    SceneObject& rod = parent ? parent->AddChild(name) : SceneObject::Create(name);
    MeshData mesh;
    mesh.AddBox(center, size, world::Coat(world::Surface::Metal, color));
    world::LaySurfaces(mesh);
    rod.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), name), world::GetTownMaterial());
    return rod;
}

} // namespace devtools
