/*
 * Records the movement of all physics bodies so that two rides can be compared. After each physics
 * step Note folds every body into one running number, and once a second that number is written out
 * with the position of each body. The number shows whether two rides differ, the positions show
 * where.
 */
#include "game/devtools/route/RideTrace.h"

#include "engine/core/Console.h"
#include "engine/core/StableHash.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"

#include <array>
#include <bit>
#include <cmath>
#include <memory>
#include <stdexcept>

using namespace engine;

namespace devtools {

namespace {

// Takes the exact bits of 5 vectors with 3 numbers each, so even a difference in the last digit
// gives another hash.
std::uint32_t HashMovement(const Body& body) {
    const Frame& place = body.GetFrame();
    std::array<char32_t, 15> bits{};
    auto next = bits.begin();
    for (const Vector3 each :
         {place.origin, place.right, place.forward, body.GetVelocity(), body.GetAngularVelocity()}) {
        for (const float number : {each.x, each.y, each.z}) {
            *next++ = std::bit_cast<char32_t>(number);
        }
    }
    return HashUnits(std::u32string_view(bits.data(), bits.size()));
}

std::string BeginTrace(const std::vector<std::string>& arguments) {
    if (arguments.size() != 1) {
        throw std::invalid_argument("needs a file.");
    }
    static std::unique_ptr<RideTrace> trace;
    const bool isFirst = !trace;
    // If the new file can't be opened, this throws before the old trace is replaced, and that one
    // goes on. The handler below reads the static pointer, so it is added once and serves later
    // traces too.
    trace = std::make_unique<RideTrace>(arguments[0]);
    if (isFirst) {
        Physics::OnAfterSolve.Add([](float /*seconds*/) { trace->Note(); });
    }
    return "";
}

} // namespace

RideTrace::RideTrace(const std::string& file) : _file(file) {
    if (!_file) {
        throw std::invalid_argument(file + " can't be written.");
    }
}

void RideTrace::Note() {
    // Summed up, so that it doesn't matter which body was made first.
    std::uint32_t sum = 0;
    for (const Body* body : Physics::GetBodies()) {
        sum += HashMovement(*body);
    }
    // The previous number goes into the next one, so after a first difference the later numbers
    // differ as well.
    const std::array<char32_t, 2> both{_number, sum};
    _number = HashUnits(std::u32string_view(both.data(), both.size()));

    // A step of 0.02 seconds, for example, gives 50 steps between two entries.
    static const int stepsPerSecond = static_cast<int>(std::lround(1.0f / Time::physicsStep));
    if (++_steps % stepsPerSecond == 0) {
        WriteSecond();
    }
}

void RideTrace::WriteSecond() {
    _file << std::lround(static_cast<float>(_steps) * Time::physicsStep) << ' ' << std::hex << _number << std::dec
          << '\n';
    for (const Body* body : Physics::GetBodies()) {
        const Vector3 place = body->GetFrame().origin;
        _file << "  " << body->GetObject().GetName() << ' ' << place.x << ' ' << place.y << ' ' << place.z << '\n';
    }
    // Written through at once, so the seconds so far are in the file even if the game ends
    // abruptly.
    _file.flush();
}

void AddRideTraceCommand() {
    Console::Add("ride.trace", "FILE: writes down how all bodies move, for tools/compare-rides", BeginTrace);
}

} // namespace devtools
