#include "game/ui/console/AfterCommand.h"

#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/scene/Routine.h"

#include <cstdlib>
#include <stdexcept>

using namespace engine;

namespace ui {

static Task<> RunLater(double seconds, std::string command) {
    co_await RealSeconds(seconds); // also while the game is paused
    std::string output;
    const bool isDone = Console::Run(command, output);
    if (!output.empty()) {
        isDone ? Log::Info(output) : Log::Error(command + ": " + output);
    }
}

void AddAfterCommand() {
    Console::Add("after", "SECONDS COMMAND: runs it so much later", [](const std::vector<std::string>& words) {
        if (words.size() < 2) {
            throw std::invalid_argument("needs seconds and a command");
        }
        std::string command;
        for (const std::string& word : std::vector(words.begin() + 1, words.end())) { // as they were written
            command += (command.empty() ? "" : " ") + (word.find(' ') == word.npos ? word : '"' + word + '"');
        }
        RunLater(std::strtod(words[0].c_str(), nullptr), command);
        return std::string();
    });
}

} // namespace ui
