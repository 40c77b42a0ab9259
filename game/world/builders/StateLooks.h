#pragma once
// StateLooks: what shops are called in each state, in its own script. It is the data asset "World/StateLooks".
//
// The first entry, of the state Default, is shown where a state has none. All tiles take part at once: the look follows
// the bus and changes between towns, where no shop is near enough to be read.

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

struct StateLook {
    StateID state = StateID::Default;
    std::string busStand;        // as it is written above one
    std::vector<ShopSign> signs; // as many as there are boards
    RECORD(StateLook, state, busStand, signs)
};

class StateLooks : public engine::DataAsset {
    DATA_ASSET(StateLooks, DataAsset)

public:
    std::vector<StateLook> states;
    FIELDS(states)

    static const StateLooks& Get();

    // Where the state's entry stands; 0 for one that has none, which is logged once.
    std::size_t Find(StateID state) const;

protected:
    void WhenLoaded() override;
};

// Puts the signs of `state` above all shops.
void ShowStateSigns(StateID state);

} // namespace world
