// The company's hall, where screens show a bus: its light and the photographs on its cards take shaders of their own,
// and nobody waits for them.

#include "engine/core/Console.h"
#include "engine/core/FrameBudget.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderProgram.h"
#include "engine/render/ShaderRehearsal.h"
#include "tests/rides/WholeRide.h"

#include <limits>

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

    // While a screen opens, as in a window.
    static void ExpectNoAwaitedShader() {
        FrameBudget::SetLimit(FrameBudget::inPlay);
        const ShaderRehearsal::Patience leavesOut(false);
        for (int i = 0; i < 5; ++i) {
            ShaderRehearsal::TakeOver();
            const int before = ShaderProgram::madeCount;
            Renderer::TakePicture(64, 36, 1);
            Wait(0.5);
            EXPECT_EQ(ShaderProgram::madeCount, before) << ShaderProgram::lastMade;
        }
        FrameBudget::SetLimit(std::numeric_limits<double>::infinity());
    }
};

TEST_F(CompanyHall, ShowroomMakesNoShaderAfterTheLoadingScreen) {
    ++ShaderProgram::edition; // none is there from the tests before
    OpenMenu();
    Tap("Buy a bus");
    ExpectNoAwaitedShader();
}

TEST_F(CompanyHall, DesignerMakesNoShaderAfterTheLoadingScreen) {
    OpenMenu();
    std::string output;
    ASSERT_TRUE(Console::Run("screen.open Menu Brand Menu", output)) << output;
    ExpectNoAwaitedShader();
    EXPECT_TRUE(Sees("Paint my buses"));
}

} // namespace
} // namespace rides
