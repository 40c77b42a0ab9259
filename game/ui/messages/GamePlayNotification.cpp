/*
 * Shows one notification at a time in a banner that is moved by a single sequence, built once and
 * restarted for each message. An event leads to ShowNotification, which stores the data and
 * restarts the sequence; its first step then fills in the texts and pictures. While the banner is
 * held back, only the latest message is kept, and SetHeldBack decides on release whether it is
 * still worth showing.
 */
#include "game/ui/messages/GamePlayNotification.h"

#include "engine/core/Time.h"
#include "engine/ui/UiTweens.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/ui/messages/CardRoom.h"
#include "game/ui/messages/GamePlayerNotificationDataSO.h"

#include <utility>

using namespace engine;

namespace ui {

COMPONENT_CODE(GamePlayNotification)

static constexpr float hiddenAt = 200.0f; // above its place

void GamePlayNotification::OnInit() {
    CanvasElement::OnInit();
    ForceClose();
    BuildSequence();
}

void GamePlayNotification::BuildSequence() {
    Sequence& banner = Sequence::Create(this);
    // Kept so that it can be played again, and paused so that nothing shows before the first
    // message. One run takes 0.5 + 2 + 0.5 = 3 seconds.
    banner.SetKept().SetPaused();
    const auto slide = [&](float y, Ease ease, float alpha) {
        banner.Append(AnchoredMoveYTo(*_notificationParent, y, 0.5f).SetEase(ease));
        if (_notificationParentContainer) {
            banner.Join(FadeTo(*_notificationParentContainer, alpha, 0.5f));
        }
    };
    banner.AppendCallback([this] { UpdateNotificationUI(); });
    slide(0.0f, Ease::OutBack, 1.0f);
    banner.AppendInterval(2.0f);
    slide(hiddenAt, Ease::InBack, 0.0f);
    _notificationSequence = &banner;
}

void GamePlayNotification::EachLateFrame() {
    if (_notificationParentContainer && GetComponent<LayoutElement>()) {
        // The room follows the fade: at an alpha of 0.5, a banner 80 high takes 40.
        TakeRoom(*this, _notificationParentContainer->alpha);
    }
}

void GamePlayNotification::Enable() {
    CanvasElement::Enable();
    OnGamePlayNotification.Add(this, &GamePlayNotification::ShowNotification);
}

void GamePlayNotification::Disable() {
    CanvasElement::Disable();
    OnGamePlayNotification.Remove(this, &GamePlayNotification::ShowNotification);
}

void GamePlayNotification::ShowNotification(Data sO, bool isPositive) {
    // Comes before the check for being held back, so that an empty message also drops the one that
    // waits.
    if (!sO) {
        _waiting = {};
        ForceClose();
        return;
    }
    // Stored even while held back, because SetHeldBack passes it on with the waiting message.
    _isPositive = isPositive;
    if (_isHeldBack) {
        KeepForLater(sO);
        return;
    }
    ForceOpen();
    // Must be set before the restart, as the sequence's first callback reads it.
    _currentNotificationData = sO;
    if (_notificationBG) {
        _notificationBG->SetColor(isPositive ? _positiveNotificationColor : _negativeNotificationColor);
    } else {
        foundation::GameDebug::LogWarning(
            "[GamePlayNotification] Notification background is not assigned; showing without a background tint.");
    }
    if (_notificationSequence && IsActiveAndEnabled()) {
        _notificationSequence->Restart();
    }
}

void GamePlayNotification::KeepForLater(Data data) {
    _waiting = std::move(data);
    _waitsSince = Time::GetNow();
}

// Whoever reads much later that he has hit something looks for what it was in vain.
void GamePlayNotification::SetHeldBack(bool isHeldBack) {
    constexpr double news = 3.0; // seconds
    // Repeated calls with the same value end here, so they don't reset the waiting time. The new
    // value is already stored, or ShowNotification below would put the message aside again.
    if (std::exchange(_isHeldBack, isHeldBack) == isHeldBack) {
        return;
    }
    if (!isHeldBack) {
        const Data waiting = std::exchange(_waiting, {});
        // After 2.9 seconds a message still appears; from 3.0 on, only one with canWait does.
        // Either way it no longer waits.
        if (waiting && (waiting->canWait || Time::GetNow() - _waitsSince < news)) {
            ShowNotification(waiting, _isPositive);
        }
        return;
    }
    if (IsInSight()) {
        // A banner cut short counts as waiting from now, not from when it first appeared, and
        // later plays from the start.
        KeepForLater(_currentNotificationData);
        _notificationSequence->Rewind();
    }
    ForceClose();
}

void GamePlayNotification::UpdateNotificationUI() {
    if (!_currentNotificationData) {
        _notificationSequence->Pause();
        return;
    }
    const auto show = [](const Ref<Image>& image, const Ref<Sprite>& sprite) {
        if (image) {
            // Without a sprite the image is hidden, so the previous message's picture doesn't
            // stay.
            image->GetObject().SetActive(static_cast<bool>(sprite));
            image->SetSprite(sprite);
        }
    };
    const GamePlayerNotificationDataSO& data = *_currentNotificationData;
    show(_notificationIcon, data.icon);
    if (_notificationText) {
        _notificationText->SetText(data.text);
    }
    if (_currencyContainer) {
        _currencyContainer->SetActive(data.isCurrency);
    }
    if (data.isCurrency) {
        show(_currencyIcon, data.currencyIcon);
        if (_currencyAmountText) {
            _currencyAmountText->SetText(foundation::CashFormatUtility::ToCashFormat(data.currencyAmount));
        }
    }
}

} // namespace ui
