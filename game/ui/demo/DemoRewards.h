#pragma once
// The money of the demo's company, and what it is given.

#include "engine/core/Object.h"

namespace engine {
class SceneObject;
}

namespace ui {

class CanvasScreenControllerSO;

// What the company has at first, on the top bar.
void OpenWallet();

// They fly from `origin`, or from the middle of the screen.
void EarnCash(int amount, engine::Ref<engine::SceneObject> origin);

void ShowNewCity(CanvasScreenControllerSO& controller);
void ShowDailyReward(CanvasScreenControllerSO& controller);
void SpendGems(CanvasScreenControllerSO& controller);
// Keys have no counter on the bar: one slides in.
void FindKey(CanvasScreenControllerSO& controller);

} // namespace ui
