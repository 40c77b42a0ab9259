#pragma once
// Fares: what a contract brings in a certain bus, at each price of its tickets. Cards, ticket, confirmation and ride
// all ask here, so that what arrives is what was shown.
//
//   const Fares fares(job, busID);
//   pay = fares.Get().left; // at the best price

#include "game/jobs/economy/TripEarningsCalculator.h"

#include <string>

namespace jobs {

struct JobLevelData;

// All but the seats is cash. What is left is the sum of the rest.
struct Fare {
    int ticketPrice = 0;
    int passengers = 1;
    SeatBuckets seats;
    int tickets = 0;
    int diesel = 0;      // below 0
    int way = 0;         // what the contract adds for a long way, or keeps for a short one
    int demand = 0;      // the same for the demand there
    int offices = 0;     // what a large office at one of its ends brings more
    int forAd = 0;       // for having watched an advertisement
    int lendersPart = 0; // below 0: a rented bus earns mostly for its owner
    int left = 0;        // never below 0
};

class Fares {
public:
    // Of the pay. A lent bus is there to try one: it never earns the price of the first own one in a single ride.
    static constexpr float lendersShare = 0.75f;

    // In the player's own bus, or in the one that he rents when the id is empty.
    Fares(const JobLevelData& job, const std::string& busID);

    int GetLowestPrice() const { return _market ? _market->classMinPrice : 0; }
    int GetHighestPrice() const { return _market ? _market->GetAdjustedMaxPrice() : 0; }
    int GetBestPrice() const { return _bestPrice; }
    // 0 is the best price.
    Fare Get(int ticketPrice = 0) const;

private:
    std::optional<TripMarket> _market; // none without a bus: then the job pays what it promises
    int _bestPrice = 0;
    bool _isRented = false;
    float _promised = 0.0f; // what the plainest bus of the class gets at its best price
    float _forAd = 0.0f;
    float _officeBoost = 0.0f; // a share more
    int _usualNet = 0;         // what such a bus earns there
};

} // namespace jobs
