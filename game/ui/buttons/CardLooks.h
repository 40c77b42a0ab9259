#pragma once
// What cards, tabs and carousels look like.
//
//   CardButtonsSelector& buses = ui::AddCarousel(window, {300, 340});
//   BusCard::Build(GetCardContent(*buses.GetSamplerCard()));   // what stands on each card
//   buses.Initialize<BusCard>(models.size(), [&](BusCard& card, int i) { card.Show(models[i]); });

#include "game/ui/Theme.h"
#include "game/ui/buttons/CardButtonsSelector.h"

#include <string>
#include <vector>

namespace ui {

// A card that has a ring and a check mark while it is selected.
CardButton& AddCardButton(engine::SceneObject& parent, engine::Vector2 size);
// The column on it, for what it shows.
engine::SceneObject& GetCardContent(const CardButton& card);

struct Tab {
    Icon icon;
    std::string name; // shown while it is selected
};

// Ready to use; none is selected yet.
CardButtonsSelector& AddTabs(engine::SceneObject& parent, const std::vector<Tab>& tabs);

// Cards side by side that scroll, with an arrow at each end. What is put on its sample stands on every card.
CardButtonsSelector& AddCarousel(engine::SceneObject& parent, engine::Vector2 cardSize);

// Round patches to choose a colour from. Ready to use; none is selected yet.
CardButtonsSelector& AddColorPicker(engine::SceneObject& parent, const std::vector<engine::Color>& choice,
                                    float size = 64.0f);

// Beside a selector whose cards scroll: brings the selected one to the middle.
class CardFocus : public engine::Component {
    COMPONENT(CardFocus, Component)

public:
    engine::Ref<engine::ScrollView> view;
    FIELDS(view)

    void Show(engine::Ref<CardButton> card);
};

} // namespace ui
