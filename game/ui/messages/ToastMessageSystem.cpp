#include "game/ui/messages/ToastMessageSystem.h"

#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/messages/CardRoom.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(ToastMessage)
COMPONENT_CODE(ToastMessageSystem)

// --- One toast ---

static constexpr float popSeconds = 0.25f; // in and out
static constexpr float readingSeconds = 3.0f;

void ToastMessage::Initialize(std::string messageId, std::string message, Callback onComplete) {
    GetObject().SetActive(true);
    StopTweens();
    _messageId = std::move(messageId);
    _onComplete = std::move(onComplete);
    _messageTxt->SetText(std::move(message));
    _shownAt = Time::GetUnscaledNow();
    _isLeaving = false;
    GetObject().SetLocalScale({});
    _tweenIn = &ScaleTo(GetObject(), Vector3::One(), popSeconds).SetEase(Ease::OutBack).SetUnscaled(isUnscaled);
    LeaveAfter(readingSeconds);
}

void ToastMessage::LeaveAfter(float seconds) {
    _tweenOut = &ScaleTo(GetObject(), {}, popSeconds).SetEase(Ease::InBack).SetDelay(seconds).SetUnscaled(isUnscaled);
}

void ToastMessage::StayLonger() {
    if (_tweenOut && !_isLeaving && GetObject().GetLocalScale() == Vector3::One()) {
        _tweenOut->Kill();
        LeaveAfter(readingSeconds);
    }
}

bool ToastMessage::IsRead() const {
    constexpr double shortest = 1.2; // seconds
    return Time::GetUnscaledNow() - _shownAt > shortest;
}

bool ToastMessage::IsTouched() const { return leavesWhenTouched && Input::IsPointerDown() && IsRead(); }

// The toast is over, or another scene has ended all movements.
void ToastMessage::EachLateFrame() {
    if (_tweenOut && !_isLeaving && IsTouched()) {
        _tweenOut->Kill();
        LeaveAfter(0.0f);
        _isLeaving = true;
    }
    TakeRoom(*this, GetObject().GetLocalScale().y);
    if (!_tweenOut) {
        _onComplete(*this);
    }
}

void ToastMessage::ForceComplete() {
    StopTweens();
    GetObject().SetLocalScale({});
    GetObject().SetActive(false);
}

void ToastMessage::Restore() {
    StopTweens();
    GetObject().SetActive(false);
}

void ToastMessage::StopTweens() {
    for (const Ref<Tween>& tween : {_tweenIn, _tweenOut}) {
        if (tween) {
            tween->Kill();
        }
    }
}

// --- All of them ---

void ToastMessageSystem::ShowToast(Ref<MessageSO> messageSO, MessageDisplayPriority priority) {
    if (IsBlank(messageSO->GetMessage(MessageType::Toast))) {
        return;
    }
    if (priority == MessageDisplayPriority::Mono) {
        ClearAllToasts();
    }
    if (_knownMessages.contains(messageSO->messageId)) {
        if (const auto shown = FindActive(messageSO->messageId); shown != _active.end()) {
            shown->toast->StayLonger();
        }
        return;
    }
    if (HasRoom()) {
        SpawnToast({messageSO, priority});
    } else {
        InsertByPriority(_queue, {messageSO, priority});
        _knownMessages.insert(messageSO->messageId);
    }
}

std::vector<ToastMessageSystem::ActiveToast>::iterator ToastMessageSystem::FindActive(const std::string& messageId) {
    return std::ranges::find(_active, messageId,
                             [](const ActiveToast& active) { return active.shown.messageSO->messageId; });
}

void ToastMessageSystem::SpawnToast(const QueuedToast& next) {
    const Toast toast = &_pool.Take(*_sampleToastMessage, _toastParent.Get());
    const std::string& messageId = next.messageSO->messageId;
    _knownMessages.insert(messageId);
    toast->GetObject().SetAsLastSibling();
    toast->Initialize(messageId, next.messageSO->GetMessage(MessageType::Toast),
                      [this](ToastMessage& shown) { OnToastCompleted(shown); });
    _active.push_back({next, toast});
}

void ToastMessageSystem::OnToastCompleted(ToastMessage& toast) {
    const auto found = std::ranges::find(_active, Toast(&toast), &ActiveToast::toast);
    if (found != _active.end()) {
        const std::string messageId = toast.GetMessageId();
        _active.erase(found);
        if (!messageId.empty()) {
            OnToastMessageShowed.Raise(messageId);
            _knownMessages.erase(messageId);
        }
    }
    ReturnToast(&toast);
    ShowQueued();
}

void ToastMessageSystem::ShowQueued() {
    while (!_queue.empty() && HasRoom()) {
        const QueuedToast next = _queue.front();
        _queue.erase(_queue.begin());
        SpawnToast(next);
    }
}

// What is stopped early gives its place free like any other, but wasn't shown.
void ToastMessageSystem::DisableToastByMessageID(const std::string& messageId) {
    if (IsBlank(messageId)) {
        return;
    }
    std::erase_if(_queue, [&](const QueuedToast& queued) { return queued.messageSO->messageId == messageId; });
    _knownMessages.erase(messageId);
    const auto found = FindActive(messageId);
    if (found == _active.end()) {
        return;
    }
    const Toast toast = found->toast;
    _active.erase(found);
    toast->ForceComplete();
    ReturnToast(toast);
    ShowQueued();
}

void ToastMessageSystem::ClearAllToasts() {
    _queue.clear();
    _knownMessages.clear();
    for (const ActiveToast& active : std::exchange(_active, {})) {
        active.toast->ForceComplete();
        ReturnToast(active.toast);
    }
}

void ToastMessageSystem::SetHeldBack(bool isHeldBack) {
    if (std::exchange(_isHeldBack, isHeldBack) == isHeldBack) {
        return;
    }
    if (isHeldBack) {
        for (const ActiveToast& active : std::vector(_active)) {
            active.toast->ForceComplete();
            if (active.toast->IsRead()) {
                OnToastCompleted(*active.toast);
            } else {
                _active.erase(FindActive(active.shown.messageSO->messageId));
                InsertByPriority(_queue, active.shown);
                ReturnToast(active.toast);
            }
        }
    }
    ShowQueued();
}

void ToastMessageSystem::SetCovered(float width) {
    constexpr float seconds = 0.3f;
    if (std::exchange(_covered, width) != width) {
        AnchoredMoveXTo(*_toastParent->GetComponent<RectTransform>(), -0.5f * width, seconds);
    }
}

void ToastMessageSystem::ReturnToast(const Toast& toast) {
    toast->Restore();
    _pool.GiveBack(*toast);
}

} // namespace ui
