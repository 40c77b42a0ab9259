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
    _isFolded = true;
    _name->SetText(name);
}

bool FoldedOffer::IsAskedFor(const StopMarker& place) const { return _place.Get() == &place && !_isFolded; }

void FoldedOffer::Unfold() {
    if (IsOpen()) {
        _isFolded = false;
        _place->Reset();
    }
}

void FoldedOffer::EachFrame() {
    if (_place && !_place->IsBusThere()) {
        _place = nullptr;
    }
}

} // namespace facilities
