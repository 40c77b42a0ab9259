#pragma once
// GPSInfoUI: the other side of the map around the bus: from where to where the ride leads, where the bus is now, and
// the player's money. A button on the map's rim turns it over.

#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/widgets/UpdateNumbersTextOverTime.h"

#include <string>

namespace vehicle {

struct GPSInfoData {
    std::string from; // cities, as they are read
    std::string destination;
    int currentCash = 0;
};

class GPSInfoUI : public engine::Component {
    COMPONENT(GPSInfoUI, Component)

public:
    // `picture` is the map's, which it takes the place of.
    static GPSInfoUI& Add(engine::SceneObject& map, engine::Image& picture);

    void Init(const GPSInfoData& data);
    void UpdateCurrentTerrain(const std::string& name);
    // Counts down to what is left, or up when he has earned something.
    void UpdateCurrentCash(int deductAmount);
    int GetCurrentCash() const { return _currentCashAmount; } // at the end of that

    void Open() { SetOpen(true); }
    void Close() { SetOpen(false); }
    bool IsOpen() const { return _container->alpha > 0.0f; }

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Label> _from;
    engine::Ref<engine::Label> _destination;
    engine::Ref<engine::Label> _currentTerrainName;
    engine::Ref<ui::UpdateNumbersTextOverTime> _currentCash;
    engine::Ref<engine::Image> _map;
    engine::Ref<engine::Button> _infoButton;
    FIELDS(_container, _from, _destination, _currentTerrainName, _currentCash, _map, _infoButton)

private:
    void SetOpen(bool isOpen);

    int _currentCashAmount = 0;
};

} // namespace vehicle
