#pragma once

#include <any>
#include <string>
#include <type_traits>

#include "engine/base/error.h"
#include "engine/types/type_info.h"

// A screen is known by its class; none is null.
using ScreenType = const engine::TypeInfo*;

// What showing a screen does to the stack of screens that "back" leads through.
enum class StackInteraction {
    PushOnto,
    PopOff,   // shows the screen below the current one
    Replace,  // takes the current one's place
    Reset,    // leaves nothing to go back to
};

// What a request hands to the hooks of the screens: any value, checked when it is read.
class ScreenPayload {
public:
    ScreenPayload() = default;
    ScreenPayload(std::nullptr_t) {}
    ScreenPayload(const char* text) : m_value(std::string(text)) {}
    template <class T>
    requires(!std::is_same_v<T, ScreenPayload>) ScreenPayload(T value) : m_value(std::move(value)) {}

    bool IsEmpty() const { return !m_value.has_value(); }

    // Null unless it is exactly a T.
    template <class T>
    const T* As() const {
        return std::any_cast<T>(&m_value);
    }

    // For a screen that can't be shown without one.
    template <class T>
    const T& Required() const {
        if (const T* const value = As<T>()) return *value;
        throw engine::Error(IsEmpty() ? "the screen needs a payload" : "the screen needs a payload of another kind");
    }

private:
    std::any m_value;
};
