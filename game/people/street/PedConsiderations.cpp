// What speaks for and against the actions of pedestrians: each consideration reads one thing that somebody knows, as a
// value of 0..1. The table of actions names them.

#include "engine/maths/Maths.h"
#include "game/foundation/ai/Consideration.h"
#include "game/people/street/PedBlackboard.h"
#include "game/people/street/PedElements.h"

namespace people {

using engine::Clamp01;
using foundation::AIContext;
using foundation::Consideration;

namespace {

// Nothing speaks for an action of somebody who lacks the element.
template <class Element, class Read>
float ReadElement(const AIContext& context, Read&& read) {
    // An element that is missing gives 0, the same as one that speaks against the action. The cast
    // turns a yes or no into 1 or 0 and leaves other numbers as they are. Nothing is clamped here,
    // so a value has to lie within 0..1 by itself: `1 - his.Energy` does because
    // PedestrianNeedsElement keeps energy in that range, and others bring their own Clamp01.
    const engine::Ref<Element> element = context.TryGet<Element>();
    return element ? static_cast<float>(read(*element)) : 0.0f;
}

} // namespace

// `value` is pasted into a lambda in which `his` is the element, read-only, so it has to be a
// single expression written in terms of `his`. Commas are fine within its parentheses, but a bare
// one would split it into two macro arguments. With a hunger of 0.4, HungerCons gives 0.4. The
// variant with a limit also captures `this`, so that the expression can name the limit: at the
// usual threshold of 0.5, HighStressCons gives 0 for a stress of 0.4 and 0.5 for one of 0.75, as
// (0.75 - 0.5) / (1 - 0.5) is 0.5.
#define PED_CONSIDERATION(Name, Element, value)                                                                        \
    class Name : public Consideration {                                                                                \
        DATA_ASSET(Name, Consideration)                                                                                \
                                                                                                                       \
    public:                                                                                                            \
        float Evaluate(const AIContext& context) const override {                                                      \
            return ReadElement<Element>(context, [](const Element& his) { return value; });                            \
        }                                                                                                              \
    };                                                                                                                 \
    DATA_ASSET_CODE(Name)

// The same with a number that the table may change.
#define PED_LIMIT_CONSIDERATION(Name, Element, Type, limit, usual, value)                                              \
    class Name : public Consideration {                                                                                \
        DATA_ASSET(Name, Consideration)                                                                                \
                                                                                                                       \
    public:                                                                                                            \
        Type limit = usual;                                                                                            \
        FIELDS(limit)                                                                                                  \
                                                                                                                       \
        float Evaluate(const AIContext& context) const override {                                                      \
            return ReadElement<Element>(context, [this](const Element& his) { return value; });                        \
        }                                                                                                              \
    };                                                                                                                 \
    DATA_ASSET_CODE(Name)

// --- Where he is in what he does ---

PED_CONSIDERATION(HasReachedDestinationCons, PedestrianContextElement, his.DestinationReached)
PED_CONSIDERATION(IsIdlingCons, PedestrianContextElement, his.State == PedState::Idle)
PED_LIMIT_CONSIDERATION(IdleTimeCons, PedestrianContextElement, float, maxIdleTime, 15.0f,
                        Clamp01(his.IdleTimer / maxIdleTime))

class IsBlockingSomeoneCons : public Consideration {
    // Written out by hand because TryGetRequest needs a variable to fill, while the macros above
    // take a mere expression. It has to keep the same parts as they do: DATA_ASSET here, and
    // DATA_ASSET_CODE after the class.
    DATA_ASSET(IsBlockingSomeoneCons, Consideration)

public:
    // Looks up the request under his MoverId, so whoever is held up has to post it under that same
    // id. Where and when he was asked is thrown away, as the yes or no is enough here. Although
    // const, this isn't a mere reading: TryGetRequest drops a request that is older than 3
    // seconds. One made 2 seconds ago gives 1, one made 4 seconds ago gives 0 and is gone from the
    // board. An id of 0 gives 0, since RequestYield takes no request for it.
    float Evaluate(const AIContext& context) const override {
        return ReadElement<PedestrianContextElement>(context, [](const PedestrianContextElement& his) {
            PedYieldRequest request;
            return PedBlackboard::TryGetRequest(his.GetMoverId(), request);
        });
    }
};
// The table goes by the names of these classes, so renaming one means changing the table as well.
DATA_ASSET_CODE(IsBlockingSomeoneCons)

// --- How he feels ---

PED_CONSIDERATION(HungerCons, PedestrianNeedsElement, his.Hunger)
PED_CONSIDERATION(ThirstCons, PedestrianNeedsElement, his.Thirst)
PED_CONSIDERATION(LowEnergyCons, PedestrianNeedsElement, 1 - his.Energy)
PED_CONSIDERATION(LowHealthCons, PedestrianNeedsElement, 1 - his.Health)
PED_CONSIDERATION(HasCigaretteCons, PedestrianNeedsElement, his.HasCigarette)
PED_CONSIDERATION(HasMedkitCons, PedestrianNeedsElement, his.HasMedkit)
PED_LIMIT_CONSIDERATION(CriticalEnergyCons, PedestrianNeedsElement, float, criticalThreshold, 0.1f,
                        his.Energy < criticalThreshold)
// Slight stress counts for nothing: else all of a new crowd would go and relieve it at once.
PED_LIMIT_CONSIDERATION(HighStressCons, PedestrianNeedsElement, float, threshold, 0.5f,
                        threshold >= 1 ? 0.0f : Clamp01((his.Stress - threshold) / (1 - threshold)))

// --- What is around him ---

PED_CONSIDERATION(CanFightCons, PedestrianThreatElement, his.CanFight)
PED_CONSIDERATION(HidingSpotAvailableCons, PedestrianThreatElement, his.HidingSpotWaypointId >= 0)
PED_CONSIDERATION(IsInConversationCons, PedestrianThreatElement, his.IsInConversation)
PED_CONSIDERATION(IsOnDutyCons, PedestrianThreatElement, his.IsOnDuty)
PED_CONSIDERATION(IsPlayerNearbyCons, PedestrianThreatElement, his.IsPlayerNearby)
PED_CONSIDERATION(NearbyBenchCons, PedestrianThreatElement, his.NearbyBenchExists())
PED_CONSIDERATION(NearbyInterestCons, PedestrianThreatElement, his.NearbyInterestingObject)
PED_CONSIDERATION(NearbyNPCCons, PedestrianThreatElement, his.HasNearbyNPC)
PED_CONSIDERATION(NearbyShopCons, PedestrianThreatElement, his.NearbyShopExists())
PED_CONSIDERATION(NearbyWallCons, PedestrianThreatElement, his.NearbyWallExists())
PED_CONSIDERATION(SocialUrgeCons, PedestrianThreatElement, his.SocialUrge)
PED_CONSIDERATION(SuspiciousActivityCons, PedestrianThreatElement, his.alertState >= AlertState::Suspicious)
PED_CONSIDERATION(ThreatLevelCons, PedestrianThreatElement, his.ThreatLevel)
PED_LIMIT_CONSIDERATION(IsNotThreatenedCons, PedestrianThreatElement, float, safeThreshold, 0.2f,
                        his.ThreatLevel < safeThreshold)
PED_LIMIT_CONSIDERATION(ThreatAboveThresholdCons, PedestrianThreatElement, float, threshold, 0.5f,
                        his.ThreatLevel >= threshold)
PED_LIMIT_CONSIDERATION(JobTypeCons, PedestrianThreatElement, PedJobType, requiredJobType, PedJobType::None,
                        his.JobType == requiredJobType)

} // namespace people
