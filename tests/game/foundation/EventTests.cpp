#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/events/ChannelListeners.h"
#include "game/foundation/events/EventBus.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/foundation/events/PredicateEventSO.h"
#include "game/foundation/events/RuntimeSet.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace foundation;

namespace event_tests {

std::string story; // who was called, in order

class Hearer : public Component {
    COMPONENT(Hearer, Component)

public:
    std::string name;
    std::function<void()> whenCalled;
    FIELDS(name)

    void Hear() {
        story += name;
        if (whenCalled) {
            whenCalled();
        }
    }

    void HearNumber(int number) { story += name + std::to_string(number); }
    void HearText(const std::string& text) { story += name + text; }
};
COMPONENT_CODE(Hearer)

// Before the hearers are made.
struct Beginning {
    Beginning() {
        EventBus::ResetStatics();
        story.clear();
    }
};

class EventTest : public Beginning, public testing::Test {
protected:
    static Hearer& MakeHearer(std::string name) {
        Hearer& hearer = SceneObject::Create(name).AddComponent<Hearer>();
        hearer.name = std::move(name);
        return hearer;
    }

    template <class... Payload>
    static std::string TellOf(GenericGameEventSO<Payload...>& channel, Payload... payload) {
        story.clear();
        channel.RaiseEvent(payload...);
        return story;
    }

    static std::string TellOf(EventKey<> key) {
        story.clear();
        EventBus::Publish(key);
        return story;
    }

    Hearer& a = MakeHearer("a");
    Hearer& b = MakeHearer("b");
    Hearer& c = MakeHearer("c");
};

// --- Channels ---

class ChannelTest : public EventTest {
protected:
    GameEventListener& Listen(Hearer& hearer) {
        GameEventListener& listener = hearer.GetObject().AddComponent<GameEventListener>();
        listener.response.AddAuthored(&hearer, &Hearer::Hear);
        listener.Listen(&channel);
        return listener;
    }

    GameEventSO& channel = CreateAsset<GameEventSO>("channel");
};

TEST_F(ChannelTest, CallsCodeFirstAndThenTheLatestListener) {
    GameEventListener& listener = Listen(a);
    Listen(b);
    Listen(c);
    Hearer& code = MakeHearer("code ");
    channel.AddListenerResponse(&code, &Hearer::Hear);
    channel.AddListenerResponse(&code, &Hearer::Hear);
    channel.RegisterListener(&listener);
    EXPECT_EQ(TellOf(channel), "code code cba");

    channel.RemoveListenerResponse(&code, &Hearer::Hear);
    listener.SetEnabled(false);
    EXPECT_EQ(TellOf(channel), "code cb");
    listener.SetEnabled(true);
    EXPECT_EQ(TellOf(channel), "code acb");
    b.GetObject().DestroyNow();
    EXPECT_EQ(TellOf(channel), "code ac");
}

TEST_F(ChannelTest, ListenersMayComeAndGoDuringARaise) {
    Listen(a);
    GameEventListener& leaving = Listen(b);
    b.whenCalled = [&] {
        leaving.SetEnabled(false);
        Listen(c);
    };
    EXPECT_EQ(TellOf(channel), "ba");
    EXPECT_EQ(TellOf(channel), "ca");

    c.whenCalled = [&] { a.GetObject().SetActive(false); };
    EXPECT_EQ(TellOf(channel), "c");
}

TEST_F(ChannelTest, AFailureEndsTheRaiseUnlessItIsIsolated) {
    Listen(a);
    Listen(b);
    Listen(c);
    b.whenCalled = [] { throw std::runtime_error("deaf"); };
    EXPECT_THROW(channel.RaiseEvent(), std::runtime_error);
    EXPECT_EQ(story, "cb");

    const LogRecorder log;
    story.clear();
    channel.AddListenerResponse(&b, &Hearer::Hear);
    channel.RaiseEventIsolated();
    EXPECT_EQ(story, "bcba");
    EXPECT_EQ(log.CountErrors(), 2);
    EXPECT_TRUE(log.Contains("a listener of channel: deaf"));
}

TEST_F(ChannelTest, ClonesOfATemplateAnswerForThemselves) {
    GameEvent_Int& numbers = CreateAsset<GameEvent_Int>("numbers");
    GameEventListener_Int& listener = a.GetObject().AddComponent<GameEventListener_Int>();
    listener.response.AddAuthored(&a, &Hearer::HearNumber);
    listener.Listen(&numbers);
    Instantiate(a.GetObject()).GetComponent<Hearer>()->name = "copy ";
    EXPECT_EQ(TellOf(numbers, 7), "copy 7a7");
}

// A badge on a board is connected with the badge's template and must not be again with the board's.
TEST_F(ChannelTest, ARowConnectsEveryComponentOnceWhenItIsBuilt) {
    Resources::Register("Events/Fares", [] { return std::make_unique<GameEvent_Int>(); });
    ChannelListeners::ConnectWhatIsBuilt({CallOnRaise<GameEvent_Int, &Hearer::HearNumber>("Events/Fares")});
    Resources::RegisterTemplate("Badge", [](SceneObject& root) { root.AddComponent<Hearer>().name = "badge "; });
    Resources::RegisterTemplate("Board", [](SceneObject& root) {
        Instantiate(*Resources::LoadTemplate("Badge"), &root);
        root.AddChild("Text").AddComponent<Hearer>().name = "board ";
    });
    GameEvent_Int& channel = *Resources::Load<GameEvent_Int>("Events/Fares");
    const SceneObject& board = *Resources::LoadTemplate("Board");
    EXPECT_EQ(TellOf(channel, 1), "");

    SceneObject& copy = Instantiate(board);
    EXPECT_EQ(TellOf(channel, 2), "board 2badge 2");
    copy.GetChild(0).SetActive(false);
    EXPECT_EQ(TellOf(channel, 3), "board 3");
    ChannelListeners::ConnectWhatIsBuilt({});
}

// --- Bus ---

constexpr EventKey<> key(1);

class EventBusTest : public EventTest {
protected:
    void SubscribeAll() {
        for (Hearer* hearer : {&a, &b, &c}) {
            EventBus::Subscribe(key, hearer, &Hearer::Hear);
        }
    }
};

TEST_F(EventBusTest, TheLastHandlerTakesThePlaceOfOneThatLeaves) {
    SubscribeAll();
    EXPECT_EQ(TellOf(key), "abc");
    EventBus::Unsubscribe(key, &a, &Hearer::Hear);
    EventBus::Unsubscribe(key, &a, &Hearer::Hear);
    EXPECT_EQ(TellOf(key), "cb");

    EventBus::Subscribe(key, &b, &Hearer::Hear);
    EXPECT_EQ(TellOf(key), "cbb");
    EventBus::Unsubscribe(key, &b, &Hearer::Hear);
    EXPECT_EQ(TellOf(key), "cb");
}

TEST_F(EventBusTest, HandlersMayComeAndGoDuringAPublish) {
    SubscribeAll();
    a.whenCalled = [&] { EventBus::Unsubscribe(key, &a, &Hearer::Hear); };
    EXPECT_EQ(TellOf(key), "ab"); // c stands where a stood
    EXPECT_EQ(TellOf(key), "cb");

    c.whenCalled = [&] { EventBus::Unsubscribe(key, &b, &Hearer::Hear); };
    EXPECT_EQ(TellOf(key), "c");

    c.whenCalled = [&] { EventBus::Subscribe(key, &b, &Hearer::Hear); };
    EXPECT_EQ(TellOf(key), "c");
    c.whenCalled = {};
    EXPECT_EQ(TellOf(key), "cb");
}

TEST_F(EventBusTest, GrowsWhileItPublishes) {
    for (int i = 0; i < 8; ++i) {
        EventBus::Subscribe(key, &a, &Hearer::Hear);
    }
    a.whenCalled = [&] { EventBus::Subscribe(key, &b, &Hearer::Hear); };
    EXPECT_EQ(TellOf(key), "aaaaaaaa");
    a.whenCalled = {};
    EXPECT_EQ(TellOf(key), "aaaaaaaabbbbbbbb");
}

TEST_F(EventBusTest, AKeyWithOtherValuesIsAnotherEvent) {
    EventBus::Subscribe(EventKey<int>(1), &a, &Hearer::HearNumber);
    EventBus::Subscribe(EventKey<std::string>(1), &b, &Hearer::HearText);
    EXPECT_EQ(TellOf(key), "");
    EventBus::Publish(EventKey<int>(1), 5);
    EventBus::Publish(EventKey<std::string>(1), "five");
    EventBus::Publish(EventKey<std::string>(2), "nobody");
    EXPECT_EQ(story, "a5bfive");
}

TEST_F(EventBusTest, AFailureReachesThePublisher) {
    SubscribeAll();
    b.whenCalled = [] { throw std::runtime_error("deaf"); };
    EXPECT_THROW(EventBus::Publish(key), std::runtime_error);
    EXPECT_EQ(story, "ab");
    b.whenCalled = {};
    EXPECT_EQ(TellOf(key), "abc");
}

// --- Sets and questions ---

class HearerSet : public RuntimeSet<Hearer> {
    DATA_ASSET(HearerSet, RuntimeSet<Hearer>)
};
DATA_ASSET_CODE(HearerSet)

TEST_F(EventTest, ARuntimeSetHoldsEachMemberOnce) {
    HearerSet& set = CreateAsset<HearerSet>("set");
    const std::vector<Ref<Hearer>>& items = set.GetItems();
    EXPECT_TRUE(set.Add(&a));
    EXPECT_TRUE(set.Add(&b));
    EXPECT_TRUE(set.Add(&c));
    EXPECT_FALSE(set.Add(&a));
    EXPECT_EQ(items.size(), 3u);

    const Ref<Hearer> gone = &b;
    b.GetObject().DestroyNow();
    EXPECT_TRUE(set.Remove(gone));
    EXPECT_FALSE(set.Remove(gone));
    EXPECT_EQ(items, (std::vector<Ref<Hearer>>{&a, &c}));
}

class Question : public PredicateEventSO<int, std::string> {
    DATA_ASSET(Question, PredicateEventSO)
};
DATA_ASSET_CODE(Question)

struct Responder : Object, IPredicateEventListener<int, std::string> {
    std::string answer;

    explicit Responder(std::string text) : answer(std::move(text)) {}

    bool TryGet(const int& key, std::string& value) override {
        value = answer;
        return key > 0;
    }
};

TEST_F(EventTest, APredicateEventAsksTheResponderInCharge) {
    Question& question = CreateAsset<Question>("question");
    std::string answer = "nobody";
    EXPECT_FALSE(question.RaiseEvent(1, answer));
    EXPECT_EQ(answer, "nobody");

    Responder first("first");
    Responder second("second");
    question.RegisterListener(&first);
    question.RegisterListener(&second);
    EXPECT_TRUE(question.RaiseEvent(1, answer));
    EXPECT_EQ(answer, "first");

    question.RegisterListener(&second, true);
    question.UnregisterListener(&first);
    EXPECT_FALSE(question.RaiseEvent(0, answer));
    EXPECT_EQ(answer, "second");
}

} // namespace event_tests
