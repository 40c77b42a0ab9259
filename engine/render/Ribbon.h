#pragma once
// Ribbon: a flat band through points that may change at any time, as the route on the minimap.
//
//   Ribbon& route = map.AddChild("Route").AddComponent<Ribbon>();
//   route.SetWidth(14);
//   route.SetColor(Color::FromHex(0x3A8DFF));
//   route.SetPoints(std::move(points));            // whenever they change
//
// It faces up, casts no shadow and shines by itself, so that it has the same colour at night.

#include "engine/render/MeshRenderer.h"

namespace engine {

class Ribbon : public Component {
    COMPONENT(Ribbon, Component)

public:
    using RequiredComponents = ComponentList<MeshRenderer>;

    // In the object's own space.
    void SetPoints(std::vector<Vector3> points);
    const std::vector<Vector3>& GetPoints() const { return _points; }
    void SetWidth(float metres);
    void SetColor(Color color);

    FIELDS(_points, _width)

private:
    void WhenCreated();
    void Build();

    std::vector<Vector3> _points;
    float _width = 1.0f;
    std::shared_ptr<Mesh> _mesh; // its own: copies make theirs
};

} // namespace engine
