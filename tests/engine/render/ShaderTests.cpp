#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/device/Window.h"
#include "engine/render/GraphicsCard.h"
#include "engine/render/Shader.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace engine {
namespace {

// Every shader of the game, plain and with each of its keywords. Returns how many didn't compile.
int CountFaultyShaders() {
    static const KeywordSet ownNames{"VERTEX",         "FRAGMENT",       "SHADOW_PASS",
                                     "MOVES_VERTICES", "POSES_VERTICES", "defined"};
    LogRecorder log;
    const std::filesystem::path folder = Files::GetContentFolder() / "shaders";
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::filesystem::path name = std::filesystem::relative(entry.path(), folder);
        if (!entry.is_regular_file() || *name.begin() == "include") {
            continue;
        }
        Shader& shader = *Shader::Find((name.parent_path() / name.stem()).string());
        std::vector<KeywordSet> variants{{}};
        for (const std::string& keyword : shader.GetConditions()) {
            if (!ownNames.contains(keyword)) {
                variants.push_back({keyword});
            }
        }
        for (const KeywordSet& keywords : variants) {
            shader.Make(shader.FindVariant(keywords, ShaderPass::Color));
            if (shader.HasOwnShadow(keywords)) {
                shader.Make(shader.FindVariant(keywords, ShaderPass::Shadow));
            }
        }
    }
    return log.CountErrors();
}

TEST(ShaderTest, AllCompileOnDesktops) {
    GraphicsCard::Need();
    EXPECT_EQ(CountFaultyShaders(), 0);
}

TEST(ShaderDeathTest, AllCompileOnSmallDevices) {
    testing::FLAGS_gtest_death_test_style = "threadsafe"; // in a process of its own: there is one window in each
    EXPECT_EXIT(
        {
            Window::Open({.isHeadless = true, .wantsSmallProfile = true});
            std::_Exit(CountFaultyShaders() == 0 ? 0 : 1);
        },
        testing::ExitedWithCode(0), "");
}

} // namespace
} // namespace engine
