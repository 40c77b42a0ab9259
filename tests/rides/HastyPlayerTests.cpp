// A player who presses whatever he finds, several things at once, and looks away at the worst moments.

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/ui/Button.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameManager.h"
#include "game/vehicle/sounds/GameAudioVolume.h"
#include "tests/game/ui/Player.h"
#include "tests/rides/HastyFingers.h"
#include "tests/rides/NewGame.h"

using namespace player;
using career::PlayerData;

namespace gameflow {
namespace {

class HastyPlayer : public testing::Test {
protected:
    ~HastyPlayer() override {
        World::Clear();
        vehicle::GameAudioVolume::Reset(); // he may have left while the game was paused
    }

    // BeginNewGame has already run the start-up wave that comes before the first scene, so just
    // the scene, one step and the later wave are left to do here, in that order.
    static void StartGame(std::uint64_t seed) {
        rides::BeginNewGame(seed);
        Scenes::Load("boot");
        World::Step();
        StartUp::Run(StartUpWave::AfterFirstScene);
    }

    static void PressKey(Key key) {
        Input::InjectKey(key, true);
        World::Step();
        Input::InjectKey(key, false);
    }

    // Range leaves out its upper end, as where it picks an index. Of the ten kinds, 0 and 1 press
    // a key, 2 looks away, and 3 to 9 press a button. Escape stands twice among the six keys, so
    // it makes up a third of the presses.
    static void DoSomething(Random& random) {
        constexpr Key keys[] = {Key::Escape, Key::Escape, Key::Enter, Key::F, Key::R, Key::Space};
        const int kind = random.Range(0, 10);
        if (kind < 2) {
            const Key key = keys[random.Range(0, static_cast<int>(std::size(keys)))];
            Log::Info("[Hasty player] presses " + std::string(ToText(key)));
            PressKey(key);
        } else if (kind == 2) {
            Log::Info("[Hasty player] looks away");
            World::SetFocused(false);
            World::SetPaused(true);
            World::StepFor(random.Range(0.0f, 2.0f));
            World::SetPaused(false);
            World::SetFocused(true);
        } else {
            rides::PressAnyButton(random);
        }
        World::StepFor(random.Range(0.0f, 1.5f));
    }

    // What anybody would try who wants to be at home.
    static bool GoesHome() {
        const auto isHome = [] {
            return !GameManager::GetInstance() && !BundleSceneLoader::GetInstance()->IsLoadingScreenOpen() &&
                   Sees("Jobs") && !Sees("Take Job");
        };
        // StepFor gives true as soon as he is home, which ends the loop. Otherwise he answers what
        // he sees after 8 seconds and goes back one step, 12 times at most. isHome is asked once
        // more at the end, since the last step back may have brought him there.
        for (int tries = 0; tries < 12 && !World::StepFor(8, isHome); ++tries) {
            for (const char* answer : {"Give up the ride", "Yes", "Okay", "Ok", "Collect"}) {
                if (Sees(answer)) {
                    Tap(answer);
                }
            }
            PressBack();
        }
        return isHome();
    }
};

TEST_F(HastyPlayer, GetsHomeFromWhereverHePressedHimself) {
    for (int seed = 1; seed <= 3; ++seed) {
        SCOPED_TRACE(seed);
        StartGame(static_cast<std::uint64_t>(seed));
        const LogRecorder log;
        Random random(static_cast<std::uint64_t>(seed));
        const int cash = PlayerData::Instance()->cash;
        const int offices = company::HeadQuartersSaveData::GetBoughtBranchOfficeCount();
        for (int i = 0; i < 60 && !World::IsQuitting(); ++i) {
            DoSomething(random);
        }
        EXPECT_TRUE(World::IsQuitting() || GoesHome());
        EXPECT_EQ(log.CountErrors(), 0);
        // He may have less cash than at first if he has bought a branch office meanwhile. Without
        // one, a loss means that something took his money for nothing.
        EXPECT_TRUE(PlayerData::Instance()->cash >= cash ||
                    company::HeadQuartersSaveData::GetBoughtBranchOfficeCount() > offices)
            << "he has paid for nothing";
    }
}

} // namespace
} // namespace gameflow
