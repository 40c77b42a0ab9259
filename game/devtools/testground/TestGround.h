#pragma once
// TestGround: pages on which one part of the game is tried by itself, by name. A page opens the real screen or brings
// the real thing; it has no rules of its own. The game plays in a copy of the player's saves meanwhile (SavesCopy.h).
//
// A page is a component that does its work in WhenStarted, and a line beside it in the same source file:
//
//   class ChestManagerTester : public engine::Component { ... };
//   COMPONENT_CODE(ChestManagerTester)
//
//   static const TestPages pages = {
//       {"chests", TestBase::Menu, "a chest of the player's choice is opened", &AddTester<ChestManagerTester>},
//   };
//
//   ./play --console "test.open chests"              shows it
//   ./play --console "test.list"                     names all
//   ./play --headless --console test.all --fail-on-error     opens one after another, and fails on an error line

#include "engine/core/Enum.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

#include <initializer_list>
#include <string>
#include <vector>

namespace devtools {

// What stands when a page opens.
GAME_ENUM(TestBase, int,
          Menu,      // the company's menu, with its home screen open
          Ride,      // from Chennai to Vellore, in a lent bus before its stand, the engine still off
          Footpaths, // the scene "traffic": a town with lanes and footpaths, and nobody there yet
          Tiles,     // the scene "tiles": nine tiles side by side
          Roads,     // the scene "older roads": a way that was laid place by place, and a bus on it
          Proving,   // the scene "proving": a wide plane with a wall, a rail and a ramp, and a bus on it
          Sky)       // the scene "sky": light, and a camera

struct TestPage {
    std::string name; // in small letters, as it is typed
    TestBase base = TestBase::Menu;
    std::string shows;                                   // for the list
    void (*open)(engine::SceneObject& object) = nullptr; // a new object at the top of the base's scene
};

template <class Tester>
void AddTester(engine::SceneObject& object) {
    object.AddComponent<Tester>();
}

// Makes its pages known, before the game starts.
class TestPages {
public:
    TestPages(std::initializer_list<TestPage> pages);
};

// For pages, too: runs a developer's command and returns what it says. Throws std::runtime_error when it refuses.
std::string RunCommand(const std::string& line);

class TestGround {
public:
    static const std::vector<TestPage>& GetPages(); // by name

    // Done when the page stands. Throws std::invalid_argument for an unknown name, and std::runtime_error when its base
    // doesn't come.
    static engine::Task<> Open(std::string name);

    static void Register(); // the scenes of pages, and the commands
};

} // namespace devtools
