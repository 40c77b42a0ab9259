#include "engine/device/Device.h"
#include "engine/render/Renderer.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/rendering/PerformanceBootstrap.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/settings/NewSettingsScreen.h"
#include "tests/game/menus/MenuTest.h"

#include <utility>

using namespace player;
using foundation::SettingsSaveData;

namespace menus {

using SettingsTest = MenuTest;

TEST_F(SettingsTest, AChoiceActsAtOnceAndStays) {
    const engine::DeviceFacts device = engine::Device::Get();
    engine::DeviceFacts good = device;
    good.memoryMegabytes = 8192;
    engine::Device::Override(good);
    foundation::DeviceTierManager::Init();
    rendering::PerformanceBootstrap::Boot();
    EXPECT_TRUE(Renderer::hasShadows);
    EXPECT_EQ(Renderer::lodBias, 1.0f);
    TapIcon("Settings");
    Tap("Graphics");
    Input::InjectTap(GetMiddle(*Scenes::FindAll<Toggle>().back()));
    Wait();
    EXPECT_FALSE(Renderer::hasShadows);
    Tap("High");
    Tap("Low");
    EXPECT_EQ(Renderer::lodBias, 0.5f);
    Tap("Heavy");
    Tap("Light");
    Restart();
    EXPECT_EQ(SettingsSaveData::Instance()->graphicsSaveData.AICount, 10);
    EXPECT_EQ(SettingsSaveData::Instance()->graphicsSaveData.Preset, foundation::QualityPreset::Low);
    EXPECT_FALSE(SettingsSaveData::Instance()->graphicsSaveData.isShadowsOn);
    engine::Device::Override(device);
    foundation::DeviceTierManager::Init();
    Renderer::hasShadows = true;
    Renderer::lodBias = 1.0f;
    Renderer::groundCoverReach = engine::infinity;
    Renderer::smoothsEdges = true;
    Renderer::renderScale = 1.0f;
}

TEST_F(SettingsTest, OnlyTheBestMachinesMirrorAndTheCameraIsExplainedOnce) {
    ui::NewSettingsScreen::RequestTab(ui::SettingsID::GraphicsTab);
    TapIcon("Settings");
    const engine::DeviceFacts device = engine::Device::Get();
    const auto seesReflections = [&](int megabytes, foundation::QualityPreset preset) {
        engine::DeviceFacts other = device;
        other.memoryMegabytes = other.graphicsMemoryMegabytes = megabytes;
        other.isHandheld = false;
        engine::Device::Override(other);
        foundation::DeviceTierManager::Init();
        SettingsSaveData::Change([=](SettingsSaveData& settings) { settings.graphicsSaveData.Preset = preset; });
        Wait();
        return Sees("Reflections");
    };
    EXPECT_FALSE(seesReflections(64'000, foundation::QualityPreset::High));
    EXPECT_FALSE(seesReflections(4'000, foundation::QualityPreset::Ultra));
    EXPECT_TRUE(seesReflections(64'000, foundation::QualityPreset::Ultra));
    const auto screen = Scenes::FindAll<ui::NewSettingsScreen>().front();
    screen->_reflections->SetOn(true);
    EXPECT_TRUE(SettingsSaveData::Instance()->graphicsSaveData.isReflectionsOn);

    ui::CommonPopup::Create();
    screen->_cinematicCamera->SetOn(false);
    EXPECT_FALSE(Sees("Cinematic Camera"));
    screen->_cinematicCamera->SetOn(true);
    Wait();
    Tap("Got it");
    screen->_cinematicCamera->SetOn(false);
    screen->_cinematicCamera->SetOn(true);
    EXPECT_FALSE(Sees("Got it"));

    EXPECT_TRUE(screen->_cinematicRow->IsActiveSelf());
    const auto askIsOffered = std::exchange(ui::NewSettingsScreen::askIsCinematicOffered, [] { return false; });
    SettingsSaveData::Change([](SettingsSaveData&) {});
    Wait();
    EXPECT_FALSE(screen->_cinematicRow->IsActiveSelf()) << "switched off from afar";
    ui::NewSettingsScreen::askIsCinematicOffered = askIsOffered;
    engine::Device::Override(device);
    foundation::DeviceTierManager::Init();
}

TEST_F(SettingsTest, SoundComesBackAsLoudAsItWas) {
    SettingsSaveData::Change([](SettingsSaveData& settings) { settings.volume = 0.4f; });
    TapIcon("Settings");
    EXPECT_TRUE(Sees("40 %"));
    const auto screen = Scenes::FindAll<ui::NewSettingsScreen>().front();
    Input::InjectTap(GetMiddle(*screen->_sound));
    Wait();
    EXPECT_EQ(SettingsSaveData::Instance()->volume, 0.0f);
    EXPECT_TRUE(Sees("0 %"));
    Input::InjectTap(GetMiddle(*screen->_sound));
    Wait();
    EXPECT_EQ(SettingsSaveData::Instance()->volume, 0.4f);
}

TEST_F(SettingsTest, OneSliderServesWheelAndTilt) {
    ui::NewSettingsScreen::RequestTab(ui::SettingsID::ControlTab);
    TapIcon("Settings");
    const auto screen = Scenes::FindAll<ui::NewSettingsScreen>().front();
    ASSERT_TRUE(screen->_sensitivity->GetObject().IsActive()) << "opened at another tab";
    const auto choose = [](foundation::ControllerType type) {
        SettingsSaveData::Change([type](SettingsSaveData& settings) { settings.controllerType = type; });
    };
    Input::InjectAcceleration({0.0f, -1.0f, 0.0f}); // a device that feels how it is tilted
    choose(foundation::ControllerType::Tilt);
    EXPECT_NEAR(screen->_sensitivity->GetValue(), 0.5f, 1e-4f);
    screen->_sensitivity->SetValue(1.0f);
    EXPECT_NEAR(SettingsSaveData::Instance()->tiltSensitivity, 2.0f, 1e-4f);
    choose(foundation::ControllerType::Button);
    EXPECT_FALSE(screen->_sensitivity->GetObject().IsActive());
    choose(foundation::ControllerType::Steering);
    EXPECT_EQ(screen->_sensitivity->GetValue(), 0.5f) << "the wheel's is its own";
}

} // namespace menus
