// Sequences: tweens and callbacks that follow one common time.

#include "engine/animation/Tween.h"
#include "engine/core/Guarded.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

// The list in Tweens owns the sequence; callers get a reference. It is Linear because Show turns
// the share back into seconds, and the default ease would shift the times of all steps. Without an
// owner it ends with nobody.
Sequence& Sequence::Create(Object* owner) {
    auto& sequence = static_cast<Sequence&>(Tweens::Add(std::unique_ptr<Tween>(new Sequence)));
    sequence.SetTarget(owner).SetEase(Ease::Linear);
    return sequence;
}

// --- Building ---

void Sequence::Add(Item item) {
    // Begin makes the list of steps once, so an item added later would never get its turn.
    if (_hasBegun) {
        throw std::logic_error("a sequence that has begun can't be extended");
    }
    _duration = std::max(_duration, item.GetEnd());
    _items.push_back(std::move(item));
}

// A tween at 1 with a delay of 0.5 and two loops of 0.3 ends at 2.1. Its own time scale doesn't
// count, because the sequence moves it directly.
float Sequence::Item::GetEnd() const { return tween ? time + (tween->_delay + tween->GetDuration()) : time; }

Sequence& Sequence::Insert(float time, Tween& tween) {
    // An endless tween would make the sequence infinitely long and its end step unreachable.
    tween._loops = std::max(tween._loops, 1);
    // Join goes by this. Callbacks and intervals leave it alone, so a tween joined after them
    // still starts with the last tween.
    _lastTweenTime = time;
    Add({time, Tweens::Release(tween), {}});
    return *this;
}

Sequence& Sequence::Append(Tween& tween) { return Insert(_duration, tween); }
Sequence& Sequence::Join(Tween& tween) { return Insert(_lastTweenTime, tween); }

Sequence& Sequence::AppendInterval(float seconds) {
    _duration += std::max(seconds, 0.0f);
    return *this;
}

Sequence& Sequence::InsertCallback(float time, std::function<void()> call) {
    Add({time, nullptr, std::move(call)});
    return *this;
}

Sequence& Sequence::AppendCallback(std::function<void()> call) { return InsertCallback(_duration, std::move(call)); }

void Sequence::Begin() {
    for (std::size_t i = 0; i < _items.size(); ++i) {
        const Item& item = _items[i];
        if (!item.tween) {
            _steps.push_back({item.time, StepKind::Call, i});
            continue;
        }
        _steps.push_back({item.time + item.tween->_delay, StepKind::Start, i});
        _steps.push_back({item.GetEnd(), StepKind::End, i});
        _duration = std::max(_duration, item.GetEnd()); // a delay may have been set after it was added
    }
    // Stable, so that steps of the same time keep the order of adding: a tween's start comes
    // before its end even if it takes no time, and a callback appended after a tween runs after
    // that tween's end.
    std::ranges::stable_sort(_steps, {}, &Step::time);
}

// --- Running ---

void Sequence::Show(float share, bool isForward) {
    // Clamped, because an ease may go beyond 0 and 1 but there are no steps out there.
    const float to = Clamp01(share) * _duration;
    if (isForward) {
        GoForward(to);
    } else {
        GoBack(to);
    }
}

// Everything on the way happens once and in its order, however far it is.
void Sequence::GoForward(float to) {
    const int turns = _turns;
    const float time = _time;
    while (_next < _steps.size() && _steps[_next].time <= to) {
        const Step step = _steps[_next++];
        _time = step.time; // what callbacks read, and where one that pauses the sequence leaves it
        Take(step);
        // The callback has paused, rewound or killed the sequence, so _time must stay as it left
        // it; otherwise the real time is put back below.
        if (_turns != turns) {
            return;
        }
    }
    _time = time;
    MoveTweens(to, true);
}

void Sequence::Take(const Step& step) {
    // Brings running tweens to the moment of the step first. In a frame from 0.2 to 0.9, a
    // callback at 0.5 sees them as they are at 0.5, and a tween that starts there reads its start
    // value from that state.
    MoveTweens(step.time, true);
    const Item& item = _items[step.item];
    if (step.kind == StepKind::Call) {
        Guarded("a sequence's callback", item.call);
    } else if (!item.tween->IsGone() && !item.tween->_isComplete) {
        const bool isEnd = step.kind == StepKind::End;
        // Rounding may leave a tween just short of its end; infinity makes sure that it completes.
        // One that throws is killed alone, and the sequence goes on.
        const bool isFine =
            Guarded("a tween in a sequence", [&] { isEnd ? item.tween->MoveOn(infinity) : item.tween->Start(); });
        if (!isFine) {
            item.tween->Kill();
        }
    }
}

// Back at its start, everything that it has ever moved stands where it was.
void Sequence::GoBack(float to) {
    if (to <= 0.0f) {
        // After a restarted loop, _next is small again although later tweens have moved in the
        // loop before. Going through all steps from the last one rewinds these too, and the
        // earliest start value is written last.
        _next = _steps.size();
    }
    while (_next > 0 && (_steps[_next - 1].time > to || to <= 0.0f)) {
        const Step step = _steps[--_next];
        // Callbacks don't run on the way back, but _next passes them, so they run again when the
        // sequence next goes forward.
        if (step.kind == StepKind::Call || _items[step.item].tween->IsGone()) {
            continue;
        }
        Tween& tween = *_items[step.item].tween;
        if (step.kind == StepKind::Start) {
            tween.Rewind();
        } else {
            tween._isComplete = false;
        }
    }
    MoveTweens(to, false);
}

// Those that have started and not ended, in the order of their start: the later one has the last word.
void Sequence::MoveTweens(float to, bool isForward) {
    for (std::size_t i = 0; i < _next && !_isKilled; ++i) {
        const Step step = _steps[i];
        if (step.kind != StepKind::Start) {
            continue;
        }
        Tween& tween = *_items[step.item].tween;
        // How far the tween is behind its place: at 1.0, one that started at 0.4 and has run 0.5
        // moves on by 0.1. A difference against the direction is skipped, so an ease that swings
        // back doesn't drag tweens back in forward play.
        const float way = to - step.time - tween.GetElapsed();
        if (tween._isComplete || tween.IsGone() || way == 0.0f || isForward != (way > 0.0f)) {
            continue;
        }
        if (!Guarded("a tween in a sequence", [&] { isForward ? tween.MoveOn(way) : tween.MoveBack(-way); })) {
            tween.Kill();
        }
    }
}

// Shows nothing; it only sets the books of each tween, nested sequences included. At the end all
// steps count as taken, so that GoBack can undo them.
void Sequence::EnterLoop(bool atEnd) {
    _next = atEnd ? _steps.size() : 0;
    for (const Item& item : _items) {
        if (item.tween) {
            item.tween->JumpTo(atEnd);
        }
    }
}

// --- Callbacks alone ---

Tween& CallLater(Object* owner, float seconds, std::function<void()> call) {
    // With 0 seconds the share is 1 at once and the step at time 0 is taken in the first update.
    // If the owner goes first, the call is never made.
    return Sequence::Create(owner).AppendInterval(seconds).AppendCallback(std::move(call));
}

} // namespace engine
