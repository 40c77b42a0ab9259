// Starts the game, steps it until the player has enough or the time is up, and says how it went.
// Exit codes: 0 well, 1 the game logged an error and --fail-on-error was given, 2 it could not start as asked.

#include "game/Options.h"
#include "game/StartUp.h"

#include "engine/HeadlessPace.h"
#include "engine/World.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/Console.h"
#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/FrameBudget.h"
#include "engine/core/Log.h"
#include "engine/core/OwnThreads.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/core/Workers.h"
#include "engine/device/Device.h"
#include "engine/device/EndSignals.h"
#include "engine/device/Window.h"
#include "engine/physics/Physics.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/gameflow/BundleSceneLoader.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <random>
#include <stdexcept>
#include <utility>

using namespace engine;

namespace {

constexpr int couldNotStart = 2;

void ClaimDataFolder() {
    try {
        Files::ClaimDataFolder();
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(std::string(error.what()) + " --data FOLDER plays in another place.");
    }
}

// What was asked for on the command line, as far as it can be refused before a window opens.
void Prepare(const Options& options) {
    if (!options.dataFolder.empty()) {
        Files::SetDataFolder(options.dataFolder);
    }
    if (options.scene != "boot" && options.scene != "menu") { // one for developers, which writes records, too
        Files::SetDataFolder(Files::GetDataFolder() / "Developer");
    }
    ClaimDataFolder();
    if (!options.deviceFile.empty()) {
        Device::OverrideFromFile(options.deviceFile);
    }
    if (options.clockHours != 0.0) {
        WallClock::Set(WallClock::GetUtcNow().AddHours(options.clockHours));
    }
    Random::Shared().Seed(options.seed ? *options.seed : std::random_device()());
    StartUp::Run(StartUpWave::Registration);
    if (!Scenes::Find(options.scene)) {
        std::string names;
        for (const SceneDefinition& definition : Scenes::GetDefinitions()) {
            names += " " + definition.name;
        }
        throw std::invalid_argument("There is no scene \"" + options.scene + "\". There are:" + names);
    }
}

void StartScene(const Options& options) {
    StartUp::Run(StartUpWave::BeforeSplash);
    StartUp::Run(StartUpWave::BeforeFirstScene);
    Scenes::Load(options.scene);
    World::Step();
    StartUp::Run(StartUpWave::AfterFirstScene);
}

void RunConsole(const std::vector<std::string>& commands) {
    for (const std::string& command : commands) {
        std::string output;
        if (!Console::Run(command, output)) {
            throw std::invalid_argument(output);
        }
        std::printf("%s\n", output.c_str());
    }
}

void OpenWindow(const Options& options) {
    if (options.isHeadless) {
        HeadlessPace::frame = 1.0 / options.headlessFrames;
        Window::SetSize(options.pictureWidth, options.pictureHeight);
        WallClock::Set(WallClock::GetUtcNow()); // from here it follows the frames, so that countdowns run with the game
        return;
    }
    Window::Open({.width = options.pictureWidth, .height = options.pictureHeight});
    AudioOutput::OpenDevice();
    Time::UseRealClock(true);
    FrameBudget::SetLimit(FrameBudget::inPlay); // else the first frame would end all work that it begins
}

// Behind a loading screen frames may take longer, so that it is over sooner.
void LimitBackgroundWork() {
    constexpr double behindLoadingScreen = 0.012; // seconds a frame
    const Ref<gameflow::BundleSceneLoader> loader = gameflow::BundleSceneLoader::GetInstance();
    FrameBudget::SetLimit(loader && loader->IsLoadingScreenOpen() ? behindLoadingScreen : FrameBudget::inPlay);
}

// Frames without a window last as long as the world says, however fast they are made.
void StepWorld(const Options& options) {
    static double lastFrame = Time::GetRealNow();
    if (options.isHeadless) {
        World::Step(HeadlessPace::frame);
        return;
    }
    LimitBackgroundWork();
    const double now = Time::GetRealNow();
    World::Step(now - std::exchange(lastFrame, now));
    Window::ShowFrame();
}

void Play(const Options& options) {
    while (!World::IsQuitting()) {
        if (!World::PollWindow()) {
            World::Quit();
        }
        StepWorld(options);
        if (options.seconds && Time::GetUnscaledNow() >= *options.seconds) {
            World::Quit();
        }
    }
}

bool Save(const Picture& picture, const std::string& path) {
    if (!path.ends_with(".jpg")) {
        return picture.SavePng(path);
    }
    const std::vector<std::uint8_t> bytes = picture.EncodeJpeg();
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    return file.flush().good();
}

void SaveSound(const Options& options) {
    const std::vector<float> heard = AudioOutput::StopRecording();
    std::ofstream file(options.sound, std::ios::binary);
    file << AudioClip::EncodeWav(heard, 2, AudioOutput::rate);
    if (!file.flush().good()) {
        throw std::runtime_error("The sound can't be saved as \"" + options.sound + "\".");
    }
}

void SavePicture(const Options& options) {
    Physics::BeginDrawing(); // as in the last frame: else a fast bus has left its cameras behind
    const Picture picture =
        Renderer::TakePicture(options.pictureWidth, options.pictureHeight, options.pictureSupersampling);
    Physics::EndDrawing();
    if (!Save(picture, options.picture)) {
        throw std::runtime_error("The picture can't be saved as \"" + options.picture + "\".");
    }
}

} // namespace

static int Run(int argumentCount, char** arguments) {
    try {
        const Options options = Options::Parse({arguments + 1, arguments + argumentCount});
        if (options.isHelpWanted) {
            std::fputs(Options::GetHelp().data(), stdout);
            return 0;
        }
        EndSignals::Listen();
        Prepare(options);
        OpenWindow(options);
        if (!options.sound.empty()) {
            AudioOutput::StartRecording();
        }
        StartScene(options);
        RunConsole(options.console);
        Play(options);
        if (!options.sound.empty()) {
            SaveSound(options);
        }
        if (!options.picture.empty()) {
            SavePicture(options);
        }
        World::Clear();
        if (options.failsOnError && Log::GetErrorCount() > 0) {
            std::fprintf(stderr, "The game logged %d errors.\n", Log::GetErrorCount());
            return 1;
        }
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        World::Clear(); // whoever still plays a sound would keep the game from ending
        return couldNotStart;
    }
}

int main(int argumentCount, char** arguments) {
    const int result = Run(argumentCount, arguments);
    const bool haveAllEnded = EndOwnThreads();
    EndBackgroundWork();
    if (!haveAllEnded) { // all is saved, and nobody waits for a server that isn't there, or for a driver that compiles
        std::fflush(nullptr);
        std::_Exit(result);
    }
    return result;
}
