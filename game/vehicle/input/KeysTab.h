#pragma once
// What each key and each button of the gamepad does on the road, as a tab of the settings.

namespace vehicle {

void AddKeysTab(); // at start-up

} // namespace vehicle
