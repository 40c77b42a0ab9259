#pragma once
// Tweens: values that glide to their goal, and sequences of them.
//
//   MoveTo(panel, {0, 2, 0}, 0.3f).SetEase(Ease::OutBack).OnCompleted.Add(this, &Panel::HandleShown);
//   Sequence& banner = Sequence::Create(this);
//   banner.Append(FadeIn()).AppendInterval(2).Append(FadeOut()).AppendCallback([this] { Next(); });
//   Ref<Tween> running = &banner;                    // reads as none once it has ended
//   co_await Ended(running);                         // in a routine
//
// A tween begins by itself on the next update. Its start value is read when it starts, after its delay. One whose
// target is gone ends silently, and so does one that is killed: only a tween that reaches its end completes. Several
// may run on one target; the one made later has the last word in each frame. Whatever a callback throws is logged.

#include "engine/animation/Ease.h"
#include "engine/core/Event.h"
#include "engine/maths/Color.h"
#include "engine/maths/Curve.h"
#include "engine/maths/Quaternion.h"

#include <functional>
#include <memory>
#include <vector>

namespace engine {

class SceneObject;

GAME_ENUM(LoopKind, int, Restart, PingPong)

class Tween : public Object {
    friend class Sequence;
    friend class Tweens;

public:
    Tween& SetDelay(float seconds);
    Tween& SetEase(Ease ease);
    Tween& SetEase(Curve curve); // over 0..1
    // How often it runs; -1 is without end.
    Tween& SetLoops(int count, LoopKind kind = LoopKind::Restart);
    // Goes on while the world is held.
    Tween& SetUnscaled(bool unscaled = true);
    // How many times faster it runs, also on its way: 100 skips through it.
    Tween& SetTimeScale(float scale);
    // Paused at birth.
    Tween& SetPaused();
    // Stays after its end, to be restarted; ends with its target or by Kill.
    Tween& SetKept();
    // Tweens::KillAll leaves it alone: for the loading screen and the fades that outlive a scene.
    Tween& SetProtected();
    // What Tweens::KillOf and IsAnyOn go by, and what it ends with. The shortcuts set it.
    Tween& SetTarget(Object* target);

    void Play();
    void Pause();
    void PlayBackwards(); // back to its start, without the callbacks of a sequence
    void Rewind();        // to the start, paused
    void Restart();       // from the start, without its delay
    // Jumps to the end and completes; without end, only ends.
    void Complete();
    void Kill();

    bool IsPlaying() const { return _isPlaying; }
    bool IsComplete() const { return _isComplete; }
    // Seconds without the delay; with all loops, or infinite.
    float GetDuration(bool withLoops = true) const;
    float GetElapsed() const { return static_cast<float>(_loop) * _duration + _time; }

    Event<> OnStarted; // on the first update after the delay
    Event<> OnCompleted;

protected:
    explicit Tween(float duration) : _duration(duration) {}

    // Reads what it starts from. Once, right before it first moves.
    virtual void Begin() {}
    // Brings its target to this share of a loop; an ease may go beyond 0 and 1.
    virtual void Show(float share, bool isForward) = 0;
    // Makes ready for one more loop: from its start, or from its end when it is played backwards.
    virtual void EnterLoop(bool /*atEnd*/) {}

private:
    // False when it is over and may go.
    bool Update(float scaledDelta, float unscaledDelta);
    void MoveOn(float seconds);
    void MoveBack(float seconds);
    void Start();
    bool ShowTime(bool isForward);
    void Finish();
    // To the start or the end of all loops, without showing it.
    void JumpTo(bool end);
    float GetShare(bool isForward) const;

    bool IsOnWayBack() const { return _loopKind == LoopKind::PingPong && _loop % 2 == 1; }
    bool IsGone() const { return _isKilled || (_hasTarget && !_target); }

    Ref<Object> _target;
    bool _hasTarget = false;
    float _duration; // of one loop
    float _delay = 0.0f;
    float _waited = 0.0f; // of the delay
    float _timeScale = 1.0f;
    int _loops = 1;
    int _loop = 0;      // that it is in
    float _time = 0.0f; // since that began
    LoopKind _loopKind = LoopKind::Restart;
    Ease _ease = defaultEase;
    std::unique_ptr<Curve> _curve;
    int _turns = 0; // how often it was stopped, started or sent elsewhere: a step under way ends there
    bool _isPlaying = true;
    bool _isBackwards = false;
    bool _isUnscaled = false;
    bool _isKept = false;
    bool _isProtected = false;
    bool _hasBegun = false;
    bool _hasStarted = false; // since the last restart
    bool _isComplete = false;
    bool _isKilled = false;
};

class Sequence final : public Tween {
public:
    // Ends with its owner.
    static Sequence& Create(Object* owner);

    // A tween that is put into a sequence obeys it alone; an endless one runs once. Nothing can be added to a sequence
    // that has begun.
    Sequence& Append(Tween& tween); // after what there is
    Sequence& Join(Tween& tween);   // together with the tween added last
    Sequence& Insert(float time, Tween& tween);
    Sequence& AppendInterval(float seconds);
    Sequence& AppendCallback(std::function<void()> call);
    Sequence& InsertCallback(float time, std::function<void()> call);

protected:
    void Begin() override;
    void Show(float share, bool isForward) override;
    void EnterLoop(bool atEnd) override;

private:
    struct Item {
        float time;
        std::unique_ptr<Tween> tween; // null for callbacks
        std::function<void()> call;

        float GetEnd() const;
    };

    enum class StepKind {
        Call,
        Start,
        End
    };

    struct Step {
        float time;
        StepKind kind;
        std::size_t item;
    };

    Sequence() : Tween(0.0f) {}
    void Add(Item item);
    void GoForward(float to);
    void GoBack(float to);
    void Take(const Step& step);
    void MoveTweens(float to, bool isForward);

    std::vector<Item> _items; // in the order of adding
    std::vector<Step> _steps; // all that happens in it, by time
    std::size_t _next = 0;    // the first step that it hasn't taken yet
    float _lastTweenTime = 0.0f;
};

// From the value that `get` returns at the start to `goal`.
Tween& TweenValue(Object* target, std::function<float()> get, std::function<void(float)> set, float goal,
                  float seconds);
Tween& TweenValue(Object* target, std::function<Vector2()> get, std::function<void(Vector2)> set, Vector2 goal,
                  float seconds);
Tween& TweenValue(Object* target, std::function<Vector3()> get, std::function<void(Vector3)> set, Vector3 goal,
                  float seconds);
Tween& TweenValue(Object* target, std::function<Color()> get, std::function<void(Color)> set, Color goal,
                  float seconds);
// Takes the shortest way.
Tween& TweenValue(Object* target, std::function<Quaternion()> get, std::function<void(Quaternion)> set, Quaternion goal,
                  float seconds);

// Counts in whole numbers, which stay exact however large they are.
Tween& Count(Object* target, std::int64_t from, std::int64_t to, std::function<void(std::int64_t)> set, float seconds);

Tween& MoveTo(SceneObject& object, Vector3 position, float seconds);
Tween& LocalMoveTo(SceneObject& object, Vector3 position, float seconds);
Tween& ScaleTo(SceneObject& object, Vector3 scale, float seconds);
Tween& LocalRotateTo(SceneObject& object, Quaternion rotation, float seconds);
// Jumps away by `punch` and swings back.
Tween& PunchScale(SceneObject& object, Vector3 punch, float seconds, int vibrations = 10, float elasticity = 1.0f);
// From side to side by up to this much on each axis, weaker each time, and back.
Tween& ShakePosition(SceneObject& object, Vector3 strength, float seconds, int vibrations = 10);
Tween& ShakeRotation(SceneObject& object, Vector3 degrees, float seconds, int vibrations = 10);
// How far from its start such a shake is at a share of its way: for tweens of other things.
std::function<Vector3(float share)> MakeShake(Vector3 strength, int vibrations);

// Even 0 seconds means on the next update.
Tween& CallLater(Object* owner, float seconds, std::function<void()> call);

// All tweens that aren't part of a sequence.
class Tweens {
public:
    static bool IsAnyOn(const Object& target);
    static int KillOf(const Object& target, bool complete = false); // returns how many
    static void KillAll();
    static int GetCount();

private:
    friend class Sequence;
    friend class Tween;
    friend class World;

    static Tween& Add(std::unique_ptr<Tween> tween);
    static std::unique_ptr<Tween> Release(Tween& tween);
    static void Update(float scaledDelta, float unscaledDelta);
    static void Clear();

    template <class T>
    friend Tween& MakeTween(Object* target, std::function<T()> get, std::function<void(T)> set, T goal, float seconds);
};

} // namespace engine
