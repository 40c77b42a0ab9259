/*
 * Answers questions about one job record: whether its values can be real, how long the ride takes,
 * which bus it allows and how many people wait. The passenger count is derived from the id and the
 * bus each time it is asked for, so it changes when either of them does. GetPlainName stands apart
 * and turns an enumerator's name into words.
 */
#include "game/jobs/records/JobLevelData.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/maths/Maths.h"
#include "game/foundation/helpers/MinutesText.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/generation/RideForecast.h"

#include <algorithm>
#include <cmath>

using engine::Format;
using engine::ToText;

namespace jobs {

// The forecast is in seconds and is rounded to whole minutes: 200 seconds give 3.33 and so 3.
std::string JobLevelData::GetTimeInMinutes() const {
    return foundation::ToMinutesText(engine::RoundToInt(ForecastRide(*this) / 60.0f));
}

// Rejects a record if a single value is out of bounds. A reward that isn't a number fails its
// comparisons, while duration and distance have no upper limit and so need the isfinite test. A
// missing weatherAndTime is fine.
bool JobLevelData::IsPossible() const {
    constexpr float highestReward = 1e7f; // cash that no ride comes near to
    constexpr int mostTiles = 100;
    // A number that belongs to no enumerator has no text, which is how a bad enum value shows
    // itself.
    const auto isKnown = [](auto value) { return !ToText(value).empty(); };
    return !id.empty() && sourceID != world::TerrainID::None && destinationID != world::TerrainID::None &&
           sourceID != destinationID && isKnown(sourceID) && isKnown(destinationID) && isKnown(sourceFactoryID) &&
           isKnown(destinationFactoryID) && isKnown(jobType) && isKnown(quickJobTruck) && isKnown(distanceType) &&
           noOfTerrains >= 1 && noOfTerrains <= mostTiles && xpCount >= 0 && reward >= 0.0f &&
           reward <= highestReward && std::isfinite(durationInSeconds) && std::isfinite(distanceInMeters) &&
           (!weatherAndTime || weatherAndTime->IsPossible());
}

// Sorts the job's own list in place and takes the last, so the call changes the order of
// vehicleType. An empty list gives None.
garage::BusType JobLevelData::GetAllowedTruckType() {
    std::ranges::sort(vehicleType);
    return vehicleType.empty() ? garage::BusType::None : vehicleType.back();
}

// The random generator is seeded from the id, so a job gives the same number each time. 50 seats
// give 20 to 45 people, and a bus with unknown seats gets the minimum of 4, as does one so small
// that its share is lower.
int JobLevelData::GetPassengerCount() const {
    constexpr int fewest = 4;
    const garage::VehicleSeatsSO* seats = nullptr;
    if (!garage::GarageInfo::Get().vehicleSeatsInfo->TryGetVehicleSeatsSO(quickJobTruck, seats)) {
        return fewest;
    }
    engine::Random random(static_cast<std::uint32_t>(weather::RideEnvironmentPlan::BuildSeed(id)));
    const int count = engine::RoundToInt(static_cast<float>(seats->GetTotalSeats()) * random.Range(0.4f, 0.9f));
    return std::max(count, fewest);
}

std::string JobLevelData::ToString() const {
    // Finds the same bus as GetAllowedTruckType, but without sorting, since this method is const.
    const garage::BusType allowed =
        vehicleType.empty() ? garage::BusType::None : *std::ranges::max_element(vehicleType);
    return Format("SourceID :  {0}\ndestinationID : {1}\nnoOfTerrains: {2}\njobState : {3}\nDistanceInMeters :{4}\n"
                  "Cash reward : {5:0}\nAllowedTruckType :{6}\n",
                  ToText(sourceID), ToText(destinationID), noOfTerrains, ToText(jobState), distanceInMeters, reward,
                  ToText(allowed));
}

// Puts a space before each new word: "VeryLong" becomes "Very Long", and "Rest_Stop" becomes "Rest
// Stop".
std::string GetPlainName(std::string_view enumerator) {
    constexpr std::size_t shortestWord = 3; // WiFi is one
    const auto isUpper = [](char c) { return c >= 'A' && c <= 'Z'; };
    const auto isLower = [](char c) { return c >= 'a' && c <= 'z'; };
    std::string name;
    std::size_t word = 0; // letters of it so far
    for (std::size_t i = 0; i < enumerator.size(); ++i) {
        const char letter = enumerator[i];
        // A capital after a small letter begins a word if the current one has 3 letters or more,
        // so "WiFi" stays whole, but "WiFiZone" gives "WiFi Zone". A capital after a capital does
        // so if a small letter follows: "USACity" splits before the C.
        const bool beginsWord =
            i > 0 && isUpper(letter) &&
            ((isLower(enumerator[i - 1]) && word >= shortestWord) ||
             (isUpper(enumerator[i - 1]) && i + 1 < enumerator.size() && isLower(enumerator[i + 1])));
        if (beginsWord) {
            name += ' ';
        }
        name += letter == '_' ? ' ' : letter;
        // An underscore resets the count to 0, and a letter that begins a word is already its
        // first, hence 1.
        word = letter == '_' ? 0 : beginsWord ? 1 : word + 1;
    }
    return name;
}

} // namespace jobs
