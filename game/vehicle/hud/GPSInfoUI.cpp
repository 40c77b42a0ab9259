#include "game/vehicle/hud/GPSInfoUI.h"

#include "game/ui/ShrinkToFit.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/widgets/WidgetLooks.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/RoundMap.h"

using namespace engine;
namespace colors = ui::colors;

namespace vehicle {

COMPONENT_CODE(GPSInfoUI)

// A line across the disc, as wide as there is room.
static Label& AddLine(SceneObject& column, Vector2 room, float size, Color color) {
    Label& line = ui::AddLine(column, "", size, color);
    ui::CenterText(line);
    ui::FixSize(line, room);
    ui::ShrinkToFit(line);
    return line;
}

GPSInfoUI& GPSInfoUI::Add(SceneObject& map, Image& picture) {
    GPSInfoUI& info = map.AddChild("Info").AddComponent<GPSInfoUI>();
    SceneObject& object = info.GetObject();
    object.AddComponent<RectTransform>().Place({0.5f, 0.5f}, {}, {230, 180}).SetPivot({0.5f, 0.5f});
    info._container = &object.AddComponent<CanvasGroup>();
    info._map = &picture;
    LinearLayout& column = ui::AddColumn(object, 4.0f);
    column.alignment = ChildAlignment::MiddleCenter;
    column.GetComponent<RectTransform>()->Stretch();
    info._from = &AddLine(column.GetObject(), {190, 30}, 25.0f, colors::softSnow);
    info._destination = &AddLine(column.GetObject(), {226, 40}, 33.0f, colors::snow);
    info._currentTerrainName = &AddLine(column.GetObject(), {226, 32}, 25.0f, colors::softSnow);
    Label& cash = AddLine(column.GetObject(), {180, 38}, 31.0f, colors::sun);
    info._currentCash = &cash.GetObject().AddComponent<ui::UpdateNumbersTextOverTime>();

    constexpr float buttonSize = 64.0f;
    constexpr float onRim = 0.7f * RoundMap::size / 2; // to the right and down
    info._infoButton = &ui::AddIconButton(map, ui::Icon::Info, ui::ButtonKind::Dark, buttonSize);
    info._infoButton->GetComponent<RectTransform>()
        ->Place({0.5f, 0.5f}, {onRim, -onRim}, {buttonSize, buttonSize})
        .SetPivot({0.5f, 0.5f});
    ui::AnswerKeys(*info._infoButton, ui::RideKey::Journey);
    ui::AddEdgeKeyCap(info._infoButton->GetObject(), ui::RideKey::Journey, ui::CapSide::Below);
    info._infoButton->OnClicked.Add(&info, [&info] { info.SetOpen(!info.IsOpen()); });
    info.Close();
    return info;
}

void GPSInfoUI::Init(const GPSInfoData& data) {
    _from->SetText(data.from);
    _destination->SetText("<sprite name=Forward> " + data.destination);
    if (_currentTerrainName->GetText().empty()) {
        UpdateCurrentTerrain(data.from);
    }
    _currentCashAmount = data.currentCash;
    _currentCash->Write(_currentCashAmount);
}

void GPSInfoUI::UpdateCurrentTerrain(const std::string& name) {
    _currentTerrainName->SetText("<sprite name=Pin> " + name);
}

void GPSInfoUI::UpdateCurrentCash(int deductAmount) {
    constexpr float seconds = 1.0f;
    const int before = std::exchange(_currentCashAmount, _currentCashAmount - deductAmount);
    _currentCash->Begin(before, _currentCashAmount, seconds);
}

// The map stays under it, unseen: a tap there still asks for a way.
void GPSInfoUI::SetOpen(bool isOpen) {
    _container->Show(isOpen);
    _container->blocksPointers = false;
    _map->SetColor(Color::White().WithAlpha(isOpen ? 0.0f : 1.0f));
    _infoButton->GetObject().GetChild(0).GetComponent<Image>()->SetSprite(
        ui::GetIcon(isOpen ? ui::Icon::Map : ui::Icon::Info));
}

} // namespace vehicle
