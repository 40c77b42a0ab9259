/*
 * Holds the commands in one table shared by the whole program and runs a typed line against it.
 * Run splits the line, takes the first word as the name and hands the rest to the command; what
 * the command returns or throws becomes the output. Nothing locks the table, so it is for one
 * thread at a time.
 */
#include "engine/core/Console.h"

#include <map>
#include <stdexcept>

namespace engine {

namespace {

struct Registered {
    std::string help;
    Console::Command command;
};

std::map<std::string, Registered, std::less<>>& GetAll() {
    // Built at first use, so commands can be added while other statics are still being set up. The
    // transparent std::less<> lets find take a string_view.
    static std::map<std::string, Registered, std::less<>> all;
    return all;
}

// Words are parted by blanks; a word in quotes may hold some.
std::vector<std::string> SplitWords(std::string_view line) {
    std::vector<std::string> words;
    bool isInWord = false;
    bool isQuoted = false;
    for (const char c : line) {
        // Quotes switch quoting without ending the word: a"b c"d is the one word ab cd, and ""
        // alone is an empty word.
        if (c == '"') {
            isQuoted = !isQuoted;
            if (!isInWord) {
                words.emplace_back();
                isInWord = true;
            }
        } else if (c == ' ' && !isQuoted) {
            isInWord = false;
        } else {
            if (!isInWord) {
                words.emplace_back();
                isInWord = true;
            }
            words.back() += c;
        }
    }
    return words;
}

std::string ListCommands() {
    std::string text;
    for (const Console::Entry& entry : Console::GetCommands()) {
        text += entry.name + ": " + entry.help + "\n";
    }
    return text;
}

} // namespace

void Console::Add(std::string_view name, std::string_view help, Command command) {
    // A name that is already there gets the new command and help.
    GetAll().insert_or_assign(std::string(name), Registered{std::string(help), std::move(command)});
}

void Console::Remove(std::string_view name) {
    if (const auto found = GetAll().find(name); found != GetAll().end()) {
        GetAll().erase(found);
    }
}

bool Console::Run(std::string_view line, std::string& output) {
    std::vector<std::string> words = SplitWords(line);
    if (words.empty()) {
        output = "Say a command; \"help\" lists them.";
        return false;
    }
    const std::string name = words.front();
    words.erase(words.begin());
    // Answered before the table is asked, so a command added as "help" isn't reached from here.
    if (name == "help") {
        output = ListCommands();
        return true;
    }
    const auto found = GetAll().find(name);
    if (found == GetAll().end()) {
        output = "There is no command \"" + name + "\"; \"help\" lists them.";
        return false;
    }
    const Command command = found->second.command; // it may remove itself
    try {
        output = command(words);
        return true;
    } catch (const std::exception& error) {
        output = std::string(line) + ": " + error.what();
        return false;
    }
}

std::vector<Console::Entry> Console::GetCommands() {
    std::vector<Entry> entries;
    for (const auto& [name, registered] : GetAll()) {
        entries.push_back({name, registered.help});
    }
    return entries;
}

} // namespace engine
