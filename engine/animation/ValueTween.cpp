// Tweens of any value that can be read and written.

#include "engine/animation/Tween.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

template <class T>
T Mix(T a, T b, float share) {
    // A share beyond 0..1 goes past the ends: from 10 to 20, a share of 1.1 gives 21.
    return a + (b - a) * share;
}

template <>
Color Mix(Color a, Color b, float share) {
    return {Mix(a.r, b.r, share), Mix(a.g, b.g, share), Mix(a.b, b.b, share), Mix(a.a, b.a, share)};
}

// The shorter way round, and beyond the goal and back where an ease asks for it.
template <>
Quaternion Mix(Quaternion a, Quaternion b, float share) {
    // The turn that leads from a to b: way * a is b again.
    Quaternion way = (b * a.Inverse()).Normalized();
    // A quaternion and its negative are the same rotation. One of 270 degrees has w = cos 135° =
    // -0.71; negated, it is 90 degrees the other way.
    if (way.w < 0.0f) {
        way = {-way.x, -way.y, -way.z, -way.w};
    }
    // Rounding can leave w just above 1, where acos would give NaN.
    const float angle = 2.0f * std::acos(Clamp(way.w, -1.0f, 1.0f)) * radiansToDegrees;
    return Quaternion::AngleAxis(angle * share, {way.x, way.y, way.z}) * a;
}

template <class T>
class ValueTween final : public Tween {
public:
    ValueTween(std::function<T()> get, std::function<void(T)> set, T goal, float seconds)
        : Tween(std::max(seconds, 0.0f)), _get(std::move(get)), _set(std::move(set)), _goal(goal) {}

protected:
    // Read here and not in the constructor, so that changes between making the tween and its
    // beginning count.
    void Begin() override { _start = _get(); }
    // In floats a + (b - a) can miss b by a rounding error, so a share of 1 sets the goal itself.
    void Show(float share, bool) override { _set(share == 1.0f ? _goal : Mix(_start, _goal, share)); }

private:
    std::function<T()> _get;
    std::function<void(T)> _set;
    T _start{};
    T _goal;
};

} // namespace

template <class T>
Tween& MakeTween(Object* target, std::function<T()> get, std::function<void(T)> set, T goal, float seconds) {
    return Tweens::Add(std::make_unique<ValueTween<T>>(std::move(get), std::move(set), goal, seconds))
        .SetTarget(target);
}

Tween& TweenValue(Object* target, std::function<float()> get, std::function<void(float)> set, float goal,
                  float seconds) {
    return MakeTween(target, std::move(get), std::move(set), goal, seconds);
}

Tween& TweenValue(Object* target, std::function<Vector2()> get, std::function<void(Vector2)> set, Vector2 goal,
                  float seconds) {
    return MakeTween(target, std::move(get), std::move(set), goal, seconds);
}

Tween& TweenValue(Object* target, std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 goal,
                  float seconds) {
    return MakeTween(target, std::move(get), std::move(set), goal, seconds);
}

Tween& TweenValue(Object* target, std::function<Color()> get, std::function<void(Color)> set, Color goal,
                  float seconds) {
    return MakeTween(target, std::move(get), std::move(set), goal, seconds);
}

Tween& TweenValue(Object* target, std::function<Quaternion()> get, std::function<void(Quaternion)> set, Quaternion goal,
                  float seconds) {
    return MakeTween(target, std::move(get), std::move(set), goal, seconds);
}

// Tweens a plain share from 0 to 1 and works out the whole number from it. From 100 to 205, a
// share of 0.5 gives 52.5, by default rounded to the even 52, so 152 is set.
Tween& Count(Object* target, std::int64_t from, std::int64_t to, std::function<void(std::int64_t)> set, float seconds) {
    // A float holds whole numbers without gaps only up to 16,777,216, hence the double. The
    // difference must fit into 64 bits.
    const auto way = static_cast<double>(to - from);
    const auto show = [from, way, set = std::move(set)](float share) {
        set(from + static_cast<std::int64_t>(std::nearbyint(way * share)));
    };
    return MakeTween<float>(target, [] { return 0.0f; }, show, 1.0f, seconds);
}

} // namespace engine
