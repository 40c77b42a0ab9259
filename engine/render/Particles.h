#pragma once
// Particles: drops, steam, foam, sparks: soft spots that fly away from an object and vanish.
//
//   Particles& spray = nozzle.AddComponent<Particles>(); // along the nozzle's forward
//   spray.speed = 6.0f;
//   spray.Play();
//   spray.Stop(); // those that fly go on to their end
//
// Emit starts a single one in a way of its own. All of one component are one draw.

#include "engine/maths/Color.h"
#include "engine/maths/Curve.h"
#include "engine/maths/Matrix4x4.h"
#include "engine/maths/Shapes.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {

class Camera;

class Particles : public Component {
    COMPONENT(Particles, Component)

public:
    struct Start {
        Vector3 position; // in the world, or in the object's own space when isLocal
        Vector3 velocity;
        Color color = Color::White(); // times that of all
        float lifetime = 1.0f;        // seconds
        float size = 1.0f;            // times that of all
        float height = 1.0f;          // times its size
        Vector3 way{};                // along which it lies; without one it stands up in the picture
    };

    float rate = 40.0f;    // a second
    float lifetime = 0.8f; // seconds
    float speed = 4.0f;    // metres a second
    float spread = 0.2f;   // aside, for each metre ahead
    float gravity = 1.0f;  // 1 is that of the earth
    float drag = 0.0f;     // share of their speed lost in a second, roughly
    float carried = 0.0f;  // share of their object's own speed that they begin with
    Vector3 reach;         // they begin within this far of the object, in its own space
    float startSize = 0.1f;
    float endSize = 0.4f;
    Color color = Color::White(); // fades away towards the end
    Gradient overLife;            // times these colours, from their beginning to their end
    float stretch = 0.0f;         // seconds of their way that they are drawn out to, as drops are
    bool isLocal = false;         // they move and grow with the object
    bool isFlat = false;          // they lie on the ground instead of facing the camera
    bool isFan = false;           // they open on their way, as water does that is thrown aside
    float glow = 0.0f;            // light of their own; 0 is as bright as what is around

    // What each leaves behind on its way, by that one's looks.
    Ref<Particles> trail;
    float trailRate = 0.0f; // a second

    void Play() { _isPlaying = true; }
    void Stop() { _isPlaying = false; }
    bool IsPlaying() const { return _isPlaying; }
    void Emit(const Start& start);
    void Clear() { _particles.clear(); }
    std::size_t GetCount() const { return _particles.size(); }

    FIELDS(rate, lifetime, speed, spread, gravity, drag, carried, reach, startSize, endSize, color, overLife, stretch,
           isLocal, isFlat, isFan, glow, trail, trailRate)

private:
    struct Particle {
        Start start;
        Vector3 position;
        Vector3 velocity;
        float age = 0.0f;
    };

    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    void EmitAhead();
    void LeaveTrail(const Particle& particle, float time) const;
    void Draw(Camera& camera);

    std::vector<Particle> _particles;
    std::vector<Matrix4x4> _places; // lent to the renderer
    std::vector<Vector4> _tints;
    Vector3 _place; // of the object, a frame ago
    Vector3 _objectSpeed;
    float _due = 0.0f; // particles, the last one in part
    bool _isPlaying = false;
};

} // namespace engine
