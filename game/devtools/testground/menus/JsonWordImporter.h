#pragma once
// JsonWordImporter: takes words that names may not hold from a file, for as long as the game runs:
//
//   {"words": ["blast", "drat"]}

#include "engine/scene/Component.h"
#include "game/career/player/Names.h"

#include <string>

namespace devtools {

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
