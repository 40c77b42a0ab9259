#include "engine/ui/EventSystem.h"

#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/scene/Lifecycle.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Mask.h"

#include <algorithm>
#include <map>

namespace engine {

namespace {

using Handler = void (*Callbacks::*)(Component&, PointerEvent&);

// A finger, from when it comes down until it is lifted.
struct Pointer {
    PointerEvent event;
    Ref<SceneObject> touched;   // the topmost object under the finger
    Ref<SceneObject> clickable; // gets the click, if the finger is lifted over it
    Ref<SceneObject> draggable;
    std::vector<Ref<SceneObject>> entered; // the touched object and all above, nearest first
};

std::map<int, Pointer> pointers; // by their touch

// --- Finding what lies under a finger ---

// Goes down a canvas and collects what the ray hits, in the order of drawing.
struct Raycast {
    Ray ray;
    std::vector<PointerHit> hits;

    void Visit(const SceneObject& object, GroupState above, bool takesPointers) {
        if (!object.IsActive() || object.IsBeingDestroyed()) {
            return;
        }
        if (const Ref<Canvas> canvas = object.GetComponent<Canvas>()) {
            takesPointers = canvas->IsEnabled() && canvas->takesPointers;
        }
        const GroupState state = above.With(object);
        if (!state.blocksPointers && IsClosedBelow(object)) {
            return;
        }
        const Ref<RectTransform> rect = object.GetComponent<RectTransform>();
        if (takesPointers && state.blocksPointers && rect && IsHit(*rect)) {
            hits.push_back({const_cast<SceneObject*>(&object), object.GetLayer()});
        }
        if (rect && IsMaskedOut(*rect)) {
            return;
        }
        for (const SceneObject* child : object.GetChildren()) {
            Visit(*child, state, takesPointers);
        }
    }

    static bool IsClosedBelow(const SceneObject& object) {
        const Ref<CanvasGroup> group = object.GetComponent<CanvasGroup>();
        return group && group->IsEnabled() && !group->HasIndependentGroupBelow();
    }

    bool IsHit(const RectTransform& rect) const {
        const Ref<Graphic> graphic = rect.GetComponent<Graphic>();
        Vector2 local;
        return graphic && graphic->IsEnabled() && graphic->takesPointers && rect.RayToLocal(ray, local) &&
               rect.GetRect().Contains(local) && graphic->Covers(local);
    }

    bool IsMaskedOut(const RectTransform& rect) const {
        const Ref<Mask> mask = rect.GetComponent<Mask>();
        Vector2 local;
        return mask && mask->IsEnabled() &&
               (rect.RayToLocal(ray, local) && mask->GetArea().Contains(local)) == mask->isInverted;
    }
};

Ref<SceneObject> FindTopmost(Vector2 pixel) {
    const std::vector<PointerHit> hits = EventSystem::RaycastAll(pixel);
    return hits.empty() ? nullptr : hits.front().object;
}

// --- Handing events over ---

// The first object from here upwards that has a component for this event.
Ref<SceneObject> FindHandler(Ref<SceneObject> from, Handler handler) {
    for (SceneObject* object = from.Get(); object; object = object->GetParent()) {
        for (const auto& component : object->GetAllComponents()) {
            if (component->GetType().callbacks.*handler && component->IsActiveAndEnabled()) {
                return object;
            }
        }
    }
    return nullptr;
}

void Send(Ref<SceneObject> target, PointerEvent& event, const char* name, Handler handler) {
    if (target) {
        event.isUsed = false;
        Lifecycle::Send(*target, name, handler, event);
    }
}

#define SEND(target, event, name) Send(target, event, #name, &Callbacks::name)

void Enter(Pointer& pointer, Ref<SceneObject> touched) {
    if (touched == pointer.touched && touched) {
        return;
    }
    pointer.touched = touched;
    std::vector<Ref<SceneObject>> entered;
    for (SceneObject* object = touched.Get(); object; object = object->GetParent()) {
        entered.emplace_back(object);
    }
    const std::vector<Ref<SceneObject>> before = std::exchange(pointer.entered, entered);
    for (const Ref<SceneObject>& object : before) {
        if (std::ranges::find(entered, object) == entered.end()) {
            SEND(object, pointer.event, WhenPointerLeft);
        }
    }
    for (const Ref<SceneObject>& object : entered) {
        if (std::ranges::find(before, object) == before.end()) {
            SEND(object, pointer.event, WhenPointerEntered);
        }
    }
}

void Press(Pointer& pointer) {
    const Ref<SceneObject> touched = FindTopmost(pointer.event.position);
    Enter(pointer, touched);
    pointer.clickable = FindHandler(touched, &Callbacks::WhenPointerClicked);
    pointer.draggable = FindHandler(touched, &Callbacks::WhenDragged);
    const Ref<SceneObject> pressed = FindHandler(touched, &Callbacks::WhenPointerDown);
    pointer.event.pressedObject = pressed ? pressed : pointer.clickable;
    SEND(pressed, pointer.event, WhenPointerDown);
}

void EndPress(Pointer& pointer) {
    const Ref<SceneObject> pressed = std::exchange(pointer.event.pressedObject, nullptr);
    SEND(pressed, pointer.event, WhenPointerUp);
}

void Drag(Pointer& pointer) {
    PointerEvent& event = pointer.event;
    if (!pointer.draggable) {
        return;
    }
    if (!event.isDragging) {
        const bool isOfAnother = event.pressedObject && event.pressedObject != pointer.draggable;
        const float threshold = isOfAnother ? EventSystem::dragThreshold * Window::GetSize().y : 0.0f;
        if (Distance(event.position, event.pressPosition) <= threshold) {
            return;
        }
        event.isDragging = true;
        SEND(pointer.draggable, event, WhenDragStarted);
        if (isOfAnother) {
            EndPress(pointer);
            pointer.clickable = nullptr;
        }
    }
    SEND(pointer.draggable, event, WhenDragged);
}

struct Click {
    Ref<SceneObject> object;
    Vector2 position;
    double time = -infinity;
};

Click lastClick;
double heldBackUntil = -infinity; // unscaled time

// Whether it is the second half of a double tap whose first half has brought something else to this place.
bool IsForWhatHasGone(Vector2 position) {
    constexpr double haste = 0.4;     // seconds
    constexpr float sameSpot = 0.05f; // of the screen's height
    return Time::GetUnscaledNow() - lastClick.time < haste &&
           Distance(position, lastClick.position) < sameSpot * Window::GetSize().y &&
           FindHandler(FindTopmost(lastClick.position), &Callbacks::WhenPointerClicked) != lastClick.object;
}

void Release(Pointer& pointer, bool mayClick) {
    const Ref<SceneObject> clicked = FindHandler(pointer.touched, &Callbacks::WhenPointerClicked);
    PointerEvent& event = pointer.event;
    EndPress(pointer);
    if (mayClick && clicked && clicked == pointer.clickable && !IsForWhatHasGone(event.position)) {
        lastClick = {clicked, event.position, Time::GetUnscaledNow()};
        SEND(clicked, event, WhenPointerClicked);
    }
    if (event.isDragging) {
        SEND(pointer.draggable, event, WhenDragEnded);
        event.isDragging = false;
    }
    Enter(pointer, nullptr);
}

void Follow(const Touch& touch) {
    if (touch.phase == TouchPhase::Began) {
        Pointer& pointer = pointers[touch.id] = Pointer();
        pointer.event.pointerId = touch.id;
        pointer.event.position = touch.position;
        pointer.event.pressPosition = touch.position;
        Press(pointer);
        return;
    }
    const auto known = pointers.find(touch.id);
    if (known == pointers.end()) {
        return; // it came down while the interface took no pointers
    }
    Pointer& pointer = known->second;
    pointer.event.position = touch.position;
    pointer.event.delta = touch.delta;
    const bool hasMoved = touch.delta.SquareLength() > 0.0f;
    const bool isLifted = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
    if (hasMoved || isLifted) {
        Enter(pointer, FindTopmost(touch.position));
    }
    if (hasMoved) {
        Drag(pointer);
    }
    if (isLifted) {
        Release(pointer, touch.phase == TouchPhase::Ended);
        pointers.erase(touch.id);
    }
}

void Scroll() {
    const float notches = Input::GetMouseWheel();
    if (notches != 0.0f) {
        PointerEvent event;
        event.position = Input::GetMousePosition();
        event.scroll = {0.0f, notches};
        SEND(FindHandler(FindTopmost(event.position), &Callbacks::WhenScrolled), event, WhenScrolled);
    }
}

} // namespace

std::vector<PointerHit> EventSystem::RaycastAll(Vector2 pixel) {
    std::vector<PointerHit> hits;
    for (const Ref<Canvas>& canvas : Canvas::GetAll()) {
        const std::optional<Ray> ray = canvas->IsOutermost() ? canvas->GetRayThrough(pixel) : std::nullopt;
        if (ray) {
            Raycast raycast{*ray, std::move(hits)};
            raycast.Visit(canvas->GetObject(), GroupState::At(canvas->GetObject()), true);
            hits = std::move(raycast.hits);
        }
    }
    std::ranges::reverse(hits);
    return hits;
}

void EventSystem::Tap(SceneObject& object) {
    const Ref<SceneObject> target = &object;
    PointerEvent event;
    event.pressedObject = target;
    if (const Ref<RectTransform> rect = object.GetComponent<RectTransform>()) {
        const auto corners = rect->GetWorldCorners();
        event.position = event.pressPosition = {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
    }
    SEND(target, event, WhenPointerDown);
    SEND(target, event, WhenPointerUp);
    SEND(target, event, WhenPointerClicked);
}

void EventSystem::HoldBack(double seconds) { heldBackUntil = Time::GetUnscaledNow() + seconds; }

void EventSystem::Deliver() {
    if (!isEnabled || Time::GetUnscaledNow() < heldBackUntil) {
        for (auto& [id, pointer] : pointers) {
            Release(pointer, false);
        }
        pointers.clear();
        return;
    }
    const std::span<const Touch> now = Input::GetTouches();
    for (const Touch& touch : std::vector<Touch>(now.begin(), now.end())) {
        Follow(touch);
    }
    Scroll();
}

void EventSystem::Clear() {
    pointers.clear();
    lastClick = {};
    heldBackUntil = -infinity;
    isEnabled = true;
}

} // namespace engine
