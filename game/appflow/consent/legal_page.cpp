/*
 * Turns a page into label markup by walking the parts that ReadHtml reports and keeping their text
 * and boldness.
 */
#include "game/appflow/consent/legal_page.h"

#include "engine/text/markup.h"
#include "services/pages/html.h"

std::optional<std::string> LegalPageText(std::string_view html) {
    using enum services::HtmlPart::Kind;
    std::string text;
    int boldDepth = 0;
    const bool isPage = services::ReadHtml(html, [&](const services::HtmlPart& part) {
        if (part.kind == Text) {
            // Escaped before the bold tags are added, so that markup written in the page's own
            // text shows as plain characters.
            const std::string words = engine::EscapeMarkup(part.text);
            text += boldDepth > 0 ? "<b>" + words + "</b>" : words;
        } else if (part.text == "b") {
            // A depth rather than a flag: after two opening tags and one closing tag it is 1, and
            // the text is still bold.
            boldDepth += part.kind == Open ? 1 : -1;
        }
    });
    return isPage ? std::optional(text) : std::nullopt;
}
