#pragma once
// JsonWordImporter: takes words that names may not hold from a file, for as long as the game runs:
//
//   {"type": "WordList", "words": ["blast", "drat"]}

#include "engine/assets/DataAsset.h"
#include "engine/scene/Component.h"
#include "game/career/player/Names.h"

#include <string>
#include <vector>

namespace devtools {

// Such a file is content like any other.
class WordList : public engine::DataAsset {
    DATA_ASSET(WordList, DataAsset)

public:
    std::vector<std::string> words;
    FIELDS(words)
};

class JsonWordImporter : public engine::Component {
    COMPONENT(JsonWordImporter, Component)

public:
    std::string jsonFilePath = "content/Cursewords.json";
    engine::Ref<career::WordFilterSO> wordFilterSO; // none: the game's own
    FIELDS(jsonFilePath, wordFilterSO)

    void CopyWordsFromJsonFile();

private:
    void WhenCreated();
};

} // namespace devtools
