/*
 * Shows queued notifications as a column of up to three cards that leave from the top. The
 * listener's handler takes each message off the queue and either makes a card or puts it in
 * _waiting. PenaltyNotification marks a card as settled when its time is up, but only the front
 * card may leave; Leave then calls Relocate, which closes the gap, fills the free place and sends
 * off the next card if it is settled already.
 */
#include "game/ui/messages/NotificationPopup.h"

#include "engine/ui/UiTweens.h"
#include "game/ui/Theme.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(NotificationPopup)

static Vector2 GetPlace(std::size_t position) { return {40.0f, -260.0f - 110.0f * static_cast<float>(position)}; }

NotificationPopup& NotificationPopup::Add(SceneObject& screen) {
    SceneObject& object = screen.AddChild("Notifications");
    object.AddComponent<RectTransform>().SetAnchors({0, 1}, {0, 1}).SetPivot({0, 1});
    auto& popup = object.AddComponent<NotificationPopup>();
    // Inactive while it is wired up: Listen starts when the listener is enabled and reads
    // _messageQueue without a check, so the queue and the type must be set before SetActive(true).
    object.SetActive(false);
    popup._messageQueueListener = &object.AddComponent<MessageQueueListener>();
    popup._messageQueueListener->_listeningMessageType = MessageQueueType::NotificationPopup;
    popup._messageQueueListener->_messageQueue = &object.AddComponent<MessageQueue>();
    popup._messageQueueListener->OnMessageAvailable.Add(&popup, [&popup](const Message& message) {
        // Copied before RemoveMessage drops the queue's hold on it.
        const Message copy = message;
        popup._messageQueueListener->RemoveMessage();
        // Something waits only while all three places are taken, because Relocate refills a place
        // as soon as it is free. So a newcomer can't overtake those in _waiting.
        if (popup.GetCardCount() < _queuePositions) {
            popup.ShowCard(copy);
        } else {
            popup._waiting.push_back(copy);
        }
    });
    object.SetActive(true);
    return popup;
}

void NotificationPopup::WhenDisabled() {
    // Stopped routines no longer reach the Destroy in Leave, so the cards are destroyed here.
    StopAllRoutines();
    for (const Ref<CanvasGroup>& card : notificationPanels) {
        if (card) {
            card->GetObject().Destroy();
        }
    }
    notificationPanels.clear();
    _settled.clear();
    _waiting.clear();
}

void NotificationPopup::ShowCard(const Message& message) {
    struct Mood {
        Icon icon;
        Color color;
    };
    constexpr Mood moods[] = {{Icon::Info, colors::sky}, {Icon::Warning, colors::berry}, {Icon::Check, colors::leaf}};
    // Clamped to stay inside the table: 7 counts as 2 (positive), -1 as 0 (neutral).
    const Mood& mood = moods[static_cast<std::size_t>(std::clamp(message.intValue, 0, 2))];
    Image& panel = AddPanel(GetObject(), "Notification", PanelKind::Card);
    RectTransform& rect = *panel.GetComponent<RectTransform>();
    rect.SetAnchors({0, 1}, {0, 1}).SetPivot({0, 1});
    rect.SetSize({520, 96});
    // Must come before the push_back below, as the count is the new card's index: with two cards
    // there, y is -260 - 220 = -480.
    rect.SetAnchoredPosition(GetPlace(notificationPanels.size()));
    LinearLayout& row = panel.GetObject().AddComponent<LinearLayout>();
    row.isVertical = false;
    row.alignment = ChildAlignment::MiddleLeft;
    row.padding = {24, 12, 24, 12};
    row.spacing = 16;
    AddIcon(panel.GetObject(), mood.icon, 44, mood.color);
    AddText(panel.GetObject(), message.value.As<std::string>().value_or(""));
    CanvasGroup& card = panel.GetObject().GetOrAddComponent<CanvasGroup>();
    card.alpha = 0.0f;
    notificationPanels.push_back(&card);
    StartRoutine(PenaltyNotification(&card));
}

Routine NotificationPopup::PenaltyNotification(Ref<CanvasGroup> card) {
    constexpr double shown = 2.0; // seconds
    FadeTo(*card, 1.0f, 0.25f);
    // 3.25 seconds in all, the fade included.
    co_await Seconds(0.25 + shown + 1.0);
    // A card behind the front one stays marked, and Relocate sends it off once it gets there.
    _settled.push_back(card);
    if (!notificationPanels.empty() && notificationPanels.front() == card) {
        StartRoutine(Leave(card));
    }
}

Routine NotificationPopup::Leave(Ref<CanvasGroup> card) {
    FadeTo(*card, 0.0f, 0.5f);
    // Ends at x = 40 - 600 = -560; a card 520 wide then has its right edge at -40, out of the
    // screen.
    AnchoredMoveTo(*card->GetComponent<RectTransform>(), GetPlace(0) + Vector2{-600, 0}, 1.0f);
    co_await Seconds(1);
    // Taken off both lists before Relocate, which counts places by what is left in
    // notificationPanels.
    std::erase(notificationPanels, card);
    std::erase(_settled, card);
    card->GetObject().Destroy();
    Relocate();
}

// Each moves up by one; a card that has come to the front after its time goes at once.
void NotificationPopup::Relocate() {
    for (std::size_t i = 0; i < notificationPanels.size(); ++i) {
        AnchoredMoveTo(*notificationPanels[i]->GetComponent<RectTransform>(), GetPlace(i), 1.0f);
    }
    // One card has left, so one is let in. It comes after the loop because ShowCard already puts
    // it in its place.
    if (!_waiting.empty()) {
        const Message next = _waiting.front();
        _waiting.erase(_waiting.begin());
        ShowCard(next);
    }
    if (!notificationPanels.empty() && std::ranges::find(_settled, notificationPanels.front()) != _settled.end()) {
        StartRoutine(Leave(notificationPanels.front()));
    }
}

} // namespace ui
