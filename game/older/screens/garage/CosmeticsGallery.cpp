#include "game/older/screens/garage/CosmeticsGallery.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/VehicleBuilder.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/LookPhoto.h"

using namespace engine;
using garage::CustomizablePartType;
using garage::CustomizationGameObject;
using garage::CustomizationOptionPath;
using garage::CustomizationZoneType;
using menus::GetPartPhoto;
using menus::YardBus;

namespace older {

COMPONENT_CODE(CosmeticsGallery)

namespace {

struct Place {
    const char* name;
    CustomizationZoneType zone;
    float ahead;                             // of the stage's middle, in metres
    float yaw;                               // so that the part is seen from its front
    std::vector<CustomizablePartType> parts; // none takes all others
};

} // namespace

static const std::vector<Place>& GetPlaces() {
    static const std::vector<Place> places{
        {"Wheels", CustomizationZoneType::Wheel, -3.4f, 0.0f, {CustomizablePartType::Tyres}},
        {"Body",
         CustomizationZoneType::Body,
         0.1f,
         65.0f,
         {CustomizablePartType::Front_Guard, CustomizablePartType::Front_Top_Carrier, CustomizablePartType::Mirror}},
        {"Trinkets", CustomizationZoneType::Props, 3.6f, 245.0f, {}}};
    return places;
}

std::vector<const CustomizationOptionPath*> CosmeticsGallery::GetParts(int place) const {
    const auto isAt = [](const Place& its, CustomizablePartType part) {
        return std::ranges::count(its.parts, part) > 0;
    };
    const Place& wanted = GetPlaces().at(static_cast<std::size_t>(place));
    std::vector<const CustomizationOptionPath*> parts;
    for (const auto& path : garage::CustomizationOptionPathInfo::Get().customizationOptionPaths) {
        const CustomizablePartType part = path.customizationOption.customizablePartType;
        const bool isOther = std::ranges::none_of(GetPlaces(), [&](const Place& its) { return isAt(its, part); });
        if (isAt(wanted, part) || (wanted.parts.empty() && isOther)) {
            parts.push_back(&path);
        }
    }
    return parts;
}

void CosmeticsGallery::Begin() {
    if (const Ref<YardBus> yard = Scenes::FindFirst<YardBus>()) {
        yard->GetComponent<garage::VehicleBuilder>()->Clear();
    }
    AddPlaces();
    OnTab();
}

void CosmeticsGallery::AddPlaces() {
    const Ref<YardBus> yard = Scenes::FindFirst<YardBus>();
    if (!yard) {
        return;
    }
    for (const Place& place : GetPlaces()) {
        SceneObject& object = SceneObject::Create(place.name); // below the yard's bus there are only buses
        object.SetPose(yard->GetObject().TransformPoint({0.0f, 1.4f, place.ahead}),
                       yard->GetObject().GetRotation() * Quaternion::Euler(0, place.yaw, 0));
        _places.emplace_back(&object.AddComponent<CustomizationGameObject>());
        _shown.push_back(0);
        Show(static_cast<int>(_places.size()) - 1, 0);
    }
}

void CosmeticsGallery::OnCloseStart() {
    for (const auto& place : std::exchange(_places, {})) {
        place->GetObject().Destroy();
    }
    _shown.clear();
    OlderPage::OnCloseStart();
}

OlderView CosmeticsGallery::Describe() const {
    const Place& place = GetPlaces().at(static_cast<std::size_t>(GetTab()));
    OlderView view{.heading = "Parts", .text = "What buses can wear, from nearby."};
    for (const Place& each : GetPlaces()) {
        view.tabs.emplace_back(each.name);
    }
    const world::BusDesign& design = garage::GarageInfo::Get().truckInfo->vehicleSOs.front()->design;
    for (const CustomizationOptionPath* part : GetParts(GetTab())) {
        const auto& option = part->customizationOption;
        view.cards.push_back({.picture = GetPartPhoto(design, place.zone, option),
                              .title = jobs::GetPlainName(ToText(option.customizablePartType)),
                              .note = Format("Style {0}", static_cast<int>(option.customizationType))});
    }
    return view;
}

// All equally large, around the middle of their places.
static void FitPart(SceneObject& place) {
    constexpr float size = 2.0f; // metres
    const Ref<MeshRenderer> mesh = place.GetComponentInChildren<MeshRenderer>(true);
    if (!mesh) {
        return;
    }
    const Bounds bounds = mesh->GetLocalBounds();
    const Vector3 its = bounds.GetSize();
    const float scale = size / std::max({its.x, its.y, its.z, 0.01f});
    place.SetLocalScale(Vector3::One() * scale);
    place.GetChild(0).SetLocalPosition(-bounds.center);
}

void CosmeticsGallery::Show(int place, int part) {
    const auto at = static_cast<std::size_t>(place);
    _shown.at(at) = part;
    _places.at(at)->LoadAndApply(
        GetParts(place).at(static_cast<std::size_t>(part))->customizaitonVariantPathDatas.front().path);
    FitPart(_places.at(at)->GetObject());
}

void CosmeticsGallery::OnTab() {
    if (!_shown.empty()) {
        ChooseCard(_shown.at(static_cast<std::size_t>(GetTab())));
    }
}

void CosmeticsGallery::OnCard() { Show(GetTab(), GetCard()); }

} // namespace older
