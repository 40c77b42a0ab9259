// Runs the tests of one program, each with a data folder of its own that is gone afterwards.

#include "engine/core/Files.h"
#include "engine/device/Device.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <unistd.h>

int main(int argumentCount, char** arguments) {
    testing::InitGoogleTest(&argumentCount, arguments);
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("busgame-tests-" + std::to_string(getpid()));
    engine::Files::SetDataFolder(folder);
    engine::DeviceFacts device = engine::Device::Get();
    device.memoryMegabytes = 16'384; // by which a new player's quality is chosen: the same on every machine
    engine::Device::Override(device);
    const int result = RUN_ALL_TESTS();
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
    return result;
}
