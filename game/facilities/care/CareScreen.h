#pragma once
// CareScreen: what the screens of workshops and wash bays have in common: this very bus in an arc that says how it is,
// what the work costs, how it goes, and the way back to the road. A kind of its own says what it sees and does the
// work.

#include "engine/core/Event.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/facilities/care/BusPictureCapture.h"
#include "game/ui/buttons/FirstLook.h"

#include <array>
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

GAME_ENUM(CareState, int, Needed, Working, Complete)

class CareScreen : public engine::Component {
    COMPONENT(CareScreen, Component)

public:
    void Close(); // while the work goes on only if it may end early
    bool IsOpen() const { return _isOpen; }
    CareState GetState() const { return _state; }

    engine::Event<> OnClosed;

    // --- What it is built of ---

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Image> _statusBackground;
    engine::Ref<engine::Label> _statusText;
    engine::Ref<engine::SceneObject> _ground; // behind the bus
    engine::Ref<engine::Image> _glow;
    engine::Ref<engine::Image> _arc;
    engine::Ref<engine::Image> _busImage;
    engine::Ref<engine::Label> _amount;
    engine::Ref<engine::Image> _levelBox;
    engine::Ref<engine::Label> _level;
    engine::Ref<engine::Label> _footerText;
    engine::Ref<engine::SceneObject> _gearContainer;
    engine::Ref<engine::SceneObject> _buttonsContainer;
    engine::Ref<engine::Button> _payButton;
    engine::Ref<engine::Button> _adButton;
    engine::Ref<engine::Button> _closeButton;
    engine::Ref<engine::Button> _takeBusButton;
    engine::Ref<engine::Label> _cash; // what the player has
    FIELDS(_container, _statusBackground, _statusText, _ground, _glow, _arc, _busImage, _amount, _levelBox, _level,
           _footerText, _gearContainer, _buttonsContainer, _payButton, _adButton, _closeButton, _takeBusButton, _cash)

    // For its buttons.
    void TakeBus();
    virtual void OnPayPressed() = 0;
    virtual void OnAdPressed() = 0;

protected:
    struct Heading {
        const char* text;
        engine::Color bar;
        engine::Color ink;
        const char* note; // below the bus
    };
    using Headings = std::array<Heading, 3>; // by state

    // On a canvas of its own, hidden.
    template <class T>
    static T& AddTo(engine::Scene& scene, const char* name) {
        T& screen = AddCanvas(scene, name).template AddComponent<T>();
        screen.BuildLook();
        return screen;
    }

    // How the bus is, from 0 to 1, and in words.
    struct Level {
        float share = 0.0f;
        engine::Color color;
        std::string amount;
        const char* name = "";
    };

    virtual const Headings& GetHeadings() const = 0;
    virtual void ShowProgress(float share) = 0; // of the work

    void Open(const std::string& uniqueID, career::ICurrencyResolver& wallet, engine::SceneObject& bus);
    void ShowOffer(int cash, bool hasAd); // no button without a price
    void ShowLevel(const Level& level);
    virtual void SetState(CareState state);
    virtual void HandleDeclined() {}                   // closed without having bought anything
    virtual bool MayEndEarly() const { return false; } // the player may take his bus while the work is shown
    void RecaptureBusPicture();                        // as the bus looks now
    // Shows what was paid for.
    engine::Routine Work(float seconds, engine::Ref<engine::AudioSource> sound);
    virtual void EachFrame();

    std::string _uniqueID;
    career::ICurrencyResolver* _currencyResolver = nullptr;
    bool _isBlinking = false; // the bus is in a bad way

private:
    static engine::SceneObject& AddCanvas(engine::Scene& scene, const char* name);
    void BuildLook();
    void ShowCash();
    bool IsBusHeld() const { return _state == CareState::Working && !MayEndEarly(); }

    std::unique_ptr<BusPictureCapture> _busCapture;
    engine::Ref<engine::SceneObject> _bus;
    CareState _state = CareState::Needed;
    ui::FirstLook _stateLook; // at the button that stands where the price was
    bool _isOpen = false;
};

} // namespace facilities
