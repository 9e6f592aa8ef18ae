#include "game/frontend/account/news_feed.h"

#include <pugixml.hpp>

#include "engine/text/utf8.h"

namespace {

bool DeclaresEntities(const pugi::xml_document& feed) {
    return !feed.find_child([](pugi::xml_node node) {
                    return node.type() == pugi::node_doctype &&
                           std::string_view(node.value()).find("<!ENTITY") != std::string_view::npos;
                })
                .empty();
}

// The seen ones are stored as lines of UTF-8: what is no such line would never be found among them.
std::string IdentityIn(pugi::xml_node guid) {
    std::string identity;
    for (const pugi::xml_node text : guid.children()) {
        for (const char32_t character : engine::CharactersOf(text.value())) {
            engine::AppendCharacter(identity, character == '\n' ? U' ' : character);
        }
    }
    return identity;
}

}  // namespace

std::vector<std::string> NewsFeed::ReadIdentities(std::string_view document) {
    constexpr unsigned c_options = pugi::parse_default | pugi::parse_doctype;
    pugi::xml_document feed;
    if (document.size() > c_mostBytes) return {};
    if (!feed.load_buffer(document.data(), document.size(), c_options, pugi::encoding_utf8)) return {};
    if (DeclaresEntities(feed)) return {};

    const auto isChannel = [](pugi::xml_node node) { return node.name() == std::string_view("channel"); };
    std::vector<std::string> identities;
    for (const pugi::xml_node item : feed.find_node(isChannel).children("item")) {
        std::string identity = IdentityIn(item.child("guid"));
        if (!identity.empty()) identities.push_back(std::move(identity));
    }
    return identities;
}
