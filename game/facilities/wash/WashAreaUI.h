#pragma once
// WashAreaUI: the screen of a wash bay. It sells the wash and shows how it goes; what happens on the road meanwhile is
// for those who listen.

#include "game/facilities/care/CareScreen.h"
#include "game/facilities/wash/BusWashService.h"

#include <vector>

namespace facilities {

class WashAreaUI : public CareScreen {
    COMPONENT(WashAreaUI, CareScreen)

public:
    static WashAreaUI& Add(engine::Scene& scene);

    // An empty id is a lent bus. False when it is unknown or clean.
    bool Open(const std::string& uniqueID, career::ICurrencyResolver& wallet, engine::SceneObject& bus);

    engine::Event<> OnWashed; // paid: the bus is clean from now on

    void OnPayPressed() override;
    void OnAdPressed() override;

    std::int32_t _cashCost = BusWashService::cashPrice; // of a bus that is dirty all over
    bool _offerAd = true;
    float _minDirtToWash = 0.01f; // share; below it is clean
    float _washDuration = 4.5f;   // seconds on the screen; as long as the brushes take, where there are some

    // --- What it is built of ---

    struct Stage {
        engine::Ref<engine::Label> label;
        engine::Ref<engine::Image> bar;
        RECORD(Stage, label, bar)
    };
    engine::Ref<engine::SceneObject> _processContainer;
    std::vector<Stage> _stages;
    std::vector<engine::Ref<engine::Image>> _bubbles;
    std::vector<engine::Vector2> _bubbleHome;
    std::vector<engine::Ref<engine::Image>> _sparkles;
    FIELDS(_cashCost, _offerAd, _minDirtToWash, _washDuration, _processContainer, _stages, _bubbles, _bubbleHome,
           _sparkles)

private:
    void BuildStages(engine::SceneObject& paper);
    void BuildOrnaments();
    const Headings& GetHeadings() const override;
    void SetState(CareState state) override;
    void HandleDeclined() override;
    bool MayEndEarly() const override { return true; }
    void ShowProgress(float share) override;
    void ShowClean(float clean);
    void ShowWashing();
    void EachFrame() override;
    void MoveBubbles();
    void MoveSparkles();

    int _price = 0;            // for this bus
    float _cleanBefore = 0.0f; // the wash; 0..100
    float _bubbleAlpha = 0.0f;
    double _completeSince = 0.0;
};

} // namespace facilities
