#include "game/ui/focus/FocusArea.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/foundation/PersistentService.h"
#include "game/ui/Theme.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/KeyCap.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace ui {

COMPONENT_CODE(FocusArea)

namespace {

std::vector<Ref<FocusArea>> areas;
Ref<Selectable> focus;
bool isChosen = false;             // the player has moved it himself
std::vector<Ref<Selectable>> left; // where it was when something covered that, the last one behind
Ref<Selectable> meant;             // what he has pressed last, or gone to since
FirstLook sincePress;
bool isRingThere = false;
FirstLook sinceRing; // came
std::int64_t lastFrame = -1;

bool IsOpen(const FocusArea& area) {
    const GroupState state = GroupState::At(area.GetObject());
    return state.interactable && state.blocksPointers && state.alpha > 0.0f &&
           (!area.isForGamepad || GetHands() == Hands::Gamepad);
}

// Those that lie on top come first.
Areas FindOpenAreas(bool areAside) {
    Areas open;
    for (const Ref<FocusArea>& area : areas) {
        if (area->isAside == areAside && IsOpen(*area)) {
            open.emplace_back(&area->GetObject());
        }
    }
    std::ranges::stable_sort(open, std::greater(), [](const Ref<SceneObject>& area) {
        const Canvas* canvas = Canvas::FindOutermost(*area);
        return canvas ? canvas->order : 0;
    });
    return open;
}

// --- The ring ---

// Over everything, so that no list cuts it off.
class FocusRing : public Component {
    COMPONENT(FocusRing, Component)

public:
    static FocusRing& Get() {
        if (!_instance) {
            SceneObject& object = SceneObject::Create("Focus");
            Scenes::KeepAcrossLoads(object);
            Canvas& canvas = object.AddComponent<Canvas>();
            canvas.order = 1500; // over the dialog that outlives scenes, too
            canvas.takesPointers = false;
            FocusRing& ring = object.AddComponent<FocusRing>();
            ring._edge = &ring.AddRing(5.0f + 2 * edge, colors::night.WithAlpha(0.85f));
            ring._ring = &ring.AddRing(5.0f, colors::sun);
            ring._badge = &ring.AddRing(0.0f, Color::White());
            ring._count = &AddText(ring._badge->GetObject(), {}, TextKind::Small, colors::snow);
            ring._count->GetComponent<RectTransform>()->Stretch();
            Renderer::OnBeforeStill.Add(&ring, &FocusRing::EachLateFrame); // the picture may have another shape
            _instance = &ring;
        }
        return *_instance;
    }

private:
    static constexpr float edge = 3.0f;

    Image& AddRing(float width, Color color) {
        Image& image = GetObject().AddChild("Ring").AddComponent<Image>();
        image.takesPointers = false;
        image.box.ring = width;
        image.SetColor(color);
        return image;
    }

    // Once all that moves has done so.
    void EachLateFrame() {
        const float width = GetComponent<RectTransform>()->GetSize().x;
        const bool isShown =
            FocusArea::TakesKeys() && focus->GetComponent<RectTransform>()->GetSize().x < width; // not around it all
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
    }

    // A badge on its corner, or the key that is printed on its edge.
    static const SceneObject* FindOnEdge(const SceneObject& control) {
        if (const SceneObject* badge = control.FindChild(FocusArea::badgeName)) {
            return badge;
        }
        const Ref<KeyCap> cap = control.GetComponentInChildren<KeyCap>();
        const Ref<LayoutElement> place = cap ? cap->GetComponent<LayoutElement>() : Ref<LayoutElement>();
        return place && place->isIgnored ? cap->label->GetObject().GetParent() : nullptr;
    }

    // Once more, over the ring.
    void ShowBadge(const SceneObject* badge) {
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

    static void Lay(Image& image, Vector2 min, Vector2 max, float distance, float radius, float scale) {
        const Vector2 size = (max - min) / scale + Vector2{2 * distance, 2 * distance};
        image.GetComponent<RectTransform>()->Place({0, 0}, min / scale - Vector2{distance, distance}, size);
        image.box.radius = std::min(radius, 0.5f * std::min(size.x, size.y)) + distance;
        image.NoticeChanged();
    }

    Ref<Image> _ring;
    Ref<Image> _edge;
    Ref<Image> _badge;
    Ref<Label> _count; // on the badge
    static inline Ref<FocusRing> _instance;
};

COMPONENT_CODE(FocusRing)

// --- What the player does ---

// The stick goes on steering while the drawer of the HUD is open.
bool IsStickFree() {
    return std::ranges::none_of(areas, [](const Ref<FocusArea>& area) { return area->isForGamepad && IsOpen(*area); });
}

Vector2 GetHeldDirection() {
    constexpr float reach = 0.6f; // of the stick
    const auto isHeld = [](Key key, GamepadButton button) {
        return Input::IsKeyHeld(key) || Input::WasKeyPressed(key) || Input::IsHeld(button) || Input::WasPressed(button);
    };
    const float stick = IsStickFree() ? 1.0f : 0.0f;
    const float x = Input::GetAxis(GamepadAxis::LeftX) * stick;
    const float y = Input::GetAxis(GamepadAxis::LeftY) * stick;
    const bool isLevel = std::abs(x) > std::abs(y);
    if (isHeld(Key::Up, GamepadButton::Up) || (!isLevel && y > reach)) {
        return {0, 1};
    }
    if (isHeld(Key::Down, GamepadButton::Down) || (!isLevel && y < -reach)) {
        return {0, -1};
    }
    if (isHeld(Key::Left, GamepadButton::Left) || (isLevel && x < -reach)) {
        return {-1, 0};
    }
    return isHeld(Key::Right, GamepadButton::Right) || (isLevel && x > reach) ? Vector2{1, 0} : Vector2{};
}

// The direction at its first press, and again and again while it is held. What was held before a menu opened still
// drives the bus.
Vector2 TakeStep(bool isMenuOpen) {
    constexpr double patience = 0.45, interval = 0.11; // seconds
    static Vector2 held;
    static bool isForMenu = false;
    static double next = 0.0;
    const Vector2 direction = GetHeldDirection();
    const bool isNew = std::exchange(held, direction) != direction;
    const double now = Time::GetRealNow();
    isForMenu = isNew ? isMenuOpen : isForMenu;
    if (direction == Vector2{} || !isForMenu || (!isNew && now < next)) {
        return {};
    }
    next = now + (isNew ? patience : interval);
    return direction;
}

bool TryChangeValue(Selectable& control, float step) {
    constexpr float steps = 20.0f; // from one end of a slider to the other
    if (auto* slider = dynamic_cast<Slider*>(&control)) {
        const float range = slider->GetHighest() - slider->GetLowest();
        slider->SetValue(slider->GetValue() + step * range / steps);
        return true;
    }
    if (auto* choice = dynamic_cast<Dropdown*>(&control)) {
        choice->SetValue(std::max(choice->GetValue() + static_cast<int>(step), 0));
        return true;
    }
    return false;
}

void Move(Areas open, Vector2 direction) {
    if (direction.x != 0.0f && TryChangeValue(*focus, direction.x)) {
        isChosen = true;
        return;
    }
    std::ranges::copy(FindOpenAreas(true), std::back_inserter(open));
    if (const Ref<Selectable> next = FindNeighbour(open, *focus, direction)) {
        focus = meant = next;
        isChosen = true;
        ScrollTo(*focus);
    }
}

// What has been closed by its cross begins anew when it opens again.
bool IsWayOut(const Selectable& control) {
    const Ref<ButtonKey> keys = control.GetComponent<ButtonKey>();
    return keys && keys->key == Key::Escape;
}

// Follows what is to be done next, until the player goes elsewhere; and returns to where he was.
void FindFocus(const Areas& open) {
    constexpr std::size_t longestWayBack = 4;
    constexpr int interval = 15; // frames between two looks for something better: half a millisecond on long lists
    const bool isLookDue = !isChosen && Time::GetFrameCount() % interval == 0;
    if (focus && !isLookDue && IsWithinReach(*focus)) {
        return;
    }
    if (isChosen && focus && !IsWayOut(*focus)) {
        left.push_back(focus);
        left.erase(left.begin(), left.end() - static_cast<std::ptrdiff_t>(std::min(left.size(), longestWayBack)));
    }
    const auto again = std::ranges::find_if(left, [](const auto& each) { return each && IsWithinReach(*each); });
    isChosen = again != left.end();
    focus = isChosen ? *again : FindFirstControl(open);
    left.erase(again, left.end());
}

// The key that has brought the ring has done its work.
void BeginFirstLook(const Areas& open) {
    constexpr double toSetHandbrake = 1.5; // seconds
    const bool isUnasked = open.front()->GetComponent<FocusArea>()->opensByItself;
    isUnasked ? sinceRing.Begin(toSetHandbrake) : sinceRing.Begin();
}

// The second half of a double press isn't for what the ring has gone to by itself, and a tap into a slider's middle
// would set it to half.
void Press() {
    const bool isSlider = dynamic_cast<const Slider*>(focus.Get()) != nullptr;
    if (!isSlider && sinceRing.IsOver() && (focus == meant || sincePress.IsOver())) {
        meant = focus;
        sincePress.Begin();
        EventSystem::Tap(focus->GetObject());
    }
}

void Step() {
    const Areas open = GetHands() == Hands::Fingers || !EventSystem::isEnabled ? Areas() : FindOpenAreas(false);
    if (open.empty()) {
        focus = nullptr;
        isChosen = isRingThere = false;
        left.clear();
        TakeStep(false);
        return;
    }
    if (Input::isTyping) {
        return;
    }
    FindFocus(open);
    if (!focus) {
        return;
    }
    FocusRing::Get();
    const Vector2 direction = TakeStep(true);
    if (!std::exchange(isRingThere, true)) {
        BeginFirstLook(open);
    } else if (direction != Vector2{}) {
        Move(open, direction);
    } else if (Input::WasKeyPressed(Key::Enter) || Input::WasPressed(GamepadButton::South)) {
        Press();
    }
}

} // namespace

Ref<Selectable> FocusArea::GetFocus() { return focus && focus->IsActiveAndEnabled() ? focus : nullptr; }

bool FocusArea::IsFirstLook() { return TakesKeys() && !sinceRing.IsOver(); }

void FocusArea::WhenEnabled() { areas.emplace_back(this); }

void FocusArea::WhenDisabled() {
    std::erase(areas, Ref<FocusArea>(this));
    if (areas.empty()) {
        isRingThere = false;
        sincePress = sinceRing = {}; // the clock may begin anew
    }
}

void FocusArea::EachFrame() {
    if (std::exchange(lastFrame, Time::GetFrameCount()) != Time::GetFrameCount()) {
        Step();
    }
}

} // namespace ui
