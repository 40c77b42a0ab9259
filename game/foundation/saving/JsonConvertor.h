#pragma once
// JsonConvertor: turns records into JSON and back, always in the same shape: compact, members in the order of the
// class, nothing as null, enumerations as numbers.

#include "engine/core/Json.h"

#include <stdexcept>
#include <string>
#include <string_view>

namespace foundation {

class JsonConvertor {
public:
    template <engine::HasRecordInfo T>
    static std::string SerializeData(const T& data) {
        return engine::ToJson(data).Print();
    }

    static std::string SerializeData(const engine::Json& data) { return data.Print(); }

    // Lists, maps and single values, as fields may be.
    template <class T>
        requires(!engine::HasRecordInfo<T> && !std::is_convertible_v<T, engine::Json>)
    static std::string SerializeData(const T& data) {
        return engine::ToJson(Field<T>{data})["data"].Print();
    }

    // Throws std::invalid_argument with the reason when the text doesn't fit.
    template <engine::HasRecordInfo T>
    static T DeSerializeData(std::string_view data) {
        T result{};
        std::string error;
        if (!engine::FromJson(Parse(data), result, error)) {
            throw std::invalid_argument(error);
        }
        return result;
    }

    template <class T>
        requires(!engine::HasRecordInfo<T>)
    static T DeSerializeData(std::string_view data) {
        engine::Json json;
        json.Set("data", Parse(data));
        return DeSerializeData<Field<T>>(json.Print()).data;
    }

    // A document whose members are asked for by name.
    static engine::Json Parse(std::string_view data) {
        engine::Json json;
        std::string error;
        if (!engine::Json::TryParse(data, json, error)) {
            throw std::invalid_argument(error);
        }
        return json;
    }

private:
    template <class T>
    struct Field {
        T data{};
        RECORD(Field, data)
    };
};

} // namespace foundation
