#include "game/menus/jobs/ticket/TicketCostController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/StableHash.h"
#include "engine/core/Time.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/AvatarInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/garage/record/RatingSystem.h"
#include "game/jobs/companies/CompetitorInfoData.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/economy/GameGuidanceSO.h"
#include "game/jobs/records/JobOrder.h"
#include "game/menus/jobs/DriverSampleCard.h"
#include "game/menus/jobs/JobDetails.h"
#include "game/menus/jobs/ticket/CompetitorInfoCard.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/painting/Portraits.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;
using namespace ui;
using foundation::CashFormatUtility;
using jobs::Fare;

namespace menus {

COMPONENT_CODE(TicketCostController)

// --- How it looks ---

namespace {

constexpr int rivals = 3;

// What makes the pay, line by line; some only where there is something to say.
struct Sum {
    const char* words;
    int Fare::* amount;
    bool isAlwaysShown = false;
    const char* ifItTakes = words;
};
constexpr std::array<Sum, 7> sums = {{{"Tickets", &Fare::tickets, true},
                                      {"Running costs", &Fare::diesel, true},
                                      {"More for a long route", &Fare::way, false, "Less for a short route"},
                                      {"More for high demand", &Fare::demand, false, "Less for low demand"},
                                      {"Your offices", &Fare::offices},
                                      {"Ad bonus", &Fare::forAd},
                                      {"To the bus's owner", &Fare::lendersPart}}};

// A ticket as a conductor tears it off, with the price on it.
void AddTicketPaper(SceneObject& paper, TicketCostController& cost) {
    constexpr Vector2 size{478, 148};
    SceneObject& place = paper.AddChild("Ticket");
    FixSize(place.AddComponent<RectTransform>(), size);
    Image& ticket = place.AddChild("Paper").AddComponent<Image>();
    ticket.takesPointers = false;
    ticket.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, size);
    ticket.box = {.top = Color::FromHex(0xFFE9B8),
                  .bottom = Color::FromHex(0xFFD88A),
                  .radius = 20,
                  .border = 3,
                  .borderTop = Color::FromHex(0xFFF6DC),
                  .borderBottom = Color::FromHex(0xE8B04A),
                  .shadowSize = 22,
                  .shadowOffset = {0, -9},
                  .shadowColor = colors::night.WithAlpha(0.32f)};
    SceneObject& face = ticket.GetObject();
    cost._ticket = &face.AddComponent<Sway>();
    cost._ticket->degrees = 0.7f;
    Image& band = face.AddChild("Band").AddComponent<Image>();
    band.takesPointers = false;
    band.box = {.top = Shade(colors::berry, 1.1f), .bottom = colors::berry, .radius = 14};
    band.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -9}, {size.x - 18, 46});
    cost._companyText = &ShowAsWritten(AddLine(band.GetObject(), " ", 25, colors::snow));
    cost._companyText->GetComponent<RectTransform>()->Place({0, 0.5f}, {20, 0}, {310, 40});
    ShrinkToFit(*cost._companyText);
    AddLine(band.GetObject(), "One seat", 25, colors::snow, false, HorizontalAlignment::Right)
        .GetComponent<RectTransform>()
        ->Place({1, 0.5f}, {-20, 0}, {130, 40});
    for (const float side : {0.0f, 1.0f}) { // punched
        Image& hole = face.AddChild("Hole").AddComponent<Image>();
        hole.takesPointers = false;
        hole.box = {.top = Shade(colors::shadedPaper, 0.97f), .bottom = colors::paper, .radius = 17};
        hole.GetComponent<RectTransform>()->Place({side, 0.5f}, {}, {34, 34}).SetPivot({0.5f, 0.5f});
        hole.GetComponent<RectTransform>()->SetAnchoredPosition({0, -26});
    }
    cost._priceText = &AddLine(face, " ", 78, colors::ink, true, HorizontalAlignment::Center);
    cost._priceText->GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 2}, {420, 100});
}

void AddSliderRow(SceneObject& paper, TicketCostController& cost) {
    LinearLayout& price = AddColumn(paper, 14); // the ring lies round the slider
    price.expandsWidth = true;
    cost._priceSlider = &AddSlider(price.GetObject(), 0, 1, 0);
    FixHeight(*cost._priceSlider, 52);
    SceneObject& limits = AddRow(price.GetObject(), 0).GetObject();
    cost._minTicketPriceTxt = &AddLine(limits, " ", 25, colors::softInk, false);
    AddSpace(limits);
    cost._idealTicketPriceTxt = &AddLine(limits, " ", 25, colors::leaf);
    AddSpace(limits);
    cost._maxTicketPriceTxt = &AddLine(limits, " ", 25, colors::softInk, false);
}

// An old lady who goes by bus each week.
void AddReaction(SceneObject& paper, TicketCostController& cost) {
    constexpr float size = 94;
    SceneObject& row = AddRow(paper, 18).GetObject();
    SceneObject& place = row.AddChild("Passenger");
    FixSize(place.AddComponent<RectTransform>(), {size, size});
    for (const Mood mood : {Mood::Happy, Mood::Unsure, Mood::Upset}) {
        const auto paint = [mood] {
            return PaintPortrait({.hair = Hairstyle::Bun,
                                  .hasGlasses = true,
                                  .isWoman = true,
                                  .skin = 0xB97C50,
                                  .hairColor = 0x8F929C,
                                  .shirt = 0x8B5FBF,
                                  .ground = 0xBFE3F5,
                                  .mood = mood},
                                 256);
        };
        Image& face = AddPainted(place, Format("Passenger {0}", ToText(mood)), paint, {size, size});
        face.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {size, size});
        cost._reactionImages.emplace_back(&face);
    }
    Image& bubble = AddPanel(row, "Words", PanelKind::Inset);
    bubble.takesPointers = false;
    LayoutElement& room = bubble.GetObject().AddComponent<LayoutElement>();
    room.flexibleSize.x = 1;
    room.smallestSize = {0, 88};
    room.preferredSize = {0, 88};
    cost._gameGuidanceText = &AddText(bubble.GetObject(), " ", TextKind::Small);
    cost._gameGuidanceText->GetComponent<RectTransform>()->Stretch(22, 6, 14, 6);
}

void AddSums(SceneObject& paper, TicketCostController& cost) {
    LinearLayout& lines = AddColumn(paper, 2);
    lines.expandsWidth = true;
    for (const Sum& sum : sums) {
        SceneObject& line = AddRow(lines.GetObject(), 12).GetObject();
        AddLine(line, sum.words, 26, colors::softInk, false);
        AddSpace(line);
        cost._sums.emplace_back(&AddLine(line, " ", 26, colors::softInk, false, HorizontalAlignment::Right));
    }
}

} // namespace

TicketCostController& TicketCostController::Add(SceneObject& paper, SceneObject& companies) {
    TicketCostController& cost = paper.AddComponent<TicketCostController>();
    LinearLayout& parts = AddColumn(paper, 12);
    parts.expandsWidth = true;
    cost._priceParts = &parts.GetObject();
    AddTicketPaper(parts.GetObject(), cost);
    AddSliderRow(parts.GetObject(), cost);
    AddReaction(parts.GetObject(), cost);
    AddSums(parts.GetObject(), cost);
    LinearLayout& driver = AddColumn(paper, 15);
    driver.expandsWidth = true;
    cost._driver = &driver.GetObject();
    AddSpace(paper);
    cost._bestPayText = &AddLine(paper, " ", 26, colors::softInk, false, HorizontalAlignment::Right);
    cost._revenueText = &AddPayLine(paper);
    cost._confirmButton = &AddButton(paper, "Confirm", ButtonKind::Primary, Icon::Ticket);
    FixHeight(*cost._confirmButton, 104);
    AddMenuKey(*cost._confirmButton, MenuKey::Yes);

    cost.playerCard = &CompetitorInfoCard::Add(companies, true);
    for (int i = 0; i < rivals; ++i) {
        cost._competitors.emplace_back(&CompetitorInfoCard::Add(companies, false));
    }
    return cost;
}

// --- What it does ---

void TicketCostController::WhenCreated() {
    _priceSlider->OnChanged.Add(this, &TicketCostController::OnSliderValueChanged);
}

void TicketCostController::Show(const jobs::Fares& fares, const jobs::JobOrder& order) {
    const bool isForDriver = order.driver != company::EmployeeID::None;
    _fares = fares;
    _driversPay = isForDriver ? std::optional(jobs::ContractLocks::GetPay(order.job, true)) : std::nullopt;
    _priceParts->SetActive(!isForDriver);
    _driver->SetActive(isForDriver);
    if (isForDriver) {
        ShowDriverDetails(*_driver, *company::EmployeeInfo::Get().TryGetEmployee(order.driver));
    }
    _companyText->SetText(career::PlayerData::Instance()->companyName);
    const int lowest = fares.GetLowestPrice();
    const int highest = fares.GetHighestPrice();
    _minTicketPriceTxt->SetText(CashFormatUtility::ToCashFormat(lowest));
    _maxTicketPriceTxt->SetText(CashFormatUtility::ToCashFormat(highest));
    const int price = order.ticketPrice > 0 ? std::clamp(order.ticketPrice, lowest, highest) : fares.GetBestPrice();
    _priceSlider->SetValueSilently(static_cast<float>(price - lowest) /
                                   static_cast<float>(std::max(highest - lowest, 1)));
    ShowCompetitorPrices(fares.GetBestPrice());
    ShowFare(price);
    SortCompanies(true);
}

void TicketCostController::OnSliderValueChanged(float value) {
    const auto lowest = static_cast<float>(_fares->GetLowestPrice());
    const auto highest = static_cast<float>(_fares->GetHighestPrice());
    constexpr float reach = 0.025f; // half a step of the arrows: each hand finds the best price to the coin
    const auto best = static_cast<float>(_fares->GetBestPrice());
    const float price = lowest + Clamp01(value) * (highest - lowest);
    ShowFare(RoundToInt(std::abs(price - best) <= reach * (highest - lowest) ? best : price));
    SortCompanies(false);
}

void TicketCostController::ShowFare(int price) {
    _fare = _fares->Get(price);
    _pay = _driversPay.value_or(_fare.left);
    _priceText->SetText(GetPriceText(career::ItemBuyValueData::Cash(price)));
    playerCard->SetPrice(price);
    const int most = _fares->Get().left;
    const bool isBest = _fare.left >= most;
    _idealTicketPriceTxt->SetText(isBest ? "Best price" : " ");
    _bestPayText->GetObject().SetActive(!isBest && !_driversPay);
    _bestPayText->SetText(Format("At the best price {0}", CashFormatUtility::ToCashFormat(most)));
    for (std::size_t i = 0; i < sums.size(); ++i) {
        const int amount = _fare.*sums[i].amount;
        _sums[i]->SetText((amount > 0   ? "+"
                           : amount < 0 ? "−"
                                        : "") +
                          CashFormatUtility::ToCashFormat(std::abs(amount)));
        SceneObject& line = *_sums[i]->GetObject().GetParent();
        line.GetComponentInChildren<Label>(true)->SetText(amount < 0 ? sums[i].ifItTakes : sums[i].words);
        line.SetActive(sums[i].isAlwaysShown || amount != 0);
    }
    if (const jobs::GameGuidance* words = jobs::GameGuidanceSO::Get().GetGameGuidanceText(_priceSlider->GetValue())) {
        _gameGuidanceText->SetText(words->feedbackMessage);
        const Mood mood = words->feedbackType == jobs::PassengerFeedbackType::Positive  ? Mood::Happy
                          : words->feedbackType == jobs::PassengerFeedbackType::Neutral ? Mood::Unsure
                                                                                        : Mood::Upset;
        for (std::size_t i = 0; i < _reactionImages.size(); ++i) {
            _reactionImages[i]->GetObject().SetActive(static_cast<int>(i) == static_cast<int>(mood));
        }
    }
    OnFareChanged.Raise(_fare);
}

void TicketCostController::EachFrame() {
    const float left = static_cast<float>(_pay) - _shownPay;
    if (left != 0.0f) {
        _shownPay = std::abs(left) < 1.0f ? static_cast<float>(_pay)
                                          : _shownPay + left * Clamp01(10.0f * Time::GetUnscaledDelta());
        _revenueText->SetText(CashFormatUtility::ToCashFormat(std::round(_shownPay)));
    }
}

// --- The other companies ---

static Color GetPaint(const jobs::CompetitorInfoItem& company) {
    jobs::BusSkin* skin = nullptr;
    return !company.competitorSkins.empty() && company.TryGetBusSkin(company.competitorSkins.front().vehicleID, skin)
               ? skin->livery.body
               : colors::softInk;
}

// Better ones than the player's ask for more, as their tables say.
void TicketCostController::InitializeCompetitorMenu(const jobs::JobLevelData& job) {
    const float ownRating = garage::RatingSystem::GetCompanyRating();
    Ref<career::AvatarSO> badge;
    Resources::Load<career::AvatarInfo>("Career/Avatars")
        ->TryGetCompanyAvatar(career::PlayerData::Instance()->avatarSaveItem.companyAvatarID, badge);
    playerCard->Show(career::PlayerData::Instance()->companyName + " (You)", ownRating,
                     badge ? badge->GetAvatar() : nullptr, colors::snow);
    std::vector<const jobs::CompetitorInfoItem*> others;
    for (const jobs::CompetitorInfoItem& company : jobs::CompetitorInfoData::Get().competitorInfos) {
        others.push_back(&company);
    }
    Random(StableHash(job.id)).Shuffle(others);
    _competitorShares.assign(_competitors.size(), 1.0f);
    for (std::size_t i = 0; i < _competitors.size(); ++i) {
        _competitors[i]->GetObject().SetActive(i < others.size());
        if (i >= others.size()) {
            continue;
        }
        const auto rating = static_cast<float>(others[i]->competitorRating);
        float percentage = 0.0f;
        jobs::CompetitorInfoData::Get().TryGetCompetitorTicketPercentage(ownRating - rating, percentage);
        _competitors[i]->Show(others[i]->competitorName, rating, others[i]->competitorIcon, GetPaint(*others[i]));
        _competitorShares[i] = 1.0f + percentage / 100.0f;
    }
}

void TicketCostController::ShowCompetitorPrices(int bestPrice) {
    for (std::size_t i = 0; i < _competitorShares.size(); ++i) {
        _competitors[i]->SetPrice(RoundToInt(static_cast<float>(bestPrice) * _competitorShares[i]));
    }
}

void TicketCostController::SortCompanies(bool isAtOnce) {
    std::vector<Ref<CompetitorInfoCard>> companies = _competitors;
    companies.push_back(playerCard);
    std::ranges::stable_sort(companies, {}, [](const Ref<CompetitorInfoCard>& card) { return card->GetPrice(); });
    for (std::size_t i = 0; i < companies.size(); ++i) {
        companies[i]->SetPlace(static_cast<int>(i), isAtOnce);
    }
}

} // namespace menus
