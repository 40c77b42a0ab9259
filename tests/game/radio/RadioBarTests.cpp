#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/radio/bar/RadioControllerUI.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/vehicle/hud/AmenitiesOptionsUI.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/vehicle/sounds/GameAudioVolume.h"
#include "tests/game/ui/Player.h"

#include <algorithm>
#include <thread>

using namespace engine;

namespace radio {

static Ref<RadioControllerUI> Open() {
    Scenes::Register(
        {.buildIndex = 903, .name = "radio bar", .build = [](Scene& scene) { vehicle::AddRideHud(scene); }});
    Scenes::Load("radio bar");
    player::Wait(1);
    return Scenes::FindFirst<RadioControllerUI>();
}

TEST(RadioBar, PlaysFoldsAndLowersTheGame) {
    const Ref<RadioControllerUI> ui = Open();
    const auto play = [&](PlaybackState wanted) {
        ui->TogglePlayPause();
        for (int i = 0; i < 100'000 && RadioController::Get()->GetState() != wanted; ++i) { // its song is being made
            World::Step();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        player::Wait(1);
    };
    const float before = vehicle::GameAudioVolume::GetLevel();
    foundation::SettingsSaveData::Change([](auto& settings) { settings.radioVolume = 0.0f; });
    play(PlaybackState::Playing);
    EXPECT_EQ(foundation::SettingsSaveData::Instance()->radioVolume, 1.0f);
    EXPECT_EQ(ui->stationText->GetText(), "Marigold FM");
    EXPECT_NEAR(vehicle::GameAudioVolume::GetLevel(), 0.45f * before, 0.01f);
    EXPECT_EQ(StoredSettings::GetInt("zel_radio_resume_next_ride"), 1);
    ui->bar->ShowExtended();
    player::Wait(1);
    EXPECT_EQ(ui->bar->extended->alpha, 1.0f);
    ui->TogglePlaylist();
    player::Wait();
    Input::InjectTap(player::GetMiddle(*ui->stationText));
    player::Wait();
    EXPECT_TRUE(ui->list->IsActiveSelf());
    Input::InjectTap({Window::GetSize().x * 0.5f, Window::GetSize().y * 0.3f});
    player::Wait();
    EXPECT_FALSE(ui->list->IsActiveSelf() || ui->bar->IsExtendedShown()) << "the player tapped beside it";
    ui->bar->ShowExtended();
    player::Wait(6);
    EXPECT_EQ(ui->bar->extended->alpha, 0.0f);
    EXPECT_EQ(ui->bar->container->alpha, 1.0f);

    play(PlaybackState::Paused);
    EXPECT_NEAR(vehicle::GameAudioVolume::GetLevel(), before, 0.01f);
    EXPECT_EQ(StoredSettings::GetInt("zel_radio_resume_next_ride"), 0);
    player::Wait(6);
    EXPECT_EQ(ui->bar->container->alpha, 0.0f) << "nothing plays";
    World::Clear();
}

// Both may be open at once: "1" changed the station and switched off the sockets.
TEST(RadioBar, SharesNoKeyWithTheDrawer) {
    const Ref<RadioControllerUI> ui = Open();
    Scenes::FindFirst<vehicle::AmenitiesOptionsUI>()->Initialize(std::vector<vehicle::AmenitySwitch>(5));
    const auto all = Scenes::FindAll<ui::ButtonKey>();
    const auto own = ui->GetObject().GetComponentsInChildren<ui::ButtonKey>();
    EXPECT_FALSE(own.empty());
    for (const Ref<ui::ButtonKey>& each : own) {
        EXPECT_EQ(std::ranges::count(all, each->key, [](const auto& other) { return other->key; }), 1)
            << ToText(each->key);
    }
    World::Clear();
}

} // namespace radio
