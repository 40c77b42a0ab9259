#include "game/gameflow/ride/DetourGoal.h"

#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourPlaces.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PumpVisit.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/ui/messages/Toast.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace gameflow {

static constexpr float nearby = 200.0f; // metres

void DetourGoal::Set(DetourType kind) {
    _kind = kind;
    _place.reset();
    _missed.reset();
}

// The way counts: a station across the median is out of reach, and one that was passed, too.
std::optional<Vector3> DetourGoal::Find() {
    if (_kind == DetourType::None || !GetRide().bus->TruckTransform) {
        return {};
    }
    const std::vector<Vector3> places = _places.Get(_kind);
    if (std::ranges::count(places, _place) == 0) {
        _place.reset(); // its tile has gone
    }
    if (_place && (GetRide().gps->MeasureWay(*_place) < infinity || !_places.ArePassed({*_place}))) {
        return _place;
    }
    const bool isMissed = _place.has_value();
    if (isMissed) {
        _missed = {_kind, *_place, GetRide().bus->TruckTransform->GetPosition()};
    }
    const float way = ChooseNearest(places);
    if (isMissed && way > nearby && IsStation() && _places.IsAnyLeft(_kind)) { // nearer, it is another pump there
        ui::ShowToast("You are past the entry: your way leads to the next one.");
    }
    if (_place) {
        Prepare();
    }
    return _place;
}

// Metres to it.
float DetourGoal::ChooseNearest(const std::vector<Vector3>& places) {
    float least = infinity;
    _place.reset();
    for (const Vector3 place : places) {
        if (const float way = GetRide().gps->MeasureWay(place); way < least) {
            least = way;
            _place = place;
        }
    }
    return least;
}

void DetourGoal::Prepare() {
    if (_kind == DetourType::RestStop) {
        GetRide().rest->Expect(*_place);
    } else if (_kind == DetourType::FuelStation) {
        _place = _pump.FindUseful(*_place);
    }
}

std::optional<Vector3> DetourGoal::Update() {
    if (const std::optional<Vector3> before = _place; Find() != before) {
        GetRide().gps->RefreshDestinationAndExtendRoute();
    }
    return _place;
}

void DetourGoal::ChoosePumpAgain() {
    if (_place) {
        _place = _pump.FindUseful(*_place);
        GetRide().gps->RefreshDestinationAndExtendRoute();
    }
}

// --- The one that he has missed ---

// He hasn't driven on: also where a tow truck has set him down far behind it.
bool DetourGoal::CanGoBack() const {
    return _missed && Distance(_missed->from, GetRide().bus->TruckTransform->GetPosition()) < nearby;
}

bool DetourGoal::PutBusBack() {
    CheckPointSystem& checkPoints = *GetRide().checkPoints;
    if (!CanGoBack()) {
        checkPoints.RepositionToLastCheckpoint();
        return false;
    }
    const Missed missed = *_missed;
    GetRide().destination->DestinationPosition = missed.place;
    const bool isFarAway = Distance(missed.place, GetRide().bus->TruckTransform->GetPosition()) > nearby;
    isFarAway ? checkPoints.RepositionNear(missed.place) : checkPoints.RepositionToLastCheckpoint();
    _missed.reset();
    if (missed.kind != _kind) {
        return true;
    }
    _place = missed.place;
    if (_kind == DetourType::RestStop) {
        GetRide().rest->Expect(missed.place); // it has been waiting for him at the next one since
    }
    GetRide().gps->RefreshDestinationAndExtendRoute();
    return false;
}

void DetourGoal::GiveUpRestStop() {
    const std::optional<Missed> missed = _missed;
    GetRide().rest->GiveUp(missed && missed->kind == DetourType::RestStop && CanGoBack());
    _missed = missed; // though he is led elsewhere now
}

} // namespace gameflow
