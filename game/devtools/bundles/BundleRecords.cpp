/*
 * Reads a bundle in stages, each of which relies on the one before: Unpack compares the text with
 * its header, the JSON becomes records, and Check holds every figure against its limits. Only then
 * do buses get the names their shapes are shared by. A failure at any stage is a
 * std::invalid_argument, and no part of the bundle is returned. Pack writes the header that Unpack
 * expects.
 */
#include "game/devtools/bundles/BundleRecords.h"

#include "engine/core/Crypto.h"
#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/Text.h"

#include <set>
#include <stdexcept>

using namespace engine;

namespace devtools {

namespace {

// Stands as JSON on the first line of the file; the text begins right after the line break.
struct BundleHeader {
    std::int64_t length = 0; // of the text, in bytes
    std::string digest;      // of the text
    RECORD(BundleHeader, length, digest)
};

std::string GetDigest(std::string_view text) { return ToHex(Crypto::Sha256(text)); }

// Whoever builds a thing trusts its figures: one wrong here would cost the memory of the whole machine.
template <class T>
void CheckRange(const char* name, T value, T lowest, T highest) {
    // Written as a negated "inside" because comparisons with NaN are false: asking for value <
    // lowest || value > highest would let it through.
    if (!(value >= lowest && value <= highest)) { // also what is no number
        throw std::invalid_argument(Format("{0} is {1}, and must be {2} to {3}", name, value, lowest, highest));
    }
}

void CheckText(const char* name, const std::string& text) {
    constexpr std::size_t longest = 60;
    // The encoding is checked first, so characters are only counted in valid UTF-8. The limit is
    // 60 characters, which may be more bytes.
    if (!IsUtf8(text) || CountCharacters(text) > longest || text.find('\n') != std::string::npos) {
        throw std::invalid_argument(Format("{0} is no line of up to {1} characters", name, longest));
    }
}

void CheckColor(const char* name, Color color) {
    for (const float part : {color.r, color.g, color.b, color.a}) {
        CheckRange(name, part, 0.0f, 1.0f);
    }
}

void CheckDesign(const world::BusDesign& design) {
    CheckRange("length", design.length, 8.5f, 14.0f);
    CheckRange("floor", design.floor, 0.86f, 1.6f);
    CheckRange("windows", design.windows, 3, 10);
    // The upper limit depends on windows, which has been checked just above. With 5 windows, -1 to
    // 4 are allowed.
    CheckRange("doorWindow", design.doorWindow, -1, design.windows - 1);
    CheckRange("seatsLeft", design.seatsLeft, 1, 3);
    CheckRange("seatsRight", design.seatsRight, 1, 2);
    // With berths the lowest pitch is 1.8 instead of 0.6; the highest is 2.2 for both.
    CheckRange("seatPitch", design.seatPitch, design.hasBerths ? 1.8f : 0.6f, 2.2f);
    CheckRange("mass", design.mass, 3000.0f, 25'000.0f);
    CheckColor("cloth", design.cloth);
}

void CheckLivery(const world::BusLivery& livery) {
    for (const Color color : {livery.body, livery.wave, livery.line, livery.skirt, livery.text}) {
        CheckColor("a colour", color);
    }
    // A pattern without a text is taken for a value outside the enum.
    if (ToText(livery.pattern).empty()) {
        throw std::invalid_argument("there is no such pattern");
    }
    for (const std::string& text : {livery.name, livery.shortName, livery.website}) {
        CheckText("a name on the bus", text);
    }
}

void CheckLuggage(const std::vector<world::LuggagePiece>& luggage) {
    constexpr std::size_t mostPieces = 60;
    // Counted before the loop, so a list that is too long is refused without looking at its
    // pieces.
    CheckRange("the number of pieces", luggage.size(), std::size_t{0}, mostPieces);
    for (const world::LuggagePiece& piece : luggage) {
        CheckRange("place.x", piece.place.x, -1.0f, 1.0f);
        CheckRange("place.y", piece.place.y, 0.0f, 2.0f);
        CheckRange("place.z", piece.place.z, -5.0f, 0.0f);
        for (const float side : {piece.size.x, piece.size.y, piece.size.z}) {
            CheckRange("size", side, 0.1f, 2.5f);
        }
        if (ToText(piece.kind).empty()) {
            throw std::invalid_argument("there is no such luggage");
        }
        CheckColor("color", piece.color);
    }
}

void Check(const BundleRecord& record) {
    CheckText("name", record.name);
    // The two sides are equal when a record has both a bus and a roof load, or neither; exactly
    // one of them must be there.
    if (record.name.empty() || record.bus.has_value() == !record.roofLoad.empty()) {
        throw std::invalid_argument("it needs a name, and a bus or a roof load");
    }
    if (record.bus) {
        CheckDesign(record.bus->design);
        CheckLivery(record.bus->livery);
    }
    // For a bus this list is empty and passes at once.
    CheckLuggage(record.roofLoad);
}

// Buses of one name share their shape, also with those of the catalogue: each design gets a name of its own.
void NameShape(world::BusDesign& design) {
    // Cleared before the digest is taken, so the name that came with the file has no influence:
    // equal figures give equal names, and different figures different ones.
    design.name = "";
    // The first 12 hex digits of the digest are used, 48 of its 256 bits.
    design.name = "Bundled " + GetDigest(ToJson(design).Print()).substr(0, 12);
}

// The text behind a header that fits it.
std::string_view Unpack(std::string_view file) {
    const std::size_t end = file.find('\n');
    Json json;
    BundleHeader header;
    std::string error;
    // The order matters: a file that is too large is refused before any parsing, and one without a
    // line break before substr uses its position.
    if (file.size() > BundleRecords::largestFile || end == std::string_view::npos ||
        !Json::TryParse(file.substr(0, end), json, error) || !FromJson(json, header, error)) {
        throw std::invalid_argument("This is no bundle.");
    }
    // Only a view into the caller's file, which must outlive it; Read keeps the file until its
    // records are made.
    const std::string_view text = file.substr(end + 1);
    // The length is compared first. If the header says 5000 and 4999 bytes came, the file is
    // refused without computing a digest.
    if (static_cast<std::int64_t>(text.size()) != header.length || GetDigest(text) != header.digest) {
        throw std::invalid_argument("The bundle is damaged.");
    }
    return text;
}

} // namespace

std::string BundleRecords::Pack(std::string_view text) {
    const BundleHeader header{static_cast<std::int64_t>(text.size()), GetDigest(text)};
    return ToJson(header).Print() + "\n" + std::string(text);
}

BundleRecords BundleRecords::Read(std::string_view file) {
    const std::string_view text = Unpack(file);
    Json json;
    BundleRecords bundle;
    std::string error;
    // A member that the records don't know is an error here, so a misspelt figure can't silently
    // fall back to its default.
    if (!Json::TryParse(text, json, error) ||
        !FromJson(json, GetRecordInfo(), &bundle, error, UnknownMembers::Refuse)) {
        throw std::invalid_argument("The bundle can't be read: " + error + ".");
    }
    std::set<std::string> names;
    for (BundleRecord& record : bundle.records) {
        try {
            Check(record);
        } catch (const std::invalid_argument& problem) {
            // Puts the record's name before the reason, since Check names only the figure.
            throw std::invalid_argument("\"" + record.name + "\" can't be built: " + problem.what() + ".");
        }
        // insert() gives false in second when the name is already in the set.
        if (!names.insert(record.name).second) {
            throw std::invalid_argument("The bundle has two records with the name \"" + record.name + "\".");
        }
        // After Check, so that only a design within its limits is named.
        if (record.bus) {
            NameShape(record.bus->design);
        }
    }
    return bundle;
}

} // namespace devtools
