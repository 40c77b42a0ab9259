#include "game/devtools/testground/menus/MenuTesting.h"

#include "game/career/permits/StatePermitData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/devtools/testground/TestGround.h"
#include "game/menus/MenuScreens.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/world/map/WorldMap.h"

using company::HeadQuartersSaveData;

namespace devtools {

void OpenMenuScreen(ui::ScreenName screen, ui::ScreenData data) {
    ui::GetScreenController(menus::menuScreens)
        ->UpdateScreen(screen, ui::ScreenParameter::OpenExclusive().SetData(std::move(data)));
}

std::string GiveBus(const std::string& model) { return RunCommand("garage.add " + model); }

void OpenCities(std::optional<world::StateID> state) {
    HeadQuartersSaveData::InOneWriteWith<career::StatePermitData>([state] {
        for (const world::MapCity& place : world::WorldMap::Get().cities) {
            if (state && place.state != *state) {
                continue;
            }
            const world::TerrainID city = world::WorldMap::FindCity(engine::ToText(place.city));
            HeadQuartersSaveData::RegisterCities({city});
            HeadQuartersSaveData::SetBranchOfficeAsBought(city);
            career::StatePermitData::GrantPermit(place.state);
        }
    });
}

} // namespace devtools
