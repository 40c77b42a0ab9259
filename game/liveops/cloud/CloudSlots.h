#pragma once
// CloudSlot: a record of which the cloud keeps a copy, and how what was done here and there is brought together.

#include "game/foundation/saving/SaveRecord.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace liveops {

struct CloudSlot {
    std::string name;
    std::string (*getText)();
    // What was done here and there. Nothing that he owns here goes.
    void (*merge)(const std::string& text);
    // Of what he has bought in it: see career::SaleNotes.
    std::vector<std::string> (*getSaleNames)(const std::string& text);
    // Others only add to it: then each copy is worth a look, however old it is.
    bool onlyGrows = true;

    static constexpr const char* player = "PlayerData"; // the one with the balances
    bool IsPlayer() const { return name == player; }
    bool IsGarage() const { return name == "GarageSaveData"; }

    static const std::vector<CloudSlot>& GetAll();
    // They are written at once, with what is known of their copies.
    static void ChangeAll(const std::function<void()>& change);
};

// Nothing has happened to the player here since the last copy, or all was lost: names and colours are those of the
// other machine.
void FollowPlayer(const std::string& text);

// Whatever a copy says is held within what can be.
template <class Record>
std::shared_ptr<Record> ReadCopy(const std::string& text) {
    std::shared_ptr<Record> copy = Record::template DeSerialize<Record>(text);
    foundation::RecordCheck check(Record::GetRecordInfo().name);
    if constexpr (requires { copy->Check(check); }) {
        copy->Check(check);
    }
    return copy;
}

} // namespace liveops
