#include "game/ui/buttons/Price.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "game/foundation/helpers/CashFormatUtility.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(Price)

static std::string GetAmount(const Cost& cost) {
    return cost.IsFilm() ? "" : foundation::CashFormatUtility::ToCashFormat(cost.amount);
}

std::string ToTag(const Cost& cost) {
    return std::string(Trim(Format("<sprite name={0}> {1}", ToText(cost.kind), GetAmount(cost))));
}

// "<ad> Free", "Repair  <cash> 4,700", and on two lines where the words end with a new one.
std::string Price::GetFace() const {
    if (!cost) {
        return words;
    }
    const std::string price = picture ? GetAmount(*cost) : ToTag(*cost);
    if (words.empty() || price.empty()) {
        return words + price;
    }
    return cost->IsFilm() ? price + " " + words : words + (words.ends_with('\n') ? "" : "  ") + price;
}

std::string Price::GetQuestion() const {
    const std::string deed(Trim(words));
    if (cost->IsFilm()) {
        return ToTag(*cost) + " " + deed + "?";
    }
    if (cost->amount == 0) { // as it was written
        return Format("Pay <sprite name={0}> {1}?", ToText(cost->kind), deed);
    }
    return (deed.empty() ? "Pay " : deed + " for ") + ToTag(*cost) + "?";
}

void SetOffer(const Button& button, std::string words, std::optional<Cost> cost) {
    Price& price = button.GetObject().GetOrAddComponent<Price>();
    price.words = std::move(words);
    price.cost = cost;
    if (price.picture) {
        price.picture->GetObject().SetActive(cost.has_value());
        price.picture->SetSprite(GetIcon(cost.value_or(Cost{}).kind));
    }
    button.GetComponentInChildren<Label>(true)->SetText(price.GetFace());
}

void SetPayment(const Button& button, Payment payment) {
    button.GetObject().GetOrAddComponent<Price>().payment = payment;
}

std::optional<Cost> GetCost(const Selectable& control) {
    const Ref<Price> price = control.GetComponent<Price>();
    return price && price->payment != Payment::Asked ? price->cost : std::nullopt;
}

bool IsPaidAtOnce(const Selectable& control) {
    const Ref<Price> price = control.GetComponent<Price>();
    return price && price->payment == Payment::AtOnce;
}

} // namespace ui
