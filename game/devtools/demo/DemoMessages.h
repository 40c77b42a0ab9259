#pragma once
// What the features of the demo tell the player.

namespace ui {
class CanvasScreenControllerSO;
}

namespace devtools {

// Each time the next one of a ride.
void ShowNextObjective(ui::CanvasScreenControllerSO& controller);
void ShowToasts(ui::CanvasScreenControllerSO& controller);
void ShowPraise(ui::CanvasScreenControllerSO& controller);
void ShowLowFuel(ui::CanvasScreenControllerSO& controller);
void FadeToBlack(ui::CanvasScreenControllerSO& controller);

} // namespace devtools
