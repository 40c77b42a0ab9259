// Two builds are compared by what ride.trace writes: the same ride must give the same numbers, and the slightest push
// others from then on.

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "engine/physics/Body.h"
#include "game/devtools/route/RideTrace.h"

#include <gtest/gtest.h>

namespace devtools {
namespace {

// The numbers of four seconds in which two boxes fall; one is pushed after two of them.
std::vector<std::string> TraceFall(float push) {
    engine::World::Clear();
    std::filesystem::create_directories(engine::Files::GetDataFolder());
    const std::string file = engine::Files::GetDataFolder() / "trace";
    std::string answer;
    EXPECT_TRUE(engine::Console::Run("ride.trace \"" + file + "\"", answer)) << answer;
    engine::SceneObject::Create("One").AddComponent<engine::Body>();
    auto& other = engine::SceneObject::Create("Other").AddComponent<engine::Body>();
    engine::World::StepFor(2.5);
    other.SetVelocity(other.GetVelocity() + engine::Vector3::Right() * push);
    engine::World::StepFor(2);
    std::vector<std::string> numbers;
    for (const std::string& line : engine::Split(*engine::Files::Read(file), '\n')) {
        if (!line.empty() && line[0] != ' ') {
            numbers.push_back(line);
        }
    }
    return numbers;
}

TEST(RideTrace, DiffersFromTheSecondOnInWhichSomethingMovesOtherwise) {
    AddRideTraceCommand();
    const std::vector<std::string> usual = TraceFall(0);
    ASSERT_EQ(usual.size(), 4u);
    EXPECT_EQ(TraceFall(0), usual);
    const std::vector<std::string> pushed = TraceFall(1e-5f);
    ASSERT_EQ(pushed.size(), 4u);
    for (std::size_t second = 0; second < 4; ++second) {
        EXPECT_EQ(pushed[second] == usual[second], second < 2) << second;
    }
    engine::World::Clear();
}

} // namespace
} // namespace devtools
