#pragma once
// What the interface sounds like.

namespace ui {

// As resources: "Sounds/Interface/CashCollect" for each SoundType, "Sounds/Buttons/Click" for each ButtonSoundType.
void RegisterInterfaceSounds();

// The two managers, with all of these. Once, at the start.
void CreateSoundManagers();

} // namespace ui
