#pragma once
// RouteDemandController: how the people who travel on a way spread over the classes of buses, as bars.

#include "engine/ui/Controls.h"
#include "game/garage/VehicleIds.h"

namespace jobs {
struct JobLevelData;
}

namespace menus {

class RouteDemandController : public engine::Component {
    COMPONENT(RouteDemandController, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static RouteDemandController& Add(engine::SceneObject& card);

    // Nothing changes for a way that the tables don't know.
    void SetRouteDemand(const jobs::JobLevelData& job);
    void SetOwnClass(garage::BusType busType); // stands out

    std::vector<Ref<engine::Image>> busTierFillBar; // class by class, as the other two
    std::vector<Ref<engine::Label>> busTierName;
    std::vector<Ref<engine::Label>> busTierPercentage;
    FIELDS(busTierFillBar, busTierName, busTierPercentage)

private:
    std::string _jobID; // whose demand was drawn
    std::vector<garage::BusType> _classes;
};

} // namespace menus
