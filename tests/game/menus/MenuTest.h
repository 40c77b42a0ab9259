#pragma once
// The company's menu, as a player with a prepared company finds it.

#include "engine/core/Time.h"
#include "game/career/player/PreparedPlayer.h"
#include "game/company/PreparedCompany.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/menus/home/HomeGreetings.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "tests/game/career/CareerTest.h"
#include "tests/game/ui/Player.h"

namespace menus {

class MenuTest : public career::CareerTest {
protected:
    MenuTest() {
        player::KeepGreetingsAway(); // whoever tests them adds them again
        career::PreparePlayer();
        company::PrepareCompany();
        gameflow::GameData::Load()->BeginRide();
        NewJobMenu::s_JobPlayed = false;
        OpenMenu();
    }
    ~MenuTest() override {
        engine::Time::SetScale(1.0f);
        AddHomeGreetings();
    }

    static void OpenMenu() {
        engine::World::Clear();
        engine::Scenes::Load("menu");
        engine::World::Step();
        gameflow::BundleSceneLoader::Create();
        player::Wait();
    }
};

} // namespace menus
