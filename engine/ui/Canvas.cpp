/*
 * Keeps a list of the enabled canvases, fits those on the screen to the window and works out what
 * groups do to the objects below them. A canvas joins the list when it is enabled and leaves it
 * when disabled; GetAll sorts a copy for drawing, and RebuildAll fits each canvas before the
 * layout pass runs. Groups share one count of switches, which tells a remembered answer that it
 * may be out of date.
 */
#include "engine/ui/Canvas.h"

#include "engine/device/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LayoutPass.h"

#include <algorithm>
#include <utility>

namespace engine {

COMPONENT_CODE(Canvas)
COMPONENT_CODE(WorldCanvas)
COMPONENT_CODE(CanvasGroup)

namespace {

std::vector<Ref<Canvas>> canvases; // by id, which is the order in which they were made

std::uint32_t switchCount = 0;

float pushed = 0.0f; // pixels
int pushedBelow = 0; // this order

// In front of everything that can lie on the screen.
constexpr float screenRayStart = -1e5f;

} // namespace

void Canvas::WhenEnabled() {
    // Keeps the list sorted by id, so a canvas that is switched off and on again returns to its
    // old place among equals.
    const auto place = std::ranges::lower_bound(canvases, GetId(), {}, &Ref<Canvas>::GetId);
    canvases.emplace(place, this);
    FitToScreen();
}

void Canvas::WhenDisabled() { std::erase(canvases, Ref<Canvas>(this)); }

// --- The screen ---

bool Canvas::IsOutermost() const { return FindOutermost(GetObject()) == this; }

float Canvas::GetScale() const {
    const Vector2 pixels = Window::GetSize();
    // The smaller share wins, so the reference size always fits: a window of 2400 x 1080 against
    // 1920 x 1080 gives min(1.25, 1) = 1, and the canvas becomes 2400 x 1080 units.
    return std::min(pixels.x / referenceSize.x, pixels.y / referenceSize.y);
}

// Makes its rectangle the whole screen, in units, and its pose such that 1 pixel is 1 in the world.
void Canvas::FitToScreen() {
    // A canvas in the world or below another one keeps the rectangle and pose it has.
    if (kind != CanvasKind::Screen || !IsOutermost()) {
        return;
    }
    const Vector2 pixels = Window::GetSize();
    const float scale = GetScale();
    RectTransform& rect = *GetComponent<RectTransform>();
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSize(pixels / scale);
    SceneObject& object = GetObject();
    const float push = order < pushedBelow ? pushed : 0.0f;
    const Vector3 center{pixels.x * 0.5f, pixels.y * 0.5f + push, 0.0f};
    const Vector3 size = Vector3::One() * scale;
    if (object.GetPosition() != center || object.GetLocalScale() != size) {
        object.SetPose(center, Quaternion::Identity());
        object.SetLocalScale(size);
    }
}

void Canvas::PushUp(float pixels, int below) {
    pushedBelow = below;
    if (std::exchange(pushed, pixels) != pixels) {
        RebuildAll();
    }
}

std::optional<Ray> Canvas::GetRayThrough(Vector2 pixel) const {
    if (kind == CanvasKind::Screen) {
        // On the screen 1 pixel is 1 in the world, so the ray runs straight ahead through the
        // pixel's own x and y.
        return Ray{{pixel.x, pixel.y, screenRayStart}, Vector3::Forward()};
    }
    const Ref<Camera> eye = camera ? camera : Camera::GetMain();
    return eye ? std::optional(eye->ScreenToRay(pixel)) : std::nullopt;
}

// --- All of them ---

std::vector<Ref<Canvas>> Canvas::GetAll() {
    std::vector<Ref<Canvas>> all = canvases;
    std::erase_if(all, [](const Ref<Canvas>& canvas) { return canvas->IsBeingDestroyed(); });
    // False sorts before true, so canvases in the world come first and the screen lies over them,
    // whatever their orders. Nested canvases share the key of their outermost one, and the stable
    // sort leaves equal keys in the order of their ids.
    std::ranges::stable_sort(all, {}, [](const Ref<Canvas>& canvas) {
        // Not null here, as the walk up begins at the canvas's own object.
        const Canvas* outermost = FindOutermost(canvas->GetObject());
        return std::pair(outermost->kind == CanvasKind::Screen, outermost->order);
    });
    return all;
}

Canvas* Canvas::FindNearest(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->GetParent()) {
        if (const Ref<Canvas> canvas = above->GetComponent<Canvas>()) {
            return canvas.Get();
        }
    }
    return nullptr;
}

Canvas* Canvas::FindOutermost(const SceneObject& object) {
    Canvas* outermost = nullptr;
    for (const SceneObject* above = &object; above; above = above->GetParent()) {
        if (const Ref<Canvas> canvas = above->GetComponent<Canvas>()) {
            outermost = canvas.Get();
        }
    }
    return outermost;
}

void Canvas::RebuildLayout(SceneObject& object) {
    LayoutPass::NoticeTree(object);
    RebuildAll();
}

void Canvas::RebuildAll() {
    for (const Ref<Canvas>& canvas : canvases) {
        canvas->FitToScreen();
    }
    LayoutPass::Run();
}

// --- Groups ---

void CanvasGroup::Show(bool visible) {
    alpha = visible ? 1.0f : 0.0f;
    interactable = visible;
    blocksPointers = visible;
}

bool CanvasGroup::HasIndependentGroupBelow() const {
    // Both counts start at 0, but WhenEnabled raises the shared one, so the first question after
    // that does search.
    if (_searchedAt != switchCount) {
        _searchedAt = switchCount;
        _hasIndependentGroupBelow = !GetObject().VisitTree(false, [this](const SceneObject& below) {
            // Returns false, which ends the search, at the first enabled group other than this one
            // that ignores its parents.
            const Ref<CanvasGroup> group = below.GetComponent<CanvasGroup>();
            return !group || group.Get() == this || !group->IsEnabled() || !group->ignoresParentGroups;
        });
    }
    return _hasIndependentGroupBelow;
}

std::uint32_t CanvasGroup::GetSwitchCount() { return switchCount; }

void CanvasGroup::NoticeSwitched() { ++switchCount; }

void CanvasGroup::WhenEnabled() { NoticeSwitched(); }

void CanvasGroup::WhenDisabled() { NoticeSwitched(); }

// The fields are public and written directly, so a change is found by comparing them with those of
// the last call. Alpha and blocksPointers aren't compared, as they don't make anything usable or
// unusable.
void CanvasGroup::EachLateFrame() {
    if (interactable != _wasInteractable || ignoresParentGroups != _ignoredParentGroups) {
        _wasInteractable = interactable;
        _ignoredParentGroups = ignoresParentGroups;
        NoticeSwitched();
    }
}

// Walks up from the object: two groups with alpha 0.5 and 0.8 give 0.4, and one that isn't
// interactable is enough to block all below it.
GroupState GroupState::At(const SceneObject& object) {
    GroupState state;
    for (const SceneObject* above = &object; above; above = above->GetParent()) {
        const Ref<CanvasGroup> group = above->GetComponent<CanvasGroup>();
        if (!group || !group->IsEnabled()) {
            continue;
        }
        state.alpha *= group->alpha;
        state.interactable &= group->interactable;
        state.blocksPointers &= group->blocksPointers;
        // Checked after its own values went in: such a group still counts itself, only those above
        // it don't. A disabled group is skipped earlier and so doesn't end the walk.
        if (group->ignoresParentGroups) {
            break;
        }
    }
    return state;
}

GroupState GroupState::With(const SceneObject& object) const {
    const Ref<CanvasGroup> group = object.GetComponent<CanvasGroup>();
    if (!group || !group->IsEnabled()) {
        return *this;
    }
    // Going down, starting afresh here does what the break in At does going up. Both must follow
    // the same rules, or walks in the two directions would disagree.
    const GroupState above = group->ignoresParentGroups ? GroupState() : *this;
    return {above.alpha * group->alpha, above.interactable && group->interactable,
            above.blocksPointers && group->blocksPointers};
}

} // namespace engine
