/*
 * Reads and writes tables of texts as XML and looks texts up by id. A block comes from the reader
 * with its lists as they stand in the XML, and lookups find none of those texts until
 * TransferToDictionary has merged the lists for one platform into the dictionary. The writer works
 * from the lists, not from the dictionary, so texts that were transferred or added by Add aren't
 * written.
 */
#include "game/core/text/text_block.h"

#include <algorithm>

#include "engine/base/error.h"
#include "game/core/text/string_extension_methods.h"
#include "game/core/text/unicode.h"

namespace QM {

XmlSerializer TextBlock::Serializer() {
    XmlSerializer serializer;
    serializer.read = [](const XmlElement& element) {
        auto block = std::make_unique<TextBlock>();
        element.ForEachChild("TextList", [&](const XmlElement& listElement) {
            TextList& list = block->TextLists.emplace_back();
            list.Platform = listElement.Attribute("Platform");
            listElement.ForEachChild("Str", [&](const XmlElement& text) {
                list.StringList.push_back({text.Attribute("ID"), text.Attribute("Loc")});
            });
        });
        return block;
    };
    serializer.write = [](const XmlResource& resource, XmlElement& element) {
        // The cast is unchecked, so the type name given along with a resource must lead here for
        // text blocks alone.
        for (const TextList& list : static_cast<const TextBlock&>(resource).TextLists) {
            element.AddChild("TextList", [&](XmlElement& listElement) {
                listElement.SetAttribute("Platform", list.Platform);
                for (const TextBlockEntry& entry : list.StringList) {
                    listElement.AddChild("Str", [&](XmlElement& text) {
                        text.SetAttribute("ID", entry.m_stringID);
                        text.SetAttribute("Loc", entry.m_string);
                    });
                }
            });
        }
    };
    return serializer;
}

void TextBlock::TransferToDictionary(std::string_view platform) {
    // Taking the lists out empties the member. A second call without new lists clears the
    // dictionary and leaves it empty.
    const std::vector<TextList> lists = std::exchange(TextLists, {});
    // Takes the first list that fits and ignores later ones for the same platform; no match gives
    // an empty list.
    const auto firstOf = [&](auto isWanted) {
        const auto found = std::find_if(lists.begin(), lists.end(), isWanted);
        return found == lists.end() ? std::vector<TextBlockEntry>() : found->StringList;
    };
    m_textDict.Clear();
    const auto general =
        firstOf([](const TextList& list) { return list.Platform.empty() || FoldCase(list.Platform) == "all"; });
    for (const TextBlockEntry& entry : general) Add(entry.m_stringID, entry.m_string);
    const auto own = firstOf([&](const TextList& list) { return FoldCase(list.Platform) == FoldCase(platform); });
    // The platform's text replaces the general one, so this must follow the general list and can't
    // go through Add, which raises an error for an id that is there.
    for (const TextBlockEntry& entry : own) m_textDict[entry.m_stringID] = entry.m_string;
}

std::optional<std::string> TextBlock::TryGetString(std::string_view strID) const {
    const std::string* text = m_textDict.Find(strID);
    return text ? std::optional(*text) : std::nullopt;
}

std::optional<std::string> TextBlock::GetString(std::string_view strID) const {
    std::optional<std::string> text = TryGetString(strID);
    return text && !text->empty() ? text : std::nullopt;
}

void TextBlock::Add(const std::string& strID, const std::string& text) {
    if (m_textDict.Contains(strID)) throw engine::Error("the text \"" + strID + "\" occurs twice");
    m_textDict[strID] = text;
}

void TextBlock::Join(const TextBlock& other) {
    // Texts joined before a clash of ids stay in this table.
    for (const auto& [id, text] : other.m_textDict) Add(id, text);
}

std::vector<std::string> TextBlock::Search(std::string_view searchString, int maxResults) const {
    const auto contains = [&](const std::string& text) {
        return StringExtensionMethods::Contains(text, searchString, StringComparison::OrdinalIgnoreCase);
    };
    std::vector<std::string> found;
    for (const auto& [id, text] : m_textDict) {
        if (!contains(id) && !contains(text)) continue;
        found.push_back(id);
        if (static_cast<int>(found.size()) >= maxResults) break;
    }
    return found;
}

}  // namespace QM
