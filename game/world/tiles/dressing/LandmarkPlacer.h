#pragma once
// LandmarkPlacer: stands the landmarks of a tile on it, and moves those that move.

#include "engine/physics/StaticShapes.h"
#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

#include <vector>

namespace world {

void AddLandmarks(engine::SceneObject& tile, const TilePlan& plan, std::vector<engine::StaticBox>& boxes);

// Turns evenly, as the blades of a wind turbine.
class Rotor : public engine::Component {
    COMPONENT(Rotor, Component)

public:
    float speed = 75.0f; // degrees a second
    FIELDS(speed)

private:
    void EachFrame();
};

// Clouds hang in the mountains: the higher the camera is on the tile, the thicker is the air.
class HillMist : public engine::Component {
    COMPONENT(HillMist, Component)

public:
    float height = 50.0f; // metres above the tile's edges where it is thickest
    FIELDS(height)

private:
    void EachFrame();
    void WhenDisabled();

    bool _isAround = false;
};

// A train that comes along its parent's x axis again and again.
class TrainRun : public engine::Component {
    COMPONENT(TrainRun, Component)

public:
    float reach = 440.0f; // metres from the middle to where it is out of sight
    FIELDS(reach)

private:
    void EachFrame();

    float _place = 0.0f; // of its front
};

} // namespace world
