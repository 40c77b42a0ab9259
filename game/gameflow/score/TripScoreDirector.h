#pragma once
// TripScoreDirector: tells the driver at once how he drives: a banner for each complaint, and at the stops one for each
// thing that nobody has complained about since the last one. The banners are listed in the data asset "Ride/TripScore".

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"
#include "game/gameflow/score/TripScoreLedger.h"
#include "game/jobs/JobTypes.h"
#include "game/ui/messages/GamePlayerNotificationDataSO.h"
#include "game/vehicle/BusEvents.h"

#include <map>
#include <optional>
#include <vector>

namespace vehicle {
class PlayerCollisionCounter;
}

namespace gameflow {

struct InGameNotification {
    GameplayNotificationType notificationType = GameplayNotificationType::None;
    // Either may be missing.
    engine::Ref<ui::GamePlayerNotificationDataSO> positiveNotificationSO;
    engine::Ref<ui::GamePlayerNotificationDataSO> negativeNotificationSO;
    engine::Ref<ComfortEventSO> positiveComfortEvent; // what the passengers make of it
    engine::Ref<ComfortEventSO> negativeComfortEvent;
    bool _canTriggerAtCheckPoint = false; // is praised at stops
    RECORD(InGameNotification, notificationType, positiveNotificationSO, negativeNotificationSO, positiveComfortEvent,
           negativeComfortEvent, _canTriggerAtCheckPoint)
};

class TripScoreSO : public engine::DataAsset {
    DATA_ASSET(TripScoreSO, DataAsset)

public:
    std::vector<InGameNotification> inGameNotifications;
    FIELDS(inGameNotifications)
};

class TripScoreDirector : public engine::Component {
    COMPONENT(TripScoreDirector, Component)

public:
    void Initialize(jobs::JobType jobType, vehicle::PlayerCollisionCounter& collisionCounter);
    // The ride is over: no banner lies over its end.
    void Shutdown();

    // Since the last stop: whoever goes on with a ride isn't praised for what he did before.
    std::vector<Complaints> GetComplaints() const;
    void GoOn(const std::vector<Complaints>& soFar);

private:
    void TriggerInGameNotification(GameplayNotificationType type, bool isPositive);
    void HandleNotificationOnCollision(int layer);
    void TriggerPositiveNotificationsAtCheckPoint();
    bool HasDrivenOn() const;
    engine::Routine PraiseAtStop();
    bool MatchesCurrentJob(GameplayNotificationType type) const;

    engine::Ref<TripScoreSO> _tripScore;
    jobs::JobType _jobType = jobs::JobType::Quick;
    std::map<GameplayNotificationType, int> _violationCounts; // since the last stop
    engine::Ref<engine::SceneObject> _bus;
    std::optional<engine::Vector3> _praisedAt;
    bool _initialized = false;
};

} // namespace gameflow
