#include "game/facilities/stops/FoldedOffer.h"

#include "game/facilities/stops/StopMarker.h"
#include "game/vehicle/hud/SidePaper.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(FoldedOffer)

FoldedOffer& FoldedOffer::Add(Scene& scene) {
    const vehicle::hud::FoldedPaper folded = vehicle::hud::AddFoldedPaper(scene, "Offer");
    auto& offer = folded.group.GetObject().AddComponent<FoldedOffer>();
    offer._container = &folded.group;
    offer._name = folded.unfold.GetComponentInChildren<Label>(true);
    folded.unfold.OnClicked.Add(&offer, &FoldedOffer::Unfold);
    return offer;
}

void FoldedOffer::Fold(const char* name, StopMarker& place) {
    _place = &place;
    _name->SetText(name);
}

void FoldedOffer::Unfold() {
    if (const Ref<StopMarker> place = std::exchange(_place, nullptr)) {
        place->Reset();
    }
}

void FoldedOffer::EachFrame() {
    if (_place && !_place->IsBusThere()) {
        _place = nullptr;
    }
}

} // namespace facilities
