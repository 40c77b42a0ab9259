#pragma once
// PlayerStatsController: the screen that shows what the player has done in all his time.

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/screens/CanvasScreen.h"

#include <functional>

namespace career {

class PlayerStatsController : public ui::CanvasScreen {
    COMPONENT(PlayerStatsController, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    // Answered by those who keep them.
    static inline std::function<int()> askDrivers;
    static inline std::function<int()> askBuses;

    static void Build(engine::SceneObject& root);

    Ref<engine::Image> playerAvatar;
    Ref<engine::Label> playerName;
    Ref<engine::Label> driversCount;
    Ref<engine::Label> vehicleCount;
    Ref<engine::Label> distanceTravelled;
    Ref<engine::Label> passengerPicked;
    Ref<engine::Label> jobsTaken;
    Ref<engine::Label> moneyEarned;
    FIELDS(playerAvatar, playerName, driversCount, vehicleCount, distanceTravelled, passengerPicked, jobsTaken,
           moneyEarned)

protected:
    void OnOpenStart() override;
};

} // namespace career
