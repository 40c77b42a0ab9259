// How capable a machine is taken to be, and what becomes of the quality that its player has stored.

#include "engine/device/Device.h"
#include "game/foundation/device/DeviceTierManager.h"
#include "tests/game/career/CareerTest.h"

namespace foundation {
namespace {

using engine::Device;
using engine::DeviceFacts;
using enum DeviceCategory;

class DeviceTier : public career::CareerTest {
protected:
    ~DeviceTier() override { Play(_before); }

    static void Play(const DeviceFacts& device) {
        Device::Override(device);
        DeviceTierManager::Init();
    }

    static void PlayOnPhone(int memoryMegabytes) {
        DeviceFacts phone;
        phone.memoryMegabytes = memoryMegabytes;
        Play(phone);
    }

    static const GraphicsSaveData& Graphics() { return SettingsSaveData::Instance()->graphicsSaveData; }

private:
    DeviceFacts _before = Device::Get();
};

TEST_F(DeviceTier, FollowsFromMemoryAndGraphicsCard) {
    const struct {
        const char* card;
        int memory;
        DeviceCategory category;
    } phones[] = {{"", 2048, VeryLow},
                  {"", 16384, Flagship},
                  {"Adreno (TM) 610", 6144, Low},
                  {"Adreno (TM) 740", 6144, High},
                  {"Adreno (TM) 810", 16384, High},
                  {"Adreno (TM) 750", 16384, Flagship},
                  {"Mali-G51", 16384, VeryLow},
                  {"Mali-G68", 16384, Mid},
                  {"Mali-G72", 16384, Low},
                  {"Mali-G78", 16384, High},
                  {"Mali-G710", 16384, Ultra},
                  {"Mali-G715-Immortalis MC11", 16384, Flagship},
                  {"PowerVR Rogue GE8320", 16384, VeryLow},
                  {"PowerVR Rogue GM9446", 16384, Low},
                  {"Apple A15 GPU", 16384, Ultra}};
    PlayOnPhone(2048);
    for (const auto& [card, memory, category] : phones) {
        EXPECT_EQ(DeviceTierManager::Classify(memory, 256, card), category) << card << ", " << memory;
    }
    DeviceFacts desktop = Device::Get();
    desktop.isHandheld = false;
    Play(desktop);
    for (const auto& [graphicsMemory, category] :
         {std::pair{12'282, Flagship}, {2048, High}, {0, Flagship}, {300, VeryLow}}) {
        EXPECT_EQ(DeviceTierManager::Classify(16384, graphicsMemory, "Mali-T720"), category) << graphicsMemory;
    }
}

TEST_F(DeviceTier, ChoosesForANewPlayerAndKeepsWhatAnOldOneHas) {
    PlayOnPhone(2048);
    EXPECT_EQ(Graphics().Preset, QualityPreset::Low);
    EXPECT_FALSE(Graphics().isShadowsOn);
    SettingsSaveData::Change(
        [](SettingsSaveData& settings) { settings.graphicsSaveData.Preset = QualityPreset::Ultra; });
    EXPECT_EQ(DeviceTierManager::GetCurrentPreset(), QualityPreset::Low); // more than it can draw

    const struct {
        GraphicsSaveData stored;
        int memory;
        QualityPreset preset;
    } players[] = {{{.GraphicsType = GraphicsType::UltraHigh, .IsFirstTime = false}, 3000, QualityPreset::Mid}, // once
                   {{.IsFirstTime = false, .Preset = QualityPreset::Ultra, .migrated = true, .presetClamped = true},
                    3000,
                    QualityPreset::Ultra},
                   {{.IsFirstTime = false, .Preset = QualityPreset::Low, .migrated = true}, 16384, QualityPreset::Low}};
    for (const auto& [stored, memory, preset] : players) {
        SettingsSaveData::Change([&](SettingsSaveData& settings) { settings.graphicsSaveData = stored; });
        PlayOnPhone(memory);
        EXPECT_EQ(DeviceTierManager::GetCurrentPreset(), preset) << memory;
        Restart();
        EXPECT_EQ(Graphics().Preset, preset) << memory;
        EXPECT_TRUE(Graphics().presetClamped);
    }
}

} // namespace
} // namespace foundation
