/*
 * Turns JSON text into a tree of nodes. The rapidjson reader calls ContentParser for each part;
 * finished values wait on m_stack and member names on m_names until the list or object around them
 * ends and takes them off. After a good read one node is left, the root, which Parse moves out. A
 * handler that returns false stops the reader, and so a repeated name becomes an error with its
 * place.
 */
#include "engine/content/content_node.h"

#include <algorithm>
#include <charconv>
#include <iterator>

#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

#include "engine/base/error.h"

namespace engine {

// Builds the nodes as the reader hands over their parts. A list or object takes its items from the end of the stack.
class ContentParser : public rapidjson::BaseReaderHandler<> {
public:
    bool Null() { return Push(std::monostate()); }
    bool Bool(bool value) { return Push(value); }
    // Tried as a whole number first, which must use up all the text: "12" becomes an Integer,
    // while "1.5" and "1e3" stop early and become Decimals. So does 9223372036854775808, one too
    // large for 64 bits.
    bool RawNumber(const char* text, rapidjson::SizeType length, bool) {
        const char* const end = text + length;
        std::int64_t whole = 0;
        const std::from_chars_result read = std::from_chars(text, end, whole);
        if (read.ec == std::errc() && read.ptr == end) return Push(whole);
        double number = 0;  // stays so for one that is too small
        std::from_chars(text, end, number);
        return Push(ContentNode::Decimal{number, std::string(text, end)});
    }
    bool String(const char* text, rapidjson::SizeType length, bool) { return Push(std::string(text, length)); }

    bool StartObject() { return true; }
    bool Key(const char* name, rapidjson::SizeType length, bool) {
        m_names.emplace_back(name, length);
        return true;
    }
    // Inner objects have taken their parts by now, so the last count names and values are this
    // object's. In {"a":1,"b":{"c":2}} the inner end takes "c" and 2 and pushes an object; the
    // outer end takes "a", "b" and both values.
    bool EndObject(rapidjson::SizeType count) {
        const auto names = m_names.end() - count;
        const auto values = m_stack.end() - count;
        std::vector<ContentNode::Member> members;
        members.reserve(count);
        for (std::size_t i = 0; i < count; ++i) members.emplace_back(std::move(names[i]), std::move(values[i]));
        m_names.erase(names, m_names.end());
        m_stack.erase(values, m_stack.end());
        m_twice = NameUsedTwice(members);
        // False ends the reading with a general error code; m_twice tells Parse the real cause.
        return m_twice.empty() && Push(std::move(members));
    }

    bool StartArray() { return true; }
    bool EndArray(rapidjson::SizeType count) {
        const auto first = m_stack.end() - count;
        std::vector<ContentNode> items(std::make_move_iterator(first), std::make_move_iterator(m_stack.end()));
        m_stack.erase(first, m_stack.end());
        return Push(std::move(items));
    }

    // Only after a read without error, when the stack holds just the root.
    ContentNode TakeRoot() { return std::move(m_stack.back()); }
    const std::string& NameUsedTwice() const { return m_twice; }

private:
    template <class T>
    bool Push(T&& value) {
        m_stack.emplace_back().m_value = std::forward<T>(value);
        return true;
    }

    // Of two members with one name, one would be lost without a word.
    static std::string NameUsedTwice(const std::vector<ContentNode::Member>& members) {
        // Up to here comparing all pairs takes at most 496 comparisons; larger objects are sorted
        // instead, so the work doesn't grow with the square.
        constexpr std::size_t few = 32;
        if (members.size() <= few) {
            for (std::size_t i = 1; i < members.size(); ++i) {
                for (std::size_t j = 0; j < i; ++j) {
                    if (members[i].first == members[j].first) return members[i].first;
                }
            }
            return {};
        }
        std::vector<std::string_view> names;
        for (const auto& member : members) names.push_back(member.first);
        std::sort(names.begin(), names.end());
        const auto twice = std::adjacent_find(names.begin(), names.end());
        return twice == names.end() ? std::string() : std::string(*twice);
    }

    std::vector<ContentNode> m_stack;
    std::vector<std::string> m_names;
    std::string m_twice;
};

namespace {

// Line and column count from 1, columns in bytes. For offset 4 in a text that starts with "{", a
// line break and two spaces, the line is 2 and the column 4 - 2 + 1 = 3.
std::string PlaceInText(std::string_view text, std::size_t offset) {
    const std::string_view before = text.substr(0, offset);
    const auto line = std::count(before.begin(), before.end(), '\n') + 1;
    const auto column = before.size() - (before.rfind('\n') + 1) + 1;
    return "line " + std::to_string(line) + ", column " + std::to_string(column) + ": ";
}

}  // namespace

ContentNode ContentNode::Parse(std::string_view text) {
    constexpr unsigned flags = rapidjson::kParseInsituFlag | rapidjson::kParseCommentsFlag |
                               rapidjson::kParseTrailingCommasFlag | rapidjson::kParseNumbersAsStringsFlag;
    // The reader decodes strings in place and needs a zero at the end, so it works on a copy; text
    // stays unchanged for PlaceInText.
    std::string changedByReading(text);
    rapidjson::InsituStringStream stream(changedByReading.data());
    rapidjson::Reader reader;
    ContentParser parser;
    const rapidjson::ParseResult result = reader.Parse<flags>(stream, parser);
    if (result) return parser.TakeRoot();

    const std::string place = PlaceInText(text, result.Offset());
    // The place is the end of the object, where the repetition is noticed, not the second name.
    if (!parser.NameUsedTwice().empty()) throw Error(place + "\"" + parser.NameUsedTwice() + "\" is there twice");
    throw Error(place + rapidjson::GetParseError_En(result.Code()));
}

const ContentNode* ContentNode::Find(std::string_view member) const {
    if (!IsObject()) return nullptr;
    for (const auto& [name, node] : Members()) {
        if (name == member) return &node;
    }
    return nullptr;
}

}  // namespace engine
