#pragma once
// GroundMark: a box marked on the ground, as where a bus is to stop. It lies 2 cm above its object, which has the size
// of the box as its scale:
//
//   SceneObject& box = stand.AddChild("Parking Box");
//   box.SetLocalScale({3.5f, 1, 13});              // metres
//   box.AddComponent<GroundMark>().SetLook(Color::FromHex(0x40E070), 0.6f);

#include "engine/render/MeshRenderer.h"

namespace engine {

class GroundMark : public Component {
    COMPONENT(GroundMark, Component)

public:
    using RequiredComponents = ComponentList<MeshRenderer>;

    // `glow` is 0 for paint, which is dark at night, and 1 for what only shines by itself.
    void SetLook(Color color, float glow);

private:
    void WhenCreated();
};

} // namespace engine
