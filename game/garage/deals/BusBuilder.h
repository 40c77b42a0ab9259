#pragma once
// BusBuilder: a bus that the player puts together: brand, chassis, engine, gearbox, cabin, one after the other. Chassis
// and cabin make a model of the catalogue, so that it is paid, driven and sold like one of the showroom.
//
//   BusBuilder builder;                       // at the brands
//   builder.Select(builder.GetItems().at(0)); // GetBuild() is what to show now
//   builder.Confirm();                        // on to the chassis ... until IsComplete()

#include "game/garage/catalogue/PartCatalogues.h"
#include "game/garage/catalogue/VehicleInfoSO.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace garage {

// What a step offers.
struct BuilderItem {
    int id = 0; // of the step's catalogue
    std::string name;
    std::string spec;
    engine::Ref<engine::Sprite> icon;
    career::ItemBuyValueData price;
    int requiredLevel = 1;

    bool operator==(const BuilderItem& other) const { return id == other.id; }
};

class BusBuilder {
public:
    BuilderStageID GetStage() const { return _stage; }
    bool IsComplete() const { return _stage == BuilderStageID::Carriage; } // it only needs a name
    std::vector<BuilderItem> GetItems() const;                             // of this step

    // It is only looked at until it is confirmed.
    void Select(const BuilderItem& item);
    const BuilderItem* GetSelected(BuilderStageID stage) const; // null when there is none

    // Back, or forwards as far as all before is chosen and open to him.
    bool GoTo(BuilderStageID stage);
    bool Confirm() { return GoTo(static_cast<BuilderStageID>(static_cast<int>(_stage) + 1)); }
    // That something chosen asks for and he hasn't reached: what keeps him, unless something isn't chosen.
    std::optional<int> GetMissingLevel() const;

    const VehicleBuildSaveData& GetBuild() const { return _build; }
    engine::Ref<VehicleSO> GetModel() const; // that the parts make so far; none before the brand
    career::ItemBuyValueData GetTotalPrice() const;

private:
    void UpdateBuild();

    BuilderStageID _stage = BuilderStageID::Brand;
    std::map<BuilderStageID, BuilderItem> _selected;
    VehicleBuildSaveData _build;
};

} // namespace garage
