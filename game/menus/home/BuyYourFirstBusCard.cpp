#include "game/menus/home/BuyYourFirstBusCard.h"

#include "engine/core/StoredSettings.h"
#include "engine/ui/UiTweens.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using foundation::CashFormatUtility;

namespace menus {

COMPONENT_CODE(BuyYourFirstBusCard)

namespace {

constexpr const char* moneyFillPrefsKey = "MoneyFill"; // stored once he has had a bus
constexpr Vector2 cardSize{450.0f, 126.0f};
constexpr float offScreenXOffset = 900.0f;
constexpr float slideSeconds = 0.35f;

} // namespace

BuyYourFirstBusCard& BuyYourFirstBusCard::Add(SceneObject& root, Vector2 place) {
    LinearLayout& glass = AddGlass(root, "First Bus", true, 10.0f, {26, 18, 26, 18});
    glass.expandsWidth = true;
    SceneObject& object = glass.GetObject();
    object.GetComponent<RectTransform>()->Place({1, 0}, place, cardSize);
    BuyYourFirstBusCard& card = object.AddComponent<BuyYourFirstBusCard>();
    card.targetValue = garage::GarageInfo::Get().truckInfo->GetLowestPrice(garage::BusType::Economy);
    card._moneyFillObj = &object.AddComponent<CanvasGroup>();
    card._moneyFillBtn = &object.AddComponent<Button>();
    SceneObject& line = AddRow(object, 12.0f).GetObject();
    AddIcon(line, Icon::Bus, 42.0f, colors::sun);
    FillRow(AddLine(line, "Your first bus", 29.0f, colors::snow));
    card._moneyCount = &AddLine(line, " ", 25.0f, colors::sun);
    card._moneyFill = &AddProgressBar(object, colors::sun);
    card._moneyFill->GetObject().GetParent()->GetComponent<RectTransform>()->SetSize({cardSize.x - 52.0f, 16.0f});
    return card;
}

RectTransform& BuyYourFirstBusCard::GetRect() const { return *GetComponent<RectTransform>(); }

void BuyYourFirstBusCard::WhenCreated() {
    _shownPosition = GetRect().GetAnchoredPosition();
    _moneyFillBtn->SetInteractable(false);
    _moneyFillObj->Show(false);
}

void BuyYourFirstBusCard::UpdateMoneyFill() {
    if (!StoredSettings::HasKey(moneyFillPrefsKey) && garage::GarageSaveData::HasTrucks()) {
        StoredSettings::SetInt(moneyFillPrefsKey, 1);
        StoredSettings::Save();
    }
    if (StoredSettings::HasKey(moneyFillPrefsKey)) {
        return HideInstant();
    }
    currentValue = career::PlayerData::Instance()->cash;
    _moneyFillObj->Show(true);
    _moneyCount->SetText(CashFormatUtility::ToCashFormat(currentValue) + "/" +
                         CashFormatUtility::ToCashFormat(targetValue));
    ShowFromRightAndFill(std::clamp(static_cast<float>(currentValue) / static_cast<float>(targetValue), 0.0f, 1.0f));
    _moneyFillBtn->SetInteractable(IsTargetReached());
    if (IsTargetReached() && !_bounce) {
        _bounce = StartRoutine(Bounce());
    }
}

void BuyYourFirstBusCard::ShowFromRightAndFill(float fill) {
    GetRect().SetAnchoredPosition(_shownPosition + Vector2{offScreenXOffset, 0});
    AnchoredMoveTo(GetRect(), _shownPosition, slideSeconds).SetEase(Ease::OutBack).SetUnscaled();
    _moneyFill->SetFillAmount(0);
    FillTo(*_moneyFill, fill, 0.5f).SetEase(Ease::OutQuad).SetUnscaled();
    StopRoutine(_stay);
    _stay = StartRoutine(Stay());
}

Routine BuyYourFirstBusCard::Stay() {
    co_await RealSeconds(6.0f);
    if (IsTargetReached()) {
        co_return; // he is to tap it
    }
    AnchoredMoveTo(GetRect(), _shownPosition + Vector2{offScreenXOffset, 0}, slideSeconds)
        .SetEase(Ease::InBack)
        .SetUnscaled();
}

Routine BuyYourFirstBusCard::Bounce() {
    while (IsTargetReached()) {
        co_await RealSeconds(slideSeconds);
        ScaleTo(GetObject(), {1.08f, 1.08f, 1}, 0.12f).SetEase(Ease::OutQuad).SetUnscaled();
        co_await RealSeconds(0.12f);
        ScaleTo(GetObject(), {1, 1, 1}, 0.15f).SetEase(Ease::OutBack).SetUnscaled();
        co_await RealSeconds(1.4f);
    }
}

void BuyYourFirstBusCard::HideInstant() {
    StopAllRoutines();
    _moneyFillObj->Show(false);
}

} // namespace menus
