#include "game/devtools/testground/menus/JsonWordImporter.h"

#include "engine/assets/Resources.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/Text.h"
#include "game/foundation/logging/GameDebug.h"

using engine::Json;
using foundation::GameDebug;

namespace devtools {

COMPONENT_CODE(JsonWordImporter)
DATA_ASSET_CODE(WordList)

void JsonWordImporter::WhenCreated() {
    if (!wordFilterSO) {
        wordFilterSO = engine::Resources::Load<career::WordFilterSO>("Career/WordFilter");
    }
}

void JsonWordImporter::CopyWordsFromJsonFile() {
    const std::optional<std::string> text = engine::Files::Read(jsonFilePath);
    if (!text) {
        return GameDebug::LogError("JSON file not found at: " + jsonFilePath);
    }
    Json file;
    std::string error;
    if (!Json::TryParse(*text, file, error) || !file["words"].IsList()) {
        return GameDebug::LogError("Failed to parse JSON or no words found.");
    }
    const Json::List& words = file["words"].AsList();
    for (const Json& entry : words) {
        const std::string word = entry.AsText();
        if (!engine::IsBlank(word)) {
            wordFilterSO->curseWord.emplace_back(engine::Trim(word));
        }
    }
    GameDebug::Log(engine::Format("{0} words imported to the WordFilterSO from JSON.", words.size()));
}

} // namespace devtools
