#pragma once
// UploadTimer: how long the present picture has brought textures and meshes to the graphics card.

#include <chrono>

namespace engine {

class UploadTimer {
public:
    // Counts for as long as it lives.
    UploadTimer() : _begin(std::chrono::steady_clock::now()) {}
    ~UploadTimer() { _spent += std::chrono::steady_clock::now() - _begin; }
    UploadTimer(const UploadTimer&) = delete;
    UploadTimer& operator=(const UploadTimer&) = delete;

    static std::chrono::steady_clock::duration GetSpent() { return _spent; }
    static void BeginPicture() { _spent = {}; }

private:
    std::chrono::steady_clock::time_point _begin;
    static inline thread_local std::chrono::steady_clock::duration _spent{};
};

} // namespace engine
