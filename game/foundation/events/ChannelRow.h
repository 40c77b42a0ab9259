#pragma once
// ChannelRow: one line of the table in game/ChannelListeners.cpp.

#include "engine/assets/Resources.h"
#include "game/foundation/events/GameEventListener.h"

#include <span>
#include <string_view>

namespace foundation {

struct ChannelRow {
    std::string_view channel; // the path of its asset
    void (*connect)(engine::SceneObject& root, std::string_view channel);
};

namespace detail {

template <class Component, class Result, class... Parameters>
Component OwnerOf(Result (Component::*)(Parameters...));

} // namespace detail

// Every component with this method calls it when the channel is raised, for as long as its object is active.
//
//   CallOnRaise<GameEvent_TruckID, &ui::UpdateCard::ShowBadge>("Events/BusUnlocked")
template <class Channel, auto method>
constexpr ChannelRow CallOnRaise(std::string_view channel) {
    using Component = decltype(detail::OwnerOf(method));
    return {channel, [](engine::SceneObject& root, std::string_view path) {
                const engine::Ref<Channel> asset = engine::Resources::Load<Channel>(path);
                for (const engine::Ref<Component>& component : root.GetComponentsInChildren<Component>(true)) {
                    auto& listener = component->GetObject().template AddComponent<typename Channel::Listener>();
                    listener.response.AddAuthored(component.Get(), method);
                    listener.Listen(asset);
                }
                if (!asset) {
                    engine::Log::Error("there is no channel " + std::string(path));
                }
            }};
}

} // namespace foundation
