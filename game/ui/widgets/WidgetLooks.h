#pragma once
// What bars, pips and locks look like. As everything of the theme, each function adds one child to `parent`.

#include "game/ui/Theme.h"
#include "game/ui/widgets/AnimatedBars.h"
#include "game/ui/widgets/PlayerLevelLock.h"
#include "game/ui/widgets/SegmentBars.h"
#include "game/ui/widgets/Texts.h"

namespace ui {

AnimatedFillBar& AddAnimatedBar(engine::SceneObject& parent, engine::Color color = colors::leaf);
// Red when it is nearly empty, green when it is full.
AnimatedUIColoredFillBar& AddConditionBar(engine::SceneObject& parent);
// One piece for each part of a way.
MultiImageFillBar& AddPieceBar(engine::SceneObject& parent, int pieces, engine::Color color = colors::sky);
// Call Initialize to show a level.
LevelBarUI& AddLevelPips(engine::SceneObject& parent, float size = 40.0f);
// Two large digits on a dark disc, as at a traffic light.
TwoDigitNumberText& AddCountdown(engine::SceneObject& parent, engine::Color color = colors::berry);

// Covers `parent`, as the picture on a card; hidden until it is initialized with something that is locked.
PlayerLevelLockUI& AddLevelLock(engine::SceneObject& parent);

// Black, along the top or the foot of the screen, as films have them.
engine::RectTransform& AddFilmBar(engine::SceneObject& screen, bool isTop, float height);

// Writes in the middle instead of on the left.
void CenterText(engine::Label& label);

} // namespace ui
