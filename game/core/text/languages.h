#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/event.h"
#include "engine/types/type_info.h"
#include "game/core/services/installed.h"

namespace engine {
enum class DeviceLanguage;
}

namespace QM {

// Named as files and cultures are.
enum class Language {
    None,
    en_GB,
    fr_FR,
    it_IT,
    de_DE,
    es_ES,
    pt_PT,
    pl_PL,
    ru_RU,
    ja_JP,
    zh_CN,
    zh_TW,
    ko_KR,
    en_US,
    pt_BR,
    es_MX,
    fr_CA,
    tr_TR,
};
const engine::EnumTable& EnumTableOf(Language);

enum class CharSet { Latin, ChineseSimp, ChineseTrad, Japanese, Korean, Russian };
const engine::EnumTable& EnumTableOf(CharSet);

struct LanguageInfo {
    static void Describe(engine::TypeBuilder<LanguageInfo>& type);
    bool IsLatin() const { return CharSet == QM::CharSet::Latin; }
    bool IsNonLatin() const { return !IsLatin(); }
    std::string_view CharsetName() const { return engine::EnumName(CharSet); }

    std::string ID;
    Language Lang = Language::None;
    std::string FileName;
    QM::CharSet CharSet = QM::CharSet::Latin;
};

struct CharSetInfo {
    static void Describe(engine::TypeBuilder<CharSetInfo>& type);
    std::string AssetFolderPath() const;
    std::string UsedCharsFilePath() const;
    std::string ToString() const { return std::string(engine::EnumName(Set)); }

    CharSet Set = CharSet::Latin;
    bool FontStylesShareAtlas = false;
    std::string LineBreakLeadingChars;
    std::string LineBreakFollowingChars = ".,";
};

// The language of the application: the device's own when it is supported. A change reloads every text, sets how numbers
// are written and how lines break, and is announced.
class Languages {
public:
    // Once; forced, the settings' languages are appended again.
    static void Initialise(bool force);
    static void InitialiseFromSystemLanguage();
    static Language GetSystemQMLanguage();

    static Language GetCurrentLanguage();  // British English until initialised
    static std::string GetCurrentLanguageID() { return GetLanguageID(GetCurrentLanguage()); }
    static std::string GetLanguageID(Language language) { return std::string(engine::EnumName(language)); }
    static const LanguageInfo* GetCurrentLanguageInfo();
    static std::string GetDeviceCountryString();

    // "menu.xml" as "menufr_FR.xml", and "TextBlock_Main_de_DE" without its end.
    static std::string GetFilenameWithLanguage(std::string_view filename);
    static std::optional<std::string> GetStringWithoutLanguageExtension(std::string_view text);

    static void ClearSupportedLanguages();
    static void AddSupportedLanguage(Language language);
    static bool IsSupportedLanguage(Language language);

    static void SetCurrentLanguage(Language language);  // ignored when the settings don't offer it
    static void SetSupportedLanguage(Language language);
    static void SetSupportedLanguageIndex(int index);
    static void CycleSupportedLanguage();

    static void SetCulture();
    static std::string GetCurrentCulture();

    static engine::Event<>& Event_OnLanguageChange();
};

// What the platform services find out for the languages.
class LanguageHooks : public Installed<LanguageHooks> {
public:
    virtual ~LanguageHooks() = default;

    virtual std::string CountryCode() const;  // of the device; "US"
    // Chinese alone doesn't name a script: an Android device tells it through its locale.
    virtual engine::DeviceLanguage SelectPreferredChineseLanguage(engine::DeviceLanguage language) const;
};

}  // namespace QM
