#pragma once
// RepairAreaUI: the screen of a repair bay: this very bus in an arc that says how it is, and what it costs to mend it.

#include "engine/core/Event.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

#include <memory>
#include <string>

namespace career {
class ICurrencyResolver;
}
namespace engine {
class AudioSource;
class Scene;
} // namespace engine

namespace facilities {

class BusPictureCapture;
struct BusConditionStatus;

GAME_ENUM(RepairState, int, NeedRepair, Repairing, Complete)

class RepairAreaUI : public engine::Component {
    COMPONENT(RepairAreaUI, Component)

public:
    static constexpr float repairSeconds = 2.0f;

    // On a canvas of its own, hidden.
    static RepairAreaUI& Add(engine::Scene& scene);

    // An empty id is a lent bus. False when there is nothing to mend.
    bool Open(const std::string& uniqueID, career::ICurrencyResolver& wallet, engine::SceneObject& bus);
    void Close(); // not while it is being mended
    bool IsOpen() const { return _isOpen; }
    RepairState GetState() const { return _state; }

    engine::Event<> OnClosed;

    // --- What it is built of ---

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Image> _statusBackground;
    engine::Ref<engine::Label> _statusText;
    engine::Ref<engine::Image> _conditionBackground; // a glow behind the bus
    engine::Ref<engine::Image> _conditionArc;
    engine::Ref<engine::Image> _busImage;
    engine::Ref<engine::Label> _conditionText;
    engine::Ref<engine::Image> _conditionLabelBackground;
    engine::Ref<engine::Label> _conditionLabel;
    engine::Ref<engine::Label> _footerText;
    engine::Ref<engine::SceneObject> _gearContainer;
    engine::Ref<engine::SceneObject> _buttonsContainer;
    engine::Ref<engine::Button> _payButton;
    engine::Ref<engine::Label> _priceText;
    engine::Ref<engine::Button> _adButton;
    engine::Ref<engine::Button> _closeButton;
    engine::Ref<engine::Button> _takeBusButton;
    engine::Ref<engine::Label> _cash; // what the player has
    engine::Ref<engine::AudioSource> _repairAudio;
    FIELDS(_container, _statusBackground, _statusText, _conditionBackground, _conditionArc, _busImage, _conditionText,
           _conditionLabelBackground, _conditionLabel, _footerText, _gearContainer, _buttonsContainer, _payButton,
           _priceText, _adButton, _closeButton, _takeBusButton, _cash, _repairAudio)

    // For its buttons.
    void OnPayPressed();
    void OnAdPressed();

private:
    void EachFrame();
    void ShowNeedRepair(const BusConditionStatus& status);
    void ShowCondition(float condition, float capacity);
    void ShowCash();
    void SetState(RepairState state);
    engine::Routine Repair(float from, float capacity);

    std::string _uniqueID;
    career::ICurrencyResolver* _currencyResolver = nullptr;
    std::unique_ptr<BusPictureCapture> _busCapture;
    RepairState _state = RepairState::NeedRepair;
    bool _isOpen = false;
    bool _isBlinking = false; // the bus is in a bad way
};

} // namespace facilities
