#pragma once
// EventBus: events between systems that know nothing of each other, by key. The keys are in EventID.h.
//
//   EventBus::Subscribe(EventID::InGameMessage::Show, this, &MessageService::ShowMessage);
//   EventBus::Publish(EventID::InGameMessage::Show, "PickUpPassengers", MessageDisplayPriority::Medium);
//
// A key says what its event carries; the same number with other values is another event. Handlers are called in the
// order in which they subscribed, but for this: the last one takes the place of one that leaves. Subscriptions outlive
// scenes, so whoever subscribes when enabled unsubscribes when disabled. What a handler throws ends the publish and
// reaches the publisher.

#include "engine/core/Event.h"
#include "engine/core/StableHash.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

namespace foundation {

template <class... Payload>
struct EventKey {
    std::int32_t Id = 0;

    constexpr EventKey() = default;
    constexpr explicit EventKey(std::int32_t id) : Id(id) {}

    static constexpr EventKey FromName(std::string_view name) {
        return EventKey(static_cast<std::int32_t>(engine::HashUnits(name)));
    }

    constexpr bool operator==(const EventKey&) const = default;
};

class EventBus {
public:
    // An owner and its method, or an owner and a lambda. Subscribed twice, it is called twice.
    template <class... Payload, class Owner, class Handler>
    static void Subscribe(EventKey<Payload...> key, Owner* owner, Handler handler) {
        HandlerList<Payload...>& list = _lists<Payload...>[key.Id];
        if (!list.Items || list.Count == list.Items->size()) {
            MakeRoom(list);
        }
        (*list.Items)[list.Count++].Add(owner, handler);
    }

    // Takes one subscription of the method away; harmless when there is none. Lambdas stay as long as their owner.
    template <class... Payload, class Owner, class Handler>
    static void Unsubscribe(EventKey<Payload...> key, Owner* owner, Handler handler) {
        static_assert(std::is_member_function_pointer_v<Handler>, "no lambda equals another: subscribe a method");
        const auto found = _lists<Payload...>.find(key.Id);
        if (found == _lists<Payload...>.end()) {
            return;
        }
        engine::Event<Payload...> removed;
        removed.Add(owner, handler);
        HandlerList<Payload...>& list = found->second;
        for (std::size_t i = 0; i < list.Count; ++i) {
            if ((*list.Items)[i] == removed) {
                std::swap((*list.Items)[i], (*list.Items)[--list.Count]);
                (*list.Items)[list.Count] = {};
                return;
            }
        }
    }

    template <class... Payload>
    static void Publish(EventKey<Payload...> key, std::type_identity_t<engine::detail::Parameter<Payload>>... payload) {
        const auto found = _lists<Payload...>.find(key.Id);
        if (found == _lists<Payload...>.end()) {
            return;
        }
        const HandlerList<Payload...> list = found->second; // handlers may subscribe more
        for (std::size_t i = 0; i < list.Count; ++i) {
            (*list.Items)[i].Raise(payload...);
        }
    }

    // At start-up: forgets the handlers of events that carry nothing.
    static void ResetStatics() { _lists<>.clear(); }

private:
    // Items holds one handler a slot; the slots from Count on are empty. Copies of a list share the slots, until more
    // are needed.
    template <class... Payload>
    struct HandlerList {
        std::shared_ptr<std::vector<engine::Event<Payload...>>> Items;
        std::size_t Count = 0;
    };

    // Without the handlers whose owners are gone.
    template <class... Payload>
    static void MakeRoom(HandlerList<Payload...>& list) {
        auto items = std::make_shared<std::vector<engine::Event<Payload...>>>();
        for (std::size_t i = 0; i < list.Count; ++i) {
            engine::Event<Payload...> handler = (*list.Items)[i];
            handler.Prune();
            if (handler) {
                items->push_back(handler);
            }
        }
        list.Count = items->size();
        items->resize(std::max<std::size_t>(8, 2 * list.Count));
        list.Items = items;
    }

    template <class... Payload>
    static inline std::unordered_map<std::int32_t, HandlerList<Payload...>> _lists;
};

} // namespace foundation
