#include "game/devtools/testlab/TestLabGameLoop.h"

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/player/PlayerData.h"
#include "game/devtools/route/DrivingRecord.h"
#include "game/facilities/rest/CommissionScreenController.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/foundation/AppVersion.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/gameflow/BundleSceneLoader.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/end/EndScreenControllerV2.h"
#include "game/gameflow/menu/Greetings.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/gameflow/ride/TollSystem.h"
#include "game/gameflow/score/JobRideReputationController.h"
#include "game/gameflow/score/RideScore.h"
#include "game/jobs/generation/RideForecast.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/career/LevelupScreen.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/onboarding/NewOnBoardingController.h"
#include "game/services/ads/AdController.h"
#include "game/sky/WeatherBridge.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/console/TapCommand.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/TimerController.h"
#include "game/weather/EnvironmentWeatherData.h"

#include <array>
#include <fstream>
#include <map>
#include <stdexcept>
#include <unistd.h>

using namespace engine;
using career::PlayerData;
using foundation::CashFormatUtility;
using gameflow::BundleSceneLoader;
using gameflow::GameManager;
using ui::TapWords;

namespace devtools {

COMPONENT_CODE(TestLabGameLoop)

static Ref<TestLabGameLoop> runner;

// --- The report ---

// What the game takes of the machine's memory.
static int GetMemoryMegabytes() {
    long pages = 0;
    long resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return static_cast<int>(resident * sysconf(_SC_PAGESIZE) / 1'048'576);
}

void TestLabGameLoop::EachFrame() {
    const Clock::time_point now = Clock::now();
    const double seconds = std::chrono::duration<double>(now - std::exchange(_lastFrame, now)).count();
    _fpsTime += seconds;
    ++_fpsFrames;
    _stalls += seconds > 1.0 ? 1 : 0;
}

Routine TestLabGameLoop::Heartbeat() {
    while (true) {
        co_await RealSeconds(heartbeatSeconds);
        const double fps = _fpsTime > 0.0 ? _fpsFrames / _fpsTime : 0.0;
        const Ref<GameManager> ride = GameManager::GetInstance();
        const Ref<vehicle::BusController> bus = FindBus();
        Log("status",
            Format("ride={0} fps={1:F1} stalls>1s={2} mem={3}MB state={4} speed={5:F0}kmh", _ride, fps, _stalls,
                   GetMemoryMegabytes(), ride ? ToText(ride->GetState()) : "-", bus ? bus->GetCurrentSpeed() : 0.0f));
        _fpsTime = 0.0;
        _fpsFrames = 0;
        _stalls = 0;
    }
}

void TestLabGameLoop::RideSummary(int pay, double seconds, Clock::time_point began) const {
    Log("ride-summary", Format("ride {0}: paid {1}, {2:F0} s of game in {3:F0} s, mem={4}MB", _ride,
                               CashFormatUtility::ToCashFormat(pay), seconds,
                               std::chrono::duration<double>(Clock::now() - began).count(), GetMemoryMegabytes()));
}

// --- The run ---

SceneObject& TestLabGameLoop::AddPlayer() {
    if (runner) {
        throw std::invalid_argument("It plays already.");
    }
    SceneObject& object = Scenes::GetActive().AddObject("TestLabGameLoop");
    Scenes::KeepAcrossLoads(object);
    return object;
}

void TestLabGameLoop::Begin(int rides, std::string rideCommand) {
    runner = this;
    _rides = rides;
    _rideCommand = std::move(rideCommand);
}

void TestLabGameLoop::Play(int rides, std::string rideCommand, bool followsSkyPlan) {
    auto& loop = AddPlayer().AddComponent<TestLabGameLoop>();
    loop._followsSkyPlan = followsSkyPlan;
    loop.Begin(rides, std::move(rideCommand));
}

void TestLabGameLoop::WhenStarted() {
    menus::NewOnBoardingController::Skip();
    gameflow::Greetings::RemoveAll(); // he would wait there for good
    menus::AddLevelUpGreeting();      // but its pay counts
    StartRoutine(Heartbeat());
    StartRoutine(Watchdog());
    StartRoutine(Run());
}

void TestLabGameLoop::WhenDestroyed() { runner = {}; }

Routine TestLabGameLoop::Watchdog() {
    const double begin = Time::GetRealNow();
    co_await Until([this, begin] { return Time::GetRealNow() - begin > watchdogSeconds * _rides; });
    Log("fail", Format("watchdog: still running after {0:F0} s, {1}", Time::GetRealNow() - begin, DescribeRide()));
    Finish(Result::NoMenu);
}

static const std::string contracts = "contracts";
static const std::string leftRide = "Back to your ride";

Routine TestLabGameLoop::Run() {
    Log("start", Format("rides={0} version={1}", _rides, foundation::appVersion));
    Result result = Result::NoMenu;
    try {
        co_await AwaitMenu();
        co_await RealSeconds(1.0);
        if (Sees("Your Pay")) { // the game was closed before it was taken
            co_await TapWords("Ok");
        }
        if (career::LevelSystemSO::GetToldLevel() < PlayerData::Instance()->gameLevel) {
            co_await ClaimLevel();
            co_await RealSeconds(1.0);
        }
        result = Result::RideFailed;
        for (_ride = 1; _ride <= _rides; ++_ride) {
            co_await PlayRide();
            _rides += _ride == _rides && WantsAnotherRide() ? 1 : 0;
        }
        _ride = 0;
        CheckSession();
        Log("session", Format("{0} rides done", _rides));
        result = Result::Complete;
    } catch (const std::exception& error) {
        Log("fail", Format("ride {0}: {1}", _ride, error.what()));
    }
    Finish(result);
}

void TestLabGameLoop::Finish(Result result) {
    if (!std::exchange(_isFinished, true)) {
        Log("exit", Format("result={0}", static_cast<int>(result)));
        World::Quit();
    }
}

// --- A ride ---

Routine TestLabGameLoop::PlayRide() {
    const double begin = Time::GetRealNow();
    const Clock::time_point began = Clock::now();
    const int before = PlayerData::Instance()->cash;
    const bool goesOn = Sees(leftRide);
    _receipts.Begin(before);
    _levelBefore = PlayerData::Instance()->gameLevel;
    co_await BeginRide();
    co_await StartEngine();
    TakeWheel();
    if (goesOn) {
        _receipts.MarkIncomplete();
    } else {
        co_await Board();
    }
    CheckPassengers("after the boarding");
    co_await Drive();
    co_await CollectPay();
    HandleRideDone();
    RideSummary(PlayerData::Instance()->cash - before, Time::GetRealNow() - begin, began);
}

// Pays more, but begins with an advertisement.
Routine TestLabGameLoop::TakePremiumJob() {
    _premiumOffer = ui::FindShownText("PREMIUM JOB")->GetLayout().plainText;
    std::map<std::string, float> promised; // by job: only the menu knows the ways
    for (const jobs::JobLevelData& job : jobs::JobSaveData::Instance()->quickJobsData) {
        if (job.isAdJob) {
            promised[job.id] = jobs::ForecastRide(job);
        }
    }
    const double begin = Time::GetRealNow();
    co_await TapWords("Take Premium Job");
    co_await Await("the job is taken after its advertisement", 60, [] {
        const std::shared_ptr<jobs::JobLevelData> job = gameflow::GameData::Load()->job; // the ride before had none
        return !services::AdController::IsFullscreenAdShowing() && job && job->isAdJob;
    });
    _promisedSeconds = promised.at(gameflow::GameData::Load()->job->id);
    Log("ad", Format("ride {0}: closed after {1:F0} s", _ride, Time::GetRealNow() - begin));
}

void TestLabGameLoop::CheckPremiumPay() const {
    const std::shared_ptr<jobs::JobLevelData> job = gameflow::GameData::Load()->job;
    const std::string pay = job ? CashFormatUtility::ToCashFormat(RoundToInt(job->reward)) : "nothing";
    if (!job || !job->isAdJob || job->reward <= job->preAdReward ||
        _premiumOffer.find(pay + " cash") == std::string::npos) {
        throw std::runtime_error(Format("the job pays {0} after the advertisement for: {1}", pay, _premiumOffer));
    }
}

void TestLabGameLoop::SetSky() const {
    using weather::WeatherType;
    constexpr float day = 11.0f;
    constexpr float night = 21.5f;
    static constexpr std::array<std::pair<WeatherType, float>, 4> plan{
        {{WeatherType::Clear, day}, {WeatherType::Storm, day}, {WeatherType::Clear, night}, {WeatherType::Clear, day}}};
    const auto& [kind, hour] = plan[static_cast<std::size_t>(_ride - 1) % plan.size()];
    GameManager::GetInstance()->weather->SetWeather(weather::EnvironmentWeatherData::Get().GetPreset(kind));
    sky::WeatherBridge::SetTimeOfDay(hour);
    Log("weather", Format("ride {0}: {1} ({2:F1} h)", _ride, ToText(kind), hour));
}

Routine TestLabGameLoop::BeginRide() {
    _premiumOffer.clear();
    _promisedSeconds = 0.0f;
    _hasWatchedAd = false;
    if (Sees(leftRide)) {
        co_await TapWords(leftRide);
    } else if (_rideCommand.empty()) {
        co_await ChooseFromBoard("Quick jobs"); // a bus of his own may be too worn for a contract
    } else if (_rideCommand == contracts) {
        co_await ChooseFromBoard("Contracts");
    } else if (std::string answer; !Console::Run(_rideCommand, answer)) {
        throw std::runtime_error(answer);
    }
    co_await AwaitRide();
    if (!_premiumOffer.empty()) {
        CheckPremiumPay();
    }
    if (_followsSkyPlan) {
        SetSky();
    }
}

Routine TestLabGameLoop::ChooseFromBoard(std::string tab) {
    co_await OpenJobBoard();
    co_await TapWords(std::move(tab));
    co_await SkipLengthQuestion();
    co_await ChooseJob();
    _promisedSeconds = jobs::ForecastRide(Scenes::FindFirst<menus::NewJobMenu>()->GetCurrentSelectedJob().value());
    co_await TapWords("Take Job");
    if (_ride % 2 == 0 && Sees("Take Premium Job")) {
        co_await TakePremiumJob();
    }
    co_await ConfirmJob();
}

void TestLabGameLoop::TakeWheel() {
    _driver = &gameflow::RideDriver::TakeWheel();
    DrivingRecord::Begin();
    GameManager::GetInstance()->tolls->_tollMenu->tollPayButton->OnClicked.Add(this, &TestLabGameLoop::NoteToll);
}

void TestLabGameLoop::NoteToll() {
    const facilities::TollMenu& menu = *GameManager::GetInstance()->tolls->_tollMenu;
    _receipts.Add(ReceiptKind::Charged, "a toll", std::to_string(ui::GetCost(*menu.tollPayButton)->amount));
}

// To the last stand, with a rest where the job has one.
Routine TestLabGameLoop::Drive() {
    co_await DriveWithHalts("the bus stands at a stop", [] { return HasArrived() || IsAtRestStop(); });
    if (!HasArrived()) {
        co_await Rest();
        co_await DriveWithHalts("the bus stands at the last stand", &HasArrived);
    }
    CheckPassengers("at the last stand");
    co_await OpenDoor();
}

Routine TestLabGameLoop::DriveWithHalts(std::string step, Condition isDone) {
    bool isThere = false;
    while (!isThere) {
        co_await DriveUntil(step, [&] {
            isThere = isDone();
            return isThere || IsAdDue() || WantsToHalt();
        });
        if (!isThere) {
            co_await (IsAdDue() ? WatchAd() : Halt());
        }
    }
}

bool TestLabGameLoop::IsAdDue() const {
    return !_hasWatchedAd && GameManager::GetInstance()->gps->way->GetProgress() > 0.5f;
}

// Half way, over a bus that drives: the ride must go on from there.
Routine TestLabGameLoop::WatchAd() {
    _hasWatchedAd = true;
    const double begin = Time::GetRealNow();
    services::AdController::Instance()->ShowRewardAd(services::RewardGiven::None, {});
    co_await Await("the advertisement half way is over", 60,
                   [] { return !services::AdController::IsFullscreenAdShowing(); });
    Log("ad", Format("ride {0}: closed half way after {1:F0} s", _ride, Time::GetRealNow() - begin));
}

Routine TestLabGameLoop::Rest() {
    co_await OpenDoor();
    co_await WhilePassengersRest();
    co_await AwaitCommission();
    CheckPassengers("after the rest");
    const Ref<Label> commission = GameManager::GetInstance()->rest->_commissionScreenController->_totalCommissionText;
    _receipts.Add(ReceiptKind::Earned, "the commission", commission->GetText());
    co_await TakeCommission();
    co_await SetOut();
}

Routine TestLabGameLoop::CollectPay() {
    co_await AwaitPay();
    const Ref<GameManager> ride = GameManager::GetInstance();
    const vehicle::TimerController& timer = *ride->hudController->GetComponent<vehicle::TimerController>();
    Log("ride", Format("ride {0}, {1} – {2}, {3:F0} km: {4:F1} stars, {5:F0} of {6:F0} s on the way, {7:F0} s in all, "
                       "{8:F0} on its card, {9}",
                       _ride, ToText(ride->_gameData->playableRouteData.source),
                       ToText(ride->_gameData->playableRouteData.destination), ride->route->GetDistance() / 1000.0f,
                       ride->score->reputation->GetTotalReputation(), timer.GetTotalTimeInSeconds(),
                       ride->end->GetAllowedTime(), Time::GetRealNow() - ride->GetRideStartTime(), _promisedSeconds,
                       DrivingRecord::Begin().Describe()));
    const ShownPay pay = ReadEndScreen();
    co_await TakePay();
    if (PlayerData::Instance()->gameLevel > _levelBefore) {
        co_await ClaimLevel();
    }
    CheckReceipts(pay);
}

Routine TestLabGameLoop::ClaimLevel() {
    co_await Await("the new level is shown", 20, [] { return Sees("You have reached master level "); });
    co_await TapWords("Continue");
    co_await Await("its reward is shown", 5, [] { return Sees("Claim"); });
    const auto screen =
        ui::GetScreenController(menus::menuScreens)->TryGetScreen<menus::LevelupScreen>(ui::screens::levelUp);
    _receipts.Add(ReceiptKind::Given, "a new level", screen->GetRewards().front().rewardName);
    co_await TapWords("Claim");
}

// --- What must add up ---

void TestLabGameLoop::CheckPassengers(const char* where) const {
    const int count = FindBus()->GetCurrentPassengerCount();
    const int expected = GameManager::GetInstance()->_gameData->passengerCount;
    if (count != expected) {
        throw std::runtime_error(
            Format("{0} there are {1} passengers in the bus instead of {2}", where, count, expected));
    }
}

ShownPay TestLabGameLoop::ReadEndScreen() {
    const auto screen =
        ui::GetScreenController("Ride")->TryGetScreen<gameflow::EndScreenControllerV2>(ui::screens::rideEnd);
    const auto read = [](const Ref<Label>& text) { return Receipts::Read(text->GetText()); };
    return {.income = read(screen->_tripIncomeTxt),
            .extraIncome = read(screen->_extraIncomeTxt),
            .expenses = read(screen->totalExpenses),
            .penalty = read(screen->totalPenalty),
            .collected = read(screen->_totalAmountTextOnButton)};
}

void TestLabGameLoop::CheckReceipts(const ShownPay& pay) const {
    for (const Receipt& receipt : _receipts.GetAll()) {
        Log("receipt", Format("ride {0}: {1} {2} for {3}", _ride, ToText(receipt.kind),
                              CashFormatUtility::ToCashFormat(receipt.amount), receipt.what));
    }
    PlayerData::Load(); // what was written counts
    const std::vector<std::string> faults = _receipts.FindFaults(pay, PlayerData::Instance()->cash);
    if (!faults.empty()) {
        throw std::runtime_error(Join(faults, "; "));
    }
}

std::pair<int, std::string> TestLabGameLoop::ReadRides(const std::vector<std::string>& arguments) {
    const int rides = ReadNumber<int>(arguments, 0, 1);
    if (rides < 1) {
        throw std::invalid_argument("It needs a number of rides from 1 on.");
    }
    switch (arguments.size()) {
    case 2:
        return {rides, arguments[1] == contracts ? contracts : "ride.curated " + arguments[1]};
    case 3:
        return {rides, "ride.start " + arguments[1] + " " + arguments[2]};
    default:
        return {rides, ""};
    }
}

void AddTestLabCommand() {
    Console::Add("menu.quiet",
                 "from now on nothing opens by itself in the menu, as the first steps, gifts and tasks do",
                 [](const auto&) {
                     menus::NewOnBoardingController::Skip();
                     gameflow::Greetings::RemoveAll();
                     return std::string();
                 });
    Console::Add("rides.play",
                 "[RIDES [contracts | ROUTE | CITY CITY]] [plan]: takes quick jobs or contracts, or drives a route of "
                 "ride.curated or from one city to another, by itself, then ends the game; with \"plan\" by day, in "
                 "rain, by night and by day again",
                 [](std::vector<std::string> arguments) {
                     const bool followsSkyPlan = !arguments.empty() && arguments.back() == "plan";
                     arguments.resize(arguments.size() - (followsSkyPlan ? 1 : 0));
                     const auto [rides, rideCommand] = TestLabGameLoop::ReadRides(arguments);
                     TestLabGameLoop::Play(rides, rideCommand, followsSkyPlan);
                     return std::string();
                 });
}

} // namespace devtools
