/*
 * Slides objective cards in and out at the left edge and tracks them by message id. An objective
 * that follows a toast waits in _queue; once shown it is in _active, and when it is done,
 * withdrawn or cleared its card moves to _completed until it has slid out. The next ShowObjective
 * returns such cards to the pool. Each card times itself on the real clock through _hidesAt:
 * SlideIn sets it, StayLonger pushes it back, and EachLateFrame slides the card out when it has
 * passed.
 */
#include "game/ui/messages/ObjectiveMessageSystem.h"

#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/Theme.h"
#include "game/ui/messages/CardRoom.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(ObjectiveMessage)
COMPONENT_CODE(ObjectiveMessageSystem)

// --- One card ---

Tween& ObjectiveMessage::MoveTo(float x) {
    // Two tweens on the same x would pull against each other, so a new move takes over from
    // wherever the card is.
    if (_moveTween) {
        _moveTween->Kill();
    }
    Tween& tween = AnchoredMoveXTo(*_animateRect, x, 0.25f);
    _moveTween = &tween;
    return tween;
}

void ObjectiveMessage::Initialize(std::string title) {
    GetObject().SetActive(true);
    // Placed one card width to the left before SlideIn, so that a reused card also starts out of
    // sight.
    _animateRect->SetAnchoredPosition({-_animateRect->GetSize().x, _animateRect->GetAnchoredPosition().y});
    SlideIn();
    _messageTitle->SetText(std::move(title));
    // A card from the pool may still carry the underline, the tick and the progress text of its
    // last objective.
    SetCompleted(false);
    UpdateObjectiveInfo({});
}

void ObjectiveMessage::SetCompleted(bool isDone) {
    // Changes a copy of the present style, so that all but the underline is kept.
    TextStyle style = _messageTitle->GetStyle();
    style.isUnderlined = isDone;
    _messageTitle->SetStyle(style);
    _messageTitle->SetColor(colors::snow);
    _tick->GetObject().SetActive(isDone);
}

void ObjectiveMessage::Complete() { StartRoutine(TickOff()); }

Routine ObjectiveMessage::TickOff() {
    constexpr float flash = 0.2f, pop = 0.22f; // seconds
    constexpr double seen = 1.0;
    // The driver should see the tick, so a hidden card comes back first; 0.25 seconds is the
    // length of the slide in MoveTo.
    if (!IsInSight()) {
        SlideIn();
        co_await RealSeconds(0.25);
    }
    // Gives 12 seconds, while the steps below take 0.2 + 0.2 + 1.0 = 1.4, so EachLateFrame can't
    // slide the card out before Restore.
    _hidesAt = Time::GetRealNow() + 2.0 * shownSeconds; // Restore ends it
    SetCompleted(true);
    _tick->GetObject().SetLocalScale(Vector3::One() * 0.4f);
    ScaleTo(_tick->GetObject(), Vector3::One(), pop).SetEase(Ease::OutBack).SetUnscaled(true);
    ColorTo(*_messageTitle, colors::sun, flash).SetUnscaled(true);
    co_await RealSeconds(flash);
    ColorTo(*_messageTitle, colors::snow, flash).SetUnscaled(true);
    co_await RealSeconds(flash + seen);
    Restore();
}

void ObjectiveMessage::SlideIn() {
    _hidesAt = Time::GetRealNow() + shownSeconds;
    MoveTo(0.0f).SetEase(Ease::OutBack);
}

void ObjectiveMessage::EachLateFrame() {
    if (_hidesAt > 0.0 && Time::GetRealNow() >= _hidesAt) {
        // Back to 0 so that this runs once; otherwise each frame would start the slide anew.
        _hidesAt = 0.0;
        MoveTo(-_animateRect->GetSize().x).SetEase(Ease::InBack);
    }
    // The share of the card that is in view: 1 at x = 0, 0 when it is out, and 0.75 for a card 400
    // wide at x = -100. The back easing takes it briefly above 1.
    TakeRoom(*this, 1.0f + _animateRect->GetAnchoredPosition().x / _animateRect->GetSize().x);
}

void ObjectiveMessage::StayLonger(double seconds) {
    // 0 stands for out of sight, so adding to it would make a hidden card count as visible.
    if (IsInSight()) {
        _hidesAt += seconds;
    }
}

void ObjectiveMessage::UpdateObjectiveInfo(std::string info) {
    // Only new text brings the card back or restarts its 6 seconds; repeating the same text
    // doesn't. The comparison has to come before SetText.
    if (!info.empty() && info != _objectiveInfo->GetText()) {
        SlideIn();
    }
    _objectiveInfo->GetObject().SetActive(!info.empty());
    _objectiveInfo->SetText(std::move(info));
}

void ObjectiveMessage::Restore() {
    // The card counts as out of sight from here, though it still moves. It turns inactive only at
    // the end of the slide, which is what CollectCompleted looks for.
    _hidesAt = 0.0;
    MoveTo(-_animateRect->GetSize().x).SetEase(Ease::InBack).OnCompleted.Add(this, [this] {
        GetObject().SetActive(false);
    });
}

// --- All of them ---

void ObjectiveMessageSystem::QueueObjective(std::string messageId, std::string message,
                                            MessageDisplayPriority priority) {
    const bool isQueued = std::ranges::find(_queue, messageId, &QueuedObjective::messageId) != _queue.end();
    // An id that is shown or queued already keeps its first text and priority, and a Mono message
    // under such an id clears nothing.
    if (IsBlank(messageId) || IsBlank(message) || _active.contains(messageId) || isQueued) {
        return;
    }
    if (priority == MessageDisplayPriority::Mono) {
        ClearAllObjectives();
        ShowObjective(messageId, std::move(message), priority);
    } else {
        // With High and Low in the queue, a Medium one goes between them, and a second Medium
        // behind the first.
        InsertByPriority(_queue, {std::move(messageId), std::move(message), priority});
    }
}

void ObjectiveMessageSystem::ShowObjective(const std::string& messageId, std::string message,
                                           MessageDisplayPriority priority) {
    if (IsBlank(messageId) || IsBlank(message) || _active.contains(messageId)) {
        return;
    }
    // Comes before Take, so that cards which have slid out by now can be used again.
    CollectCompleted();
    const Card card = &_pool.Take(*_sampleObjectiveMessage, _parent.Get());
    card->Initialize(message);
    _active[messageId] = {priority, card, std::move(message)};
}

void ObjectiveMessageSystem::ShowObjectiveIfQueued(const std::string& messageId) {
    const auto found = std::ranges::find(_queue, messageId, &QueuedObjective::messageId);
    if (found != _queue.end()) {
        // Copied, because erase ends the life of the entry that `found` points to.
        const QueuedObjective queued = *found;
        _queue.erase(found);
        ShowObjective(queued.messageId, queued.message, queued.priority);
    }
}

void ObjectiveMessageSystem::UpdateObjectiveInfo(const std::string& messageId, std::string info) {
    const auto found = _active.find(messageId);
    if (found != _active.end()) {
        found->second.card->UpdateObjectiveInfo(std::move(info));
    }
}

// None when it isn't there, or only waits for its turn.
ObjectiveMessageSystem::Card ObjectiveMessageSystem::Remove(const std::string& messageId) {
    // Drops a waiting entry too, so that a toast ending later finds nothing to show.
    std::erase_if(_queue, [&](const QueuedObjective& queued) { return queued.messageId == messageId; });
    const auto found = _active.find(messageId);
    if (found == _active.end()) {
        return nullptr;
    }
    // The card can't go to the pool yet, as it is still seen while it is ticked off or slides out.
    _completed.push_back(found->second.card);
    _active.erase(found);
    return _completed.back();
}

void ObjectiveMessageSystem::DisableObjective(const std::string& messageId) {
    if (const Card card = Remove(messageId)) {
        card->Complete();
    }
}

void ObjectiveMessageSystem::WithdrawObjective(const std::string& messageId) {
    if (const Card card = Remove(messageId)) {
        card->Restore();
    }
}

void ObjectiveMessageSystem::ClearAllObjectives() {
    _queue.clear();
    for (const auto& [messageId, active] : std::exchange(_active, {})) {
        active.card->Restore();
        _completed.push_back(active.card);
    }
}

bool ObjectiveMessageSystem::IsInSight() const {
    // Cards being ticked off don't count, since Remove has taken them out of _active.
    return std::ranges::any_of(_active, [](const auto& each) { return each.second.card->IsInSight(); });
}

// By the room that they take: one on its way out still counts.
bool ObjectiveMessageSystem::AreSeveralInSight() const {
    float height = 0.0f;
    for (const Ref<ObjectiveMessage>& card : _parent->GetComponentsInChildren<ObjectiveMessage>()) {
        height += card->GetComponent<LayoutElement>()->preferredSize.y;
    }
    // With a sample 100 high the limit is 110: one card of 100 isn't several, but heights of 100
    // and 50 are.
    return !_isHeldBack && height > 1.1f * _sampleObjectiveMessage->GetComponent<RectTransform>()->GetOwnSize().y;
}

void ObjectiveMessageSystem::SetHeldBack(bool isHeldBack) {
    // exchange gives the former state, so a repeated call with the same value does nothing.
    if (std::exchange(_isHeldBack, isHeldBack) != isHeldBack) {
        _parent->GetComponent<CanvasGroup>()->Show(!isHeldBack);
    }
}

void ObjectiveMessageSystem::EachLateFrame() {
    if (_isHeldBack) {
        for (const auto& [messageId, active] : _active) {
            // _hidesAt is on the real clock, so adding the unscaled frame time makes the countdown
            // stand still: a card with 4 seconds left has about 4 left when the hold ends.
            active.card->StayLonger(Time::GetUnscaledDelta());
        }
    }
}

// Those that have gone can be used again.
void ObjectiveMessageSystem::CollectCompleted() {
    std::erase_if(_completed, [this](const Card& card) {
        if (card && card->GetObject().IsActiveSelf()) {
            return false;
        }
        // An empty reference is dropped from the list without going to the pool.
        if (card) {
            _pool.GiveBack(*card);
        }
        return true;
    });
}

} // namespace ui
