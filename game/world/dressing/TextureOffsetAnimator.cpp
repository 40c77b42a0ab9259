#include "game/world/dressing/TextureOffsetAnimator.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Material.h"

#include <cmath>

namespace world {

using engine::Format;
using engine::Log;
using engine::Vector2;

COMPONENT_CODE(TextureOffsetAnimator)

// Its materials are its own from now on: others keep still.
void TextureOffsetAnimator::WhenCreated() {
    const engine::Ref<engine::MeshRenderer> renderer =
        targetRenderer ? targetRenderer : GetComponent<engine::MeshRenderer>();
    if (!renderer) {
        Log::Error("[TextureOffsetAnimator]: no Renderer assigned and none on this object - assign Target Renderer.");
        return SetEnabled(false);
    }
    const int count = static_cast<int>(renderer->materials.size());
    if (materialIndex >= count) {
        return Log::Error(Format("[TextureOffsetAnimator]: material index {0} is out of range - '{1}' has {2} material "
                                 "slot(s).",
                                 materialIndex, renderer->GetObject().GetName(), count));
    }
    for (int i = std::max(materialIndex, 0); i < (materialIndex < 0 ? count : materialIndex + 1); ++i) {
        std::shared_ptr<engine::Material>& material = renderer->materials[static_cast<std::size_t>(i)];
        material = material->Copy();
        for (const std::string& property : textureProperties) {
            if (material->HasProperty(property + "_ST")) {
                engine::Vector4 base = material->values.GetVector(property + "_ST");
                if (base.x == 0.0f && base.y == 0.0f) { // nobody has set it
                    base = {1, 1, 0, 0};
                }
                _slots.push_back({material, property + "_ST", base});
            } else {
                Log::Error(Format("[TextureOffsetAnimator]: '{0}' (slot {1}) has no texture property '{2}'.",
                                  material->name, i, property));
            }
        }
    }
}

void TextureOffsetAnimator::WhenStarted() {
    if (randomStartOffset) {
        engine::Random& random = engine::Random::Shared();
        _animated = {random.Value(), random.Value()};
        _clock = random.Range(0.0f, 10.0f);
    }
    _isPlaying |= playOnStart;
    Apply();
}

void TextureOffsetAnimator::Stop() {
    _isPlaying = false;
    _animated = {};
    _clock = _stepTimer = 0.0f;
    Apply();
}

void TextureOffsetAnimator::EachFrame() {
    if (_isPlaying && !_slots.empty()) {
        Advance(useUnscaledTime ? engine::Time::GetUnscaledDelta() : engine::Time::GetDelta());
        Apply();
    }
}

void TextureOffsetAnimator::Advance(float seconds) {
    const float way = reverse ? -1.0f : 1.0f;
    _clock += seconds;
    switch (mode) {
    case AnimationMode::Scroll:
        _animated = Wrap(_animated + speed * (seconds * way));
        break;
    case AnimationMode::Step:
        for (_stepTimer += seconds; stepInterval > 0.0f && _stepTimer >= stepInterval; _stepTimer -= stepInterval) {
            _animated = Wrap(_animated + stepSize * way);
        }
        break;
    case AnimationMode::PingPong:
        _animated = Vector2{PingPongAxis(_clock * speed.x, pingPongDistance.x),
                            PingPongAxis(_clock * speed.y, pingPongDistance.y)} *
                    way;
        break;
    case AnimationMode::Curve:
        _animated = curveDistance * (way * curve.Evaluate(std::fmod(_clock / std::max(curveDuration, 0.01f), 1.0f)));
        break;
    }
}

void TextureOffsetAnimator::Apply() {
    for (const Slot& slot : _slots) {
        slot.material->values.SetVector(
            slot.property,
            engine::Vector4{slot.base.x, slot.base.y, slot.base.z + _animated.x, slot.base.w + _animated.y});
    }
}

Vector2 TextureOffsetAnimator::Wrap(Vector2 offset) {
    return {offset.x - std::floor(offset.x), offset.y - std::floor(offset.y)};
}

float TextureOffsetAnimator::PingPongAxis(float time, float distance) {
    return distance <= 0.0f ? 0.0f : distance - std::abs(engine::Repeat(time, 2 * distance) - distance);
}

} // namespace world
