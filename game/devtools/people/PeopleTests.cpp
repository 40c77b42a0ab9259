/*
 * Adds the console command that starts the self-test on the scene's tester, making one where there
 * is none.
 */
#include "game/devtools/people/PeopleTests.h"

#include "engine/core/Console.h"
#include "engine/scene/Scene.h"
#include "game/devtools/people/PedestrianSystemTester.h"

using namespace engine;

namespace devtools {

void AddPeopleTestCommands() {
    Console::Add("people.selftest", "checks all that makes somebody in the street live; the log says how it went",
                 [](const auto&) {
                     Ref<PedestrianSystemTester> tester = Scenes::FindFirst<PedestrianSystemTester>();
                     if (!tester) {
                         tester = &SceneObject::Create("Pedestrian Tester").AddComponent<PedestrianSystemTester>();
                     }
                     tester->StartSelfTest();
                     // The answer is empty because the test goes on over many frames after the
                     // command has returned.
                     return std::string();
                 });
}

} // namespace devtools
