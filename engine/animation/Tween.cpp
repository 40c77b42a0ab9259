/*
 * Moves one tween through its delay, loops and end. Update turns frame time into a step for MoveOn
 * or MoveBack, which set _time and _loop; ShowTime then has GetShare ease the position and hands
 * it to Show. A tween inside a sequence gets no Update: the sequence calls MoveOn and MoveBack
 * itself. Callbacks may pause, restart or kill the tween in the middle of a step, so whatever does
 * that raises _turns, and the step compares it and stops.
 */
#include "engine/animation/Tween.h"

#include "engine/core/Guarded.h"
#include "engine/maths/Maths.h"

#include <algorithm>

namespace engine {

// --- Settings ---

Tween& Tween::SetDelay(float seconds) {
    _delay = std::max(seconds, 0.0f);
    return *this;
}

Tween& Tween::SetEase(Ease ease) {
    _ease = ease;
    // GetShare prefers a curve, so an old one would hide the new ease.
    _curve.reset();
    return *this;
}

Tween& Tween::SetEase(Curve curve) {
    _curve = std::make_unique<Curve>(std::move(curve));
    return *this;
}

Tween& Tween::SetLoops(int count, LoopKind kind) {
    // MoveOn takes a count that isn't positive for endless, so 0 must not get through.
    _loops = count == 0 ? 1 : count;
    _loopKind = kind;
    return *this;
}

Tween& Tween::SetUnscaled(bool unscaled) {
    _isUnscaled = unscaled;
    return *this;
}

Tween& Tween::SetTimeScale(float scale) {
    _timeScale = std::max(scale, 0.0f);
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
    // Once the target is destroyed, _target reads as null; this flag tells a lost target from one
    // that was never set.
    _hasTarget = target != nullptr;
    return *this;
}

// --- Control ---

void Tween::Play() {
    // Raised only when the direction changes: a callback that calls Play on a tween already going
    // forward must not cut its step short.
    _turns += _isBackwards;
    _isBackwards = false;
    // A completed tween stays where it is; Restart or PlayBackwards moves it again.
    _isPlaying = !_isComplete;
}

void Tween::Pause() {
    ++_turns;
    _isPlaying = false;
}

void Tween::PlayBackwards() {
    ++_turns;
    _isBackwards = true;
    _isPlaying = true;
}

void Tween::Rewind() {
    ++_turns;
    _loop = 0;
    _time = 0.0f;
    _isPlaying = false;
    _isComplete = false;
    _hasStarted = false;
    // Before Begin there is no start value to show. _hasBegun stays set, so the first start value
    // holds for all later runs, while OnStarted is raised anew.
    if (_hasBegun && !IsGone()) {
        Show(GetShare(false), false);
    }
}

void Tween::Restart() {
    Rewind();
    _waited = _delay;
    _isBackwards = false;
    _isPlaying = true;
}

void Tween::Complete() {
    if (_isComplete || IsGone()) {
        return;
    }
    ++_turns;
    if (_loops > 0) {
        MoveOn(infinity);
    } else {
        // An endless tween completes where it stands; MoveOn(infinity) would never come to its
        // last loop.
        Finish();
    }
    if (!_isKept) {
        Kill();
    }
}

// Only marks the tween. The object stays until Tweens takes it out of its list, so a tween may be
// killed from its own callbacks. OnCompleted isn't raised.
void Tween::Kill() {
    ++_turns;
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

bool Tween::Update(float scaledDelta, float unscaledDelta) {
    if (IsGone()) {
        return false;
    }
    if (!_isPlaying) {
        return true;
    }
    float seconds = (_isUnscaled ? unscaledDelta : scaledDelta) * _timeScale;
    if (_isBackwards) {
        MoveBack(seconds);
        return !_isKilled && (_isPlaying || _isKept);
    }
    if (_waited < _delay) {
        _waited += seconds;
        if (_waited < _delay) {
            return true;
        }
        // What goes beyond the delay is already movement: with a delay of 0.5, 0.48 waited and a
        // frame of 0.05, the tween moves by 0.03.
        seconds = _waited - _delay;
    }
    // The very first step is made even with 0 seconds, so that a tween begins while the world is
    // held.
    const bool isHeld = seconds == 0.0f && _hasStarted; // others may move the value meanwhile
    if (!isHeld) {
        MoveOn(seconds);
    }
    return !_isKilled && (!_isComplete || _isKept);
}

// A long step goes through several loops and shows the end of each. With loops of 1 s, 0.3 s from
// 0.9 shows the end, then 0.2 of the next loop.
void Tween::MoveOn(float seconds) {
    const int turns = _turns;
    Start();
    while (_turns == turns && !IsGone()) {
        const float left = _duration - _time;
        const bool endsLoop = seconds >= left;
        _time = endsLoop ? _duration : _time + seconds;
        if (!ShowTime(true) || !endsLoop) {
            return;
        }
        if (_loops > 0 && _loop + 1 >= _loops) {
            Finish();
            return;
        }
        seconds -= left;
        if (seconds <= 0.0f || _duration <= 0.0f) {
            return;
        }
        ++_loop;
        _time = 0.0f;
        if (_loopKind == LoopKind::Restart) {
            // Ping-pong needs no such reset: its next loop goes on from where this one stands.
            EnterLoop(false);
        }
    }
}

// The mirror of MoveOn: 0.3 s back from 0.1 in loop 1 shows that loop's start, then 0.8 in loop 0.
// At the start of loop 0 it stops playing.
void Tween::MoveBack(float seconds) {
    _isComplete = false;
    for (;;) {
        const float before = _time;
        _time = std::max(before - seconds, 0.0f);
        if (_hasBegun && !ShowTime(false)) {
            return;
        }
        if (_time > 0.0f || _loop == 0) {
            _isPlaying &= _time > 0.0f;
            return;
        }
        seconds -= before;
        --_loop;
        _time = _duration;
        if (_loopKind == LoopKind::Restart) {
            EnterLoop(true);
        }
    }
}

void Tween::Start() {
    if (!_hasBegun) {
        // Both flags are set before the calls, so a listener that completes the tween doesn't get
        // here twice.
        _hasBegun = true;
        Begin();
    }
    if (!_hasStarted) {
        _hasStarted = true;
        Guarded("a listener of a tween", [this] { OnStarted.Raise(); });
    }
}

// False when a callback has meanwhile stopped the tween, sent it elsewhere or destroyed its target.
bool Tween::ShowTime(bool isForward) {
    const int turns = _turns;
    // On the way back of a ping-pong the direction turns round, so a sequence undoes its steps
    // there.
    Show(GetShare(isForward), isForward != IsOnWayBack());
    return _turns == turns && !IsGone();
}

void Tween::Finish() {
    // Set before the listeners run, so that one of them can restart the tween; Update then keeps
    // it.
    _isPlaying = false;
    _isComplete = true;
    Guarded("a listener of a tween", [this] { OnCompleted.Raise(); });
}

void Tween::JumpTo(bool end) {
    _loop = end ? _loops - 1 : 0;
    _time = end ? _duration : 0.0f;
    _isComplete = end;
    _hasStarted = end;
    // A ping-pong of two loops ends where it began, so its inner state must be that of the start.
    EnterLoop(end != IsOnWayBack());
}

float Tween::GetShare(bool isForward) const {
    // Without length there is nothing to divide by: forward it is at its end at once, backwards at
    // its start.
    const float passed = _duration > 0.0f ? _time / _duration : (isForward ? 1.0f : 0.0f);
    // Turned before easing, so the way back retraces the same curve: a quarter into it, the share
    // is 0.75.
    const float share = IsOnWayBack() ? 1.0f - passed : passed;
    return _curve ? _curve->Evaluate(share) : Evaluate(_ease, share);
}

} // namespace engine
