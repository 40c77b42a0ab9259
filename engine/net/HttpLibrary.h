#pragma once
// The library for HTTP, with the options that the system's copy of it was built with: its types depend on them. Only
// source files include this.

#define CPPHTTPLIB_OPENSSL_SUPPORT
#define CPPHTTPLIB_ZLIB_SUPPORT
#define CPPHTTPLIB_BROTLI_SUPPORT

#include <httplib.h>
