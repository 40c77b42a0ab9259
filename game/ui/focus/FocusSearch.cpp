#include "game/ui/focus/FocusSearch.h"

#include "engine/input/Input.h"
#include "engine/maths/Maths.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/ScrollView.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/ButtonKey.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

namespace ui {

namespace {

Rect GetPlace(const RectTransform& rect) {
    const auto corners = rect.GetWorldCorners();
    return {{corners[0].x, corners[0].y}, {corners[2].x, corners[2].y}};
}

Rect GetPlace(const Component& part) { return GetPlace(*part.GetComponent<RectTransform>()); }

Vector2 GetMiddle(const Rect& place) { return (place.min + place.max) * 0.5f; }

bool IsHit(Vector2 pixel, const SceneObject& target) {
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

bool IsWithinReach(const Selectable& control) {
    if (!control.IsActiveAndEnabled() || !control.IsInteractable() || dynamic_cast<const Scrollbar*>(&control)) {
        return false;
    }
    const Vector2 middle = GetMiddle(GetPlace(control));
    const Ref<ScrollView> list = control.GetComponentInParents<ScrollView>();
    if (list && list->content && !GetView(*list).Contains(middle)) {
        return control.GetObject().IsChildOf(list->content->GetObject()) &&
               IsHit(GetMiddle(GetView(*list)), list->GetObject());
    }
    return IsHit(middle, control.GetObject());
}

Ref<Selectable> FindFirstControl(const Areas& areas) {
    for (const Ref<SceneObject>& area : areas) {
        const Ref<Selectable> chosen = area->GetComponent<FocusArea>()->first;
        if (chosen && IsWithinReach(*chosen)) {
            return chosen;
        }
    }
    Ref<Selectable> first;
    Vector2 firstPlace;
    for (const Ref<Selectable>& control : FindControls(areas)) {
        const Ref<ButtonKey> key = control->GetComponent<ButtonKey>();
        if (key && key->key == Key::Enter) {
            return control;
        }
        const Vector2 place = GetMiddle(GetPlace(*control));
        const bool isBefore =
            place.y > firstPlace.y + 1.0f || (place.y > firstPlace.y - 1.0f && place.x < firstPlace.x);
        if (!key && (!first || isBefore)) {
            first = control;
            firstPlace = place;
        }
    }
    return first;
}

Ref<Selectable> FindNeighbour(const Areas& areas, const Selectable& from, Vector2 direction) {
    constexpr float strayCost = 3.0f; // of a pixel to the side, in pixels ahead
    const Rect start = GetPlace(from);
    const bool isSideways = direction.x != 0.0f;
    Ref<Selectable> nearest;
    std::pair<bool, float> least{true, infinity}; // what lies beyond the edge comes before what only reaches further
    for (const Ref<Selectable>& control : FindControls(areas)) {
        const Rect place = GetPlace(*control);
        const Vector2 way = GetMiddle(place) - GetMiddle(start);
        const float ahead = way.x * direction.x + way.y * direction.y;
        if (control.Get() == &from || ahead <= 1.0f) {
            continue;
        }
        const Vector2 halves = (place.GetSize() + start.GetSize()) * 0.5f;
        const bool isBeside = isSideways && ahead < halves.x - 1.0f;
        const float aside = isSideways ? GetGap(start.min.y, start.max.y, place.min.y, place.max.y)
                                       : GetGap(start.min.x, start.max.x, place.min.x, place.max.x);
        const float offCentre = std::abs(isSideways ? way.y : way.x);
        const std::pair cost{isBeside, ahead + strayCost * aside + 0.2f * offCentre};
        if (cost < least) {
            least = cost;
            nearest = control;
        }
    }
    return nearest;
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
