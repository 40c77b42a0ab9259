#pragma once
// Theme: the look of the whole interface, and the functions that all screens are built with.
//
//   Image& card = ui::AddPanel(screen, "Job", ui::PanelKind::Card);
//   card.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {640, 420});
//   ui::AddText(card.GetObject(), "Chennai to Madurai", ui::TextKind::Heading);
//   ui::AddButton(card.GetObject(), "Take job", ui::ButtonKind::Primary).OnClicked.Add(this, &JobCard::Take);
//
// Lengths are units of the canvas, which is 1920 x 1080 of them large. Every function adds one child to `parent`; where
// that has a layout group the child takes its place there, else the caller places it.

#include "engine/ui/Controls.h"
#include "engine/ui/Layout.h"
#include "game/ui/Icons.h"

#include <optional>
#include <string>
#include <vector>

namespace ui {

// --- Colours ---

namespace colors {
using engine::Color;

inline constexpr Color ink = Color::FromHex(0x232B4D); // texts on paper
inline constexpr Color softInk = Color::FromHex(0x6B7394);
inline constexpr Color paper = Color::FromHex(0xFFFBF5); // cards
inline constexpr Color shadedPaper = Color::FromHex(0xF3ECE1);
inline constexpr Color night = Color::FromHex(0x1A2242); // what lies behind cards, and over the road
inline constexpr Color lightNight = Color::FromHex(0x34406F);
inline constexpr Color snow = Color::FromHex(0xFFFFFF); // texts on night
inline constexpr Color softSnow = Color::FromHex(0xB9C3E6);

inline constexpr Color sun = Color::FromHex(0xFFB422);   // what to do next, and money
inline constexpr Color leaf = Color::FromHex(0x2FBE74);  // done, on, well
inline constexpr Color sky = Color::FromHex(0x2F8CF0);   // something to know, and gems
inline constexpr Color berry = Color::FromHex(0xF04E58); // danger, and the company's buses

inline constexpr Color track = Color::FromHex(0xD3CABB); // of sliders and switches, on paper
} // namespace colors

// The same colour darker, or with more than 1 lighter.
engine::Color Shade(engine::Color color, float light);

// --- Measures ---

inline constexpr float smallGap = 12.0f;
inline constexpr float gap = 24.0f;
inline constexpr float largeGap = 48.0f;
inline constexpr float controlHeight = 88.0f; // what a thumb hits without looking
inline constexpr float rowHeight = 108.0f;

// --- Texts ---

// Display is for one large thing on a screen, Heading names a screen or card, Title a row. Number is for amounts. Only
// Body and Small texts wrap.
GAME_ENUM(TextKind, int, Display, Heading, Title, Body, Small, Number)

engine::TextStyle MakeTextStyle(TextKind kind);
engine::Label& AddText(engine::SceneObject& parent, std::string text, TextKind kind = TextKind::Body,
                       engine::Color color = colors::ink);
// For names that players write: tags stand there as they are.
engine::Label& ShowAsWritten(engine::Label& label);
engine::Image& AddIcon(engine::SceneObject& parent, Icon icon, float size, engine::Color color = colors::snow);

// --- Panels ---

// Window holds a whole screen or pop-up, Card one thing in it, Inset what can be filled in. Glass lies over the road.
GAME_ENUM(PanelKind, int, Window, Card, Inset, Glass)

engine::BoxStyle MakePanelStyle(PanelKind kind);
engine::Image& AddPanel(engine::SceneObject& parent, std::string name, PanelKind kind);
// The heading of a window with a stripe in the colours of the company's buses.
engine::Label& AddHeading(engine::SceneObject& parent, std::string text, engine::Color color = colors::ink);
// Children side by side, or one below the other. It takes its size from them unless it is given one.
engine::LinearLayout& AddRow(engine::SceneObject& parent, float spacing = gap);
engine::LinearLayout& AddColumn(engine::SceneObject& parent, float spacing = gap);
// Takes what is left of a row or column.
void AddSpace(engine::SceneObject& parent);
// The colour of a whole screen, fading downwards.
engine::Image& AddBackdrop(engine::SceneObject& parent);

// --- Controls ---

// One Primary a screen: what the player most likely wants. Quiet ones look like paper.
GAME_ENUM(ButtonKind, int, Primary, Good, Info, Danger, Quiet, Dark)

engine::Button& AddButton(engine::SceneObject& parent, std::string text, ButtonKind kind = ButtonKind::Primary,
                          std::optional<Icon> icon = {});
engine::Button& AddIconButton(engine::SceneObject& parent, Icon icon, ButtonKind kind = ButtonKind::Quiet,
                              float size = controlHeight);
engine::Toggle& AddToggle(engine::SceneObject& parent, bool isOn = false);
engine::Slider& AddSlider(engine::SceneObject& parent, float lowest, float highest, float value);
engine::Dropdown& AddDropdown(engine::SceneObject& parent, std::vector<std::string> options, int value = 0);
engine::InputField& AddInputField(engine::SceneObject& parent, std::string placeholder);

// --- What shows something ---

struct Counter {
    engine::SceneObject& object;
    engine::Label& amount;
    engine::Button* add; // none when nothing can be added
};

// Money, gems: an amount with its picture, and a button for more of it.
Counter AddCounter(engine::SceneObject& parent, Icon icon, std::string amount, bool canBeAdded = false);

// Returns what fills it: set its fill amount.
engine::Image& AddProgressBar(engine::SceneObject& parent, engine::Color color = colors::leaf, float share = 0.0f);

struct Gauge {
    engine::SceneObject& object;
    engine::Image& ring; // set its fill amount
    engine::Label& number;
    engine::Label& unit;
};

// Something that is read at a glance while driving: a ring that fills around a number.
Gauge AddGauge(engine::SceneObject& parent, std::string unit, float size = 152.0f);

struct ListRow {
    engine::SceneObject& object;
    engine::Label& title;
    engine::Label& details;   // inactive when there were none at first
    engine::SceneObject& end; // what is added here stands at its right end
};

ListRow AddListRow(engine::SceneObject& parent, std::optional<Icon> icon, std::string title, std::string details = {},
                   engine::Color iconColor = colors::sky);

// A few words on a spot of colour: "New", "Level 4".
engine::Label& AddBadge(engine::SceneObject& parent, std::string text, engine::Color color = colors::berry);

// A list that scrolls: add rows to what it returns.
engine::LinearLayout& AddList(engine::SceneObject& parent, std::string name, float spacing = smallGap);

} // namespace ui
