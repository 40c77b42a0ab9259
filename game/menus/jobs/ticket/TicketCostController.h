#pragma once
// TicketCostController: the paper with the ticket, on which the player sets its price. A passenger says what he thinks
// of it, the other companies on the way stand beside it, and below it is what is left.

#include "engine/core/Event.h"
#include "engine/ui/Controls.h"
#include "game/jobs/economy/Fares.h"
#include "game/menus/career/FestiveParts.h"

namespace jobs {
struct JobLevelData;
struct JobOrder;
} // namespace jobs

namespace menus {

class CompetitorInfoCard;

class TicketCostController : public engine::Component {
    COMPONENT(TicketCostController, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static TicketCostController& Add(engine::SceneObject& paper, engine::SceneObject& companies);

    // Begins at the order's price, or else at the best one. What a hired driver brings has no price to set.
    void Show(const jobs::Fares& fares, const jobs::JobOrder& order);
    // Each contract has rivals of its own; what they ask follows the bus that is shown.
    void InitializeCompetitorMenu(const jobs::JobLevelData& job);
    int GetPrice() const { return _fare.ticketPrice; }

    engine::Event<const jobs::Fare&> OnFareChanged;

    // What Add makes.
    Ref<engine::SceneObject> _priceParts; // all that is about the price
    Ref<engine::SceneObject> _driver;     // who drives stands in their place
    Ref<Sway> _ticket;
    Ref<engine::Label> _companyText;
    Ref<engine::Label> _priceText;
    Ref<engine::Slider> _priceSlider;
    Ref<engine::Label> _minTicketPriceTxt;
    Ref<engine::Label> _maxTicketPriceTxt;
    Ref<engine::Label> _idealTicketPriceTxt; // says so while it is set
    Ref<engine::Label> _gameGuidanceText;
    std::vector<Ref<engine::Image>> _reactionImages; // one for each mood
    std::vector<Ref<engine::Label>> _sums;           // what makes the revenue: see TicketCostController.cpp
    Ref<engine::Label> _bestPayText;                 // what he could get, as the job promised
    Ref<engine::Label> _revenueText;
    Ref<engine::Button> _confirmButton;
    std::vector<Ref<CompetitorInfoCard>> _competitors;
    Ref<CompetitorInfoCard> playerCard;
    FIELDS(_priceParts, _driver, _ticket, _companyText, _priceText, _priceSlider, _minTicketPriceTxt,
           _maxTicketPriceTxt, _idealTicketPriceTxt, _gameGuidanceText, _reactionImages, _sums, _bestPayText,
           _revenueText, _confirmButton, _competitors, playerCard)

private:
    void WhenCreated();
    void EachFrame();
    void OnSliderValueChanged(float value);
    void ShowFare(int price);
    void ShowCompetitorPrices(int bestPrice);
    void SortCompanies(bool isAtOnce);

    std::optional<jobs::Fares> _fares;
    jobs::Fare _fare;
    std::optional<int> _driversPay;       // the same at each price
    std::vector<float> _competitorShares; // of the best price
    int _pay = 0;
    float _shownPay = 0.0f; // counts to the pay
};

} // namespace menus
