#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/pools/slot_map.h"
#include "game/core/text/xml_resources.h"

namespace QM {

struct TextBlockEntry {
    std::string m_stringID;
    std::string m_string;
};

// Texts for all platforms (no name, or "all"), or those that differ on one.
struct TextList {
    std::string Platform;
    std::vector<TextBlockEntry> StringList;
};

// A table of texts by id, in one language.
class TextBlock : public XmlResource {
public:
    static XmlSerializer Serializer();

    // Joins the general list and the platform's own. An id that occurs twice in the general one raises an error.
    void TransferToDictionary(std::string_view platform);

    std::optional<std::string> GetString(std::string_view strID) const;     // nothing for an empty text
    std::optional<std::string> TryGetString(std::string_view strID) const;  // an empty text, too
    void Add(const std::string& strID, const std::string& text);            // raises an error for an id that is there
    void Join(const TextBlock& other);                                      // all of its texts, by Add
    // Ids whose id or text contains it, in the table's order, ignoring case.
    std::vector<std::string> Search(std::string_view searchString, int maxResults) const;

    std::vector<TextList> TextLists;  // as read; empty once transferred

private:
    SlotMap<std::string, std::string, std::hash<std::string_view>> m_textDict;
};

}  // namespace QM
