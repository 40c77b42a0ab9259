/*
 * Shows one load at a time on a lorry, and holds a page to try that out. The page builds a lorry
 * and its loads from a table, gives the loads to a spawner, and steps through the kinds with a
 * button. At each step the spawner hides what it holds and moves the first match to the load
 * point. The list has to be filled and the load point made before a kind is chosen.
 */
#include "game/devtools/testground/roads/Cargo.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/devtools/proving/Rod.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using namespace engine;

namespace devtools {

COMPONENT_CODE(Cargo)
COMPONENT_CODE(CargoSpwaner)

void CargoSpwaner::SetAllCargoStatus(bool isShown) {
    for (const Ref<Cargo>& cargo : cargos) {
        cargo->GetObject().SetActive(isShown);
    }
}

// Hiding comes first, so a kind without a match leaves nothing on show instead of the previous
// load.
void CargoSpwaner::Init(CargoTypeEnum type, SceneObject& loadPoint) {
    SetAllCargoStatus(false);
    const auto cargo = std::ranges::find_if(cargos, [type](const Ref<Cargo>& one) { return one->IsMatching(type); });
    if (cargo != cargos.end()) {
        SceneObject& load = (*cargo)->GetObject();
        load.SetActive(true);
        // The load becomes a child of the load point and so travels with the lorry; the reset then
        // drops the offset it had under its former parent.
        load.SetParent(&loadPoint, false);
        load.ResetLocalPose();
    }
}

// --- Its page ---

namespace {

struct Load {
    CargoTypeEnum type;
    float height; // metres
    unsigned color;
};

// Kinds that are not listed here, such as Tipper or None, get no load, and choosing one shows the
// empty lorry.
constexpr Load loads[] = {
    {CargoTypeEnum::OpenCargo, 0.7f, 0x9A6B3F},    {CargoTypeEnum::TopClothCover, 1.9f, 0x3D6B8C},
    {CargoTypeEnum::ACContainer, 2.5f, 0xF2F2EE},  {CargoTypeEnum::ClosedCargo, 2.3f, 0xC2334D},
    {CargoTypeEnum::PetrolTanker, 1.7f, 0xE2711D}, {CargoTypeEnum::MilkTank, 1.6f, 0xD8DEE3},
    {CargoTypeEnum::Flatbed, 0.15f, 0x5B5B57},
};

// What a lorry carries is chosen, and then a ride begins.
class TempSetCargoToSpawn : public Component {
    COMPONENT(TempSetCargoToSpawn, Component)

private:
    void WhenStarted() {
        // The platform is 0.3 thick and placed at 1.1 - 0.15 = 0.95, half its thickness below the
        // bed height on which the load point sits.
        constexpr float width = 2.3f, length = 6.0f, bed = 1.1f; // metres
        SceneObject& lorry = AddRod(&GetObject(), "Lorry", {width, 0.3f, length}, {0, bed - 0.15f, 0}, Color::Black());
        lorry.SetPosition({-6, 0, 8});
        AddRod(&lorry, "Cab", {width, 2.2f, 1.8f}, {0, bed + 0.7f, length / 2 + 1}, Color::FromHex(0xF2B632));
        _loadPoint = &lorry.AddChild("Load");
        _loadPoint->SetLocalPosition({0, bed, 0});
        _spawner = &lorry.AddComponent<CargoSpwaner>();
        for (const Load& load : loads) {
            SceneObject& object = AddRod(&lorry, "Cargo", {width, load.height, length}, {0, load.height / 2, 0},
                                         Color::FromHex(load.color));
            Cargo& cargo = object.AddComponent<Cargo>();
            cargo.cargoTypeEnum = load.type;
            _spawner->cargos.emplace_back(&cargo);
        }
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Next cargo", this, [this] { OnSelect(_selected + 1); });
        panel.AddButton("Play", this, [] { RunCommand("ride.start Chennai Vellore"); });
        panel.Say([this] { return std::string(ToText(GetSelected())); });
        // This comes last, as it uses both the load point and the filled list.
        OnSelect(0);
    }

    CargoTypeEnum GetSelected() const { return EnumValues<CargoTypeEnum>()[_selected]; }

    void OnSelect(std::size_t index) {
        // The remainder wraps the choice round: with 16 kinds, the step from 15 to 16 gives 0
        // again. It also keeps the index valid for GetSelected.
        _selected = index % memberCount<CargoTypeEnum>;
        foundation::GameDebug::Log(Format("current TruckType set : {0}", ToText(GetSelected())));
        _spawner->Init(GetSelected(), *_loadPoint);
    }

    // Made at run time.
    std::size_t _selected = 0;
    Ref<SceneObject> _loadPoint;
    Ref<CargoSpwaner> _spawner;
};

COMPONENT_CODE(TempSetCargoToSpawn)

const TestPages pages = {
    {"cargo", TestBase::Proving, "what a lorry carries, and a ride after that", &AddTester<TempSetCargoToSpawn>}};

} // namespace

} // namespace devtools
