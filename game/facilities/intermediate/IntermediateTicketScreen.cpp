#include "game/facilities/intermediate/IntermediateTicketScreen.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiTweens.h"
#include "game/facilities/StopEvents.h"
#include "game/foundation/events/EventID.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/helpers/Placing.h"
#include "game/people/passengers/CommonPassengerAgent.h"
#include "game/people/passengers/NPCBase.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/painting/PaintedImage.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/sounds/SoundManager.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

#include <array>
#include <cmath>

using namespace engine;
namespace colors = ui::colors;
using foundation::CashFormatUtility;
using foundation::EventBus;
using Passengers = foundation::EventID::IntermediatePaasenger;

namespace facilities {

COMPONENT_CODE(IntermediateTicketScreen)

static constexpr float faceSize = 116.0f;
static constexpr int generous = 6; // of a hundred pay the higher fare

// People who wait beside highways.
static const std::array<ui::Sitter, 6> faces = {{
    {.hair = ui::Hairstyle::Parted, .beard = ui::BeardStyle::Moustache, .shirt = 0xE8E2D2, .ground = 0x7FB8A4},
    {.hair = ui::Hairstyle::Bun, .isWoman = true, .skin = 0xA96B40, .shirt = 0xC2334D, .ground = 0xFFB422},
    {.hair = ui::Hairstyle::Turban, .beard = ui::BeardStyle::Full, .wear = 0xE2711D, .ground = 0x86A9D6},
    {.hair = ui::Hairstyle::Long, .hasGlasses = true, .isWoman = true, .shirt = 0x2E8C6A, .ground = 0xE9A9A0},
    {.hair = ui::Hairstyle::Curly, .skin = 0x8C5733, .shirt = 0x3B62B5, .ground = 0xD9C06A},
    {.hair = ui::Hairstyle::Bald, .beard = ui::BeardStyle::Moustache, .hasGlasses = true, .ground = 0xB7A6D9},
}};

static std::size_t ChooseFace(const Ref<people::CommonPassengerAgent>& passenger) {
    const auto person = passenger ? passenger->GetCtx().GetSelf().GetComponent<people::NPCBase>() : nullptr;
    const bool isWoman = person && person->gender == people::Gender::Female;
    std::vector<std::size_t> alike;
    for (std::size_t i = 0; i < faces.size(); ++i) {
        if (faces[i].isWoman == isWoman) {
            alike.push_back(i);
        }
    }
    return alike[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(alike.size())))];
}

// The skip button appears late: by then the player has seen that selling takes long.
void IntermediateTicketScreen::Initialize(int ticketPrice, int aboard, int seats) {
    constexpr float fade = 0.25f, patience = 5.0f; // seconds
    _ticketPrice = std::max(ticketPrice, 0);
    _totalSeats = std::max(seats, 0);
    HandleOnPassengerUpdated(aboard);
    ShowRefused(0);
    Tweens::KillOf(*_skipBtnCanvas);
    _skipBtnCanvas->Show(true);
    _skipBtnCanvas->alpha = 0.0f;
    FadeTo(*_skipBtnCanvas, 1.0f, fade).SetDelay(patience).SetUnscaled(true);
}

void IntermediateTicketScreen::HandleOnPassengerUpdated(int aboard) {
    _currentPassengersTxt->SetText(Format("<sprite name=Seat> {0}/{1}", aboard, _totalSeats));
}

void IntermediateTicketScreen::ShowFace(ui::Mood mood) {
    foundation::DestroyAllChild(*_passengerIcon);
    constexpr int pixels = 256;
    ui::Sitter sitter = faces[_face];
    sitter.mood = mood;
    const std::string name = Format("Passenger {0} {1}", static_cast<int>(_face), std::string(ToText(mood)));
    ui::AddPainted(*_passengerIcon, name, [sitter] { return ui::PaintPortrait(sitter, pixels); }, {faceSize, faceSize})
        .GetComponent<RectTransform>()
        ->Stretch();
}

static const std::string& Pick(const std::vector<std::string>& words) {
    static const std::string silence;
    return words.empty() ? silence
                         : words[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(words.size())))];
}

int IntermediateTicketScreen::GetFare(bool isHigher) const {
    const float surcharge = static_cast<float>(_ticketPrice * _minMaxPercent) / 100.0f;
    return isHigher ? _ticketPrice + static_cast<int>(std::nearbyint(surcharge)) : _ticketPrice;
}

// At once, as its keys would else move what the driver drives with.
void IntermediateTicketScreen::AwaitFirst(int waiting) {
    foundation::DestroyAllChild(*_passengerIcon);
    ui::AddIcon(*_passengerIcon, ui::Icon::People, faceSize, colors::softInk).GetComponent<RectTransform>()->Stretch();
    _passengerDialogueTxt->SetText("Here they come");
    _statusText->SetText("Waiting for the first passenger.");
    AwaitAnswer(false);
    ShowWaiting(waiting);
}

void IntermediateTicketScreen::Open(Ref<people::CommonPassengerAgent> passenger, int waiting) {
    _currentPassenger = passenger;
    _face = ChooseFace(passenger);
    ShowFace(ui::Mood::Unsure);
    _passengerDialogueTxt->SetText("A ticket, please!");
    _statusText->SetText(Format("Only {0} of 100 pay {1}. The others stay behind.", generous,
                                CashFormatUtility::ToCashFormat(GetFare(true))));
    AwaitAnswer(true);
    ShowWaiting(waiting);
}

void IntermediateTicketScreen::ShowRefused(int count) {
    _refused = count;
    _refusedTxt->SetText(count == 0 ? ""
                                    : Format("{0} refused {1}: you lost {2}", count,
                                             CashFormatUtility::ToCashFormat(GetFare(true)),
                                             CashFormatUtility::ToCashFormat(count * _ticketPrice)));
}

// Half of them, rounded down, pay the usual fare.
static std::string DescribeSkip(int waiting) {
    const int in = waiting / 2, behind = waiting - in;
    const std::string stay = Format(behind == 1 ? "{0} stays here" : "{0} stay here", behind);
    return in == 0 ? "Skip: " + stay : Format(in == 1 ? "Skip: {0} gets in, {1}" : "Skip: {0} get in, {1}", in, stay);
}

void IntermediateTicketScreen::ShowWaiting(int waiting) {
    _remainingPassengersCount = waiting;
    _remainingPassengersTxt->SetText(Format("<sprite name=People> {0}", waiting));
    _skipBtn->GetComponentInChildren<Label>(true)->SetText(DescribeSkip(waiting));
    _fareForAll->GetObject().SetActive(waiting > 1);
    _fareForAll->GetComponentInChildren<Label>(true)->SetText(
        Format("All {0}: {1}", waiting, CashFormatUtility::ToCashFormat(waiting * _ticketPrice)));
    for (const bool isHigher : {false, true}) {
        const Button& button = isHigher ? *_higherFare : *_usualFare;
        button.GetComponentInChildren<Label>(true)->SetText(CashFormatUtility::ToCashFormat(GetFare(isHigher)));
    }
    if (!std::exchange(_isOpen, true)) {
        ShowCard();
    }
}

void IntermediateTicketScreen::ShowCard() {
    _canvasGroup->Show(true);
    vehicle::hud::SlidePanelsIn(GetObject());
}

void IntermediateTicketScreen::Close() {
    if (std::exchange(_isOpen, false)) {
        _canvasGroup->Show(false);
        _foldedContainer->Show(false);
        _isFolded = false;
        SetExtraIncome();
    }
}

// Nobody is sent away by that.
void IntermediateTicketScreen::SetFolded(bool isFolded) {
    if (!_isOpen || std::exchange(_isFolded, isFolded) == isFolded) {
        return;
    }
    _foldedContainer->Show(isFolded);
    isFolded ? _canvasGroup->Show(false) : ShowCard();
    OnFolded.Raise(isFolded);
}

// All buttons at once: with Skip alone left, Enter would press it as soon as a ticket is sold.
void IntermediateTicketScreen::AwaitAnswer(bool isAwaited) {
    _isAnswerAwaited = isAwaited;
    for (const Ref<Button>& button : {_usualFare, _higherFare, _fareForAll, _skipBtn}) {
        button->SetInteractable(isAwaited);
    }
}

void IntermediateTicketScreen::OnTicketCardClicked(bool isHigher) {
    if (!_isOpen || !_isAnswerAwaited) {
        return;
    }
    AwaitAnswer(false);
    const bool isAccepted = !isHigher || Random::Shared().Range(0, 100) < generous;
    ui::SoundManager::Play(isAccepted ? ui::SoundType::PassengerAgreed : ui::SoundType::PassengerDisagreed);
    _passengerDialogueTxt->SetText(Pick(isHigher ? _negativeDialogues : _neutralDialogues));
    ShowFace(isAccepted ? ui::Mood::Happy : ui::Mood::Upset);
    _statusText->SetText(isAccepted ? "Waiting for the passenger to board." : "Waiting for the next passenger.");
    _incomeFromIntermediatePassengers += isAccepted ? GetFare(isHigher) : 0;
    ShowRefused(_refused + (isAccepted ? 0 : 1));
    StartRoutine(Decide(isAccepted));
}

Routine IntermediateTicketScreen::Decide(bool isAccepted) {
    const Ref<people::CommonPassengerAgent> passenger = _currentPassenger;
    co_await RealSeconds(Random::Shared().Range(1.0f, 2.0f));
    EventBus::Publish(Passengers::ON_PASSEBGER_BOARD_RESLOVED, BoardingDecision{passenger, isAccepted});
}

void IntermediateTicketScreen::SellToAll() {
    if (!_isOpen || !_isAnswerAwaited) {
        return;
    }
    AwaitAnswer(false);
    ui::SoundManager::Play(ui::SoundType::PassengerAgreed);
    _incomeFromIntermediatePassengers += _remainingPassengersCount * _ticketPrice;
    OnSoldToAll.Raise(_remainingPassengersCount);
}

void IntermediateTicketScreen::SkipAllPassengers() {
    if (!_isOpen || !_isAnswerAwaited) {
        return;
    }
    AwaitAnswer(false); // the screen stays for a moment
    _incomeFromIntermediatePassengers += _remainingPassengersCount / 2 * _ticketPrice;
    EventBus::Publish(Passengers::On_SKIP_ALL_PASSENGERS);
}

void IntermediateTicketScreen::SetExtraIncome() {
    const int income = std::exchange(_incomeFromIntermediatePassengers, 0);
    EventBus::Publish(foundation::EventID::ExtraIncome::OnExtraIncomeEarned, ExtraIncome{static_cast<float>(income)});
}

// --- Building ---

IntermediateTicketScreen& IntermediateTicketScreen::Add(Scene& scene) {
    constexpr Vector2 window{660.0f, 750.0f};
    SceneObject& canvas = scene.AddObject("Ticket Screen");
    canvas.AddComponent<Canvas>().order = 10; // over the HUD, below the pause
    auto& screen = canvas.AddComponent<IntermediateTicketScreen>();
    screen._canvasGroup = &canvas.AddComponent<CanvasGroup>();
    SceneObject& paper = vehicle::hud::AddSidePaper(canvas, {.anchor = {1, 0},
                                                             .position = {-vehicle::hud::margin, vehicle::hud::margin},
                                                             .size = window,
                                                             .spacing = 20.0f,
                                                             .padding = {40, 34, 40, 36}});

    vehicle::hud::AddPaperTitle(paper, "New passengers").close.OnClicked.Add(&screen, &IntermediateTicketScreen::Fold);
    LinearLayout& counts = ui::AddRow(paper, 32.0f);
    ui::FixHeight(counts, 44.0f);
    screen._remainingPassengersTxt = &ui::AddLine(counts.GetObject(), "", 36.0f, colors::ink);
    screen._currentPassengersTxt = &ui::AddLine(counts.GetObject(), "", 36.0f, colors::softInk);
    LinearLayout& passenger = ui::AddRow(paper, 22.0f);
    ui::FixSize(passenger, {window.x - 80, faceSize});
    SceneObject& face = passenger.GetObject().AddChild("Face");
    ui::FixSize(face.AddComponent<RectTransform>(), {faceSize, faceSize});
    screen._passengerIcon = &face;
    LinearLayout& words = ui::AddColumn(passenger.GetObject(), 0.0f);
    words.alignment = ChildAlignment::MiddleLeft;
    ui::FixSize(words, {window.x - 80 - faceSize - 22, faceSize});
    screen._passengerDialogueTxt = &ui::AddText(words.GetObject(), "", ui::TextKind::Title, colors::ink);
    ui::FixSize(*screen._passengerDialogueTxt, {window.x - 80 - faceSize - 22, 46});
    ui::ShrinkToFit(*screen._passengerDialogueTxt);
    screen._statusText = &ui::AddText(words.GetObject(), "", ui::TextKind::Small, colors::softInk);
    screen._neutralDialogues = {"Here you are. Thank you!", "That is fair.", "One, please, to the end.",
                                "A window seat, please!"};
    screen._negativeDialogues = {"So much? Then I stay.", "It was less last week. No!", "I'll take the next bus.",
                                 "For that I could fly. No!"};
    ui::AddSpace(paper);
    screen._refusedTxt = &ui::AddLine(paper, "", 30.0f, colors::berry);
    LinearLayout& fares = ui::AddRow(paper, 16.0f);
    fares.expandsWidth = true;
    ui::FixHeight(fares, 104.0f);
    screen._usualFare = &ui::AddButton(fares.GetObject(), "0", ui::ButtonKind::Primary, ui::Icon::Ticket);
    ui::AddMenuKey(*screen._usualFare, ui::MenuKey::Yes);
    screen._higherFare = &ui::AddButton(fares.GetObject(), "0", ui::ButtonKind::Quiet, ui::Icon::Ticket);
    ui::AddMenuKey(*screen._higherFare, ui::MenuKey::Second);
    screen._usualFare->OnClicked.Add(&screen, [&screen] { screen.OnTicketCardClicked(false); });
    screen._higherFare->OnClicked.Add(&screen, [&screen] { screen.OnTicketCardClicked(true); });
    vehicle::hud::FitButtons(fares.GetObject());
    Button& all = ui::AddButton(paper, "All", ui::ButtonKind::Quiet, ui::Icon::People);
    ui::FixHeight(all, 88.0f);
    ui::AddKeyCap(all.GetObject(), ui::RideKey::SellToAll);
    ui::AnswerKeys(all, ui::RideKey::SellToAll);
    all.OnClicked.Add(&screen, &IntermediateTicketScreen::SellToAll);
    screen._fareForAll = &all;
    Button& skip = ui::AddButton(paper, "Skip", ui::ButtonKind::Dark, ui::Icon::Forward);
    skip.OnClicked.Add(&screen, &IntermediateTicketScreen::SkipAllPassengers);
    screen._skipBtn = &skip;
    screen._skipBtnCanvas = &skip.GetObject().GetOrAddComponent<CanvasGroup>();
    screen._canvasGroup->Show(false);
    const vehicle::hud::FoldedPaper folded = vehicle::hud::AddFoldedPaper(scene, "Sell tickets", ui::Icon::Ticket);
    screen._foldedContainer = &folded.group;
    folded.unfold.OnClicked.Add(&screen, &IntermediateTicketScreen::Unfold);
    return screen;
}

} // namespace facilities
