// The cards that lie on the map: those of states and cities, what the records say of them, and where each finds room.

#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/country/LandOnScreen.h"
#include "game/country/MapMenu.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;
using company::HeadQuartersSaveData;
using world::CityID;
using world::StateID;
using world::TerrainID;

namespace country {

void MapMenu::CreateCards() {
    for (SceneObject* old : _cards->GetChildren()) {
        old->Destroy();
    }
    mapStateCards.clear();
    _cityCards.clear();
    selectedCard = nullptr;
    const CountryPlan& plan = _country->GetPlan();
    for (const world::MapCity& city : plan.cities) {
        Ref<MapStateCard>& state = mapStateCards[city.state];
        if (!state) {
            state = &MapStateCard::Add(*_cards, city.state);
            state->place = _country->GetPlace(plan.GetMiddle(city.state));
            state->onClick = [this](StateID id) {
                if (onStateSelected) {
                    onStateSelected(id);
                }
            };
        }
        state->MapCityCards.emplace_back(&AddCityCard(city));
    }
}

// Of its houses: those of a harbour stand on one side of its place.
static Vector2 FindMiddle(Vector2 place, float radius, const CountryLand& land) {
    constexpr int around = 8;
    Vector2 sum = place;
    float count = 1.0f;
    for (int i = 0; i < around; ++i) {
        const float angle = 2.0f * pi * static_cast<float>(i) / around;
        const Vector2 at = place + Vector2{std::cos(angle), std::sin(angle)} * (0.7f * radius);
        if (land.GetShore(at) > 0.0f) {
            sum = sum + at;
            count += 1.0f;
        }
    }
    return sum / count;
}

MapCityCard& MapMenu::AddCityCard(const world::MapCity& city) {
    using world::TerrainType;
    const float radius = _country->GetPlan().GetTownRadius(city);
    MapCityCard& card = MapCityCard::Add(*_cards, city.city);
    card.place = _country->GetPlace(FindMiddle(city.place, radius, *_country->GetLand()), 0.6f * _country->GetDetail());
    card.reach = radius * _country->GetScale();
    card.tier = city.size == TerrainType::CityLarge ? 1 : city.size == TerrainType::CityMedium ? 2 : 3;
    card.onClick = [this](CityID id) {
        if (onCitySelected) {
            onCitySelected(id);
        }
    };
    card.ForceClose();
    _cityCards.emplace_back(&card);
    return card;
}

bool MapMenu::IsStateOpen(StateID state) {
    const auto& cities = world::WorldMap::Get().cities;
    const std::string_view home = ToText(HeadQuartersSaveData::Instance()->headQuartersID);
    return company::CompanyDeals::HasPermit(state) || std::ranges::any_of(cities, [&](const world::MapCity& city) {
               return city.state == state && ToText(city.city) == home;
           });
}

// Places and cities have the same names.
static TerrainID GetTerrain(CityID city) { return FromText<TerrainID>(ToText(city)).value_or(TerrainID::None); }

OfficeStatus MapMenu::GetOfficeStatus(CityID city) {
    const TerrainID terrain = GetTerrain(city);
    if (terrain != TerrainID::None && HeadQuartersSaveData::Instance()->headQuartersID == terrain) {
        return OfficeStatus::Headquarters;
    }
    if (HeadQuartersSaveData::IsBranchOfficeBought(terrain)) {
        return OfficeStatus::Bought;
    }
    if (HeadQuartersSaveData::GetBoughtBranchOfficeCount() == 0) {
        return OfficeStatus::CanBeBought; // the company may begin anywhere
    }
    const auto& cities = world::WorldMap::Get().cities;
    const auto found = std::ranges::find(cities, city, &world::MapCity::city);
    return found != cities.end() && IsStateOpen(found->state) ? OfficeStatus::CanBeBought : OfficeStatus::Locked;
}

void MapMenu::UpdatePermitIcon() {
    if (!_country || !_country->IsReady()) {
        return;
    }
    for (const auto& [state, card] : mapStateCards) {
        const bool isOpen = IsStateOpen(state);
        _country->Paint(state, isOpen, true);
        card->UpdateStatus(isOpen);
        for (const Ref<MapCityCard>& city : card->MapCityCards) {
            city->UpdateCard(GetOfficeStatus(city->cityId));
        }
    }
    std::ranges::stable_sort(_cityCards, {},
                             [](const Ref<MapCityCard>& card) { return std::pair(card->GetStatus(), card->tier); });
}

Ref<MapCityCard> MapMenu::FindCityCard(CityID city) const {
    const auto found = std::ranges::find_if(_cityCards, [city](const auto& card) { return card->cityId == city; });
    return found != _cityCards.end() ? *found : nullptr;
}

// --- Which cities are named ---

void MapMenu::ShowStates() {
    WhenReady([this] { StopHighlightState(); });
}

void MapMenu::ShowState(const std::vector<StateID>& states) {
    WhenReady([this, states] {
        for (const auto& [state, card] : mapStateCards) {
            const bool isShown = std::ranges::count(states, state) > 0;
            card->CanUpdateZoomLevel = false;
            isShown ? card->CloseCanvas() : card->OpenCanvas();
            card->ToggleCities(isShown);
        }
    });
}

void MapMenu::ChangeSourceAndDestinationCards(TerrainID source, TerrainID destination) {
    WhenReady([this, source, destination] {
        for (const auto& [state, card] : mapStateCards) {
            card->CanUpdateZoomLevel = false;
            if (card->IsUnlocked()) {
                card->CloseCanvas();
            }
        }
        for (const Ref<MapCityCard>& card : _cityCards) {
            const TerrainID terrain = GetTerrain(card->cityId);
            terrain == source || terrain == destination ? card->OpenCanvas() : card->CloseCanvas();
        }
    });
}

// --- Where they lie ---

void MapMenu::EachLateFrame() {
    if (!IsReady()) {
        return;
    }
    const LandOnScreen land(*_country->GetCamera().GetGameCamera(), *Canvas::FindOutermost(GetObject()));
    std::vector<Rect> taken = GetCoveredPlaces();
    PlaceMarks(land, taken);
    PlaceCities(land, taken);
    PlaceStates(land, taken);
}

SceneObject& MapMenu::AddMark(std::string name, Ref<SceneObject> followed, Vector3 above) {
    SceneObject& card = _cards->AddChild(std::move(name));
    card.AddComponent<RectTransform>().Place({0, 0}, {}, {0, 0});
    _marks.push_back({&card, followed, above});
    return card;
}

void MapMenu::PlaceMarks(const LandOnScreen& land, std::vector<Rect>& taken) {
    std::erase_if(_marks, [](const Mark& mark) {
        if (mark.card && !mark.followed) {
            mark.card->Destroy();
        }
        return !mark.card || !mark.followed;
    });
    for (const Mark& mark : _marks) {
        RectTransform& rect = *mark.card->GetComponent<RectTransform>();
        const Vector2 size = rect.GetSize();
        const Vector2 at = land.GetPlace(mark.followed->GetPosition() + mark.above) - Vector2{size.x * 0.5f, 0};
        rect.Place({0, 0}, at, size);
        taken.push_back({at, at + size});
    }
}

// The edges of the picture, and what the screens have there.
std::vector<Rect> MapMenu::GetCoveredPlaces() const {
    constexpr float edge = 12.0f;
    constexpr float beyond = 4000.0f;
    constexpr float gap = 36.0f; // between the room and the papers beside it, from behind which no name looks out
    const Vector2 screen = GetComponent<RectTransform>()->GetSize();
    const float right = std::min(screen.x - edge, _room.max.x * screen.x + gap);
    const float foot = std::max(edge, _room.min.y * screen.y - gap);
    const float balances = _topBar ? _topBar->GetCoveredWidth() : 0.0f;
    return {{{-beyond, -beyond}, {edge, beyond}},
            {{right, -beyond}, {beyond, beyond}},
            {{-beyond, -beyond}, {beyond, foot}},
            {{0, screen.y - 150.0f}, {160, screen.y}}, // the way back
            {{screen.x - balances, screen.y - 150.0f}, {beyond, beyond}}};
}

void MapMenu::PlaceCities(const LandOnScreen& land, std::vector<Rect>& taken) {
    constexpr Vector2 share{0.55f, 0.62f}; // of its radius: there its houses thin out
    std::vector<Rect> towns;
    for (const Ref<MapCityCard>& card : _cityCards) {
        const Vector2 middle = land.GetPlace(card->place);
        const Vector2 half = share * land.GetLength(card->reach, card->place);
        towns.push_back({middle - half, middle + half});
    }
    for (const bool isChosen : {true, false}) { // which has the first choice of its place
        for (std::size_t i = 0; i < towns.size(); ++i) {
            MapCityCard& card = *_cityCards[i];
            if (card.GetCanvasGroup().alpha > 0.0f && card.IsChosen() == isChosen) {
                card.Stand(towns[i], taken, towns);
            }
        }
    }
}

void MapMenu::PlaceStates(const LandOnScreen& land, std::vector<Rect>& taken) {
    const Vector2 screen = GetComponent<RectTransform>()->GetSize();
    for (const auto& [state, card] : mapStateCards) {
        if (card->GetCanvasGroup().alpha > 0.0f) {
            const auto isOwnLand = [this, own = state, find = land.FindAround(card->place)](Vector2 place) {
                return _country->GetState(find(place)) == own;
            };
            card->Stand(land.GetPlace(card->place), screen, taken, isOwnLand);
        }
    }
}

} // namespace country
