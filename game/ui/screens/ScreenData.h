#pragma once
// ScreenData: what is handed to a screen with the request to open it: any value, or none.
//
//   ScreenParameter::OpenAndFocus().SetData(JobFilter{.city = "Madurai"})
//
// A text in quotes is a std::string to whoever takes it, and an object may be taken as any type that it is.

#include "engine/core/Object.h"

#include <any>
#include <optional>
#include <string>

namespace ui {

namespace detail {

template <class T>
struct IsRef : std::false_type {};

template <class T>
struct IsRef<engine::Ref<T>> : std::true_type {
    using Target = T;
};

} // namespace detail

class ScreenData {
public:
    ScreenData() = default;
    ScreenData(const char* text) : _value(std::string(text)) {}

    template <class T>
        requires(!std::is_same_v<T, ScreenData> && !std::is_pointer_v<T> && !detail::IsRef<T>::value)
    ScreenData(T value) : _value(std::move(value)) {}

    template <class T>
    ScreenData(engine::Ref<T> object) : _value(engine::Ref<engine::Object>(object)) {}

    explicit operator bool() const { return _value.has_value(); }

    // Nothing when it is of another type.
    template <class T>
    std::optional<T> As() const {
        if constexpr (detail::IsRef<T>::value) {
            const auto* object = std::any_cast<engine::Ref<engine::Object>>(&_value);
            const T target = object ? object->template As<typename detail::IsRef<T>::Target>() : T();
            return target ? std::optional<T>(target) : std::nullopt;
        } else {
            const T* value = std::any_cast<T>(&_value);
            return value ? std::optional<T>(*value) : std::nullopt;
        }
    }

private:
    std::any _value;
};

} // namespace ui
