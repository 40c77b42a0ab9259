#include "game/ui/rewards/FlyAnimationManagerSO.h"

#include "engine/assets/Resources.h"
#include "game/foundation/helpers/CashFormatUtility.h"

using namespace engine;

namespace ui {

DATA_ASSET_CODE(FlyAnimationItemSO)
DATA_ASSET_CODE(FlyAnimationManagerSO)
COMPONENT_CODE(FlyTextTarget)
COMPONENT_CODE(FlyTransformTarget)

FlyAnimationManagerSO::Targets& FlyAnimationManagerSO::GetTargetsLike(const Target& target) {
    return target->GetFlyTargetType() == FlyTargetType::TextTarget ? _textTargets : _transformTargets;
}

bool FlyAnimationManagerSO::Add(Target target) {
    if (RuntimeSet::Add(target)) {
        GetTargetsLike(target)[target->GetId()].push_back(target);
    }
    return true;
}

bool FlyAnimationManagerSO::Remove(Target target) {
    RuntimeSet::Remove(target);
    std::erase(GetTargetsLike(target)[target->GetId()], target);
    return true;
}

FlyAnimationManagerSO::Target FlyAnimationManagerSO::TryGetTransformTarget(const std::string& id) const {
    const auto found = _transformTargets.find(id);
    if (found == _transformTargets.end()) {
        return {};
    }
    const auto target =
        std::ranges::find_if(found->second, [](const Target& each) { return each && each->IsTargetAvailable(); });
    return target != found->second.end() ? *target : Target();
}

std::vector<FlyAnimationManagerSO::Target> FlyAnimationManagerSO::TryGetTextTargets(const std::string& id) const {
    std::vector<Target> available;
    const auto found = _textTargets.find(id);
    if (found != _textTargets.end()) {
        std::ranges::copy_if(found->second, std::back_inserter(available),
                             [](const Target& each) { return each && each->IsTargetAvailable(); });
    }
    return available;
}

void FlyTextTarget::UpdateText(const std::string& text) { _updateText->SetText(text); }

void FlyTextTarget::UpdateText(int amount) {
    if (const auto owner = GetOwner()) {
        owner->Show(amount);
    } else {
        _updateText->SetText(foundation::CashFormatUtility::ToCashFormat(amount));
    }
}

int FlyTextTarget::Announce() {
    const auto owner = GetOwner();
    return owner ? owner->Announce() : 0;
}

bool FlyTextTarget::IsNewest(int announcement) const {
    const auto owner = GetOwner();
    return !owner || owner->IsNewest(announcement);
}

void AddFlyTargets(SceneObject& icon, Label& number, const std::string& id) {
    const auto manager = Resources::Load<FlyAnimationManagerSO>("UI/Fly");
    FlyTransformTarget& end = icon.AddComponent<FlyTransformTarget>();
    end._uiAnimationSystem = manager;
    end._id = id;
    FlyTextTarget& text = number.GetObject().AddComponent<FlyTextTarget>();
    text._uiAnimationSystem = manager;
    text._id = id;
    text._updateText = &number;
}

} // namespace ui
