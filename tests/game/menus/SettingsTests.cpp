#include "engine/render/Renderer.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/rendering/PerformanceBootstrap.h"
#include "tests/game/menus/MenuTest.h"

using namespace player;
using foundation::SettingsSaveData;

namespace menus {

using SettingsTest = MenuTest;

TEST_F(SettingsTest, AChoiceActsAtOnceAndStays) {
    rendering::PerformanceBootstrap::Start();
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
    Restart();
    EXPECT_EQ(SettingsSaveData::Instance()->graphicsSaveData.Preset, foundation::QualityPreset::Low);
    EXPECT_FALSE(SettingsSaveData::Instance()->graphicsSaveData.isShadowsOn);
    Renderer::hasShadows = true;
    Renderer::lodBias = 1.0f;
    Renderer::smoothsEdges = true;
}

} // namespace menus
