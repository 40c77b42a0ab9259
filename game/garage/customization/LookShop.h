#pragma once
// LookShop: what the player can change on one of his buses, what it costs, and how he gets it. Screens only show what
// it says:
//
//   LookShop shop(bus->uniqueID);
//   const std::vector<LookOffer> wheels = shop.GetOffers({CustomizationAreaType::Exterior,
//   CustomizationZoneType::Wheel,
//                                                         CustomizablePartType::Tyres});
//   shop.Choose(wheels[1]);                    // on the bus at once, and into the cart when it isn't his yet
//   yard->Show(build, shop.GetTriedOutfit());
//   shop.BuyAll(wallet);                       // or shop.Apply(), for what he owns
//
// One thing is tried on at a time, but for the two colours of the paint, which cost as much as one. A screen that
// collects several calls Add and Remove instead of Choose; GetPicked says what lies in the cart.

#include "game/career/currencies/ICurrencyResolver.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/customization/GarageCartManager.h"
#include "game/garage/customization/SkinPackages.h"

#include <optional>

namespace garage {

// One card.
struct LookOffer {
    GarageCustomizationsParameter option; // for colours, the part is Cabin or Cargo
    CustomizationItemState state = CustomizationItemState::NotBought;
    std::optional<career::ItemBuyValueData> price = {}; // none for what can't be bought
    std::string name = {};                              // of a colour or a sound
    engine::Color color = {};
    std::string clipLocation = {}; // of a sound
};

class LookShop {
public:
    static constexpr int colorPrice = 2'000; // cash, of what has no price of its own
    static constexpr int soundPrice = 5'000;

    LookShop() = default;
    explicit LookShop(std::string uniqueID);

    const TruckCustomizationSO& GetCatalogue() const { return *_catalogue; }
    // That can be chosen in a zone, in the catalogue's order.
    std::vector<CustomizablePartType> GetParts(CustomizationAreaType area, CustomizationZoneType zone) const;
    // All types of the address's part; its own type doesn't matter.
    std::vector<LookOffer> GetOffers(const GarageCustomizationsParameter& part) const;

    // A colour that isn't in the catalogue, at the price of those that are.
    LookOffer GetOwnColor(const GarageCustomizationsParameter& part, engine::Color color) const;

    void Choose(const LookOffer& offer);
    void ResetCart();

    // --- Several things at once ---

    void Add(const LookOffer& offer);             // his own ones, too, which cost nothing
    void Add(const GarageSkinPackageSO& package); // all that the bus doesn't wear already
    void Remove(const LookOffer& offer);
    std::vector<LookOffer> GetPicked() const; // each with what it costs now
    const GarageCartManager& GetCart() const { return _cart; }

    // The chosen one, when it isn't for sale: his own, or locked.
    const std::optional<LookOffer>& GetSelection() const { return _selection; }
    bool CanApply() const;
    bool CanTakeOff() const; // he wears it, and Apply gives back what the model came with
    void Apply();

    career::ItemBuyValueData GetTotalCost() const;
    // The whole cart in one write. False, and nothing is changed, when he can't pay.
    bool BuyAll(career::ICurrencyResolver& wallet);

    // The bus as it would be, with all that is tried on.
    BusOutfit GetTriedOutfit() const;
    BusOutfit GetOutfitWith(const LookOffer& offer) const; // with only this one, for its card

private:
    CustomizationItemState GetOwnState(const GarageCustomizationsParameter& option) const; // whatever the cart holds
    CustomizationItemState GetItemState(const GarageCustomizationsParameter& option) const;
    std::vector<LookOffer> GetColors(const GarageCustomizationsParameter& part) const;
    std::vector<LookOffer> GetSounds(const GarageCustomizationsParameter& part) const;
    std::vector<LookOffer> GetStyles(const GarageCustomizationsParameter& part) const;
    void ChooseColor(const LookOffer& offer);
    static void PutOn(BusLook& look, const GarageCartManager& cart);

    std::string _uniqueID;
    engine::Ref<TruckCustomizationSO> _catalogue;
    GarageCartManager _cart;
    std::optional<LookOffer> _selection;
};

} // namespace garage
