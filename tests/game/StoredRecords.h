#pragma once
// Records as earlier versions of the game wrote them, in tests/game/records: one file for each, named like the record.
// To add yours, play with it, and store what the console says to "save.read GarageSaveData2022".

#include "engine/core/Files.h"
#include "game/foundation/saving/RecordStore.h"

#include <gtest/gtest.h>

#include <string>

namespace tests {

// Puts it where the game will look for it at its next start.
inline void PutStoredRecord(const std::string& name) {
    auto& store = foundation::saving::SaveTextFile::Instance();
    const auto folder = engine::Files::GetContentFolder().parent_path() / "tests" / "game" / "records";
    std::string text = engine::Files::Read(folder / (name + ".txt")).value_or("");
    std::erase(text, '\n');
    ASSERT_FALSE(text.empty()) << name;
    ASSERT_TRUE(store.SaveData(name, text));
}

} // namespace tests
