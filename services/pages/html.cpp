/*
 * Turns HTML into a flat run of open, text and close parts for a visitor. libxml builds the tree,
 * FindBody picks the body, and Walk passes over it in document order, calling enter before an
 * element's children and leave after them. The names and words handed out are views into that
 * tree, which is freed when ReadHtml returns, so a visitor copies what it keeps.
 */
#include "services/pages/html.h"

#include <libxml/HTMLparser.h>

#include <memory>

namespace services {
namespace {

std::string_view TextOf(const xmlChar* text) {
    return text ? reinterpret_cast<const char*>(text) : "";
}

// The parser writes the names of elements in lower case.
bool IsElement(const xmlNode& node, std::string_view name) {
    return node.type == XML_ELEMENT_NODE && name == TextOf(node.name);
}

std::string LinkOf(const xmlNode& node) {
    if (!IsElement(node, "a")) return {};
    for (const xmlAttr* attribute = node.properties; attribute; attribute = attribute->next) {
        // An href without a value has no child node and counts as no link.
        if (TextOf(attribute->name) == "href" && attribute->children)
            return std::string(TextOf(attribute->children->content));
    }
    return {};
}

// Depth first, without recursion: the page decides how deep it is.
template <class Enter, class Leave>
void Walk(const xmlNode& top, const Enter& enter, const Leave& leave) {
    for (const xmlNode* node = &top;;) {
        enter(*node);
        if (node->type == XML_ELEMENT_NODE && node->children) {
            node = node->children;
            continue;
        }
        leave(*node);
        // Climbs to the nearest node with a sibling and leaves each parent on the way. Stopping at
        // top keeps the walk out of top's own siblings.
        while (node != &top && !node->next) {
            node = node->parent;
            leave(*node);
        }
        if (node == &top) return;
        node = node->next;
    }
}

const xmlNode* FindBody(const xmlNode& root) {
    const xmlNode* body = nullptr;
    const auto find = [&](const xmlNode& node) {
        // The first body wins; the walk still runs to its end.
        if (!body && IsElement(node, "body")) body = &node;
    };
    Walk(root, find, [](const xmlNode&) {});
    return body;
}

}  // namespace

bool ReadHtml(std::string_view html, const std::function<void(const HtmlPart&)>& visit) {
    // This limit also keeps the size within the int that htmlReadMemory takes.
    if (html.size() > c_largestPage) return false;
    constexpr int c_options = HTML_PARSE_NONET | HTML_PARSE_NOERROR | HTML_PARSE_NOWARNING | HTML_PARSE_RECOVER;
    const std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)> page(
        htmlReadMemory(html.data(), static_cast<int>(html.size()), nullptr, "UTF-8", c_options), xmlFreeDoc);
    const xmlNode* const root = page ? xmlDocGetRootElement(page.get()) : nullptr;
    const xmlNode* const body = root ? FindBody(*root) : nullptr;
    if (!body) return false;

    using enum HtmlPart::Kind;
    const auto enter = [&](const xmlNode& node) {
        // An element without children, such as br, gets its Close right after its Open. Comments
        // and other kinds of node pass without a visit.
        if (node.type == XML_ELEMENT_NODE) visit({Open, TextOf(node.name), LinkOf(node)});
        if (node.type == XML_TEXT_NODE) visit({Text, TextOf(node.content), {}});
    };
    const auto leave = [&](const xmlNode& node) {
        if (node.type == XML_ELEMENT_NODE) visit({Close, TextOf(node.name), {}});
    };
    Walk(*body, enter, leave);
    return true;
}

}  // namespace services
