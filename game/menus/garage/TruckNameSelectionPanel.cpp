#include "game/menus/garage/TruckNameSelectionPanel.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/career/player/Names.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/garage/LookPhoto.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;
using garage::GarageInfo;
using garage::GarageSaveData;

namespace menus {

COMPONENT_CODE(TruckNameSelectionPanel)

bool NameBus(const std::string& uniqueID, const std::string& name) {
    std::string plain = name;
    std::erase(plain, '<');
    std::string fault = career::GetFaultOfName(plain);
    if (fault.empty() && IsBlank(plain)) {
        fault = "A bus needs a name";
    }
    if (!fault.empty()) {
        ShowToast(fault);
        return false;
    }
    GarageSaveData::SetTruckName(uniqueID, plain);
    return true;
}

TruckNameSelectionPanel& TruckNameSelectionPanel::Add(SceneObject& root) {
    SceneObject& confetti = root.AddChild("Confetti");
    confetti.AddComponent<RectTransform>().Stretch();
    AddPetalRain(confetti);
    confetti.SetActive(false);
    SceneObject& paper = AddYardPaper(root);
    paper.SetActive(false);
    TruckNameSelectionPanel& panel = paper.AddComponent<TruckNameSelectionPanel>();
    panel._confettiParticles = &confetti;
    AddHeading(paper, "Your new bus");
    panel._truckIcon = &paper.AddChild("Bus").AddComponent<Image>();
    panel._truckIcon->takesPointers = false;
    panel._truckIcon->box.radius = 24.0f;
    FixSize(*panel._truckIcon, {476.0f, 236.0f});
    panel._chasisName = &AddFact(paper, Icon::Bus, " ", colors::sky, colors::ink, 29.0f);
    panel._engineName = &AddFact(paper, Icon::Engine, " ", colors::berry, colors::ink, 29.0f);
    AddSpace(paper);
    AddLine(paper, "What is its name?", 29.0f, colors::softInk, false);
    panel._truckNameInputField = &AddInputField(paper, "Its name");
    panel._truckNameInputField->characterLimit = longestBusName;
    AddSpace(paper);
    panel._confirmButton = &AddButton(paper, "Confirm", ButtonKind::Primary, Icon::Check);
    FixHeight(*panel._confirmButton, 104.0f);
    AddMenuKey(*panel._confirmButton, MenuKey::Yes);
    return panel;
}

void TruckNameSelectionPanel::WhenCreated() {
    _confirmButton->OnClicked.Add(this, &TruckNameSelectionPanel::SetTruckName);
}

void TruckNameSelectionPanel::Open(const std::string& uniqueID) {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(uniqueID);
    Ref<garage::VehicleSO> model;
    if (!bus || !GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model)) {
        return;
    }
    _uniqueID = uniqueID;
    _look.Begin(0.8);
    GetObject().SetActive(true);
    _truckNameInputField->SetTextSilently(bus->truckName);
    const garage::VehicleBuildSaveData& build = bus->truckBuildSaveData;
    const garage::ChasisSO* chasis = nullptr;
    if (GarageInfo::Get().chasisInfo->TryGetChasis(build.chasisSaveData.chasisID, chasis)) {
        _chasisName->SetText(chasis->chasisName);
    }
    const garage::EngineSO* engine = nullptr;
    if (GarageInfo::Get().engineInfo->TryGetEngineSO(build.engineSaveData.engineID, engine)) {
        _engineName->SetText(Format("{0:F0} HP", engine->engineValueInUI));
    }
    BusStudio::Get().Photograph(*_truckIcon, GetOwnPhoto(*bus, *model));
}

void TruckNameSelectionPanel::StartCardAnimation() {
    _confettiParticles->SetActive(true);
    PopIn(_truckIcon->GetObject(), 0.0f);
}

void TruckNameSelectionPanel::SetTruckName() {
    if (!_look.IsOver() || !NameBus(_uniqueID, _truckNameInputField->GetText())) {
        return;
    }
    Close();
    OnTruckNameSelected.Raise();
}

void TruckNameSelectionPanel::Close() {
    _confettiParticles->SetActive(false);
    GetObject().SetActive(false);
}

} // namespace menus
