#include "game/ui/focus/FocusWays.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "game/ui/PressedLook.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/focus/TurnedControls.h"

#include <algorithm>
#include <array>
#include <utility>

using namespace engine;

namespace ui {

namespace {

constexpr std::array<std::pair<const char*, Vector2>, 4> directions{
    {{"up", {0, 1}}, {"down", {0, -1}}, {"left", {-1, 0}}, {"right", {1, 0}}}};

// Lists follow the ring, and are afterwards where they were.
class ScrolledLists {
public:
    ScrolledLists() {
        for (const Ref<ScrollView>& list : Scenes::FindAll<ScrollView>()) {
            _places.emplace_back(list, list->GetNormalizedPosition());
        }
    }
    ~ScrolledLists() {
        for (const auto& [list, place] : _places) {
            list->SetNormalizedPosition(place);
        }
    }
    ScrolledLists(const ScrolledLists&) = delete;
    ScrolledLists& operator=(const ScrolledLists&) = delete;

private:
    std::vector<std::pair<Ref<ScrollView>, Vector2>> _places;
};

std::string GetName(const Selectable& control) {
    for (const Ref<Label>& label : control.GetObject().GetComponentsInChildren<Label>()) {
        if (const std::string text(Trim(label->GetLayout().plainText)); !text.empty()) {
            return Join(Split(text, '\n'), " ");
        }
    }
    return control.GetObject().GetName();
}

Ref<Selectable> FindNext(const Selectable& control, Vector2 direction) {
    const bool isTurned = direction.x != 0.0f && IsTurnedByArrows(control);
    return isTurned ? nullptr : FocusArea::FindNext(control, direction);
}

// From where the ring begins, everything that it gets to.
std::vector<Ref<Selectable>> FollowAllWays() {
    std::vector<Ref<Selectable>> reached;
    if (const Ref<Selectable> first = FindFirstControl(FocusArea::FindOpen())) {
        reached.push_back(first);
    }
    for (std::size_t i = 0; i < reached.size(); ++i) {
        ScrollTo(*reached[i]);
        for (const auto& [name, direction] : directions) {
            const Ref<Selectable> next = FindNext(*reached[i], direction);
            if (next && std::ranges::find(reached, next) == reached.end()) {
                reached.push_back(next);
            }
        }
    }
    return reached;
}

std::string CheckFocus(const std::vector<std::string>&) {
    const std::vector<std::string> lost = FindOutOfFocus();
    return lost.empty() ? "keys reach everything" : Join(lost, "\n");
}

std::string ListWays(const std::vector<std::string>&) {
    const ScrolledLists lists;
    const Ref<Selectable> focus = FocusArea::GetFocus();
    std::string list = "The ring " + (focus ? "lies on " + GetName(*focus) : "isn't there");
    for (const Ref<Selectable>& control : FollowAllWays()) {
        ScrollTo(*control);
        list += "\n" + GetName(*control) + ":";
        for (const auto& [name, direction] : directions) {
            if (const Ref<Selectable> next = FindNext(*control, direction)) {
                list += Format(" {0} {1};", name, GetName(*next));
            }
        }
    }
    return list;
}

// It would be paid at the first press, also by whoever only goes through the menu.
bool OnlyWritesPrice(const Selectable& control) {
    const std::string words = GetWords(control);
    const auto isWritten = [&](Icon picture) {
        return IsTaken(picture) && words.find(Format("<sprite name={0}>", ToText(picture))) != std::string::npos;
    };
    const Ref<Price> price = control.GetComponent<Price>();
    return control.GetComponent<PressedLook>() && !(price && price->cost) &&
           std::ranges::any_of(EnumValues<Icon>(), isWritten);
}

} // namespace

std::vector<std::string> FindOutOfFocus() {
    const ScrolledLists lists;
    const std::vector<Ref<Selectable>> reached = FollowAllWays();
    std::vector<std::string> lost;
    for (const Ref<Selectable>& control : Scenes::FindAll<Selectable>()) {
        const Canvas* canvas = Canvas::FindOutermost(control->GetObject());
        if (canvas && canvas->kind == CanvasKind::Screen && !IsCover(*control) && IsWithinReach(*control) &&
            std::ranges::find(reached, control) == reached.end()) {
            lost.push_back(Format("no arrow leads to \"{0}\"", GetName(*control)));
        }
        if (OnlyWritesPrice(*control)) {
            lost.push_back(Format("\"{0}\" only writes what it takes: see SetOffer", GetName(*control)));
        }
    }
    return lost;
}

void AddFocusCommands() {
    Console::Add("focus.check", "lists what arrows and cross don't reach on the screen", &CheckFocus);
    Console::Add("focus.ways", "says where the ring is, and where arrows and cross lead from each control", &ListWays);
}

} // namespace ui
