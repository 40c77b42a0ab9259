/*
 * Turns texts from remote config into changed band tables, and keeps the names of the active
 * variants in stored settings. Tile ranges and the two kinds of chances go the same way: a text is
 * read into a payload, checked for all four bands, merged into a copy of the table, and validated
 * as a whole. The output arguments are written after the last check, so a refused text leaves the
 * caller's table as it was. BandOverrideReader holds the checks and log lines that both kinds
 * share. The experiment arm is simpler, being a single name that falls back to Tiered.
 */
#include "game/jobs/quick/QuickJobOverrides.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/saving/JsonConvertor.h"
#include "game/services/remote/ABTestingManager.h"

#include <algorithm>
#include <array>

using engine::Format;
using engine::IsBlank;
using engine::StoredSettings;
using engine::ToLower;
using engine::ToText;
using engine::Trim;
using foundation::GameDebug;

namespace jobs {

// Serves three purposes: the names that TryParseBand accepts, the bands a payload must have, and
// the order of bands in a table merged from tile ranges.
static constexpr std::array RequiredBands{DistanceType::Short, DistanceType::Medium, DistanceType::Long,
                                          DistanceType::VeryLong};

// The outcome of TryGetValue isn't passed on. The resolvers test for a blank text themselves and
// then change nothing.
static std::string ReadRemote(const char* key) {
    std::string text;
    services::ABTestingManager::Instance().TryGetValue(key, text, "");
    return text;
}

// Keeps log lines short: a text of 1000 bytes is cut to its first 300 and a mark, while one of
// exactly 300 is shown whole.
static std::string Truncate(const std::string& value) {
    constexpr std::size_t most = 300;
    return value.empty() ? "(empty)" : value.size() > most ? value.substr(0, most) + "…" : value;
}

// --- The experiment ---

struct QuickJobExperimentPayload {
    // A payload without this field leaves it empty, which matches no arm, so TryParse then returns
    // false.
    std::string variant;
    RECORD(QuickJobExperimentPayload, variant)
};

// The fallback is written first, so on every failure the caller holds Tiered. Both forms end as
// one trimmed name: " Equal " becomes "equal" for the comparison and matches that arm.
bool QuickJobExperiment::TryParse(std::string_view raw, QuickJobExperimentVariant& variant) {
    variant = QuickJobExperimentVariant::Tiered;
    std::string text(Trim(raw));
    if (text.starts_with("{")) {
        try {
            // If the parsing throws, this assignment never happens, so the warning below still
            // shows the whole text that came in.
            text = Trim(foundation::JsonConvertor::DeSerializeData<QuickJobExperimentPayload>(text).variant);
        } catch (const std::invalid_argument& error) {
            GameDebug::LogWarning(Format("[QuickJobExperiment] Value is not valid JSON ({0}) — keeping the fallback "
                                         "arm. Value was: {1}",
                                         error.what(), Truncate(text)));
            return false;
        }
    }
    for (const auto each : engine::EnumValues<QuickJobExperimentVariant>()) {
        if (ToLower(text) == ToRemoteValue(each)) {
            variant = each;
            return true;
        }
    }
    return false;
}

// The lower-case name of the enumerator is both the remote value and the stored one. Renaming an
// enumerator would make stored names unreadable, and GetActive would then answer Tiered.
std::string QuickJobExperiment::ToRemoteValue(QuickJobExperimentVariant variant) { return ToLower(ToText(variant)); }

static constexpr const char* activeArm = "QuickJobExperimentVariant";

// The result of TryParse can be ignored, because it sets Tiered whenever the stored text names no
// arm, as when nothing was stored yet.
QuickJobExperimentVariant QuickJobExperiment::GetActive() {
    QuickJobExperimentVariant variant{};
    TryParse(StoredSettings::GetText(activeArm), variant);
    return variant;
}

// Writes the same form that GetActive parses, and saves at once.
void QuickJobExperiment::StoreActive(QuickJobExperimentVariant variant) {
    StoredSettings::SetText(activeArm, ToRemoteValue(variant));
    StoredSettings::Save();
}

// --- Texts that change bands ---

namespace {

constexpr int mostTiles = 40; // that a ride could have

// One entry serves both kinds of payload: tile ranges read min and max, chances read chance. The
// defaults lie outside what is accepted, so a missing min (0, below 1) or a missing chance (-1,
// below 0) is refused and not taken as a value.
struct BandOverrideEntry {
    std::string band;
    std::int32_t min = 0;
    std::int32_t max = 0;
    float chance = -1.0f; // not given
    RECORD(BandOverrideEntry, band, min, max, chance)
};

struct BandOverridePayload {
    std::string variant;
    std::vector<BandOverrideEntry> bands;
    RECORD(BandOverridePayload, variant, bands)
};

// Says in the log why a text was refused, and that its table stays.
class BandOverrideReader {
public:
    // The text is kept as a reference and must outlive the reader. One from ReadRemote does, as a
    // temporary lives until the call it is passed to has returned.
    BandOverrideReader(std::string prefix, std::string label, const std::string& json)
        : _prefix(std::move(prefix)), _label(std::move(label)), _json(json) {}

    // Returns false in every case, so that a check can log and leave in one return statement.
    bool Refuse(const std::string& why) const {
        GameDebug::LogWarning(
            Format("[{0}] {1} — using the authored values. Value was: {2}", _prefix, why, Truncate(_json)));
        return false;
    }

    // With all four bands, each once.
    bool TryRead(const JobBandTable& table, BandOverridePayload& payload) const {
        // Checked before parsing, since the merge takes over values from this table.
        if (table.bands.empty()) {
            return Refuse("No band table to merge onto");
        }
        try {
            payload = foundation::JsonConvertor::DeSerializeData<BandOverridePayload>(_json);
        } catch (const std::invalid_argument& error) {
            return Refuse(Format("Payload is not valid JSON ({0})", error.what()));
        }
        if (payload.bands.empty()) {
            return Refuse("Payload parsed but has no 'bands' array");
        }
        // Holds parsed bands, not spellings, so "Very Long" and "very_long" count as the same band
        // twice.
        std::vector<DistanceType> seen;
        for (const BandOverrideEntry& entry : payload.bands) {
            DistanceType band{};
            if (!QuickJobBandOverride::TryParseBand(entry.band, band)) {
                return Refuse(Format("Unknown band name '{0}', expected short / medium / long / verylong", entry.band));
            }
            if (std::ranges::count(seen, band) > 0) {
                return Refuse(Format("Band '{0}' appears twice", entry.band));
            }
            seen.push_back(band);
        }
        // Together with the checks above, this means that there are exactly four entries, one for
        // each band. FindEntry depends on it.
        for (const DistanceType band : RequiredBands) {
            if (std::ranges::count(seen, band) == 0) {
                return Refuse(Format("Payload is missing the {0} band, all four are required", ToText(band)));
            }
        }
        // A text that was applied without a name is reported as "unnamed", which keeps it apart
        // from "control", the answer when no name is stored.
        payload.variant = IsBlank(payload.variant) ? "unnamed" : std::string(Trim(payload.variant));
        return true;
    }

    // The last gate before a table is handed out. It judges the merged table and not the payload,
    // so values taken over from the old table are checked along with the new ones, and all
    // problems go into one log line.
    bool TryAccept(const JobBandTable& merged, const std::string& variant) const {
        const std::vector<std::string> problems = merged.Validate(_label);
        if (!problems.empty()) {
            return Refuse(engine::Join(problems, " "));
        }
        GameDebug::Log(Format("[{0}] Applied variant '{1}' — bands {2}, chances {3}.", _prefix, variant,
                              merged.Describe(), merged.DescribeChances()));
        return true;
    }

private:
    std::string _prefix;
    std::string _label;
    const std::string& _json;
};

// Needs a payload that passed TryRead and one of the required bands, because the result of the
// search is used without a test. The reference points into the payload, which has to stay alive as
// long.
const BandOverrideEntry& FindEntry(const BandOverridePayload& payload, DistanceType band) {
    return *std::ranges::find_if(payload.bands, [band](const BandOverrideEntry& entry) {
        DistanceType named{};
        return QuickJobBandOverride::TryParseBand(entry.band, named) && named == band;
    });
}

std::string ReadVariant(const char* key) {
    const std::string variant = StoredSettings::GetText(key);
    return variant.empty() ? "control" : variant;
}

} // namespace

// Case, blanks, hyphens and underscores don't matter: "VERY-long" becomes "verylong" and matches
// VeryLong. An unknown name sets Short and returns false, so the result has to be tested before
// the band is used.
bool QuickJobBandOverride::TryParseBand(std::string_view raw, DistanceType& distanceType) {
    std::string name = ToLower(raw);
    std::erase_if(name, [](char letter) { return letter == ' ' || letter == '-' || letter == '_'; });
    const auto band = std::ranges::find(RequiredBands, name, [](DistanceType each) { return ToLower(ToText(each)); });
    distanceType = band == RequiredBands.end() ? DistanceType::Short : *band;
    return band != RequiredBands.end();
}

static constexpr const char* bandKey = "quick_job_band_terrains";

bool QuickJobBandOverride::TryResolveFromRemote(const JobBandTable& authored, JobBandTable& merged,
                                                std::string& variant) {
    return TryResolveFromJson(ReadRemote(bandKey), authored, merged, variant);
}

bool QuickJobBandOverride::TryResolveFromJson(const std::string& json, const JobBandTable& authored,
                                              JobBandTable& merged, std::string& variant) {
    // The reader gets the remote key as its label, so that a warning names the setting to look at.
    const BandOverrideReader reader("QuickJobBandOverride", bandKey, json);
    BandOverridePayload payload;
    // A blank text is the ordinary case of no override and returns without a log line. The test
    // comes first, because TryRead would warn about it as bad JSON.
    if (IsBlank(json) || !reader.TryRead(authored, payload)) {
        return false;
    }
    JobBandTable table;
    for (const DistanceType type : RequiredBands) {
        const BandOverrideEntry& entry = FindEntry(payload, type);
        // Guards the outer limits, 1 and 40 tiles, for each band. The table as a whole goes to
        // Validate in TryAccept.
        if (entry.min < 1 || entry.max > mostTiles) {
            return reader.Refuse(Format("Band '{0}' isn't within 1..{1} tiles", entry.band, mostTiles));
        }
        const JobBandEntry* before = authored.TryGetBand(type);
        // Starts from the authored entry so that its chances survive: a short band given as 3 to 4
        // tiles changes its range and keeps its rest stop and depot chances. The reference is used
        // up before the next emplace_back, which may move the entries.
        JobBandEntry& band = table.bands.emplace_back(before ? *before : JobBandEntry{});
        band.distanceType = type;
        band.minTerrains = entry.min;
        band.maxTerrains = entry.max;
    }
    if (!reader.TryAccept(table, payload.variant)) {
        return false;
    }
    merged = std::move(table);
    variant = payload.variant;
    return true;
}

// The key must be the same here and in StoreActiveVariant below, or the stored name wouldn't be
// found again.
std::string QuickJobBandOverride::GetActiveVariant() { return ReadVariant("QuickJobBandVariant"); }

void QuickJobBandOverride::StoreActiveVariant(const std::string& variant) {
    StoredSettings::SetText("QuickJobBandVariant", variant);
    StoredSettings::Save();
}

// --- Chances ---

const char* QuickJobChanceOverride::RemoteKeyFor(QuickJobChanceTarget target) {
    return target == QuickJobChanceTarget::RestStop ? "quick_job_band_reststop" : "quick_job_band_depot";
}

// These are names in stored settings, separate from the remote keys above. Each target has its
// own, so the two chances can be on different variants.
static const char* VariantKeyFor(QuickJobChanceTarget target) {
    return target == QuickJobChanceTarget::RestStop ? "QuickJobRestStopVariant" : "QuickJobDepotVariant";
}

bool QuickJobChanceOverride::TryResolveFromRemote(QuickJobChanceTarget target, const JobBandTable& baseTable,
                                                  JobBandTable& merged, std::string& variant) {
    return TryResolveFromJson(target, ReadRemote(RemoteKeyFor(target)), baseTable, merged, variant);
}

// Starts from a full copy of the base table and replaces one kind of chance, so tile ranges and
// the other chance pass through. The merged table of one target can thus be the base table for the
// other.
bool QuickJobChanceOverride::TryResolveFromJson(QuickJobChanceTarget target, const std::string& json,
                                                const JobBandTable& baseTable, JobBandTable& merged,
                                                std::string& variant) {
    const BandOverrideReader reader(Format("QuickJobChanceOverride:{0}", ToLower(ToText(target))), RemoteKeyFor(target),
                                    json);
    BandOverridePayload payload;
    if (IsBlank(json) || !reader.TryRead(baseTable, payload)) {
        return false;
    }
    JobBandTable table = baseTable;
    // Walks the bands of the base table, not those of the payload, and so keeps their number and
    // order.
    for (JobBandEntry& band : table.bands) {
        const BandOverrideEntry& entry = FindEntry(payload, band.distanceType);
        // A chance of 0 is a valid wish, so a missing one needs a value of its own, the default of
        // -1. One band without a chance refuses the entire text.
        if (entry.chance < 0.0f) {
            return reader.Refuse(Format("Band '{0}' has no 'chance', and 0 would mean never", entry.band));
        }
        (target == QuickJobChanceTarget::RestStop ? band.restStopChance : band.depotSpawnChance) = entry.chance;
    }
    if (!reader.TryAccept(table, payload.variant)) {
        return false;
    }
    merged = std::move(table);
    variant = payload.variant;
    return true;
}

std::string QuickJobChanceOverride::GetActiveVariant(QuickJobChanceTarget target) {
    return ReadVariant(VariantKeyFor(target));
}

// The name reaches the stored settings with a later StoredSettings::Save, such as the one in
// QuickJobExperiment::StoreActive.
void QuickJobChanceOverride::StoreActiveVariant(QuickJobChanceTarget target, const std::string& variant) {
    StoredSettings::SetText(VariantKeyFor(target), variant);
}

} // namespace jobs
