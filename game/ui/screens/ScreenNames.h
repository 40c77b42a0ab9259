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

inline constexpr ScreenName popUp{"PopUp"};
inline constexpr ScreenName jobs{"Jobs"};
inline constexpr ScreenName levelUp{"LevelupScreen"};
inline constexpr ScreenName statistics{"Statistics"};
inline constexpr ScreenName permits{"Permits"};

} // namespace screens

} // namespace ui
