#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/LogFile.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(LogFile, KeepsWhatIsNotPrintedAndTheRunBefore) {
    const std::filesystem::path path = Files::GetDataFolder() / "Logs" / "log.txt";
    Log::SetEnabled(false);
    for (const char* text : {"first run", "second run"}) {
        const LogFile file(path);
        Log::Error(text);
    }
    Log::Error("between runs");
    Log::SetEnabled(true);
    EXPECT_TRUE(Files::Read(path)->ends_with("Error   second run\n"));
    EXPECT_TRUE(Files::Read(path.string() + ".old")->ends_with("Error   first run\n"));
}
