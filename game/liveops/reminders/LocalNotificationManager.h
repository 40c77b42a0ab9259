#pragma once
// LocalNotificationManager: reminds the player of the company on his desktop, some hours after he hid or closed the
// game. When he shows it again, that is forgotten; what he asked to be reminded of stays. The settings' notifications
// switch them off.

#include "engine/core/DateTime.h"
#include "engine/scene/Component.h"
#include "game/liveops/reminders/LocalNotificationSO.h"

#include <functional>
#include <map>

namespace liveops {

class LocalNotificationManager : public engine::Component {
    COMPONENT(LocalNotificationManager, Component)

public:
    static engine::Ref<LocalNotificationManager> Instance() { return _instance; }
    static void Initialize(); // at start-up

    // One waits for each id: a later one takes its place. What was shown under it isn't shown again.
    void SetNotification(const std::string& internalId, const LocalNotificationSO& notification, engine::DateTime time);
    // At its own hour.
    void SetNotification(const LocalNotificationSO& notification);
    void ClearNotifications();

    static engine::DateTime GetTargetTime(const LocalNotificationSO& notification); // local

    // With the names and emoji in it.
    static std::string Compose(const std::string& text);

    // Whether the player wants reminders at all.
    static void AskNotificationPermission(const std::function<void(bool isGranted)>& callback);

    // What he would be reminded of, if he hid the game now.
    void ScheduleGameDefaultNotification();

private:
    void WhenPaused(bool isPaused);
    void WhenQuitting();
    void ForgetAbsence();
    // After so many whole hours, both included, but not before `leastSeconds` have passed.
    void SetRandom(const std::string& internalId, const LocalNotificationTexts::Texts& texts, int first, int last,
                   float leastSeconds = 0.0f);
    void SetRegular();

    std::map<std::string, int> _scheduledNotifications; // numbers by id
    std::map<std::string, int> _askedFor;               // those that waited when he hid the game
    bool _scheduledOnPause = false;

    static inline engine::Ref<LocalNotificationManager> _instance;
};

} // namespace liveops
