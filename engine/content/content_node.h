#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

class Loading;

// Where a value was written that another file uses as a parameter.
struct ContentOrigin {
    Loading* loading;
    std::string place;
};

// One value of a content file: null, bool, number, text, list or object. Members keep the file's order.
class ContentNode {
public:
    enum class Kind { Null, Bool, Integer, Decimal, Text, List, Object };
    using Member = std::pair<std::string, ContentNode>;

    Kind GetKind() const { return static_cast<Kind>(m_value.index()); }
    bool IsObject() const { return GetKind() == Kind::Object; }
    bool IsList() const { return GetKind() == Kind::List; }
    bool IsText() const { return GetKind() == Kind::Text; }
    bool IsNumber() const { return GetKind() == Kind::Integer || GetKind() == Kind::Decimal; }

    // Each raises an error for a node of another kind; Number takes both kinds of number.
    bool Bool() const { return std::get<bool>(m_value); }
    std::int64_t Integer() const { return std::get<std::int64_t>(m_value); }
    double Number() const {
        return GetKind() == Kind::Integer ? static_cast<double>(Integer()) : std::get<Decimal>(m_value).number;
    }
    const std::string& DecimalAsWritten() const { return std::get<Decimal>(m_value).written; }
    const std::string& Text() const { return std::get<std::string>(m_value); }
    const std::vector<ContentNode>& Items() const { return std::get<std::vector<ContentNode>>(m_value); }
    const std::vector<Member>& Members() const { return std::get<std::vector<Member>>(m_value); }
    const ContentNode* Find(std::string_view member) const;   // null when there is none, or the node is no object
    const ContentOrigin* Origin() const { return m_origin; }  // none: it stands where it is used

    // Reads JSON, in which comments and trailing commas are allowed. Raises an error that names line and column.
    static ContentNode Parse(std::string_view text);

private:
    friend class ContentParser;
    friend class TemplateParameters;
    struct Decimal {
        double number;
        std::string written;
    };
    std::variant<std::monostate, bool, std::int64_t, Decimal, std::string, std::vector<ContentNode>,
                 std::vector<Member>>
        m_value;  // in the order of Kind
    const ContentOrigin* m_origin = nullptr;
};

}  // namespace engine
