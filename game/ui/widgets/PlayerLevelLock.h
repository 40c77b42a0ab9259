#pragma once
// What is locked until the player, or the headquarters, has reached a level.
//
//   lock.Initialize(engine);            // a catalogue entry that says from which level on it can be bought
//   lock.Initialize(3);                 // or a level of the headquarters

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

#include <functional>
#include <memory>
#include <string>

namespace career {
struct ExpAddEventData;
}

namespace ui {

// The levels that are reached. The folder that keeps them says at the start how to ask.
struct ReachedLevels {
    static inline std::function<int()> askPlayer = [] { return 1; };
    static inline std::function<int()> askHeadquarters = [] { return 1; };
};

// What can be locked.
class IRequiredPlayerLevel {
public:
    virtual ~IRequiredPlayerLevel() = default;
    virtual int GetRequiredLevel() const = 0;
};

// An object that knows a level to compare with.
class IPlayerLevelResolver {
public:
    virtual ~IPlayerLevelResolver() = default;
    virtual int GetPlayerLevel() const = 0;
};

// Lies over a card and shows the level that is missing.
class PlayerLevelLockUI : public engine::Component {
    COMPONENT(PlayerLevelLockUI, Component)

public:
    void Initialize(const IRequiredPlayerLevel& required);
    void Initialize(const IRequiredPlayerLevel& required, const IPlayerLevelResolver& resolver);
    void Initialize(int requiredHeadquartersLevel);
    void Hide();

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Label> _levelText; // may be none
    std::string _prefix;                   // stands before the level
    FIELDS(_container, _levelText, _prefix)

private:
    void Compare(int level, int requiredLevel);
};

// Tells other objects of its scene whether the player has reached a level.
class PlayerLevelLockEvent : public engine::Component {
    COMPONENT(PlayerLevelLockEvent, Component)

public:
    int _requiredLevel = 0;
    engine::Event<bool> _event;
    FIELDS(_requiredLevel, _event)

    // For the channels of these names.
    void OnGameLoaded();
    void OnLevelUp(std::shared_ptr<career::ExpAddEventData> added);
};

} // namespace ui
