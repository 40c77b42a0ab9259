#include "game/foundation/saving/SerializationCorvane.h"

#include "engine/core/Files.h"
#include "engine/core/Text.h"

#include <filesystem>

namespace foundation {

std::string SerializationCorvane::ToText(const engine::RecordInfo& info, const void* record) {
    return engine::ToBase64(BinaryObjects::WriteRecord(info, record));
}

void SerializationCorvane::FromText(std::string_view data, const engine::RecordInfo& info, void* record) {
    std::string bytes;
    if (!engine::TryFromBase64(data, bytes)) {
        throw BinaryFormatError("the text is not Base64");
    }
    const BinaryGraph graph = BinaryObjects::Read(bytes);
    const auto* object = std::get_if<BinaryValue::Object>(&graph.root->content);
    if (object && object->type->name != info.name) { // all fields could keep their defaults without a word
        throw BinaryFormatError("it holds a record of the class " + object->type->name);
    }
    BinaryObjects::Fill(*graph.root, info, record);
}

void SerializationCorvane::deleteSaveData(std::string_view legacyName) {
    const std::string name = std::string(legacyName) + ".dat";
    std::error_code ignored;
    std::filesystem::remove(engine::Files::GetDataFolder() / "Temp" / name, ignored);
    std::filesystem::remove(engine::Files::GetDataFolder() / name, ignored);
}

} // namespace foundation
