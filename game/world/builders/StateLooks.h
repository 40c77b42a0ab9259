#pragma once
// StateLooks: what shops are called in each state, and what its yards and vehicles bear, in its own script. It is the
// data asset "World/StateLooks".
//
// The first entry is shown where a state has none. All tiles take part at once: see StateBoards.h.

#include "engine/assets/DataAsset.h"
#include "engine/maths/Color.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <vector>

namespace world {

struct ShopSign {
    std::string name;
    std::string trade;
    engine::Color ground;
    engine::Color ink;
    RECORD(ShopSign, name, trade, ground, ink)
};

// In the state's own script: boards show them beside the English words.
struct StateWords {
    std::string fuel; // station
    std::string food; // at rest stops
    std::string toilets;
    std::string repair;
    std::string wash;
    std::string depot;
    std::string keepDistance; // on the backs of vehicles
    std::string plate;        // how their numbers begin
    RECORD(StateWords, fuel, food, toilets, repair, wash, depot, keepDistance, plate)
};

// A state that shares all else with another one.
struct StatePlate {
    StateID state = StateID::Default;
    std::string plate;
    RECORD(StatePlate, state, plate)
};

struct StateLook {
    std::vector<StateID> states;    // that write alike; the first entry has none
    std::vector<StatePlate> plates; // where these states number differently; empty after loading
    std::string busStand;           // as it is written above one
    StateWords words;
    std::vector<ShopSign> signs; // one for each board; in the same place each state has a shop of the same kind
    RECORD(StateLook, states, plates, busStand, words, signs)
};

class StateLooks : public engine::DataAsset {
    DATA_ASSET(StateLooks, DataAsset)

public:
    std::vector<StateLook> states;
    FIELDS(states)

    static const StateLooks& Get();

    // Where the state's entry stands; 0 for one that has none, which is logged once, and for Default.
    std::size_t Find(StateID state) const;
    const StateLook& GetLook(StateID state) const { return states[Find(state)]; }

protected:
    void WhenLoaded() override;

private:
    void SplitByPlates();
};

} // namespace world
