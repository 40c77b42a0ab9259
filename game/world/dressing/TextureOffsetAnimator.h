#pragma once
// TextureOffsetAnimator: moves the picture on a renderer's materials, as the arrows of a lamp board run. The shader
// needs the picture's place under its name and "_ST", as lit and unlit have it.

#include "engine/maths/Curve.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"

#include <array>
#include <string>
#include <vector>

namespace world {

class TextureOffsetAnimator : public engine::Component {
    COMPONENT(TextureOffsetAnimator, Component)

public:
    CLASS_ENUM(AnimationMode, int, Scroll, Step, PingPong, Curve)

    engine::Ref<engine::MeshRenderer> targetRenderer; // none is that of its own object
    int materialIndex = 0;                            // negative: all
    std::vector<std::string> textureProperties{"_MainTex"};
    AnimationMode mode = AnimationMode::Scroll;
    engine::Vector2 speed{0.5f, 0}; // pictures a second
    engine::Vector2 stepSize{0.05f, 0};
    float stepInterval = 0.1f; // seconds
    engine::Vector2 pingPongDistance{0.25f, 0};
    engine::Curve curve = engine::Curve::EaseInOut(0, 0, 1, 1);
    engine::Vector2 curveDistance{1, 0};
    float curveDuration = 2.0f; // seconds
    bool reverse = false;
    bool playOnStart = true;
    bool useUnscaledTime = false;
    bool randomStartOffset = false;
    FIELDS(targetRenderer, materialIndex, textureProperties, mode, speed, stepSize, stepInterval, pingPongDistance,
           curve, curveDistance, curveDuration, reverse, playOnStart, useUnscaledTime, randomStartOffset)

    void Play() { _isPlaying = true; }
    void Pause() { _isPlaying = false; }
    void Toggle() { _isPlaying = !_isPlaying; }
    void Stop(); // back to the beginning
    bool IsPlaying() const { return _isPlaying; }
    engine::Vector2 GetCurrentOffset() const { return _animated; }

    static engine::Vector2 Wrap(engine::Vector2 offset); // each part to 0..1
    static float PingPongAxis(float time, float distance);

private:
    // One picture of a material, as it lay at first.
    struct Slot {
        std::shared_ptr<engine::Material> material;
        std::string property;
        engine::Vector4 base;
    };

    void WhenCreated();
    void WhenStarted();
    void EachFrame();
    void Advance(float seconds);
    void Apply();

    std::vector<Slot> _slots;
    engine::Vector2 _animated;
    float _clock = 0.0f; // seconds
    float _stepTimer = 0.0f;
    bool _isPlaying = false;
};

} // namespace world
