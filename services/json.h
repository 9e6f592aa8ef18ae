#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace services {

// A JSON value as it travels between client and server: read strictly, members in their order, numbers as written.
//
//     Json answer = Json::Object({{"level", 3}, {"decks", Json::Array({deck})}});
//     answer["currencies"]["SC"] = 120;
//     const int64_t level = answer.Get("level").AsInt();
class Json {
public:
    using Member = std::pair<std::string, Json>;
    static constexpr int MaxDepth = 32;

    Json() = default;  // null
    Json(std::nullptr_t) {}
    template <std::same_as<bool> Flag>
    Json(Flag flag) : m_value(flag) {}
    template <std::integral Whole>
    requires(!std::same_as<Whole, bool>) Json(Whole number) : m_value(Number{std::to_string(number)}) {}
    Json(double number);  // null when it is not finite
    Json(std::string text) : m_value(std::move(text)) {}
    Json(std::string_view text) : m_value(std::string(text)) {}
    Json(const char* text) : m_value(std::string(text)) {}
    static Json Object(std::initializer_list<Member> members = {});
    static Json Array(std::initializer_list<Json> items = {});

    // Nothing for a text that is not exactly one value in UTF-8, nests deeper, or names a member twice.
    static std::optional<Json> Parse(std::string_view text, int maxDepth = MaxDepth);
    // Without white space. Bytes that are no UTF-8 become U+FFFD, so that what is written can be read.
    std::string ToText() const;

    bool IsNull() const { return std::holds_alternative<std::monostate>(m_value); }
    bool IsBool() const { return std::holds_alternative<bool>(m_value); }
    bool IsNumber() const { return std::holds_alternative<Number>(m_value); }
    bool IsInt() const;  // a number without fraction or exponent that fits 64 bits
    bool IsString() const { return std::holds_alternative<std::string>(m_value); }
    bool IsArray() const { return std::holds_alternative<std::vector<Json>>(m_value); }
    bool IsObject() const { return std::holds_alternative<std::vector<Member>>(m_value); }

    // A value of another kind reads as `otherwise`, or as empty.
    bool AsBool(bool otherwise = false) const;
    int64_t AsInt(int64_t otherwise = 0) const;
    double AsDouble(double otherwise = 0.0) const;
    const std::string& AsString() const;
    const std::vector<Json>& Items() const;
    const std::vector<Member>& Members() const;
    size_t Size() const { return Items().size() + Members().size(); }

    const Json* Find(std::string_view key) const;
    bool Has(std::string_view key) const { return Find(key) != nullptr; }
    const Json& Get(std::string_view key) const;  // null when there is none
    const Json& At(size_t index) const;           // null when there is none
    const Json& operator[](std::string_view key) const { return Get(key); }

    // These make the value an object or an array first, if it is none. References last until the next addition.
    Json& operator[](std::string_view key);  // adds a null member when there is none
    Json& Add(Json item);
    void Erase(std::string_view key);

    bool operator==(const Json& other) const;  // the order of members doesn't count

private:
    struct Number {
        std::string text;
    };
    class Reader;
    void AppendTo(std::string& text) const;

    std::variant<std::monostate, bool, Number, std::string, std::vector<Json>, std::vector<Member>> m_value;
};

bool IsUtf8(std::string_view text);

}  // namespace services
