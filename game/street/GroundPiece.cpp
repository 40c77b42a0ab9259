/*
 * Turns mesh data into a child object that is drawn without casting a shadow and can be solid if
 * wanted. The collider is built first, because the mesh then takes the data over.
 */
#include "game/street/GroundPiece.h"

#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"

namespace street {

using namespace engine;

void AddGround(SceneObject& parent, std::string name, MeshData data, std::shared_ptr<Material> material,
               foundation::Layer layer, bool hasCollider) {
    SceneObject& object = parent.AddChild(name);
    object.SetLayer(static_cast<int>(layer));
    if (hasCollider) {
        std::vector<Vector3> corners;
        for (const Vertex& vertex : data.vertices) {
            corners.push_back(vertex.position);
        }
        // Only the first submesh becomes solid; triangles in another one would be drawn but not
        // collide.
        object.AddComponent<MeshCollider>().SetMesh(CookTriangles(corners, data.submeshes[0]));
    }
    auto mesh = Mesh::Create(std::move(data), std::move(name));
    mesh->Release();
    auto& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetMesh(std::move(mesh), std::move(material));
    renderer.shadowCasting = ShadowCasting::Off;
}

} // namespace street
