#pragma once
// Particles: drops, steam, foam: soft spots that fly away from an object and vanish.
//
//   Particles& spray = nozzle.AddComponent<Particles>(); // along the nozzle's forward
//   spray.speed = 6.0f;
//   spray.Play();
//   spray.Stop(); // those that fly go on to their end
//
// All of one component are one draw.

#include "engine/maths/Color.h"
#include "engine/maths/Matrix4x4.h"
#include "engine/maths/Shapes.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {

class Camera;

class Particles : public Component {
    COMPONENT(Particles, Component)

public:
    float rate = 40.0f;    // a second
    float lifetime = 0.8f; // seconds
    float speed = 4.0f;    // metres a second
    float spread = 0.2f;   // aside, for each metre ahead
    float gravity = 1.0f;  // 1 is that of the earth
    Vector3 reach;         // they begin within this far of the object, in its own space
    float startSize = 0.1f;
    float endSize = 0.4f;
    Color color = Color::White(); // fades away towards the end
    float stretch = 0.0f;         // seconds of their way that they are drawn out to, as drops are

    void Play() { _isPlaying = true; }
    void Stop() { _isPlaying = false; }
    bool IsPlaying() const { return _isPlaying; }
    std::size_t GetCount() const { return _particles.size(); }

    FIELDS(rate, lifetime, speed, spread, gravity, reach, startSize, endSize, color, stretch)

private:
    struct Particle {
        Vector3 position; // in the world
        Vector3 velocity;
        float age = 0.0f;
    };

    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void Emit();
    void Draw(Camera& camera);

    std::vector<Particle> _particles;
    std::vector<Matrix4x4> _places; // lent to the renderer
    std::vector<Vector4> _tints;
    float _due = 0.0f; // particles, the last one in part
    bool _isPlaying = false;
};

} // namespace engine
