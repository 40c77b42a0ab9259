#include "game/ui/focus/FocusRing.h"

#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(FocusRing)

static constexpr float edge = 3.0f;

void FocusRing::Create() {
    if (_instance) {
        return;
    }
    SceneObject& object = SceneObject::Create("Focus");
    Scenes::KeepAcrossLoads(object);
    Canvas& canvas = object.AddComponent<Canvas>();
    canvas.order = 1500; // over the dialog that outlives scenes, too
    canvas.takesPointers = false;
    FocusRing& ring = object.AddComponent<FocusRing>();
    ring._edge = &ring.AddRing(5.0f + 2 * edge, colors::night.WithAlpha(0.85f));
    ring._ring = &ring.AddRing(6.0f, Shade(colors::sky, 1.15f));
    ring._badge = &ring.AddRing(0.0f, Color::White());
    ring._count = &AddText(ring._badge->GetObject(), {}, TextKind::Small, colors::snow);
    ring._count->GetComponent<RectTransform>()->Stretch();
    ring._tag = &ring.AddRing(0.0f, colors::night);
    ring._name = &AddLine(ring._tag->GetObject(), {}, 26.0f, colors::snow, true, HorizontalAlignment::Center);
    ring._name->GetComponent<RectTransform>()->Stretch();
    Renderer::OnBeforeStill.Add(&ring, &FocusRing::EachLateFrame); // the picture may have another shape
    _instance = &ring;
}

Image& FocusRing::AddRing(float width, Color color) {
    Image& image = GetObject().AddChild("Ring").AddComponent<Image>();
    image.takesPointers = false;
    image.box.ring = width;
    image.SetColor(color);
    return image;
}

static void Lay(Image& image, Vector2 min, Vector2 max, float distance, float radius, float scale) {
    const Vector2 size = (max - min) / scale + Vector2{2 * distance, 2 * distance};
    image.GetComponent<RectTransform>()->Place({0, 0}, min / scale - Vector2{distance, distance}, size);
    image.box.radius = std::min(radius, 0.5f * std::min(size.x, size.y)) + distance;
    image.NoticeChanged();
}

// The key to the next tab, which lies on the outermost one.
static const SceneObject* FindKeyOnTab(const SceneObject& tab) {
    const Ref<NamedTabs> tabs = tab.GetComponentInParents<NamedTabs>();
    if (!tabs) {
        return nullptr;
    }
    const auto corners = tab.GetComponent<RectTransform>()->GetWorldCorners();
    for (const Ref<KeyCap>& cap : tabs->GetObject().GetComponentsInChildren<KeyCap>()) {
        const SceneObject* face = cap->label->GetObject().GetParent();
        const auto ends = face->GetComponent<RectTransform>()->GetWorldCorners();
        if (face->IsActive() && ends[0].x < corners[2].x && ends[2].x > corners[0].x) {
            return face;
        }
    }
    return nullptr;
}

// A badge on its corner, or the key that is printed on its edge.
static const SceneObject* FindOnEdge(const SceneObject& control) {
    if (const SceneObject* badge = control.FindChild(FocusArea::badgeName)) {
        return badge;
    }
    const Ref<KeyCap> cap = control.GetComponentInChildren<KeyCap>();
    const Ref<LayoutElement> place = cap ? cap->GetComponent<LayoutElement>() : Ref<LayoutElement>();
    return place && place->isIgnored ? cap->label->GetObject().GetParent() : FindKeyOnTab(control);
}

// Once all that moves has done so.
void FocusRing::EachLateFrame() {
    const Ref<Selectable> focus = FocusArea::GetFocus();
    const bool isShown = FocusArea::IsMarked() && !IsCover(*focus) && GroupState::At(focus->GetObject()).alpha > 0.0f &&
                         (IsWithinReach(*focus) || IsAtItsEnd(*focus)); // its page may have gone in this very frame
    _ring->GetObject().SetActive(isShown);
    _edge->GetObject().SetActive(isShown);
    if (isShown) {
        constexpr float distance = 7.0f; // to the control
        const float scale = GetComponent<Canvas>()->GetScale();
        const auto corners = focus->GetComponent<RectTransform>()->GetWorldCorners();
        const Image* face = focus->GetComponent<Image>().Get();
        const float radius = face ? face->box.radius : 16.0f;
        Lay(*_ring, {corners[0].x, corners[0].y}, {corners[2].x, corners[2].y}, distance, radius, scale);
        Lay(*_edge, {corners[0].x, corners[0].y}, {corners[2].x, corners[2].y}, distance + edge, radius, scale);
    }
    ShowBadge(isShown ? FindOnEdge(focus->GetObject()) : nullptr);
    ShowName(isShown ? focus : nullptr);
}

// Once more, over the ring.
void FocusRing::ShowBadge(const SceneObject* badge) {
    const bool isShown = badge && badge->IsActive() && GroupState::At(*badge).alpha > 0.0f;
    _badge->GetObject().SetActive(isShown);
    if (!isShown) {
        return;
    }
    const float scale = GetComponent<Canvas>()->GetScale();
    const auto corners = badge->GetComponent<RectTransform>()->GetWorldCorners();
    const Vector2 min{corners[0].x, corners[0].y};
    const Vector2 max{corners[2].x, corners[2].y};
    _badge->GetComponent<RectTransform>()->Place({0, 0}, min / scale, (max - min) / scale);
    _badge->box = badge->GetComponent<Image>()->box;
    _badge->NoticeChanged();
    const Ref<Label> count = badge->GetComponentInChildren<Label>();
    if (const std::string text = count ? count->GetText() : ""; text != _count->GetText()) {
        _count->SetStyle(count ? count->GetStyle() : _count->GetStyle());
        _count->SetColor(count ? count->GetColor() : _count->GetColor());
        _count->SetText(text);
    }
}

// At the screen's foot it stands above.
void FocusRing::ShowName(const Ref<Selectable>& control) {
    const Ref<FocusName> name = control ? control->GetComponent<FocusName>() : Ref<FocusName>();
    _tag->GetObject().SetActive(name != nullptr);
    if (!name) {
        return;
    }
    constexpr float height = 44.0f, distance = 6.0f, overKeyCap = 26.0f;
    if (_name->GetText() != name->text) {
        _name->SetText(name->text);
    }
    const float width = _name->GetPreferredSize().x + height;
    const float scale = GetComponent<Canvas>()->GetScale();
    const auto corners = control->GetComponent<RectTransform>()->GetWorldCorners();
    const float left = 0.5f * ((corners[0].x + corners[2].x) / scale - width);
    const float room = GetComponent<RectTransform>()->GetSize().x - width;
    const float below = corners[0].y / scale - distance - height;
    const float above = corners[2].y / scale + distance + overKeyCap;
    _tag->GetComponent<RectTransform>()->Place({0, 0}, {std::clamp(left, 0.0f, room), below > 0.0f ? below : above},
                                               {width, height});
    _tag->box.radius = 0.5f * height;
    _tag->NoticeChanged();
}

} // namespace ui
