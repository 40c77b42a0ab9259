#include "game/people/passengers/PassengerNeeds.h"

#include "game/people/passengers/CommonPassengerAgent.h"
#include "game/vehicle/passengers/BusPassengerBridgeBase.h"

#include <algorithm>

namespace people {

using engine::Ref;

template <class Visit>
static void ForAllAboard(const vehicle::BusPassengerBridgeBase& bus, Visit visit) {
    for (const Ref<vehicle::IPassenger>& passenger : bus.GetPassengers()) {
        const auto agent = passenger.As<CommonPassengerAgent>();
        const Ref<NPCBaseElement> body = agent ? agent->GetCtx().TryGet<NPCBaseElement>() : nullptr;
        if (body) {
            visit(*agent, *body);
        }
    }
}

PassengerNeeds PassengerNeeds::Measure(const vehicle::BusPassengerBridgeBase& bus) {
    PassengerNeeds sum;
    int count = 0;
    int guests = 0;
    ForAllAboard(bus, [&](const CommonPassengerAgent& agent, const NPCBaseElement& body) {
        sum.hunger += std::min(body.hunger, 1.0f);
        ++count;
        if (agent.needToUseRestStop) {
            sum.restroom += std::min(agent.useRestroom, 1.0f);
            ++guests;
        }
    });
    constexpr int share = 4; // one in so many: a few who got in after the last rest keep quiet among the others
    const bool doManyWantStop = guests > 0 && guests * share >= count;
    return {sum.hunger / static_cast<float>(std::max(count, 1)),
            doManyWantStop ? sum.restroom / static_cast<float>(guests) : 0.0f};
}

void PassengerNeeds::ApplyTo(const vehicle::BusPassengerBridgeBase& bus) const {
    const PassengerNeeds now = Measure(bus);
    ForAllAboard(bus, [&](CommonPassengerAgent& agent, NPCBaseElement& body) {
        body.hunger = std::max(body.hunger + hunger - now.hunger, 0.0f);
        agent.useRestroom = std::max(agent.useRestroom + restroom - now.restroom, 0.0f);
    });
}

void PassengerNeeds::Satisfy(const vehicle::BusPassengerBridgeBase& bus) {
    ForAllAboard(bus,
                 [](CommonPassengerAgent& agent, NPCBaseElement& body) { body.hunger = agent.useRestroom = 0.0f; });
}

} // namespace people
