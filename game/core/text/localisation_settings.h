#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content.h"
#include "game/core/text/languages.h"

namespace QM {

// The languages and character sets of the game, the asset "QMLocSettings". Font atlas set-ups and where the
// translations lie are for the content tools alone.
class LocalisationSettings : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<LocalisationSettings>& type);

    struct FontMetaData {
        static void Describe(engine::TypeBuilder<FontMetaData>& type);
        std::vector<std::string> Fonts;
        float RelativeScale = 1;
    };
    struct FontAlignmentValues {
        static void Describe(engine::TypeBuilder<FontAlignmentValues>& type);
        FontAlignmentValues operator+(const FontAlignmentValues& b) const;
        float BaseLine = 0;
        float Ascender = 0;
        float Descender = 0;
        float Underline = 0;
    };
    struct FontAlignmentAdjustment {
        static void Describe(engine::TypeBuilder<FontAlignmentAdjustment>& type);
        std::vector<std::string> Fonts;
        FontAlignmentValues Values;
    };
    struct FontAlignmentData {
        static void Describe(engine::TypeBuilder<FontAlignmentData>& type);
        FontAlignmentValues Basic48ptValues;
        std::vector<FontAlignmentAdjustment> Adjustments;
    };
    // How the content tools build one font atlas.
    struct AtlasCreationSetting {
        static void Describe(engine::TypeBuilder<AtlasCreationSetting>& type);
        AtlasCreationSetting() = default;
        explicit AtlasCreationSetting(std::string reference);
        // "Japanese (FontName)" or "Latin shared"; false, and an error in the log, for anything else.
        static bool DecryptReference(const std::string& reference, QM::CharSet& charset, bool& shared,
                                     std::string& font);

        bool SelectedForRebuild = true;
        bool ValidForRebuild = true;
        std::vector<int> PendingPatchCharacters;
        std::string Reference;
        QM::CharSet Charset = QM::CharSet::Latin;
        bool Shared = false;
        std::string QMFont;
        std::string CharacterSetFile;
        std::string fontSourcePath;
        int fontSizingMode = 1;
        int fontSize = 30;
        int fontPadding = 5;
        int fontPackingMode = 0;
        int fontAtlasWidth = 0;
        int fontAtlasHeight = 0;
        int fontCharacterSet = 8;
        int fontStyle = 0;
        float fontStlyeModifier = 0;
        int fontRenderMode = 6;
        bool fontKerning = true;
    };

    static LocalisationSettings& Instance();  // with the defaults when there is no such asset
    static bool HasInstance();
    static void SetInstance(LocalisationSettings* settings);

    // The first that matches, or none.
    const LanguageInfo* GetLanguageInfo(Language lang) const;
    const LanguageInfo* GetLanguageInfoFromID(std::string_view id) const;          // "en_GB", ignoring case
    const LanguageInfo* GetLanguageInfoFromFilename(std::string_view name) const;  // ignoring case
    const CharSetInfo* GetCharsetInfoFromFilename(std::string_view name) const;    // ignoring case
    const CharSetInfo* GetCharsetInfoFromCharset(CharSet set) const;

    std::vector<LanguageInfo> AllLanguages;
    std::vector<CharSetInfo> CharSets;
    std::string ForcedCharacters;              // every font atlas contains them
    std::string ForcedCharacters_Latin;        // the Latin ones these, too
    std::vector<Language> SupportedLanguages;  // the first is the fallback
    std::vector<FontMetaData> FontsMetaData;
    FontAlignmentData FontAlignments;
    Language DEV_LanguageOverride = Language::en_GB;
    std::string LocSpreadsheetID;
    std::string GoogleServiceAccount;  // the spreadsheet's reader, and where the tools' machine keeps its key
    std::string P12KeyFilePath;
    std::vector<AtlasCreationSetting> AtlasSetups;

    LocalisationSettings();
};

}  // namespace QM
