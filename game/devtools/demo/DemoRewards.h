#pragma once
// The money of the demo's company, and what it is given.

#include "engine/core/Object.h"

namespace engine {
class SceneObject;
}

namespace ui {
class CanvasScreenControllerSO;
}

namespace devtools {

// What the company has at first, on the top bar.
void OpenWallet();

// They fly from `origin`, or from the middle of the screen.
void EarnCash(int amount, engine::Ref<engine::SceneObject> origin);

void ShowNewCity(ui::CanvasScreenControllerSO& controller);
void ShowDailyReward(ui::CanvasScreenControllerSO& controller);
void SpendGems(ui::CanvasScreenControllerSO& controller);
// Keys have no counter on the bar: one slides in.
void FindKey(ui::CanvasScreenControllerSO& controller);

} // namespace devtools
