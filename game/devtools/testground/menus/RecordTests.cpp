// Pages that show the player's records while they change.

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/career/player/PlayerData.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/menus/MenuTesting.h"
#include "game/gameflow/end/SessionInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/requirements/JobRequirementController.h"
#include "game/liveops/cloud/CloudSaveService.h"

#include <map>

using namespace engine;
using career::PlayerData;
using garage::GarageSaveData;
using liveops::CloudSaveService;

namespace devtools {

namespace {

class GarageSaveDataDisplay : public Component {
    COMPONENT(GarageSaveDataDisplay, Component)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Add a bus", this, &GarageSaveDataDisplay::CreateTruckSaveDataForTesting);
        panel.AddButton("Clear all buses", this, &GarageSaveDataDisplay::ClearTruckSaveData);
        panel.Say([] { return Format("Trucks Count {0}", GarageSaveData::Instance()->truckSaveDatas.size()); });
    }

    void CreateTruckSaveDataForTesting() { GiveBus(); }

    void ClearTruckSaveData() {
        GarageSaveData::InOneWrite([] {
            while (GarageSaveData::HasTrucks()) {
                GarageSaveData::DeleteTruckSaveData(GarageSaveData::Instance()->truckSaveDatas.back()->uniqueID);
            }
        });
    }
};

class PlayerDataDisplay : public Component {
    COMPONENT(PlayerDataDisplay, Component)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Read it again", this, [] { PlayerData::Load(); });
        panel.AddButton("One level up", this, &PlayerDataDisplay::IncreaseExp);
        panel.AddButton("Clear", this, &PlayerDataDisplay::ClearPlayerData);
        panel.Say(&PlayerDataDisplay::Describe);
    }

    static std::string Describe() {
        const auto player = PlayerData::Instance();
        return Format("Cash : {0}\nGems : {1}\nSkill points : {2}\nkeys : {3}\nTripScore : {4}\nGameLevel : {5}\n"
                      "GameExp : {6}\nPlayerName : {7}\nCompanyName : {8}\nRides since the start : {9}",
                      player->cash, player->gems, player->skillPoints, player->keys, player->tripScore,
                      player->gameLevel, player->gameExp, player->playerName, player->companyName,
                      gameflow::SessionInfo::PlayedLevelsCount);
    }

    void IncreaseExp() {
        ++PlayerData::Instance()->gameLevel;
        PlayerData::Save();
    }

    // Names, gems and keys stay.
    void ClearPlayerData() {
        const auto player = PlayerData::Instance();
        player->cash = 0;
        player->gameExp = 0;
        player->gameLevel = 1;
        PlayerData::Save();
    }
};

// With a folder beside the copy of the saves as the cloud.
class GamesServiceSaveTesting : public Component {
    COMPONENT(GamesServiceSaveTesting, Component)

private:
    void WhenStarted() {
        Scenes::KeepAcrossLoads(GetObject()); // the menu begins anew with what was restored
        CloudSaveService::restoredSaveData.Add(this, [this](bool /*hasChanged*/) { ++_restored; });
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Sign in", this, &GamesServiceSaveTesting::SignIn);
        panel.AddButton("Save", this, [] { CloudSaveService::Get()->SaveData(); });
        panel.AddButton("Load", this, [] { CloudSaveService::Get()->LoadData(); });
        panel.Say([this] {
            const std::string status =
                CloudSaveService::IsSignedIn() ? CloudSaveService::Get()->GetStatus() : "Offline";
            return Format("{0}\nRestored: {1}", status, _restored);
        });
    }

    void SignIn() {
        const std::filesystem::path folder = Files::GetDataFolder() / "Cloud";
        std::filesystem::create_directories(folder);
        CloudSaveService::Get()->SignIn(folder.string());
    }

    int _restored = 0; // made at run time
};

class JobRequirementTester : public Component {
    COMPONENT(JobRequirementTester, Component)

public:
    int masterLevel = 5;
    FIELDS(masterLevel)

private:
    void WhenStarted() {
        GiveBus();
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Draw a board", this, &JobRequirementTester::Test);
        _board = &panel.AddText("");
        Test();
    }

    void Test() {
        std::map<std::string, int> contracts;
        for (const jobs::JobRequirementInfo& info : jobs::JobRequirementController().GetJobRequirements(masterLevel)) {
            ++contracts[Format("{0}{1}", ToText(info.busType), info.isLocked ? ": " + info.message : "")];
        }
        std::string lines;
        for (const auto& [words, count] : contracts) {
            lines += Format("{0} x {1}\n", count, words);
        }
        _board->SetText(lines);
    }

    Ref<Label> _board; // made at run time
};

COMPONENT_CODE(GarageSaveDataDisplay)
COMPONENT_CODE(PlayerDataDisplay)
COMPONENT_CODE(GamesServiceSaveTesting)
COMPONENT_CODE(JobRequirementTester)

const TestPages pages = {
    {"garage record", TestBase::Menu, "how many buses it holds", &AddTester<GarageSaveDataDisplay>},
    {"player data", TestBase::Menu, "all balances and names", &AddTester<PlayerDataDisplay>},
    {"cloud", TestBase::Menu, "saves to a folder, and loads from it", &AddTester<GamesServiceSaveTesting>},
    {"job requirements", TestBase::Menu, "what contracts ask for", &AddTester<JobRequirementTester>},
};

} // namespace

} // namespace devtools
