/*
 * Checks how HTML becomes a list of plain blocks and how a web view moves between such pages. The
 * first part writes the blocks of a page as one line of text and compares it with what is
 * expected. The second part serves pages from inside the process, runs the loop by hand to let a
 * load finish, and gathers the view's callbacks in one string, so their order is checked along
 * with their number.
 */
#include "services/pages/web_page.h"

#include <gmock/gmock.h>

#include "engine/base/reset.h"
#include "engine/text/markup.h"
#include "engine/time/loop.h"
#include "services/pages/html.h"
#include "services/pages/web_view.h"

namespace {

using services::PageBlock;
using services::WebView;

// Relative links start from /x/news/. A link within the site that has no query of its own takes
// over this one, so "b.html" gains "?lang=de_de", while "a.html?x" keeps its own.
constexpr const char* c_page = "https://a.example/x/news/index.html?lang=de_de";

// "h Heading", "p text", "* item", "> link -> address"
std::string Shown(std::string_view html) {
    std::string lines;
    const auto blocks = services::ReadWebPage(html, c_page);
    if (!blocks) return "no page";
    for (const PageBlock& block : *blocks) {
        // Indexed by the number of the block's kind, so the order must follow the enum. List items
        // have no letter, as their bullet or number comes from block.mark.
        const char* const marks[] = {"h", "p", "", ">"};
        lines += marks[static_cast<int>(block.kind)] + block.mark + " " + block.text;
        // "->" marks a link within the site and "=>" one that leads out of it.
        if (block.kind == PageBlock::Kind::Link) lines += (block.isSameSite ? " -> " : " => ") + block.address;
        lines += "|";
    }
    return lines;
}

TEST(WebPage, HasHeadingsParagraphsListsAndLinks) {
    // Among the cases are unclosed items, stray end tags and a path that climbs above the root and
    // stops there. The last page is refused for its size: "<body>" takes it six bytes over the
    // limit.
    const std::pair<std::string, std::string> cases[] = {
        {"<body><h2>One\n  two</h2><p>Be <b>very</b> kind.</p>bye", "h One two|p Be<b> very</b> kind.|p bye|"},
        {"<body><ul><li>a<li><p>b</p></ul><ol><li>c</li><li>d</li></ol>", "\u2022 a|\u2022 b|1. c|2. d|"},
        {"<body>one<br>two <script>no</script><style>no</style>", "p one\ntwo|"},
        {"<body><p>Read <a href='b.html'>more</a>.",
         "p Read more.|> more -> https://a.example/x/news/b.html?lang=de_de|"},
        {"<body><a href='../help/a.html?x'>Help</a>", "> Help -> https://a.example/x/help/a.html?x|"},
        {"<body><a href='../../../../up'>Up</a>", "> Up -> https://a.example/up?lang=de_de|"},
        {"<body><a href='/root'>Root</a>", "> Root -> https://a.example/root?lang=de_de|"},
        {"<body><a href='mailto:a@b.example'>Write</a>", "> Write => mailto:a@b.example|"},
        {"<body><a href='//b.example'>There</a>", "> There => https://b.example|"},
        {"<body><a href='#top'>Top</a> <a>none</a>", "p Top none|"},
        {"<body><li>loose</li></b></ul>", "\u2022 loose|"},
        {"<p>&lt;size=900&gt;", "p " + engine::EscapeMarkup("<size=900>") + "|"},
        {"", "no page"},
        {"<body>" + std::string(services::c_largestPage, 'a'), "no page"},
    };
    // Cuts the input in the message, since one of the pages is as large as the limit.
    for (const auto& [html, shown] : cases) EXPECT_EQ(Shown(html), shown) << html.substr(0, 100);
}

class WebViews : public testing::Test {
protected:
    // Runs while m_view still exists, because members are destroyed after this body.
    ~WebViews() override { engine::ResetProcess(); }

    static std::string Local(const char* path) { return std::string(services::c_localFileAddress) + path; }

    // Declared before the view, whose callbacks write to it.
    std::string m_told;
    WebView m_view{{.onMessage = [this](const std::string& text) { m_told += "says " + text + "; "; },
                    .onError = [this](const std::string&) { m_told += "error; "; },
                    .onHttpError = [this](const std::string&) { m_told += "http error; "; },
                    .onLoaded = [this](const std::string&) { m_told += "loaded; "; },
                    .onStarted = [this](const std::string&) { m_told += "started; "; }}};
};

TEST_F(WebViews, LinksOfTheSiteOpenInItAndOthersAreTold) {
    services::WebRequest::ServeLocally([](std::string_view target) {
        if (target != "/first" && target != "/second") return services::WebResponse{404, "", ""};
        return services::WebResponse{200, "<body><a href='second'>on</a><a href='https://b.example'>out</a>", ""};
    });
    m_view.LoadURL(Local("first"));
    engine::Loop::RunFrame(0.1);
    ASSERT_EQ(m_view.Page().size(), 3u);
    // The outside link goes first: it is only told to the owner and leaves the page in place.
    // Following the inner link empties the page, and its blocks with it.
    m_view.Follow(m_view.Page()[2]);
    m_view.Follow(m_view.Page()[1]);
    EXPECT_TRUE(m_view.Page().empty()) << "the next page isn't there yet";
    engine::Loop::RunFrame(0.1);
    EXPECT_EQ(m_view.History().back(), Local("second"));
    // Going back loads the page anew, which accounts for the third "started; loaded;" below.
    m_view.GoBack();
    engine::Loop::RunFrame(0.1);
    EXPECT_FALSE(m_view.CanGoBack());
    EXPECT_EQ(m_view.Progress(), 100);
    EXPECT_EQ(m_told, "started; loaded; says openExternal:https://b.example; started; loaded; started; loaded; ");
}

TEST_F(WebViews, WhatCannotBeShownIsTold) {
    services::WebRequest::ServeLocally([](std::string_view) { return services::WebResponse{404, "", ""}; });
    // The missing page is asked for and so reports a start before its 404. The other two addresses
    // are refused before anything starts.
    for (const std::string& address : {Local("lost"), std::string("file:///etc/passwd"), std::string("")}) {
        m_view.LoadURL(address);
        engine::Loop::RunFrame(0.1);
    }
    EXPECT_EQ(m_told, "started; http error; error; error; ");
}

}  // namespace
