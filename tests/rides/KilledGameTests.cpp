// The game is killed, as by a phone that runs out of memory, and started again.

#include "game/career/player/PlayerData.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/gameflow/JobHandOver.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/garage/record/GarageSaveData.h"
#include "tests/rides/WholeRide.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/inotify.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <chrono>
#include <csignal>
#include <semaphore>
#include <sstream>
#include <thread>

namespace rides {
namespace {

using career::PlayerData;
using garage::GarageSaveData;
using std::filesystem::path;

// The real game, without a window, in a process of its own. It dies with this object. Whoever wants more than two at
// once waits: each takes half a gigabyte, and other tests run meanwhile.
class RunningGame {
public:
    RunningGame(const path& folder, const std::vector<std::string>& commands) : _folder(folder) {
        _places.acquire();
        std::vector<std::string> words = {"./busgame", "--headless", "--frames", "30", "--seed", "3", "--data", folder};
        for (const std::string& command : commands) {
            words.insert(words.end(), {"--console", command});
        }
        std::vector<char*> arguments;
        std::ranges::transform(words, std::back_inserter(arguments), [](std::string& word) { return word.data(); });
        arguments.push_back(nullptr);

        int ends[2];
        EXPECT_EQ(pipe2(ends, O_CLOEXEC), 0);
        _log = ends[0];
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
        posix_spawn_file_actions_adddup2(&files, ends[1], STDERR_FILENO);
        EXPECT_EQ(posix_spawn(&_process, arguments[0], &files, nullptr, arguments.data(), environ), 0);
        posix_spawn_file_actions_destroy(&files);
        close(ends[1]);
    }
    ~RunningGame() {
        Kill();
        close(_log);
        _places.release();
    }
    RunningGame(const RunningGame&) = delete;
    RunningGame& operator=(const RunningGame&) = delete;

    void Kill() {
        if (const pid_t process = std::exchange(_process, 0)) {
            kill(process, SIGKILL);
            waitpid(process, nullptr, 0);
        }
    }

    // False when the game ends or falls silent before.
    bool AwaitLine(const std::string& words) {
        while (_text.find(words) == std::string::npos) {
            _text.erase(0, _text.rfind('\n') + 1);
            const std::string more = Read();
            if (more.empty()) {
                return false;
            }
            _text += more;
        }
        _text.erase(0, _text.find(words) + words.size());
        return true;
    }

    // All that it says until it ends.
    std::string ReadLog() {
        std::string log;
        for (std::string more = Read(); !more.empty(); more = Read()) {
            log += more;
        }
        return log;
    }

    // As soon as this many files have been replaced since these words: between two of them, if more were to come.
    void KillAmongWrites(const std::string& words, int writes) {
        const int changes = inotify_init1(IN_CLOEXEC);
        std::filesystem::create_directories(_folder / "Temp");
        EXPECT_GE(inotify_add_watch(changes, (_folder / "Temp").c_str(), IN_MOVED_TO), 0);
        if (!AwaitLine(words)) {
            ADD_FAILURE() << "The game never said \"" << words << '"';
            Kill();
            close(changes);
            return;
        }
        alignas(inotify_event) char bytes[4096];
        pollfd changed = {changes, POLLIN, 0};
        while (poll(&changed, 1, 0) > 0) {
            EXPECT_GT(read(changes, bytes, sizeof(bytes)), 0); // from before
        }
        for (int seen = 0; seen < writes && poll(&changed, 1, silence) > 0;) {
            const ssize_t count = read(changes, bytes, sizeof(bytes));
            for (ssize_t at = 0; at < count; ++seen) {
                at += static_cast<ssize_t>(sizeof(inotify_event) + reinterpret_cast<inotify_event*>(bytes + at)->len);
            }
        }
        Kill();
        close(changes);
    }

private:
    // Nothing when the game has ended or is silent.
    std::string Read() const {
        char bytes[4096];
        pollfd log = {_log, POLLIN, 0};
        const ssize_t count = poll(&log, 1, silence) > 0 ? read(_log, bytes, sizeof(bytes)) : 0;
        return {bytes, static_cast<std::size_t>(std::max<ssize_t>(count, 0))};
    }

    // Milliseconds. On a busy machine it may say nothing for minutes.
    static constexpr int silence = 600'000;

    static inline std::counting_semaphore<> _places{2};

    path _folder;
    pid_t _process = 0;
    int _log = -1;
    std::string _text; // not read yet
};

struct Wealth {
    int cash = 0; // with what waits to be collected
    int experience = 0;
    int rides = 0;
    int buses = 0;
    bool isRideLeft = false;
    bool operator==(const Wealth&) const = default;
};

void PrintTo(const Wealth& wealth, std::ostream* out) {
    *out << wealth.cash << " cash, " << wealth.experience << " XP, " << wealth.rides << " rides, " << wealth.buses
         << " buses" << (wealth.isRideLeft ? ", a ride to go on with" : "");
}

// What the next start of the game finds.
Wealth ReadWealth(const path& folder) {
    const path own = engine::Files::GetDataFolder();
    engine::Files::SetDataFolder(folder);
    foundation::saving::SaveTextFile::Reset();
    const auto player = PlayerData::Instance();
    const Wealth found = {.cash = player->cash + player->unclaimedPay.cash,
                          .experience = player->gameExp + player->unclaimedPay.experience,
                          .rides = player->noOfTripFinishCount,
                          .buses = static_cast<int>(GarageSaveData::Instance()->truckSaveDatas.size()),
                          .isRideLeft = gameflow::JobHandOver::TryGetLeftRide() != nullptr};
    engine::Files::SetDataFolder(own);
    foundation::saving::SaveTextFile::Reset();
    return found;
}

path GetFolder(const std::string& name) { return engine::Files::GetDataFolder() / name; }

TEST_F(WholeRide, IsPaidOrCanBeGoneOnWithWheneverTheGameIsKilled) {
    const path folder = GetFolder("ride");
    RunningGame(folder, {"rides.play 1"}).KillAmongWrites("Route leg → ToDestination", 0);
    const Wealth before = ReadWealth(folder);
    EXPECT_TRUE(before.isRideLeft);
    const path left = GetFolder("left");
    std::filesystem::copy(folder, left, std::filesystem::copy_options::recursive);
    for (int tries = 0; tries < 5; ++tries) { // on a busy machine it may be paid before it is killed
        std::filesystem::remove_all(folder);
        std::filesystem::copy(left, folder, std::filesystem::copy_options::recursive);
        RunningGame(folder, {"rides.play 1"}).KillAmongWrites("Route leg → Completed", 0);
        if (ReadWealth(folder) == before) {
            break;
        }
    }
    ASSERT_EQ(ReadWealth(folder), before);

    struct Moment {
        std::string words;
        int writes;
    };
    const std::vector<Moment> moments = {{"Route leg → Completed", 1},      {"Route leg → Completed", 2},
                                         {"Route leg → Completed", 4},      {"Route leg → Completed", 7},
                                         {"the player to take the pay", 1}, {"exit: result=0", 0}};
    const auto getCopy = [&](std::size_t moment) { return GetFolder("end" + std::to_string(moment)); };
    {
        std::vector<std::jthread> games;
        for (std::size_t i = 0; i < moments.size(); ++i) {
            std::filesystem::copy(folder, getCopy(i), std::filesystem::copy_options::recursive);
            games.emplace_back([&moment = moments[i], copy = getCopy(i)] {
                RunningGame(copy, {"rides.play 1"}).KillAmongWrites(moment.words, moment.writes);
            });
        }
    }
    const Wealth paid = ReadWealth(getCopy(moments.size() - 1));
    EXPECT_GT(paid.cash, before.cash);
    EXPECT_EQ(paid.rides, before.rides + 1);
    EXPECT_FALSE(paid.isRideLeft);
    for (std::size_t i = 0; i < moments.size(); ++i) {
        EXPECT_THAT(ReadWealth(getCopy(i)), testing::AnyOf(before, paid))
            << moments[i].writes << " writes after \"" << moments[i].words << "\"";
    }
}

// A lent bus has no record but that of the ride.
TEST_F(WholeRide, GoesOnWithWhatWasPaidForOnTheWayBeforeTheGameWasKilled) {
    struct Bus {
        int cash = 0; // left
        float condition = 0.0f;
    };
    std::array<Bus, 6> found; // after none, one, two ... writes; the last one finds all of them done
    const path all = GetFolder("repair");
    {
        std::vector<std::jthread> games;
        for (std::size_t writes = 0; writes < found.size(); ++writes) {
            games.emplace_back([writes, folder = all / std::to_string(writes)] {
                RunningGame(folder, {"player.add Cash 900000", "career.play 1"})
                    .KillAmongWrites("repaired by cash", static_cast<int>(writes));
            });
        }
    }
    const path own = engine::Files::GetDataFolder();
    for (std::size_t writes = 0; writes < found.size(); ++writes) {
        engine::Files::SetDataFolder(all / std::to_string(writes));
        foundation::saving::SaveTextFile::Reset();
        if (const auto& ride = gameflow::CheckPointSaveData::Instance()->checkPointSaveDataItem) {
            found[writes] = {PlayerData::Instance()->cash, ride->soFar.bus.condition};
        } else {
            ADD_FAILURE() << "no ride is left after " << writes << " writes";
        }
    }
    engine::Files::SetDataFolder(own);
    foundation::saving::SaveTextFile::Reset();
    constexpr float repaired = 0.97f; // it drives on until it is killed; before the repair it was below 0.95
    EXPECT_GT(found.back().condition, repaired);
    for (const Bus& worn : found) {
        for (const Bus& mended : found) { // a game that was killed late may have bought more
            EXPECT_TRUE(worn.condition > repaired || mended.condition <= repaired || worn.cash > mended.cash)
                << worn.cash << " cash is left with the bus at " << worn.condition << ", " << mended.cash << " at "
                << mended.condition;
        }
    }
}

// However busy the machine is: a fault that a seed has shown can be found again.
TEST_F(WholeRide, RunsTheSameWithTheSameSeed) {
    std::array<std::vector<std::string>, 2> logs;
    {
        std::vector<std::jthread> games;
        for (std::vector<std::string>& lines : logs) {
            games.emplace_back([&lines, folder = GetFolder("same" + std::to_string(games.size()))] {
                std::istringstream log(RunningGame(folder, {"rides.play 1"}).ReadLog());
                for (std::string line; std::getline(log, line);) {
                    if (!line.starts_with("[TestLab]")) { // how fast it ran
                        lines.push_back(line);
                    }
                }
            });
        }
    }
    EXPECT_THAT(logs[0], testing::Contains(testing::HasSubstr("Route leg → Completed")));
    EXPECT_EQ(logs[0], logs[1]);
}

TEST_F(WholeRide, CanBeDrivenInWhatWasPaidForBeforeTheGameWasKilled) {
    std::set<int> buses;
    for (const int writes : {0, 5, 7, 8, 9, 10, 12}) {
        const path folder = GetFolder("shop" + std::to_string(writes));
        RunningGame(folder, {"onboarding.skip", "player.add Cash 30000", "tap Buy a bus", "then tap Buy",
                             "then see Buy this bus?", "then tap Buy"})
            .KillAmongWrites("Opened exclusive screen: Showroom", writes);
        const Wealth now = ReadWealth(folder);
        EXPECT_EQ(now.cash, now.buses == 1 ? 10'000 : 35'000) << writes << " writes after he came into the shop";
        buses.insert(now.buses);
    }
    EXPECT_THAT(buses, testing::ElementsAre(0, 1));
}

} // namespace
} // namespace rides
