#pragma once
// NeedleGauge: an instrument with a needle between empty and full. A paler band shows where it will stand.
//
//   NeedleGauge& fuel = ui::AddNeedleGauge(card, ui::Icon::Fuel, 280.0f);
//   fuel.SetShares(0.2f, 0.7f);

#include "engine/ui/Image.h"
#include "game/ui/Icons.h"

namespace ui {

class NeedleGauge : public engine::Component {
    COMPONENT(NeedleGauge, Component)

public:
    float GetShare() const { return _share; }
    void SetShares(float share, float nextShare); // held within 0..1

    engine::Ref<engine::SceneObject> needle;
    engine::Ref<engine::Image> band;
    engine::Ref<engine::Image> nextBand;
    FIELDS(needle, band, nextBand, _share)

private:
    float _share = 0.0f;
};

// What is under `little`, a share of the scale, is marked red.
NeedleGauge& AddNeedleGauge(engine::SceneObject& parent, Icon icon, float size, float little = 0.3f);

} // namespace ui
