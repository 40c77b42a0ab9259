#pragma once
// StoreScreenController: a stall under an awning. One shelf has what gems buy, the other one what is free now and then.
// A player who is sent here as he lacks something sees at once what gives it:
//
//   controller->UpdateScreen(screens::store, ScreenParameter::OpenExclusive().SetData(std::string("Gems")));

#include "engine/ui/Controls.h"
#include "game/career/store/StoreItems.h"
#include "game/ui/ride/NamedTabs.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

// One item on its shelf.
struct StoreSampleCard {
    engine::Ref<engine::SceneObject> object;
    engine::Ref<engine::SceneObject> goods;
    engine::Ref<engine::Button> button;
    RECORD(StoreSampleCard, object, goods, button)
};

class StoreScreenController : public ui::CanvasScreen {
    COMPONENT(StoreScreenController, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<ui::NamedTabs> tabs;
    std::vector<StoreSampleCard> _storeSampleCards; // in the order of the items
    engine::Ref<engine::SceneObject> awning;
    FIELDS(tabs, _storeSampleCards, awning)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnOpenCompleted() override;

private:
    void EachFrame();
    void ShowShelf(int shelf);
    void ShowWhatIsMissing();
    void HighlightCards(const std::string& currency);
    void OnItemPressed(std::size_t index);
    void OnStoreItemPurchased(std::size_t index);
    void WatchAdsSucessFully(std::size_t index);
    void Hand(std::size_t index, std::vector<ui::RewardData> goods);
    void ExplainMissing(career::ItemBuyValue currency);
};

} // namespace menus
