/*
 * Checks the language side of the texts: stepping through the supported languages, reading the
 * names of languages and atlases, the shared LocalisationSettings, and the passes that bring
 * labels up to date. Languages, settings and opened content belong to the whole process. The
 * fixture therefore opens the content before each test and resets the process afterwards; the test
 * of the text styles opens a folder of its own on top of that.
 */
#include "game/core/text/languages.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/reset.h"
#include "engine/device/data_folder.h"
#include "engine/engine.h"
#include "engine/shown/new_asset.h"
#include "game/core/core_types.h"
#include "game/core/text/localisation_settings.h"
#include "game/core/text/text.h"
#include "game/core/text/text_styles_and_fonts.h"

namespace {

using QM::Language;
using QM::Languages;

class LanguagesTest : public testing::Test {
protected:
    LanguagesTest() {
        // Registering comes before opening, because the assets name their classes as text and
        // these have to be known by then.
        engine::RegisterEngineTypes();
        QM::RegisterCoreTypes();
        engine::Content::Open();
    }
    ~LanguagesTest() override { engine::ResetProcess(); }
};

TEST_F(LanguagesTest, TheNextOneComesAfterEachAndTheFirstAfterTheLast) {
    Languages::Initialise(false);
    // Empties the list first, so that the order of the two additions alone decides what comes
    // next.
    Languages::ClearSupportedLanguages();
    Languages::AddSupportedLanguage(Language::ja_JP);
    Languages::AddSupportedLanguage(Language::de_DE);
    EXPECT_TRUE(Languages::IsSupportedLanguage(Language::de_DE));
    EXPECT_FALSE(Languages::IsSupportedLanguage(Language::en_GB));

    // Index 0 is Japanese, the first one added. One step leads to German, and the second runs past
    // the end and back to Japanese.
    Languages::SetSupportedLanguageIndex(0);
    for (const auto& [language, culture, win] : {std::tuple(Language::de_DE, "German (Germany)", "Sieger"),
                                                 std::tuple(Language::ja_JP, "Japanese (Japan)", "勝者")}) {
        Languages::CycleSupportedLanguage();
        EXPECT_EQ(Languages::GetCurrentLanguage(), language);
        EXPECT_EQ(Languages::GetCurrentCulture(), culture);
        // The text follows the language at once, without a further call to load it.
        EXPECT_EQ(QM::Text::Get("STR_RESULTS_WIN"), win);
    }
    // The code goes between name and ending without a separator. It is Japanese because the loop
    // above ended there.
    EXPECT_EQ(Languages::GetFilenameWithLanguage("menu.xml"), "menuja_JP.xml");
}

TEST_F(LanguagesTest, TranslatorsWriteTheirNamesInManyWays) {
    // The region may follow in brackets, after a hyphen or after an underscore, and case doesn't
    // matter. A name that isn't recognised gives no language at all, not a default, so the caller
    // can tell it from a real one.
    const std::pair<const char*, std::optional<Language>> cases[] = {{"Spanish (Latin American)", Language::es_MX},
                                                                     {"Portuguese-Brazilian", Language::pt_BR},
                                                                     {"ENGLISH_GB", Language::en_GB},
                                                                     {"British English", std::nullopt},
                                                                     {"", std::nullopt}};
    for (const auto& [name, language] : cases) EXPECT_EQ(QM::Text::ParseLanguageName(name), language) << name;

    const QM::LocalisationSettings& settings = QM::LocalisationSettings::Instance();
    // IDs are matched without regard to case, so "DE_de" finds de_DE. The check is an ASSERT
    // because the pointer is used on the next line.
    ASSERT_NE(settings.GetLanguageInfoFromID("DE_de"), nullptr);
    EXPECT_EQ(settings.GetLanguageInfoFromID("DE_de")->Lang, Language::de_DE);
    EXPECT_EQ(settings.GetLanguageInfoFromID("xx_XX"), nullptr);
}

TEST_F(LanguagesTest, TheSettingsAreLoadedWhenAskedForAndMayBeReplaced) {
    using QM::LocalisationSettings;
    // Has to be asked before the first Instance(), which loads the settings; HasInstance() itself
    // must not load them.
    EXPECT_FALSE(LocalisationSettings::HasInstance());
    EXPECT_FALSE(LocalisationSettings::Instance().SupportedLanguages.empty());
    EXPECT_TRUE(LocalisationSettings::HasInstance());
    auto& others = engine::NewAsset<LocalisationSettings>();
    LocalisationSettings::SetInstance(&others);
    // Compares addresses: the replacement is used itself and not copied.
    EXPECT_EQ(&LocalisationSettings::Instance(), &others);

    // The tens and the units differ in each field, so a sum that mixed up two fields would not
    // give 11, 22, 33 and 44.
    const LocalisationSettings::FontAlignmentValues basic{1, 2, 3, 4}, adjustment{10, 20, 30, 40};
    const auto [baseLine, ascender, descender, underline] = basic + adjustment;
    EXPECT_EQ(std::tuple(baseLine, ascender, descender, underline), std::tuple(11, 22, 33, 44));
}

TEST_F(LanguagesTest, TheLogTellsHowManyStylesAreLoaded) {
    const std::filesystem::path& folder = engine::DataFolder::Path();
    engine::WriteFileSafely(folder / "resources/TextStyles/Plain.json", R"({"asset": "QM.TextStyle"})");
    engine::Content::Open(folder);
    // The style has to be loaded first, since the log counts what is loaded and not what lies in
    // the folder.
    EXPECT_TRUE(engine::Resources::Load<QM::TextStyle>("TextStyles/Plain"));
    std::string last;
    const engine::LogSink former = engine::SetLogSink([&](engine::LogLevel, std::string_view line) { last = line; });
    QM::TextStylesAndFontsManager::Debug_LogNumberOfLoadedTextStyles("Boot");
    // Put back before the test ends, because the sink writes into the local string and must not
    // outlive it.
    engine::SetLogSink(former);
    EXPECT_TRUE(last.ends_with("Boot : Loaded textstyle count = 1")) << last;
}

// Stands in for a label of the game and takes part in both passes. Only forced calls count: adding
// force gives 1 for true and 0 for false, so a count of 1 tells that the label was reached once
// and that force was passed on.
class Label : public engine::Component, public QM::StyledLabel, public QM::StringIdLabel {
public:
    static void Describe(engine::TypeBuilder<Label>& type) { type.Class<engine::Component>("Label"); }
    void ApplyStyle(bool force) override { styled += force; }
    void RefreshText(bool force) override { read += force; }
    int styled = 0;
    int read = 0;
};

TEST_F(LanguagesTest, LabelsAreStyledAndReadAnewAlsoWhileTheyAreHidden) {
    using Manager = QM::TextStylesAndFontsManager;
    engine::SceneObject& page = engine::SceneObject::New("page");
    engine::SceneObject& hidden = engine::SceneObject::New("hidden", &page);
    const Label& shown = page.AddComponent<Label>();
    const Label& inactive = hidden.AddComponent<Label>();
    const Label& elsewhere = engine::SceneObject::New("elsewhere").AddComponent<Label>();
    // Switched off only after its label was added, so the pass has to find a component on an
    // inactive object.
    hidden.SetActive(false);

    // The null among the roots must be skipped. Both labels below page are reached, the one
    // outside isn't.
    Manager::ReapplyStyleOnChildren({&page, nullptr});
    Manager::RefreshTextOnChildren({&page, nullptr});
    for (const Label* label : {&shown, &inactive}) EXPECT_TRUE(label->styled == 1 && label->read == 1);
    EXPECT_TRUE(elsewhere.styled == 0 && elsewhere.read == 0);
    Manager::Debug_ReapplyStylesInScene();
    Manager::Debug_RefreshStringsInScene();
    // The label below page has been through both passes by now and the one outside only through
    // the second, so styled is compared with read and not with a fixed number. The hidden label is
    // left out, and the test makes no promise about it here.
    for (const Label* label : {&shown, &elsewhere}) EXPECT_EQ(label->styled, label->read);
    EXPECT_EQ(elsewhere.styled, 1);
}

TEST_F(LanguagesTest, AnAtlasIsNamedByItsCharactersAndItsFont) {
    using Atlas = QM::LocalisationSettings::AtlasCreationSetting;
    // A reference is a character set followed either by a font in brackets or by the word
    // "shared", and nothing may come after it. A reference that can't be read leaves Latin, not
    // shared and no font.
    const struct {
        const char* reference;
        bool isValid;
        QM::CharSet charset;
        bool shared;
        const char* font;
    } cases[] = {{"Japanese (Body)", true, QM::CharSet::Japanese, false, "Body"},
                 {"Latin shared", true, QM::CharSet::Latin, true, ""},
                 {"Latin", false, QM::CharSet::Latin, false, ""},
                 {"Japanese (Body) Bold", false, QM::CharSet::Latin, false, ""},
                 {"Elvish (Body)", false, QM::CharSet::Latin, false, ""}};
    for (const auto& test : cases) {
        const Atlas atlas(test.reference);
        EXPECT_EQ(atlas.Charset, test.charset) << test.reference;
        EXPECT_EQ(atlas.Shared, test.shared) << test.reference;
        EXPECT_EQ(atlas.QMFont, test.font) << test.reference;
        QM::CharSet charset{};
        bool shared = false;
        std::string font;
        // Reads the same text again, because the constructor gives no sign of failure: "Latin"
        // leads to the Latin set either way, and only this return value tells that it was refused.
        EXPECT_EQ(Atlas::DecryptReference(test.reference, charset, shared, font), test.isValid) << test.reference;
    }
    const QM::LocalisationSettings& settings = QM::LocalisationSettings::Instance();
    const QM::CharSetInfo* const japanese = settings.GetCharsetInfoFromFilename("japanese");
    ASSERT_NE(japanese, nullptr);
    // The name of the set serves twice in the path, as the folder and as the beginning of the file
    // name.
    EXPECT_TRUE(japanese->UsedCharsFilePath().ends_with("/Japanese/Japanese_Used_Chars.txt"));
    EXPECT_EQ(settings.GetCharsetInfoFromFilename("Elvish"), nullptr);
    ASSERT_NE(settings.GetLanguageInfoFromFilename("GERMAN"), nullptr);
    EXPECT_EQ(settings.GetLanguageInfoFromFilename("GERMAN")->Lang, Language::de_DE);
}

}  // namespace
