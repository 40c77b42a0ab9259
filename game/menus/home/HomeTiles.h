#pragma once
// HomeTiles: small tiles on the home screen that lead to gifts, luck and all else that isn't driving or buying. A few
// stand there, the rest lies behind "More". Code that has a screen to offer registers its tile at the start:
//
//   AddHomeTile({.name = "Store", .icon = ui::Icon::Store, .screen = ui::screens::store, .badge = "Badges/Store"});

#include "engine/ui/Controls.h"
#include "game/ui/Icons.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

struct HomeTile {
    const char* name; // what stands on it, and what reports call it
    ui::Icon icon;
    ui::ScreenName screen;
    const char* badge = nullptr; // the path of its NotificationDataSO
    bool isBehindMore = true;
    bool (*isOffered)() = nullptr; // asked again and again: a tile comes once it has something for him
    int order = 100;
    std::string (*describe)() = nullptr; // what stands on it in place of its name, asked again and again
    float (*measure)() = nullptr;        // how far he is there, 0..1, for a bar on it; asked as often
};

void AddHomeTile(const HomeTile& tile);

class HomeTiles : public engine::Component {
    COMPONENT(HomeTiles, Component)

public:
    static HomeTiles& Add(engine::SceneObject& root, engine::Vector2 place); // from the upper left corner

    engine::Ref<engine::SceneObject> row;
    engine::Ref<engine::SceneObject> sheet; // with those behind "More"
    engine::Ref<engine::SceneObject> moreDot;
    FIELDS(row, sheet, moreDot)

    void Refresh(); // after the badges
    void ToggleMore();
    void CloseMore() { sheet->SetActive(false); }

private:
    void WhenCreated();
};

} // namespace menus
