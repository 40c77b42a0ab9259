#pragma once
// What makes a view tremble: constant noise, as of an engine, and impulses, as of a crash.

#include "engine/cameras/VirtualCamera.h"

namespace engine {

// On a virtual camera that trembles.
class CameraNoise : public Component {
    COMPONENT(CameraNoise, Component)

public:
    float amplitudeGain = 0.0f;
    float frequencyGain = 1.0f;
    Vector3 positionAmplitude{0.02f, 0.03f, 0.01f}; // metres
    Vector3 rotationAmplitude{0.3f, 0.2f, 0.15f};   // degrees
    float impulseGain = 1.0f;                       // how much of the impulses it feels

    FIELDS(amplitudeGain, frequencyGain, positionAmplitude, rotationAmplitude, impulseGain)

    double GetTime() const { return _time; } // seconds at the frequency 1

private:
    void EachFrame();

    double _time = 0.0;
};

class CameraShake {
public:
    // A jolt that every camera feels, or one that spreads from a place and weakens with the distance.
    static void AddImpulse(Vector3 velocity, float seconds = 0.4f);
    static void AddImpulseAt(Vector3 position, Vector3 velocity, float reach, float seconds = 0.4f);

    // Adds noise and impulses to what a camera shows.
    static void Apply(const VirtualCamera& camera, CameraPose& pose);
};

} // namespace engine
