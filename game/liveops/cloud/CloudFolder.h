#pragma once
// CloudFolder: copies of the player's records in a folder of his that a sync program keeps the same on all his
// machines. Each is one file: a line that says who has written how often, and the record's text. Files are written
// beside and renamed. Where two machines wrote at once, such programs leave two files: both are read.
//
// All of it is plain files and works on any thread.

#include "engine/core/Fields.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace liveops {

// What one installation of the game has done to a record.
struct CloudShare {
    static constexpr std::int32_t mostWrites = 1'000'000'000;

    std::string installation = {};
    std::int32_t count = 0;                // of its copies
    std::vector<std::int32_t> values = {}; // what it has added to balances; of other records: see CloudReceipts.h
    // What of that it began with, when it knew of no other. Several may have begun so: the most of it counts, once.
    std::vector<std::int32_t> first = {};
    RECORD(CloudShare, installation, count, values, first)
};

struct CloudHeader {
    static constexpr std::size_t mostShares = 100;  // no copy with more is read
    static constexpr std::size_t mostGone = 10'000; // nor one with more of these

    std::vector<CloudShare> shares = {}; // of all that this copy knows of
    std::vector<std::string> gone = {};  // buses that were sold anywhere; of the player's: see CloudReceipts.h
    std::int32_t length = 0;             // of the text, in bytes
    std::string digest = {};             // of the text
    std::string seal = {};               // of this header without it; none in copies of older versions
    RECORD(CloudHeader, shares, gone, length, digest, seal)
};

struct CloudCopy {
    CloudHeader header = {};
    std::string text = {};
    std::filesystem::path file = {};
};

class CloudFolder {
public:
    static constexpr std::uintmax_t largestFile = 4'000'000; // bytes
    static constexpr std::size_t mostCopies = 20;            // of one record

    using Copies = std::map<std::string, std::vector<CloudCopy>>; // by the record's name

    // What is damaged is left out, and renamed so that it isn't in the way. Throws std::runtime_error with one sentence
    // when there is no such folder.
    static Copies Read(const std::filesystem::path& folder, const std::vector<std::string>& names);
    // In the place of these copies; beside them, under a name of its own, when there is an `author`. Throws with one
    // sentence when it can't be written.
    static void Write(const std::filesystem::path& folder, const std::string& name, CloudHeader header,
                      const std::string& text, const std::vector<CloudCopy>& replaced, const std::string& author = {});

    // Keeps all of them under other names.
    static void Refuse(const std::filesystem::path& folder, const std::vector<std::string>& names);

    static std::string GetDigest(const std::string& text);
};

} // namespace liveops
