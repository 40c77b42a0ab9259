#pragma once
// What the features of the demo tell the player.

namespace ui {

class CanvasScreenControllerSO;

// Each time the next one of a ride.
void ShowNextObjective(CanvasScreenControllerSO& controller);
void ShowToasts(CanvasScreenControllerSO& controller);
void ShowPraise(CanvasScreenControllerSO& controller);
void ShowLowFuel(CanvasScreenControllerSO& controller);
void FadeToBlack(CanvasScreenControllerSO& controller);

} // namespace ui
