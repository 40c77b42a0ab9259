#pragma once
// CompetitorInfoCard: a bus company on the way of a contract, with its rating and what it asks for a seat. The cheaper
// it is, the higher it stands in its list.

#include "engine/ui/Controls.h"

namespace menus {

class CompetitorInfoCard : public engine::Component {
    COMPONENT(CompetitorInfoCard, Component)

public:
    static constexpr float height = 62.0f;

    static CompetitorInfoCard& Add(engine::SceneObject& list, bool isPlayer);

    void Show(const std::string& name, float rating, engine::Ref<engine::Sprite> icon, engine::Color paint);
    int GetPrice() const { return _price; }
    void SetPrice(int price);
    // It moves there from where it is.
    void SetPlace(int place, bool isAtOnce = false);

    engine::Ref<engine::Image> competitorIcon;
    engine::Ref<engine::Label> competitorName;
    engine::Ref<engine::Label> competitorTicketPrice;
    engine::Ref<engine::Label> competitorRating;
    FIELDS(competitorIcon, competitorName, competitorTicketPrice, competitorRating)

private:
    void EachFrame();

    int _price = 0;
    float _goal = 0.0f; // how high it will stand
};

} // namespace menus
