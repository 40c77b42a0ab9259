// The company's hall, where screens show a bus.

#include "engine/core/Console.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderProgram.h"
#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

class CompanyHall : public WholeRide {};

TEST_F(CompanyHall, DesignerAndItsPhotographsMakeNoShaderAfterTheLoadingScreen) {
    Scenes::Load("boot");
    World::Step();
    StartUp::Run(StartUpWave::AfterFirstScene);
    Await("the menu is there", 20, [] {
        Renderer::TakePicture(64, 36);
        return Sees("Jobs") && !gameflow::BundleSceneLoader::GetInstance()->IsLoadingScreenOpen();
    });
    const int before = ShaderProgram::madeCount;
    std::string output;
    ASSERT_TRUE(Console::Run("screen.open Menu Brand Menu", output)) << output;
    for (int i = 0; i < 5; ++i) {
        Wait();
        Renderer::TakePicture(64, 36, 1);
    }
    EXPECT_TRUE(Sees("Paint my buses"));
    EXPECT_EQ(ShaderProgram::madeCount, before) << ShaderProgram::lastMade;
}

} // namespace
} // namespace rides
