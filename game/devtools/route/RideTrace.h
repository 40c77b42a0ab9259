#pragma once
// RideTrace: writes down how everything in the world moves, so that two builds of the game can be compared to the bit.
//
// "ride.trace FILE" begins one. Each second of the game gets a line "SECOND NUMBER": into the number goes where each
// body was in each physics step so far, how it was turned and how fast it went. Once it differs it stays so. The lines
// below it, "  NAME X Y Z", say where the bodies are now, to find the one that went another way.
//
// tools/compare-rides plays the same ride with two builds and compares these files.

#include <cstdint>
#include <fstream>
#include <string>

namespace devtools {

class RideTrace {
public:
    // Throws std::invalid_argument when the file can't be written.
    explicit RideTrace(const std::string& file);

    // After each physics step.
    void Note();

private:
    void WriteSecond();

    std::ofstream _file;
    std::uint32_t _number = 0;
    int _steps = 0;
};

void AddRideTraceCommand();

} // namespace devtools
