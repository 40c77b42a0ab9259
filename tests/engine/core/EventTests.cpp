#include "engine/core/Event.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

using namespace engine;

namespace {

struct Listener : Object {
    std::string heard;
    Event<int>* event = nullptr;

    void Hear(int value) { heard += std::to_string(value) + " "; }
    void HearOnce(int value) {
        Hear(value);
        event->Remove(this, &Listener::HearOnce);
    }
    void Replace(int value) {
        Hear(value);
        event->Add(this, &Listener::Hear);
    }
};

} // namespace

TEST(Event, CallsInOrderAndByIdentity) {
    Listener a;
    Event<int> event;
    std::string order;
    event.Add(&a, &Listener::Hear);
    event.Add(&a, &Listener::Hear);
    const Token token = event.Add(&a, [&order](int value) { order += std::to_string(value); });
    event.Raise(1);
    EXPECT_EQ(a.heard, "1 1 ");
    EXPECT_EQ(order, "1");

    EXPECT_TRUE(event.Remove(&a, &Listener::Hear));
    EXPECT_TRUE(event.Remove(token));
    EXPECT_FALSE(event.Remove(token));
    event.Raise(2);
    EXPECT_EQ(a.heard, "1 1 2 ");
    EXPECT_TRUE(event.Remove(&a, &Listener::Hear));
    EXPECT_FALSE(event.Remove(&a, &Listener::Hear));
}

TEST(Event, ARaiseSeesTheListAsItWas) {
    Listener a;
    Listener b;
    auto event = std::make_unique<Event<int>>();
    a.event = b.event = event.get();
    event->Add(&a, &Listener::HearOnce);
    event->Add(&b, &Listener::Replace);
    event->Raise(1);
    EXPECT_EQ(b.heard, "1 ");
    event->Raise(2);
    EXPECT_EQ(a.heard, "1 ");
    EXPECT_EQ(b.heard, "1 2 2 ");

    event->Add([&event](int) { event.reset(); }); // destroys the event in the middle of its own raise
    event->Add(&a, &Listener::Hear);
    event->Raise(3);
    EXPECT_EQ(a.heard, "1 3 ");
}

TEST(Event, SkipsAndPrunesListenersThatAreGone) {
    Event<int> event;
    auto gone = std::make_unique<Listener>();
    Listener stays;
    event.Add(gone.get(), &Listener::Hear);
    event.Add(gone.get(), [](int) { FAIL() << "called for an owner that is gone"; });
    event.Add(&stays, &Listener::Hear);
    gone.reset();
    event.Raise(1);
    EXPECT_EQ(stays.heard, "1 ");
    EXPECT_EQ(event.Prune(), 2u);
    EXPECT_EQ(event.GetCount(), 1u);
}

TEST(Event, IsAValueAndKeepsAuthoredListeners) {
    Listener a;
    Event<int> event;
    event.AddAuthored(&a, &Listener::Hear);
    Event<int> copy = event;
    copy.Add(&a, &Listener::Hear);
    EXPECT_EQ(event.GetCount(), 1u);
    copy.Clear();
    EXPECT_EQ(copy.GetCount(), 1u);
    EXPECT_TRUE(copy == event);
    copy.Add(&a, &Listener::Hear);
    EXPECT_FALSE(copy == event);
}

TEST(Ref, ReadsAsNoneOnceItsObjectIsGone) {
    auto object = std::make_unique<Listener>();
    const Ref<Listener> ref(object.get());
    const Ref<Object> base = ref;
    std::hash<Ref<Listener>> hash;
    const std::size_t hashBefore = hash(ref);
    EXPECT_TRUE(ref == base.As<Listener>());
    EXPECT_FALSE(base.As<std::exception>());
    object.reset();
    EXPECT_FALSE(ref);
    EXPECT_TRUE(ref == nullptr);
    EXPECT_EQ(hash(ref), hashBefore);
    try {
        ref->Hear(1);
        FAIL() << "a destroyed object was used";
    } catch (const MissingReferenceError& error) {
        EXPECT_NE(std::string(error.what()).find("Listener"), std::string::npos);
    }
}

TEST(Ref, InstanceIdsArePositiveAndSpread) {
    int inLowBits[8] = {};
    for (int i = 0; i < 800; ++i) {
        const Object object;
        ASSERT_GT(object.GetInstanceId(), 0);
        ++inLowBits[object.GetInstanceId() & 7];
    }
    for (const int count : inLowBits) {
        EXPECT_GT(count, 50);
    }
}
