/*
 * Turns the count and flag of a NotificationDataSO into a badge with a number, a mere dot or
 * nothing. Enabling loads the stored values and draws them, and disabling stores them again. In
 * between, a change of the data reaches the badge through UpdateCard. AddNotificationCard builds
 * such a badge on a button, while AddNewsDot builds a still one that has no data behind it.
 */
#include "game/ui/badges/NotificationCardV2.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(NotificationCardV2)

static constexpr float discSize = 44.0f;
static constexpr float dotSize = 28.0f;

void NotificationCardV2::Enable() {
    CanvasElement::Enable();
    notificationData->LoadData();
    UpdateCard();
}

void NotificationCardV2::Disable() {
    CanvasElement::Disable();
    notificationData->SaveData();
}

void NotificationCardV2::UpdateCard() {
    // A count goes before the flag: 3 shows "3", while 0 with the flag set shows the dot. Without
    // a label the flag alone decides.
    if (countTxt && notificationData->count > 0) {
        foundation::GameDebug::Log("notificationData  " + notificationData->GetName());
        Show(std::to_string(notificationData->count));
    } else if (notificationData->hasNotification) {
        Show({});
    } else {
        ForceClose();
        PulsingAnimation(false);
    }
}

// Without a number it is a mere dot.
void NotificationCardV2::Show(std::string text) {
    if (countTxt) {
        // Empty text shrinks the badge to 28, and a number brings it back to 44.
        const float size = text.empty() ? dotSize : discSize;
        GetComponent<RectTransform>()->SetSize({size, size});
        countTxt->SetText(std::move(text));
    }
    ForceOpen();
    PulsingAnimation(true);
}

void NotificationCardV2::PulsingAnimation(bool status) {
    if (!pulsingAnimation) {
        return;
    }
    if (!status) {
        if (_tween) {
            _tween->Kill();
        }
    } else if (!_tween) {
        // Starting from normal size makes the beat swing between 1 and 1.15.
        SetScale(1.0f);
        _tween = &ScaleTo(GetObject(), Vector3::One() * 1.15f, 0.35f)
                      .SetEase(Ease::InOutSine)
                      .SetLoops(-1, LoopKind::PingPong);
    }
}

NotificationCardV2& AddNotificationCard(SceneObject& button, Ref<NotificationDataSO> data) {
    SceneObject& object = button.AddChild(FocusArea::badgeName);
    object.SetActive(false); // until it has its data
    object.AddComponent<RectTransform>().Place({1, 1}, {-4, -4}, {discSize, discSize}).SetPivot({0.5f, 0.5f});
    // Keeps the badge in its corner when the button lays out its other children.
    object.AddComponent<LayoutElement>().isIgnored = true;
    Image& disc = object.AddComponent<Image>();
    disc.takesPointers = false;
    disc.box = {.top = Shade(colors::berry, 1.15f),
                .bottom = colors::berry,
                .radius = discSize / 2,
                .border = 3.0f,
                .shadowSize = 10.0f,
                .shadowOffset = {0, -3}};
    Label& count = AddText(object, {}, TextKind::Small, colors::snow);
    TextStyle style = count.GetStyle();
    style.weight = FontStyle::Bold;
    style.horizontal = HorizontalAlignment::Center;
    style.wraps = false;
    count.SetStyle(style);
    count.GetComponent<RectTransform>()->Stretch();

    NotificationCardV2& card = object.AddComponent<NotificationCardV2>();
    card.notificationData = data;
    card.countTxt = &count;
    // Enable reads notificationData at once, so the object is switched on only after the data and
    // the label are set.
    object.SetActive(true);
    return card;
}

SceneObject& AddNewsDot(SceneObject& button, float size) {
    Image& dot = button.AddChild(FocusArea::badgeName).AddComponent<Image>();
    dot.GetObject().AddComponent<LayoutElement>().isIgnored = true;
    dot.takesPointers = false;
    // Half the size as radius makes the square a circle.
    dot.box = {.top = colors::berry, .bottom = Shade(colors::berry, 0.9f), .radius = size / 2, .border = 3.0f};
    dot.GetComponent<RectTransform>()->Place({1, 1}, {6, 6}, {size, size});
    return dot.GetObject();
}

} // namespace ui
