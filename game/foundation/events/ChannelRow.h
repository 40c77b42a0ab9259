#pragma once
// ChannelRow: says that a method is called when an event channel is raised. Each folder lists its rows in its
// Registration.cpp, and ChannelListeners makes the listeners.

#include "engine/assets/Resources.h"
#include "game/foundation/events/GameEventListener.h"

#include <string_view>

namespace foundation {

struct ChannelRow {
    std::string_view channel; // the path of its asset
    bool (*hasMethod)(const engine::Component& component);
    void (*connect)(engine::Component& component, std::string_view channel);
};

namespace detail {

template <class Component, class Result, class... Parameters>
Component OwnerOf(Result (Component::*)(Parameters...));

// A component that listens already is left as it is: copies of templates bring their listeners along.
template <class Channel, class Component, class Method>
void Connect(Component& component, Method method, std::string_view path) {
    const engine::Ref<Channel> channel = engine::Resources::Load<Channel>(path);
    if (!channel) {
        engine::Log::Error("there is no channel " + std::string(path));
        return;
    }
    using Listener = typename Channel::Listener;
    decltype(Listener::response) response;
    response.AddAuthored(&component, method);
    for (const engine::Ref<Listener>& listener : component.GetObject().template GetComponents<Listener>()) {
        if (listener->gameEvent == channel && listener->response == response) {
            return;
        }
    }
    Listener& listener = component.GetObject().template AddComponent<Listener>();
    listener.response = std::move(response);
    listener.Listen(channel);
}

} // namespace detail

// Every component with this method calls it when the channel is raised, for as long as its object is active.
//
//   CallOnRaise<GameEvent_TruckID, &ui::UpdateCard::ShowBadge>("Events/BusUnlocked")
template <class Channel, auto method>
constexpr ChannelRow CallOnRaise(std::string_view channel) {
    using Component = decltype(detail::OwnerOf(method));
    return {
        .channel = channel,
        .hasMethod =
            [](const engine::Component& component) { return dynamic_cast<const Component*>(&component) != nullptr; },
        .connect =
            [](engine::Component& component, std::string_view path) {
                detail::Connect<Channel>(dynamic_cast<Component&>(component), method, path);
            },
    };
}

} // namespace foundation
