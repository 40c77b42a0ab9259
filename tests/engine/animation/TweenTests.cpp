/*
 * Steps a small world through time and compares a plain float and a string with what tweens and
 * sequences should have made of them. Glide builds a linear tween on the float, callbacks append
 * words to the string, and Run lets time pass, so that each expectation is about a known moment.
 * Several sequences run at time scale 100, where one step passes many of their entries and only
 * the right order gives the right string.
 */
#include "engine/World.h"
#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class TweenTest : public testing::Test {
protected:
    void SetUp() override { object = &SceneObject::Create("Panel"); }
    void TearDown() override { World::Clear(); }

    // The closures hold this, so the tween must not outlive the fixture. Linear ease keeps the
    // expected values plain arithmetic.
    Tween& Glide(float goal, float seconds) {
        return TweenValue(
                   object.Get(), [this] { return value; }, [this](float v) { value = v; }, goal, seconds)
            .SetEase(Ease::Linear);
    }
    // In frames of a sixtieth.
    static void Run(double seconds) { World::StepFor(seconds); }

    Ref<SceneObject> object;
    float value = 0.0f;
    std::string story;
};

// The Ref is taken by value and so lives in the coroutine's own frame across the wait; the string
// is only pointed to, and the caller has to keep it alive.
Task<> TellTheEnd(Ref<Tween> tween, std::string* story) {
    co_await Ended(tween);
    *story += "ended";
}

} // namespace

TEST_F(TweenTest, ReadsItsStartAfterTheDelayAndCompletesOnce) {
    int completed = 0;
    const Ref<Tween> tween = &Glide(10, 0.5f).SetDelay(0.5f);
    tween->OnStarted.Add([this] { story += "started "; });
    tween->OnCompleted.Add([&completed] { ++completed; });
    EXPECT_EQ(story, "");
    Run(0.4);
    // Still within the delay, so the tween has to start from 4 and not from the 0 at its making.
    // At 0.75 s it is half way: 4 + 6 / 2 = 7.
    value = 4;
    Run(0.35);
    EXPECT_NEAR(value, 7, 0.3f);
    EXPECT_EQ(story, "started ");
    Run(1);
    EXPECT_EQ(value, 10);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(tween);
}

TEST_F(TweenTest, EndsSilentlyWithItsTargetOrByKill) {
    Tween& orphan = Glide(10, 1);
    orphan.OnCompleted.Add([] { FAIL(); });
    Run(0.1);
    value = 0;
    object->DestroyNow();
    // Once the target is gone, neither call may write value or raise OnCompleted; the 0 set above
    // would give a write away.
    orphan.Complete();
    orphan.Rewind();
    Run(2);
    EXPECT_EQ(value, 0);
    object = &SceneObject::Create("Another");
    Glide(10, 1).OnCompleted.Add([] { FAIL(); });
    EXPECT_TRUE(Tweens::IsAnyOn(*object));
    EXPECT_EQ(Tweens::KillOf(*object), 1);
    EXPECT_FALSE(Tweens::IsAnyOn(*object));
    Glide(5, 1);
    // With true the tween is put to its goal before it goes, hence 5 without any time passing.
    EXPECT_EQ(Tweens::KillOf(*object, true), 1);
    EXPECT_EQ(value, 5);
    // KillAll spares the protected tween. The one to 7 was made later and would have had the last
    // word if it had lived.
    Glide(6, 1).SetProtected();
    Glide(7, 1);
    Tweens::KillAll();
    Run(2);
    EXPECT_EQ(value, 6);
}

TEST_F(TweenTest, TheLaterOneHasTheLastWordAndZeroSecondsApply) {
    Glide(10, 1);
    Glide(-3, 0);
    World::Step();
    EXPECT_EQ(value, -3);
}

TEST_F(TweenTest, GoesOnUnscaledWhileTheWorldIsHeld) {
    Time::SetScale(0);
    Glide(10, 0.5f);
    Run(1);
    EXPECT_EQ(value, 0);
    // The first tween is still held at its start. Value stays 10 after the second one has ended,
    // so a held tween must not write.
    Glide(10, 0.5f).SetUnscaled();
    Run(1);
    EXPECT_EQ(value, 10);
}

TEST_F(TweenTest, LoopsBothWaysAndPlaysBackwards) {
    // Kept, because Restart comes after its end. The duration counts both loops, 1 s out and 1 s
    // back, so 1.5 s is half way back, at 5.
    Tween& swing = Glide(10, 1).SetLoops(2, LoopKind::PingPong).SetKept();
    EXPECT_EQ(swing.GetDuration(), 2);
    Run(1.5);
    EXPECT_NEAR(value, 5, 0.3f);
    Run(1);
    EXPECT_EQ(value, 0);
    swing.Restart();
    Run(0.5);
    swing.PlayBackwards();
    Run(0.25);
    EXPECT_NEAR(value, 2.5f, 0.4f);
    Run(1);
    EXPECT_EQ(value, 0);
    EXPECT_FALSE(swing.IsPlaying());
}

TEST_F(TweenTest, ASequenceRunsEverythingOnceAndInOrderHoweverFast) {
    for (const float scale : {1.0f, 100.0f}) {
        value = 0;
        story.clear();
        Sequence& sequence = Sequence::Create(object.Get());
        sequence.SetTimeScale(scale);
        sequence.AppendCallback([this] { story += "begin "; });
        sequence.Append(Glide(10, 1));
        sequence.AppendCallback([this] { story += "at " + std::to_string(static_cast<int>(value)) + " "; });
        sequence.AppendInterval(0.5f).Append(Glide(20, 1));
        // The second glide lasts from 1.5 s to 2.5 s, so at 2.0 s value is 15. At scale 100 a step
        // covers about 1.67 s, and the callback must still see the value of its own time, not that
        // of the step's end.
        sequence.InsertCallback(2.0f, [this] { story += "half " + std::to_string(RoundToInt(value)) + " "; });
        sequence.AppendCallback([this] { story += "end"; });
        Run(4);
        EXPECT_EQ(story, "begin at 10 half 15 end") << "at time scale " << scale;
        EXPECT_EQ(value, 20);
    }
}

TEST_F(TweenTest, TweensOfASequenceStartAndEndInTheOrderOfTime) {
    Sequence& sequence = Sequence::Create(object.Get());
    const auto tell = [this](Tween& tween, const std::string& name) -> Tween& {
        tween.OnStarted.Add([this, name] { story += name; });
        tween.OnCompleted.Add([this, name] { story += name + "! "; });
        return tween;
    };
    Ref<SceneObject> passing = &SceneObject::Create("Passing");
    sequence.Append(tell(Glide(3, 3), "long"));
    sequence.Insert(1, tell(Glide(1, 1), "short"));
    sequence.Insert(0.5f, tell(ScaleTo(*passing, {}, 9), "gone"));
    sequence.Append(tell(Glide(4, 0), "instant"));
    passing->DestroyNow();
    // 0.1 s becomes 10 s of the sequence, beyond the 9.5 s at which the tween of the destroyed
    // object would have ended.
    sequence.SetTimeScale(100);
    Run(0.1);
    EXPECT_EQ(story, "longshortshort! long! instantinstant! ");
    EXPECT_EQ(value, 4);
}

TEST_F(TweenTest, ACallbackCanPauseOrRestartItsSequence) {
    Sequence& sequence = Sequence::Create(object.Get());
    sequence.AppendCallback([this, &sequence] {
        story += "begin ";
        // The length of the story serves as a counter: 6 at the first call, which pauses, and 18
        // after the restart, which doesn't.
        if (story.size() < 12) {
            sequence.Pause();
        }
    });
    sequence.Append(Glide(10, 1)).AppendCallback([this, &sequence] {
        story += "again ";
        if (story.size() < 20) {
            sequence.Restart();
        }
    });
    sequence.SetTimeScale(100);
    Run(0.5);
    EXPECT_EQ(story, "begin ");
    // The pause holds at the callback's own time, although the step had far more to spend. Play
    // goes on from there without calling it again.
    EXPECT_EQ(sequence.GetElapsed(), 0);
    sequence.Play();
    Run(0.5);
    EXPECT_EQ(story, "begin again begin again ");
}

TEST_F(TweenTest, ASequenceSwingsAndPlaysBackwards) {
    float width = 1;
    Sequence& door = Sequence::Create(object.Get());
    door.AppendCallback([this] { story += "x"; });
    door.Append(Glide(10, 0.2f));
    door.Join(TweenValue(object.Get(), [&width] { return width; }, [&width](float w) { width = w; }, 5, 0.5f));
    door.AppendInterval(0.3f);
    door.SetKept().SetPaused();
    for (int i = 0; i < 2; ++i) {
        door.Restart();
        Run(1);
        EXPECT_EQ(value + width, 15);
        door.PlayBackwards();
        // The joined tween ends at 0.5 s and the interval at 0.8 s. Half a second back is 0.3 s:
        // after the glide's end at 0.2 s, but within the tween of width.
        Run(0.5);
        EXPECT_EQ(value, 10);
        EXPECT_LT(width, 5);
        Run(0.5);
        EXPECT_EQ(value + width, 1);
        EXPECT_FALSE(door.IsPlaying());
    }
    EXPECT_EQ(story, "xx");
    door.SetLoops(-1, LoopKind::PingPong).Restart();
    // There and back takes 1.6 s, so the callback is passed at 0, 1.6 and 3.2 s: three more x, as
    // the ways back add none.
    Run(1.6 * 2 + 0.1);
    EXPECT_EQ(story, "xxxxx");
    EXPECT_GT(value, 0);
}

TEST_F(TweenTest, PunchesAndShakesEndWhereTheyBegan) {
    object->SetLocalScale({2, 2, 2});
    PunchScale(*object, {0.5f, 0.5f, 0.5f}, 1, 6, 0.6f);
    ShakePosition(*object, {3, 0, 0}, 1, 1);
    ShakeRotation(*object, {0, 0, 20}, 1);
    float farthest = 0;
    float widest = 0;
    for (int i = 0; i < 59; ++i) {
        World::Step();
        farthest = std::max(farthest, std::abs(object->GetLocalPosition().x));
        widest = std::max(widest, object->GetLocalScale().x);
        EXPECT_EQ(object->GetLocalPosition().y, 0);
        EXPECT_NEAR((object->GetLocalRotation() * Vector3::Forward()).z, 1, 1e-5f);
    }
    EXPECT_TRUE(farthest > 1.5f && farthest <= 3);
    EXPECT_TRUE(widest > 2.3f && widest <= 2.5f);
    Run(0.1);
    EXPECT_TRUE(object->GetLocalPosition() == Vector3::Zero());
    EXPECT_TRUE(object->GetLocalScale() == Vector3(2, 2, 2));
    EXPECT_TRUE(object->GetLocalRotation() == Quaternion::Identity());
}

TEST_F(TweenTest, ATaskCanWaitForItsEnd) {
    TellTheEnd(&Glide(10, 0.5f), &story);
    Run(0.4);
    EXPECT_EQ(story, "");
    Run(0.2);
    EXPECT_EQ(story, "ended");
}

TEST_F(TweenTest, CountsLargeSumsExactly) {
    std::int64_t cash = 0;
    // A float has 24 bits of precision and would make 987654336 of the goal, so the sum can't end
    // as one.
    Count(object.Get(), 123'456'789, 987'654'321, [&cash](std::int64_t sum) { cash = sum; }, 0.5f);
    World::Step();
    EXPECT_GT(cash, 123'456'789);
    Run(1);
    EXPECT_EQ(cash, 987'654'321);
}

TEST_F(TweenTest, AKeptSequenceCanBeRestarted) {
    Sequence& banner = Sequence::Create(object.Get());
    banner.AppendCallback([this] { story += "show "; });
    banner.Append(Glide(10, 0.2f));
    banner.SetKept().SetPaused();
    Run(1);
    EXPECT_EQ(story, "");
    for (int i = 0; i < 2; ++i) {
        banner.Restart();
        // Restart rewinds at once and not in the next step: in the second round value was 10 just
        // before.
        EXPECT_EQ(value, 0);
        Run(1);
        EXPECT_EQ(value, 10);
    }
    EXPECT_EQ(story, "show show ");
}

TEST_F(TweenTest, CallsLaterEvenWithoutDelayAndLogsWhatFails) {
    CallLater(object.Get(), 0, [this] { story += "called"; });
    EXPECT_EQ(story, "");
    Run(0.05);
    EXPECT_EQ(story, "called");
    LogRecorder log;
    CallLater(object.Get(), 0.1f, [] { throw std::runtime_error("no such card"); });
    Glide(3, 0.2f);
    Run(0.5);
    EXPECT_TRUE(log.Contains("no such card"));
    EXPECT_EQ(value, 3);
}

TEST(Ease, BeginsAtNoneAndEndsWhole) {
    for (const Ease ease : EnumValues<Ease>()) {
        EXPECT_NEAR(Evaluate(ease, 0.0001f), 0, 0.02f) << ToText(ease);
        EXPECT_NEAR(Evaluate(ease, 0.9999f), 1, 0.02f) << ToText(ease);
    }
    // 1 - 0.5 * 0.5 = 0.75, and 4 * 0.25 * 0.25 * 0.25 = 0.0625. OutBack passes its goal before it
    // settles.
    EXPECT_FLOAT_EQ(Evaluate(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_FLOAT_EQ(Evaluate(Ease::InOutCubic, 0.25f), 0.0625f);
    EXPECT_GT(Evaluate(Ease::OutBack, 0.7f), 1.0f);
}
