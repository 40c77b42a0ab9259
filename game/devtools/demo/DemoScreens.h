#pragma once
// The screens of the demo. All lie over the yard with the company's bus.

#include "engine/ui/Label.h"
#include "game/ui/Theme.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

#include <string>

namespace ui::screens {
inline constexpr ScreenName demoFeatures{"Features"};
}

namespace devtools {

struct DemoJob {
    std::string from;
    std::string to;
    int kilometres = 0;
    int passengers = 0;
    std::string departure; // "10:45"
    int pay = 0;
};

// The company, its next ride, and the ways to the other screens. Takes a DemoJob as its next ride.
class DemoHome : public ui::CanvasScreen {
    COMPONENT(DemoHome, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::Label> nextRide;
    engine::Ref<engine::Label> nextRideDetails;
    engine::Ref<engine::SceneObject> collectButton;
    FIELDS(nextRide, nextRideDetails, collectButton)

protected:
    void OnOpenStart() override;

private:
    void CollectFares();
    void ShowJobs();
    void ShowSettings();
    void ShowFeatures();
    void BuyBus();
};

class DemoJobs : public ui::CanvasScreen {
    COMPONENT(DemoJobs, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::SceneObject> rows;
    FIELDS(rows)

protected:
    void OnInit() override;

private:
    void AddJob(const DemoJob& job);
    void AskToTake(const DemoJob& job);
};

class DemoSettings : public ui::CanvasScreen {
    COMPONENT(DemoSettings, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);
};

// Parts of the interface that can be tried out. Their list is in DemoFeatures.cpp.
class DemoFeatures : public ui::CanvasScreen {
    COMPONENT(DemoFeatures, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::SceneObject> rows;
    FIELDS(rows)

protected:
    void OnInit() override;
};

} // namespace devtools
