#include "game/foundation/saving/SaveRecord.h"

#include "engine/World.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <fstream>

using namespace engine;
using Store = foundation::saving::SaveTextFile;

namespace foundation {

namespace {

GAME_ENUM(Season, int, Dry, Wet)

struct DepotRecord : SaveRecord<DepotRecord> {
    static constexpr RecordFile file{Slot::JobSaveData, 2024, "an empty depot"};
    int buses = 1;
    float comfort = 0.5f;
    std::string name = "Marigold";
    Season season = Season::Dry;
    RECORD(DepotRecord, buses, comfort, name, season)

    void Check(RecordCheck& check) {
        check.Range("buses", buses, 0, 9);
        check.Range("comfort", comfort, 0.0f, 1.0f);
        check.NotEmpty("name", name, "Marigold");
        check.Member("season", season, Season::Wet);
    }
};

struct PurseRecord : SaveRecord<PurseRecord> {
    static constexpr RecordFile file{Slot::MilestoneSaveData, 2022, "an empty purse"};
    int cash = 100;
    RECORD(PurseRecord, cash)
};

class SaveRecordTest : public testing::Test {
protected:
    void SetUp() override {
        World::Clear();
        std::filesystem::remove_all(Files::GetDataFolder());
        Store::Reset();
    }
    void TearDown() override { SetUp(); }

    static std::filesystem::path GetFile(const std::string& name) {
        return Files::GetDataFolder() / "Temp" / (name + ".dat");
    }
    static bool IsKept(std::string_view part) {
        for (const auto& file : std::filesystem::directory_iterator(Files::GetDataFolder() / "Temp")) {
            if (file.path().filename().string().starts_with(part)) {
                return true;
            }
        }
        return false;
    }

    LogRecorder log;
};

} // namespace

TEST_F(SaveRecordTest, IsReadAtItsFirstUseAndReplacedByAReload) {
    DepotRecord::Instance()->buses = 4;
    EXPECT_TRUE(DepotRecord::Save());
    Store::Reset(); // a restart
    EXPECT_FALSE(DepotRecord::IsLoaded());
    const auto before = DepotRecord::Instance();
    EXPECT_EQ(before->buses, 4);

    before->buses = 7; // never saved
    DepotRecord::Load();
    EXPECT_EQ(DepotRecord::Instance()->buses, 4);
    EXPECT_EQ(before->buses, 7);
}

TEST_F(SaveRecordTest, WhatBelongsTogetherInTwoRecordsIsSavedWholeOrNotAtAll) {
    const auto buy = [] {
        PurseRecord::Instance()->cash -= 60;
        PurseRecord::Save(); // waits for the other one
        DepotRecord::Instance()->buses += 1;
    };
    const auto get = [] { return std::pair(PurseRecord::Instance()->cash, DepotRecord::Instance()->buses); };
    PurseRecord::InOneWriteWith<DepotRecord>(buy);
    Store::Reset();
    EXPECT_EQ(get(), std::pair(40, 2));
    EXPECT_FALSE(std::filesystem::exists(GetFile("AllTogether")));

    const auto failing = [&] {
        buy();
        throw std::runtime_error("no bus");
    };
    EXPECT_THROW(PurseRecord::InOneWriteWith<DepotRecord>(failing), std::runtime_error);
    EXPECT_EQ(get(), std::pair(40, 2));

    // A record that joins on the way.
    const auto joining = [&](bool fails) {
        PurseRecord::InOneWrite([&] {
            DepotRecord::InOneWrite(buy);
            EXPECT_EQ(get(), std::pair(-20, 3));
            if (fails) {
                throw std::runtime_error("no money");
            }
        });
    };
    EXPECT_THROW(joining(true), std::runtime_error);
    EXPECT_EQ(get(), std::pair(40, 2));
    joining(false);
    Store::Reset();
    EXPECT_EQ(get(), std::pair(-20, 3));

    // One that nobody has named is only saved meanwhile.
    PurseRecord::InOneWrite([] {
        PurseRecord::Instance()->cash = 7;
        DepotRecord::Instance()->buses = 8;
        DepotRecord::Save();
        Store::Reset(); // killed here
    });
    EXPECT_EQ(get(), std::pair(-20, 3));
}

// The disk is full during a purchase, and the game is killed before there is room for all of it, or after.
TEST_F(SaveRecordTest, APurchaseOnAFullDiskIsWholeOrNotAtAll) {
    const auto get = [] { return std::pair(PurseRecord::Instance()->cash, DepotRecord::Instance()->buses); };
    const auto block = [](const std::vector<std::string>& names) {
        std::filesystem::remove_all(GetFile("AllTogether").string() + ".new");
        std::filesystem::remove_all(GetFile("JobSaveData2024").string() + ".new");
        for (const std::string& name : names) {
            std::filesystem::create_directories(GetFile(name).string() + ".new/full");
        }
    };
    PurseRecord::Save();
    DepotRecord::Save();
    block({"AllTogether", "JobSaveData2024"});
    const auto buy = [] {
        PurseRecord::InOneWriteWith<DepotRecord>([] {
            PurseRecord::Instance()->cash -= 60;
            DepotRecord::Instance()->buses += 1;
        });
    };
    buy();
    Store::Reset();
    EXPECT_EQ(get(), std::pair(100, 1));

    buy();
    block({"JobSaveData2024"});
    PurseRecord::Instance()->cash += 5; // earned later
    PurseRecord::Save();
    std::ofstream(GetFile("AllTogether")) << "spoilt";
    Store::Reset();
    block({});
    EXPECT_EQ(get(), std::pair(45, 2));

    block({"AllTogether", "JobSaveData2024"});
    buy();
    block({});
    PurseRecord::Instance()->cash = 30;
    EXPECT_TRUE(PurseRecord::Save());
    Store::Reset();
    EXPECT_EQ(get(), std::pair(30, 3));
}

// What was saved while the clock was ahead seems to be the newest of all.
TEST_F(SaveRecordTest, AClockThatWasSetBackDoesNotTearApartWhatBelongsTogether) {
    PurseRecord::Save();
    DepotRecord::Save();
    const auto tomorrow = std::filesystem::file_time_type::clock::now() + std::chrono::hours(24);
    for (const char* name : {"MilestoneSaveData2022", "JobSaveData2024"}) {
        std::filesystem::last_write_time(GetFile(name), tomorrow);
    }
    const std::filesystem::path blocked = GetFile("JobSaveData2024").string() + ".new";
    std::filesystem::create_directories(blocked / "full");
    PurseRecord::InOneWriteWith<DepotRecord>([] {
        PurseRecord::Instance()->cash -= 60;
        DepotRecord::Instance()->buses += 1;
    });
    Store::Reset(); // killed before the second file was written
    std::filesystem::remove_all(blocked);
    EXPECT_EQ(PurseRecord::Instance()->cash, 40);
    EXPECT_EQ(DepotRecord::Instance()->buses, 2);
}

TEST_F(SaveRecordTest, WhatCannotBeReadIsKeptAndTheRecordStartsAnew) {
    struct Case {
        const char* what;
        std::function<void()> spoil;
        const char* keptAs; // empty when there was nothing to keep
    };

    const Case cases[] = {
        {"a text that is no record", [] { Store::Instance().SaveData("JobSaveData2024", "bnVsbA=="); },
         "JobSaveData2024.dat.unreadable"},
        {"an empty text", [] { Store::Instance().SaveData("JobSaveData2024", ""); }, ""},
        {"bytes of something else", [] { std::ofstream(GetFile("JobSaveData2024")) << "not a record"; },
         "JobSaveData2024.dat.corrupt"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        SetUp();
        DepotRecord::Instance()->buses = 4;
        DepotRecord::Save();
        each.spoil();
        std::filesystem::remove(GetFile("JobSaveData2024").string() + ".copy");
        Store::Reset();
        std::vector<saving::SaveGameEnum> restarted;
        const Token token =
            AnySaveRecord::OnStartedAnew.Add([&](saving::SaveGameEnum slot) { restarted.push_back(slot); });
        EXPECT_EQ(DepotRecord::Instance()->buses, 1);
        AnySaveRecord::OnStartedAnew.Remove(token);
        EXPECT_EQ(restarted, std::vector{saving::SaveGameEnum::JobSaveData});
        EXPECT_TRUE(log.Contains("[DepotRecord] JobSaveData2024 exists but could not be read (unreadable or empty) — "
                                 "starting from an empty depot."));
        EXPECT_TRUE(*each.keptAs == '\0' || IsKept(each.keptAs));
        Store::Reset();
        EXPECT_EQ(DepotRecord::Instance()->buses, 1) << "the new start was saved";
    }
}

TEST_F(SaveRecordTest, ADamagedFileCostsNothing) {
    using Path = std::filesystem::path;
    const std::function<void(const Path& file)> damages[] = {
        [](const Path& file) { std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2); },
        [](const Path& file) { std::ofstream(file, std::ios::trunc); },
        [](const Path& file) { // another record got its name
            Store::Instance().SaveData("PlayerData2022", "bnVsbA==");
            std::filesystem::rename(GetFile("PlayerData2022"), file);
        },
    };
    for (const auto& damage : damages) {
        SetUp();
        for (const int buses : {4, 5}) {
            DepotRecord::Instance()->buses = buses;
            DepotRecord::Save();
        }
        damage(GetFile("JobSaveData2024"));
        for (int restart = 0; restart < 2; ++restart) {
            Store::Reset();
            EXPECT_EQ(DepotRecord::Instance()->buses, 5);
            EXPECT_TRUE(Store::Instance().startedAnew.empty());
        }
    }
}

TEST_F(SaveRecordTest, AFileFromBeforeTheYearsIsTakenOverOnce) {
    DepotRecord::Save();
    DepotRecord old;
    old.buses = 6;
    std::ofstream(GetFile("JobSaveData"), std::ios::binary)
        << BinaryObjects::WriteRecord(DepotRecord::GetRecordInfo(), &old);
    Store::Reset();
    EXPECT_EQ(DepotRecord::Instance()->buses, 6);
    EXPECT_FALSE(std::filesystem::exists(GetFile("JobSaveData")));
    Store::Reset();
    EXPECT_EQ(DepotRecord::Instance()->buses, 6);
}

// The disk is full when an old file is taken over, so that it stays. What is earned later must not be undone by it.
TEST_F(SaveRecordTest, AnOldFileThatStayedUndoesNothing) {
    const std::filesystem::path blocked = GetFile("JobSaveData2024").string() + ".new";
    std::filesystem::create_directories(blocked / "full");
    DepotRecord old;
    old.buses = 6;
    std::ofstream(GetFile("JobSaveData"), std::ios::binary)
        << BinaryObjects::WriteRecord(DepotRecord::GetRecordInfo(), &old);
    Store::Reset();
    EXPECT_EQ(DepotRecord::Instance()->buses, 6);
    DepotRecord::Instance()->buses = 7;
    EXPECT_FALSE(DepotRecord::Save());
    DepotRecord::Load();
    EXPECT_EQ(DepotRecord::Instance()->buses, 7);

    std::filesystem::remove_all(blocked);
    std::filesystem::last_write_time(GetFile("JobSaveData"), std::filesystem::file_time_type::clock::now() -
                                                                 std::chrono::minutes(1)); // it is older by a while
    DepotRecord::Instance()->buses = 8;
    EXPECT_TRUE(DepotRecord::Save());
    Store::Reset();
    EXPECT_EQ(DepotRecord::Instance()->buses, 8);
}

// Also when it turned out before there was anything to see.
TEST_F(SaveRecordTest, WhoCantSaveAnythingIsTold) {
    int notices = 0;
    const Token token = Store::OnSaveFailedDiskFull.Add([&notices] { ++notices; });
    DepotRecord::Save();
    EXPECT_FALSE(Store::Instance().HasUnsaved());
    std::filesystem::copy_file(GetFile("JobSaveData2024"), GetFile("AllTogether")); // as when killed during a purchase
    for (const char* ending : {"", ".copy"}) {                                      // a folder can't be read
        const std::filesystem::path file = GetFile("AssetInfosNew").string() + ending;
        std::filesystem::remove(file);
        std::filesystem::create_directory(file);
    }
    Store::Reset();
    EXPECT_FALSE(DepotRecord::Save());
    EXPECT_FALSE(DepotRecord::Save());
    EXPECT_EQ(notices, 1);
    EXPECT_TRUE(Store::Instance().HasUnsaved());
    Store::OnSaveFailedDiskFull.Remove(token);
}

// A damaged file was set aside, and the game was killed before anything took its place.
TEST_F(SaveRecordTest, TheCopyIsFoundWithoutTheFile) {
    DepotRecord::Instance()->buses = 5;
    DepotRecord::Save();
    std::filesystem::remove(GetFile("JobSaveData2024"));
    Store::Reset();
    EXPECT_EQ(DepotRecord::Instance()->buses, 5);

    std::filesystem::remove(GetFile("JobSaveData2024").string() + ".copy"); // a start without one makes it anew
    Store::Reset();
    EXPECT_EQ(DepotRecord::Instance()->buses, 5);
    std::filesystem::remove(GetFile("JobSaveData2024"));
    Store::Reset();
    EXPECT_EQ(DepotRecord::Instance()->buses, 5);
}

TEST_F(SaveRecordTest, ImpossibleValuesArePutRightAndLogged) {
    const auto record = DepotRecord::Instance();
    record->buses = -3;
    record->comfort = std::numeric_limits<float>::quiet_NaN();
    record->name = "  ";
    record->season = static_cast<Season>(9);
    DepotRecord::Save();
    Store::Reset();
    const auto mended = DepotRecord::Instance();
    EXPECT_EQ(mended->buses, 0);
    EXPECT_EQ(mended->comfort, 0.0f);
    EXPECT_EQ(mended->name, "Marigold");
    EXPECT_EQ(mended->season, Season::Wet);
    EXPECT_TRUE(log.Contains("[DepotRecord] buses was -3, which can't be. Now it is 0."));
    const std::size_t lines = log.GetLines().size();
    DepotRecord::Load();
    EXPECT_EQ(log.GetLines().size(), lines) << "what was put right has been saved";
}

TEST_F(SaveRecordTest, WhatBelongsTogetherIsWrittenTogetherOrNotAtAll) {
    const auto readFile = [] { return *Files::Read(GetFile("JobSaveData2024")); };
    DepotRecord::Save();
    const std::string before = readFile();
    DepotRecord::InOneWrite([&] {
        DepotRecord::Instance()->buses = 2;
        DepotRecord::Save();
        DepotRecord::Load(); // somebody wants the newest state: this is it
        DepotRecord::InOneWrite([] { DepotRecord::Instance()->name = "Kaveri"; });
        EXPECT_EQ(DepotRecord::Instance()->buses, 2);
        EXPECT_EQ(readFile(), before);
    });
    EXPECT_NE(readFile(), before);

    EXPECT_THROW(DepotRecord::InOneWrite([] {
                     DepotRecord::Instance()->buses = 5;
                     DepotRecord::Save();
                     throw std::runtime_error("the bus broke down");
                 }),
                 std::runtime_error);
    EXPECT_EQ(DepotRecord::Instance()->buses, 2);
    Store::Reset();
    EXPECT_EQ(DepotRecord::Instance()->buses, 2);
    EXPECT_EQ(DepotRecord::Instance()->name, "Kaveri");
}

} // namespace foundation
