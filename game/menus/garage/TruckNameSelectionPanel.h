#pragma once
// TruckNameSelectionPanel: a new bus is celebrated and gets its name: a paper with its picture in the place of what the
// screen shows of a bus.
//
//   _naming->OnTruckNameSelected.Add(this, ...);
//   _naming->Open(bus.uniqueID);
//   _naming->StartCardAnimation();

#include "engine/core/Event.h"
#include "engine/ui/Controls.h"
#include "engine/ui/InputField.h"
#include "game/ui/buttons/FirstLook.h"

#include <string>

namespace menus {

inline constexpr int longestBusName = 24; // letters

// What the player wishes to call his bus, without what other screens would take for a tag. An empty name or a rude one
// changes nothing, and is told. Whether it has the name now.
bool NameBus(const std::string& uniqueID, const std::string& name);

class TruckNameSelectionPanel : public engine::Component {
    COMPONENT(TruckNameSelectionPanel, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static TruckNameSelectionPanel& Add(engine::SceneObject& root);

    void Open(const std::string& uniqueID);
    void StartCardAnimation(); // the bus has come
    void Close();

    engine::Event<> OnTruckNameSelected;

    Ref<engine::Image> _truckIcon;
    Ref<engine::InputField> _truckNameInputField;
    Ref<engine::Label> _chasisName;
    Ref<engine::Label> _engineName;
    Ref<engine::Button> _confirmButton;
    Ref<engine::SceneObject> _confettiParticles;
    FIELDS(_truckIcon, _truckNameInputField, _chasisName, _engineName, _confirmButton, _confettiParticles)

private:
    void WhenCreated();
    void SetTruckName();

    std::string _uniqueID;
    ui::FirstLook _look; // a hasty tap doesn't confirm
};

} // namespace menus
