#pragma once
// FireworkShell: one firework: a rocket that climbs, and the stars that it bursts into. Each launch takes another
// pattern and other colours. Lengths count in the object's own space, so that the whole thing can be drawn at any size.

#include "engine/maths/Curve.h"
#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"

#include <string>
#include <vector>

namespace weatherfx {

class FireworkShell : public engine::Component {
    COMPONENT(FireworkShell, Component)

public:
    CLASS_ENUM(Shape, int, Ball, Shell, Ring)

    struct Palette {
        std::string name;
        engine::Gradient perHead;  // each star has one of these colours
        engine::Gradient overLife; // and goes through these
        engine::Color glow;        // of the flash
    };

    struct Pattern {
        std::string name;
        Shape shape = Shape::Ball;
        int heads = 90; // stars
        engine::Vector2 speed{18, 22};
        engine::Vector2 headLife{1.8f, 2.2f}; // seconds
        float headSize = 1.3f;
        float gravity = 0.1f;
        float trailRate = 14.0f; // a second, of each star
        float trailLife = 0.6f;
        float crackle = 0.0f; // chance that a star ends in a crackle
        std::vector<Palette> palettes;
    };

    static FireworkShell& Add(engine::SceneObject& parent);

    // Chooses how the next one looks, and says what it chose. `toCamera` is where it is looked at from.
    std::string Configure(engine::Vector3 toCamera);
    // Climbs so far within so many seconds, and bursts.
    void Launch(float climb, float life);
    void Clear();
    bool HasBurst() const { return _hasBurst; }
    const engine::Ref<engine::Particles>& GetHeads() const { return _heads; }

private:
    void EachFrame();
    void Burst();
    engine::Vector3 GetDirection() const;

    // All made at run time.
    engine::Ref<engine::Particles> _rocket, _heads, _trail, _glow, _crackle;
    const Pattern* _pattern = nullptr;
    const Palette* _palette = nullptr;
    engine::Quaternion _ringTurn; // a ring faces the camera, more or less
    int _last = -1;
    float _climb = 0.0f;
    float _life = 0.0f;
    float _age = 0.0f;
    bool _isFlying = false;
    bool _hasBurst = false;
    std::vector<float> _crackles; // when they come
};

} // namespace weatherfx
