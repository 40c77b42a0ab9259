#pragma once
// WeightCheckMenu: weighs the bus, says what that costs, and hands over the certificate.

#include "engine/core/Event.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace services {
class WatchAdButtonArray;
}

namespace ui {
class PreviewBar;
}

namespace facilities {

// What weighing costs.
struct WeightCheckCost {
    static constexpr int WEIGHT_CHECK_COST = 100;
    static constexpr float MAX_TRUCK_WEIGHT = 3000.0f; // what is permitted

    bool isOverWeight = false;
    float penalty = 0.0f;
    int total = 0; // with the fee

    static WeightCheckCost Of(float weight);
};

class WeightCheckMenu : public engine::Component {
    COMPONENT(WeightCheckMenu, Component)

public:
    // For a scene that is being built.
    static WeightCheckMenu& Add(engine::Scene& scene);

    // Opens it. Nothing can be paid before the price is shown.
    void Initialize(float truckWeight);
    void Close();
    bool IsOpen() const { return _isOpen; }
    // For as long as something else has its place.
    void SetHidden(bool isHidden) { fillBgGroup->Show(_isOpen && !isHidden); }

    engine::Event<float /*total*/> OnPayCashButtonClicked;
    engine::Event<> OnWatchAdSkip;

    // --- What it is built of ---

    engine::Ref<engine::CanvasGroup> fillBgGroup;
    engine::Ref<ui::PreviewBar> weightTollFillImage;
    engine::Ref<engine::Label> totalTruckWeightText, _maxTruckWeight, _fareText, _penaltyText, _totalCostText, _stamp;
    engine::Ref<engine::Button> payCashButton;
    engine::Ref<engine::Button> closeButton;
    engine::Ref<services::WatchAdButtonArray> passTollForFree;
    FIELDS(fillBgGroup, weightTollFillImage, totalTruckWeightText, _maxTruckWeight, _fareText, _penaltyText,
           _totalCostText, _stamp, payCashButton, closeButton, passTollForFree)

private:
    void WhenStarted();
    engine::Routine Weigh();
    engine::Routine Sign();
    void Pay();
    void Skip();
    void SetPayable(bool isPayable);

    float _truckWeight = 0.0f;
    int _totalCost = 0;
    bool _isOpen = false;
    bool _isPayable = false;
    engine::RoutineRef _running;
};

} // namespace facilities
