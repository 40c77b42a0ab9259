#include "engine/World.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioFeed.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/radio/RadioLinkNaming.h"
#include "game/radio/RadioStationService.h"
#include "game/radio/library/MediaLibrary.h"
#include "game/radio/playback/StreamDecoder.h"
#include "tests/engine/net/LocalServer.h"
#include "tests/game/radio/PackedSound.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cmath>
#include <filesystem>
#include <fstream>

using namespace engine;

namespace radio {

namespace {

// A tone of 440 Hz, as a file.
std::string MakeTone(float seconds) {
    std::vector<float> samples(static_cast<std::size_t>(seconds * 24000));
    for (std::size_t i = 0; i < samples.size(); ++i) {
        samples[i] = 0.5f * std::sin(2.0f * pi * 440.0f * static_cast<float>(i) / 24000.0f);
    }
    return AudioClip::EncodeWav(samples, 1, 24000);
}

// As radio servers send it: a title after each so many bytes.
std::string AddTitles(const std::string& sound, std::size_t distance, const std::vector<std::string>& titles) {
    std::string all;
    for (std::size_t i = 0; i * distance < sound.size(); ++i) {
        all += sound.substr(i * distance, distance);
        std::string title = i < titles.size() && !titles[i].empty() ? "StreamTitle='" + titles[i] + "';" : "";
        title.resize((title.size() + 15) / 16 * 16);
        all += static_cast<char>(title.size() / 16) + title;
    }
    return all;
}

// The same piece again and again, for ever.
httplib::Server::Handler Repeat(std::string start, std::string piece) {
    return [=](const httplib::Request&, httplib::Response& response) {
        response.set_chunked_content_provider("audio/any", [=](std::size_t offset, httplib::DataSink& sink) {
            const std::string& next = offset == 0 ? start : piece;
            return sink.write(next.data(), next.size());
        });
    };
}

// Before the sound: a tag, and in FLAC a picture of 3 MB.
std::string AddTags(const std::string& flac) {
    constexpr std::size_t header = 42;
    const std::string picture = std::string("\x06\x2D\xC6\xC0", 4) + std::string(3'000'000, '\0');
    std::string all = flac.substr(0, header) + picture + flac.substr(header);
    all[4] = 0; // others follow
    return std::string("ID3\4\0\0\0\0\x08\0", 10) + std::string(1024, '\0') + all;
}

// In AAC, of so many pieces, 43 a second.
std::string MakeSilence(int pieces) {
    std::string all;
    for (int i = 0; i < pieces; ++i) {
        all += std::string("\xFF\xF1\x50\x40\x01\xBF\xFC\x21\x10\x04\x60\x8C\x1C", 13);
    }
    return all;
}

// An ID3 tag with so many comments, each with a name of its own.
std::string MakeTag(int comments) {
    std::string all;
    for (int i = 0; i < comments; ++i) {
        all += std::string("TXXX\0\0\0\7\0\0\0", 11) +
               engine::ToHex(std::string(reinterpret_cast<const char*>(&i), 2)) + std::string("\0b", 2);
    }
    std::string length;
    for (int bits = 21; bits >= 0; bits -= 7) {
        length += static_cast<char>(all.size() >> bits & 0x7F);
    }
    return std::string("ID3\4\0\0", 6) + length + all;
}

double GetThreadWork() {
    timespec work{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &work);
    return static_cast<double>(work.tv_sec) + static_cast<double>(work.tv_nsec) * 1e-9;
}

// A station with two songs, and all that can go wrong with one.
class Radio : public testing::Test {
protected:
    Radio() {
        StoredSettings::Reload();
        radio = RadioController::Get();
        radio->Error.Add(radio.Get(), [this](const std::string& problem) { problems.push_back(problem); });
        radio->NowPlayingChanged.Add(radio.Get(), [this](const std::string& title) { titles.push_back(title); });
    }
    ~Radio() override {
        World::Clear();
        AudioOutput::StopRecording();
    }

    void AddPages(httplib::Server& pages) {
        const std::vector<std::string> titles = {"One", "", "", "", "", "", "", "", "", "", "Two — é"}; // a second each
        pages.Get("/live", [titles](const httplib::Request& request, httplib::Response& response) {
            const bool wantsTitles = request.get_header_value("Icy-MetaData") == "1";
            response.set_header("icy-metaint", "48000");
            response.set_header("icy-name", request.has_param("name") ? "Kaveri Beats" : "Untitled");
            response.set_content(wantsTitles ? AddTitles(MakeTone(15), 48000, titles) : MakeTone(15), "audio/wav");
        });
        pages.Get("/list.pls", [](const httplib::Request& request, httplib::Response& response) {
            response.set_content("[playlist]\nFile1=http://" + request.get_header_value("Host") + "/live\n",
                                 "audio/x-scpls");
        });
        pages.Get("/thief.m3u", Answer(200, "file:///etc/passwd\n/etc/passwd\n", "audio/x-mpegurl"));
        pages.Get("/itself.m3u8", [this](const httplib::Request&, httplib::Response& response) {
            ++asked;
            std::string list = "#EXTM3U\n";
            for (int i = 0; i < 200; ++i) {
                list += "#EXT-X-STREAM-INF:BANDWIDTH=64000\nitself.m3u8?" + std::to_string(i) + "\n";
            }
            response.set_content(list, "application/vnd.apple.mpegurl");
        });
        pages.Get("/long.m3u", Answer(200, std::string(3'000'000, '#'), "audio/x-mpegurl"));
        pages.Get("/pieces/list", [](const httplib::Request&, httplib::Response& response) {
            response.set_content("#EXTM3U\n#EXT-X-TARGETDURATION:5\n#EXTINF:5,\n1.wav\n#EXTINF:5,\n../pieces/2.wav\n"
                                 "#EXT-X-ENDLIST\n",
                                 "application/vnd.apple.mpegurl");
        });
        pages.Get("/best", Answer(200, "#EXTM3U\n#EXT-X-STREAM-INF:BANDWIDTH=64000\npieces/list\n", "text/plain"));
        pages.Get(R"(/pieces/\d.wav)", Answer(200, MakeTone(5), "audio/wav"));
        pages.Get("/page", Answer(200, "<html>no sound here</html>", "text/html"));
        pages.Get("/silent", Drip());
        const std::string flac = PackTone("flac", AV_CODEC_ID_FLAC, {AV_SAMPLE_FMT_S16, AV_SAMPLE_FMT_S16});
        pages.Get("/tagged", Answer(200, AddTags(flac), "audio/flac"));
        pages.Get("/changing", Answer(200,
                                      PackTone("mpegts", AV_CODEC_ID_S302M,
                                               {AV_SAMPLE_FMT_S16, AV_SAMPLE_FMT_S16, AV_SAMPLE_FMT_S32,
                                                AV_SAMPLE_FMT_S32, AV_SAMPLE_FMT_S16, AV_SAMPLE_FMT_S16}),
                                      "video/mp2t"));
        std::string slow = MakeTone(15);
        slow.replace(24, 4, std::string("\1\0\0\0", 4)); // one sample a second
        pages.Get("/slow", Answer(200, slow, "audio/wav"));
        pages.Get("/id3", Repeat(std::string("ID3\4\0\0\x7F\x7F\x7F\x7F", 10), std::string(100'000, '\0')));
        std::string notes;
        for (int i = 0; i < 100'000; ++i) { // names of their own, each a word long
            notes += engine::ToHex(std::string(reinterpret_cast<const char*>(&i), 2)) + std::string("\2\0\0\0a\0", 6);
        }
        pages.Get("/comments", Answer(200, OggSilence(1, 1, 50).all + OggSilence(2, 50'000, 50).all, "audio/ogg"));
        const std::string aac = MakeSilence(400) + MakeTag(30'000) + MakeSilence(50);
        pages.Get("/tags", Answer(200, aac, "audio/aac"));
        pages.Get("/tunedin", Answer(200, aac.substr(6), "audio/aac")); // in the middle of a piece
        pages.Get("/notes", Repeat(std::string("RIFF\0\0\0\x7FWAVELIST\0\0\0\x7FINFO", 24), notes));
    }

    bool Reaches(PlaybackState state) {
        for (int i = 0; i < 100'000; ++i) { // the station has a clock of its own
            if (radio->GetState() == state) {
                return true;
            }
            World::Step();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return false;
    }

    std::atomic<int> asked = 0; // for a list that names itself
    const LocalServer server{[this](httplib::Server& pages) { AddPages(pages); }};
    Ref<RadioController> radio;
    std::vector<std::string> problems;
    std::vector<std::string> titles;
};

} // namespace

TEST_F(Radio, IsHeardWithTheTitleOfWhatIsHeard) {
    AudioOutput::StartRecording();
    for (const char* page : {"/live", "/list.pls"}) {
        radio->Stop();
        titles.clear();
        radio->PlayStation({.Id = page, .Url = server.GetAddress(page)});
        ASSERT_TRUE(Reaches(PlaybackState::Playing)) << page;
        AudioOutput::StartRecording();
        EXPECT_LE(titles.size(), 1u) << "the other song isn't heard yet";
        ASSERT_TRUE(Reaches(PlaybackState::Error)) << "the server has ended";
        const std::vector<float> heard = AudioOutput::StopRecording();
        EXPECT_GT(AudioOutput::MeasureLoudness(heard, 0), 0.05f);
        EXPECT_EQ(titles, (std::vector<std::string>{"One", "Two — é"})) << page;
    }
    AudioOutput::StartRecording();
    radio->PlayStationAt(0); // the game's own needs no server
    EXPECT_TRUE(Reaches(PlaybackState::Playing));
    AudioOutput::StartRecording();
    World::StepFor(2.0);
    EXPECT_GT(AudioOutput::MeasureLoudness(AudioOutput::StopRecording(), 0), 0.02f);
    radio->PauseStation();
    EXPECT_EQ(radio->GetState(), PlaybackState::Paused);
}

TEST_F(Radio, LeavesWhatIsNoStation) {
    for (const std::string& address :
         {server.GetAddress("/page"), server.GetAddress("/gone"), server.GetAddress("/thief.m3u"),
          std::string("/etc/passwd"), std::string("file:///etc/passwd"), std::string("concat:/etc/passwd|/etc/group"),
          std::string("http://127.0.0.1:1/")}) {
        problems.clear();
        radio->PlayStation({.Url = address});
        EXPECT_TRUE(Reaches(PlaybackState::Error)) << address;
        EXPECT_EQ(problems.size(), 1u) << address;
    }
    EXPECT_FALSE(StreamDecoder::Check({.address = server.GetAddress("/silent"), .longestWait = 0.2}).problem.empty());
}

// However long it could go on: all of them are left long before the time is up.
TEST_F(Radio, LeavesWhoSendsWithoutEnd) {
    const EndlessHeaders endless;
    for (const std::string& address :
         {server.GetAddress("/itself.m3u8"), server.GetAddress("/long.m3u"), server.GetAddress("/slow"),
          server.GetAddress("/id3"), server.GetAddress("/notes"), endless.GetAddress()}) {
        EXPECT_FALSE(StreamDecoder::Check({.address = address, .longestWait = 3600.0}).problem.empty()) << address;
    }
    EXPECT_LE(asked, 10);
    EXPECT_EQ(StreamDecoder::Check({.address = server.GetAddress("/best")}).problem, "") << "sound in pieces";
}

// Each kept the library busy for seconds.
TEST_F(Radio, MakesLittleWorkOfWhatComesBetweenTheSounds) {
    for (const char* page : {"/comments", "/tags", "/tunedin"}) {
        AudioFeed feed(20.0);
        const double before = GetThreadWork();
        StreamDecoder::Play({.address = server.GetAddress(page)}, feed, [](double, const std::string&) {});
        EXPECT_LT(GetThreadWork() - before, 1.0) << page;
        EXPECT_GT(feed.GetSecondsHeld(), 0.5) << page;
    }
}

TEST_F(Radio, HearsNothingButTheSound) {
    for (const char* page : {"/tagged", "/changing"}) {
        AudioOutput::StartRecording();
        radio->PlayStation({.Id = page, .Url = server.GetAddress(page)});
        ASSERT_TRUE(Reaches(PlaybackState::Playing)) << page;
        ASSERT_TRUE(Reaches(PlaybackState::Error)) << "the server has ended";
        const std::vector<float> heard = AudioOutput::StopRecording();
        EXPECT_GT(AudioOutput::MeasureLoudness(heard, 0), 0.01f) << page;
        EXPECT_LT(std::ranges::max(heard), 1.5f * packedVolume) << page;
    }
}

TEST_F(Radio, KeepsStationsThatCanBeHeard) {
    int answers = 0;
    const auto add = [&](const std::string& name, const std::string& url) {
        const int before = answers;
        RadioStationService::Add(
            name, url, [&](const Station&) { ++answers; },
            [&](const std::string& problem) {
                problems.push_back(problem);
                ++answers;
            });
        World::StepFor(20.0, [&] { return answers > before; });
        return radio->GetStations().size();
    };
    EXPECT_EQ(add("  ", "  " + server.GetAddress("/live") + " "), 2u);
    EXPECT_EQ(radio->GetStations()[1].Name, "Station");
    EXPECT_EQ(add("No", server.GetAddress("/page")), 2u);
    EXPECT_EQ(add("No", " "), 2u);
    EXPECT_EQ(problems.back(), "Enter a station URL.");
    EXPECT_EQ(add("", server.GetAddress("/live?name")), 3u);
    EXPECT_EQ(radio->GetStations()[2].Name, "Kaveri Beats") << "as it calls itself";
    RadioStationService::Delete(radio->GetStations()[2].Id);
    const std::string id = radio->GetStations()[1].Id;
    EXPECT_TRUE(RadioStationService::Edit(id, "Mine", server.GetAddress("/list.pls?x")));
    EXPECT_FALSE(RadioStationService::Edit(id, "Mine", ""));
    RadioStore stored;
    stored.Load();
    ASSERT_EQ(stored.GetStations().size(), 2u);
    EXPECT_EQ(stored.GetStations()[1].Name, "Mine");
    EXPECT_TRUE(stored.GetStations()[1].IsPlaylist);

    radio->PlayStation(radio->GetStations()[1]);
    radio->NextStation();
    EXPECT_EQ(radio->GetCurrentStation()->Name, "Marigold FM");
    radio->PreviousStation();
    EXPECT_TRUE(RadioStationService::Delete(id));
    EXPECT_EQ(radio->GetState(), PlaybackState::Idle);
    RadioStationService::Delete(radio->GetStations()[0].Id);
    EXPECT_EQ(radio->GetStations().size(), 1u) << "there is always something to hear";

    std::ofstream(Files::GetDataFolder() / "corvane_radio.json") << "{nonsense";
    stored.Load();
    EXPECT_EQ(stored.GetStations().size(), 1u);
}

TEST_F(Radio, PlaysThePlayersOwnMusic) {
    const std::filesystem::path music = Files::GetDataFolder() / "Music";
    std::filesystem::create_directories(music / "Old");
    std::ofstream(music / "Old" / "Asha - Rain.wav", std::ios::binary) << MakeTone(1);
    std::ofstream(music / "Zoo.WAV", std::ios::binary) << MakeTone(1);
    std::ofstream(music / "letter.txt") << "no music";
    EXPECT_THROW(MediaLibrary::SetFolder("Music"), std::invalid_argument);
    MediaLibrary::SetFolder(music);
    radio->RefreshLibrary();
    World::StepFor(0.2);
    ASSERT_EQ(radio->GetTracks().size(), 2u);
    EXPECT_EQ(radio->GetTracks()[0].Title + "/" + radio->GetTracks()[0].Artist, "Rain/Asha");
    MediaLibrary::AddSong("A song from a page", server.GetAddress("/live"));
    EXPECT_THROW(MediaLibrary::AddSong("Again", server.GetAddress("/live")), std::invalid_argument);
    EXPECT_THROW(MediaLibrary::AddSong("None", "/no/such/file"), std::invalid_argument);
    radio->RefreshLibrary();
    World::StepFor(0.2);
    ASSERT_EQ(radio->GetTracks().size(), 3u);
    radio->PlayStation(radio->GetStations()[0]);
    radio->PlayTrack(2);
    ASSERT_TRUE(Reaches(PlaybackState::Playing));
    RadioStationService::Delete(radio->GetStations()[0].Id);
    EXPECT_EQ(radio->GetState(), PlaybackState::Playing) << "the song, not the station that was heard before it";
    radio->PlayTrack(0);
    ASSERT_TRUE(Reaches(PlaybackState::Playing));
    for (int i = 0; i < 100'000 && radio->GetCurrentTrack() == radio->GetTracks().data(); ++i) {
        World::Step();
    }
    EXPECT_EQ(radio->GetCurrentTrack(), &radio->GetTracks()[1]) << "the next one begins by itself";
}

TEST(RadioLinks, AreFoundAndNamed) {
    EXPECT_EQ(RadioLinkNaming::ExtractUrl("Hear it (at https://a.example/live.mp3)."), "https://a.example/live.mp3");
    struct Case {
        std::string typed, link;
    };
    for (const Case& c :
         {Case{"radio.example.org", "https://radio.example.org/"}, Case{"A.Example/Live", "https://a.example/Live"},
          Case{"1.5", ""}, Case{"two words.org", ""}, Case{".org", ""}, Case{"nodot", ""}}) {
        std::string link;
        EXPECT_EQ(RadioLinkNaming::TryNormalizeTypedLink(c.typed, link), !c.link.empty()) << c.typed;
        EXPECT_EQ(link, c.link);
    }
    EXPECT_EQ(RadioLinkNaming::NameFromUrl("https://x.example/station/city_beats-live+fm?a"), "City Beats Live FM");
    EXPECT_EQ(RadioLinkNaming::NameFromUrl("https://stream12.rockfm.com:8000/a1b2c3d4e5.mp3"), "Rock FM");
    EXPECT_EQ(RadioLinkNaming::NameFromIcy("Untitled", "http://www.kaveri.org"), "Kaveri");
    EXPECT_EQ(RadioLinkNaming::NameFromIcy(" Kaveri Beats ", ""), "Kaveri Beats");
}

} // namespace radio
