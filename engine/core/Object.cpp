#include "engine/core/Object.h"

#include "engine/core/Workers.h"

#include <sys/mman.h>

#include <algorithm>
#include <atomic>
#include <span>
#include <string>

namespace engine {

namespace detail {

constinit std::uint64_t aliveBits[1u << 25]{};

static constexpr ObjectId idLimit = 1u << 31;
static std::atomic<ObjectId> nextId{1};
// Other threads count down from the end: how far they come differs from run to run, and the ids of the main thread, by
// which drivers decide who goes first, must not.
static std::atomic<ObjectId> nextIdElsewhere{idLimit - 1};

static ObjectId TakeId() {
    const ObjectId id = MainThread::IsCurrent() ? nextId.fetch_add(1, std::memory_order_relaxed)
                                                : nextIdElsewhere.fetch_sub(1, std::memory_order_relaxed);
    if (nextId > nextIdElsewhere) {
        throw std::runtime_error("all object ids are used up");
    }
    return id;
}

void ForgetGoneObjects() {
    constexpr std::size_t pageSize = 4096;
    constexpr std::size_t page = pageSize / sizeof(std::uint64_t);
    const std::size_t first =
        (pageSize - reinterpret_cast<std::uintptr_t>(aliveBits) % pageSize) % pageSize / sizeof(std::uint64_t);
    const std::size_t end = nextId.load() >> 6; // other threads make few, and elsewhere
    for (std::size_t start = first; start + page <= end; start += page) {
        const std::span<std::uint64_t> bits(aliveBits + start, page);
        if (std::ranges::all_of(bits, [](std::uint64_t each) { return each == 0; })) {
            madvise(bits.data(), pageSize, MADV_DONTNEED); // it reads as zero from now on, too
        }
    }
}

// The name of T inside "T *engine::Ref<world::Door>::operator->() const [T = world::Door]".
static std::string TypeNameIn(std::string_view functionName) {
    const std::size_t start = functionName.rfind("T = ");
    const std::size_t end = functionName.rfind(']');
    if (start == std::string_view::npos || end == std::string_view::npos) {
        return std::string(functionName);
    }
    return std::string(functionName.substr(start + 4, end - start - 4));
}

void ThrowMissing(const char* functionName, ObjectId id) {
    const std::string type = TypeNameIn(functionName);
    throw MissingReferenceError(id == 0 ? "a missing " + type + " was used" : "a destroyed " + type + " was used");
}

} // namespace detail

Object::Object() : _id(detail::TakeId()) {
    __atomic_fetch_or(&detail::aliveBits[_id >> 6], 1ull << (_id & 63), __ATOMIC_RELAXED);
}

Object::~Object() { MarkGone(); }

void Object::MarkGone() noexcept {
    __atomic_fetch_and(&detail::aliveBits[_id >> 6], ~(1ull << (_id & 63)), __ATOMIC_RELAXED);
}

std::int32_t Object::GetInstanceId() const noexcept {
    // Odd factors and shifts can be undone within 31 bits, so different ids stay different and only 0 gives 0.
    constexpr std::uint32_t mask = 0x7FFFFFFF;
    std::uint32_t mixed = _id * 0x2C1B3C6Du & mask;
    mixed ^= mixed >> 15;
    mixed = mixed * 0x297A2D39u & mask;
    mixed ^= mixed >> 16;
    return static_cast<std::int32_t>(mixed);
}

} // namespace engine
