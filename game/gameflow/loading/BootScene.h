#pragma once
// BootScene: what the player sees first. It makes the scene loader, whose loading screen covers everything, has the
// company's yard built behind it, and goes on to the menu.

namespace gameflow {

void RegisterBootScene();

} // namespace gameflow
