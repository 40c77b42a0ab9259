#pragma once
// CommissionScreenController: what the passengers have spent at a rest stop, and the company's share of it. The share
// counts as extra income of the ride once the player has collected it, and is paid with the ride's reward.

#include "engine/assets/DataAsset.h"
#include "engine/core/Event.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace engine {
class Scene;
}

namespace facilities {

GAME_ENUM(ServiceType, int, Food, Restroom, SouvenirStore, PremiumLounge)

struct CommissionData {
    ServiceType serviceType = ServiceType::Food;
    std::string title;
    int ratePerUsage = 0; // cash of each passenger who uses it
    engine::Ref<engine::Sprite> serviceIcon;
    RECORD(CommissionData, serviceType, title, ratePerUsage, serviceIcon)
};

class CommissionDataSO : public engine::DataAsset {
    DATA_ASSET(CommissionDataSO, DataAsset)

public:
    std::vector<CommissionData> commissionDatas;
    FIELDS(commissionDatas)
};

// A line of the list.
struct CommissionUICard {
    engine::Ref<engine::Label> users;
    engine::Ref<engine::Label> amount;
    RECORD(CommissionUICard, users, amount)
};

class CommissionScreenController : public engine::Component {
    COMPONENT(CommissionScreenController, Component)

public:
    // For a scene that is being built.
    static CommissionScreenController& Add(engine::Scene& scene);

    // Draws how many of so many passengers used each service.
    void Open(int passengerCount);
    bool IsOpen() const { return _isOpen; }
    // The share of what was spent: of full hundreds.
    static int GetCommission(int spent);

    engine::Event<> OnCollected;

    engine::Ref<CommissionDataSO> commissionDataSO;
    engine::Ref<engine::CanvasGroup> _canvasGroup;
    std::vector<CommissionUICard> _commissionCards; // one for each service
    engine::Ref<engine::Label> _totalCommissionText;
    FIELDS(commissionDataSO, _canvasGroup, _commissionCards, _totalCommissionText)

    // For its buttons.
    void OnCollectButtonClicked();

private:
    bool _isOpen = false;
    int _revenueEarnedFromCommission = 0;
};

} // namespace facilities
