/*
 * Adds console commands that end the game or run another command after a delay, and sends a
 * command's answer to the log. "after" joins its remaining words into one line, and a coroutine
 * waits and then hands that line to RunAndLog. The console gets an empty answer at once, so what
 * the delayed command says comes out in the log.
 */
#include "game/ui/console/AfterCommand.h"

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/core/ReadNumber.h"
#include "engine/scene/Routine.h"

#include <stdexcept>

using namespace engine;

namespace ui {

void RunAndLog(const std::string& command) {
    std::string output;
    const bool isDone = Console::Run(command, output);
    if (!output.empty()) {
        isDone ? Log::Info(output) : Log::Error(output);
    }
}

std::string JoinCommand(std::span<const std::string> words) {
    std::string command;
    for (const std::string& word : words) { // as they were written
        // A word with a space in it gets its quotes back: the two words say and good day become
        // say "good day".
        command += (command.empty() ? "" : " ") + (word.find(' ') == word.npos ? word : '"' + word + '"');
    }
    return command;
}

// The line is taken by value because the caller's string is gone when the wait ends.
static Task<> RunLater(double seconds, std::string command) {
    co_await RealSeconds(seconds); // also while the game is paused
    RunAndLog(command);
}

void AddAfterCommand() {
    Console::Add("quit", "ends the game as its player would", [](const auto&) { return World::Quit(), std::string(); });
    Console::Add("kill", "ends the game like a power cut: nothing more is saved",
                 [](const auto&) -> std::string { std::_Exit(9); });
    Console::Add("after", "SECONDS COMMAND: runs it so much later", [](const std::vector<std::string>& words) {
        if (words.size() < 2) {
            throw std::invalid_argument("needs seconds and a command");
        }
        RunLater(ReadNumber<double>(words, 0), JoinCommand(std::span(words).subspan(1)));
        return std::string();
    });
}

} // namespace ui
