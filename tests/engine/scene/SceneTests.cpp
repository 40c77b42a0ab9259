#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/FrameBudget.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Workers.h"
#include "engine/scene/Background.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Pieces.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <limits>
#include <thread>

using namespace engine;

namespace scene_tests {

std::string story; // what happened, in order

class ISpeaker {
public:
    virtual ~ISpeaker() = default;
    virtual std::string Speak() const = 0;
};

class Teller : public Component, public ISpeaker {
    COMPONENT(Teller, Component)

public:
    std::string name;
    Ref<Teller> friendOfIt;
    Ref<ISpeaker> speaker;
    Ref<SceneObject> place;
    std::vector<Ref<Teller>> crowd;
    Event<> OnAsked;
    FIELDS(name, friendOfIt, speaker, place, crowd, OnAsked)

    std::string Speak() const override { return name; }
    void Answer() { story += name + " answers; "; }

protected:
    void Tell(const char* what) { story += name + " " + what + "; "; }

private:
    void WhenCreated() { Tell("created"); }
    void WhenEnabled() { Tell("enabled"); }
    void WhenStarted() { Tell("started"); }
    void EachFrame() { Tell("frame"); }
    void WhenDisabled() { Tell("disabled"); }
    void WhenDestroyed() { Tell("destroyed"); }
};
COMPONENT_CODE(Teller)

class EarlyTeller : public Teller {
    COMPONENT(EarlyTeller, Teller)

public:
    static constexpr int executionOrder = -100;
};
COMPONENT_CODE(EarlyTeller)

class Thrower : public Component {
    COMPONENT(Thrower, Component)

public:
    Ref<Teller> missing;

private:
    void EachFrame() { missing->Answer(); }
};
COMPONENT_CODE(Thrower)

class SelfDestroyer : public Component {
    COMPONENT(SelfDestroyer, Component)

private:
    void WhenCreated() {
        story += "made; ";
        GetObject().Destroy();
    }
    void WhenEnabled() { story += "must not happen; "; }
};
COMPONENT_CODE(SelfDestroyer)

// Destroys something at once in a callback of its own, and then uses it.
class Demolisher : public Component {
    COMPONENT(Demolisher, Component)

public:
    Ref<SceneObject> target;
    bool isLate = false;   // waits for its own end
    bool isTouchy = false; // doesn't bear being switched off

private:
    void WhenDisabled() { Demolish(isTouchy); }
    void WhenStarted() { Demolish(!isLate); }
    void WhenDestroyed() { Demolish(isLate); }
    void Demolish(bool isNow) const {
        if (isNow && target) {
            const Ref<SceneObject> gone = target;
            gone->DestroyNow();
            gone->SetName("rubble");
        }
    }
};
COMPONENT_CODE(Demolisher)

class SceneTest : public testing::Test {
protected:
    void SetUp() override { story.clear(); }
    void TearDown() override { World::Clear(); }

    template <class T = Teller>
    static T& AddTeller(SceneObject& object, std::string name) {
        const bool wasActive = object.IsActiveSelf();
        object.SetActive(false);
        T& teller = object.AddComponent<T>();
        teller.name = std::move(name);
        object.SetActive(wasActive);
        return teller;
    }

    static std::string TakeStory() { return std::exchange(story, {}); }
};

using Lifecycle = SceneTest;
using Scenery = SceneTest;
using Cloning = SceneTest;
using Poses = SceneTest;

TEST_F(Lifecycle, RunsInItsOrder) {
    SceneObject& object = SceneObject::Create("Tower");
    Teller& teller = AddTeller(object, "A");
    EXPECT_EQ(TakeStory(), "A created; A enabled; "); // inside the call
    World::Step();
    EXPECT_EQ(TakeStory(), "A started; A frame; ");
    teller.SetEnabled(false);
    World::Step();
    EXPECT_EQ(TakeStory(), "A disabled; ");
    object.SetActive(false);
    teller.SetEnabled(true);
    EXPECT_EQ(TakeStory(), "");
    object.SetActive(true);
    World::Step();
    EXPECT_EQ(TakeStory(), "A enabled; A frame; ");

    const Ref<Teller> ref(&teller);
    object.Destroy();
    EXPECT_TRUE(ref); // until the frame ends
    World::Step();
    EXPECT_EQ(TakeStory(), "A frame; A disabled; A destroyed; ");
    EXPECT_FALSE(ref);
}

TEST_F(Lifecycle, GoesByExecutionOrder) {
    SceneObject& root = SceneObject::Create("Root");
    root.SetActive(false);
    AddTeller(root, "late");
    AddTeller<EarlyTeller>(root.AddChild("Child"), "early");
    root.SetActive(true);
    World::Step();
    EXPECT_EQ(TakeStory(), "early created; early enabled; late created; late enabled; "
                           "early started; late started; early frame; late frame; ");
}

TEST_F(Lifecycle, WhatIsDestroyedWhileItIsMadeGetsNoMore) {
    SceneObject::Create("Second").AddComponent<SelfDestroyer>();
    World::Step();
    EXPECT_EQ(TakeStory(), "made; ");
    EXPECT_EQ(Scenes::FindObject("Second"), nullptr);
}

TEST_F(Lifecycle, AFailureIsLoggedWithItsPlaceAndTheFrameGoesOn) {
    LogRecorder log;
    SceneObject::Create("Broken").AddComponent<Thrower>();
    AddTeller(SceneObject::Create("Fine"), "B");
    TakeStory();
    World::Step();
    EXPECT_EQ(TakeStory(), "B started; B frame; ");
    EXPECT_TRUE(log.Contains("Thrower on Broken, EachFrame: a missing"));
}

TEST_F(Lifecycle, CallbacksMayDestroyWhatTheyStandIn) {
    const LogRecorder log;
    SceneObject& house = SceneObject::Create("House");
    house.AddChild("Room").AddComponent<Demolisher>().target = &house;
    World::Step();
    EXPECT_TRUE(log.Contains("a destroyed component, WhenStarted: a destroyed engine::SceneObject"));

    SceneObject& tower = SceneObject::Create("Tower");
    SceneObject& floor = tower.AddChild("Floor");
    Demolisher& late = floor.AddComponent<Demolisher>();
    late.target = &tower;
    late.isLate = true;
    AddTeller(floor, "A");
    AddTeller(tower, "B");
    TakeStory();
    floor.DestroyNow();
    EXPECT_EQ(TakeStory(), "A disabled; B disabled; B destroyed; A destroyed; "); // each once
    EXPECT_TRUE(Scenes::GetActive().GetRootObjects().empty());

    SceneObject& bridge = SceneObject::Create("Bridge");
    Demolisher& touchy = bridge.AddComponent<Demolisher>();
    touchy.target = &bridge;
    AddTeller(bridge, "C");
    touchy.isLate = touchy.isTouchy = true;
    TakeStory();
    bridge.SetActive(false);
    EXPECT_EQ(TakeStory(), "C disabled; C destroyed; ");
    EXPECT_EQ(engine::Lifecycle::GetUpdatedCount(), 0u);
}

TEST_F(Scenery, LoadsWhateverListenersDo) {
    const LogRecorder log;
    Scenes::Register({.buildIndex = 904, .name = "Yard", .build = [](Scene&) {}});
    const Token throws = Scenes::OnLoaded.Add([](Scene&, SceneLoadMode) { throw std::runtime_error("no yard"); });
    const Token litters = Scenes::OnUnloaded.Add([](int, const std::string&) { SceneObject::Create("Litter"); });
    SceneObject::Create("Old");
    const auto load = Scenes::Load(904);
    World::Step();
    EXPECT_TRUE(load->isDone && load->scene);
    EXPECT_TRUE(log.Contains("no yard"));
    EXPECT_EQ(Scenes::FindObject("Old"), nullptr);
    World::Clear(); // comes to an end
    Scenes::OnLoaded.Remove(throws);
    Scenes::OnUnloaded.Remove(litters);
}

TEST_F(Scenery, StandsWholeBeforeItsFirstCallbackAndReplacesTheOldOne) {
    Scenes::Register({.buildIndex = 900, .name = "First", .build = [](Scene& scene) {
                          Teller& teller = scene.AddObject("One").AddComponent<Teller>();
                          teller.name = "one";
                          EXPECT_EQ(story, "");
                          scene.AddObject("Two").AddComponent<EarlyTeller>().name = "two";
                      }});
    Scenes::Register({.buildIndex = 901, .name = "Second", .build = [](Scene& scene) {
                          story += "building; ";
                          scene.AddObject("Three").AddComponent<Teller>().name = "three";
                      }});
    Scenes::Load("First");
    EXPECT_EQ(story, "");
    World::Step();
    EXPECT_EQ(TakeStory(), "two created; two enabled; one created; one enabled; two started; one started; "
                           "two frame; one frame; ");
    Scenes::Load(901);
    World::Step();
    EXPECT_EQ(TakeStory(), "one disabled; two disabled; one destroyed; two destroyed; building; "
                           "three created; three enabled; three started; three frame; ");
    EXPECT_EQ(Scenes::GetActive().GetName(), "Second");
    EXPECT_THROW(Scenes::Load("Nowhere"), std::invalid_argument);
}

TEST_F(Scenery, LoadsCopiesAdditivelyAndUnloadsThemByHandle) {
    Scenes::Register({.buildIndex = 902, .name = "Tile", .build = [](Scene& scene) { scene.AddObject("Ground"); }});
    Time::SetScale(0); // the world is held while tiles come
    const auto first = Scenes::Load(902, SceneLoadMode::Additive);
    const auto second = Scenes::Load(902, SceneLoadMode::Additive);
    World::Step();
    const Ref<Scene> tile = first->scene;
    World::Step();
    EXPECT_FALSE(tile == second->scene);
    Scenes::Unload(*tile);
    World::Step();
    EXPECT_FALSE(tile);
    EXPECT_TRUE(second->scene); // the other copy stays
    EXPECT_NE(Scenes::FindObject("Ground"), nullptr);
}

// Each frame does only the least that it must.
class TightBudget {
public:
    TightBudget() { FrameBudget::SetLimit(0.0); }
    ~TightBudget() { FrameBudget::SetLimit(std::numeric_limits<double>::infinity()); }
};

TEST_F(Scenery, CopiesKeptScenesOverSeveralFramesAndWakesThemWhole) {
    constexpr int houses = 100;
    int built = 0;
    Scenes::Register({.buildIndex = 905,
                      .name = "Town",
                      .build =
                          [&built](Scene& scene) {
                              ++built;
                              Teller& mayor = AddTeller(scene.AddObject("Hall"), "m");
                              for (int i = 0; i < houses; ++i) {
                                  AddTeller(scene.AddObject("House"), "h").friendOfIt = &mayor;
                              }
                          },
                      .isKept = true});
    Scenes::Prepare(905);
    const TightBudget budget;
    for (int i = 0; i < 2; ++i) {
        const auto isAnyoneAwake = [] { return story.find("created") != std::string::npos; };
        const float x = 1000.0f * static_cast<float>(i);
        const std::shared_ptr<SceneLoad> load = Scenes::Load(905, SceneLoadMode::Additive);
        load->OnBuilt.Add([&](Scene& scene) {
            EXPECT_FALSE(isAnyoneAwake());
            scene.GetRootObjects()[0]->SetPosition({x, 0.0f, 0.0f});
        });
        int frames = 0;
        for (; !load->isDone && frames < 100; ++frames) {
            EXPECT_FALSE(isAnyoneAwake());
            World::Step();
        }
        EXPECT_GT(frames, 3);
        EXPECT_TRUE(isAnyoneAwake());
        const std::vector<SceneObject*> roots = load->scene->GetRootObjects();
        ASSERT_EQ(roots.size(), houses + 1u);
        EXPECT_EQ(roots[houses]->GetComponent<Teller>()->friendOfIt->GetObject().GetPosition().x, x);
        story.clear();
    }
    EXPECT_EQ(built, 1);
}

TEST_F(Scenery, RemovesPlacesPieceByPieceButNothingFromBelowWhoeverLives) {
    SceneObject& place = SceneObject::Create("Place");
    constexpr int stands = 10;
    constexpr std::size_t guests = 60; // more than a piece holds
    std::vector<Ref<Teller>> keepers;
    for (int i = 0; i < stands; ++i) {
        SceneObject& stand = place.AddChild("Stands").AddChild("Stand");
        keepers.emplace_back(&AddTeller(stand, "k"));
        for (std::size_t guest = 0; guest < guests; ++guest) {
            stand.AddChild("Guest");
        }
    }
    const Pieces pieces = PutToSleep(place);
    const TightBudget budget;
    Remove(pieces);
    int frames = 0;
    for (; keepers.back() && frames < 100; ++frames) {
        World::Step();
        for (const Ref<Teller>& keeper : keepers) {
            EXPECT_TRUE(!keeper || keeper->GetObject().GetChildren().size() == guests);
        }
    }
    EXPECT_GE(frames, stands - 1);
    EXPECT_EQ(std::ranges::count_if(keepers, [](const auto& keeper) { return bool(keeper); }), 0);
}

TEST_F(Scenery, KeepsObjectsAcrossLoads) {
    Scenes::Register({.buildIndex = 903, .name = "Empty", .build = [](Scene&) {}});
    SceneObject& kept = SceneObject::Create("Kept");
    AddTeller(kept, "K");
    Scenes::KeepAcrossLoads(kept);
    SceneObject::Create("Lost");
    Scenes::Load(903);
    World::Step();
    EXPECT_NE(Scenes::FindObject("Kept"), nullptr);
    EXPECT_EQ(Scenes::FindObject("Lost"), nullptr);
    EXPECT_EQ(TakeStory(), "K created; K enabled; K started; K frame; ");
}

TEST_F(Cloning, PointsInnerReferencesIntoTheCopy) {
    SceneObject& original = SceneObject::Create("Sample");
    SceneObject& outside = SceneObject::Create("Outside");
    Teller& a = AddTeller(original, "a");
    Teller& b = AddTeller(original.AddChild("Below"), "b");
    a.friendOfIt = &b;
    a.speaker = &b;
    a.place = &outside;
    a.crowd = {&a, &b};
    a.OnAsked.AddAuthored(&b, &Teller::Answer);
    a.OnAsked.Add(&b, &Teller::Answer); // added while the game ran: stays behind
    TakeStory();

    SceneObject& copy = Instantiate(original);
    EXPECT_EQ(copy.GetName(), "Sample(Clone)");
    EXPECT_EQ(TakeStory(), "a created; a enabled; b created; b enabled; ");
    Teller& copiedA = *copy.GetComponent<Teller>();
    Teller& copiedB = *copy.GetChild(0).GetComponent<Teller>();
    EXPECT_EQ(copiedA.friendOfIt.Get(), &copiedB);
    EXPECT_EQ(copiedA.speaker.Get(), static_cast<ISpeaker*>(&copiedB));
    EXPECT_EQ(copiedA.place.Get(), &outside);
    EXPECT_EQ(copiedA.crowd[1].Get(), &copiedB);
    copiedB.name = "copy of b";
    copiedA.OnAsked.Raise();
    EXPECT_EQ(TakeStory(), "copy of b answers; ");
}

TEST_F(Cloning, GivesTheCopyOfTheComponentThatItWasAskedFor) {
    SceneObject& original = SceneObject::Create("Sample");
    AddTeller(original, "a").Destroy(); // isn't copied
    Teller& b = AddTeller(original, "b");
    EXPECT_EQ(Instantiate(b).name, "b");
}

TEST_F(Cloning, LeavesTemplatesWhereTheyAre) {
    Resources::RegisterTemplate("Tests/Shed", [](SceneObject& root) {
        root.AddChild("Door");
        EXPECT_FALSE(Resources::LoadTemplate("Tests/Shed")); // itself, which isn't there yet
    });
    const Ref<SceneObject> shed = Resources::LoadTemplate("Tests/Shed");
    SceneObject& yard = SceneObject::Create("Yard");
    EXPECT_THROW(shed->SetParent(&yard), std::invalid_argument);
    EXPECT_THROW(shed->GetChild(0).SetParent(nullptr), std::invalid_argument);
    Scenes::KeepAcrossLoads(*shed);
    EXPECT_EQ(Instantiate(*shed, &yard).GetChildCount(), 1);
}

TEST_F(Cloning, SpreadOverFramesWakesWhatIsWholeOrNothing) {
    Resources::RegisterTemplate("Tests/Row", [](SceneObject& root) {
        for (int i = 0; i < 100; ++i) {
            AddTeller(root.AddChild("House"), "h");
        }
    });
    const Ref<SceneObject> row = Resources::LoadTemplate("Tests/Row");
    SceneObject& yard = SceneObject::Create("Yard");
    SceneObject& doomed = SceneObject::Create("Doomed");
    const TightBudget budget;
    const auto copy = InstantiateLater(row, {5.0f, 0.0f, 0.0f}, Quaternion::Identity(), &yard);
    const auto lost = InstantiateLater(row, {}, Quaternion::Identity(), &doomed);
    doomed.DestroyNow();
    int framesOfWaking = 0;
    for (int i = 0; i < 500 && !(copy.IsDone() && lost.IsDone()); ++i) {
        if (yard.GetChildCount() > 0) {
            EXPECT_EQ(yard.GetChild(0).GetChildCount(), 100);
            framesOfWaking += copy.IsDone() ? 0 : 1;
        }
        World::Step();
    }
    ASSERT_TRUE(copy.IsDone() && lost.IsDone());
    EXPECT_GT(framesOfWaking, 5) << "not all at once";
    EXPECT_EQ(copy.GetResult()->GetChildCount(), 100);
    EXPECT_EQ(copy.GetResult()->GetPosition().x, 5.0f);
    EXPECT_THROW(lost.GetResult(), MissingReferenceError);
    EXPECT_THROW(InstantiateLater(&yard, {}, Quaternion::Identity()).GetResult(), std::invalid_argument);
}

TEST_F(Scenery, FindsClassesAndInterfacesInOrder) {
    SceneObject& root = SceneObject::Create("Root");
    SceneObject& hidden = root.AddChild("Hidden");
    AddTeller(hidden, "hidden");
    hidden.SetActive(false);
    SceneObject& shown = root.AddChild("Shown");
    AddTeller<EarlyTeller>(shown, "shown");
    EXPECT_EQ(root.GetComponentInChildren<ISpeaker>()->Speak(), "shown");
    EXPECT_EQ(root.GetComponentInChildren<ISpeaker>(true)->Speak(), "hidden");
    EXPECT_EQ(root.GetComponentsInChildren<Teller>(true).size(), 2u);
    EXPECT_FALSE(root.GetComponent<ISpeaker>());
    SceneObject& deep = shown.AddChild("Deep");
    EXPECT_EQ(deep.GetComponentInParents<Teller>()->name, "shown");
    shown.Destroy();
    EXPECT_EQ(root.GetChildCount(), 1);
    EXPECT_FALSE(root.GetComponentInChildren<Teller>());
}

TEST_F(Poses, FollowTheTree) {
    SceneObject& bus = SceneObject::Create("Bus");
    SceneObject& door = bus.AddChild("Door");
    door.SetLocalPosition({0, 0, 2});
    bus.SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0)); // facing right
    EXPECT_TRUE(door.GetPosition() == Vector3(12, 0, 0));
    const std::uint32_t version = door.GetPoseVersion();
    bus.SetPosition({0, 0, 0});
    EXPECT_NE(door.GetPoseVersion(), version);

    bus.SetLocalScale({2, 2, 2});
    EXPECT_TRUE(door.GetPosition() == Vector3(4, 0, 0));
    door.SetParent(nullptr);
    EXPECT_TRUE(door.GetPosition() == Vector3(4, 0, 0));
    EXPECT_TRUE(door.GetLocalScale() == Vector3(2, 2, 2));
    EXPECT_TRUE(door.GetForward() == Vector3::Right());
    door.SetParent(&bus, false);
    EXPECT_TRUE(door.GetLocalPosition() == Vector3(4, 0, 0));
    EXPECT_THROW(bus.SetParent(&door), std::invalid_argument);
}

TEST_F(Poses, AreRightForAllWorkersAfterAnAncestorMoved) {
    constexpr int depth = 6;
    constexpr std::size_t leaves = 64;
    SceneObject& top = SceneObject::Create("Top");
    SceneObject* above = &top;
    for (int i = 0; i < depth; ++i) {
        above = &above->AddChild("Joint");
        above->SetLocalPosition({1, 0, 0});
    }
    std::vector<SceneObject*> ends;
    for (std::size_t i = 0; i < leaves; ++i) {
        ends.push_back(&above->AddChild("End"));
    }
    std::atomic<int> wrong = 0;
    for (int round = 0; round < 300; ++round) {
        top.SetPosition({static_cast<float>(round), 0, 0});
        ParallelFor(leaves * 8, 1, [&](std::size_t first, std::size_t end) {
            for (; first < end; ++first) {
                wrong += ends[first % leaves]->GetPosition().x != static_cast<float>(round + depth);
            }
        });
    }
    EXPECT_EQ(wrong, 0);
    std::thread([&] { EXPECT_THROW(top.SetPosition({}), std::logic_error); }).join();
}

TEST_F(Poses, TellWhoWatchesOnce) {
    SceneObject& bus = SceneObject::Create("Bus");
    SceneObject& collider = bus.AddChild("Collider");
    collider.SetMovesWatched(true);
    SceneObject::TakeMoved();
    bus.SetPosition({1, 0, 0});
    bus.SetPosition({2, 0, 0});
    EXPECT_EQ(SceneObject::TakeMoved().size(), 1u);
    EXPECT_EQ(SceneObject::TakeMoved().size(), 0u);
    bus.SetPosition({3, 0, 0});
    EXPECT_EQ(SceneObject::TakeMoved().size(), 1u);
}

} // namespace scene_tests
