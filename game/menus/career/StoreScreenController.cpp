#include "game/menus/career/StoreScreenController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/ui/UiTweens.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/career/skills/SkillTree.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/yard/YardFrame.h"
#include "game/services/ads/AdController.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/badges/NotificationDataSO.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;
using career::ItemBuyValueData;
using career::OfferOutcome;
using career::PlayerStatsData;
using career::Store;
using career::StoreItemSO;
using career::StoreProductItemEnum;

namespace menus {

COMPONENT_CODE(StoreScreenController)

namespace {

constexpr Vector2 stageSize{1500, 850};

const std::vector<StoreItemSO>& GetItems() { return career::StoreItemInfoSO::Get()._storeItems; }

// For money, or for an advertisement.
int GetShelf(const StoreItemSO& item) { return item.purchaseItemType == StoreProductItemEnum::WatchAds ? 1 : 0; }

Goods GetGoods(const StoreItemSO& item) {
    switch (item.givenItemType) {
    case StoreProductItemEnum::Key:
        return Goods::Keys;
    case StoreProductItemEnum::Gems:
        return Goods::OneGem;
    default:
        return GetShelf(item) == 0 ? Goods::Sack : Goods::Coins;
    }
}

// What an item costs and is hangs from the shelf.
void AddTag(SceneObject& object, const StoreItemSO& item, float phase, StoreSampleCard& card) {
    SceneObject& tag = object.AddChild("Tag");
    tag.AddComponent<RectTransform>().Place({0.5f, 0}, {0, 262}, {560, 190}).SetPivot({0.5f, 1});
    Sway& sway = tag.AddComponent<Sway>();
    sway.degrees = 0.5f;
    sway.phase = phase;
    for (const float x : {-200.0f, 200.0f}) {
        Image& string = tag.AddChild("String").AddComponent<Image>();
        string.takesPointers = false;
        string.SetColor(Color::FromHex(0xE8C890));
        string.GetComponent<RectTransform>()->Place({0.5f, 1}, {x, 14}, {4, 44});
    }
    Image& paper = AddPanel(tag, "Paper", PanelKind::Card);
    paper.takesPointers = false;
    paper.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -20}, {560, 168});
    ItemBuyValueData given;
    StoreItemSO::TryGetItemGivenItemData(item, given);
    AddLine(paper.GetObject(), GetPriceText(given), 54, colors::ink)
        .GetComponent<RectTransform>()
        ->Place({0, 1}, {32, -26}, {290, 68});
    Label& title = AddLine(paper.GetObject(), item.titleName, 27, colors::softInk, false);
    title.GetComponent<RectTransform>()->Place({0, 0}, {34, 28}, {290, 40});
    ShrinkToFit(title, 20);
    const bool isFree = GetShelf(item) == 1;
    card.button =
        &AddButton(paper.GetObject(), "Free", ButtonKind::Good, isFree ? std::optional(Icon::Ad) : std::nullopt);
    card.button->GetComponent<RectTransform>()->Place({1, 0.5f}, {-26, 0}, {200, 104});
    if (ItemBuyValueData price; StoreItemSO::TryGetItemPurchaseItemData(item, price)) {
        SetOffer(*card.button, "", price);
        SetPayment(*card.button, Payment::Asked);
    }
}

StoreSampleCard AddItem(SceneObject& stage, const StoreItemSO& item, int place) {
    StoreSampleCard card;
    SceneObject& object = stage.AddChild(item.titleName);
    object.AddComponent<RectTransform>().Place({0.5f, 0}, {place % 2 == 0 ? -362.0f : 362.0f, 0}, {640, 690});
    card.object = &object;
    const Goods goods = GetGoods(item);
    Image& picture =
        AddPainted(object, "Goods " + std::string(ToText(goods)), [goods] { return PaintGoods(goods); }, {450, 400});
    picture.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 262}, {450, 400}).SetPivot({0.5f, 0});
    card.goods = &picture.GetObject();
    AddTag(object, item, 0.3f * static_cast<float>(place), card);
    return card;
}

void Hang(Image& thing, float x, float phase) {
    const Vector2 size = thing.GetComponent<RectTransform>()->GetSize();
    thing.GetComponent<RectTransform>()->Place({0.5f, 1}, {x, -120}, size).SetPivot({0.5f, 1});
    Sway& sway = thing.GetObject().AddComponent<Sway>();
    sway.degrees = 2.0f;
    sway.phase = phase;
}

void AddStall(SceneObject& stage) {
    Image& shadow = stage.AddChild("Shadow").AddComponent<Image>();
    shadow.takesPointers = false;
    shadow.box = {.top = colors::night,
                  .bottom = colors::night,
                  .radius = 20,
                  .shadowSize = 60,
                  .shadowOffset = {0, -14},
                  .shadowColor = Shade(colors::night, 0.5f).WithAlpha(0.6f)};
    shadow.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 20}, {1440, 700});
    AddPainted(stage, "Stall", [] { return PaintStall(1460, 760); }, {1460, 760})
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0}, {0, 0}, {1460, 760});
    int strip = 0;
    for (const float x : {-660.0f, -578.0f, -104.0f, 104.0f, 578.0f, 660.0f}) {
        const int seed = strip++;
        Hang(AddPainted(stage, Format("Sachets {0}", seed), [seed] { return PaintSachets(seed); }, {78, 280}), x,
             0.13f * static_cast<float>(seed));
    }
    Hang(AddPainted(stage, "Lit Lantern", [] { return PaintLantern(true); }, {150, 210}), 0, 0.4f);
}

} // namespace

void StoreScreenController::Build(SceneObject& root) {
    StoreScreenController& screen = root.AddComponent<StoreScreenController>();
    AddNightfall(root, 700, 0.8f);
    SceneObject& stage = AddStage(root, {30, 20, 30, 140}, stageSize);
    AddStall(stage);
    int places[2] = {};
    for (const StoreItemSO& item : GetItems()) {
        screen._storeSampleCards.push_back(AddItem(stage, item, places[GetShelf(item)]++));
    }
    Image& awning = AddPainted(stage, "Awning", [] { return PaintAwning(1500); }, {1500, 190});
    awning.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, 0}, {1500, 190}).SetPivot({0.5f, 1});
    screen.awning = &awning.GetObject();
    screen.tabs = &AddNamedTabs(AddBar(screen), {"For gems", "Free"}, TabSize::Large);
    screen.tabs->OnChosen.AddAuthored(&screen, &StoreScreenController::ShowShelf);
}

void StoreScreenController::OnInit() {
    CanvasScreen::OnInit();
    for (std::size_t i = 0; i < _storeSampleCards.size(); ++i) {
        _storeSampleCards[i].button->OnClicked.Add(this, [this, i] { OnItemPressed(i); });
    }
}

void StoreScreenController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    tabs->ChooseSilently(0);
    ShowShelf(0);
    awning->SetLocalScale({1, 0.2f, 1});
    ScaleTo(*awning, Vector3::One(), 0.7f).SetEase(Ease::OutBounce).SetUnscaled();
}

void StoreScreenController::OnOpenCompleted() {
    analytics::IAnalyticsManager& reports = analytics::AnalyticsManagerWrapper::GetInstance();
    if (!StoredSettings::HasKey("StoreOpen")) {
        StoredSettings::SetInt("StoreOpen", 1);
        StoredSettings::Save();
        reports.LogEvent(analytics::ConversionEventArgs::Log("open_store"));
    }
    CanvasScreen::OnOpenCompleted();
    reports.LogEvent(analytics::CustomEventArgs::Log({"MM_Open", "Store"}));
    ShowWhatIsMissing();
}

// To whoever was sent here for something.
void StoreScreenController::ShowWhatIsMissing() {
    if (const auto missing = GetScreenController()->TryGetCustomScreenData<std::string>(screenId)) {
        HighlightCards(*missing == "Keys" ? "Key" : *missing);
    }
}

static void LogOffers(int shelf) {
    PlayerStatsData::InOneWrite([shelf] {
        for (const StoreItemSO& item : GetItems()) {
            if (GetShelf(item) == shelf) {
                PlayerStatsData::LogOffer("store", item.purchaseId, OfferOutcome::Shown);
            }
        }
    });
}

void StoreScreenController::ShowShelf(int shelf) {
    LogOffers(shelf);
    float delay = 0.0f;
    for (std::size_t i = 0; i < _storeSampleCards.size(); ++i) {
        const bool isShown = GetShelf(GetItems()[i]) == shelf;
        _storeSampleCards[i].object->SetActive(isShown);
        if (isShown) {
            PopIn(*_storeSampleCards[i].goods, delay);
            delay += 0.12f;
        }
    }
}

// Of the shelf that gives it first.
void StoreScreenController::HighlightCards(const std::string& currency) {
    const auto gives = [&](const StoreItemSO& item) { return ToText(item.givenItemType) == currency; };
    const auto first = std::ranges::find_if(GetItems(), gives);
    if (first == GetItems().end()) {
        return;
    }
    tabs->Choose(GetShelf(*first));
    for (std::size_t i = 0; i < _storeSampleCards.size(); ++i) {
        if (gives(GetItems()[i])) {
            SceneObject& card = *_storeSampleCards[i].object;
            Tweens::KillOf(card);
            card.SetLocalScale(Vector3::One());
            ScaleTo(card, {1.1f, 1.1f, 1}, 0.25f).SetDelay(0.5f).SetLoops(2, LoopKind::PingPong).SetUnscaled();
        }
    }
}

// --- Buying ---

void StoreScreenController::OnItemPressed(std::size_t index) {
    if (GetShelf(GetItems()[index]) == 0) {
        return OnStoreItemPurchased(index);
    }
    const auto whenSeen = [screen = Ref<StoreScreenController>(this), index](services::RewardGiven) {
        if (screen) {
            screen->WatchAdsSucessFully(index);
        }
    };
    services::AdController::Instance()->ShowRewardAd(services::RewardGiven::Store_AdCard, whenSeen);
}

// For whoever is about to buy a key.
static std::string TellOfNextSkill() {
    const career::SkillTreeInfoSO& tree = career::SkillTreeInfoSO::Get();
    const std::vector<std::int32_t> ids = tree.GetAllSkillTreeIds();
    const auto next = std::ranges::find_if_not(ids, &career::SkillTreeData::IsBought);
    if (next == ids.end()) {
        return "You have all skills.";
    }
    const career::SkillTreeSO& skill = *tree.Find(*next);
    const std::string price = "Your next skill costs " + GetPriceText(skill.itemBuyValueData);
    return skill.IsOpen() ? price + "." : Format("{0}, from Master Level {1} on.", price, tree.GetRequiredLevel(skill));
}

void StoreScreenController::OnStoreItemPurchased(std::size_t index) {
    const StoreItemSO& item = GetItems()[index];
    ItemBuyValueData price, given;
    StoreItemSO::TryGetItemPurchaseItemData(item, price);
    StoreItemSO::TryGetItemGivenItemData(item, given);
    const auto buy = [this, index, &item, currency = price.itemBuyValue] {
        Hand(index, Store::Buy(item, *gameflow::MainMenuController::GetInstance(),
                               [this, currency] { ExplainMissing(currency); }));
    };
    AskToBuy(*GetScreenController(),
             {.question = "Buy this?",
              .gain = GetPriceText(given),
              .price = price,
              .terms = item.givenItemType == StoreProductItemEnum::Key ? TellOfNextSkill() : ""},
             buy);
}

void StoreScreenController::WatchAdsSucessFully(std::size_t index) {
    Hand(index, Store::TakeFree(GetItems()[index]));
    Resources::Load<NotificationDataSO>("Badges/Store")->SetHasNotification(Store::HasFreeItem());
}

void StoreScreenController::Hand(std::size_t index, std::vector<RewardData> goods) {
    if (!goods.empty()) {
        PlayerStatsData::LogOffer("store", GetItems()[index].purchaseId, OfferOutcome::Taken);
        SceneObject& picture = *_storeSampleCards[index].goods;
        career::FlyReward(std::move(goods), picture);
        PopIn(picture, 0.0f, 0.5f);
    }
}

void StoreScreenController::ExplainMissing(career::ItemBuyValue currency) {
    const std::string name(ToText(currency));
    ShowPopUp(*GetScreenController(), PopUpDataWithImage::Ok(
                                          "Insufficient " + name, "You Don't have enough " + name + " to buy this item",
                                          "Store", [this, name] { HighlightCards(name); }, "Buy the Item"));
}

void StoreScreenController::EachFrame() {
    if (IsOpen()) {
        ShowWhatIsMissing(); // the top bar sends him here from here, too
    }
    for (std::size_t i = 0; i < _storeSampleCards.size(); ++i) {
        const StoreItemSO& item = GetItems()[i];
        if (GetShelf(item) == 1) {
            const TimeSpan wait = Store::GetWait(item);
            _storeSampleCards[i].button->SetInteractable(wait.ticks == 0);
            wait.ticks == 0 ? SetOffer(*_storeSampleCards[i].button, "Free", Cost::Film())
                            : SetOffer(*_storeSampleCards[i].button, ToClockText(wait));
        }
    }
}

} // namespace menus
