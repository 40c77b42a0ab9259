#include "game/menus/garage/BrandMenuController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/player/AvatarInfo.h"
#include "game/career/player/Names.h"
#include "game/career/player/PlayerData.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/VehicleBuilder.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/BrandScreenShotController.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/HandsText.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/widgets/WidgetLooks.h"
#include "game/world/yard/GarageHall.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using career::PlayerData;

namespace menus {

COMPONENT_CODE(PatternSampleCard)
COMPONENT_CODE(BrandMenuController)
DATA_ASSET_CODE(BrandColorDataSo)

const BrandColorDataSo& BrandColorDataSo::Get() { return *Resources::Load<BrandColorDataSo>("Garage/BrandColors"); }

// --- How it looks ---

void PatternSampleCard::Build(CardButton& sample) {
    auto& card = sample.GetObject().AddComponent<PatternSampleCard>();
    SceneObject& content = GetCardContent(sample);
    card.patternIcon = &content.AddChild("Bus").AddComponent<Image>();
    card.patternIcon->takesPointers = false;
    card.patternIcon->box.radius = 16.0f;
    FixSize(*card.patternIcon, {size.x - 32.0f, 108.0f});
    card.title = &FillRow(AddLine(content, " ", 28.0f, colors::ink));
    CenterText(*card.title);
}

void BrandMenuController::Build(SceneObject& root) {
    auto& screen = root.AddComponent<BrandMenuController>();
    const YardFrame frame = AddYardFrame(screen, PatternSampleCard::size);
    screen._patternSelector = &frame.cards;
    PatternSampleCard::Build(*frame.cards.GetSamplerCard());
    SceneObject& bar = AddBar(screen);
    screen._companyIcon = &AddIcon(bar, Icon::Company, 64.0f);
    AddYardTitle(bar, "Your company");
    screen._takeScreenshotBtn = &AddIconButton(bar, Icon::Camera, ButtonKind::Dark);

    SceneObject& paper = frame.paper;
    paper.GetComponent<LinearLayout>()->spacing = 14.0f;
    SceneObject& nameRow = AddRow(paper, 12.0f).GetObject();
    screen._companyFullName = &AddInputField(nameRow, "Its name");
    screen._companyFullName->characterLimit = 24;
    screen._companyFullName->GetObject().GetOrAddComponent<LayoutElement>().flexibleSize.x = 1.0f;
    AddIconButton(nameRow, Icon::Refresh, ButtonKind::Quiet)
        .OnClicked.AddAuthored(&screen, &BrandMenuController::GendrateRandomName);
    SceneObject& shortRow = AddRow(paper, 16.0f).GetObject();
    screen._companyShortName = &AddInputField(shortRow, "Short");
    screen._companyShortName->characterLimit = longestShortName;
    screen._companyShortName->GetObject().GetOrAddComponent<LayoutElement>().preferredSize.x = 206.0f;
    screen._companyWebsite = &FillRow(AddLine(shortRow, " ", 24.0f, colors::softInk, false));

    screen._colorTabs = &AddNamedTabs(paper, {"Body", "Pattern", "Name"}, TabSize::Small);
    const BrandColorDataSo& offer = BrandColorDataSo::Get();
    for (const auto* presets : {&offer.brandColors, &offer.patternColors, &offer.textColors}) {
        CardButtonsSelector& selector = AddColorPicker(paper, *presets, 46.0f);
        selector.GetComponent<LinearLayout>()->spacing = 14.0f;
        screen._colorSelectors.emplace_back(&selector);
    }
    SceneObject& wheel = AddRow(paper).GetObject();
    wheel.GetComponent<LinearLayout>()->alignment = ChildAlignment::MiddleCenter;
    screen._colorPicker = &AddColorWheel(wheel, 264.0f);
    SayForHands(FillRow(AddLine(paper, " ", 24.0f, colors::softInk, false, HorizontalAlignment::Center)), " ",
                "← → hue,  R lighter or darker", "← → hue,  X lighter or darker");
    AddSpace(paper);
    const auto addButton = [&](const char* words) {
        Button& button = AddButton(paper, words, ButtonKind::Primary);
        FixHeight(button, 100.0f);
        AddMenuKey(button, MenuKey::Yes);
        return Ref(&button);
    };
    screen._changeBrandBtn = addButton("Change");
    SetOffer(*screen._changeBrandBtn, "Change", Cost{Icon::Gem, changePrice});
    SetPayment(*screen._changeBrandBtn, Payment::Asked);
    screen._createBtn = addButton("Paint my buses");
}

// --- Opening and closing ---

static void Report(std::vector<std::string> parts) {
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::CustomEventArgs::Log(std::move(parts)));
}

void BrandMenuController::OnInit() {
    CanvasScreen::OnInit();
    _companyFullName->OnChanged.Add(this, &BrandMenuController::OnEndEdit);
    _companyShortName->OnChanged.Add(this, &BrandMenuController::OnShortNameEditComplete);
    _colorTabs->OnChosen.Add(this, &BrandMenuController::OnColorTab);
    for (const Ref<CardButtonsSelector>& selector : _colorSelectors) {
        selector->Initialize();
        selector->OnCardButtonSelected.Add(this, &BrandMenuController::OnColorSelected);
    }
    _colorPicker->OnColorChanged.Add(this, &BrandMenuController::OnColorPicked);
    _patternSelector->OnCardButtonSelected.Add(this, &BrandMenuController::OnPatternSelected);
    _changeBrandBtn->OnClicked.Add(this, &BrandMenuController::ChangeBrand);
    _takeScreenshotBtn->OnClicked.Add(this, &BrandMenuController::TakeScreenShot);
    _createBtn->OnClicked.Add(this, &BrandMenuController::CreateBrand);
}

void BrandMenuController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    _isCreating = GetScreenController()->TryGetCustomScreenData<bool>(screenId).value_or(!garage::HasDesignedBrand());
    _saved = garage::GetCompanyLivery();
    if (!std::exchange(_isPhotographing, false)) {
        _shown = _saved;
    }
    _companyFullName->SetTextSilently(_shown.name);
    _companyShortName->SetTextSilently(_shown.shortName);
    _companyWebsite->SetText(_shown.website);
    Ref<career::AvatarSO> badge;
    if (Resources::Load<career::AvatarInfo>("Career/Avatars")
            ->TryGetCompanyAvatar(PlayerData::Instance()->avatarSaveItem.companyAvatarID, badge)) {
        _companyIcon->SetSprite(badge->GetAvatar());
    }
    _isExitLogged = false;
    _createBtn->GetObject().SetActive(_isCreating);
    _changeBrandBtn->GetObject().SetActive(!_isCreating);
    _takeScreenshotBtn->GetObject().SetActive(!_isCreating);
    _colorTabs->ChooseSilently(0);
    OnColorTab(0);
    ShowBus();
    ShowBusInFrame(*this);
    ShowPatterns();
    RefreshChangeState();
    Report({"MM_Open", "BrandMenu"});
}

void BrandMenuController::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    LogExit(Input::WasKeyPressed(Key::Escape) ? "back_button" : "screen_close");
    YardCamera::ShowYardWithOwnBus();
}

void BrandMenuController::WhenPaused(bool isPaused) {
    if (isPaused && GetScreenState() == ScreenState::Open) {
        LogExit("app_background");
    }
}

// Once for each visit.
void BrandMenuController::LogExit(const char* way) {
    if (!std::exchange(_isExitLogged, true)) {
        Report({"Brand", "Exit", way});
    }
}

// --- Choosing ---

static const std::vector<Color>& GetPresets(int tab) {
    const BrandColorDataSo& offer = BrandColorDataSo::Get();
    return tab == 0 ? offer.brandColors : tab == 1 ? offer.patternColors : offer.textColors;
}

// From a colour to the one in its place, or to the last one.
static void LeadRing(const CardButtonsSelector& last, const CardButtonsSelector& next) {
    const auto& from = last.GetCardButtons();
    const auto& to = next.GetCardButtons();
    for (std::size_t i = 0; i < from.size(); ++i) {
        FocusArea::Follow(*from[i]->GetComponent<Selectable>(),
                          *to[std::min(i, to.size() - 1)]->GetComponent<Selectable>());
    }
}

void BrandMenuController::OnColorTab(int tab) {
    for (const Ref<CardButtonsSelector>& selector : _colorSelectors) {
        const Ref<CardButtonsSelector>& shown = _colorSelectors[static_cast<std::size_t>(tab)];
        if (selector != shown && selector->GetObject().IsActiveSelf()) {
            LeadRing(*selector, *shown);
        }
        selector->GetObject().SetActive(selector == shown);
    }
    float h = 0, s = 0, v = 0;
    GetColor().ToHsv(h, s, v);
    _colorPicker->SetHSVValue(h, s, v);
    CardButtonsSelector& presets = *_colorSelectors[static_cast<std::size_t>(tab)];
    presets.ResetCardSelection();
    const std::vector<Color>& colors = GetPresets(tab);
    presets.OnCardSelected(static_cast<int>(std::ranges::find(colors, GetColor()) - colors.begin())); // or none
}

Color BrandMenuController::GetColor() const {
    const int tab = _colorTabs->GetChosen();
    return tab == 0 ? _shown.body : tab == 1 ? _shown.wave : _shown.text;
}

void BrandMenuController::SetColor(Color color) {
    const int tab = _colorTabs->GetChosen();
    if (tab == 1) {
        _shown.SetPatternColor(color);
    } else {
        (tab == 0 ? _shown.body : _shown.text) = color;
    }
    ShowBus();
    RefreshChangeState();
}

void BrandMenuController::OnColorSelected(Ref<CardButton> card) {
    if (!card) {
        return;
    }
    const int tab = _colorTabs->GetChosen();
    const auto& cards = _colorSelectors[static_cast<std::size_t>(tab)]->GetCardButtons();
    const Color color = GetPresets(tab).at(static_cast<std::size_t>(std::ranges::find(cards, card) - cards.begin()));
    if (color == GetColor()) {
        return;
    }
    SetColor(color);
    OnColorTab(tab);
}

void BrandMenuController::OnColorPicked(Color color, float /*h*/, float /*s*/, float /*v*/) {
    _colorSelectors[static_cast<std::size_t>(_colorTabs->GetChosen())]->ResetCardSelection();
    SetColor(color);
}

void BrandMenuController::OnPatternSelected(Ref<CardButton> card) {
    const int pattern = card ? card->GetComponent<PatternSampleCard>()->patternId : static_cast<int>(_shown.pattern);
    if (pattern == static_cast<int>(_shown.pattern)) {
        return;
    }
    _shown.pattern = static_cast<world::BusPattern>(pattern);
    ShowBus();
    RefreshChangeState();
    if (const Ref<world::GarageHall> hall = world::GarageHall::Find()) {
        hall->Gleam();
    }
}

void BrandMenuController::OnEndEdit(const std::string& fullName) {
    _shown.name = std::string(Trim(fullName));
    _shown.shortName = GetShortName(_shown.name);
    _shown.website = GetWebsite(_shown.name);
    _companyShortName->SetTextSilently(_shown.shortName);
    _companyWebsite->SetText(_shown.website);
    ShowBus();
    RefreshChangeState();
}

void BrandMenuController::OnShortNameEditComplete(const std::string& shortName) {
    _shown.shortName = std::string(Trim(shortName));
    ShowBus();
    RefreshChangeState();
}

void BrandMenuController::GendrateRandomName() {
    _companyFullName->SetText(Resources::Load<career::DefaultNamesData>("Career/CompanyNames")->GetRandom() +
                              " Travels");
}

std::string BrandMenuController::GetShortName(const std::string& fullName) {
    const std::string_view full = Trim(fullName);
    if (CountCharacters(full) < 3) {
        return ToUpper(full);
    }
    std::vector<std::string> words = Split(full, ' ');
    std::erase(words, "");
    std::string name;
    if (words.size() > 1) {
        for (const std::string& word : words) {
            name += FirstCharacters(word, 1);
        }
    } else {
        for (char letter : words.front()) {
            if (letter >= 'A' && letter <= 'Z' && name.size() < 3) {
                name += letter;
            }
        }
        name = name.empty() ? std::string(FirstCharacters(words.front(), 3)) : name;
    }
    return ToUpper(CountCharacters(name) <= 2 ? name + "T" : name);
}

std::string BrandMenuController::GetWebsite(const std::string& fullName) {
    return "www." + ReplaceAll(ToLower(fullName), " ", "") + ".com";
}

// --- Showing ---

// On his own bus, or while he has none, on one that he may want.
void BrandMenuController::ShowBus() {
    const Ref<YardBus> yard = Scenes::FindFirst<YardBus>();
    if (!yard) {
        return;
    }
    const garage::GarageSaveData::Bus own = garage::GarageSaveData::GetHomeScreenBus();
    Ref<garage::VehicleSO> wish;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSO(garage::VehicleID::Bharat_Brenn_1624, wish);
    yard->Show(own ? own->truckBuildSaveData : wish->GenerateBaseTruck(), _shown);
    if (const Ref<world::GarageHall> hall = world::GarageHall::Find()) {
        hall->SetPaint(_shown.body);
    }
    constexpr double pause = 0.4; // seconds without another change
    _photographAt = Time::GetNow() + pause;
}

void BrandMenuController::ShowPatterns() {
    const std::vector<std::string>& names = BrandColorDataSo::Get().patterns;
    _patternSelector->Initialize<PatternSampleCard>(static_cast<int>(names.size()),
                                                    [&](PatternSampleCard& card, int i) {
                                                        card.patternId = i;
                                                        card.title->SetText(names[static_cast<std::size_t>(i)]);
                                                        Photograph(card);
                                                    });
    _photographAt = 0.0;
    _patternSelector->SetCardAsSelected(static_cast<int>(_shown.pattern));
}

void BrandMenuController::Photograph(PatternSampleCard& card) const {
    const Ref<YardBus> yard = Scenes::FindFirst<YardBus>();
    if (!yard) {
        return;
    }
    world::BusLivery livery = _shown;
    livery.pattern = static_cast<world::BusPattern>(card.patternId);
    const world::BusModel& model = *yard->GetComponent<garage::VehicleBuilder>()->GetLoadedBus().model;
    BusStudio::Get().Photograph(*card.patternIcon, {model.design, livery, BusShot::Side});
}

void BrandMenuController::EachFrame() {
    if (_photographAt <= 0.0 || Time::GetNow() < _photographAt) {
        return;
    }
    _photographAt = 0.0;
    for (const Ref<CardButton>& card : _patternSelector->GetCardButtons()) {
        Photograph(*card->GetComponent<PatternSampleCard>());
    }
}

bool BrandMenuController::HasBrandChanges() const {
    world::BusLivery shown = _shown;
    shown.website = _saved.website; // follows the name
    return shown != _saved;
}

void BrandMenuController::RefreshChangeState() { _changeBrandBtn->SetInteractable(HasBrandChanges()); }

// --- Keeping ---

static void TellOfNewLook() { ShowToast("All your buses wear it now"); }

bool BrandMenuController::IsNamed() const {
    if (_shown.name.empty() || _shown.shortName.empty()) {
        ShowToast("Your company needs a name, and a short one for front and back");
        return false;
    }
    for (const std::string& name : {_shown.name, _shown.shortName}) {
        if (const std::string fault = career::GetFaultOfName(name); !fault.empty()) {
            ShowToast(fault);
            return false;
        }
    }
    return true;
}

void BrandMenuController::CreateBrand() {
    if (!IsNamed()) {
        return;
    }
    Save();
    PlayerData::Save();
    const bool isGuided = PlayerData::Instance()->IsTutorialRunning; // the guide praises it then
    OnBrandCreated.Raise();
    if (!isGuided) {
        TellOfNewLook();
    }
    Leave();
}

void BrandMenuController::ChangeBrand() {
    if (!HasBrandChanges() || !IsNamed()) {
        return;
    }
    const auto price = career::ItemBuyValueData::Gems(changePrice);
    const auto change = [this, price] {
        const bool isPaid = gameflow::MainMenuController::GetInstance()->TrySell<>(
            price, career::ResourceArg::ItemType("BrandCustomization"),
            [this] {
                Save();
                ++PlayerData::Instance()->brandings;
            },
            {.context = "branding",
             .once = {{Format("brand {0}", PlayerData::Instance()->brandings), price.buyingValue}}});
        if (isPaid) {
            TellOfNewLook();
            Leave();
        } else {
            Report({"Brand", "Save", "save_failed"});
        }
    };
    AskToBuy(*GetScreenController(), price,
             PopUpData::YesAndNo("Confirm Purchase", "Apply all customization changes to your bus for 5 Gems?", change,
                                 "Confirm", "Cancel")
                 .SetWaring(true));
}

void BrandMenuController::Save() {
    PlayerData& player = *PlayerData::Instance();
    player.brandColor = career::ColorData::FromColor(_shown.body);
    player.skinColor = career::ColorData::FromColor(_shown.wave);
    player.textColor = career::ColorData::FromColor(_shown.text);
    player.patternId = static_cast<int>(_shown.pattern);
    player.companyName = _shown.name;
    player.companyShortName = _shown.shortName;
    player.companyWebsiteName = _shown.website;
}

// It shows what the buses wear, not what is tried on here.
void BrandMenuController::TakeScreenShot() {
    const auto take = [this] {
        _isPhotographing = true;
        GetScreenController()->UpdateScreen(brandCardScreen, ScreenParameter::OpenExclusive());
    };
    if (!HasBrandChanges()) {
        return take();
    }
    ShowPopUp(*GetScreenController(),
              PopUpData::YesAndNo("Brand Customization Required",
                                  "Please apply your brand customization before taking a screenshot.", take,
                                  "Take Anyway", "No"));
}

void BrandMenuController::Leave() {
    Report({"Brand", "Save", "no_logo"});
    GetScreenController()->GoBack();
}

} // namespace menus
