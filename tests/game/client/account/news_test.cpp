#include <fstream>

#include "engine/content/asset_bundle.h"
#include "game/core/settings/settings.h"
#include "game/frontend/account/news.h"
#include "game/frontend/account/news_feed.h"
#include "game/frontend/account/whats_new_dialog.h"
#include "game/frontend/whats_new/whats_new_manager.h"
#include "game/online/providers/property_provider.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "tests/game/client/account/account_fixture.h"

namespace {

using testing::ElementsAre;

std::string Feed(const std::string& items) {
    return "<rss><channel>" + items + "</channel></rss>";
}
std::string Item(const std::string& identity) {
    return "<item><guid>" + identity + "</guid></item>";
}

TEST(NewsFeed, OnlyTheIdentitiesOfASoundFeedAreRead) {
    const struct {
        std::string document;
        std::vector<std::string> identities;
    } cases[] = {
        {Feed(Item("a") + Item("b &amp; <![CDATA[<c>]]>")), {"a", "b & <c>"}},
        {"\xEF\xBB\xBF" + Feed(Item("a")), {"a"}},
        {"<!DOCTYPE rss><x><y>" + Feed(Item("a")) + "</y>" + Feed(Item("b")) + "</x>", {"a"}},
        {Feed("<item/>" + Item("") + "<x>" + Item("nested") + "</x>" + Item("a")), {"a"}},
        {Feed(Item("two\nlines&#10;")), {"two lines "}},
        {"", {}},
        {"<rss>" + Item("a") + "</rss>", {}},
        {"<rss><channel>" + Item("a"), {}},
        {"<!DOCTYPE rss [<!ENTITY e 'boom'>]>" + Feed(Item("&e;")), {}},
        {Feed(Item(std::string(NewsFeed::c_mostBytes, 'a'))), {}},
    };
    for (const auto& [document, identities] : cases) {
        EXPECT_EQ(NewsFeed::ReadIdentities(document), identities) << document.substr(0, 200);
    }
}

class News : public AccountTest {
protected:
    static void Serve(int code, std::string body) {
        services::WebRequest::ServeLocally([=](std::string_view) { return services::WebResponse{code, body, ""}; });
    }
    void ShowAnew() {
        if (m_button) engine::DestroyNow(m_button.Get());
        m_button = MakeOnCanvas("frontend/account/news_button");
    }
    static std::string Badge() { return IsShown("Unseen") ? TextAt("Unseen", "Amount") : ""; }

    engine::Ref<engine::SceneObject> m_button;
};

TEST_F(News, TheServersOwnItemsCountUntilThePageIsOpened) {
    ShowAnew();
    EXPECT_EQ(Badge(), "2");
    Click("OpenNews");
    const engine::Ref<CorvaneWebView> page = At("WebPage").GetComponent<CorvaneWebView>();
    EXPECT_THAT(page->WebView()->History(), ElementsAre(testing::EndsWith("/news/index.html?lang=en_gb")));
    EXPECT_EQ(Badge(), "");
    Click("Done");
    EXPECT_FALSE(HasDialog());

    Restart();
    ShowAnew();
    EXPECT_TRUE(IsShown("OpenNews"));
    EXPECT_EQ(Badge(), "");
}

TEST_F(News, ButtonAndBadgeFollowTheAnswer) {
    std::string twelve = Item("with a\nline feed") + Item("no \xFF text");
    for (int i = 0; i < 10; ++i) twelve += Item(std::to_string(i));
    const struct {
        int code;
        std::string body;
        bool hasButton;
        const char* badge;
    } cases[] = {{404, Feed(twelve), false, ""},
                 {200, "<rss", true, ""},
                 {200, Feed(twelve), true, "9+"},
                 {200, Feed(twelve), true, ""},
                 {200, Feed(twelve + Item("later")), true, "1"}};
    for (const auto& [code, body, hasButton, badge] : cases) {
        Serve(code, body);
        ShowAnew();
        EXPECT_EQ(IsShown("OpenNews"), hasButton) << body;
        EXPECT_EQ(Badge(), badge) << body;
        if (!hasButton) continue;
        Click("OpenNews");
        Click("Done");
    }
}

TEST_F(News, AFailedFetchIsTriedAgainAtTheNextEnabling) {
    Serve(500, "");
    ShowAnew();
    Serve(200, Feed(Item("a")));
    m_button->SetActive(false);
    m_button->SetActive(true);
    RunFor(0.5);
    EXPECT_EQ(Badge(), "1");
}

TEST_F(News, OnlyWebAddressesAreShown) {
    EXPECT_EQ(NewsFeedParent::WithLanguage("https://a.example/?b=c"), "https://a.example/?b=c&lang=en_gb");
    DialogDefinition_EmbeddedWebView(true, "Title", "", "", "file:///etc/passwd").EnqueueNow();
    RunFor(1);
    EXPECT_EQ(At("WebPage").GetComponent<CorvaneWebView>()->WebView(), nullptr);
}

TEST_F(News, AFeedThatIsAFileIsNotRead) {
    const std::filesystem::path feed = folder / "feed.xml";
    std::ofstream(feed) << Feed(Item("secret"));
    const_cast<WebData*>(PropertyProvider::WebData())->newsFeedRssUrl = "file://" + feed.string();
    ShowAnew();
    RunFor(1);
    EXPECT_FALSE(IsShown("OpenNews"));
}

// A release that has more to tell.
class DialogDefinition_ThreePages
    : public DialogDefinition_Base<DialogInstance<UIDialog_WhatsNew, DialogDefinition_ThreePages>> {};

class WhatsNew : public AccountTest {
protected:
    void SetUp() override {
        AccountTest::SetUp();
        const std::string page = R"({"into": "*/Pages", "extends": "frontend/account/parts/new_page",
                                     "with": {"title": "STR_OK", "description": "STR_OK", "sprite": "ui/icons/gift"}})";
        engine::AssetBundle::Open(
            "release", {{"resources/Dialogs/DLG_ThreePages.json",
                         R"({"extends": "resources/Dialogs/DLG_WhatsNew", "children": [)" + page + "," + page + "]}"}});
    }
    void ShowThreePages() {
        WhatsNewManager::EnableDisplayNewFeatures();
        DialogDefinition_ThreePages().EnqueueNow();
        RunFor(1);
    }
};

TEST_F(WhatsNew, AFilterKeepsOrRemovesAPage) {
    using enum FilterAction;
    constexpr QM::Language en_GB = QM::Language::en_GB, fr_FR = QM::Language::fr_FR;
    using enum WhatsNew_ContentPage::PlatformFilter;
    const struct {
        FilterAction byLanguage;
        std::vector<QM::Language> languages;
        FilterAction byPlatform;
        std::vector<WhatsNew_ContentPage::PlatformFilter> platforms;
        bool stays;
    } cases[] = {{ShowTo, {}, None, {iOS}, true},
                 {ShowTo, {fr_FR}, ShowTo, {Android}, false},
                 {ShowTo, {fr_FR, en_GB}, HideFrom, {iOS}, true},
                 {HideFrom, {en_GB}, HideFrom, {}, false},
                 {HideFrom, {fr_FR}, HideFrom, {Android}, false},
                 {HideFrom, {fr_FR}, ShowTo, {iOS}, false}};
    auto& page = *Make("resources/Dialogs/DLG_WhatsNew").GetComponentBelow<WhatsNew_ContentPage>();
    for (const auto& row : cases) {
        page.m_languageAction = row.byLanguage;
        page.m_selectedLanguages = row.languages;
        page.m_platformAction = row.byPlatform;
        page.m_selectedPlatforms = row.platforms;
        EXPECT_EQ(page.IsForThisPlayer(), row.stays) << "row " << &row - cases;
    }
}

TEST_F(WhatsNew, ContinueClosesItAfterTheLastPageThatIsLeft) {
    const auto& original =
        dynamic_cast<engine::SceneObject&>(*engine::Content::Load("resources/Dialogs/DLG_ThreePages"));
    const auto pages = original.GetComponentsBelow<WhatsNew_ContentPage>(engine::Inactive::Include);
    const int count = static_cast<int>(pages.size());
    ASSERT_EQ(count, 3);
    for (const auto& [hidden, clicks] : {std::pair(0, count), std::pair(1, count - 1), std::pair(count, 1)}) {
        for (int i = 0; i < hidden; ++i) {
            pages[i]->m_platformAction = FilterAction::HideFrom;
            pages[i]->m_selectedPlatforms = {WhatsNew_ContentPage::PlatformFilter::Android};
        }
        engine::StoredSettings::Delete("FeaturesVersion");
        ShowThreePages();
        EXPECT_EQ(IsShown("Tournament"), hidden == 0);
        EXPECT_EQ(engine::Scenes::FindFirst<UIDialog_WhatsNew>()->IsEmpty(), hidden == count);
        for (int click = 0; click < clicks; ++click) {
            EXPECT_EQ(WhatsNewManager::TryGetSavedVersionNumber(), "") << hidden;
            Click("Continue");
        }
        EXPECT_FALSE(HasDialog()) << hidden;
        EXPECT_FALSE(WhatsNewManager::GetDisplayNewFeatures());
        EXPECT_EQ(WhatsNewManager::TryGetSavedVersionNumber(), QM::Settings::Instance().WhatsNewVersion);
    }
}

TEST_F(WhatsNew, ASwipeTurnsThePage) {
    ShowThreePages();
    engine::InputSource::SetMousePresent(true);
    MoveMouseTo(At("Scroller"), {300, 0});
    engine::InputSource::Press(engine::MouseButton::Left);
    for (int way = 300; way >= -300; way -= 100) MoveMouseTo(At("Scroller"), {static_cast<float>(way), 0});
    engine::InputSource::Release(engine::MouseButton::Left);
    RunFor(1);
    Click("Continue");
    EXPECT_TRUE(HasDialog()) << "one is left";
    Click("Continue");
    EXPECT_FALSE(HasDialog());
}

}  // namespace
