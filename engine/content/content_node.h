#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// One value of a content file: null, bool, number, text, list or object. Members keep the file's order.
class ContentNode {
public:
    enum class Kind { Null, Bool, Integer, Decimal, Text, List, Object };
    using Member = std::pair<std::string, ContentNode>;

    Kind GetKind() const { return m_kind; }
    bool IsObject() const { return m_kind == Kind::Object; }
    bool IsList() const { return m_kind == Kind::List; }
    bool IsText() const { return m_kind == Kind::Text; }
    bool IsNumber() const { return m_kind == Kind::Integer || m_kind == Kind::Decimal; }

    // Each is meaningful for its kind only; Number for both kinds of number.
    bool Bool() const { return m_integer != 0; }
    std::int64_t Integer() const { return m_integer; }
    double Number() const { return m_kind == Kind::Integer ? static_cast<double>(m_integer) : m_decimal; }
    const std::string& Text() const { return m_text; }
    const std::vector<ContentNode>& Items() const { return m_items; }
    const std::vector<Member>& Members() const { return m_members; }
    const ContentNode* Find(std::string_view member) const;  // null when there is none

    // Reads JSON, in which comments and trailing commas are allowed. Raises an error that names line and column.
    static ContentNode Parse(std::string_view text);

private:
    friend class ContentParser;
    Kind m_kind = Kind::Null;
    std::int64_t m_integer = 0;
    double m_decimal = 0;
    std::string m_text;
    std::vector<ContentNode> m_items;
    std::vector<Member> m_members;
};

}  // namespace engine
