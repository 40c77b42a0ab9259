// Things that no build contains come from real servers, good and bad ones, and stay in the cache only when they are
// whole.

#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "game/devtools/bundles/AllAssetManager.h"
#include "game/devtools/bundles/AssetBundleLoader.h"
#include "game/devtools/bundles/AssetInstaller.h"
#include "game/devtools/bundles/AssetsManager.h"
#include "game/devtools/bundles/BundleBus.h"
#include "game/devtools/bundles/BundleServer.h"
#include "tests/engine/net/LocalServer.h"
#include "tests/game/career/CareerTest.h"
#include "tests/game/ui/Player.h"

#include <fstream>

namespace devtools {
namespace {

using namespace engine;

// Both arguments go into the JSON text as they are, without escaping, so design has to be a list
// of JSON members with commas between them. Left empty, it gives an empty design object, and the
// bus then has nothing but its name.
std::string PackBus(const std::string& name, const std::string& design = "") {
    return BundleRecords::Pack(R"({"records": [{"name": ")" + name + R"(", "bus": {"design": {)" + design + "}}}]}");
}

// A scene with all parts, and a server on which a bundle's name says how it behaves.
class Bundles : public career::CareerTest {
protected:
    // The address and the server count are static and outlive a test, so they are set anew here.
    // The address can be taken from the server because members are built before this body runs.
    // Each result event adds one entry to results, so a test can tell a missing answer from a
    // failed one.
    Bundles() {
        BundleServer::address = server.GetAddress("");
        SceneObject& service = SceneObject::Create("Service");
        manager = &service.AddComponent<AllAssetManager>();
        manager->assetBundleInfo = &CreateAsset<AssetBundleInfo>("Catalogue");
        download = &service.AddComponent<AssetBundleDownload>();
        download->downloadResultEvent.Add(
            download.Get(), [this](const DownloadResultDataNew& result) { results.push_back(result.success); });
        AssetInstaller::serverCount = 0;
        World::Step();
    }
    // The scene goes first, while the server still answers: members are destroyed after this body,
    // so no download loses its server halfway. Clearing the open bundles and the address keeps
    // them from the next test, since both are static.
    ~Bundles() override {
        World::Clear();
        AssetBundleDownload::removeFromMemory();
        BundleServer::address.clear();
    }

    // Static, because the server takes it while the fixture's members are still being built. A
    // name without a page here, such as Gone, is answered by the library with 404.
    static void AddPages(httplib::Server& pages) {
        const std::string folder = "/assetbundles/";
        std::string damaged = PackBus("Damaged");
        // One flipped bit in the middle leaves the length as it was, so a check of the size alone
        // would not notice it.
        damaged[damaged.size() / 2] ^= 1;
        pages.Get(folder + "Good", Answer(200, PackBus("Good", R"("length": 9.5, "windows": 5)")));
        pages.Get(folder + "Damaged", Answer(200, damaged));
        // The file is whole, but the name in its record leads out of the folder.
        pages.Get(folder + "Thief", Answer(200, PackBus("../outside")));
        // This one is whole as well, but holds another name than the one that was asked for.
        pages.Get(folder + "Other", Answer(200, PackBus("SomethingElse")));
        pages.Get(folder + "Page", Answer(200, "<html>Welcome to this hotel</html>", "text/html"));
        pages.Get(folder + "Large", Answer(200, std::string(2 * BundleRecords::largestFile, 'x')));
        // The full size is announced, but the provider writes half of it and returns false when it
        // is called for the rest, which ends the connection early. It holds its own copy of the
        // file, as it runs after this handler has returned.
        pages.Get(folder + "Half", [](const httplib::Request&, httplib::Response& response) {
            const std::string file = PackBus("Half");
            response.set_content_provider(file.size(), "text/plain",
                                          [file](std::size_t offset, std::size_t, httplib::DataSink& sink) {
                                              return offset == 0 && sink.write(file.data(), file.size() / 2);
                                          });
        });
        // A hundred bytes are announced and none is ever written. The short sleep keeps the thread
        // from spinning, and the provider gives up once the client has gone; without that, the
        // server could not come to its end.
        pages.Get(folder + "Silent", [](const httplib::Request&, httplib::Response& response) {
            response.set_content_provider(100, "text/plain", [](std::size_t, std::size_t, httplib::DataSink& sink) {
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
                return sink.is_writable(); // until nobody listens any more
            });
        });
    }

    // One name serves as link, asset name and object name, so "Good" is fetched from the page Good
    // and kept as "vehicles/Good". The tests below rely on that path when they touch the cached
    // file directly.
    Ref<AssetBundleClass> Add(AssetBundleID id, const std::string& name) {
        auto& item = CreateAsset<AssetBundleClass>(name);
        item.id = id;
        item.server_link = item.asset_name = name;
        item.local_link = "vehicles/";
        item.file_size = 2.0f;
        manager->assetBundleInfo->assetBundleClasses.push_back(&item);
        return &item;
    }

    // Longer frames use up the patience with a silent server sooner, and that with a slow machine, too.
    template <class Condition>
    static bool Reaches(const Condition& condition, double frameSeconds = World::headlessFrame) {
        // The condition is asked before the first step, so one that holds already costs no frame.
        // It is asked again after the loop, so what the last frame brings still counts. With
        // frames of 0.1 seconds, the 2000 frames are 200 seconds of game time.
        for (int frame = 0; frame < 2000 && !condition(); ++frame) {
            World::Step(frameSeconds);
        }
        return condition();
    }

    const LocalServer server{AddPages};
    Ref<AllAssetManager> manager;
    Ref<AssetBundleDownload> download;
    std::vector<bool> results;
};

} // namespace

// Every spoilt file has to end in std::invalid_argument with a message that names its problem;
// another kind of exception would leave the try block and fail the test. The second half builds
// buses from designs at the limits, so that the reader's ranges and the builder agree.
TEST_F(Bundles, OnlyWhatIsWholeAndCanBeBuiltIsEverBuilt) {
    struct Case {
        std::string file, problem;
    };
    const std::string good = PackBus("A");
    // Some cases differ from a good file in one value. Windows count from 0, so with 4 windows a
    // doorWindow of 4 is one too far, while 9 of 10 is accepted below. The 5000 open brackets have
    // to end in an exception, too, and not in an exhausted stack.
    for (const Case& c :
         {Case{"", "no bundle"}, Case{good.substr(0, good.size() - 3), "damaged"},
          Case{PackBus("A", R"("windows": 100000000)"), "windows"},
          Case{PackBus("A", R"("seatPitch": 0)"), "seatPitch"}, Case{PackBus("A", R"("length": "NaN")"), "length"},
          Case{PackBus("A", R"("windows": 4, "doorWindow": 4)"), "doorWindow"},
          Case{PackBus("A", R"("script": "rm")"), "script"}, Case{PackBus(""), "name"},
          Case{BundleRecords::Pack(R"({"records": [{"name": "A"}]})"), "roof load"},
          Case{BundleRecords::Pack(R"({"records": [{"name": "A", "roofLoad": [{"size": {"x": 1e9}}]}]})"), "size"},
          Case{BundleRecords::Pack(R"({"records": )" + std::string(5000, '[')), "can't be read"}}) {
        try {
            BundleRecords::Read(c.file);
            ADD_FAILURE() << "it was taken, and should tell of " << c.problem;
        } catch (const std::invalid_argument& error) {
            EXPECT_NE(std::string(error.what()).find(c.problem), std::string::npos) << error.what();
        }
    }
    // The uncut file is read, which shows that the cases above fail by their own changes and not
    // by what they have in common.
    EXPECT_EQ(BundleRecords::Read(good).records.size(), 1u);
    // Each corner of what is allowed can be built.
    for (const char* design :
         {R"("length": 8.5, "windows": 10, "doorWindow": 9, "seatsLeft": 3, "seatPitch": 0.6, "floor": 1.6)",
          R"("length": 14, "windows": 3, "doorWindow": 0, "seatsRight": 1, "seatPitch": 2.2, "hasStraps": false)",
          R"("length": 8.5, "windows": 3, "hasBerths": true, "seatPitch": 1.8, "floor": 1.6, "doorWindow": -1)"}) {
        AssetBundle bundle(BundleRecords::Read(PackBus("A", design)));
        const SceneObject& bus = Instantiate(*bundle.LoadAsset("A"));
        EXPECT_GT(bus.GetComponentsInChildren<MeshRenderer>().size(), 10u) << design;
    }
}

// Whatever the server does, a download has to end with exactly one result, and a file stays in the
// cache only for the good one. The names run one after the other on the same component, so a
// download that left something behind would also disturb the next.
TEST_F(Bundles, ComeFromServersThatAlsoFailHangAndSendRubbish) {
    for (const char* name : {"Good", "Damaged", "Other", "Page", "Large", "Half", "Silent", "Gone"}) {
        const Ref<AssetBundleClass> item = Add(AssetBundleID::TarvaAC, name);
        const bool isGood = item->asset_name == "Good";
        results.clear();
        download->downloadAsset(item, BundleType::Permanent);
        // The silent server is left only when patience runs out, and longer frames get there in
        // fewer steps.
        const double frameSeconds = item->asset_name == "Silent" ? 0.1 : World::headlessFrame;
        ASSERT_TRUE(Reaches([this] { return !results.empty(); }, frameSeconds)) << name;
        EXPECT_EQ(results, std::vector{isGood}) << name;
        EXPECT_EQ(AssetBundleDownload::checkIfLocal(*item), isGood) << name;
        // A finished download has to leave the list whether it succeeded or not.
        EXPECT_TRUE(download->GetInstanceList().empty()) << name;
    }
}

// The same bus is fetched once for each bundle type and then shown by the loader. The second part
// spoils the cached file twice: first while the bundle is open, then after it was closed.
TEST_F(Bundles, AreShownFromTheCacheAndFromOpenOnes) {
    auto& loader = download->GetObject().AddComponent<AssetBundleLoader>();
    loader.assetBundleDownload = download;
    const Ref<AssetBundleClass> item = Add(AssetBundleID::Tarva407, "Good");
    for (const BundleType type : EnumValues<BundleType>()) {
        results.clear();
        download->downloadAsset(item, type);
        ASSERT_TRUE(Reaches([this] { return !results.empty(); }));
        loader.StartRoutine(loader.LoadAsset(item));
        ASSERT_TRUE(Reaches([&loader] { return !loader.IsLoading(); })) << ToText(type);
        ASSERT_TRUE(loader.GetLoadedGameobject()) << ToText(type);
        EXPECT_EQ(loader.GetLoadedGameobject()->GetComponent<BundleBus>()->bus.design.windows, 5);
    }
    // Several downloads and loads of one item share a single open bundle.
    EXPECT_EQ(AssetBundleDownload::assetsCache.size(), 1u);

    // A damaged file makes room for a new download; an open bundle still has the bus.
    const std::filesystem::path file = BundleCache::GetFile("vehicles/Good");
    // In the first pass the open bundle answers, so the spoilt file is neither needed nor removed.
    // The end of that pass closes the bundle; the second has to read the file, shows nothing and
    // deletes it.
    for (const bool isOpen : {true, false}) {
        // The stream is a temporary and closes at the end of the statement, so the text is on the
        // disk before the loader starts.
        std::ofstream(file) << "half a fi";
        loader.StartRoutine(loader.LoadAsset(item));
        ASSERT_TRUE(Reaches([&loader] { return !loader.IsLoading(); }));
        EXPECT_EQ(loader.GetLoadedGameobject() != nullptr, isOpen);
        EXPECT_EQ(std::filesystem::exists(file), isOpen);
        AssetBundleDownload::removeFromMemory();
    }
}

// Names that lead out of the cache folder, or are no plain relative path, make GetFile throw,
// while the other calls just report failure. The second half shows which files the manager's
// delete calls reach.
TEST_F(Bundles, StayInTheirFolder) {
    const std::filesystem::path outside = Files::GetDataFolder() / "outside.assetBundles";
    // With the folder in place, "../outside" would really lead to the file below if it were let
    // through.
    std::filesystem::create_directories(Files::GetDataFolder() / "assets");
    std::ofstream(outside) << "mine";
    for (const char* name : {"../outside", "a/../../outside", "/tmp/outside", "", "a//b", ".hidden", "a\\b", "a\nb"}) {
        EXPECT_THROW(BundleCache::GetFile(name), std::invalid_argument) << name;
        EXPECT_EQ(BundleCache::Check(name), CheckResult::not_downloaded) << name;
        // None of the three may succeed. As each returns false, the next one is still called.
        EXPECT_FALSE(BundleCache::Write(name, "yours") || BundleCache::Read(name) || BundleCache::Delete(name)) << name;
    }
    // The old words show that the file was neither overwritten nor deleted.
    EXPECT_EQ(Files::Read(outside), "mine");
    EXPECT_EQ(BundleCache::GetFile("trucksTarva407").filename(), "trucksTarva407.assetBundles");

    const Ref<AssetBundleClass> item = Add(AssetBundleID::TarvaAC, "Good");
    // One letter is no bundle, but these checks ask just whether the file is there.
    EXPECT_TRUE(BundleCache::Write("vehicles/Good", "x"));
    item->bundleDownloadType = BundleDownloadType::StoreAssetDelivery;
    manager->DeleteAllAssets();
    EXPECT_EQ(AssetBundleDownload::CheckIfExists(*item), CheckResult::downloaded) << "a store keeps its own";
    item->bundleDownloadType = BundleDownloadType::AssetBundleFromServer;
    manager->DeleteAsset(AssetBundleType::Cargo);
    EXPECT_TRUE(AssetBundleDownload::checkIfLocal(*item));
    manager->DeleteAllAssets();
    EXPECT_FALSE(AssetBundleDownload::checkIfLocal(*item));
}

// For an ID that stands twice, the lookup gives the first entry, and Validate reports the second
// by name with one error. An ID that nobody has gives an empty reference.
TEST_F(Bundles, StandInTheCatalogueOnce) {
    const Ref<AssetBundleClass> first = Add(AssetBundleID::TarvaEkar, "First");
    Add(AssetBundleID::TarvaEkar, "Second");
    EXPECT_EQ(manager->GetAssetFromID(AssetBundleID::TarvaEkar), first);
    EXPECT_FALSE(manager->GetAssetFromID(AssetBundleID::TarvaAC));
    const LogRecorder log;
    manager->assetBundleInfo->Validate();
    EXPECT_EQ(log.CountErrors(), 1);
    EXPECT_TRUE(log.Contains("Duplicate ID found: TarvaEkar in asset bundle class Second"));
}

// Deleting goes by the exact file name: JobSaveData with "2022" takes JobSaveData2022.dat and
// leaves the garage's file of the same year. A missing record is no error, and a name with ".."
// does not reach the file one folder up.
TEST_F(Bundles, LeaveTheRecordsOfOthersAlone) {
    const std::filesystem::path records = Files::GetDataFolder() / "Temp";
    std::filesystem::create_directories(records);
    for (const char* name : {"JobSaveData2022.dat", "GarageSaveData2022.dat", "../outside.dat"}) {
        std::ofstream(records / name) << "mine";
    }
    manager->deleteSaveData(foundation::saving::SaveGameEnum::JobSaveData, "2022");
    manager->deleteSaveData("Missing");
    manager->deleteSaveData("../outside");
    EXPECT_FALSE(std::filesystem::exists(records / "JobSaveData2022.dat"));
    EXPECT_TRUE(std::filesystem::exists(records / "GarageSaveData2022.dat"));
    EXPECT_TRUE(std::filesystem::exists(records / "../outside.dat"));
}

// The installer works through a queue and moves on to the next server after a failure. Failures
// add up across both installations here: one for Good and two for Gone make three.
TEST_F(Bundles, AreInstalledOneAfterTheOtherAndGivenUpAfterThreeFailures) {
    auto& installer = download->GetObject().AddComponent<AssetInstaller>();
    installer.assetBundleDownload = download;
    SceneObject& screen = SceneObject::Create("Screen");
    screen.AddComponent<Canvas>();
    installer.downloadLoadingItem = &DownloadLoadingItem::Add(screen, true);
    std::vector<std::string> messages;
    installer.OnNotifyDownload.Add(
        &installer, [&messages](const DownloadNotificationData& data) { messages.push_back(data.message); });
    World::StepFor(0.1);
    // Nothing is expected to listen on port 1, so the first link fails at once and the second has
    // to help.
    manager->serverLinks = {"http://127.0.0.1:1/", server.GetAddress("/assetbundles/")};
    AssetInstaller::serverCount = 0;

    const Ref<AssetBundleClass> good = Add(AssetBundleID::TarvaAC, "Good");
    EXPECT_TRUE(installer.IsAddedAsset(good));
    EXPECT_FALSE(installer.IsAddedAsset(good)) << "it is in the queue";
    installer.Install_Asset();
    installer.Install_Asset(); // in a hurry
    // The second call while a download runs must not start another.
    EXPECT_EQ(download->GetInstanceList().size(), 1u);
    ASSERT_TRUE(Reaches([&messages] { return messages.size() == 1; }));
    EXPECT_EQ(messages[0], "ALL ASSETS WERE DOWNLOADED SUCESSFULLY") << "the second server has it";
    EXPECT_EQ(results, (std::vector{false, true}));
    EXPECT_FALSE(installer.IsAddedAsset(good)) << "it is here";

    EXPECT_TRUE(installer.IsAddedAsset(Add(AssetBundleID::TarvaEkar, "Gone")));
    installer.Install_Asset();
    ASSERT_TRUE(Reaches([&messages] { return messages.size() == 2; }));
    EXPECT_EQ(messages[1], "SOME ASSETS WERE NOT DOWNLOADED");
    // One failure and one success for Good, then two failures for Gone, make four results.
    EXPECT_EQ(results.size(), 4u) << "three failures in all";
    EXPECT_EQ(installer.GetDownloadState(), AssetDownloadState::Not_downloading);
}

// First the list's XML is written and read back, with characters that need escaping, then
// malformed lists are refused, and at last a manager loads from a list on a second server.
TEST_F(Bundles, AreFoundInAServersList) {
    const std::vector<AssetType> list = {{"http://a/?b=1&c", 3, "5 < 6", "Good"},
                                         {"http://b/", 1, "", "../../outside"}};
    EXPECT_EQ(Deserialize(Serialize(list)), list);
    // Character references count in hexadecimal or decimal: 0x42 is B and 67 is C. The attribute,
    // the unknown element and the comment are passed over.
    EXPECT_EQ(Deserialize("<l x='1'><i><Label>a&#x42;&#67;</Label><New/></i><!-- - --></l>").at(0).label, "aBC");
    // Among these are two roots, an unknown entity, character zero, a byte that is no UTF-8, an
    // entity the document declares itself, and well-formed but too deep nesting.
    for (const char* xml : {"", "<a>", "<a></b>", "<a/><b/>", "<a>&lol;</a>", "<a>&#0;</a>", "<a>&", "<a>\xff</a>",
                            "<!DOCTYPE a [<!ENTITY lol \"lol\">]><a>&lol;</a>",
                            "<a><a><a><a><a><a><a><a><a></a></a></a></a></a></a></a></a></a>"}) {
        EXPECT_THROW(Deserialize(xml), std::invalid_argument) << xml;
    }

    const std::string folder = server.GetAddress("/assetbundles/");
    const LocalServer lists([&folder](httplib::Server& pages) {
        const std::vector<AssetType> offered = {
            {folder + "Good", 1, "", "Good"}, {folder + "Thief", 1, "", "../outside"}, {"file:///etc/passwd"}};
        pages.Get("/list", Answer(200, Serialize(offered)));
    });
    auto& assets = SceneObject::Create("Assets").AddComponent<AssetsManager>();
    assets.online_XML_URL = lists.GetAddress("/list");
    std::vector<bool> delivered;
    assets.downloadResultEvent.Add(&assets,
                                   [&](const DownloadResultData& result) { delivered.push_back(result.success); });
    World::Step();
    assets.StartRoutine(assets.downloadWhatsRequired());
    ASSERT_TRUE(Reaches([&assets] { return assets.IsInitialized(); }));
    for (int i = 0; i < 3; ++i) {
        assets.StartRoutine(assets.LoadAsset(i));
        // Waiting for one more result before the next load keeps the results in the order of the
        // list.
        ASSERT_TRUE(Reaches([&] { return delivered.size() == static_cast<std::size_t>(i) + 1; })) << i;
    }
    EXPECT_EQ(delivered, (std::vector{true, true, false}));
    EXPECT_FALSE(std::filesystem::exists(Files::GetDataFolder() / "outside.assetBundles")) << "shown, but not kept";
    EXPECT_EQ(assets.checkIfExists(0), CheckResult::downloaded);
    // The first asset was kept, so it can be loaded again without its server.
    assets.StartRoutine(assets.LoadAssetFromLocal(0));
    ASSERT_TRUE(Reaches([&delivered] { return delivered.size() == 4; }));
    EXPECT_TRUE(delivered.back());
}

// This test has no fixture, so it clears the world itself at the end. The load hangs on the bus's
// roof mount, so it can be found only when both downloads have arrived and been put together.
TEST(BundlesScene, LetsABusAppearThatNoBuildContains) {
    std::string answer;
    ASSERT_TRUE(Console::Run("bundles.show", answer)) << answer;
    player::Wait();
    player::Tap("Download both");
    EXPECT_TRUE(player::Sees("1 OF 2 ASSETS"));
    const auto findLoad = [] {
        const Ref<BundleBus> bus = Scenes::FindFirst<BundleBus>();
        return bus ? bus->GetRoofMount().FindChild("Tarva407Cargo") : nullptr;
    };
    // Steps for up to 60 seconds and stops early once the load is found.
    ASSERT_TRUE(World::StepFor(60.0, findLoad)) << "it lies on the roof";
    EXPECT_GT(findLoad()->GetPosition().y, 3.0f);
    player::Tap("Remove all");
    EXPECT_FALSE(Scenes::FindFirst<BundleBus>());
    World::Clear();
}

} // namespace devtools
