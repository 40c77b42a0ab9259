#include "game/gameflow/end/EndScene.h"

#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "engine/scene/Scene.h"
#include "game/career/player/PlayerData.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/end/EndScreenControllerV2.h"
#include "game/gameflow/end/RideRewards.h"
#include "game/world/builders/BusAssembly.h"
#include "game/world/yard/CompanyYard.h"

#include <array>
#include <stdexcept>

using namespace engine;

namespace gameflow {

static void Build(Scene& scene) {
    world::AddBus(world::BuildCompanyYard(scene), "Bus");
    RideRewards::Add(scene);
}

static std::string ShowEndScreen(const std::vector<std::string>& arguments) {
    const Ref<RideRewards> rewards = Scenes::FindFirst<RideRewards>();
    if (!rewards) {
        throw std::invalid_argument("There is no end screen here: load the scene \"ride end\".");
    }
    std::array<float, 6> values = {8450, 500, 320, 150, 4.5f, 240};
    for (std::size_t i = 0; i < values.size(); ++i) {
        values[i] = ReadNumber<float>(arguments, i, values[i]);
    }
    const auto player = career::PlayerData::Instance();
    GameData& ride = *GameData::Load();
    ride.levelRewardData.rewardSkillPoints = static_cast<int>(values[5]);
    EndScreenInput input;
    input.startingPoint = "Chennai";
    input.destinationPoint = "Salem";
    input.totalDistance = 342'000.0f;
    input.totalTimeSpan = TimeSpan::FromMinutes(7.5);
    input.passengerCount = 34;
    input.levelCashReward = values[0];
    input.extraIncome = values[1];
    input.moneySpentedInToll = static_cast<int>(values[2]);
    input.TotalPenaltyPaid = values[3];
    input.reputation = values[4];
    input.reviews = {{"Lakshmi", "I stopped counting the overtakers. The driver never blinked.", 5.0f},
                     {"Ravi", "We wait at signals here as if the driver's mother were watching.", 4.5f},
                     {"Meena", "A red light is not a suggestion.", 2.0f},
                     {"Arjun", "The driver in front of us drove well. We only saw him briefly.", 1.5f}};
    input.rewardSkillPoints = ride.levelRewardData.rewardSkillPoints;
    input.showDoubleRewardCashAD = player->gameLevel > 0;
    input.playerCash = player->cash;
    RideRewards::KeepUntilTaken(input);
    rewards->ShowEndScreen(input);
    return "";
}

void RegisterEndScene() {
    RegisterEndScreens();
    Scenes::Register({.buildIndex = 88, .name = "ride end", .build = Build});
    Console::Add("ride.end", "[PAY EXTRA TOLLS PENALTY STARS XP]: shows the end screen with these values",
                 ShowEndScreen);
}

} // namespace gameflow
