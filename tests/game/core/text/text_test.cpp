/*
 * Exercises the way from stored texts to what a player reads: languages, cultures, text blocks and
 * version strings. Tests on the fixture work with the game's own content; they set fields of the
 * current device, and Languages chooses a language from those. The TextBlock tests bring their own
 * XML: XmlResourceContainer reads it into XmlResources, from where a block is fetched and then
 * reduced to one platform's texts with TransferToDictionary before it is asked for any. Device,
 * languages and resources are shared by the whole process, so a test that fills them has to reset
 * them at its end.
 */
#include "game/core/text/text.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/device/device.h"
#include "engine/engine.h"
#include "game/core/core_types.h"
#include "game/core/data/version_number.h"
#include "game/core/settings/settings.h"
#include "game/core/text/culture.h"
#include "game/core/text/localisation_settings.h"
#include "game/core/text/text_block.h"

using namespace QM;

namespace {

// With the game's own languages and texts.
class TextTest : public testing::Test {
protected:
    // Gives each test the same German locale to start from; a test that needs another overwrites
    // it before it asks for a language or culture.
    TextTest() {
        engine::RegisterEngineTypes();
        RegisterCoreTypes();
        engine::Content::Open();
        engine::Device::Current().locale = "de_DE";
    }
    // Runs even when a check has failed or thrown, so a chosen language or locale can't leak into
    // the next test.
    ~TextTest() override { engine::ResetProcess(); }
};

TEST_F(TextTest, TextsFollowTheLanguage) {
    engine::Device::Current().language = engine::DeviceLanguage::German;
    // Initialise picks the language from the device, so the device's language has to be set before
    // this call.
    Languages::Initialise(false);
    EXPECT_EQ(Text::Get("STR_RESULTS_WIN"), "Sieger");
    // Format takes no culture here and uses the current one: German groups thousands with a dot
    // and puts a comma before the decimals.
    EXPECT_EQ(Format("{0:N1}", 1234.5), "1.234,5");

    int changes = 0;
    // Added after Initialise, so that the count covers only the switches made below.
    Languages::Event_OnLanguageChange().Add([&] { ++changes; });
    Languages::SetCurrentLanguage(Language::ja_JP);
    EXPECT_EQ(Text::Get("STR_RESULTS_WIN"), "勝者");
    EXPECT_EQ(Text::GetFormatted("STR_NETWORK_WAITING_FOR_PLAYER", "Ann"), "Annを待っています…");
    // A language that isn't offered is ignored without an error: Japanese stays, and no event is
    // raised, which leaves the count at 1.
    Languages::SetCurrentLanguage(Language::fr_FR);
    EXPECT_EQ(Languages::GetCurrentLanguage(), Language::ja_JP) << "not offered";
    EXPECT_EQ(changes, 1);
}

TEST_F(TextTest, AnUnsupportedDeviceLanguageGetsTheFirstOne) {
    engine::Device::Current().language = engine::DeviceLanguage::Korean;
    Languages::Initialise(false);
    EXPECT_EQ(Languages::GetCurrentLanguage(), Language::en_GB);
}

TEST_F(TextTest, AnAndroidDeviceTellsTheChineseScriptThroughItsLocale) {
    engine::Device::Current().platform = "Android";
    engine::Device::Current().language = engine::DeviceLanguage::Chinese;
    // The device language says only "Chinese", so the locale decides. Just zh_TW leads to the
    // Taiwanese texts here, while Hong Kong gets zh_CN. The system language is worked out anew at
    // each call, without Initialise.
    for (const auto& [locale, language] : {std::pair("zh_TW", Language::zh_TW), std::pair("zh_HK", Language::zh_CN)}) {
        engine::Device::Current().locale = locale;
        EXPECT_EQ(Languages::GetSystemQMLanguage(), language) << locale;
    }
}

TEST_F(TextTest, CultureFollowsTheLanguageWithTwoExceptions) {
    struct Case {
        Language language;
        const char* locale;
        const char* culture;
    };
    // In the second case the texts stay German, but the region US in the locale makes numbers and
    // dates follow en-US.
    const Case cases[] = {{Language::de_DE, "de_DE", "de-DE"}, {Language::de_DE, "de_US", "en-US"}};
    Languages::Initialise(false);
    for (const Case& c : cases) {
        engine::Device::Current().locale = c.locale;
        // The second case sets the language that is already current, so the new locale has to take
        // effect even when the language doesn't change.
        Languages::SetCurrentLanguage(c.language);
        EXPECT_EQ(Culture::Current().name, c.culture);
    }
}

TEST_F(TextTest, MissingTextsAndBlocksSaySo) {
    // Failed lookups give a visible mark instead of raising an error, and the mark tells whether
    // the text or its whole block is absent.
    EXPECT_EQ(Text::Get("STR_NO_SUCH_TEXT"), "[MISSING!]");
    EXPECT_EQ(Text::Get("TextBlock_Nowhere", "STR_OK"), "[MISSING BLOCK]!");
    EXPECT_FALSE(Text::IsBlockRegistered("TextBlock_Nowhere"));
}

TEST(TextBlockTest, ThePlatformsTextsReplaceTheGeneralOnes) {
    // For Android the ios list is passed over, the ALL list gives the base, and the android list
    // replaces b and adds d. The list with an empty Platform adds nothing after the ALL one, so c
    // isn't found. Platform names match whatever their case.
    XmlResourceContainer::LoadFromText(R"(<XmlResourceContainer>
        <TextBlock ResourceName="Shop" Type="TextBlock">
            <TextList Platform="ios"><Str ID="only" Loc="apple"/></TextList>
            <TextList Platform="ALL"><Str ID="a" Loc="general"/><Str ID="b" Loc="general"/><Str ID="e" Loc=""/></TextList>
            <TextList Platform=""><Str ID="c" Loc="second general list"/></TextList>
            <TextList Platform="android"><Str ID="b" Loc="own"/><Str ID="d" Loc="own"/></TextList>
        </TextBlock></XmlResourceContainer>)");
    auto& block = dynamic_cast<TextBlock&>(*XmlResources::Instance().Get("Shop"));
    block.TransferToDictionary("Android");
    const std::pair<const char*, std::optional<std::string>> expected[] = {
        {"a", "general"}, {"b", "own"}, {"c", std::nullopt}, {"d", "own"}, {"only", std::nullopt}, {"e", std::nullopt}};
    for (const auto& [id, text] : expected) EXPECT_EQ(block.GetString(id), text) << id;
    // GetString treats an empty text like an absent one, whereas TryGetString hands the empty text
    // out.
    EXPECT_EQ(block.TryGetString("e"), "");
    // The search ignores case, looks at the texts and returns their IDs. Only a matches: the
    // general text of b was replaced, and c was never taken over.
    EXPECT_EQ(block.Search("GENERAL", 5), std::vector<std::string>{"a"});
    engine::ResetProcess();
}

TEST(TextBlockTest, ASavedFileReadsAsItWas) {
    // Holds what XML tends to spoil: quotes, an ampersand, tags, two spaces and a line break,
    // which a parser turns into a space if it stands raw in an attribute.
    const std::string text = "\"Größe\" & <b>Mut</b>\n{0}  勝者";
    const auto block = std::make_shared<TextBlock>();
    block->ResourceName = "Saved";
    block->TextLists = {{"all", {{"STR_A", text}, {"STR_B", ""}}}, {"Android", {{"STR_B", "own"}}}};
    XmlResourceContainer container;
    // The type name carries its namespace here and does without it in the XML of the test above;
    // both lead to a TextBlock.
    container.AddResource(block, "QM.TextBlock");
    const std::filesystem::path file = engine::DataFolder::Path() / "Saved.xml";
    container.Save(file.string());

    // An unreadable file becomes an empty text, which LoadFromText refuses with an error, so a
    // failed save shows up here.
    XmlResourceContainer::LoadFromText(engine::ReadFile(file).value_or(""));
    auto& read = dynamic_cast<TextBlock&>(*XmlResources::Instance().Get("Saved"));
    read.TransferToDictionary("Android");
    EXPECT_EQ(read.GetString("STR_A"), text);
    EXPECT_EQ(read.GetString("STR_B"), "own");

    // A type name can have only one serializer; a second one is refused rather than replacing the
    // first.
    EXPECT_THROW(QMSerializerCache::AddSerializer("QM.TextBlock", {}), engine::Error);
    // AddResource accepts an unknown type name; the error comes only when the container is
    // written.
    container.AddResource(block, "Nothing");
    EXPECT_THROW(container.ToXml(), engine::Error);
    engine::ResetProcess();
}

TEST(TextBlockTest, BrokenFilesRaiseAnError) {
    // Nothing at all, an element left open, and well-formed XML that names an unknown type.
    for (const char* xml : {"", "<XmlResourceContainer>", R"(<X><Y ResourceName="n" Type="Nothing"/></X>)"}) {
        EXPECT_THROW(XmlResourceContainer::LoadFromText(xml), engine::Error) << xml;
    }
}

TEST(VersionNumberTest, IsReadFromAnyText) {
    // Other characters in a part are tolerated: "v1" counts as 1 and "0b5" as 5. An empty part or
    // one too large for its number becomes 0, a fifth part is dropped, and a text without a dot
    // gives 0.0.0.0.
    const std::pair<const char*, const char*> cases[] = {
        {"1.2", "1.2.0.0"},   {"7", "0.0.0.0"},    {"1.2.3.4.5", "1.2.3.4"},     {"v1.2.3-DEV", "1.2.3.0"},
        {"2.0b5", "2.5.0.0"}, {"1..3", "1.0.3.0"}, {"99999999999.1", "0.1.0.0"}, {"1.0.0 dev", "1.0.0.0"},
    };
    for (const auto& [text, version] : cases)
        EXPECT_EQ(VersionNumber::ConvertFromString(text).ToString(), version) << text;
    EXPECT_TRUE(VersionNumber::ConvertFromString("1.0.0 DEV").IsDevBuild());
    // Parts compare as numbers; compared as text, "1.10.0" would come before "1.9.0".
    EXPECT_GT(VersionNumber::ConvertFromString("1.10.0"), VersionNumber::ConvertFromString("1.9.0"));
}

TEST(VersionNumberTest, ReadsAsOneNumber) {
    const std::pair<const char*, int> cases[] = {
        {"1.2.3", 1020300}, {"1.2.3.4.x", 1020304}, {"1.x", -1}, {"3000000000.0.0", -1}};
    for (const auto& [text, number] : cases) EXPECT_EQ(Settings::Instance().ReleaseVersionAsInt(text), number) << text;
}

}  // namespace
