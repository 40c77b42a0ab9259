#pragma once
// DesktopNotices: messages that the desktop shows beside whatever the player does there, now or later, also while the
// game is hidden and stands still. Without a desktop that shows any, nothing happens.
//
//   const int id = DesktopNotices::Schedule({.title = "Kavya is back", .text = "Collect what she earned."}, 3600.0);

#include <string>
#include <vector>

namespace engine {

struct DesktopNotice {
    std::string title = {};
    std::string text = {}; // shown as it is: no markup

    bool operator==(const DesktopNotice&) const = default;
};

class DesktopNotices {
public:
    // Real seconds from now. Returns its number, above 0.
    static int Schedule(DesktopNotice notice, double seconds);
    // Gives the notice of this number another content and time. False when it isn't waiting.
    static bool Change(int id, DesktopNotice notice, double seconds);
    static void Cancel(int id);
    static void CancelAll();

    // They end with the game, unless the timers of the player's session take over those that still wait: as long as he
    // stays logged in, and his desktop has such timers. The next game takes them back.
    static void OutliveGame();
    static void TakeBack();

    struct Scheduled {
        int id = 0;
        DesktopNotice notice;
        double seconds = 0.0; // from now
    };
    static std::vector<Scheduled> GetWaiting(); // the next one first
    static bool WasShown(int id);               // it was its time, whether or not there was a desktop
};

} // namespace engine
