// How long the first launch takes somebody who has never seen the game: he reads all that is new on the screen before
// he taps, and looks for each button.

#include "engine/device/Window.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/record/GarageSaveData.h"
#include "tests/rides/HastyFingers.h"
#include "tests/rides/WholeRide.h"

#include <cctype>
#include <set>
#include <sstream>

namespace rides {
namespace {

class FirstMinutes : public WholeRide {
protected:
    FirstMinutes() {
        std::filesystem::remove_all(Files::GetDataFolder());
        StartAgain();
        _start = Time::GetRealNow();
    }

    // As after a power cut.
    static void StartAgain() {
        World::Clear();
        foundation::saving::SaveTextFile::Reset();
        Scenes::Load("boot");
        World::Step();
        StartUp::Run(StartUpWave::AfterFirstScene);
    }

    double GetSeconds() const { return Time::GetRealNow() - _start; }

    // As soon as it can be tapped.
    void ReadAndTap(const std::string& words, double limit = 20) {
        Await("\"" + words + "\" can be tapped", limit, [&] {
            const Ref<Label> label = Find(words);
            return label && EventSystem::isEnabled && ui::IsUncovered(*label->GetComponent<RectTransform>());
        });
        Read(words);
        Tap(words);
    }

    void Read(const std::string& step) {
        constexpr double secondsAWord = 60.0 / 200;
        constexpr double secondsToFindAButton = 1;
        const double begin = GetSeconds();
        int count = 0;
        while (const int more = CountNewWords()) { // somebody may go on speaking
            Wait(more * secondsAWord);
            count += more;
        }
        Wait(secondsToFindAButton);
        Log::Info(Format("[First minutes] {0:F0} s: {1} words before \"{2}\", {3:F0} s", begin, count, step,
                         GetSeconds() - begin));
    }

private:
    static bool IsInView(const Label& label) {
        const Vector2 place = GetMiddle(label);
        const Vector2 screen = Window::GetSize();
        return GroupState::At(label.GetObject()).alpha >= 0.99f && place.x > 0 && place.y > 0 && place.x < screen.x &&
               place.y < screen.y;
    }

    int CountNewWords() {
        int count = 0;
        for (const Ref<Label>& label : Scenes::FindAll<Label>()) {
            const std::string text = label->GetLayout().plainText;
            if (!IsInView(*label) || !_read.insert(text).second) {
                continue;
            }
            std::istringstream words(text);
            for (std::string word; words >> word;) {
                count += std::ranges::any_of(word, [](unsigned char letter) { return std::isalnum(letter); });
            }
        }
        return count;
    }

    double _start = 0;
    std::set<std::string> _read;
};

TEST_F(FirstMinutes, PutTheWheelIntoAStrangersHandsWithinThree) {
    constexpr double typing = 10;
    ReadAndTap("Agree");
    ReadAndTap("Continue");
    ReadAndTap("Continue");
    AwaitWords("Create", 5);
    Wait(typing);
    ReadAndTap("Create");
    ReadAndTap("Continue");
    ReadAndTap("Choose"); // a region
    ReadAndTap("Choose"); // a city
    ReadAndTap("Collect");
    ReadAndTap("Continue");
    ReadAndTap("Continue");
    ReadAndTap("Start engine");
    AwaitWords("Confirm", 10); // how he changes gears
    Input::InjectKey(Key::W, true);
    Wait(2);
    Input::InjectKey(Key::W, false); // the bus still waits in its box
    ReadAndTap("Confirm");
    Log::Info(Format("[First minutes] {0:F0} s: the bus is his", GetSeconds()));
    EXPECT_LT(GetSeconds(), 180);

    AwaitWords("Open the doors", 5);
    Read("Door");
    TapIcon("Door");
    ReadAndTap("Start trip", 100);
    AwaitWords("Close the doors", 5);
    Read("Door");
    TapIcon("Door");
    Log::Info(Format("[First minutes] {0:F0} s: on the road", GetSeconds()));
    Input::InjectKey(Key::W, true);
    Wait(4);
    const garage::BusConditionTracker& bus = *Ride().care->PlayerBusConditionTracker;
    EXPECT_GT(Ride().bus->GetVehicleController()->GetSpeed(), 1.0f);
    EXPECT_EQ(bus.GetCondition(), bus.GetCapacity()) << "it wears out while he learns to drive it";
}

TEST_F(FirstMinutes, LeaveAHastyPlayerWithOneOfficeAndNothingForFree) {
    for (int seed = 1; seed <= 2; ++seed) {
        SCOPED_TRACE(seed);
        Random random(static_cast<std::uint64_t>(seed));
        std::filesystem::remove_all(Files::GetDataFolder());
        StartAgain();
        const LogRecorder log;
        for (int i = 0; i < 120 && career::PlayerData::Instance()->IsTutorialRunning; ++i) {
            const bool isLoading =
                gameflow::BundleSceneLoader::GetInstance()->IsLoadingScreenOpen(); // told of as an error
            if (const int kind = random.Range(0, 25); kind == 0 && !isLoading) {
                Log::Info("[Hasty player] loses the power");
                StartAgain();
            } else if (kind < 4) {
                PressBack();
            } else {
                PressAnyButton(random, {"another machine", "Avatar", "Refresh", "Level"});
            }
            Wait(random.Range(0.0f, 3.0f));
            ASSERT_LE(company::HeadQuartersSaveData::GetBoughtBranchOfficeCount(), 1);
            ASSERT_FALSE(garage::GarageSaveData::HasTrucks());
        }
        EXPECT_GT(career::PlayerData::Instance()->onBoardingStep, career::OnBoardingStep::PlayerInfo) << "he is stuck";
        EXPECT_EQ(log.CountErrors(), 0);
    }
}

} // namespace
} // namespace rides
