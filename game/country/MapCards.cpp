/*
 * Builds the signs that name cities and states, and finds room for them on a canvas. Add puts a
 * card together while it is inactive; later changes of a city's look go through Show, which also
 * measures the size that the placing relies on. In a round of placing, the Stand methods share one
 * list of taken rectangles: a card weighs what it would cover, settles its place or hides, and
 * adds itself if it is seen. Cards placed earlier therefore get the better places. By zoom, a
 * state card opens and closes its own name and its city cards.
 */
#include "game/country/MapCards.h"

#include "engine/animation/Tween.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "game/career/places/StateSO.h"
#include "game/career/player/PlayerData.h"
#include "game/ui/Theme.h"
#include "game/ui/ride/RideParts.h"
#include "game/world/names/LocalizationManager.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

using namespace engine;
using ui::Icon;
using world::CityID;
using world::StateID;
namespace colors = ui::colors;

namespace country {

COMPONENT_CODE(MapCityCard)
COMPONENT_CODE(MapStateCard)

static constexpr Vector2 middle{0.5f, 0.5f};
static constexpr float discMargin = 5.0f; // around a city's picture

static std::string GetName(std::string_view id) { return ReplaceAll(std::string(id), "_", " "); }

static Rect GetRect(Vector2 at, Vector2 size) { return {at - size * 0.5f, at + size * 0.5f}; }

static float GetOverlap(const Rect& rect, const Rect& other) {
    const float width = std::min(rect.max.x, other.max.x) - std::max(rect.min.x, other.min.x);
    const float height = std::min(rect.max.y, other.max.y) - std::max(rect.min.y, other.min.y);
    // Both sides must be checked: for rectangles apart in both directions, two negative numbers
    // would multiply to a positive area.
    return width > 0.0f && height > 0.0f ? width * height : 0.0f;
}

// How much of it others have already.
static float GetCovered(const Rect& rect, const std::vector<Rect>& taken) {
    // Where the others overlap each other, the shared part counts once for each of them.
    float sum = 0.0f;
    for (const Rect& other : taken) {
        sum += GetOverlap(rect, other);
    }
    return sum;
}

// --- Cities ---

MapCityCard& MapCityCard::Add(SceneObject& parent, CityID city) {
    SceneObject& sign = parent.AddChild(std::string(ToText(city)));
    sign.SetActive(false); // until all of it is there
    MapCityCard& card = sign.AddComponent<MapCityCard>();
    card.cityId = city;
    sign.AddComponent<Image>();
    Image& disc = sign.AddChild("Disc").AddComponent<Image>();
    // The parts let the pointer through, so that a click reaches the button on the sign itself.
    disc.takesPointers = false;
    card.cityStatus = &ui::AddIcon(disc.GetObject(), Icon::Plus, 28.0f);
    card.cityName = &ui::AddLine(sign, world::LocalizationManager::GetEnglishName(city), 25.0f, colors::snow, true);
    card.cityName->takesPointers = false;
    card.btn = &sign.AddComponent<Button>();
    // Gives the card its first size; until then `_size` is empty.
    card.Show(OfficeStatus::CanBeBought, false);
    // By now btn is set, which OnInit needs.
    sign.SetActive(true);
    return card;
}

void MapCityCard::OnInit() {
    CanvasElement::OnInit();
    btn->OnClicked.Add(this, [this] {
        // Looked up at the click, so the handler may be set after the card was made.
        if (onClick) {
            onClick(cityId);
        }
    });
}

void MapCityCard::UpdateCard(OfficeStatus status) {
    // Must be read before the new status overwrites the old one, or a new office could not be told
    // from an existing one.
    const bool wasOurs = IsOurs();
    _status = status;
    Show(status, false);
    if (IsOpen() && IsOurs() && !wasOurs) { // a new office
        // The disc is the icon's parent. Tweens already running on it are ended first, or two
        // would set its scale at once. It then shrinks from 2.2 times its size.
        SceneObject& disc = *cityStatus->GetObject().GetParent();
        Tweens::KillOf(disc);
        disc.SetLocalScale(Vector3::One() * 2.2f);
        ScaleTo(disc, Vector3::One(), 0.6f).SetEase(Ease::OutBack).SetUnscaled();
    }
}

// What the company has lies on paper, what it can have in dark glass.
void MapCityCard::Show(OfficeStatus status, bool isChosen) {
    _isChosen = isChosen;
    const bool isHome = status == OfficeStatus::Headquarters;
    const bool isOurs = isHome || status == OfficeStatus::Bought;
    const bool isPaper = isOurs || isChosen;
    // The height sets the rest: 42 leaves a disc of 32 and an icon of about 21.
    const float height = isHome ? 58.0f : isOurs ? 48.0f : 42.0f;
    const float letters = isHome ? 31.0f : isOurs ? 27.0f : 25.0f;
    Image& plate = *GetComponent<Image>();
    const Color glass = colors::night.WithAlpha(0.62f);
    plate.box = {.top = isPaper ? colors::paper : glass,
                 .bottom = isPaper ? colors::shadedPaper : glass,
                 .radius = 29.0f,
                 .border = isChosen ? 4.0f : 0.0f,
                 .borderTop = colors::sun,
                 .borderBottom = colors::sun,
                 .shadowSize = isPaper ? 14.0f : 0.0f,
                 .shadowOffset = {0, -5},
                 .shadowColor = colors::night.WithAlpha(isPaper ? 0.4f : 0.0f)};
    plate.NoticeChanged();

    Image& disc = *cityStatus->GetObject().GetParent()->GetComponent<Image>();
    // Being chosen changes the colour of the disc but not its icon, which goes by the status
    // alone.
    const Color color = isHome || isChosen ? colors::sun : isOurs ? colors::leaf : colors::snow.WithAlpha(0.9f);
    const float discSize = height - 2.0f * discMargin;
    disc.box = {.top = color, .bottom = ui::Shade(color, 0.92f), .radius = 30.0f};
    disc.NoticeChanged();
    disc.GetComponent<RectTransform>()->SetSize({discSize, discSize});
    cityStatus->SetSprite(ui::GetIcon(isHome                           ? Icon::Company
                                      : isOurs                         ? Icon::Check
                                      : status == OfficeStatus::Locked ? Icon::Lock
                                                                       : Icon::Plus));
    cityStatus->SetColor(isHome ? colors::ink : isOurs ? colors::snow : colors::lightNight);
    cityStatus->GetComponent<RectTransform>()->Place(middle, {}, Vector2{discSize, discSize} * 0.66f);

    TextStyle style = cityName->GetStyle();
    style.size = letters;
    cityName->SetStyle(style);
    cityName->SetColor(isPaper ? colors::ink : colors::snow);
    // Measured after the style is set, since the width depends on the size of the letters.
    const float width = cityName->GetPreferredSize().x;
    cityName->GetComponent<RectTransform>()->SetSize({width + 4.0f, letters * 1.5f});
    // A name 100 wide on a card 42 high makes 162 by 42. GetPlate takes a square of 42 off that
    // for the picture, which leaves 120 for the name.
    _size = {width + height + 20.0f, height};
    PlaceParts();
}

bool MapCityCard::IsShownAt(int zoomLevel) const {
    // At level 0 no city is shown, not even one with an office. At level 1 a city of tier 2 needs
    // an office to be shown, at level 2 one of tier 3 does.
    return zoomLevel == 3 || (zoomLevel == 2 && (tier < 3 || IsOurs())) || (zoomLevel == 1 && (tier == 1 || IsOurs()));
}

void MapCityCard::Highlight() {
    // Only the look changes; the status stays, so that StopHighlight can draw the card as it was.
    Show(_status, true);
    SceneObject& disc = *cityStatus->GetObject().GetParent();
    Tweens::KillOf(disc);
    // A tween that was cut short may have left another scale, and the beat should start from the
    // plain size.
    disc.SetLocalScale(Vector3::One());
    ScaleTo(disc, Vector3::One() * 1.15f, 0.5f).SetEase(Ease::OutSine).SetLoops(-1, LoopKind::PingPong).SetUnscaled();
}

void MapCityCard::StopHighlight() {
    Show(_status, false);
    SceneObject& disc = *cityStatus->GetObject().GetParent();
    // The beat repeats without end, so it has to be ended here before the scale is put back.
    Tweens::KillOf(disc);
    disc.SetLocalScale(Vector3::One());
}

namespace {

// Where its picture stands beside the town, and whether the name leads on to the left from there.
struct CardSide {
    Vector2 way;
    bool isNameLeft;
};
// The order counts: FindSide charges more for each later entry. Above and below appear twice, once
// for each direction of the name.
constexpr std::array<CardSide, 6> sides{{{{0, 1}, false}, // the best first
                                         {{1, 0}, false},
                                         {{0, 1}, true},
                                         {{-1, 0}, true},
                                         {{0, -1}, false},
                                         {{0, -1}, true}}};

} // namespace

// The middle of its picture there, from the town's.
Vector2 MapCityCard::GetOffset(std::size_t side, const Rect& town) const {
    // Half of both sizes together, so that the picture just touches the town: for a town 40 high
    // and a card 42 high, the middles are 41 apart.
    return (town.GetSize() + Vector2{_size.y, _size.y}) * sides.at(side).way * 0.5f;
}

Rect MapCityCard::GetPlate(std::size_t side, Vector2 picture) const {
    // What the name adds to the square of the picture. It is zero for a bare card, so GetPlate
    // depends on `_isBare` being up to date.
    const Vector2 name{_isBare ? 0.0f : _size.x - _size.y, 0};
    const Rect round = GetRect(picture, {_size.y, _size.y});
    return sides.at(side).isNameLeft ? Rect{round.min - name, round.max} : Rect{round.min, round.max + name};
}

static Rect AddGap(const Rect& plate) {
    constexpr Vector2 gap{4, 4};
    return {plate.min - gap, plate.max + gap};
}

// Where it covers least of other names, and few houses that aren't its own. The picture is nowhere nearer to another
// town.
std::size_t MapCityCard::FindSide(const Rect& town, const std::vector<Rect>& taken,
                                  const std::vector<Rect>& towns) const {
    // Costs are in square units of covered names. The cost of standing nearer to another town
    // exceeds the most that order and change can add, 5 * 150 + 120 = 870.
    constexpr float houseCost = 0.3f, elsewhereCost = 1000.0f, laterCost = 150.0f;
    constexpr float changeCost = 120.0f; // it doesn't change its mind for little
    std::size_t best = 0;
    float least = infinity;
    for (std::size_t side = 0; side < sides.size(); ++side) {
        const Vector2 picture = town.GetCenter() + GetOffset(side, town);
        const float away = engine::Distance(town.GetCenter(), picture);
        const Rect plate = AddGap(GetPlate(side, picture));
        // The card's own town may be in the list: it is exactly as far away, not nearer.
        const bool isElsewhere = std::ranges::any_of(
            towns, [&](const Rect& other) { return engine::Distance(other.GetCenter(), picture) < away; });
        // The card's own town is taken off again because `towns` is expected to contain it. With
        // nothing in the way, a card on side 1 costs 150 there and 120 on side 0, so it goes back;
        // more than 30 covered units on side 0 keep it where it is.
        const float cost = GetCovered(plate, taken) + houseCost * (GetCovered(plate, towns) - GetOverlap(plate, town)) +
                           (isElsewhere ? elsewhereCost : 0.0f) + laterCost * static_cast<float>(side) +
                           (side == _side ? 0.0f : changeCost);
        // On equal cost the earlier side stays.
        if (cost < least) {
            least = cost;
            best = side;
        }
    }
    return best;
}

// The picture stays beside the town: the name leads on from it.
void MapCityCard::PlaceParts() {
    // The parts are anchored to the end where the picture is, and their distance is counted
    // inwards from it, hence the minus sign on the right.
    const float end = sides.at(_side).isNameLeft ? 1.0f : 0.0f;
    const auto place = [end](SceneObject& part, float fromEnd) {
        RectTransform& rect = *part.GetComponent<RectTransform>();
        rect.Place({end, 0.5f}, {end > 0.0f ? -fromEnd : fromEnd, 0}, rect.GetSize());
    };
    place(*cityStatus->GetObject().GetParent(), discMargin);
    place(cityName->GetObject(), _size.y + 3.0f);
}

void MapCityCard::Stand(const Rect& town, std::vector<Rect>& taken, const std::vector<Rect>& towns) {
    // Square units of others that it covers. To come back it must cover fewer, or it would flicker.
    constexpr float nameGoes = 260.0f, nameComesBack = 60.0f;
    constexpr float pictureGoes = 600.0f, pictureComesBack = 300.0f;
    // Reads `_side` and `_isBare` at each call, so it gives the plate as decided up to that
    // moment.
    const auto getPlate = [&] { return AddGap(GetPlate(_side, town.GetCenter() + GetOffset(_side, town))); };
    // Clears the flag while reading it, so that the side is first sought for the card with its
    // name. A name in sight goes above 260 covered units; one that is gone comes back at 60 or
    // fewer.
    const float most = std::exchange(_isBare, false) ? nameComesBack : nameGoes;
    _side = FindSide(town, taken, towns);
    if (GetCovered(getPlate(), taken) > most) {
        _isBare = true;
        // Sought again, because the small plate may fit on a better side.
        _side = FindSide(town, taken, towns);
    }
    PlaceParts();
    cityName->GetObject().SetActive(!_isBare);
    // Covers the same share of the way in the same time at any frame rate: at 60 frames a second
    // about 0.21 of the rest per frame. The first time it goes there at once.
    const float share = _isPlaced ? 1.0f - std::exp(-14.0f * Time::GetUnscaledDelta()) : 1.0f;
    _offset = _offset + (GetOffset(_side, town) - _offset) * share; // it glides to its new side
    _isPlaced = true;
    const Rect plate = GetPlate(_side, town.GetCenter() + _offset);
    GetRectTransform().Place({0, 0}, plate.min, plate.GetSize());
    // Measures the place where the card will end up, not where it is on its glide.
    const bool hidesNames = _isBare && GetCovered(getPlate(), taken) > (_isHidden ? pictureComesBack : pictureGoes);
    // A chosen card stays in sight however much it covers.
    _isHidden = hidesNames && !_isChosen;
    // Hidden by its scale, which leaves open or closed to MapStateCard.
    GetObject().SetLocalScale(_isHidden ? Vector3{} : Vector3::One());
    if (!_isHidden) {
        // Takes the place it is heading for, so that cards placed after it don't shift along with
        // the glide. A hidden card takes none.
        taken.push_back(getPlate());
    }
}

// --- States ---

static std::string SpaceOut(const std::string& name) {
    std::string spaced;
    for (const char letter : name) {
        // Through unsigned char, because toupper is undefined for negative values.
        spaced += static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
        // A thin space follows each letter; a space between words becomes three.
        spaced += letter == ' ' ? "  " : "\u2009";
    }
    return spaced;
}

MapStateCard& MapStateCard::Add(SceneObject& parent, StateID state) {
    SceneObject& sign = parent.AddChild(std::string(ToText(state)));
    sign.SetActive(false);
    MapStateCard& card = sign.AddComponent<MapStateCard>();
    card.stateID = state;
    // Invisible, but it gives the button a surface to be clicked on.
    sign.AddComponent<Image>().SetColor(Color::Clear());
    card.btn = &sign.AddComponent<Button>();
    card.stateName =
        &ui::AddLine(sign, SpaceOut(GetName(ToText(state))), 30.0f, colors::snow, true, HorizontalAlignment::Center);
    card.stateName->takesPointers = false;
    // Filled by UpdateStatus, which knows the level.
    card.levelName = &ui::AddLine(sign, " ", 27.0f, Color::FromHex(0x807463), true, HorizontalAlignment::Center);
    card.levelName->takesPointers = false;
    sign.SetActive(true);
    return card;
}

void MapStateCard::OnInit() {
    CanvasElement::OnInit();
    btn->OnClicked.Add(this, [this] {
        if (onClick) {
            onClick(stateID);
        }
    });
}

void MapStateCard::UpdateStatus(bool isUnlocked) {
    _isUnlocked = isUnlocked;
    // Both are values that no zoom yields, so the next OnUpdate passes its check for small changes
    // and calls ShowLevel even if the camera stood still.
    _zoomLevel = -1; // shows its cities anew
    _currentZoomLevel = -1.0f;
    const career::StateInfoData info = career::GetStateInfo(stateID);
    levelName->SetText(Format("<sprite name=Lock> Master Level {0}", info.MasterLevel));
    // The level is named only while it still stands in the way: the state is locked and the player
    // is below it.
    levelName->GetObject().SetActive(!isUnlocked && career::PlayerData::Instance()->gameLevel < info.MasterLevel);
    constexpr Color onPaper = Color::FromHex(0x6E6354);
    stateName->SetColor(isUnlocked ? colors::snow : onPaper);
}

void MapStateCard::ToggleCities(bool areOpen) {
    for (const Ref<MapCityCard>& city : MapCityCards) {
        areOpen ? city->OpenCanvas() : city->CloseCanvas();
    }
}

void MapStateCard::OnUpdate(float zoomPercent) {
    constexpr float least = 0.1f;
    // While the state is selected, zooming must not open or close its cards.
    if (!CanUpdateZoomLevel || _isSelected || std::abs(zoomPercent - _currentZoomLevel) <= least) {
        return;
    }
    _currentZoomLevel = zoomPercent;
    // The limits belong to the nearer level: 90 gives 1, 50 gives 2 and 25 gives 3.
    const int level = zoomPercent > 90.0f ? 0 : zoomPercent > 50.0f ? 1 : zoomPercent > 25.0f ? 2 : 3;
    // Stores the new level and compares the old one, so cards are touched only when a limit is
    // crossed.
    if (std::exchange(_zoomLevel, level) != level) {
        ShowLevel();
    }
}

// A locked state keeps its name, and of its cities shows those with an office of the company, as boxes can bring. An
// open one needs no name where its cities are named.
void MapStateCard::ShowLevel() {
    // The whole condition stands before the question mark: a locked state is named at each level,
    // an open one only at level 0.
    !_isUnlocked || _zoomLevel == 0 ? OpenCanvas() : CloseCanvas();
    for (const Ref<MapCityCard>& city : MapCityCards) {
        const bool canBeShown = _isUnlocked || city->IsOurs();
        canBeShown && city->IsShownAt(_zoomLevel) ? city->OpenCanvas() : city->CloseCanvas();
    }
}

void MapStateCard::HighLight() {
    // Set so that OnUpdate leaves the cards alone; which cities are open is then up to the caller,
    // through ToggleCities.
    _isSelected = true;
    CloseCanvas();
}

void MapStateCard::StopHighlight() {
    // Does nothing for a state that wasn't selected. Otherwise its cities are closed, and the
    // reset lets the next OnUpdate open those that suit the zoom.
    if (std::exchange(_isSelected, false)) {
        ToggleCities(false);
        _zoomLevel = -1;
        _currentZoomLevel = -1.0f;
    }
}

void MapStateCard::Stand(Vector2 at, Vector2 screen, std::vector<Rect>& taken, const IsOwnLand& isOwnLand) {
    constexpr float bar = 150.0f; // with the way back, a title and the balances
    // The line with the level makes the sign higher, so it has to be up to date before this.
    const bool hasLevel = levelName->GetObject().IsActive();
    const Vector2 size{stateName->GetPreferredSize().x, hasLevel ? 92.0f : 50.0f};
    // Held inside the screen at the left, right and top, but not at the bottom. A name 200 wide on
    // a screen of 1920 keeps its middle between 290 and 1760.
    const Vector2 held{Clamp(at.x, size.x * 0.5f + 190.0f, screen.x - size.x * 0.5f - 60.0f),
                       std::min(at.y, screen.y - bar - size.y * 0.5f)};
    const Rect rect = GetRect(held, size);
    // A name that had to be moved is shown only if it still lies over its own land; one in its
    // proper place needs no such test. Less than 30 covered units are tolerated.
    const bool isFree = GetCovered(rect, taken) < 30.0f && (held == at || isOwnLand(held));
    GetRectTransform().Place({0, 0}, rect.min, size);
    GetObject().SetLocalScale(isFree ? Vector3::One() : Vector3{});
    stateName->GetComponent<RectTransform>()->Place({0.5f, 1}, {}, {size.x + 20.0f, 50});
    levelName->GetComponent<RectTransform>()->Place({0.5f, 0}, {}, {400, 40});
    // A name that isn't shown leaves its room to the cards that come after it.
    if (isFree) {
        taken.push_back(rect);
    }
}

} // namespace country
