/*
 * Tests in which order GamePluginManager starts its plugins, which of them it holds back, and when
 * InternetManager believes a connection. Neighbour is a plugin whose start can succeed, hang,
 * throw or give up, and it writes its name into the shared diary as soon as its start begins, so
 * the diary shows the order of the attempts. The fixture empties the diary before a test and puts
 * the World, the device and the stored consent back after it. The last test works without the
 * fixture and asks a local HTTP server whose status it changes while the World steps.
 */
#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "game/services/net/InternetManager.h"
#include "game/services/plugins/GamePluginManager.h"
#include "tests/engine/net/LocalServer.h"

#include <gtest/gtest.h>

#include <atomic>

using namespace engine;

namespace services {

namespace {

enum class Mood {
    Starts,
    Hangs,
    Throws,
    GivesUp
};

std::vector<std::string> diary;

class Neighbour : public Component, public foundation::IPlugin {
    COMPONENT(Neighbour, Component)

public:
    std::string GetName() const override { return GetObject().GetName(); }
    int GetPriority() const override { return priority; }
    bool RequireInternetForInitialize() const override { return needsInternet; }
    bool RequireConsentForInitialize() const override { return needsConsent; }
    bool IsInitialized() const override { return isStarted; }
    // The name goes into the diary before the first wait, so a start that hangs or throws later
    // has still left its mark.
    Routine Initialize(foundation::IPluginManager* /*manager*/) override {
        diary.push_back(GetName());
        co_await NextFrame();
        if (mood == Mood::Throws) {
            throw std::runtime_error("no \"server\"");
        }
        if (mood == Mood::Hangs) {
            // This condition never comes true, so the routine can't end by itself and whoever
            // started it must set a time limit.
            co_await Until([] { return false; });
        }
        // GivesUp has no branch of its own: the routine ends normally here, yet isStarted stays
        // false.
        isStarted = mood == Mood::Starts;
    }

    int priority = 0;
    Mood mood = Mood::Starts;
    bool needsInternet = false;
    bool needsConsent = false;
    bool isStarted = false;
};

COMPONENT_CODE(Neighbour)

class Plugins : public testing::Test {
protected:
    // The diary is a global that outlives a test, so names from the test before would spoil the
    // comparison.
    Plugins() { diary.clear(); }
    ~Plugins() override {
        World::Clear();
        Device::SetOnline(true);
        StoredSettings::DeleteKey("zel_analytics_consent");
    }

    static Neighbour& Add(std::string name, int priority, Mood mood = Mood::Starts, bool needsInternet = false) {
        auto& neighbour = SceneObject::Create(std::move(name)).AddComponent<Neighbour>();
        neighbour.priority = priority;
        neighbour.mood = mood;
        neighbour.needsInternet = needsInternet;
        GamePluginManager::Get()->AddPlugin(neighbour);
        return neighbour;
    }

    // Seconds until all have had their turn.
    static double Start() {
        // Runs the start as a routine of the manager and steps the World until its reference turns
        // empty, for at most 60 seconds. The returned time is measured on the unscaled clock.
        const Ref<GamePluginManager> manager = GamePluginManager::Get();
        const double begin = Time::GetUnscaledNow();
        const RoutineRef start = manager->StartRoutine(manager->Initialize());
        EXPECT_TRUE(World::StepFor(60.0, [&] { return !start; }));
        return Time::GetUnscaledNow() - begin;
    }
};

using Names = std::vector<std::string>;

} // namespace

TEST_F(Plugins, NoBadNeighbourKeepsTheOthersFromStarting) {
    const Neighbour& last = Add("last", 1);
    Add("hangs", 5, Mood::Hangs);
    Add("throws", 7, Mood::Throws);
    Add("unwilling", 6, Mood::GivesUp);
    Neighbour& first = Add("first", 9);
    // The diary below holds "first" once, so adding a plugin again must not start it again.
    GamePluginManager::Get()->AddPlugin(first); // twice
    EXPECT_NEAR(Start(), 10.0, 0.5);            // that's how long the hanging one gets
    // Highest priority first: 9, 7, 6, 5, 1. The order in which they were added doesn't matter.
    EXPECT_EQ(diary, (Names{"first", "throws", "unwilling", "hangs", "last"}));
    EXPECT_TRUE(first.isStarted && last.isStarted);
}

TEST_F(Plugins, WhatNeedsTheInternetStartsWhenItIsBack) {
    Device::SetOnline(false);
    const Neighbour& online = Add("online", 3, Mood::Starts, true);
    Neighbour& gone = Add("gone", 2, Mood::Starts, true);
    Add("local", 1);
    Neighbour& secret = Add("secret", 4);
    secret.needsConsent = true;
    StoredSettings::SetInt("zel_analytics_consent", 0);
    Start();
    // Start returns although three are still waiting: two lack a connection, and "secret" lacks
    // consent, which is stored as 0 here.
    EXPECT_EQ(diary, (Names{"local"}));
    // Removed while it still waits, "gone" must not start when the connection returns, so the last
    // diary doesn't have it.
    GamePluginManager::Get()->RemovePlugin(gone);
    Device::SetOnline(true);
    EXPECT_TRUE(World::StepFor(10.0, [&] { return online.isStarted; }));
    EXPECT_EQ(diary, (Names{"local", "online"}));
}

TEST_F(Plugins, AConnectionCountsOnceItHasHeld) {
    // The server answers on threads of its own while the test sets the status, hence an atomic.
    std::atomic<int> status = 404;
    const LocalServer server([&](httplib::Server& pages) {
        pages.Get("/generate_204",
                  [&](const httplib::Request&, httplib::Response& response) { response.status = status; });
    });
    std::string output;
    ASSERT_TRUE(Console::Run("internet.probe " + server.GetAddress("/generate_204"), output)) << output;
    World::Clear();
    const Ref<InternetManager> internet = InternetManager::Instance();
    Names events;
    [[maybe_unused]] const Token listener =
        internet->OnConnectivityChanged.Add([&](bool isOn) { events.push_back(isOn ? "on" : "off"); });
    const auto check = [&](int newStatus, double seconds) {
        status = newStatus;
        World::StepFor(seconds);
        return internet->IsOnline();
    };
    EXPECT_FALSE(check(404, 3.0));
    int ran = 0;
    // The job that throws is queued first, so the count below also shows that it doesn't stop
    // those behind it.
    internet->EnqueueWhenOnline([] { throw std::runtime_error("not mine"); });
    for (int i = 0; i < 300; ++i) {
        internet->EnqueueWhenOnline([&ran] { ++ran; });
    }
    EXPECT_TRUE(check(204, 4.0));
    // 301 jobs were queued and 256 were taken, one of which threw, so 255 have counted and 45
    // haven't run by now.
    EXPECT_EQ(ran, 255);          // with the one that threw 256 at once
    EXPECT_TRUE(check(500, 1.1)); // a moment only
    // 200 is accepted like 204. Otherwise the failure would have lasted 5.1 seconds in all, and 4
    // seconds are enough to go offline in the next line.
    EXPECT_TRUE(check(200, 4.0));
    EXPECT_FALSE(check(500, 4.0));
    // Neither the 404 at the beginning nor the short 500 makes an event: only real changes are
    // told.
    EXPECT_EQ(events, (Names{"on", "off"}));
    EXPECT_TRUE(Console::Run("internet.probe", output));
}

} // namespace services
