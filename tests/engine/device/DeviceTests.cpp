#include "engine/core/Files.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace engine {
namespace {

TEST(DeviceTest, AFileOverridesTheFactsThatItHas) {
    const DeviceFacts before = Device::Get();
    EXPECT_GT(before.memoryMegabytes, 0);
    EXPECT_FALSE(before.isHandheld);
    const std::filesystem::path file = Files::GetDataFolder() / "device.json";
    std::string error;
    ASSERT_TRUE(Files::WriteSafely(file, R"({"graphicsMemoryMegabytes": 4096, "isHandheld": true})", error));
    Device::OverrideFromFile(file);
    EXPECT_EQ(Device::Get().graphicsMemoryMegabytes, 4096);
    EXPECT_TRUE(Device::Get().isHandheld);
    EXPECT_EQ(Device::Get().processorCount, before.processorCount);
    ASSERT_TRUE(Files::WriteSafely(file, R"({"graphicsMemoryMegabytes": "much"})", error));
    EXPECT_THROW(Device::OverrideFromFile(file), std::invalid_argument);
    EXPECT_THROW(Device::OverrideFromFile(file / "missing"), std::invalid_argument);
    Device::Override(before);
}

TEST(DeviceTest, OpensOnlyAddressesOfPagesAndPeople) {
    for (const char* address : {"", "/etc/passwd", "file:///etc/passwd", "javascript:alert(1)", "--help"}) {
        EXPECT_FALSE(Device::OpenLink(address)) << address;
    }
}

TEST(WindowDeathTest, WithoutADisplayOneClearSentenceIsThrown) {
    testing::FLAGS_gtest_death_test_style = "threadsafe"; // in a process of its own, which has no video yet
    EXPECT_EXIT(
        {
            unsetenv("DISPLAY");
            unsetenv("WAYLAND_DISPLAY");
            try {
                Window::Open({});
            } catch (const std::runtime_error& error) {
                std::fprintf(stderr, "%s\n", error.what());
                std::_Exit(2);
            }
            std::_Exit(0);
        },
        testing::ExitedWithCode(2), "There is no display to open a window on");
}

} // namespace
} // namespace engine
