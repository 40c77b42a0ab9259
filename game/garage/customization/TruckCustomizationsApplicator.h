#pragma once
// TruckCustomizationsApplicator: puts an outfit on a bus, wherever it stands:
//
//   TruckCustomizationsApplicator::Of(bus).Apply(GetOutfit(*own));

#include "game/garage/BusOutfit.h"
#include "game/garage/customization/CustomizationGameObject.h"

namespace garage {

class TruckCustomizationsApplicator : public engine::Component {
    COMPONENT(TruckCustomizationsApplicator, Component)

public:
    // Added to the bus when it is first asked for.
    static TruckCustomizationsApplicator& Of(const world::Bus& bus);

    // Instead of all that it wore before.
    void Apply(const BusOutfit& outfit, world::PatternDetail detail = world::PatternDetail::Fine);

    // Each place of the bus, in the order of its parts.
    const std::vector<engine::Ref<CustomizationGameObject>>& GetCustomizationGameObjects() const { return _places; }

private:
    void FindPlaces();
    bool IsDriven() const;
    void LetPartsSwing(); // what hangs in the bus
    CustomizationGameObject& AddPlace(engine::SceneObject& object, CustomizablePartType part, int variant);
    void JoinParts();
    static void ApplyPart(CustomizationGameObject& place, const std::vector<CustomizationOption>& parts);

    world::Bus _bus;
    std::optional<world::SeatFabric> _fabric; // that it wears
    std::vector<engine::Ref<CustomizationGameObject>> _places;
    std::vector<CustomizationOption> _parts;       // that it wears
    engine::Ref<engine::SceneObject> _joinedParts; // all that stand still, which so are drawn at once
};

} // namespace garage
