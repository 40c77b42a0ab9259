// The company's hall, where screens show a bus: its light and the photographs on its cards take shaders of their own,
// each of which would hold up the picture for as long as several others take.

#include "engine/core/Console.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderProgram.h"
#include "tests/rides/WholeRide.h"

namespace rides {
namespace {

class CompanyHall : public WholeRide {
protected:
    static void OpenMenu() {
        Scenes::Load("boot");
        World::Step();
        StartUp::Run(StartUpWave::AfterFirstScene);
        Await("the menu is there", 20, [] {
            Renderer::TakePicture(64, 36);
            return Sees("Jobs") && !gameflow::BundleSceneLoader::GetInstance()->IsLoadingScreenOpen();
        });
    }

    // While a screen opens, and until its cards have their photographs.
    static void ExpectNoNewShader() {
        const int before = ShaderProgram::madeCount;
        for (int i = 0; i < 5; ++i) {
            Renderer::TakePicture(64, 36, 1);
            Wait(0.5);
        }
        EXPECT_EQ(ShaderProgram::madeCount, before) << ShaderProgram::lastMade;
    }
};

TEST_F(CompanyHall, ShowroomMakesNoShaderAfterTheLoadingScreen) {
    ++ShaderProgram::edition; // none is there from the tests before
    OpenMenu();
    Tap("Buy a bus");
    ExpectNoNewShader();
}

// Patterns are painted once for all tests, so that what paints them must stay there.
TEST_F(CompanyHall, DesignerMakesNoShaderAfterTheLoadingScreen) {
    OpenMenu();
    std::string output;
    ASSERT_TRUE(Console::Run("screen.open Menu Brand Menu", output)) << output;
    ExpectNoNewShader();
    EXPECT_TRUE(Sees("Paint my buses"));
}

} // namespace
} // namespace rides
