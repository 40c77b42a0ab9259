#include "game/menus/career/LevelRewards.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/garage/GarageInfo.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/onboarding/AvatarRows.h"
#include "game/menus/showroom/BusMasterLevelGate.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/painting/PaintedImage.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using career::LevelSystemSO;

namespace menus {

static constexpr Vector2 cardSize{360, 420};
static constexpr Vector2 stageSize{cardSize.x - 32, 250};

// Unless all classes are open from the start.
static void AddClass(int level, std::vector<Level_RewardData>& rewards) {
    const garage::VehicleInfoSO& catalogue = *garage::GarageInfo::Get().truckInfo;
    const garage::TruckTypeAndLevelData* category = nullptr;
    std::vector<Ref<garage::VehicleSO>> models;
    if (!BusMasterLevelGate::IsLockActive() || !catalogue.TryGetNextCategoryForMasterLevel(level, category) ||
        !catalogue.TryGetTruckSOList(category->truckType, models)) {
        return;
    }
    Level_RewardData& reward = rewards.emplace_back();
    reward.rewardType = RewardType::Category;
    reward.rewardName = Format("{0} Class", ToText(category->truckType));
    reward.rewardDescription = "New Category Unlocked";
    reward.rewardIcon = category->icon;
    reward.isNew = true;
    for (const Ref<garage::VehicleSO>& model : models) {
        reward.trucks.push_back(model->vehicleID);
    }
}

static void AddFaces(int level, std::vector<Level_RewardData>& rewards) {
    Level_RewardData reward{.rewardType = RewardType::Category,
                            .rewardName = "New faces",
                            .rewardDescription = "New Feature Unlocked",
                            .isNew = true};
    for (const Ref<career::AvatarSO>& avatar : Resources::Load<career::AvatarInfo>("Career/Avatars")->playerAvatarSOs) {
        if (avatar->unlockLevel == level) {
            reward.faces.push_back(avatar->avatarID);
        }
    }
    if (!reward.faces.empty()) {
        rewards.push_back(std::move(reward));
    }
}

std::vector<Level_RewardData> GetLevelRewards(int prevLevel, int nexLevel) {
    const LevelSystemSO& levels = LevelSystemSO::Get();
    std::vector<Level_RewardData> rewards;
    int cash = prevLevel == nexLevel ? levels.GetCashRewardForLevel(nexLevel) : 0;
    for (int level = prevLevel; level < nexLevel; ++level) {
        cash += levels.GetCashRewardForLevel(level);
    }
    if (cash > 0) {
        rewards.push_back({.rewardType = RewardType::Cash,
                           .rewardName = foundation::CashFormatUtility::ToCashFormat(cash),
                           .rewardIcon = GetIcon(Icon::Cash)});
    }
    for (int level = prevLevel + 1; level <= nexLevel; ++level) {
        AddClass(level, rewards);
        AddFaces(level, rewards);
        for (const career::FeatureData& feature : levels.featureData) {
            if (feature.unlockLevel == level) {
                rewards.push_back(
                    {.rewardType = RewardType::Category,
                     .rewardName = feature.featureName,
                     .rewardDescription = feature.place.empty() ? "New Feature Unlocked" : "Under " + feature.place,
                     .rewardIcon = feature.featureIcon,
                     .isNew = true});
            }
        }
    }
    return rewards;
}

// --- Tickets ---

static Label& AddCentered(SceneObject& parent, std::string text, float size, Color color, float height) {
    Label& label = AddLine(parent, std::move(text), size, color, true, HorizontalAlignment::Center);
    label.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, height}, {cardSize.x - 40, size * 1.4f});
    ShrinkToFit(label);
    return label;
}

// Photographs of up to six of them, two by two from three on. One that is left over stands in the middle.
static void AddModels(SceneObject& stage, const std::vector<garage::VehicleID>& models) {
    constexpr std::size_t most = 6;
    constexpr float edge = 7, apart = 8;
    const std::size_t count = std::min(models.size(), most), columns = count > 2 ? 2 : 1;
    const auto share = [](float length, std::size_t pieces) {
        return (length - 2 * edge + apart) / static_cast<float>(pieces) - apart;
    };
    const Vector2 size{share(stageSize.x, columns), share(stageSize.y, (count + columns - 1) / columns)};
    for (std::size_t i = 0; i < count; ++i) {
        Ref<garage::VehicleSO> model;
        if (garage::GarageInfo::Get().truckInfo->TryGetTruckSO(models[i], model)) {
            const bool isLeftOver = i + 1 == count && i % columns == 0;
            const float column = isLeftOver ? static_cast<float>(columns - 1) / 2 : static_cast<float>(i % columns);
            const auto row = static_cast<float>(i / columns);
            Image& photo = stage.AddChild("Bus").AddComponent<Image>();
            photo.takesPointers = false;
            photo.box.radius = 12;
            photo.GetComponent<RectTransform>()->Place(
                {0, 1}, {edge + column * (size.x + apart), -edge - row * (size.y + apart)}, size);
            BusStudio::Get().Photograph(photo, {.design = model->design, .outfit = model->livery, .isKept = true});
        }
    }
}

// Up to four, two by two.
static void AddPortraits(SceneObject& stage, const std::vector<career::AvatarID>& faces) {
    constexpr float size = 116;
    for (std::size_t i = 0; i < std::min<std::size_t>(faces.size(), 4); ++i) {
        SceneObject& frame = stage.AddChild("Face");
        const Vector2 place{i % 2 == 0 ? -66.0f : 66.0f, i < 2 ? 60.0f : -60.0f};
        frame.AddComponent<RectTransform>().Place({0.5f, 0.5f}, place, {size, size});
        AddAvatar(frame, career::AvatarType::PlayerAvatar, faces[i]);
    }
}

struct Currency {
    RewardType type;
    Goods picture;
    const char* name;
};

// Null for all that isn't money.
static const Currency* FindCurrency(RewardType type) {
    static constexpr Currency currencies[] = {{RewardType::Cash, Goods::Coins, "Cash"},
                                              {RewardType::Gem, Goods::OneGem, "Gems"},
                                              {RewardType::Consumable, Goods::Keys, "Keys"}};
    const auto found = std::ranges::find(currencies, type, &Currency::type);
    return found != std::end(currencies) ? &*found : nullptr;
}

SceneObject& AddRewardTicket(SceneObject& row, const Level_RewardData& reward) {
    const Currency* currency = FindCurrency(reward.rewardType);
    const Color color = currency ? colors::sun : reward.trucks.empty() ? colors::leaf : colors::sky;
    Image& card = AddPanel(row, reward.rewardName, PanelKind::Card);
    card.takesPointers = false;
    card.box.radius = 34;
    card.box.shadowSize = 34;
    card.box.shadowOffset = {0, -12};
    card.box.shadowColor = colors::night.WithAlpha(0.45f);
    FixSize(card, cardSize);
    SceneObject& object = card.GetObject();
    Image& stage = object.AddChild("Stage").AddComponent<Image>();
    stage.takesPointers = false;
    stage.box = {.top = Shade(color, 1.72f), .bottom = Shade(color, 1.42f), .radius = 24};
    stage.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -16}, stageSize);
    if (currency) {
        const Goods goods = currency->picture;
        AddPainted(stage.GetObject(), Format("Goods {0}", ToText(goods)), [goods] { return PaintGoods(goods); },
                   {282, 250})
            .GetComponent<RectTransform>()
            ->Place({0.5f, 0.5f}, {0, 4}, {282, 250});
    } else if (!reward.trucks.empty()) {
        AddModels(stage.GetObject(), reward.trucks);
    } else if (!reward.faces.empty()) {
        AddPortraits(stage.GetObject(), reward.faces);
    } else if (reward.rewardIcon) {
        Image& icon = stage.GetObject().AddChild("Icon").AddComponent<Image>();
        icon.takesPointers = false;
        icon.SetSprite(reward.rewardIcon);
        icon.SetColor(Shade(color, 0.62f));
        icon.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {150, 150});
    }
    Image& line = object.AddChild("Line").AddComponent<Image>();
    line.takesPointers = false;
    line.SetColor(colors::track);
    line.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 138}, {cardSize.x - 48, 3});
    AddCentered(object, reward.rewardName, 44, colors::ink, 66);
    AddCentered(object, currency ? currency->name : reward.rewardDescription, 27, colors::softInk, 26);
    if (reward.isNew) {
        SceneObject& badge = *ui::AddBadge(object, "New").GetObject().GetParent();
        badge.AddComponent<SizeFitter>().fitsWidth = true;
        badge.GetComponent<RectTransform>()->Place({1, 1}, {12, 14}, {96, 48});
        badge.SetLocalRotation(Quaternion::Euler(0, 0, -7));
    }
    return object;
}

} // namespace menus
