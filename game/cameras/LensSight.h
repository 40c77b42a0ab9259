#pragma once
// LensSight: whether a lens sees the bus, now or where it will be. Walls, ground, other vehicles, crowns of trees,
// boards and roofs hide it, and so does its own body from a lens that touches it. Poles hide too little, and wires
// nothing, unless they hang close to the lens.
//
//   const LensSight sight(bus.GetPosition()); // what has no collider is looked up once
//   if (sight.Sees(eye, FilmedBus::Of(*target))) ...

#include "engine/core/Object.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"
#include "engine/physics/Layers.h"

#include <vector>

namespace engine {
class LodGroup;
class SceneObject;
} // namespace engine

namespace cameras {

class SimCameraTarget;

struct FilmedBus {
    engine::Vector3 position;
    engine::Quaternion rotation;
    engine::Bounds body; // in its own space

    static FilmedBus Of(const SimCameraTarget& target);
};

class LensSight {
public:
    // Shares of the bus: a pole hides less than a parapet or a broad pillar. A shot that runs may lose more for a
    // moment.
    static constexpr float good = 0.7f;
    static constexpr float enough = 0.5f;
    // Shares of the picture. A pole that drives by takes more than one that would stay there.
    static constexpr float mostForeground = 0.12f;
    static constexpr float mostStaying = 0.06f;

    LensSight() = default;
    explicit LensSight(engine::Vector3 around);

    // `ahead`: seconds from now, until which the others drive on as they do.
    bool Sees(engine::Vector3 eye, const FilmedBus& bus, float ahead = 0.0f) const;
    float GetSeenShare(engine::Vector3 eye, const FilmedBus& bus, float ahead = 0.0f) const; // 0..1
    // Nothing touches the lens, nor will a vehicle do so at once, and it doesn't hang among wires.
    bool HasRoom(engine::Vector3 eye, const FilmedBus& bus, float ahead = 0.0f) const;

    bool IsUnderTree(engine::Vector3 eye) const; // where a twig may hang before the lens
    bool IsBehindTrunk(engine::Vector3 place, engine::Vector3 eye) const;
    // Neither a hill nor a wall reaches into the picture between them, nor leaves or a roof close to the lens.
    bool HasView(engine::Vector3 eye, const FilmedBus& bus) const;
    // 0..1, what stands close to a lens that looks at the bus takes so much of the picture: a pole less than a tenth.
    float GetForegroundShare(engine::Vector3 eye, engine::Vector3 bus, float ahead = 0.0f) const;
    // No pole close to the lens stands before the bus.
    static bool HasFreeFront(engine::Vector3 eye, const FilmedBus& bus);
    // Nothing fixed and nobody stands in the way of a lens that moves.
    static bool IsWayFree(engine::Vector3 from, engine::Vector3 to);

private:
    // A tree's leaves: a ball that is flattened.
    struct Crown {
        engine::Vector3 middle;
        engine::Vector3 reach;
        engine::Bounds tree;
    };
    // A box that one can't see through, in the space of a thing that has no collider there.
    struct Screen {
        engine::Vector3 position;
        engine::Quaternion toOwnSpace;
        engine::Bounds box;
        engine::Vector3 velocity{};
        engine::Ref<engine::SceneObject> thing{}; // if it may turn, as a gate's boom

        engine::Vector3 ToOwnSpace(engine::Vector3 place, float ahead) const {
            return toOwnSpace * (place - position - velocity * ahead);
        }
        Screen AsItIsNow() const;
        bool IsNear(engine::Vector3 place, float room, float ahead) const;
    };

    // All that is close to a lens.
    struct Foreground {
        std::vector<const Crown*> plants;
        std::vector<Screen> things;
        engine::LayerMask solids = 0; // where colliders are looked for, if there are any
        bool hasSolids = false;
    };

    void FindVehicles(engine::Vector3 around);
    void AddTree(const engine::LodGroup& tree, const engine::Bounds& near);
    bool IsHidden(engine::Vector3 place, engine::Vector3 eye, float ahead) const;
    Foreground FindForeground(engine::Vector3 eye, float ahead) const;
    static bool IsTaken(const Foreground& near, engine::Vector3 eye, engine::Vector3 end, float ahead);

    std::vector<Crown> _crowns;
    std::vector<Screen> _screens;
    std::vector<Screen> _vehicles;
    std::vector<Screen> _things; // that only matter close to the lens, as grass
    std::vector<Screen> _wires;  // from pole to pole
};

} // namespace cameras
