#pragma once
// The menus, by the numbers that others know them by.

#include "engine/core/Enum.h"

namespace gameflow {

GAME_ENUM(MenuID, int, GarageMenu, JobMenu, EmployeeMenu, BranchOfficeMenu, MapMenu, CompanyInfo, HeadQuartersMenu,
          TrucksMenu, AssignEmployeeMenu, SkillTreeMenu, ShowRoom, SettingsMenu, UsedTruckMenu, StoreScreen,
          BuilderMenu, None, LevelUpScreen, CompanyNameSelectionMenu, PlayerNameSelectionMenu, Spinner,
          TruckShowRoomMenuNew, HomeScreen, PayLoad, Permit, StorePopup, CityScreen, MultiplayerModeSelectionMenu,
          FollowusMenu, CustomMode, RemoveAds, LiveEventScreen)

} // namespace gameflow
