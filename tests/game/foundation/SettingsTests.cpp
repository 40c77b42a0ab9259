/*
 * Changes settings through console commands and SettingsSaveData::Change, then checks both the
 * running game and what is left after Restart. The commands act on one shared settings object and
 * one listener volume, so the steps of a test build on the state before them. The last tests spoil
 * or replace the stored file before a restart to see which values are read back.
 */
#include "game/foundation/settings/SettingsSaveData.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Console.h"
#include "game/vehicle/sounds/GameAudioVolume.h"
#include "tests/game/StoredRecords.h"
#include "tests/game/career/CareerTest.h"

#include <cmath>
#include <fstream>
#include <stdexcept>

namespace foundation {
namespace {

class Settings : public career::CareerTest {
protected:
    static void Run(const char* command) {
        std::string output;
        engine::Console::Run(command, output);
    }
};

TEST_F(Settings, AreKeptAndActAtOnce) {
    vehicle::GameAudioVolume::FollowSettings();
    Run("settings.set volume 0.25");
    Run("settings.set mirrorsOn true");
    EXPECT_EQ(engine::AudioListener::GetVolume(), 0.25f);
    Run("settings.set volume 7");    // the loudest there is
    Run("settings.set volume loud"); // refused
    EXPECT_EQ(engine::AudioListener::GetVolume(), 1.0f);
    // Ducking multiplies the chosen volume, 1 * 0.5, and a change to another setting must not undo
    // it. With the volume at 0 the result stays 0, ducked or not.
    vehicle::GameAudioVolume::SetDucked(true, 0.5f, 0.0f); // under the radio
    Run("settings.set mirrorsOn false");
    EXPECT_EQ(engine::AudioListener::GetVolume(), 0.5f);
    Run("settings.set volume 0");
    EXPECT_EQ(engine::AudioListener::GetVolume(), 0.0f);
    vehicle::GameAudioVolume::SetDucked(false, 1.0f, 0.0f);
    EXPECT_EQ(engine::AudioListener::GetVolume(), 0.0f);
    Run("settings.set mirrorsOn true");
    Run("settings.set volume 0.5");

    Restart();
    const auto settings = SettingsSaveData::Instance();
    EXPECT_EQ(settings->volume, 0.5f);
    EXPECT_TRUE(settings->mirrorsOn);
    EXPECT_EQ(settings->steeringSensitivityPercent, 0.5f);
    EXPECT_EQ(settings->graphicsSaveData.AICount, 30);
    Run("settings.set volume 1");
}

TEST_F(Settings, ChangeWholeOrNotAtAll) {
    // Throws after the first assignment: if Change worked on the live settings, the 0.1 would
    // remain.
    const auto fail = [](SettingsSaveData& settings) {
        settings.volume = 0.1f;
        throw std::runtime_error("half way");
    };
    EXPECT_THROW(SettingsSaveData::Change(fail), std::runtime_error);
    EXPECT_EQ(SettingsSaveData::Instance()->volume, 1.0f);
    // NaN is not kept; the value reads 0.5 afterwards.
    SettingsSaveData::Change([](SettingsSaveData& settings) { settings.transparencyValue = std::nanf(""); });
    EXPECT_EQ(SettingsSaveData::Instance()->transparencyValue, 0.5f);
}

TEST_F(Settings, OfADamagedFileAreTheLastOnesThatCanBeRead) {
    // Writes JSON that breaks off, to the main file or, with the ending .copy, to its spare. The
    // stream closes at the end of the statement, so the text is written out before Restart.
    const auto damage = [](const char* ending) {
        std::ofstream(engine::Files::GetDataFolder() / "Temp" / (SettingsSaveData::file.GetName() + ".dat" + ending))
            << "{\"volume\": 0.3, ";
    };
    SettingsSaveData::Change([](SettingsSaveData& settings) { settings.volume = 0.3f; });
    damage("");
    Restart();
    EXPECT_EQ(SettingsSaveData::Instance()->volume, 0.3f);
    damage("");
    damage(".copy");
    Restart();
    // With both files unreadable the volume falls back to 1.
    EXPECT_EQ(SettingsSaveData::Instance()->volume, 1.0f);
}

TEST_F(Settings, OfTheFirstVersionStillHold) {
    tests::PutStoredRecord("SettingsData2022");
    Restart();
    EXPECT_EQ(SettingsSaveData::Instance()->transmissionMode, TransmissionMode::Manual);
    EXPECT_EQ(SettingsSaveData::Instance()->tiltSensitivity, 1.05f);
}

} // namespace
} // namespace foundation
