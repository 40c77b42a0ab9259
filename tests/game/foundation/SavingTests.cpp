#include "engine/World.h"
#include "engine/core/Crypto.h"
#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "game/foundation/saving/AES.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/foundation/saving/ScriptableSaveData.h"
#include "game/foundation/saving/SerializationCorvane.h"

#include <gtest/gtest.h>

#include <csignal>
#include <fstream>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;
using Store = foundation::saving::SaveTextFile;

namespace foundation {

struct Part {
    int wear = 3;
    std::string name = "engine";
    RECORD(Part, wear, name)
};

GAME_ENUM(Paint, int, Red, Blue = 7)

struct CompanyData : SerializationCorvane {
    int cash = 100;
    bool isOpen = false;
    std::uint8_t stars = 0;
    std::int64_t founded = 0;
    double rating = 0.0;
    float share = 0.5f;
    std::string name = "Marigold";
    Paint paint = Paint::Red;
    std::vector<int> trips;
    std::vector<std::string> cities;
    std::vector<std::shared_ptr<Part>> parts;
    std::shared_ptr<Part> best;
    std::optional<float> loan;
    std::map<std::string, int> prices;
    std::array<float, 2> place{};
    RECORD(CompanyData, cash, isOpen, stars, founded, rating, share, name, paint, trips, cities, parts, best, loan,
           prices, place)
};

namespace older {
struct CompanyData {
    int cash = 1;
    std::string gone = "x";
    RECORD(CompanyData, cash, gone)
};
} // namespace older

struct Wagon {
    int number = 0;
    std::shared_ptr<Wagon> next;
    RECORD(Wagon, number, next)
};

static CompanyData MakeCompany() {
    CompanyData data;
    data.cash = 125'400;
    data.isOpen = true;
    data.stars = 200;
    data.founded = -5'000'000'000;
    data.rating = 4.75;
    data.name = "केंद्रीय बस";
    data.paint = Paint::Blue;
    data.trips = {1, -2, 3};
    data.cities = {"Chennai", "", "Madurai"};
    data.best = std::make_shared<Part>(Part{9, "gearbox"});
    data.parts = {data.best, nullptr, std::make_shared<Part>()};
    data.loan = 2.5f;
    data.prices = {{"day", 40}, {"night", 60}};
    data.place = {1.5f, -2.0f};
    return data;
}

class SavingTest : public testing::Test {
protected:
    void SetUp() override {
        Store::Reset();
        SaveSystem::ResetStatics();
    }
    void TearDown() override { SetUp(); }

    static std::filesystem::path GetFile(const std::string& name) {
        return Files::GetDataFolder() / "Temp" / (name + ".dat");
    }
    static void Write(const std::filesystem::path& path, std::string_view content) {
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << content;
    }
    // A cipher text under another password, of which the cipher itself doesn't notice that `password` is wrong. One in
    // 256 is such.
    static std::string EncryptForSomebodyElse(std::string_view text, std::string_view password) {
        for (int other = 0;; ++other) {
            const std::string cipher = AES::EncryptToBytes(text, "other " + std::to_string(other));
            try {
                AES::DecryptBytes(cipher, password);
                return ToBase64(cipher);
            } catch (const CryptoError&) { // the usual case
            }
        }
    }
    static int CountFiles(const std::filesystem::path& folder, std::string_view part) {
        int count = 0;
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            count += file.path().filename().string().find(part) != std::string::npos;
        }
        return count;
    }
};

TEST_F(SavingTest, ARecordComesBackWithAllItHolds) {
    CompanyData data = MakeCompany();
    const std::string text = data.Serialize(data);
    EXPECT_EQ(text, data.serializedString);
    const auto read = SerializationCorvane::DeSerialize<CompanyData>(text);
    EXPECT_EQ(read->Serialize(*read), text);
    EXPECT_EQ(read->name, data.name);
    EXPECT_EQ(read->paint, Paint::Blue);
    EXPECT_EQ(read->parts[0], read->best); // shared before, shared again
    EXPECT_EQ(read->parts[1], nullptr);
    const auto older = SerializationCorvane::DeSerialize<older::CompanyData>(text);
    EXPECT_EQ(older->cash, 125'400);
    EXPECT_EQ(older->gone, "x"); // what the text lacks keeps its default
    EXPECT_THROW(SerializationCorvane::DeSerialize<Part>(text), BinaryFormatError); // two files were exchanged
}

TEST_F(SavingTest, ALongChainOfRecordsComesBack) {
    Wagon train;
    std::shared_ptr<Wagon>* end = &train.next;
    for (int number = 1; number <= 500; ++number) {
        *end = std::make_shared<Wagon>(Wagon{number, nullptr});
        end = &(*end)->next;
    }
    SerializationCorvane corvane;
    const auto read = SerializationCorvane::DeSerialize<Wagon>(corvane.Serialize(train));
    int last = 0;
    for (const Wagon* wagon = read.get(); wagon; wagon = wagon->next.get()) {
        last = wagon->number;
    }
    EXPECT_EQ(last, 500);
}

TEST_F(SavingTest, ListsAndMapsAreJsonToo) {
    const std::map<std::string, std::vector<int>> routes = {{"Chennai", {1, 2}}, {"Vellore", {}}};
    const std::string text = JsonConvertor::SerializeData(routes);
    EXPECT_EQ(text, R"({"Chennai":[1,2],"Vellore":[]})");
    EXPECT_EQ((JsonConvertor::DeSerializeData<std::map<std::string, std::vector<int>>>(text)), routes);
    EXPECT_THROW(JsonConvertor::DeSerializeData<std::vector<int>>(text), std::invalid_argument);
}

// Without its key a store has lost everything: one damaged file must not be enough.
TEST_F(SavingTest, ADamagedKeyComesBackFromItsCopy) {
    const std::filesystem::path password = GetFile("AssetInfosNew");
    const std::filesystem::path key = Files::GetDataFolder() / "Info" / "AssetInfosNew.dat";
    Store::Instance().SaveData("PlayerData2022", "progress");
    SaveSystem::InitializeSaveSystem();
    SaveSystem::SaveData("event", "won");
    for (const std::filesystem::path& file : {password, key}) {
        std::string bytes = *Files::Read(file);
        for (const std::size_t place : {bytes.size() / 2, bytes.size() - 3}) {
            std::string damaged = bytes;
            damaged[place] ^= 1;
            Write(file, damaged);
            Store::Reset();
            SaveSystem::InitializeSaveSystem();
            EXPECT_EQ(Store::Instance().LoadDataString("PlayerData2022"), "progress") << file << " at " << place;
            EXPECT_EQ(SaveSystem::LoadData("event"), "won") << file << " at " << place;
            EXPECT_EQ(Files::Read(file), bytes); // mended
        }
    }
}

// Wherever the first start there ends, by a power cut or as the disk is full: the next computer may be the next one.
TEST_F(SavingTest, ADataFolderAloneIsAllThatGoesToAnotherComputer) {
    const std::string password = GetFile("AssetInfosNew");
    const std::string key = Files::GetDataFolder() / "Info" / "AssetInfosNew.dat";
    Store::Instance().SaveData("PlayerData2022", "progress");
    SaveSystem::InitializeSaveSystem();
    SaveSystem::SaveData("event", "won");
    const std::string passwordHere = *Files::Read(password);
    const std::string keyHere = *Files::Read(key);
    const auto recode = [](const std::string& content, const std::string& from, const std::string& to) {
        return content.starts_with('\0') ? BinaryObjects::WriteText(AES::Encrypt(
                                               AES::Decrypt(BinaryObjects::Read(content).root->GetText(), from), to))
                                         : AES::Encrypt(AES::Decrypt(content, from), to);
    };
    const auto opensAnywhere = [&recode](const std::string& file) {
        for (const char* ending : {"", ".copy"}) {
            try {
                recode(*Files::Read(file + ending), *Files::Read(file + ".device"), "anywhere");
                return true;
            } catch (const CryptoError&) { // then the other one
            }
        }
        return false;
    };
    EXPECT_TRUE(opensAnywhere(password) && opensAnywhere(key));
    for (const char* lastWrite : {"", ".device", ".copy", " none"}) {
        SCOPED_TRACE(lastWrite);
        for (const std::string& file : {password, key}) {
            for (const char* ending : {"", ".copy"}) {
                Write(file + ending, recode(file == key ? keyHere : passwordHere, Device::GetUniqueId(), "old one"));
            }
            Write(file + ".device", "old one");
            std::filesystem::create_directories(file + lastWrite + ".new/full");
        }
        for (const bool isStopped : {true, false}) {
            Store::Reset();
            SaveSystem::InitializeSaveSystem();
            EXPECT_EQ(Store::Instance().LoadDataString("PlayerData2022"), "progress");
            EXPECT_EQ(SaveSystem::LoadData("event"), "won");
            EXPECT_FALSE(Store::Instance().areAllLost);
            for (const std::string& file : {password, key}) {
                EXPECT_TRUE(opensAnywhere(file)) << file;
                std::filesystem::remove_all(file + lastWrite + ".new");
            }
            if (!isStopped) {
                EXPECT_EQ(Files::Read(password), passwordHere) << "older versions of the game know only this device";
                EXPECT_EQ(Files::Read(key), keyHere);
            }
        }
    }
}

// It is a good one, on the same machine, but it opens nothing here.
TEST_F(SavingTest, APasswordFileOfAnotherPlayerLosesNothing) {
    const std::filesystem::path password = GetFile("AssetInfosNew");
    Store::Instance().SaveData("PlayerData2022", "progress");
    const std::string own = *Files::Read(password);
    const std::string foreign = BinaryObjects::WriteText(AES::Encrypt("1234567", Device::GetUniqueId()));
    Write(password, foreign);
    Store::Reset();
    EXPECT_EQ(Store::Instance().LoadDataString("PlayerData2022"), "progress");
    EXPECT_EQ(Files::Read(password), own);

    Write(password, foreign);
    Write(password.string() + ".copy", foreign);
    Store::Reset();
    LogRecorder log;
    EXPECT_TRUE(Store::Instance().SaveData("PlayerData2022", "a new start"));
    EXPECT_TRUE(log.Contains("opens none of the records"));
    EXPECT_EQ(CountFiles(password.parent_path(), "PlayerData2022.dat.unreadable"), 1);
    Store::Reset();
    EXPECT_EQ(Store::Instance().LoadDataString("PlayerData2022"), "a new start");
}

TEST_F(SavingTest, AKeyThatCantBeReadJustNowIsNeverReplaced) {
    const std::filesystem::path password = GetFile("AssetInfosNew");
    Store::Instance().SaveData("PlayerData2022", "progress");
    const std::string bytes = *Files::Read(password);
    for (const std::string& file : {password.string(), password.string() + ".copy"}) { // a folder can't be read
        std::filesystem::remove(file);
        std::filesystem::create_directory(file);
    }
    Store::Reset();
    EXPECT_THROW(Store::Instance().SaveData("PlayerData2022", "anew"), CryptoError);
    std::filesystem::remove(password);
    Write(password, bytes);
    EXPECT_EQ(Store::Instance().LoadDataString("PlayerData2022"), "progress"); // in the same run

    const std::string device = password.string() + ".device"; // nor one that only this file opens
    const std::string key = AES::Decrypt(BinaryObjects::Read(bytes).root->GetText(), Device::GetUniqueId());
    Write(password, BinaryObjects::WriteText(AES::Encrypt(key, "another device")));
    std::filesystem::remove(password.string() + ".copy");
    std::filesystem::remove(device);
    std::filesystem::create_directory(device);
    Store::Reset();
    EXPECT_THROW(Store::Instance().SaveData("PlayerData2022", "anew"), CryptoError);
    std::filesystem::remove(device);
    Write(device, "another device");
    EXPECT_EQ(Store::Instance().LoadDataString("PlayerData2022"), "progress");
}

TEST_F(SavingTest, AFolderThatVanishesDuringPlayIsMadeAnew) {
    Store::Instance().SaveData("PlayerData2022", "a");
    SaveSystem::InitializeSaveSystem();
    SaveSystem::SaveData("event", "a");
    std::filesystem::remove_all(Files::GetDataFolder());
    EXPECT_TRUE(Store::Instance().SaveData("PlayerData2022", "b"));
    EXPECT_TRUE(SaveSystem::SaveData("event", "b"));
    Store::Reset();
    SaveSystem::InitializeSaveSystem();
    EXPECT_EQ(Store::Instance().LoadDataString("PlayerData2022"), "b");
    EXPECT_EQ(SaveSystem::LoadData("event"), "b");
}

TEST_F(SavingTest, NothingIsWrittenThroughALink) {
    const std::filesystem::path precious = Files::GetDataFolder() / "letter.txt";
    Write(precious, "dear");
    const std::filesystem::path file = GetFile("GarageSaveData2022");
    std::filesystem::create_directories(file.parent_path());
    for (const std::string& link : {file.string(), file.string() + ".new"}) {
        std::filesystem::create_symlink(precious, link);
    }
    EXPECT_TRUE(Store::Instance().SaveData("GarageSaveData2022", "buses"));
    EXPECT_EQ(Files::Read(precious), "dear");

    std::filesystem::remove(file);
    std::filesystem::remove(file.string() + ".copy");
    std::filesystem::create_symlink(file.filename(), file); // to itself
    Store::Reset();
    EXPECT_FALSE(Store::Instance().HasFile("GarageSaveData2022"));
    EXPECT_TRUE(Store::Instance().SaveData("GarageSaveData2022", "more buses"));
}

TEST_F(SavingTest, IsBackAfterARestartAndUnreadableForOthers) {
    CompanyData data = MakeCompany();
    ASSERT_TRUE(Store::Instance().SaveData("PlayerData2022", data.Serialize(data)));
    Store::Reset();
    const auto text = Store::Instance().LoadDataString("PlayerData2022");
    ASSERT_TRUE(text);
    EXPECT_EQ(SerializationCorvane::DeSerialize<CompanyData>(*text)->cash, 125'400);
    const std::string file = *Files::Read(GetFile("PlayerData2022"));
    EXPECT_EQ(file.find("cash"), std::string::npos);
    EXPECT_EQ(file.substr(0, 17), std::string("\0\1\0\0\0\xFF\xFF\xFF\xFF\1\0\0\0\0\0\0\0", 17));
    EXPECT_FALSE(Store::Instance().LoadDataString("GarageSaveData2022"));
}

TEST_F(SavingTest, TheCipherIsTheOneThatFilesWereWrittenWith) {
    EXPECT_EQ(AES::Encrypt("450231", "device", "saltsalt", "0123456789abcdef"), "6T3ozEhFe/YC/SsbiTLA3Q==");
    const std::string cipher = AES::Encrypt("नमस्ते", "a");
    EXPECT_EQ(AES::Decrypt(ReplaceAll(cipher, "+", " "), "a"), "नमस्ते");
    EXPECT_THROW(AES::Decrypt("no base64!", "a"), std::invalid_argument);
}

TEST_F(SavingTest, AFullDiskLosesNothing) {
    Store& store = Store::Instance();
    int notices = 0;
    const Token token = Store::OnSaveFailedDiskFull.Add([&notices] {
        ++notices;
        throw std::runtime_error("no screen");
    });
    store.SaveData("JobSaveData2024", "old");
    const std::filesystem::path blocked = GetFile("JobSaveData2024").string() + ".new"; // a folder where a file must go
    std::filesystem::create_directories(blocked / "full");
    LogRecorder log;
    for (int i = 0; i < 3; ++i) {
        EXPECT_FALSE(store.SaveData("JobSaveData2024", "new " + std::to_string(i)));
    }
    EXPECT_EQ(notices, 1);
    EXPECT_TRUE(log.Contains("(disk full / IO error)"));
    EXPECT_EQ(store.LoadDataString("JobSaveData2024"), "new 2"); // the running game goes on with what it has
    std::filesystem::remove_all(blocked);
    EXPECT_TRUE(store.SaveData("SettingsData2022", "x")); // room again: the unsaved one follows
    Store::Reset();
    EXPECT_EQ(Store::Instance().LoadDataString("JobSaveData2024"), "new 2");

    std::filesystem::create_directories(blocked / "full");
    Store::Instance().SaveData("JobSaveData2024", "last");
    std::filesystem::remove_all(blocked);
    World::Quit(); // no other save comes before the end
    Store::Reset();
    EXPECT_EQ(Store::Instance().LoadDataString("JobSaveData2024"), "last");
    Store::OnSaveFailedDiskFull.Remove(token);
}

TEST_F(SavingTest, AFirstStartOnAFullDiskGoesOn) {
    const std::filesystem::path blocked = GetFile("AssetInfosNew").string() + ".new";
    std::filesystem::create_directories(blocked / "full");
    Write(GetFile("PlayerData2022"), BinaryObjects::WriteText(AES::Encrypt("a lost one", "a lost password")));
    EXPECT_FALSE(Store::Instance().SaveData("PlayerData2022", "a")); // without its password nobody could read it
    EXPECT_EQ(Store::Instance().LoadDataString("PlayerData2022"), "a");
    std::filesystem::remove_all(blocked);
    EXPECT_TRUE(Store::Instance().SaveData("GarageSaveData2022", "b"));
    Store::Reset();
    EXPECT_EQ(Store::Instance().LoadDataString("PlayerData2022"), "a");
    EXPECT_EQ(Store::Instance().LoadDataString("GarageSaveData2022"), "b");
    EXPECT_EQ(CountFiles(blocked.parent_path(), "PlayerData2022.dat.unreadable"), 1);

    const std::filesystem::path key = Files::GetDataFolder() / "Info" / "AssetInfosNew.dat";
    std::filesystem::create_directories(key.string() + ".new/full");
    SaveSystem::InitializeSaveSystem();
    EXPECT_FALSE(SaveSystem::SaveData("x", "1"));
    std::filesystem::remove_all(key.string() + ".new");
    EXPECT_TRUE(SaveSystem::SaveData("x", "1"));
    SaveSystem::InitializeSaveSystem();
    EXPECT_EQ(SaveSystem::LoadData("x"), "1");
}

TEST_F(SavingTest, WhatCantBeReadIsKeptBeforeAnythingTakesItsPlace) {
    Store::Instance().SaveData("PlayerData2022", "progress");
    const std::filesystem::path password = GetFile("AssetInfosNew");
    Write(password, BinaryObjects::WriteText(AES::Encrypt("123456", "another device")));
    std::filesystem::remove(password.string() + ".copy");
    Store::Reset();
    LogRecorder log;
    EXPECT_FALSE(Store::Instance().LoadDataString("PlayerData2022"));
    EXPECT_TRUE(Store::Instance().areAllLost);
    EXPECT_TRUE(log.Contains("no longer decrypts with this device id"));
    EXPECT_EQ(CountFiles(password.parent_path(), ".orphaned"), 1);
    EXPECT_TRUE(Store::Instance().SaveData("PlayerData2022", "a new start"));
    EXPECT_EQ(CountFiles(password.parent_path(), "PlayerData2022.dat.unreadable"), 1);

    Write(GetFile("GarageSaveData2022"), "");
    EXPECT_FALSE(Store::Instance().LoadDataString("GarageSaveData2022"));
    EXPECT_TRUE(std::filesystem::exists(GetFile("GarageSaveData2022").string() + ".corrupt"));

    Store::Instance().SaveData("JobSaveData2024", "no record");
    EXPECT_EQ(Store::Instance().LoadDataString("JobSaveData2024"), "no record");
    Store::Instance().KeepUnreadable("JobSaveData2024"); // its owner can't make anything of it
    Store::Instance().SaveData("JobSaveData2024", "fresh");
    EXPECT_EQ(CountFiles(password.parent_path(), "JobSaveData2024.dat.unreadable"), 1);
}

TEST_F(SavingTest, WhatAWrongPasswordMakesOfAFileIsNoText) {
    Write(GetFile("AssetInfosNew"), BinaryObjects::WriteText(AES::Encrypt("123456", Device::GetUniqueId())));
    const std::filesystem::path file = GetFile("PlayerData2022");
    Write(file, BinaryObjects::WriteText(EncryptForSomebodyElse("progress", "123456")));
    EXPECT_FALSE(Store::Instance().LoadDataString("PlayerData2022"));
    EXPECT_TRUE(Store::Instance().SaveData("PlayerData2022", "a new start"));
    EXPECT_EQ(CountFiles(file.parent_path(), "PlayerData2022.dat.unreadable"), 1);
}

TEST_F(SavingTest, ThePasswordOfAnotherDeviceIsNeverWrittenOver) {
    const std::string foreign = BinaryObjects::WriteText(EncryptForSomebodyElse("123456", Device::GetUniqueId()));
    const std::filesystem::path password = GetFile("AssetInfosNew");
    Write(password, foreign);
    WallClock::Set(DateTime::FromDate(2026, 5, 1, 12));
    const std::string orphan =
        password.string() + "." + FormatDate(WallClock::GetNow(), "yyyyMMddHHmmss") + ".orphaned";
    std::filesystem::create_directories(orphan + "/in the way");
    EXPECT_THROW(Store::Instance().SaveData("PlayerData2022", "a"), CryptoError);
    EXPECT_EQ(Files::Read(password), foreign);
    std::filesystem::remove_all(orphan);
    EXPECT_TRUE(Store::Instance().SaveData("PlayerData2022", "a"));
    EXPECT_EQ(CountFiles(password.parent_path(), ".orphaned"), 1);
    WallClock::UseSystemClock();
}

// A process that saves without end is killed at any moment: what it saved last, or was just saving, is there, and in
// both records.
TEST_F(SavingTest, SurvivesBeingKilledAtAnyMoment) {
    Store::Instance().SaveData("PlayerData2022", "0");
    Random random(5);
    int last = 0;
    for (int round = 0; round < 25; ++round) {
        int started[2];
        ASSERT_EQ(pipe(started), 0);
        const pid_t child = fork();
        if (child == 0) {
            for (int i = last + 1;; ++i) {
                const std::string text = std::to_string(i) + std::string(20'000, ' ');
                Store::Instance().SaveTogether({{"PlayerData2022", text}, {"GarageSaveData2022", text}});
                (void)!write(started[1], "", 1);
            }
        }
        char once = 0;
        EXPECT_EQ(read(started[0], &once, 1), 1); // from here on it is killed in the middle of one save or another
        usleep(static_cast<useconds_t>(random.Range(0, 5'000)));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        close(started[0]);
        close(started[1]);
        Store::Reset();
        const auto text = Store::Instance().LoadDataString("PlayerData2022");
        ASSERT_TRUE(text) << "after " << round << " kills";
        ASSERT_EQ(text, Store::Instance().LoadDataString("GarageSaveData2022"));
        const int value = std::stoi(*text);
        ASSERT_GT(value, last);
        last = value;
    }
}

// Damages good inputs in many ways. Every reader must refuse what was cut short, and refuse or read the others without
// a crash, a hang or a wild allocation.
static void Damage(const std::string& good, const std::function<void(const std::string&)>& read) {
    for (std::size_t length = 0; length < good.size(); ++length) {
        EXPECT_THROW(read(good.substr(0, length)), std::exception) << length << " of " << good.size() << " bytes";
    }
    Random random(11);
    for (int i = 0; i < 100'000; ++i) {
        std::string bad = good;
        for (int changes = random.Range(1, 5); changes > 0 && !bad.empty(); --changes) {
            const auto place = static_cast<std::size_t>(random.Range(0, static_cast<int>(bad.size())));
            const int kind = random.Range(0, 10);
            if (kind < 6) {
                bad[place] = static_cast<char>(random.Range(0, 256));
            } else if (kind < 8) {
                bad.resize(place);
            } else {
                bad.insert(place, bad.substr(0, static_cast<std::size_t>(random.Range(0, 20))));
            }
        }
        try {
            read(bad);
        } catch (const std::exception&) { // refused
        }
    }
}

TEST_F(SavingTest, DamagedContainersAreRefused) {
    Damage(BinaryObjects::WriteText("cipher text"), [](const std::string& bad) { BinaryObjects::Read(bad); });
}

TEST_F(SavingTest, DamagedRecordsAreRefused) {
    CompanyData data = MakeCompany();
    Damage(BinaryObjects::WriteRecord(CompanyData::GetRecordInfo(), &data), [](const std::string& bad) {
        CompanyData read;
        BinaryObjects::Fill(*BinaryObjects::Read(bad).root, CompanyData::GetRecordInfo(), &read);
    });
}

struct NarrowData {
    std::uint8_t founded = 0;
    RECORD(NarrowData, founded)
};

TEST_F(SavingTest, RecordsThatMakeNoSenseAreRefused) {
    CompanyData data = MakeCompany();
    data.prices = {{"day 1", 40}, {"day 2", 60}};
    const std::string text = data.Serialize(data);
    EXPECT_THROW(SerializationCorvane::DeSerialize<NarrowData>(text), BinaryFormatError); // a year cut to 8 bits
    std::string bytes;
    ASSERT_TRUE(TryFromBase64(text, bytes));
    EXPECT_THROW(SerializationCorvane::DeSerialize<CompanyData>(ToBase64(ReplaceAll(bytes, "day 2", "day 1"))),
                 BinaryFormatError);

    // Lists that refer to one large text again and again: 300 MB out of 1 MB.
    data = {};
    data.cities = {std::string(1'000'000, 'x')};
    data.cities.resize(301, "#");
    bytes = BinaryObjects::WriteRecord(CompanyData::GetRecordInfo(), &data);
    const std::size_t large = bytes.find("\xC0\x84=xxx");
    const std::string reference = "\x09" + bytes.substr(large - 4, 4);
    std::size_t place = bytes.find('#');
    for (; place != std::string::npos; place = bytes.find('#')) {
        bytes.replace(place - 6, 7, reference);
    }
    CompanyData read;
    EXPECT_THROW(BinaryObjects::Fill(*BinaryObjects::Read(bytes).root, CompanyData::GetRecordInfo(), &read),
                 BinaryFormatError);
}

TEST_F(SavingTest, DamagedJsonIsRefused) {
    Damage(JsonConvertor::SerializeData(MakeCompany()),
           [](const std::string& bad) { JsonConvertor::DeSerializeData<CompanyData>(bad); });
}

// --- Objects that save themselves ---

class LevelRecord : public ScriptableAttributeSaveData {
    DATA_ASSET(LevelRecord, ScriptableAttributeSaveData)

public:
    int level = 1;
    float progress = 0.0f;
    std::vector<int> claimed;
    int notSaved = 5;
    FIELDS(level, progress, claimed, notSaved)
    SAVED_FIELDS(level, progress, claimed)
};
DATA_ASSET_CODE(LevelRecord)

class EventRecord : public ScriptableClassicSaveData<Part> {
public:
    std::optional<Part> loaded;

protected:
    Part CreateSaveData() override { return {7, "event"}; }
    void LoadFromData(std::optional<Part> data) override { loaded = std::move(data); }
};

TEST_F(SavingTest, AssetsSaveThemselvesWhenTheFocusChanges) {
    LevelRecord& record = CreateAsset<LevelRecord>("Levels");
    record.SetSaveID("levelsavedata");
    int loads = 0;
    record.OnDataLoaded.Add([&loads] { ++loads; });
    SaveSystem::AddSaveable(&record);
    SaveSystem::InitializeSaveSystem();
    EXPECT_EQ(loads, 1);
    record.level = 12;
    record.claimed = {1, 2};
    record.notSaved = 6;
    EXPECT_EQ(record.Save(), R"({"level":12,"progress":0.0,"claimed":[1,2]})");
    World::SetFocused(false);

    SaveSystem::ResetStatics();
    SaveSystem::InitializeSaveSystem();
    LevelRecord& late = CreateAsset<LevelRecord>("Levels");
    late.SetSaveID("levelsavedata");
    SaveSystem::AddSaveable(&late); // one that joins later is loaded as well
    EXPECT_EQ(late.level, 12);
    EXPECT_EQ(late.notSaved, 5);

    EventRecord event;
    event.SetSaveID("liveeventdata");
    SaveSystem::AddSaveable(&event);
    EXPECT_FALSE(event.loaded);
    World::SetFocused(true);
    event.Load(SaveSystem::LoadData("liveeventdata"));
    EXPECT_EQ(event.loaded->wear, 7);

    const std::filesystem::path file =
        Files::GetDataFolder() / "Stats" / (SaveSystem::Encrypt("levelsavedata") + ".json");
    std::string bytes = *Files::Read(file);
    bytes.back() ^= 1;
    Write(file, bytes);
    EXPECT_FALSE(SaveSystem::LoadData("levelsavedata"));
    EXPECT_TRUE(SaveSystem::SaveData("levelsavedata", "{}"));
    EXPECT_EQ(CountFiles(file.parent_path(), "unreadable"), 1);
    EXPECT_NE(SaveSystem::Encrypt("a"), SaveSystem::Encrypt("A"));
    DestroyAsset(record);
    DestroyAsset(late);
}

TEST_F(SavingTest, AStateThatAnAssetRefusesIsKept) {
    SaveSystem::InitializeSaveSystem();
    SaveSystem::SaveData("levelsavedata", R"({"level":"twelve","progress":0.5})");
    LevelRecord& record = CreateAsset<LevelRecord>("Levels");
    record.SetSaveID("levelsavedata");
    SaveSystem::AddSaveable(&record);
    EXPECT_EQ(record.level, 1);
    EXPECT_EQ(record.progress, 0.5f);
    SaveSystem::OnPause(false);
    EXPECT_EQ(CountFiles(Files::GetDataFolder() / "Stats", "unreadable"), 1);
    DestroyAsset(record);
}

TEST_F(SavingTest, AnUnreadableKeyFileStopsNothing) {
    SaveSystem::InitializeSaveSystem();
    Write(Files::GetDataFolder() / "Info" / "AssetInfosNew.dat", "rubbish");
    SaveSystem::ResetStatics();
    SaveSystem::InitializeSaveSystem();
    EXPECT_TRUE(SaveSystem::SaveData("x", "1"));
    EXPECT_EQ(SaveSystem::LoadData("x"), "1");
    EXPECT_EQ(CountFiles(Files::GetDataFolder() / "Info", "unreadable"), 1);
}

class TestSubject : public SaveSubject {
    COMPONENT(TestSubject, SaveSubject)

public:
    using SaveSubject::Load;
    Pairs loaded;

protected:
    void Load(const Pairs& pairs) override { loaded = pairs; }
};
COMPONENT_CODE(TestSubject)

struct Observer : Object, ISaveObserver {
    std::string id;
    std::string text;
    std::string GetSaveID() const override { return id; }
    std::string Save() override { return text; }
};

TEST_F(SavingTest, ASubjectGathersItsParts) {
    TestSubject& subject = SceneObject::Create("Subject").AddComponent<TestSubject>();
    Observer a, b, again;
    a.id = again.id = "a";
    a.text = "1";
    b.id = "b";
    b.text = "2";
    subject.AddSaveObserver(&a);
    subject.AddSaveObserver(&b);
    subject.AddSaveObserver(&again);
    EXPECT_EQ(subject.Save(), "a-|-1/b-|-2");
    subject.Load(std::optional<std::string>("a-|-1/b-|-2"));
    EXPECT_EQ(subject.loaded, (SaveSubject::Pairs{{"a", "1"}, {"b", "2"}}));
    EXPECT_THROW(subject.Load(std::optional<std::string>("a-1")), std::invalid_argument);
}

} // namespace foundation
