#pragma once
// The pages of the gallery. Each fills what it is given; its last function is its table of contents.

#include "game/devtools/gallery/GalleryWindows.h"
#include "game/ui/Theme.h"

#include <string>

namespace devtools {

// The theme itself: panels, texts, controls, and what lies over the road.
void BuildThemePage(engine::SceneObject& page);
// Cards, a carousel, colours, level locks.
void BuildShowroomPage(engine::SceneObject& page);
// Bars and texts that show a value.
void BuildFiguresPage(engine::SceneObject& page);
// Tickets, tabs and what is read while driving.
void BuildRidePage(engine::SceneObject& page);
void BuildMotionsPage(engine::SceneObject& page);
// Buttons with a limit or an advertisement, help, switches.
void BuildOffersPage(engine::SceneObject& page);
// Views that scroll to their items, pages that snap, screens behind tabs.
void BuildListsPage(engine::SceneObject& page);
// What stands over things in the world.
void BuildYardPage(engine::SceneObject& page);

// --- Common to the pages ---

// A name on the left; what is added stands at the right.
engine::SceneObject& AddSetting(engine::SceneObject& window, std::string name);

} // namespace devtools
