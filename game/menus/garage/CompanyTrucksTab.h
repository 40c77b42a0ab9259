#pragma once
// CompanyTrucksTab: the company's buses and the slots for them: a row for each of his buses, which he looks at, drives,
// mends or sells, then his free slots, and those that he can still buy. The bus that he touched last stands in the
// yard.

#include "engine/ui/Controls.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/ui/screens/CanvasScreen.h"

namespace company {
struct SlotData;
}

namespace menus {

class CompanyTrucksTab : public ui::CanvasScreen {
    COMPONENT(CompanyTrucksTab, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;
    using Bus = garage::GarageSaveData::Bus;

    static void Build(engine::SceneObject& root);

    Ref<engine::SceneObject> _cards;
    Ref<engine::Label> _slots; // "2 of 3 slots taken"
    FIELDS(_cards, _slots)

protected:
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void CreateTruckCards();
    void PulseLockedSlots() const;
    void AddBusCard(const Bus& bus);
    void AddTools(engine::SceneObject& row, const garage::GarageSaveItem& bus, bool needsRepair);
    void EachFrame(); // tells when drivers come back
    void AddFreeSlot(int slot);
    void BeginAt(engine::Button& control);
    void AddLockedSlot(const company::SlotData& slot, int number, bool isNext);
    void Choose(const std::string& uniqueID);

    // --- Slots: what headquarters of this level open, and what each costs ---

    void AddSlot();
    void ShowLockedSlot(int number, int requiredLevel);

    void AskToRepair(const std::string& uniqueID);

    struct Away {
        std::string uniqueID;
        Ref<engine::Label> badge;
    };
    std::vector<Away> _away;
};

} // namespace menus
