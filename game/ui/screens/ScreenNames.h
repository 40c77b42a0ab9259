#pragma once
// The names of the game's screens. Logs, menu titles and analytics show or read them, so they stay as they are.
//
//   controller->OpenScreen(screens::store);

#include "engine/core/Object.h"

#include <string_view>

namespace ui {

class CanvasScreenIdSO;

// Stands for the id of the one screen with this name.
struct ScreenName {
    std::string_view text;

    engine::Ref<CanvasScreenIdSO> GetId() const;
    operator engine::Ref<CanvasScreenIdSO>() const { return GetId(); }
};

namespace screens {

// Analytics reports visits to these ten.
inline constexpr ScreenName home{"HomeScreen"};
inline constexpr ScreenName store{"Store"};
inline constexpr ScreenName showroom{"Showroom"};
inline constexpr ScreenName garage{"My Garage"};
inline constexpr ScreenName customization{"Customization Menu"};
inline constexpr ScreenName branding{"Brand Menu"};
inline constexpr ScreenName headquarters{"Headquaters"};
inline constexpr ScreenName settings{"Settings_ScreenId"};
inline constexpr ScreenName dailyReward{"Daily Reward"};
inline constexpr ScreenName luckySpin{"Lucky Spin"};

// Work
inline constexpr ScreenName jobs{"Jobs"};
inline constexpr ScreenName ticket{"Ticket Price"};
inline constexpr ScreenName jobConfirmation{"Confirm"};
inline constexpr ScreenName customMode{"Custom Mode"};

// The company and its buses
inline constexpr ScreenName company{"Company"}; // buses, drivers and head office, a tab each
inline constexpr ScreenName drivers{"Drivers"};
inline constexpr ScreenName cities{"Cities"};
inline constexpr ScreenName map{"Map"};
inline constexpr ScreenName permits{"Permits"};
inline constexpr ScreenName firstBus{"First Bus"};

// The player's career
inline constexpr ScreenName levelUp{"LevelupScreen"};
inline constexpr ScreenName masterLevel{"Master Level"};
inline constexpr ScreenName skillTree{"Skill Tree"};
inline constexpr ScreenName milestones{"Milestones"};
inline constexpr ScreenName statistics{"Statistics"};
inline constexpr ScreenName liveEvent{"LiveEventScreen"};

// The first start
inline constexpr ScreenName terms{"Terms"};
inline constexpr ScreenName onboarding{"Onboarding"};
inline constexpr ScreenName playerName{"Your Name"};
inline constexpr ScreenName companyName{"Company Name"};
inline constexpr ScreenName gears{"Gears"};

// Over the others
inline constexpr ScreenName popUp{"PopUp"};

} // namespace screens

} // namespace ui
