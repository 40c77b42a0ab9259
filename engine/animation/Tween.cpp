#include "engine/animation/Tween.h"

#include "engine/core/Log.h"
#include "engine/maths/Maths.h"

#include <algorithm>

namespace engine {

namespace {

std::vector<std::unique_ptr<Tween>> allTweens; // in the order of their making
bool isUpdating = false;

template <class Call>
void Guarded(Call call) {
    try {
        call();
    } catch (...) {
        Log::Exception("a tween's callback failed", std::current_exception());
    }
}

} // namespace

// --- Settings ---

Tween& Tween::SetDelay(float seconds) {
    _delay = std::max(seconds, 0.0f);
    return *this;
}

Tween& Tween::SetEase(Ease ease) {
    _ease = ease;
    _curve.reset();
    return *this;
}

Tween& Tween::SetEase(Curve curve) {
    _curve = std::make_unique<Curve>(std::move(curve));
    return *this;
}

Tween& Tween::SetLoops(int count, LoopKind kind) {
    _loops = count == 0 ? 1 : count;
    _loopKind = kind;
    return *this;
}

Tween& Tween::SetUnscaled(bool unscaled) {
    _isUnscaled = unscaled;
    return *this;
}

Tween& Tween::SetPaused() {
    _isPlaying = false;
    return *this;
}

Tween& Tween::SetKept() {
    _isKept = true;
    return *this;
}

Tween& Tween::SetProtected() {
    _isProtected = true;
    return *this;
}

Tween& Tween::SetTarget(Object* target) {
    _target = target;
    _hasTarget = target != nullptr;
    return *this;
}

// --- Control ---

void Tween::Play() {
    _isBackwards = false;
    _isPlaying = !_isComplete;
}

void Tween::Pause() { _isPlaying = false; }

void Tween::PlayBackwards() {
    _isBackwards = true;
    _isPlaying = true;
}

void Tween::Rewind() {
    if (_hasBegun) {
        GoBack(0.0f);
        ResetLoop();
    }
    _time = 0.0f;
    _loop = 0;
    _isComplete = false;
    _hasStarted = false;
    _isPlaying = false;
}

void Tween::Restart() {
    Rewind();
    _waited = _delay;
    _isBackwards = false;
    _isPlaying = true;
}

void Tween::Complete() {
    if (_isComplete || _isKilled) {
        return;
    }
    if (_loops > 0) {
        GoTo(GetDuration());
    }
    Finish();
    _isKilled |= !_isKept;
}

void Tween::Kill() {
    _isKilled = true;
    _isPlaying = false;
    MarkGone();
}

float Tween::GetDuration(bool withLoops) const {
    if (!withLoops) {
        return _duration;
    }
    return _loops < 0 ? infinity : _duration * static_cast<float>(_loops);
}

// --- Time ---

float Tween::GetEasedShare(float time) const {
    const float share = _duration > 0.0f ? Clamp01(time / _duration) : 1.0f;
    return _curve ? _curve->Evaluate(share) : Evaluate(_ease, share);
}

float Tween::GetTimeInLoop(float time, int loop) const {
    const float inLoop = Clamp(time - static_cast<float>(loop) * _duration, 0.0f, _duration);
    const bool isOnItsWayBack = _loopKind == LoopKind::PingPong && loop % 2 == 1;
    return isOnItsWayBack ? _duration - inLoop : inLoop;
}

void Tween::GoTo(float time) {
    if (!_hasBegun) {
        _hasBegun = true;
        Begin();
    }
    if (!_hasStarted) {
        _hasStarted = true;
        Guarded([this] { OnStarted.Raise(); });
    }
    if (time >= _time) {
        GoForward(time);
    } else {
        GoBack(time);
    }
    Guarded([this] { OnUpdated.Raise(); });
}

void Tween::GoForward(float time) {
    for (;;) {
        const float endOfLoop = static_cast<float>(_loop + 1) * _duration;
        const float to = std::min(time, endOfLoop);
        Move(GetTimeInLoop(_time, _loop), GetTimeInLoop(to, _loop));
        _time = to;
        const bool isLast = _loops > 0 && _loop + 1 >= _loops;
        if (_duration <= 0.0f || isLast || time < endOfLoop) {
            return;
        }
        ++_loop;
        if (_loopKind == LoopKind::Restart) {
            ResetLoop();
        }
        Guarded([this] { OnLooped.Raise(); });
    }
}

void Tween::GoBack(float time) {
    for (;;) {
        const float startOfLoop = static_cast<float>(_loop) * _duration;
        const float to = std::max(time, startOfLoop);
        Move(GetTimeInLoop(_time, _loop), GetTimeInLoop(to, _loop));
        _time = to;
        if (_loop == 0 || time >= startOfLoop) {
            return;
        }
        --_loop;
    }
}

void Tween::Finish() {
    _isPlaying = false;
    _isComplete = true;
    Guarded([this] { OnCompleted.Raise(); });
}

bool Tween::Update(float scaledDelta, float unscaledDelta) {
    if (_isKilled || (_hasTarget && !_target)) {
        return false;
    }
    if (!_isPlaying) {
        return true;
    }
    float delta = _isUnscaled ? unscaledDelta : scaledDelta;
    if (_isBackwards) {
        GoTo(std::max(_time - delta, 0.0f));
        _isPlaying = _time > 0.0f;
        _isComplete = false;
        return _isPlaying || _isKept;
    }
    if (_waited < _delay) {
        _waited += delta;
        if (_waited < _delay) {
            return true;
        }
        delta = _waited - _delay;
    }
    if (delta == 0.0f && _hasStarted && _time < GetDuration()) {
        return true; // the world is held: others may move the value meanwhile
    }
    GoTo(_time + delta);
    if (_loops > 0 && _time >= GetDuration() && _isPlaying) {
        Finish();
    }
    return !_isKilled && (!_isComplete || _isKept);
}

// --- Sequences ---

Sequence& Sequence::Create(Object* owner) {
    auto& sequence = static_cast<Sequence&>(Tweens::Add(std::unique_ptr<Tween>(new Sequence)));
    sequence.SetTarget(owner).SetEase(Ease::Linear);
    return sequence;
}

void Sequence::Add(Item item) {
    const float time = item.time;
    const float length = item.tween ? item.tween->_delay + std::min(item.tween->GetDuration(), 1e6f) : 0.0f;
    const auto place = std::ranges::upper_bound(_items, time, {}, &Item::time);
    _items.insert(place, std::move(item));
    _duration = std::max(_duration, time + length);
}

Sequence& Sequence::Insert(float time, Tween& tween) {
    _lastTweenTime = time;
    Add({time, Tweens::Release(tween), {}});
    return *this;
}

Sequence& Sequence::Append(Tween& tween) { return Insert(_duration, tween); }
Sequence& Sequence::Join(Tween& tween) { return Insert(_lastTweenTime, tween); }

Sequence& Sequence::AppendInterval(float seconds) {
    _duration += seconds;
    return *this;
}

Sequence& Sequence::InsertCallback(float time, std::function<void()> call) {
    Add({time, nullptr, std::move(call)});
    return *this;
}

Sequence& Sequence::AppendCallback(std::function<void()> call) { return InsertCallback(_duration, std::move(call)); }

void Sequence::MoveTweens(float to, bool isForward) {
    const auto move = [&](Item& item) {
        if (!item.tween || (item.tween->_hasTarget && !item.tween->_target)) {
            return;
        }
        Tween& tween = *item.tween;
        const float time = to - item.time - tween._delay;
        const float end = tween.GetDuration();
        if (isForward && (time < 0.0f || tween._isComplete)) {
            return;
        }
        if (!isForward && !tween._hasBegun) {
            return;
        }
        tween.GoTo(Clamp(time, 0.0f, end));
        if (isForward && time >= end) {
            tween.Finish();
        } else {
            tween._isComplete = false;
        }
    };
    if (isForward) {
        std::ranges::for_each(_items, move);
    } else {
        std::for_each(_items.rbegin(), _items.rend(), move);
    }
}

void Sequence::Move(float from, float to) {
    const bool isForward = to >= from;
    for (std::size_t i = 0; isForward && i < _items.size(); ++i) {
        if (_items[i].call && !_items[i].isPassed && _items[i].time <= to) {
            MoveTweens(_items[i].time, true); // so that the callback finds everything where it is at its time
            _items[i].isPassed = true;
            Guarded(std::function(_items[i].call));
        }
    }
    MoveTweens(to, isForward);
}

void Sequence::ResetLoop() {
    for (Item& item : _items) {
        item.isPassed = false;
        if (item.tween) {
            item.tween->_time = 0.0f;
            item.tween->_loop = 0;
            item.tween->_isComplete = false;
            item.tween->_hasStarted = false;
            item.tween->ResetLoop();
        }
    }
}

// --- Values ---

namespace {

float Mix(float a, float b, float share) { return LerpUnclamped(a, b, share); }
Vector2 Mix(Vector2 a, Vector2 b, float share) { return a + (b - a) * share; }
Vector3 Mix(Vector3 a, Vector3 b, float share) { return a + (b - a) * share; }

Color Mix(Color a, Color b, float share) {
    return {Mix(a.r, b.r, share), Mix(a.g, b.g, share), Mix(a.b, b.b, share), Mix(a.a, b.a, share)};
}

Quaternion Mix(Quaternion a, Quaternion b, float share) {
    Quaternion way = (b * a.Inverse()).Normalized();
    if (way.w < 0.0f) {
        way = {-way.x, -way.y, -way.z, -way.w};
    }
    const float angle = 2.0f * std::acos(Clamp(way.w, -1.0f, 1.0f)) * radiansToDegrees;
    return Quaternion::AngleAxis(angle * share, {way.x, way.y, way.z}) * a; // may go beyond the goal and back
}

template <class T>
class ValueTween final : public Tween {
public:
    ValueTween(std::function<T()> get, std::function<void(T)> set, T goal, float seconds)
        : Tween(seconds), _get(std::move(get)), _set(std::move(set)), _goal(goal) {}

protected:
    void Begin() override { _start = _get(); }
    void Move(float, float to) override { _set(Mix(_start, _goal, GetEasedShare(to))); }

private:
    std::function<T()> _get;
    std::function<void(T)> _set;
    T _start{};
    T _goal;
};

} // namespace

template <class T>
Tween& MakeTween(Object* target, std::function<T()> get, std::function<void(T)> set, T goal, float seconds) {
    auto tween = std::make_unique<ValueTween<T>>(std::move(get), std::move(set), goal, std::max(seconds, 0.0f));
    return Tweens::Add(std::move(tween)).SetTarget(target);
}

Tween& TweenValue(Object* target, std::function<float()> get, std::function<void(float)> set, float goal,
                  float seconds) {
    return MakeTween<float>(target, std::move(get), std::move(set), goal, seconds);
}

Tween& TweenValue(Object* target, std::function<Vector2()> get, std::function<void(Vector2)> set, Vector2 goal,
                  float seconds) {
    return MakeTween<Vector2>(target, std::move(get), std::move(set), goal, seconds);
}

Tween& TweenValue(Object* target, std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 goal,
                  float seconds) {
    return MakeTween<Vector3>(target, std::move(get), std::move(set), goal, seconds);
}

Tween& TweenValue(Object* target, std::function<Color()> get, std::function<void(Color)> set, Color goal,
                  float seconds) {
    return MakeTween<Color>(target, std::move(get), std::move(set), goal, seconds);
}

Tween& TweenValue(Object* target, std::function<Quaternion()> get, std::function<void(Quaternion)> set, Quaternion goal,
                  float seconds) {
    return MakeTween<Quaternion>(target, std::move(get), std::move(set), goal, seconds);
}

Tween& CallLater(Object* owner, float seconds, std::function<void()> call) {
    Sequence& sequence = Sequence::Create(owner);
    sequence.AppendInterval(std::max(seconds, 0.0f)).AppendCallback(std::move(call));
    return sequence;
}

// --- All of them ---

Tween& Tweens::Add(std::unique_ptr<Tween> tween) {
    allTweens.push_back(std::move(tween));
    return *allTweens.back();
}

std::unique_ptr<Tween> Tweens::Release(Tween& tween) {
    const auto place = std::find_if(allTweens.rbegin(), allTweens.rend(),
                                    [&tween](const std::unique_ptr<Tween>& other) { return other.get() == &tween; });
    if (place == allTweens.rend()) {
        throw std::invalid_argument("a tween can stand in one sequence only");
    }
    std::unique_ptr<Tween> released = std::move(*place); // its place stays, as an update may be under way
    return released;
}

void Tweens::Update(float scaledDelta, float unscaledDelta) {
    isUpdating = true;
    const std::size_t count = allTweens.size(); // those made meanwhile begin with the next update
    for (std::size_t i = 0; i < count; ++i) {
        Tween* tween = allTweens[i].get();
        if (!tween) {
            continue;
        }
        bool stays = false;
        try {
            stays = tween->Update(scaledDelta, unscaledDelta);
        } catch (...) {
            Log::Exception("a tween ended early", std::current_exception());
        }
        if (!stays && allTweens[i]) {
            allTweens[i]->Kill();
        }
    }
    isUpdating = false;
    std::erase_if(allTweens, [](const std::unique_ptr<Tween>& tween) { return !tween || tween->_isKilled; });
}

bool Tweens::IsAnyOn(const Object& target) {
    return std::ranges::any_of(allTweens, [&target](const std::unique_ptr<Tween>& tween) {
        return tween && !tween->_isKilled && tween->_target.GetId() == target.GetId();
    });
}

int Tweens::KillOf(const Object& target, bool complete) {
    int killed = 0;
    for (std::size_t i = 0; i < allTweens.size(); ++i) { // completing may make new ones
        Tween* tween = allTweens[i].get();
        if (!tween || tween->_isKilled || tween->_target.GetId() != target.GetId()) {
            continue;
        }
        if (complete) {
            tween->Complete();
        }
        tween->Kill();
        ++killed;
    }
    return killed;
}

void Tweens::KillAll() {
    for (const std::unique_ptr<Tween>& tween : allTweens) {
        if (tween && !tween->_isProtected) {
            tween->Kill();
        }
    }
}

int Tweens::GetCount() {
    return static_cast<int>(
        std::ranges::count_if(allTweens, [](const auto& tween) { return tween && !tween->_isKilled; }));
}

void Tweens::Clear() {
    for (const std::unique_ptr<Tween>& tween : allTweens) {
        if (tween) {
            tween->Kill();
        }
    }
    if (!isUpdating) {
        allTweens.clear();
    }
}

} // namespace engine
