#include "game/world/dressing/ThinnedGrass.h"

#include "game/world/dressing/TerrainPixelModifier.h"

#include <algorithm>
#include <utility>

namespace world {

using foundation::SettingsSaveData;

COMPONENT_CODE(ThinnedGrass)

void ThinnedGrass::WhenEnabled() {
    HandleSettings(*SettingsSaveData::Instance());
    SettingsSaveData::OnChanged.Add(this, &ThinnedGrass::HandleSettings);
}

void ThinnedGrass::WhenDisabled() { SettingsSaveData::OnChanged.Remove(this, &ThinnedGrass::HandleSettings); }

void ThinnedGrass::HandleSettings(const SettingsSaveData& settings) {
    const float wanted = TerrainPixelModifier::GetDetailDensity(settings.graphicsSaveData.Preset);
    const float share = std::min(wanted / density, 1.0f);
    if (share == std::exchange(_shown, share)) {
        return;
    }
    TerrainPixelModifier thinning(share);
    for (const engine::Ref<engine::SceneObject>& tuft : tufts) {
        tuft->SetActive(thinning.KeepsNext());
    }
}

} // namespace world
