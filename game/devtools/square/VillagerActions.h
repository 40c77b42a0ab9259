#pragma once
// What the people of the square can do: stroll, go somewhere for a need, talk to whoever is near.

#include "engine/maths/Color.h"
#include "game/devtools/square/Needs.h"
#include "game/devtools/square/Villager.h"
#include "game/foundation/ai/IAIAction.h"

namespace devtools {

class VillagerAction : public engine::Component, public foundation::IAIAction {
    COMPONENT(VillagerAction, Component)

public:
    engine::Ref<foundation::UtilityActionDefinition> definition;
    Need need = Need::None; // that it sees to
    engine::Color clothes;

    FIELDS(definition, need, clothes)

    bool IsEnabled() const override { return Component::IsEnabled(); }
    engine::Ref<foundation::UtilityActionDefinition> GetActionDefinition() const override { return definition; }
    void Initialize(foundation::AIContext& context) override;
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

protected:
    // Sets out; false when there is nowhere to go.
    virtual bool SetOut(foundation::AIContext& context) = 0;

    Villager& GetVillager() const { return *_villager; }

private:
    engine::Ref<Villager> _villager;
    engine::Ref<Needs> _needs;
};

// To anywhere on the square.
class Stroll : public VillagerAction {
    COMPONENT(Stroll, VillagerAction)

public:
    engine::Vector2 squareSize; // metres

    FIELDS(squareSize)

protected:
    bool SetOut(foundation::AIContext& context) override;
};

// To one of the places where it is done.
class Errand : public VillagerAction {
    COMPONENT(Errand, VillagerAction)

public:
    std::vector<engine::Vector3> places;

    FIELDS(places)

protected:
    bool SetOut(foundation::AIContext& context) override;
};

// To the nearest other one.
class Chat : public VillagerAction {
    COMPONENT(Chat, VillagerAction)

protected:
    bool SetOut(foundation::AIContext& context) override;
};

} // namespace devtools
