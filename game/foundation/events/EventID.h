#pragma once
// The keys of the event bus, with what each event carries.

#include "game/foundation/events/EventBus.h"

#include <string>

namespace ui {
class MessageSO;
enum class MessageDisplayPriority : int;
} // namespace ui
namespace facilities {
struct BoardingDecision;
struct ExtraIncome;
struct PassengerDoorReach;
} // namespace facilities

namespace foundation {

struct EventID {
    struct InGameMessage {
        // Asks the message service for a message, by id; ticks it off, as done; and takes back what wasn't.
        static constexpr auto Show = EventKey<std::string, ui::MessageDisplayPriority>::FromName("Show");
        static constexpr auto Disable = EventKey<std::string>::FromName("Disable");
        static constexpr auto Withdraw = EventKey<std::string>::FromName("Withdraw");
        static constexpr auto UpdateObjective = EventKey<std::string, std::string>::FromName("UpdateObjective");

        // From the message service to what displays the messages.
        static constexpr auto DisplayRequested =
            EventKey<engine::Ref<ui::MessageSO>, ui::MessageDisplayPriority>::FromName("DisplayRequested");
        static constexpr auto DisableRequested = EventKey<engine::Ref<ui::MessageSO>>::FromName("DisableRequested");
    };

    // Passengers who wait at a stop on the way.
    struct IntermediatePaasenger {
        static constexpr auto ON_PASSENGER_REACH_BUS_DOOR =
            EventKey<const facilities::PassengerDoorReach&>::FromName("OnPassengerReachBusDoor");
        static constexpr auto ON_PASSEBGER_BOARD_RESLOVED =
            EventKey<const facilities::BoardingDecision&>::FromName("OnPassengerBoardResloved");
        static constexpr auto On_ALL_PASSENGERS_RESLOVED = EventKey<>::FromName("OnAllPassengersResolved");
        static constexpr auto On_SKIP_ALL_PASSENGERS = EventKey<>::FromName("OnSkipAllPassengers");
    };

    struct ExtraIncome {
        static constexpr auto OnExtraIncomeEarned =
            EventKey<const facilities::ExtraIncome&>::FromName("OnExtraIncomeEarned");
    };
};

struct GameEvents {
    struct DailyReward {
        static constexpr EventKey<> OnDailyRewardClosed{3001};
    };

    struct TruckBuilder {
        static constexpr EventKey<> OnBuildCompleted{5002};
    };
};

} // namespace foundation
