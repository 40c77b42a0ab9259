#pragma once
// Processor time in milliseconds, which counts only what was worked, whatever else the machine does.

#include <sys/resource.h>

#include <ctime>

// Of the thread that asks.
inline double GetThreadMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

// Of all threads, without what the system did for them. Where there is no graphics card they also draw.
inline double GetUserMilliseconds() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return static_cast<double>(usage.ru_utime.tv_sec) * 1e3 + static_cast<double>(usage.ru_utime.tv_usec) * 1e-3;
}
