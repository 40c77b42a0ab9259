#pragma once
// NewJobCard: a job on the board, as a ticket: the lent bus in its company's paint, the way with its length, time and
// departure, and the pay. The bus and the company's sign take turns.

#include "engine/animation/Tween.h"
#include "game/company/drivers/EmployeeInfo.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/menus/garage/BusPhoto.h"
#include "game/ui/ride/Ticket.h"

#include <optional>

namespace menus {

// How the board shows a length: "Short Route" on green.
struct JobDistanceLook {
    engine::Color color;
    std::string label;
};

class NewJobCard : public engine::Component {
    COMPONENT(NewJobCard, Component)

public:
    // For a driver it says how long he takes, and what he brings.
    static NewJobCard& Add(engine::SceneObject& list, const jobs::JobLevelData& job,
                           const company::EmployeeSO* driver = nullptr);

    const jobs::JobLevelData& GetJob() const { return _job; }
    void SetChosen(bool isChosen) { GetComponent<ui::Ticket>()->SetChosen(isChosen); }

    // --- What the board shows elsewhere, too ---

    static JobDistanceLook GetJobDistanceColor(jobs::DistanceType length);
    static engine::Color GetPaint(const jobs::JobLevelData& job, bool isForDriver = false); // of the bus that drives it
    // The same bus; none when nobody knows yet which one.
    static std::optional<BusPhoto> GetPhoto(const jobs::JobLevelData& job, bool isForDriver = false);
    static std::string GetBusName(const jobs::JobLevelData& job, bool isForDriver = false); // or of who lends it
    static std::string GetRoute(world::TerrainID source, world::TerrainID destination);     // "Chennai – Salem"
    static std::string GetRoute(const jobs::JobLevelData& job) { return GetRoute(job.sourceID, job.destinationID); }
    static std::string GetDeparture(const weather::EnvironmentWeatherWithTime& departure); // "7:30 AM"

private:
    void WhenEnabled();
    void WhenDisabled();
    void StartIconSwitchAnimation();
    engine::Ref<engine::SceneObject> AddLendersSign(engine::SceneObject& window) const;

    jobs::JobLevelData _job;
    engine::Ref<engine::Tween> _iconSwitchSequence;
};

} // namespace menus
