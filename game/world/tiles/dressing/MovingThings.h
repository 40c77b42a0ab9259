#pragma once
// MovingThings: what moves on a tile without anybody's doing: rotors, boats at anchor, trains, lamps that blink or
// turn.

#include "engine/render/MeshRenderer.h"

namespace world {

// Turns evenly, as the blades of a wind turbine.
class Rotor : public engine::Component {
    COMPONENT(Rotor, Component)

public:
    float speed = 75.0f; // degrees a second
    FIELDS(speed)

private:
    void EachFrame();
};

// Rocks on the water as it lies, each boat in its own time.
class Afloat : public engine::Component {
    COMPONENT(Afloat, Component)

public:
    float turn = 0.0f; // degrees, of its bow
    FIELDS(turn)

private:
    void EachFrame();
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

// Red on top of a tower, on and off at night. All of them blink together.
class WarningLamp : public engine::Component {
    COMPONENT(WarningLamp, Component)

public:
    engine::Ref<engine::MeshRenderer> halo;
    FIELDS(halo)

    static void Add(engine::SceneObject& tower, float height);

private:
    void EachFrame();
};

// The lamp of a lighthouse at night: its beam goes round, and flashes at those who look into it.
class Beacon : public engine::Component {
    COMPONENT(Beacon, Component)

public:
    float speed = 45.0f; // degrees a second
    engine::Ref<engine::MeshRenderer> halo;
    FIELDS(speed, halo)

    static void Add(engine::SceneObject& lighthouse);

private:
    void EachFrame();
};

} // namespace world
