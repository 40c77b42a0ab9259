/*
 * Turns the words of the command line into an Options value, or throws std::invalid_argument at
 * the first word that doesn't fit. Parse goes from left to right; an option that needs a value
 * takes the next word, and TakeNumber and ParseSize read and check it. An option given twice keeps
 * its last value, except for console commands, which add up. Nothing is carried out here: the
 * caller acts on the result.
 */
#include "game/Options.h"

#include "engine/core/ReadNumber.h"

#include <cmath>
#include <stdexcept>

namespace {

// 100 years of 365 days: 100 * 365 * 24.
constexpr double hoursOfCentury = 876000.0;

// Number can't be deduced from the arguments, so each caller names it. The option is passed along
// just for the message.
template <class Number>
Number TakeNumber(const std::string& option, const std::string& text) {
    if (const std::optional<Number> number = engine::ParseNumber<Number>(text)) {
        return *number;
    }
    throw std::invalid_argument(option + " needs a number, not \"" + text + "\".");
}

// "1280x720"
void ParseSize(const std::string& option, const std::string& text, Options& options) {
    // Splits at the first x: in "1280x720" it stands at 4, which leaves "1280" before it and "720"
    // from 5 on. A capital X isn't found.
    const std::size_t x = text.find('x');
    if (x == std::string::npos) {
        throw std::invalid_argument(option + " needs a size like 1280x720, not \"" + text + "\".");
    }
    options.pictureWidth = TakeNumber<int>(option, text.substr(0, x));
    options.pictureHeight = TakeNumber<int>(option, text.substr(x + 1));
    // Both limits are allowed themselves. The sizes are already stored when this throws, but Parse
    // then never returns its options.
    const auto isPossible = [](int pixels) { return pixels >= 16 && pixels <= 8192; };
    if (!isPossible(options.pictureWidth) || !isPossible(options.pictureHeight)) {
        throw std::invalid_argument(option + " takes 16 to 8192 pixels each way.");
    }
}

} // namespace

// The view points to a literal and stays valid for the whole run. The ranges and defaults in the
// text are written by hand: change them together with the checks in Parse and the initial values
// in Options.
std::string_view Options::GetHelp() {
    return R"(Usage: ./play [OPTION]...

  --scene NAME        start in this scene
  --headless          play without a window and as fast as it goes
  --frames N          without a window, make N frames a second of game time, 10 to 240 (60)
  --seconds N         quit after N seconds of game time
  --picture FILE.png  save what the player sees at the end, also as .jpg
  --sound FILE.wav    save what the player hears from the start on
  --size WxH          the size of that picture (1280x720)
  --smooth N          draw it N times larger and average, 1 to 4
  --console "COMMAND" run a developer's command once the scene stands; of several, "then COMMAND" waits for those before
  --data FOLDER       keep saves and settings there
  --device FILE       play as on the device that this JSON file describes
  --clock HOURS       play as if the machine's clock were so far ahead, or behind with -HOURS
  --seed N            the same random numbers every time
  --fail-on-error     end with code 1 when the game logged an error
  --help              this text
)";
}

// The program's own name must not be among the arguments: it would be refused as an unknown
// option.
Options Options::Parse(const std::vector<std::string>& arguments) {
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& option = arguments[i];
        // Moves i on, so that the loop doesn't read the value as an option. The word is taken as
        // it is, even with a dash in front, as in --clock -24. The reference option still names
        // the option afterwards, which the messages rely on.
        const auto takeValue = [&]() -> const std::string& {
            if (i + 1 == arguments.size()) {
                throw std::invalid_argument(option + " needs a value.");
            }
            return arguments[++i];
        };
        if (option == "--help") {
            // Parsing goes on after this, so a wrong word further along still throws.
            options.isHelpWanted = true;
        } else if (option == "--headless") {
            options.isHeadless = true;
        } else if (option == "--fail-on-error") {
            options.failsOnError = true;
        } else if (option == "--scene") {
            options.scene = takeValue();
        } else if (option == "--seconds") {
            options.seconds = TakeNumber<double>(option, takeValue());
            // 0 is a valid time and differs from no option at all, which leaves seconds empty.
            if (*options.seconds < 0) {
                throw std::invalid_argument("--seconds needs 0 or more.");
            }
        } else if (option == "--frames") {
            options.headlessFrames = TakeNumber<int>(option, takeValue());
            if (options.headlessFrames < 10 || options.headlessFrames > 240) {
                throw std::invalid_argument("--frames takes 10 to 240.");
            }
        } else if (option == "--picture") {
            options.picture = takeValue();
        } else if (option == "--sound") {
            options.sound = takeValue();
        } else if (option == "--size") {
            ParseSize(option, takeValue(), options);
        } else if (option == "--clock") {
            options.clockHours = TakeNumber<double>(option, takeValue());
            // Checks both directions at once: -876000 and 876000 just pass.
            if (std::abs(options.clockHours) > hoursOfCentury) {
                throw std::invalid_argument("--clock takes up to a hundred years.");
            }
        } else if (option == "--smooth") {
            options.pictureSupersampling = TakeNumber<int>(option, takeValue());
            if (options.pictureSupersampling < 1 || options.pictureSupersampling > 4) {
                throw std::invalid_argument("--smooth takes 1 to 4.");
            }
        } else if (option == "--console") {
            options.console.push_back(takeValue());
        } else if (option == "--data") {
            // Resolved against the working directory of this moment, so a later change of that
            // directory doesn't move the saves. The other paths stay as they were typed.
            options.dataFolder = std::filesystem::absolute(takeValue());
        } else if (option == "--device") {
            options.deviceFile = takeValue();
        } else if (option == "--seed") {
            options.seed = TakeNumber<std::uint64_t>(option, takeValue());
        } else {
            throw std::invalid_argument("There is no option \"" + option + "\"; --help lists them.");
        }
    }
    return options;
}
