#pragma once
// Work that mostly waits, as for a server or a slow disk: each on a thread of its own, so that what the other cores
// have to do (Workers.h) doesn't wait with it. The same rule holds: plain values in, plain results out.

#include <functional>

namespace engine {

// With nobody waiting for it. BeginInBackground(work, RunOnOwnThread) gives a std::future of its result.
void RunOnOwnThread(std::function<void()> work);

// At the end of the program: threads that could still wait for seconds give up then. False when somebody hasn't after a
// moment, as the system looks for a server's address for as long as it likes.
bool IsEnding();
bool EndOwnThreads();

} // namespace engine
