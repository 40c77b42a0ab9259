#pragma once
// ToastMessageSystem: short messages that pop up, a few at a time, and go by themselves. The others wait, the most
// important ones in front.

#include "engine/animation/Tween.h"
#include "engine/ui/Label.h"
#include "game/foundation/structures/CopyPool.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/ui/messages/MessageSO.h"

#include <functional>
#include <set>

namespace ui {

class ToastMessage : public engine::Component {
    COMPONENT(ToastMessage, Component)

public:
    using Callback = std::function<void(ToastMessage&)>;

    // Pops up, and calls back when it has gone again.
    void Initialize(std::string messageId, std::string message, Callback onComplete);
    // It is said again while it can be read: its time begins anew.
    void StayLonger();
    // Gone at once, without the callback.
    void ForceComplete();
    void Restore();

    const std::string& GetMessageId() const { return _messageId; }
    bool IsRead() const; // it has been there for long enough

    engine::Ref<engine::Label> _messageTxt;
    bool isUnscaled = false;        // comes and goes while the world is held
    bool leavesWhenTouched = false; // a press means that it was read and is in the way
    FIELDS(_messageTxt, isUnscaled, leavesWhenTouched)

private:
    void EachLateFrame();
    bool IsTouched() const;
    void StopTweens();
    void LeaveAfter(float seconds);

    double _shownAt = 0.0;
    bool _isLeaving = false; // before its time
    std::string _messageId;
    Callback _onComplete;
    engine::Ref<engine::Tween> _tweenIn;
    engine::Ref<engine::Tween> _tweenOut;
};

class ToastMessageSystem : public engine::Component {
    COMPONENT(ToastMessageSystem, Component)

public:
    engine::Ref<ToastMessage> _sampleToastMessage;
    engine::Ref<engine::SceneObject> _toastParent;
    int _maxToastCount = 2; // at the same time
    FIELDS(_sampleToastMessage, _toastParent, _maxToastCount)

    // A message that already shows stays for longer; one that already waits isn't added again.
    void ShowToast(engine::Ref<MessageSO> messageSO, MessageDisplayPriority priority);
    void DisableToastByMessageID(const std::string& messageId);
    void ClearAllToasts();
    // While something else has their place, all toasts wait. One that was interrupted before it could be read is shown
    // again afterwards.
    void SetHeldBack(bool isHeldBack);
    // So much of the screen's right side is covered: toasts move into the middle of what is left free.
    void SetCovered(float width);
    bool IsInSight() const { return !_active.empty(); } // one of them

    // A toast has been there for its whole time; with the id of its message.
    engine::Event<std::string> OnToastMessageShowed;

private:
    using Toast = engine::Ref<ToastMessage>;

    struct QueuedToast {
        engine::Ref<MessageSO> messageSO;
        MessageDisplayPriority priority;
    };

    struct ActiveToast {
        QueuedToast shown;
        Toast toast;
    };

    bool HasRoom() const { return !_isHeldBack && static_cast<int>(_active.size()) < _maxToastCount; }
    std::vector<ActiveToast>::iterator FindActive(const std::string& messageId);
    void SpawnToast(const QueuedToast& next);
    void OnToastCompleted(ToastMessage& toast);
    void ShowQueued();
    void ReturnToast(const Toast& toast);

    foundation::CopyPool<ToastMessage> _pool;
    std::vector<ActiveToast> _active; // in the order shown
    std::vector<QueuedToast> _queue;
    std::set<std::string> _knownMessages; // that show or wait
    bool _isHeldBack = false;
    float _covered = 0.0f;
};

} // namespace ui
