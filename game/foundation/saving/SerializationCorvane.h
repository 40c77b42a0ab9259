#pragma once
// SerializationCorvane: turns a record into portable text and back. Records of the game use it through SaveRecord.

#include "game/foundation/saving/BinaryObjects.h"

#include <memory>
#include <string>
#include <string_view>

namespace foundation {

class SerializationCorvane {
public:
    // The last text that Serialize made. The cloud copy takes it.
    std::string serializedString;

    template <engine::HasRecordInfo T>
    const std::string& Serialize(const T& record) {
        serializedString = ToText(T::GetRecordInfo(), &record);
        return serializedString;
    }

    // Fields that the text lacks keep their defaults. Throws when the text isn't that of such a record: tell the store
    // by KeepUnreadable before anything else is saved under its name.
    template <engine::HasRecordInfo T>
    static std::shared_ptr<T> DeSerialize(std::string_view data) {
        auto record = std::make_shared<T>();
        FromText(data, T::GetRecordInfo(), record.get());
        return record;
    }

    // Removes the files of a record from before records had years in their names, once it was taken over.
    static void deleteSaveData(std::string_view legacyName);

protected:
    static std::string ToText(const engine::RecordInfo& info, const void* record);
    static void FromText(std::string_view data, const engine::RecordInfo& info, void* record);
};

} // namespace foundation
