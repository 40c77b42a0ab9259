#pragma once
// OnFoot: all who stand, sit or walk about, whoever moves them, so that nobody walks through anybody.

#include "engine/maths/Vector.h"

#include <vector>

namespace engine {

class Component;
class SceneObject;

class OnFoot {
public:
    struct Person {
        const SceneObject* who = nullptr;
        const Component* mover = nullptr;
        Vector3 place{};
        Vector3 velocity{}; // metres a second
    };

    // Until he is taken out, whenever his object is active.
    static void Add(const SceneObject& who, const Component& mover);
    static void Remove(const SceneObject& who);

    // As they were when somebody first asked in this frame, so that it doesn't matter who moves first.
    static const std::vector<Person>& GetAll();
    // Whether nobody is within so many metres of this place now.
    static bool IsFree(Vector3 place, float room);
};

// By their heights. Nobody on the steps of a bus, or in it, is in the way of those beside it.
bool AreOnSameGround(float height, float otherHeight);

} // namespace engine
