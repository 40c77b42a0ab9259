#pragma once
// Greetings: what opens by itself in the menu: a finished task, today's gift, the job board after a ride. One thing at
// a time, the most important first, and the next one when the player is back on the home screen: as soon as that has
// opened, so that he isn't called away from what he does there.
//
//   Greetings::Add({.name = "daily reward", .order = 20, .isDue = &DailyRewardSaveData::CanClaim, .open = &OpenGifts});
//
// Each opens at most once while the menu stands, and none over a pop-up or another screen.

#include <string_view>

namespace gameflow {

struct Greeting {
    const char* name;
    int order = 0;             // the lowest one that is due comes first
    bool isReminder = false;   // at most one of these a visit
    bool (*isDue)() = nullptr; // asked while the home screen is open
    void (*open)() = nullptr;
};

class Greetings {
public:
    static void Add(const Greeting& greeting); // at the start; a name that is known replaces the old one

    static void Remove(std::string_view name);
    static void RemoveAll(); // a robot player doesn't stop for gifts

    // For the home screen.
    static void BeginVisit(); // the menu has been built
    static bool OpenNext();
};

} // namespace gameflow
