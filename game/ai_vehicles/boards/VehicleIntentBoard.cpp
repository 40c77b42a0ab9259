#include "game/ai_vehicles/boards/VehicleIntentBoard.h"

namespace ai_vehicles {

void VehicleIntentBoard::Publish(VehicleId id, const VehicleIntent& intent) {
    if (id == VehicleId::None) {
        return;
    }
    const auto [place, isNew] = _places.try_emplace(id, _intents.size());
    if (isNew) {
        _intents.push_back(intent);
        _ids.push_back(id);
    } else {
        _intents[place->second] = intent;
    }
}

bool VehicleIntentBoard::TryGetIntent(VehicleId id, VehicleIntent& intent) {
    const auto place = _places.find(id);
    intent = place == _places.end() ? VehicleIntent{} : _intents[place->second];
    return place != _places.end();
}

void VehicleIntentBoard::Remove(VehicleId id) {
    const auto found = _places.find(id);
    if (found == _places.end()) {
        return;
    }
    const std::size_t place = found->second;
    _intents[place] = _intents.back();
    _ids[place] = _ids.back();
    _places[_ids[place]] = place;
    _places.erase(id);
    _intents.pop_back();
    _ids.pop_back();
}

void VehicleIntentBoard::ResetStatics() {
    _intents.clear();
    _ids.clear();
    _places.clear();
}

} // namespace ai_vehicles
