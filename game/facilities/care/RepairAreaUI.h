#pragma once
// RepairAreaUI: the screen of a repair bay.

#include "game/facilities/care/CareScreen.h"

namespace facilities {

struct BusConditionStatus;

class RepairAreaUI : public CareScreen {
    COMPONENT(RepairAreaUI, CareScreen)

public:
    static constexpr float repairSeconds = 2.0f;

    static RepairAreaUI& Add(engine::Scene& scene);

    // An empty id is a lent bus. False when there is nothing to mend.
    bool Open(const std::string& uniqueID, career::ICurrencyResolver& wallet, engine::SceneObject& bus);

    engine::Event<> OnRepaired; // for whatever

    void OnPayPressed() override;
    void OnAdPressed() override;

    engine::Ref<engine::AudioSource> _repairAudio;
    FIELDS(_repairAudio)

private:
    void SetState(CareState state) override;
    const Headings& GetHeadings() const override;
    void ShowProgress(float share) override;
    void ShowCondition(float condition);
    void Repair(const BusConditionStatus& before);

    float _conditionBefore = 0.0f; // the repair
    bool _isGood = false;          // its wear can't be felt yet
    float _capacity = 100.0f;
};

} // namespace facilities
