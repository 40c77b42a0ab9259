#pragma once
// CustomModeTab: the player's own routes: each way between two cities where he has an office, at the hour that he
// chooses, in the bus of his yard.

#include "game/jobs/records/JobLevelData.h"
#include "game/menus/jobs/JobTab.h"
#include "game/ui/ride/NamedTabs.h"

namespace menus {

class CustomModeTab : public JobTab {
    COMPONENT(CustomModeTab, JobTab)

public:
    static CustomModeTab& Add(engine::SceneObject& filters);

    void Take() override;

    Ref<ui::NamedTabs> _startTimes;
    FIELDS(_startTimes)

private:
    void Fill() override;
    void FindCustomRoutes();
    void CreateCustomModeCards(int startTime);

    std::vector<jobs::JobLevelData> _customRoutes;
};

} // namespace menus
