#pragma once
// TruckRepairReplaceContainer: the five parts of a bus that wear, and what it costs to mend each or all, or to put a
// new engine or gearbox in.
//
//   controller->UpdateScreen(busPartsScreen, ScreenParameter::OpenExclusive().SetData(bus->uniqueID));

#include "engine/ui/Button.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

inline constexpr ui::ScreenName busPartsScreen{"Bus Parts"};

class TruckRepairReplaceContainer : public ui::CanvasScreen {
    COMPONENT(TruckRepairReplaceContainer, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::SceneObject> _rows;
    engine::Ref<engine::Button> _repairAllButton; // while more than one needs it
    FIELDS(_rows, _repairAllButton)

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void UpdateUI();
    void AddPart(const garage::PartsSaveData& part);
    void OfferAll(const garage::GarageSaveItem& bus);
    void Buy(garage::TruckPart part, bool isNew);
    void RepairAll();

    std::string _uniqueID;
    ui::FirstLook _pricesLook; // other ones stand where he has just tapped
};

} // namespace menus
