/*
 * Fills a page with three windows: gems earned by watching ads, a bus wash with and without an ad,
 * and switches as on a dashboard. Small components (Earnings, WashCount, Cycle) keep the state,
 * and the buttons' events call their methods, which change a number or a flag and then the text or
 * picture. Each one needs its references set before the first tap. The counts live in these
 * components and start again with each new gallery, whereas the wash buttons also write stored
 * settings.
 */
#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "game/career/currencies/CurrencyWidgets.h"
#include "game/devtools/gallery/GalleryPages.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/ui/buttons/ButtonLooks.h"
#include "game/ui/sounds/SoundManager.h"
#include "game/ui/widgets/Toggles.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;
using namespace ui;
using namespace services;

namespace devtools {

namespace {

// Counts what was earned here.
class Earnings : public Component {
    COMPONENT(Earnings, Component)

public:
    Ref<Label> text;
    FIELDS(text)

    void Add() {
        // Adds to the count in this window and nothing else: the purse above it is not touched or
        // refreshed here. Two ads make 10.
        _gems += 5;
        text->SetText(Format("<sprite name=Gem> <b>{0}</b> earned here", _gems));
        SoundManager::Play(SoundType::GemCollect, static_cast<bool>(SoundManager::GetInstance()));
    }

private:
    int _gems = 0;
};

COMPONENT_CODE(Earnings)

// --- Money ---

Ref<career::CurrencyInfoSO> GetCurrencies() { return Resources::Load<career::CurrencyInfoSO>("Career/Currencies"); }

// What the player has.
void AddPurse(SceneObject& window) {
    SceneObject& row = AddRow(window, gap).GetObject();
    for (const auto currency : {career::ItemBuyValue::Cash, career::ItemBuyValue::Gems, career::ItemBuyValue::Key}) {
        // The cash icon and the blank text are placeholders for all three currencies. UpdateSelf
        // comes last, as the card must know its item, its icon and its text by then.
        Image& icon = AddIcon(row, Icon::Cash, 44.0f);
        career::CurrencyItemCard& card = icon.GetObject().AddComponent<career::CurrencyItemCard>();
        card._currencyItem = GetCurrencies()->GetCurrencyItemInfo(currency);
        card._currencyIcon = &icon;
        card._quantityText = &AddText(row, " ", TextKind::Small);
        card.UpdateSelf();
    }
}

// Puts three components on the icon's object: one holds the picture and the text, one the kind of
// price, and one picks the icon for that kind. The amount is written through the price's display
// card, so GetDisplayCard has to find the display set up above it.
void AddPrice(SceneObject& row, int amount) {
    Image& icon = AddIcon(row, Icon::Cash, 44.0f);
    ui::BasicDisplayCard& display = icon.GetObject().AddComponent<ui::BasicDisplayCard>();
    display.displayIcon = &icon;
    display.displayText = &AddText(row, " ");
    career::ItemBuyValueCard& price = icon.GetObject().AddComponent<career::ItemBuyValueCard>();
    price.itemBuyValue = career::ItemBuyValue::Key;
    career::CurrencyImage& picture = icon.GetObject().AddComponent<career::CurrencyImage>();
    picture.currencyInfoSO = GetCurrencies();
    picture.UpdateIcon(price.itemBuyValue);
    price.GetDisplayCard()->displayText->SetText(std::to_string(amount));
}

void AddGems(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "Free gems", 1.0f);
    AddText(window, "Five gems for a short ad. Three times a minute, also after a restart.", TextKind::Body,
            colors::softInk);
    AddPurse(window);
    AddSpace(window);
    LinearLayout& middle = AddRow(window);
    middle.alignment = ChildAlignment::MiddleCenter;
    AddIcon(middle.GetObject(), Icon::Gem, 190.0f);
    // The 0 has to agree with the starting count in Earnings, which writes this text only after
    // the first ad.
    Label& text = AddText(window, "<sprite name=Gem> <b>0</b> earned here");
    CenterText(text);
    AddSpace(window);
    Earnings& earnings = window.AddComponent<Earnings>();
    earnings.text = &text;
    // The 3 and the {0, 1, 0} are the limit that the text at the top of the window describes as
    // three times a minute; change them together. Each ad watched to the reward calls Add once.
    AddLimitedAdButton(window, "Watch", RewardGiven::Store_Gem, "GalleryGems", 3, {0, 1, 0})
        .OnAdWatchedEvent.AddAuthored(&earnings, &Earnings::Add);
}

// --- A wash, which some get for nothing ---

class WashCount : public Component {
    COMPONENT(WashCount, Component)

public:
    Ref<Label> text;
    FIELDS(text)

    void Wash() { text->SetText(Format("The bus was washed {0} times", ++_washes)); }

private:
    int _washes = 0;
};

COMPONENT_CODE(WashCount)

void AddHybridButton(SceneObject& window, WashCount& count, std::string settingName, int stored) {
    // Writes the setting before the component that goes by its name is added. This replaces what
    // was stored under that name on every build, so both cases are on show each time.
    StoredSettings::SetInt(settingName, stored);
    SceneObject& place = window.AddChild(settingName);
    place.AddComponent<RectTransform>().SetSize({400, controlHeight});
    HybridWatchAdButton& hybrid = place.AddComponent<HybridWatchAdButton>();
    // The name serves as setting, object name and id, so it can be moved only at this last use.
    hybrid._id = std::move(settingName);
    hybrid.rewardGiven = RewardGiven::BusWash;
    hybrid.btnEvent.AddAuthored(&count, &WashCount::Wash);
    // Both looks fill the same place, one over the other, and each gets its own CanvasGroup so
    // that HybridWatchAdButton can show one and hide the other. The group is handed back through
    // the reference, the button as a list of one.
    const auto addLook = [&place](const char* text, ButtonKind kind, Icon icon, Ref<CanvasGroup>& group) {
        Button& button = AddButton(place, text, kind, icon);
        button.GetComponent<RectTransform>()->Stretch();
        group = &button.GetObject().AddComponent<CanvasGroup>();
        return std::vector<Ref<Button>>{&button};
    };
    hybrid._normalButtons = addLook("Wash", ButtonKind::Info, Icon::Wash, hybrid._normalBtnGroup);
    hybrid._adButtons = addLook("Watch, then wash", ButtonKind::Good, Icon::Play, hybrid._adBtnGroup);
}

void AddWash(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "Bus wash", 1.0f);
    WashCount& count = window.AddComponent<WashCount>();
    AddText(window, "A stored setting says who has to watch something first.", TextKind::Body, colors::softInk);
    // The same component with 0 and with 1 stored, to see both looks side by side. They share one
    // WashCount, so washing with either raises the same number.
    AddHybridButton(window, count, "GalleryWash", 0);
    AddHybridButton(window, count, "GalleryWashAd", 1);
    // Set after the buttons because the text stands below them; Wash needs it only when one of
    // them is used.
    count.text = &AddText(window, "The bus is dusty");
    AddSpace(window);
    AddPrice(AddSetting(window, "A brush of your own"), 2);
    AddHelpButton(AddSetting(window, "What does it do?"),
                  "A clean bus gets better ratings. Rain makes it dirty again.");
    Button& terms = AddButton(window, "Terms of use", ButtonKind::Quiet, Icon::Share);
    terms.GetObject().AddComponent<URLButton>().URL = "https://example.org/terms";
}

// --- Switches of the dashboard ---

Image& AddLampButton(SceneObject& row, Icon icon, Color on) {
    Image& face = row.AddChild(std::string(ToText(icon))).AddComponent<Image>();
    face.GetComponent<RectTransform>()->SetSize({88, 88});
    face.box = {.bottom = Shade(Color::White(), 0.9f), .radius = 26.0f, .shadowSize = 8.0f, .shadowOffset = {0, -4}};
    AddIcon(face.GetObject(), icon, 52.0f);
    ToggleColor& toggle = face.GetObject().AddComponent<ToggleColor>();
    toggle._pointerUpColor = colors::lightNight;
    toggle._pointerDownColor = on;
    // Starts in the colour used for the released state, so the lamp looks off before it is first
    // touched.
    face.SetColor(colors::lightNight);
    return face;
}

// Shows the next weather with each tap, and another gear.
class Cycle : public Component {
    COMPONENT(Cycle, Component)

public:
    Ref<ImageSpriteSwap> weather;
    Ref<ToggleSprite> gear;
    FIELDS(weather, gear)

    void ShowNextWeather() {
        // Goes round at the end of the list: with four pictures, 3 is followed by 4 % 4 = 0. The
        // list must not be empty, or this would divide by zero.
        _weather = (_weather + 1) % static_cast<int>(weather->_spriteAndIndexDatas.size());
        weather->SetSpriteIndex(_weather);
    }

    void ChangeGear() {
        // Turned over before the sprite is chosen, so the first tap shows the second one, the
        // arrow down. The button starts with the arrow up, which matches the flag's starting
        // value.
        _isForward = !_isForward;
        _isForward ? gear->SetFirstSprite() : gear->SetSecondSprite();
    }

private:
    int _weather = 0;
    bool _isForward = true;
};

COMPONENT_CODE(Cycle)

void AddSwitches(SceneObject& windows) {
    SceneObject& window = AddGalleryWindow(windows, "Switches", 1.0f);
    Cycle& cycle = window.AddComponent<Cycle>();
    SceneObject& lamps = AddSetting(window, "Engine, lights");
    AddLampButton(lamps, Icon::Engine, colors::leaf);
    AddLampButton(lamps, Icon::Lamp, colors::sky);
    // The one lamp that follows the pointer, lit while pressed; the two above do not set this.
    AddLampButton(AddSetting(window, "Horn, while held"), Icon::Horn, colors::sun)
        .GetComponent<ToggleColor>()
        ->_usePointerEvents = true;

    Button& weather = AddIconButton(AddSetting(window, "Weather"), Icon::Sun, ButtonKind::Info);
    ImageSpriteSwap& swap = weather.GetObject().AddComponent<ImageSpriteSwap>();
    // The picture to swap is the button's first child, its icon; the button's own face stays as it
    // is.
    swap._image = weather.GetObject().GetChild(0).GetComponent<Image>();
    // The numbers run from 0 without a gap because Cycle counts that way up to the size of the
    // list. Sun comes first to match the icon the button is made with and the 0 that Cycle starts
    // from.
    swap._spriteAndIndexDatas = {
        {GetIcon(Icon::Sun), 0}, {GetIcon(Icon::Cloud), 1}, {GetIcon(Icon::Rain), 2}, {GetIcon(Icon::Storm), 3}};
    cycle.weather = &swap;
    weather.OnClicked.AddAuthored(&cycle, &Cycle::ShowNextWeather);

    Button& gear = AddIconButton(AddSetting(window, "Gear"), Icon::Up, ButtonKind::Dark);
    ToggleSprite& sprites = gear.GetObject().AddComponent<ToggleSprite>();
    sprites.targetImage = gear.GetObject().GetChild(0).GetComponent<Image>();
    sprites._firstSprite = GetIcon(Icon::Up);
    sprites._secondSprite = GetIcon(Icon::Down);
    cycle.gear = &sprites;
    gear.OnClicked.AddAuthored(&cycle, &Cycle::ChangeGear);

    Button& more = AddButton(window, "Tell me more", ButtonKind::Quiet, Icon::Info);
    Label& details = AddText(window, "Switched on and off by the button above.", TextKind::Small, colors::softInk);
    // Hidden at first, so that the first tap on the button shows it.
    details.GetObject().SetActive(false);
    more.GetObject().AddComponent<ToggleGameObjectsButton>().gameObjects = {&details.GetObject()};
}

} // namespace

void BuildOffersPage(SceneObject& page) {
    SceneObject& windows = AddGalleryWindows(page, galleryMargin);
    AddGems(windows);
    AddWash(windows);
    AddSwitches(windows);
}

} // namespace devtools
