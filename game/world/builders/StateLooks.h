#pragma once
// StateLooks: how states differ in what is seen from the road: what shops are called, and how the ground is coloured.
// It is the data asset "World/StateLooks".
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
    engine::Color soil = engine::Color::White(); // what the colours of the ground are multiplied with
    engine::Color turf = engine::Color::White();
    engine::Color crops = engine::Color::White();
    std::string busStand;        // as it is written above one
    std::vector<ShopSign> signs; // as many as there are boards
    RECORD(StateLook, state, soil, turf, crops, busStand, signs)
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

// Takes the look of `state`: the signs at once, the colours of the ground by `share` of what is missing.
void ShowStateLook(StateID state, float share = 1.0f);

} // namespace world
