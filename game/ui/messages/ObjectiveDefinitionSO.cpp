/*
 * Indexes objective definitions by id when the system is created, so later changes to defs don't
 * reach the map, and writes given values to the HUD.
 */
#include "game/ui/messages/ObjectiveDefinitionSO.h"

namespace ui {

DATA_ASSET_CODE(ObjectiveDefinitionSO)
COMPONENT_CODE(ObjectiveSystem)
COMPONENT_CODE(ObjectiveHUD)

void ObjectiveSystem::WhenCreated() {
    for (const engine::Ref<ObjectiveDefinitionSO>& definition : defs) {
        lookup[definition->objectiveId] = definition;
    }
}

void ObjectiveHUD::UpdateUI(std::string newTitle, std::string newDetail, float newProgress) {
    title->SetText(std::move(newTitle));
    detail->SetText(std::move(newDetail));
    progress->SetValue(newProgress);
}

} // namespace ui
