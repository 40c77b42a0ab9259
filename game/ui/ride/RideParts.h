#pragma once
// What the screens of a ride are made of, on top of the theme: loading, job board, driving, end. As everything there,
// each function adds one child to `parent`.
//
//   RouteLine& way = ui::AddRouteLine(card, 700.0f);
//   way.SetStops({0.0f, 0.6f, 1.0f});
//   way.SetShare(0.25f);                          // whenever the bus has come further

#include "game/ui/Theme.h"
#include "game/ui/ride/Amounts.h"
#include "game/ui/ride/BusPicture.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/ride/NeedleGauge.h"
#include "game/ui/ride/RouteLine.h"
#include "game/ui/ride/SpeedSign.h"
#include "game/ui/ride/Ticket.h"

namespace ui {

// --- Texts ---

// One line in a size of its own.
engine::Label& AddLine(engine::SceneObject& parent, std::string text, float size, engine::Color color,
                       bool isBold = true, engine::HorizontalAlignment side = engine::HorizontalAlignment::Left);
// Takes what is left of a row. Long names shrink there, if need be to two lines of half the size, then end in dots.
engine::Label& FillRow(engine::Label& label);
// A picture and a few words: "342 km".
engine::Label& AddFact(engine::SceneObject& parent, Icon icon, std::string text, engine::Color iconColor,
                       engine::Color textColor, float size);

// --- Room ---

// Gives a child of a row or column its size.
void FixSize(engine::Component& part, engine::Vector2 size);
void FixHeight(engine::Component& part, float height);
// Where a row is too narrow for its buttons, their words shrink. Equal ones are as wide as each other, too, whatever
// stands on them.
void FitIntoRow(engine::Button& button, bool isEqual = false);
// Glass over the road with its content in a row or a column; it takes its size from that.
engine::LinearLayout& AddGlass(engine::SceneObject& parent, std::string name, bool isVertical, float spacing,
                               engine::Vector4 padding);

} // namespace ui
