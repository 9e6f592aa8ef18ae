#include "game/core/text/languages.h"

#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/engine.h"
#include "game/core/core_types.h"
#include "game/core/text/localisation_settings.h"
#include "game/core/text/text.h"

namespace {

using QM::Language;
using QM::Languages;

class LanguagesTest : public testing::Test {
protected:
    LanguagesTest() {
        engine::RegisterEngineTypes();
        QM::RegisterCoreTypes();
        engine::Content::Open();
    }
    ~LanguagesTest() override { engine::ResetProcess(); }
};

TEST_F(LanguagesTest, TheNextOneComesAfterEachAndTheFirstAfterTheLast) {
    Languages::Initialise(false);
    Languages::ClearSupportedLanguages();
    Languages::AddSupportedLanguage(Language::ja_JP);
    Languages::AddSupportedLanguage(Language::de_DE);
    EXPECT_TRUE(Languages::IsSupportedLanguage(Language::de_DE));
    EXPECT_FALSE(Languages::IsSupportedLanguage(Language::en_GB));

    Languages::SetSupportedLanguageIndex(0);
    for (const auto& [language, win] : {std::pair(Language::de_DE, "Sieger"), std::pair(Language::ja_JP, "勝者")}) {
        Languages::CycleSupportedLanguage();
        EXPECT_EQ(Languages::GetCurrentLanguage(), language);
        EXPECT_EQ(QM::Text::Get("STR_RESULTS_WIN"), win);
    }
    EXPECT_EQ(Languages::GetFilenameWithLanguage("menu.xml"), "menuja_JP.xml");
}

TEST_F(LanguagesTest, TranslatorsWriteTheirNamesInManyWays) {
    const std::pair<const char*, std::optional<Language>> cases[] = {{"Spanish (Latin American)", Language::es_MX},
                                                                     {"Portuguese-Brazilian", Language::pt_BR},
                                                                     {"ENGLISH_GB", Language::en_GB},
                                                                     {"British English", std::nullopt},
                                                                     {"", std::nullopt}};
    for (const auto& [name, language] : cases) EXPECT_EQ(QM::Text::ParseLanguageName(name), language) << name;

    const QM::LocalisationSettings& settings = QM::LocalisationSettings::Instance();
    ASSERT_NE(settings.GetLanguageInfoFromID("DE_de"), nullptr);
    EXPECT_EQ(settings.GetLanguageInfoFromID("DE_de")->Lang, Language::de_DE);
    EXPECT_EQ(settings.GetLanguageInfoFromID("xx_XX"), nullptr);
}

}  // namespace
