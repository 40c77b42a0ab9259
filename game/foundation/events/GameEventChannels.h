#pragma once
// The kinds of channels that carry a value. Features with records of their own declare theirs beside these records, in
// the same way:
//
//   GAME_EVENT_CHANNEL(GameEvent_Int, GameEventListener_Int, int)          // in a header
//   GAME_EVENT_CHANNEL_CODE(GameEvent_Int, GameEventListener_Int)          // in its source file

#include "game/foundation/events/GameEventListener.h"

#include <memory>
#include <string>

#define GAME_EVENT_CHANNEL(Channel, ListenerOfIt, Payload)                                                             \
    class ListenerOfIt;                                                                                                \
    class Channel : public ::foundation::GenericGameEventSO<Payload> {                                                 \
        DATA_ASSET(Channel, ::foundation::GenericGameEventSO<Payload>)                                                 \
                                                                                                                       \
    public:                                                                                                            \
        using Listener = ListenerOfIt;                                                                                 \
    };                                                                                                                 \
    class ListenerOfIt : public ::foundation::GenericGameEventListener<Channel, Payload> {                             \
        using Base_ = ::foundation::GenericGameEventListener<Channel, Payload>;                                        \
        COMPONENT(ListenerOfIt, Base_)                                                                                 \
                                                                                                                       \
    public:                                                                                                            \
        FIELDS(gameEvent, response)                                                                                    \
    };

#define GAME_EVENT_CHANNEL_CODE(Channel, ListenerOfIt)                                                                 \
    DATA_ASSET_CODE(Channel)                                                                                           \
    COMPONENT_CODE(ListenerOfIt)

namespace ui {
class CanvasScreenIdSO;
}
namespace gameflow {
struct EndScreenAnimationRewardData;
struct SceneEventData;
enum class MenuID : int;
} // namespace gameflow
namespace career {
struct ExpAddEventData;
struct SpinnerReward;
} // namespace career
namespace world {
enum class StateID : int;
enum class TerrainID : int;
} // namespace world
namespace garage {
enum class VehicleID : int;
}

namespace foundation {

GAME_EVENT_CHANNEL(BoolGameEventSO, BoolEventListener, bool)
GAME_EVENT_CHANNEL(GameEvent_Float, GameEventListener_Float, float)
GAME_EVENT_CHANNEL(GameEvent_Int, GameEventListener_Int, int)
GAME_EVENT_CHANNEL(GameEvent_String, GameEventListener_String, std::string)

// A screen to be opened.
GAME_EVENT_CHANNEL(GameEvent_CanvasContollerCallback, GameEventListener_CanvasContollerCallback,
                   engine::Ref<ui::CanvasScreenIdSO>)
// The figures that the end screen counts up; all listeners get the same record.
GAME_EVENT_CHANNEL(GameEvent_EndScreenAnimationRewardData, GameEventListener_EndScreenAnimationRewardData,
                   std::shared_ptr<gameflow::EndScreenAnimationRewardData>)
// A scene that has been loaded.
GAME_EVENT_CHANNEL(GameEvent_Scene, GameEventListener_Scene, const gameflow::SceneEventData&)
GAME_EVENT_CHANNEL(GameEvent_SpinnerReward, GameEventListener_SpinnerReward, const career::SpinnerReward&)
GAME_EVENT_CHANNEL(GameEvent_StateID, GameEventListener_StateID, world::StateID)
// A city.
GAME_EVENT_CHANNEL(GameEvent_TerrainID, GameEventListener_TerrainID, world::TerrainID)
// A menu to be shown.
GAME_EVENT_CHANNEL(GameEvent_UpdateMenuID, GameEventListener_UpdateMenuID, gameflow::MenuID)
// Experience gained and the change of level; all listeners get the same record.
GAME_EVENT_CHANNEL(GameEvent_XPAddEvent, GameEventListener_XPAddEvent, std::shared_ptr<career::ExpAddEventData>)
// A bus of the catalogue.
GAME_EVENT_CHANNEL(GameEvent_TruckID, GameEventListener_TruckID, garage::VehicleID)

} // namespace foundation
