#include "game/ui/focus/FocusSearch.h"

#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/maths/Maths.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "game/ui/buttons/CardButton.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/ride/Ticket.h"

#include <algorithm>
#include <cmath>
#include <compare>
#include <optional>

using namespace engine;

namespace ui {

namespace {

Rect GetPlace(const RectTransform& rect) {
    const auto corners = rect.GetWorldCorners();
    return {{corners[0].x, corners[0].y}, {corners[2].x, corners[2].y}};
}

Rect GetPlace(const Component& part) { return GetPlace(*part.GetComponent<RectTransform>()); }

Vector2 GetMiddle(const Rect& place) { return (place.min + place.max) * 0.5f; }

// Beyond the screen's edge nothing is covered, as where a menu comes in below a loading screen.
bool IsOnScreen(Vector2 pixel) { return Rect{{}, Window::GetSize()}.Contains(pixel); }

bool IsHit(Vector2 pixel, const SceneObject& target) {
    if (!IsOnScreen(pixel)) {
        return false;
    }
    const std::vector<PointerHit> hits = EventSystem::RaycastAll(pixel);
    return !hits.empty() && hits.front().object->IsChildOf(target);
}

// What of its content can be seen.
Rect GetView(const ScrollView& list) {
    return GetPlace(*list.content->GetObject().GetParent()->GetComponent<RectTransform>());
}

std::vector<Ref<Selectable>> FindControls(const Areas& areas) {
    std::vector<Ref<Selectable>> controls;
    for (const Ref<SceneObject>& area : areas) {
        for (const Ref<Selectable>& control : area->GetComponentsInChildren<Selectable>()) {
            if (std::ranges::find(controls, control) == controls.end() && IsWithinReach(*control)) {
                controls.push_back(control);
            }
        }
    }
    return controls;
}

// How far two lengths lie apart; 0 where they overlap.
float GetGap(float minA, float maxA, float minB, float maxB) { return std::max({minB - maxA, minA - maxB, 0.0f}); }

} // namespace

bool IsScrolledAway(const Selectable& control) {
    const Ref<ScrollView> list = control.GetComponentInParents<ScrollView>();
    return list && list->content && !GetView(*list).Contains(GetMiddle(GetPlace(control)));
}

bool IsWithinReach(const Selectable& control) {
    if (!control.IsActiveAndEnabled() || !control.IsInteractable() || dynamic_cast<const Scrollbar*>(&control)) {
        return false;
    }
    if (IsScrolledAway(control)) {
        const Ref<ScrollView> list = control.GetComponentInParents<ScrollView>();
        return control.GetObject().IsChildOf(list->content->GetObject()) &&
               IsHit(GetMiddle(GetView(*list)), list->GetObject());
    }
    return IsHit(GetMiddle(GetPlace(control)), control.GetObject());
}

// --- Where it begins ---

bool IsCover(const Selectable& control) {
    const Canvas* canvas = Canvas::FindOutermost(control.GetObject());
    return canvas &&
           control.GetComponent<RectTransform>()->GetSize().x >= canvas->GetComponent<RectTransform>()->GetSize().x;
}

bool IsWayOut(const Selectable& control) {
    const Ref<ButtonKey> keys = control.GetComponent<ButtonKey>();
    return keys && (keys->key == Key::Escape || keys->key == Key::None);
}

bool IsUnasked(const Selectable& control) {
    const Ref<FocusArea> area = control.GetComponentInParents<FocusArea>();
    return area && area->IsUnasked();
}

bool IsOverRoad(const Selectable& control) {
    const Ref<FocusArea> area = control.GetComponentInParents<FocusArea>();
    return area && area->IsOverRoad();
}

bool IsChosen(const Selectable& control) {
    const Ref<CardButton> card = control.GetComponent<CardButton>();
    const Ref<Ticket> ticket = control.GetComponent<Ticket>();
    return (card && card->IsSelected()) || (ticket && ticket->IsChosen());
}

Ref<Selectable> FindChosen(const Areas& areas) {
    const std::vector<Ref<Selectable>> controls = FindControls(areas);
    const auto chosen = std::ranges::find_if(controls, [](const auto& control) { return IsChosen(*control); });
    return chosen != controls.end() ? *chosen : nullptr;
}

bool IsOnlyChoice(const Areas& areas, const Selectable& control) {
    const auto isOther = [&](const Ref<Selectable>& other) { return other.Get() != &control && IsChosen(*other); };
    return IsChosen(control) && std::ranges::none_of(FindControls(areas), isOther);
}

static bool HasEnter(const Selectable& control) {
    const Ref<ButtonKey> keys = control.GetComponent<ButtonKey>();
    return keys && keys->key == Key::Enter;
}

Ref<Selectable> FindDeed(const Areas& areas) {
    const std::vector<Ref<Selectable>> controls = FindControls(areas);
    const auto deed = std::ranges::find_if(controls, [](const auto& control) { return HasEnter(*control); });
    return deed != controls.end() ? *deed : nullptr;
}

namespace {

// How gladly the ring begins there, the best first.
enum class Start {
    Enter,
    Chosen,
    Any,
    Cover,
    Price,
    OwnKey,
    PriceOnTheRoad
};

Start GetStart(const Selectable& control) {
    return GetCost(control)                    ? IsOverRoad(control) ? Start::PriceOnTheRoad : Start::Price
           : HasEnter(control)                 ? Start::Enter
           : control.GetComponent<ButtonKey>() ? Start::OwnKey
           : IsCover(control)                  ? Start::Cover
           : IsChosen(control)                 ? Start::Chosen
                                               : Start::Any;
}

// Of names side by side, the one that is chosen.
Ref<Selectable> GetChosenTab(const Ref<Selectable>& control) {
    const Ref<NamedTabs> tabs = control ? control->GetComponentInParents<NamedTabs>() : Ref<NamedTabs>();
    return tabs ? Ref<Selectable>(tabs->buttons[static_cast<std::size_t>(tabs->GetChosen())]) : control;
}

} // namespace

// The button that answers Enter while it can't be used, as the one of a wheel that turns: a second press on it does
// nothing, and would lead out on the only control that is left.
static Ref<Selectable> FindRestingDeed(const Areas& areas) {
    for (const Ref<SceneObject>& area : areas) {
        for (const Ref<ButtonKey>& keys : area->GetComponentsInChildren<ButtonKey>()) {
            const Ref<Selectable> control = keys->GetComponent<Selectable>();
            if (keys->key == Key::Enter && !control->IsSwitchedOn() &&
                IsHit(GetMiddle(GetPlace(*control)), keys->GetObject())) {
                return control;
            }
        }
    }
    return nullptr;
}

Ref<Selectable> FindAtWork(const Areas& areas) {
    for (const Ref<SceneObject>& area : areas) {
        if (area->GetComponent<FocusArea>()->IsUnasked() && HasOnlyWaysOut({area})) {
            if (const Ref<Selectable> deed = FindRestingDeed({area})) {
                return deed;
            }
        }
    }
    return nullptr;
}

Ref<Selectable> FindDeedOf(const Areas& areas, const Selectable& control) {
    const Ref<FocusArea> card = control.GetComponentInParents<FocusArea>();
    const Areas own = card ? Areas{&card->GetObject()} : Areas();
    const Ref<Selectable> deed = FindDeed(own);
    return deed || FindRestingDeed(own) ? deed : FindDeed(areas);
}

Ref<Selectable> FindFirstControl(const Areas& areas) {
    for (const Ref<SceneObject>& area : areas) {
        const Ref<Selectable> chosen = area->GetComponent<FocusArea>()->first;
        if (chosen && IsWithinReach(*chosen)) {
            return chosen;
        }
    }
    Ref<Selectable> first;
    Start firstStart = Start::PriceOnTheRoad;
    Vector2 firstPlace;
    for (const Ref<Selectable>& control : FindControls(areas)) {
        const Start start = GetStart(*control);
        const Vector2 place = GetMiddle(GetPlace(*control));
        const bool isBefore =
            place.y > firstPlace.y + 1.0f || (place.y > firstPlace.y - 1.0f && place.x < firstPlace.x);
        if (!first || start < firstStart || (start == firstStart && isBefore)) {
            first = control;
            firstStart = start;
            firstPlace = place;
        }
    }
    const Ref<Selectable> resting = first && IsWayOut(*first) ? FindRestingDeed(areas) : nullptr;
    const bool isPrice = resting && GetStart(*resting) == Start::PriceOnTheRoad; // that he can't pay
    return resting && !isPrice ? resting : GetChosenTab(first);
}

Vector2 GetMiddle(const Selectable& control) { return GetMiddle(GetPlace(control)); }

Ref<Selectable> FindNearest(const Areas& areas, Vector2 from, bool isFilm) {
    Ref<Selectable> nearest;
    float least = infinity;
    for (const Ref<Selectable>& control : FindControls(areas)) {
        const float distance = Distance(GetMiddle(*control), from);
        const bool isLikely = isFilm ? ShowsFilm(*control) : GetStart(*control) <= Start::Any;
        if (distance < least && isLikely && !IsScrolledAway(*control)) {
            nearest = control;
            least = distance;
        }
    }
    return nearest;
}

bool IsAtItsEnd(const Selectable& control) {
    return !control.IsSwitchedOn() && control.IsActiveAndEnabled() && !HasEnter(control) &&
           IsHit(GetMiddle(control), control.GetObject()) &&
           FindNearest({control.GetObject().GetParent()}, GetMiddle(control));
}

bool HasOneWayOn(const Areas& areas) {
    std::vector<Ref<Selectable>> ways = FindControls(areas);
    std::erase_if(ways, [](const Ref<Selectable>& control) { return IsWayOut(*control); });
    if (ways.size() > 1) { // the whole screen leads where its button does
        std::erase_if(ways, [](const Ref<Selectable>& control) { return IsCover(*control); });
    }
    return ways.size() == 1 && !GetCost(*ways.front());
}

bool HasOnlyWaysOut(const Areas& areas) {
    return std::ranges::all_of(FindControls(areas), [](const Ref<Selectable>& way) { return IsWayOut(*way); });
}

// Of a column in which both stand, the line with the control; none when they share none.
static Ref<RectTransform> FindOtherLine(const Selectable& control, const Selectable& from) {
    const SceneObject* line = &control.GetObject();
    while (line->GetParent() && !from.GetObject().IsChildOf(*line->GetParent())) {
        line = line->GetParent();
    }
    const Ref<LinearLayout> column = line->GetParent() ? line->GetParent()->GetComponent<LinearLayout>() : nullptr;
    return column && column->isVertical ? line->GetComponent<RectTransform>() : nullptr;
}

// How far one lies beyond the other that way.
static float GetAhead(const Selectable& from, const Selectable& control, Vector2 direction) {
    const Vector2 way = GetMiddle(control) - GetMiddle(from);
    return way.x * direction.x + way.y * direction.y;
}

static bool IsAlong(const Ref<ScrollView>& list, Vector2 direction) {
    return list && (direction.x != 0.0f ? list->isHorizontal : list->isVertical);
}

bool ShowsFilm(const Selectable& control) {
    const std::optional<Cost> cost = GetCost(control);
    return cost && cost->IsFilm();
}

std::string GetWords(const Selectable& control) {
    std::string words;
    for (const Ref<Label>& label : control.GetObject().GetComponentsInChildren<Label>()) {
        words += label->GetComponentInParents<KeyCap>() ? "" : label->GetText() + " ";
    }
    return words;
}

// Beside an advertisement, in the same row, what is meant, but not a price: he sees the film below him.
static Ref<Selectable> FindBeside(const std::vector<Ref<Selectable>>& controls, const Selectable& film,
                                  const Selectable& from) {
    const auto isBeside = [&](const Ref<Selectable>& control) {
        return control.Get() != &from && control->GetObject().GetParent() == film.GetObject().GetParent() &&
               std::abs(GetMiddle(*control).y - GetMiddle(film).y) < 1.0f && !GetCost(*control);
    };
    const auto beside = std::ranges::find_if(controls, isBeside);
    return beside != controls.end() ? *beside : nullptr;
}

// Whoever comes to a list, or to tabs, from their side comes to what is chosen there; and who leaves a list by its
// side, to what the page is for.
static Ref<Selectable> FindEntrance(const std::vector<Ref<Selectable>>& controls, const Ref<Selectable>& nearest,
                                    const Selectable& from, Vector2 direction) {
    if (direction.y != 0.0f && nearest->GetComponentInParents<NamedTabs>() != from.GetComponentInParents<NamedTabs>()) {
        return GetChosenTab(nearest);
    }
    if (direction.y != 0.0f && ShowsFilm(*nearest)) {
        const Ref<Selectable> beside = FindBeside(controls, *nearest, from);
        return beside ? beside : nearest;
    }
    const Ref<ScrollView> list = nearest->GetComponentInParents<ScrollView>();
    const Ref<ScrollView> lastList = from.GetComponentInParents<ScrollView>();
    if (list == lastList || IsAlong(list ? list : lastList, direction)) {
        return nearest;
    }
    const auto isMeant = [&](const Ref<Selectable>& control) {
        return list ? IsChosen(*control) && control->GetComponentInParents<ScrollView>() == list
                    : HasEnter(*control) && GetAhead(from, *control, direction) > 1.0f;
    };
    const auto meant = std::ranges::find_if(controls, isMeant);
    return meant != controls.end() ? *meant : nearest;
}

// The largest part of the page that holds one and not the other, as a paper with all that stands on it.
static Rect GetPlaceWithout(const Selectable& control, const Selectable& other) {
    const SceneObject* part = &control.GetObject();
    while (part->GetParent() && !other.GetObject().IsChildOf(*part->GetParent())) {
        part = part->GetParent();
    }
    return GetPlace(*part->GetComponent<RectTransform>());
}

static bool StandBesideEachOther(const Selectable& from, const Selectable& control) {
    const Rect place = GetPlaceWithout(from, control);
    const Rect other = GetPlaceWithout(control, from);
    return GetGap(place.min.y, place.max.y, other.min.y, other.max.y) <= 0.0f;
}

namespace {

// To another control; the least is the next one that way.
struct Way {
    bool leavesList; // all of a list comes before what lies beyond it,
    bool isAside;    // what lies straight ahead before what doesn't,
    bool isBeside;   // and what lies beyond the edge before what only reaches further
    float length;    // pixels

    auto operator<=>(const Way&) const = default;
};

// None to what another direction leads to. `isAlone` in its row: what lies beyond its edge may be higher or lower.
std::optional<Way> FindWay(const Selectable& from, const Selectable& control, Vector2 direction, bool isAlone) {
    constexpr float strayCost = 3.0f, offCentreCost = 0.2f; // of a pixel to the side, in pixels ahead
    constexpr float laterCost = 2.0f;                       // of two below that are as far away, the left one is meant
    const float ahead = GetAhead(from, control, direction);
    const Ref<ScrollView> list = from.GetComponentInParents<ScrollView>();
    const bool isInSameList = control.GetComponentInParents<ScrollView>() == list;
    if (ahead <= 1.0f || (!isInSameList && IsScrolledAway(control))) {
        return std::nullopt;
    }
    const Rect start = GetPlace(from), place = GetPlace(control);
    const bool isSideways = direction.x != 0.0f;
    const auto getGapAside = [&](const Rect& other) {
        return isSideways ? GetGap(start.min.y, start.max.y, other.min.y, other.max.y)
                          : GetGap(start.min.x, start.max.x, other.min.x, other.max.x);
    };
    const Vector2 halves = (place.GetSize() + start.GetSize()) * 0.5f;
    const bool isBeside = ahead < (isSideways ? halves.x : halves.y) - 1.0f;
    const Ref<RectTransform> line = FindOtherLine(control, from);
    const bool isElsewhere =
        line || control.GetComponentInParents<FocusArea>() != from.GetComponentInParents<FocusArea>();
    // Beyond that another row is meant, which lies above or below; but a column may be longer than what stands beside
    // it.
    const Ref<ScrollView> either = list ? list : control.GetComponentInParents<ScrollView>();
    const bool isInRow = (isInSameList || IsAlong(either, direction)) && !StandBesideEachOther(from, control);
    const float farthestRow = isInRow ? start.GetSize().y * 0.5f : infinity;
    const float reach = isAlone && !isBeside                      ? infinity
                        : isBeside || (isSideways && isElsewhere) ? 0.0f
                        : isSideways                              ? std::min(ahead, farthestRow)
                                                                  : infinity;
    if (getGapAside(place) > reach) {
        return std::nullopt;
    }
    // A line lies straight below wherever its control stands in it.
    const float aside = getGapAside(!isSideways && line ? GetPlace(*line) : place);
    const Vector2 way = GetMiddle(place) - GetMiddle(start);
    const float offCentre = std::abs(isSideways ? way.y : way.x);
    const bool isLater = !isSideways && way.x > 1.0f;
    return Way{IsAlong(list, direction) && !isInSameList, aside > 0.0f, isBeside,
               ahead + strayCost * aside + offCentreCost * offCentre + (isLater ? laterCost : 0.0f)};
}

Ref<Selectable> FindNext(const std::vector<Ref<Selectable>>& controls, const Selectable& from, Vector2 direction,
                         bool isAlone = false) {
    Ref<Selectable> nearest;
    std::optional<Way> shortest;
    for (const Ref<Selectable>& control : controls) {
        const std::optional<Way> way = FindWay(from, *control, direction, isAlone);
        if (way && (!shortest || *way < *shortest)) {
            nearest = control;
            shortest = way;
        }
    }
    return nearest;
}

} // namespace

// What is alone in its row leads to the rest of its page all the same, but by such a detour to no price and not out.
Ref<Selectable> FindNeighbour(const Areas& areas, const Selectable& from, Vector2 direction) {
    std::vector<Ref<Selectable>> controls = FindControls(areas);
    std::erase_if(controls, [](const Ref<Selectable>& control) { return IsCover(*control); }); // no ring is seen there
    Ref<Selectable> nearest = FindNext(controls, from, direction);
    if (!nearest && direction.x != 0.0f && !FindNext(controls, from, -direction)) {
        const Ref<FocusArea> page = from.GetComponentInParents<FocusArea>();
        std::erase_if(controls, [&page](const Ref<Selectable>& control) {
            return control->GetComponentInParents<FocusArea>() != page || IsWayOut(*control) || GetCost(*control);
        });
        nearest = FindNext(controls, from, direction, true);
    }
    return nearest ? FindEntrance(controls, nearest, from, direction) : nullptr;
}

Ref<Selectable> FindOutermost(const Areas& areas, Vector2 direction) {
    Ref<Selectable> outermost;
    for (const Ref<Selectable>& control : FindControls(areas)) {
        if (!IsWayOut(*control) && (!outermost || GetAhead(*outermost, *control, direction) > 0.0f)) {
            outermost = control;
        }
    }
    return outermost;
}

// All of the row that it stands in, if the list can show that much.
static Rect GetRowPlace(const Selectable& control, const SceneObject& content, Vector2 view) {
    const SceneObject* row = &control.GetObject();
    while (row->GetParent() && row->GetParent() != &content) {
        row = row->GetParent();
    }
    const Rect place = GetPlace(*row->GetComponent<RectTransform>());
    return place.GetSize().x <= view.x && place.GetSize().y <= view.y ? place : GetPlace(control);
}

void ScrollTo(const Selectable& control) {
    constexpr float margin = 0.25f; // of the control's height, to what lies beyond it
    const Ref<ScrollView> list = control.GetComponentInParents<ScrollView>();
    if (!list || !list->content || !control.GetObject().IsChildOf(list->content->GetObject())) {
        return;
    }
    const Rect view = GetView(*list);
    const Rect content = GetPlace(*list->content);
    const Rect place = GetRowPlace(control, list->content->GetObject(), view.GetSize());
    const Vector2 room = GetPlace(control).GetSize() * margin;
    const Vector2 hidden = content.GetSize() - view.GetSize();
    Vector2 position = list->GetNormalizedPosition();
    const float right =
        std::max(place.max.x + room.x - view.max.x, 0.0f) - std::max(view.min.x - place.min.x + room.x, 0.0f);
    const float up =
        std::max(place.max.y + room.y - view.max.y, 0.0f) - std::max(view.min.y - place.min.y + room.y, 0.0f);
    position.x += hidden.x > 0.0f ? right / hidden.x : 0.0f;
    position.y += hidden.y > 0.0f ? up / hidden.y : 0.0f;
    list->StopMovement();
    list->SetNormalizedPosition({Clamp01(position.x), Clamp01(position.y)});
}

} // namespace ui
