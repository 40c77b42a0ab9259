#pragma once
// ScreenTable: the list of screens that one interface has: the menu's, the ride's. From it come the screens' ids and
// templates, their controller, and their places in the scene.
//
//   const ScreenTable menuScreens = {.name = "Menu",
//                                    .defaultScreen = screens::home,
//                                    .popUp = screens::popUp,
//                                    .screens = {{screens::home, &HomeScreen::Build, .unloadAfter = ScreenRow::never},
//                                                {screens::jobs, &JobBoard::Build}}};
//
//   RegisterScreens(menuScreens);                        // at start-up
//   AddScreenHolders(canvas, "Menu");                    // when the scene is built
//   GetScreenController("Menu")->OpenScreen(screens::home);

#include "engine/scene/SceneObject.h"
#include "game/ui/screens/ScreenData.h"
#include "game/ui/screens/ScreenNames.h"

#include <string>
#include <vector>

namespace ui {

class CanvasScreenControllerSO;

struct ScreenRow {
    static constexpr float never = 0.0f;

    ScreenName screen;
    // Builds its template. `root` fills the canvas; the function adds a CanvasScreen to it, and what can be seen below.
    void (*build)(engine::SceneObject& root);
    float unloadAfter = 300.0f;           // seconds without use
    std::vector<ScreenName> parents = {}; // shown behind it
};

struct ScreenTable {
    std::string name;
    ScreenName defaultScreen;
    ScreenName popUp;
    std::vector<ScreenRow> screens; // later ones lie over earlier ones
};

// Logs an error for everything in the table that can't work, as a parent that has no row.
void RegisterScreens(const ScreenTable& table);
// More of them, for a table that is registered: they lie over its first one, and below what any screen may open.
void AddScreens(const std::string& table, const std::vector<ScreenRow>& screens);

// None when there is no such table.
engine::Ref<CanvasScreenControllerSO> GetScreenController(const std::string& table);

// One holder for each screen of the table.
void AddScreenHolders(engine::SceneObject& canvas, const std::string& table);

// For commands: waits for screens that are opening, as the scene's own first one. Throws when there is no such screen.
void OpenScreenWhenReady(const std::string& table, const std::string& screen, ScreenData data = {});

// "screen.open TABLE SCREEN": to look at a screen without tapping one's way to it.
void AddScreenCommands();

} // namespace ui
