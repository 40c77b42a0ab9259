#pragma once
// JobBoardStandIn: stands where the job board will be. It offers one ride, always the same.

#include "game/ui/screens/CanvasScreen.h"

namespace menus {

class JobBoardStandIn : public ui::CanvasScreen {
    COMPONENT(JobBoardStandIn, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);
    static void AnnounceStandIn();

private:
    void Drive();
};

} // namespace menus
