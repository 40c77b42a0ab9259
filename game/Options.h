#pragma once
// Options: what the game was told on its command line.

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Options {
    std::string scene = "boot";
    std::optional<double> seconds; // of game time; then it quits
    int headlessFrames = 60;       // a second, without a window
    std::string picture;           // what the player sees at the end is saved here
    std::string sound;             // what he hears is saved here
    int pictureWidth = 1280;
    int pictureHeight = 720;
    int pictureSupersampling = 1;
    std::vector<std::string> console;
    std::filesystem::path dataFolder; // empty is the usual one
    std::filesystem::path deviceFile; // facts about another machine, to try the game as it would be there
    std::optional<std::uint64_t> seed;
    double clockHours = 0.0; // how far the clock on the wall is set forward, or back
    bool isHeadless = false;
    bool failsOnError = false;
    bool isHelpWanted = false;

    // Throws std::invalid_argument with one clear sentence.
    static Options Parse(const std::vector<std::string>& arguments);
    static std::string_view GetHelp();
};
