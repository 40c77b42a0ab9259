#pragma once
// CustomModeTab: the way from the job board to rides of the player's own choice, or what he lacks for them.

#include "game/menus/jobs/JobTab.h"

namespace menus {

class CustomModeTab : public JobTab {
    COMPONENT(CustomModeTab, JobTab)

public:
    static CustomModeTab& Add(engine::SceneObject& filters);

    void Take() override {} // it has no list

private:
    void Fill() override;
};

} // namespace menus
