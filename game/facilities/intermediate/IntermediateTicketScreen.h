#pragma once
// IntermediateTicketScreen: somebody stands at the door of the bus and wants to come along. The player asks for the
// usual fare or for a higher one, which few pay: the card says so before, and what it has cost him after. What he has
// earned at the stop counts as extra income of the ride once nobody waits there any more. He may put the card aside:
// they go on waiting until he takes it up again or drives off.

#include "engine/core/Event.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "game/ui/painting/Portraits.h"

#include <string>
#include <vector>

namespace engine {
class Scene;
}

namespace people {
class CommonPassengerAgent;
}

namespace facilities {

class IntermediateTicketScreen : public engine::Component {
    COMPONENT(IntermediateTicketScreen, Component)

public:
    // For a scene that is being built.
    static IntermediateTicketScreen& Add(engine::Scene& scene);

    // Once a stop.
    void Initialize(int ticketPrice, int aboard, int seats);
    void HandleOnPassengerUpdated(int aboard);
    void AwaitFirst(int waiting); // the door opens, and nobody is there yet
    void Open(engine::Ref<people::CommonPassengerAgent> passenger, int waiting);
    void Close();
    bool IsOpen() const { return _isOpen; }
    bool IsFolded() const { return _isFolded; } // put aside, and still open

    engine::Event<bool> OnFolded;   // the card was put aside, or is taken up again
    engine::Event<int> OnSoldToAll; // to so many, who all waited

    int _minMaxPercent = 30; // that the higher fare is dearer
    engine::Ref<engine::CanvasGroup> _canvasGroup;
    engine::Ref<engine::Label> _remainingPassengersTxt;
    engine::Ref<engine::Label> _statusText;
    engine::Ref<engine::Button> _usualFare;
    engine::Ref<engine::Button> _higherFare;
    engine::Ref<engine::Button> _fareForAll;
    engine::Ref<engine::Label> _currentPassengersTxt; // aboard, of all seats
    engine::Ref<engine::Label> _passengerDialogueTxt;
    engine::Ref<engine::Label> _refusedTxt;          // how many wouldn't pay the higher fare, and what that cost
    engine::Ref<engine::SceneObject> _passengerIcon; // holds his face
    engine::Ref<engine::Button> _skipBtn;
    engine::Ref<engine::CanvasGroup> _skipBtnCanvas;
    engine::Ref<engine::CanvasGroup> _foldedContainer; // the button that brings the card back
    std::vector<std::string> _neutralDialogues;        // to the usual fare
    std::vector<std::string> _negativeDialogues;       // to the higher one
    FIELDS(_minMaxPercent, _canvasGroup, _remainingPassengersTxt, _statusText, _usualFare, _higherFare, _fareForAll,
           _currentPassengersTxt, _passengerDialogueTxt, _refusedTxt, _passengerIcon, _skipBtn, _skipBtnCanvas,
           _foldedContainer, _neutralDialogues, _negativeDialogues)

    // For its buttons.
    void OnTicketCardClicked(bool isHigher);
    void SellToAll(); // for the usual fare, which everybody pays
    void SkipAllPassengers();
    void Fold() { SetFolded(true); }
    void Unfold() { SetFolded(false); }

private:
    void SetFolded(bool isFolded);
    void ShowWaiting(int waiting);
    void ShowCard();
    void ShowRefused(int count);
    int GetFare(bool isHigher) const;
    void ShowFace(ui::Mood mood);
    void AwaitAnswer(bool isAwaited);
    void SetExtraIncome();
    engine::Routine Decide(bool isAccepted);

    engine::Ref<people::CommonPassengerAgent> _currentPassenger;
    std::size_t _face = 0;
    int _ticketPrice = 0;
    int _totalSeats = 0;
    int _remainingPassengersCount = 0;
    int _refused = 0; // the higher fare, at this stop
    int _incomeFromIntermediatePassengers = 0;
    bool _isOpen = false;
    bool _isFolded = false;
    bool _isAnswerAwaited = false; // from the player, by somebody at the door
};

} // namespace facilities
