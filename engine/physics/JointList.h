#pragma once
// JointList: the joints that are switched on. Connects them when both of their bodies are there.

#include "engine/physics/BulletWorld.h"
#include "engine/physics/Joint.h"

#include <vector>

namespace engine {

class JointList {
public:
    explicit JointList(BulletWorld& bullet) : _bullet(bullet) {}

    void Add(Joint& joint);
    void Remove(Joint& joint);
    // Before the body leaves the world.
    void LoosenAllOf(const Body& body);
    // Before each step.
    void Refresh();

private:
    void Refresh(Joint& joint);
    void Loosen(Joint& joint);

    BulletWorld& _bullet;
    std::vector<Joint*> _joints; // by id
};

} // namespace engine
