#include "game/appflow/consent/legal_page.h"

#include <libxml/HTMLparser.h>

#include <memory>

#include "engine/text/markup.h"

namespace {

// The parser writes the names of elements in lower case.
bool IsElement(const xmlNode& node, std::string_view name) {
    return node.type == XML_ELEMENT_NODE && name == reinterpret_cast<const char*>(node.name);
}

// Depth first, without recursion: the page decides how deep it is. `visit` is told whether a <b> lies around the node.
template <class Visit>
void Walk(const xmlNode& top, const Visit& visit) {
    int boldDepth = 0;
    for (const xmlNode* node = &top;;) {
        visit(*node, boldDepth > 0);
        if (node->type == XML_ELEMENT_NODE && node->children) {
            if (IsElement(*node, "b")) ++boldDepth;
            node = node->children;
            continue;
        }
        while (node != &top && !node->next) {
            node = node->parent;
            if (IsElement(*node, "b")) --boldDepth;
        }
        if (node == &top) return;
        node = node->next;
    }
}

}  // namespace

std::optional<std::string> LegalPageText(std::string_view html) {
    if (html.size() > c_largestLegalPage) return std::nullopt;
    constexpr int c_options = HTML_PARSE_NONET | HTML_PARSE_NOERROR | HTML_PARSE_NOWARNING | HTML_PARSE_RECOVER;
    const std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)> page(
        htmlReadMemory(html.data(), static_cast<int>(html.size()), nullptr, "UTF-8", c_options), xmlFreeDoc);
    const xmlNode* const root = page ? xmlDocGetRootElement(page.get()) : nullptr;
    if (!root) return std::nullopt;

    const xmlNode* body = nullptr;
    Walk(*root, [&](const xmlNode& node, bool) {
        if (!body && IsElement(node, "body")) body = &node;
    });
    if (!body) return std::nullopt;

    std::string text;
    Walk(*body, [&](const xmlNode& node, bool bold) {
        if (node.type != XML_TEXT_NODE || !node.content) return;
        const std::string words = engine::EscapeMarkup(reinterpret_cast<const char*>(node.content));
        text += bold ? "<b>" + words + "</b>" : words;
    });
    return text;
}
