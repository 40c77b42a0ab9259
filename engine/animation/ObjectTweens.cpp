// Tweens of scene objects.

#include "engine/animation/Tween.h"
#include "engine/core/Random.h"
#include "engine/scene/SceneObject.h"

#include <cmath>

namespace engine {

// The lambdas hold a bare reference to the object. That works because the object is also the
// tween's target: a tween whose target is gone ends before it reads or writes again.
Tween& MoveTo(SceneObject& object, Vector3 position, float seconds) {
    return TweenValue(
        &object, [&object] { return object.GetPosition(); }, [&object](Vector3 value) { object.SetPosition(value); },
        position, seconds);
}

Tween& LocalMoveTo(SceneObject& object, Vector3 position, float seconds) {
    return TweenValue(
        &object, [&object] { return object.GetLocalPosition(); },
        [&object](Vector3 value) { object.SetLocalPosition(value); }, position, seconds);
}

Tween& ScaleTo(SceneObject& object, Vector3 scale, float seconds) {
    return TweenValue(
        &object, [&object] { return object.GetLocalScale(); },
        [&object](Vector3 value) { object.SetLocalScale(value); }, scale, seconds);
}

// The Quaternion goal picks the overload of TweenValue that takes the shortest way.
Tween& LocalRotateTo(SceneObject& object, Quaternion rotation, float seconds) {
    return TweenValue(
        &object, [&object] { return object.GetLocalRotation(); },
        [&object](Quaternion value) { object.SetLocalRotation(value); }, rotation, seconds);
}

// Runs a share from 0 to 1 and lets `apply` do something with it, on top of what was there at the start.
template <class T>
static Tween& TweenOffset(SceneObject& object, T (SceneObject::*get)() const, void (SceneObject::*set)(T),
                          std::function<T(T, float)> apply, float seconds) {
    // Shared, because the getter fills it when the tween begins and the setter reads it in each
    // later step, while both live in separate function objects.
    const auto start = std::make_shared<T>();
    return TweenValue(
        &object,
        [&object, get, start] {
            *start = (object.*get)();
            // The tween itself runs from this 0 to the goal of 1. The object's value is read once,
            // so a restart or a further loop builds on the same start.
            return 0.0f;
        },
        [&object, set, start, apply = std::move(apply)](float share) { (object.*set)(apply(*start, share)); }, 1.0f,
        seconds);
}

// Each vibration is one half-wave, and the swing fades evenly to nothing, so it ends exactly at
// the start. With 10 vibrations the first peak comes at share 0.05 with 0.95 of the punch, the
// second at 0.15 with -0.85 times the elasticity. An elasticity of 0 keeps it from swinging to the
// other side.
Tween& PunchScale(SceneObject& object, Vector3 punch, float seconds, int vibrations, float elasticity) {
    const auto swing = [punch, vibrations, elasticity](Vector3 start, float share) {
        const float wave = std::sin(share * pi * static_cast<float>(vibrations));
        const float side = wave < 0.0f ? elasticity : 1.0f; // how far it swings to the other side
        return start + punch * (wave * side * (1.0f - share));
    };
    // Linear, since the swing has its own fading; the default ease would squeeze the waves
    // together at the beginning.
    return TweenOffset<Vector3>(object, &SceneObject::GetLocalScale, &SceneObject::SetLocalScale, swing, seconds)
        .SetEase(Ease::Linear);
}

// Draws the whole path now, when the shake is made and not when it starts, so loops and restarts
// repeat the same path. Zero or fewer vibrations count as one.
std::function<Vector3(float)> MakeShake(Vector3 strength, int vibrations) {
    const std::size_t count = static_cast<std::size_t>(std::max(vibrations, 1));
    std::vector<Vector3> places(count + 2); // the first and the last one are the start
    Random& random = Random::Shared();
    for (int axis = 0; axis < 3; ++axis) {
        float side = random.Range(0, 2) == 0 ? -1.0f : 1.0f;
        for (std::size_t i = 0; i < count; ++i) {
            const float left = 1.0f - static_cast<float>(i) / static_cast<float>(count);
            // With 10 vibrations the reach falls from 1.0 to 0.1 of the strength, each time cut to
            // between 60 and 100 percent, and the side changes with every place.
            places[i + 1][axis] = strength[axis] * left * side * random.Range(0.6f, 1.0f);
            side = -side;
        }
    }
    return [places = std::move(places)](float share) {
        const float along = Clamp01(share) * static_cast<float>(places.size() - 1);
        // At share 1 with 12 places, along is 11; the limit of 10 keeps index + 1 inside the list,
        // and the Lerp then gives the last place.
        const auto index = std::min(static_cast<std::size_t>(along), places.size() - 2);
        return Lerp(places[index], places[index + 1], along - static_cast<float>(index));
    };
}

Tween& ShakePosition(SceneObject& object, Vector3 strength, float seconds, int vibrations) {
    const auto shake = [offset = MakeShake(strength, vibrations)](Vector3 start, float share) {
        return start + offset(share);
    };
    return TweenOffset<Vector3>(object, &SceneObject::GetLocalPosition, &SceneObject::SetLocalPosition, shake, seconds)
        .SetEase(Ease::Linear);
}

Tween& ShakeRotation(SceneObject& object, Vector3 degrees, float seconds, int vibrations) {
    const auto shake = [offset = MakeShake(degrees, vibrations)](Quaternion start, float share) {
        // The offset turns on top of the start rotation; an offset of zero at both ends leaves the
        // start as it was.
        return start * Quaternion::Euler(offset(share));
    };
    return TweenOffset<Quaternion>(object, &SceneObject::GetLocalRotation, &SceneObject::SetLocalRotation, shake,
                                   seconds)
        .SetEase(Ease::Linear);
}

} // namespace engine
