#include "game/menus/jobs/ticket/CompetitorInfoCard.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/menus/jobs/CompanySign.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(CompetitorInfoCard)

CompetitorInfoCard& CompetitorInfoCard::Add(SceneObject& list, bool isPlayer) {
    Image& row = list.AddChild(isPlayer ? "Player" : "Competitor").AddComponent<Image>();
    row.takesPointers = false;
    row.box = isPlayer ? BoxStyle{.top = Shade(colors::sun, 1.78f),
                                  .bottom = Shade(colors::sun, 1.62f),
                                  .radius = 16,
                                  .border = 4,
                                  .borderTop = colors::sun,
                                  .borderBottom = colors::sun}
                       : BoxStyle{.top = colors::shadedPaper, .bottom = colors::shadedPaper, .radius = 16};
    row.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -80}, {406, height});
    SceneObject& object = row.GetObject();
    CompetitorInfoCard& card = object.AddComponent<CompetitorInfoCard>();
    card.competitorName = &FillRow(ShowAsWritten(AddLine(object, " ", 25, colors::ink, isPlayer)));
    card.competitorName->GetComponent<RectTransform>()->Place({0, 0.5f}, {56, 12}, {238, 32});
    ShrinkToFit(*card.competitorName, 14.0f);
    card.competitorRating = &AddLine(object, " ", 20, Shade(colors::sun, 0.8f));
    card.competitorRating->GetComponent<RectTransform>()->Place({0, 0.5f}, {56, -15}, {150, 26});
    card.competitorTicketPrice = &AddLine(object, " ", 31, colors::ink, true, HorizontalAlignment::Right);
    card.competitorTicketPrice->GetComponent<RectTransform>()->Place({1, 0.5f}, {-18, 0}, {90, 44});
    return card;
}

void CompetitorInfoCard::Show(const std::string& name, float rating, Ref<Sprite> icon, Color paint) {
    constexpr float size = 42;
    if (competitorIcon) {
        competitorIcon->GetObject().Destroy();
    }
    competitorIcon = &AddCompanySign(GetObject(), icon, paint, size);
    competitorIcon->GetComponent<RectTransform>()->Place({0, 0.5f}, {8, 0}, {size, size});
    competitorName->SetText(name);
    competitorRating->SetText(Format("<sprite name=Star> {0:0.0}", rating));
}

void CompetitorInfoCard::SetPrice(int price) {
    _price = price;
    competitorTicketPrice->SetText(foundation::CashFormatUtility::ToCashFormat(price));
}

void CompetitorInfoCard::SetPlace(int place, bool isAtOnce) {
    constexpr float top = -80.0f;
    _goal = top - (height + 8.0f) * static_cast<float>(place);
    if (isAtOnce) {
        GetComponent<RectTransform>()->SetAnchoredPosition({0, _goal});
    }
}

void CompetitorInfoCard::EachFrame() {
    RectTransform& rect = *GetComponent<RectTransform>();
    const float now = rect.GetAnchoredPosition().y;
    if (now != _goal) {
        const float next = now + (_goal - now) * Clamp01(12.0f * Time::GetUnscaledDelta());
        rect.SetAnchoredPosition({0, std::abs(next - _goal) < 0.5f ? _goal : next});
    }
}

} // namespace menus
