#pragma once
// ObjectiveMessageSystem: cards at the edge of the screen that say what the driver has to do. A card makes room for the
// road after a few seconds, and comes back when there is news of it, until the thing is done.

#include "engine/animation/Tween.h"
#include "engine/ui/Label.h"
#include "game/foundation/structures/CopyPool.h"
#include "game/ui/messages/MessageDisplayPriority.h"

#include <map>
#include <vector>

namespace ui {

class ObjectiveMessage : public engine::Component {
    COMPONENT(ObjectiveMessage, Component)

public:
    static constexpr float shownSeconds = 6.0f;

    // Slides in from the left.
    void Initialize(std::string title);
    void UpdateObjectiveInfo(std::string info);
    // Ticks it off, in sight of the driver, before it goes.
    void Complete();
    // Slides out, and is inactive then.
    void Restore();
    bool IsInSight() const { return _hidesAt > 0.0; }
    void StayLonger(double seconds);

    engine::Ref<engine::RectTransform> _animateRect;
    engine::Ref<engine::Label> _messageTitle;
    engine::Ref<engine::Label> _objectiveInfo; // how far it is done
    engine::Ref<engine::Graphic> _tick;
    FIELDS(_animateRect, _messageTitle, _objectiveInfo, _tick)

private:
    void EachLateFrame();
    engine::Tween& MoveTo(float x);
    void SlideIn();
    void SetCompleted(bool isDone);
    engine::Routine TickOff();

    engine::Ref<engine::Tween> _moveTween;
    double _hidesAt = 0.0; // on the real clock; 0 when it is out of sight
};

class ObjectiveMessageSystem : public engine::Component {
    COMPONENT(ObjectiveMessageSystem, Component)

public:
    engine::Ref<ObjectiveMessage> _sampleObjectiveMessage;
    engine::Ref<engine::SceneObject> _parent;
    FIELDS(_sampleObjectiveMessage, _parent)

    // Keeps it until ShowObjectiveIfQueued. A Mono one takes the place of all others at once.
    void QueueObjective(std::string messageId, std::string message, MessageDisplayPriority priority);
    void ShowObjective(const std::string& messageId, std::string message, MessageDisplayPriority priority);
    void ShowObjectiveIfQueued(const std::string& messageId);
    void UpdateObjectiveInfo(const std::string& messageId, std::string info);
    void DisableObjective(const std::string& messageId);  // it is done: ticked off
    void WithdrawObjective(const std::string& messageId); // it holds no longer
    void ClearAllObjectives();
    bool IsInSight() const;         // one of the cards
    bool AreSeveralInSight() const; // also one that goes: the lower ones reach down to what people say
    // While a paper or a menu lies in their place nobody sees the cards. They have their time after that.
    void SetHeldBack(bool isHeldBack);

private:
    using Card = engine::Ref<ObjectiveMessage>;

    struct ActiveObjective {
        MessageDisplayPriority priority;
        Card card;
        std::string message;
    };

    struct QueuedObjective {
        std::string messageId;
        std::string message;
        MessageDisplayPriority priority;
    };

    void EachLateFrame();
    Card Remove(const std::string& messageId);
    void CollectCompleted();

    std::vector<Card> _completed; // that are still seen
    foundation::CopyPool<ObjectiveMessage> _pool;
    std::map<std::string, ActiveObjective> _active; // by message id
    std::vector<QueuedObjective> _queue;
    bool _isHeldBack = false;
};

} // namespace ui
