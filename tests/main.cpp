// Runs the tests of one program, each time in another order: --gtest_random_seed=SEED repeats one. Each test begins as
// the game does on a new machine, whatever ran before it, so that it finds the same alone.

#include "engine/HeadlessPace.h"
#include "engine/World.h"
#include "engine/core/DateTime.h"
#include "engine/core/Files.h"
#include "engine/core/FrameBudget.h"
#include "engine/core/OwnThreads.h"
#include "engine/core/Random.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Workers.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/render/GraphicsCard.h"
#include "engine/render/SceneLighting.h"
#include "engine/render/ShaderValues.h"
#include "game/StartUp.h"
#include "game/foundation/saving/RecordStore.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <limits>
#include <string_view>
#include <unistd.h>

using namespace engine;

namespace {

const std::filesystem::path folder =
    std::filesystem::temp_directory_path() / ("busgame-tests-" + std::to_string(getpid()));

// The same on every machine.
void ChooseDevice() {
    static const DeviceFacts device = [] {
        DeviceFacts facts = Device::Get();
        facts.memoryMegabytes = 16'384; // by which a new player's quality is chosen
        return facts;
    }();
    Device::Override(device);
    Device::SetOnline(true);
    Window::SetSize(1280, 720);
    Window::SetSafeArea({});
    Input::InjectGamepad(false);
}

// What shaders are told goes, but not the textures, each of which is made once.
void ForgetShaderNumbers() {
    ShaderValues textures;
    for (const ShaderValues::Entry& entry : ShaderGlobals::Get().GetAll()) {
        if (const auto* texture = std::get_if<std::shared_ptr<Texture>>(&entry.value)) {
            textures.SetTexture(entry.name.GetText(), *texture);
        }
    }
    ShaderGlobals::Get() = std::move(textures);
}

void ForgetSaves() {
    Files::SetDataFolder(folder);
    std::filesystem::remove_all(folder);
    foundation::saving::SaveTextFile::Reset();
    StoredSettings::Reload();
}

class EachTestAnew : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo& /*test*/) override {
        WaitForBackgroundWork();
        World::Clear();
        ChooseDevice();
        ForgetSaves();
        HeadlessPace::frame = HeadlessPace::usual;
        FrameBudget::SetLimit(std::numeric_limits<double>::infinity());
        WallClock::UseSystemClock();
        Random::Shared().Seed(1);
        SceneLighting::Get() = {};
        ForgetShaderNumbers();
        StartUp::Run(StartUpWave::Registration);
    }
};

} // namespace

// A test that ends its process runs in another one, and opens the window there as it likes.
static bool IsDeathTest(int argumentCount, char** arguments) {
    return std::any_of(arguments, arguments + argumentCount, [](std::string_view argument) {
        return argument.starts_with("--gtest_internal_run_death_test");
    });
}

int main(int argumentCount, char** arguments) {
    const bool isDeathTest = IsDeathTest(argumentCount, arguments);
    GTEST_FLAG_SET(shuffle, true);
    testing::InitGoogleTest(&argumentCount, arguments);
    ChooseDevice();
    if (!isDeathTest) {
        GraphicsCard::Need(); // some tests draw before anything has asked for it
    }
    testing::UnitTest::GetInstance()->listeners().Append(new EachTestAnew);
    const int result = RUN_ALL_TESTS();
    World::Clear();
    EndBackgroundWork();       // what it reads goes when the program ends
    while (!EndOwnThreads()) { // a driver still compiles a shader
    }
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
    return result;
}
