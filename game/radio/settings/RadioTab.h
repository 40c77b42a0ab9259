#pragma once
// The settings' tabs "Radio", where the player keeps his stations, and "Music", where he names the folder of his own.

namespace radio {

void AddRadioTabs(); // at start-up

} // namespace radio
