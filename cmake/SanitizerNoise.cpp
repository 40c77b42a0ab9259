// What a build with -DSANITIZE=thread (README.md) must not report: libraries that aren't built with it hide from it how
// their threads wait for each other.

extern "C" const char* __tsan_default_suppressions() {
    return "race:swrast_dri.so\n"                       // draws without a graphics card
           "race:std::__exception_ptr::exception_ptr\n" // counts who holds an exception
           "race:std::runtime_error::~runtime_error\n"; // goes with the last one who held it
}

extern "C" const char* __tsan_default_options() {
    return "detect_deadlocks=0"; // it loses count of the locks inside the graphics library, and ends the game
}
