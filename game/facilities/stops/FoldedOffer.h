#pragma once
// FoldedOffer: what a pump, a workshop or a wash has offered, and the driver has put aside. It doesn't come again by
// itself: as long as the bus stands there, a button brings it back.
//
//   offer.Fold("<sprite name=Wash> Wash", *bay.stopMarker);

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace engine {
class Scene;
}

namespace facilities {

class StopMarker;

class FoldedOffer : public engine::Component {
    COMPONENT(FoldedOffer, Component)

public:
    // For a scene that is being built.
    static FoldedOffer& Add(engine::Scene& scene);

    void Fold(const char* name, StopMarker& place);
    bool IsOpen() const { return _place && _isFolded; }
    // The driver has pressed the button for what this place offers, and still stands there.
    bool IsAskedFor(const StopMarker& place) const;
    // For as long as something else has its place.
    void SetHidden(bool isHidden) { _container->Show(IsOpen() && !isHidden); }

    // --- What it is built of ---

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Label> _name;
    FIELDS(_container, _name)

private:
    void Unfold();
    void EachFrame();

    engine::Ref<StopMarker> _place; // where the bus stands
    bool _isFolded = false;         // else he has brought it back
};

} // namespace facilities
