#pragma once
// Console: the developer's commands, by name. Run from the command line with --console "NAME ARGUMENTS",
// or in the game with F1.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Console {
public:
    // Gets the words after the command's name ("two words" in quotes count as one) and returns what to print. Throws
    // std::invalid_argument with one sentence when they make no sense.
    using Command = std::function<std::string(const std::vector<std::string>& arguments)>;

    static void Add(std::string_view name, std::string_view help, Command command);
    static void Remove(std::string_view name);

    // False with one sentence in `output` when there is no such command or it refused.
    static bool Run(std::string_view line, std::string& output);

    struct Entry {
        std::string name;
        std::string help;
    };

    // By name. "help" prints them.
    static std::vector<Entry> GetCommands();
};

} // namespace engine
