#pragma once

namespace menus {

// What waits for the player on the screens of daily rewards, prize wheel, store and drivers. Whenever the home screen
// opens.
void RefreshGiftBadges();

} // namespace menus
