/*
 * Turns a page into a flat list of headings, texts, list items and links. ReadHtml feeds its parts
 * to PageReader::Visit, which drops unseen elements and hands the rest to Open, Close and Write.
 * These gather the words in m_block and the finished links in m_links, and EndBlock moves both to
 * m_blocks at the borders of block elements. TakeBlocks moves the list out, so it comes once,
 * after the last part.
 */
#include "services/pages/web_page.h"

#include <algorithm>
#include <utility>

#include "engine/text/markup.h"
#include "services/pages/html.h"

namespace services {
namespace {

// Add drops what comes after these without an error.
constexpr std::size_t c_mostBlocks = 400;
constexpr std::string_view c_headings[] = {"h1", "h2", "h3", "h4", "h5", "h6"};
constexpr std::string_view c_blocks[] = {"body", "p",          "div",     "li",      "ul",     "ol",
                                         "dl",   "dt",         "dd",      "section", "header", "footer",
                                         "main", "blockquote", "article", "table",   "tr",     "pre"};
constexpr std::string_view c_unseen[] = {"script", "style", "noscript", "template", "title"};

template <std::size_t N>
bool IsOneOf(std::string_view name, const std::string_view (&names)[N]) {
    return std::ranges::find(names, name) != std::end(names);
}

// A colon counts only before the first slash, question mark or hash: "mailto:x" has a scheme,
// "a/b:c" has none.
bool HasScheme(std::string_view link) {
    const std::size_t colon = link.find_first_of(":/?#");
    return colon != link.npos && link[colon] == ':';
}

// Of a link within the same site. The page's own query goes with it: it may name the language.
std::string AddressFrom(const std::string& page, std::string link) {
    // On a page at /en/x?l=de, the link "../y#top" becomes /y?l=de, while "y?l=fr" becomes
    // /en/y?l=fr: a link with a query of its own doesn't get the page's.
    const std::size_t queryAt = std::min(page.find_first_of("?#"), page.size());
    const std::string path = page.substr(0, queryAt), query = page.substr(queryAt, page.find('#') - queryAt);
    const std::size_t host = path.find("://") == path.npos ? 0 : path.find("://") + 3;
    const std::size_t root = std::min(path.find('/', host), path.size());
    std::size_t from = link.starts_with('/') ? root : std::max(path.rfind('/') + 1, root);
    // Each "../" drops one folder. The search starts at from - 2 to pass over the slash that ends
    // the current folder, and root + 1 stops it at the top of the site, however many there are.
    for (; link.starts_with("../"); link.erase(0, 3)) from = std::max(path.rfind('/', from - 2) + 1, root + 1);
    const std::string address = path.substr(0, from) + link.substr(0, link.find('#'));
    return link.find('?') == link.npos ? address + query : address;
}

class PageReader {
public:
    explicit PageReader(const std::string& pageAddress) : m_pageAddress(pageAddress) {}

    void Visit(const HtmlPart& part) {
        // The kind matters, as a text part may consist of just the word "title". Counting instead
        // of a flag keeps a style inside a noscript from ending the hiding early.
        if (IsOneOf(part.text, c_unseen) && part.kind != HtmlPart::Kind::Text) {
            m_unseen += part.kind == HtmlPart::Kind::Open ? 1 : -1;
        } else if (m_unseen > 0) {
            return;
        } else if (part.kind == HtmlPart::Kind::Text) {
            Write(part.text);
        } else {
            part.kind == HtmlPart::Kind::Open ? Open(part) : Close(part.text);
        }
    }

    std::vector<PageBlock> TakeBlocks() {
        EndBlock();
        return std::move(m_blocks);
    }

private:
    void Open(const HtmlPart& element) {
        const std::string_view name = element.text;
        const bool isHeading = IsOneOf(name, c_headings);
        const bool isBlock = isHeading || IsOneOf(name, c_blocks);
        // Must come before the kind and mark are set, since EndBlock resets them. With a p inside
        // an li, the block is still empty when p opens, so it remains an item with its mark.
        if (isBlock && !m_block.text.empty()) EndBlock();  // an empty one around it says what this one is
        if (isHeading) m_block.kind = PageBlock::Kind::Heading;
        if (name == "ul" || name == "ol") m_lists.push_back(name == "ol" ? 1 : 0);
        if (name == "li") BeginItem();
        if (name == "b" || name == "strong") ++m_bold;
        if (name == "br") m_block.text += '\n';
        if (name == "a") m_link = LinkTo(element.link);
    }

    void Close(std::string_view name) {
        // A link around a whole block is still open here; it joins m_links when it closes and is
        // added by the next EndBlock.
        if (IsOneOf(name, c_headings) || IsOneOf(name, c_blocks)) EndBlock();
        if ((name == "ul" || name == "ol") && !m_lists.empty()) m_lists.pop_back();
        // Can't fall below zero: ReadHtml closes each element that it opened.
        if (name == "b" || name == "strong") --m_bold;
        if (name == "a" && m_link) m_links.push_back(*std::exchange(m_link, std::nullopt));
    }

    void BeginItem() {
        // The first item of an ol takes "1." and leaves 2 for the next. An item of a ul, or one
        // outside a list, gets the dot.
        const int number = m_lists.empty() ? 0 : m_lists.back();
        m_block.kind = PageBlock::Kind::Item;
        m_block.mark = number > 0 ? std::to_string(number) + "." : "\u2022";
        if (number > 0) ++m_lists.back();
    }

    std::optional<PageBlock> LinkTo(const std::string& link) const {
        // A link within the page gives none, so its words stay plain text.
        if (link.empty() || link.starts_with('#')) return {};
        // A link with a scheme counts as another site, even if it names this page's host.
        const bool isSameSite = !HasScheme(link) && !link.starts_with("//");
        const std::string address = isSameSite ? AddressFrom(m_pageAddress, link) : link;
        return PageBlock{PageBlock::Kind::Link, "", "", link.starts_with("//") ? "https:" + link : address, isSameSite};
    }

    // Any white space between two words is one space.
    void Write(std::string_view text) {
        std::string words;
        for (const char character : text) {
            if (std::string_view(" \t\r\n\f").find(character) != std::string_view::npos) {
                // The flag outlives the call, so a space at the end of one part comes before the
                // next part's first word: "a " and then "b" add "a" and " b".
                m_space = true;
                continue;
            }
            const bool isFirst = words.empty() && (m_block.text.empty() || m_block.text.back() == '\n');
            // The exchange comes first, so that a space swallowed at the start of a block or line
            // is also forgotten.
            if (std::exchange(m_space, false) && !isFirst) words += ' ';
            words += character;
        }
        if (words.empty()) return;
        // Escaped before the bold tags are put around it, so that these stay tags.
        const std::string shown = engine::EscapeMarkup(words);
        m_block.text += m_bold > 0 ? "<b>" + shown + "</b>" : shown;
        // A link's text starts without the space that parts it from the sentence. There is a
        // character to find, since a space is added only ahead of one.
        if (m_link) m_link->text += m_link->text.empty() ? shown.substr(shown.find_first_not_of(' ')) : shown;
    }

    void EndBlock() {
        // A paragraph that is nothing but the link "More" becomes one Link block, instead of a
        // text and a link with the same words.
        const bool isOnlyALink = m_links.size() == 1 && m_links.front().text == m_block.text;
        if (!isOnlyALink) Add(m_block);
        for (const PageBlock& link : m_links) Add(link);
        m_links.clear();
        m_block = {};
        m_space = false;
    }

    void Add(const PageBlock& block) {
        if (!block.text.empty() && m_blocks.size() < c_mostBlocks) m_blocks.push_back(block);
    }

    // A reference: the address must outlive the reader.
    const std::string& m_pageAddress;
    std::vector<PageBlock> m_blocks;
    PageBlock m_block;
    std::vector<PageBlock> m_links;   // of this block
    std::optional<PageBlock> m_link;  // while it is open
    std::vector<int> m_lists;         // the next number of each; 0 for one without
    int m_bold = 0;
    int m_unseen = 0;
    bool m_space = false;
};

}  // namespace

std::optional<std::vector<PageBlock>> ReadWebPage(std::string_view html, const std::string& pageAddress) {
    PageReader reader(pageAddress);
    if (!ReadHtml(html, [&](const HtmlPart& part) { reader.Visit(part); })) return std::nullopt;
    return reader.TakeBlocks();
}

}  // namespace services
