#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "game/ui/sounds/ButtonSoundManager.h"
#include "game/ui/sounds/InterfaceSounds.h"
#include "game/ui/sounds/SoundManager.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace ui;

namespace {

AudioClip& MakeSilence(float seconds) {
    static std::vector<std::unique_ptr<AudioClip>> clips;
    clips.push_back(
        std::make_unique<AudioClip>("Silence", std::vector<float>(static_cast<std::size_t>(48000 * seconds))));
    return *clips.back();
}

class SoundManagers : public testing::Test {
protected:
    SoundManagers() { World::Clear(); }
    ~SoundManagers() override { World::Clear(); }

    LogRecorder log;
};

} // namespace

TEST_F(SoundManagers, PlayTheFirstSoundOfAKind) {
    SoundManager& manager = SceneObject::Create("Sounds").AddComponent<SoundManager>();
    manager.soundDatas = {{SoundType::CashCollect, {}},
                          {SoundType::CashCollect, &MakeSilence(0.5f)},
                          {SoundType::GemCollect, &MakeSilence(0.25f)}};
    const AudioSource& source = *manager.GetComponent<AudioSource>();

    SoundManager::Play(SoundType::CashCollect); // its first entry has no clip
    SoundManager::Play(SoundType::GemCollect, false);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_FLOAT_EQ(SoundManager::GetLength(SoundType::CashCollect), 0.5f);
    EXPECT_FLOAT_EQ(SoundManager::GetLength(SoundType::Intro), 0.0f);

    SoundManager::Play(SoundType::GemCollect);
    EXPECT_TRUE(source.IsPlaying());
    SoundManager::Stop();
    EXPECT_FALSE(source.IsPlaying());
}

// The first manager stays for good; one that a scene brings along goes.
TEST_F(SoundManagers, OutliveScenesAndStayOne) {
    CreateSoundManagers();
    const Ref<SoundManager> first = SoundManager::GetInstance();
    CreateSoundManagers();
    Scenes::Register({.buildIndex = 77, .name = "other", .build = [](Scene&) {}});
    Scenes::Load("other");
    World::Step();
    World::Step();
    EXPECT_EQ(Scenes::FindAll<SoundManager>().size(), 1u);
    EXPECT_EQ(Scenes::FindAll<ButtonSoundManager>().size(), 1u);
    EXPECT_EQ(SoundManager::GetInstance(), first);
}

TEST_F(SoundManagers, SayWhatIsMissing) {
    SoundManager::Play(SoundType::Intro, false);
    EXPECT_TRUE(log.GetLines().empty());
    SoundManager::Play(SoundType::Intro);
    EXPECT_TRUE(log.Contains("[SoundManager/Play]: Sound Manager is not found"));
    ButtonSoundManager::Play(ButtonSoundType::Click);
    EXPECT_TRUE(log.Contains("[ButtonSoundManager/Play]: Button sound manager not found!"));
    SceneObject::Create("Buttons").AddComponent<ButtonSoundManager>();
    ButtonSoundManager::Play(ButtonSoundType::LevelUp);
    EXPECT_TRUE(log.Contains("Coudln't play sound for LevelUp"));
}
