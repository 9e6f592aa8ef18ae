/*
 * Keeps the list of languages on offer and an index into it that picks the current one. Initialise
 * fills the list from the settings and chooses the device's language, while the setters go through
 * SelectIndex, which also reloads the texts. Both paths end in OnLanguageSetOrChange, which hands
 * the language on to the culture, the fonts and the line breaking and then tells the listeners.
 */
#include "game/core/text/languages.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/device/device.h"
#include "engine/text/spare_fonts.h"
#include "engine/text/text_layout.h"
#include "game/core/text/culture.h"
#include "game/core/text/localisation_settings.h"
#include "game/core/text/text.h"
#include "game/core/text/text_styles_and_fonts.h"

namespace QM {

namespace {

using engine::DeviceLanguage;

struct LanguagesState {
    // Stays -1 until a language is chosen. GetCurrentLanguage checks the range and answers en_GB
    // for an index outside the list.
    int currentSupportedLanguageIndex = -1;
    std::vector<Language> supportedLanguages;
    engine::Event<> onLanguageChange;
    bool initialised = false;
    // Set while Initialise runs, so that a listener of the event raised in it can call
    // SetCurrentLanguage without the list being filled again.
    bool initialising = false;
};

LanguagesState& State() {
    return engine::ProcessState<LanguagesState>();
}

struct DeviceToLanguage {
    DeviceLanguage device;
    Language language;
};
// Serves two searches: by device for the system language, and by GetStringWithoutLanguageExtension
// as its list of known endings. Spanish leads to es_MX and Portuguese to pt_BR, so es_ES and pt_PT
// are in neither.
constexpr DeviceToLanguage c_languageDictionary[] = {
    {DeviceLanguage::English, Language::en_GB},
    {DeviceLanguage::French, Language::fr_FR},
    {DeviceLanguage::Italian, Language::it_IT},
    {DeviceLanguage::German, Language::de_DE},
    {DeviceLanguage::Spanish, Language::es_MX},
    {DeviceLanguage::Portuguese, Language::pt_BR},
    {DeviceLanguage::Polish, Language::pl_PL},
    {DeviceLanguage::Russian, Language::ru_RU},
    {DeviceLanguage::Japanese, Language::ja_JP},
    {DeviceLanguage::Chinese, Language::zh_CN},
    {DeviceLanguage::ChineseSimplified, Language::zh_CN},
    {DeviceLanguage::ChineseTraditional, Language::zh_TW},
    {DeviceLanguage::Korean, Language::ko_KR},
    {DeviceLanguage::Turkish, Language::tr_TR},
};

// Every change of language ends here.
void OnLanguageSetOrChange() {
    const LanguageInfo* info = Languages::GetCurrentLanguageInfo();
    Languages::SetCulture();
    engine::SpareFonts::SetLanguage(Languages::GetCurrentLanguageID());
    // Without an entry in the settings, the line breaks and the character set stay as they were
    // for the previous language.
    if (info) {
        if (const CharSetInfo* charSet = LocalisationSettings::Instance().GetCharsetInfoFromCharset(info->CharSet)) {
            engine::SetLineBreakRules(charSet->LineBreakLeadingChars, charSet->LineBreakFollowingChars);
        }
        TextStylesAndFontsManager::SelectCharSet(info->CharSet);
    }
    // Comes last so that listeners find the new culture and character set in place.
    State().onLanguageChange.Raise();
}

// Gives the first position, or -1 when the language isn't listed.
int IndexOf(Language language) {
    const std::vector<Language>& supported = State().supportedLanguages;
    const auto found = std::find(supported.begin(), supported.end(), language);
    return found == supported.end() ? -1 : static_cast<int>(found - supported.begin());
}

// The index has to be stored first because ReloadAllBlocks builds its file names from the current
// language. Listeners are told after the reload, so they read the new texts.
void SelectIndex(int index) {
    State().currentSupportedLanguageIndex = index;
    Text::ReloadAllBlocks();
    OnLanguageSetOrChange();
}

}  // namespace

// The names become file endings and, with '-' for '_', culture names. The numbers have to follow
// the order of the enum, from None as 0 to tr_TR as 17.
const engine::EnumTable& EnumTableOf(Language) {
    static constexpr engine::EnumMember members[] = {
        {"None", 0},   {"en_GB", 1},  {"fr_FR", 2},  {"it_IT", 3},  {"de_DE", 4},  {"es_ES", 5},
        {"pt_PT", 6},  {"pl_PL", 7},  {"ru_RU", 8},  {"ja_JP", 9},  {"zh_CN", 10}, {"zh_TW", 11},
        {"ko_KR", 12}, {"en_US", 13}, {"pt_BR", 14}, {"es_MX", 15}, {"fr_CA", 16}, {"tr_TR", 17}};
    static constexpr engine::EnumTable table{"Language", members};
    return table;
}

const engine::EnumTable& EnumTableOf(CharSet) {
    static constexpr engine::EnumMember members[] = {{"Latin", 0},    {"ChineseSimp", 1}, {"ChineseTrad", 2},
                                                     {"Japanese", 3}, {"Korean", 4},      {"Russian", 5}};
    static constexpr engine::EnumTable table{"CharSet", members};
    return table;
}

// Takes two characters after the first separator: "en_US" has it at 2 and gives "US". A locale
// without one gives an empty code.
std::string LanguageHooks::CountryCode() const {
    const std::string& locale = engine::Device::Current().locale;
    const std::size_t separator = locale.find_first_of("_-");
    return separator == std::string::npos ? std::string() : locale.substr(separator + 1, 2);
}

// Only plain Chinese on Android with a known locale is refined. Otherwise the language comes back
// unchanged, and the dictionary then maps plain Chinese to zh_CN.
DeviceLanguage LanguageHooks::SelectPreferredChineseLanguage(DeviceLanguage language) const {
    const engine::Device& device = engine::Device::Current();
    if (language != DeviceLanguage::Chinese || device.platform != "Android" || device.locale.empty()) return language;
    return device.locale == "zh_TW" ? DeviceLanguage::ChineseTraditional : DeviceLanguage::ChineseSimplified;
}

// --- Start

void Languages::Initialise(bool force) {
    if (!force && (State().initialised || State().initialising)) return;
    State().initialising = true;
    for (const Language language : LocalisationSettings::Instance().SupportedLanguages) AddSupportedLanguage(language);
    InitialiseFromSystemLanguage();
    State().initialised = true;
    State().initialising = false;
}

// Unlike SelectIndex, this doesn't reload blocks that are already registered.
void Languages::InitialiseFromSystemLanguage() {
    // A device language that isn't on offer gives -1, which max turns into 0, the first supported
    // language. With only es_ES offered, a Spanish device looks for es_MX and ends there.
    State().currentSupportedLanguageIndex = std::max(IndexOf(GetSystemQMLanguage()), 0);
    OnLanguageSetOrChange();
}

Language Languages::GetSystemQMLanguage() {
    const DeviceLanguage device =
        LanguageHooks::Get().SelectPreferredChineseLanguage(engine::Device::Current().language);
    const auto found = std::find_if(std::begin(c_languageDictionary), std::end(c_languageDictionary),
                                    [=](const DeviceToLanguage& entry) { return entry.device == device; });
    return found == std::end(c_languageDictionary) ? Language::en_GB : found->language;
}

// --- The current one

Language Languages::GetCurrentLanguage() {
    const int index = State().currentSupportedLanguageIndex;
    const std::vector<Language>& supported = State().supportedLanguages;
    return index >= 0 && index < static_cast<int>(supported.size()) ? supported[static_cast<std::size_t>(index)]
                                                                    : Language::en_GB;
}

const LanguageInfo* Languages::GetCurrentLanguageInfo() {
    return LocalisationSettings::Instance().GetLanguageInfo(GetCurrentLanguage());
}

std::string Languages::GetDeviceCountryString() {
    return LanguageHooks::Get().CountryCode();
}

engine::Event<>& Languages::Event_OnLanguageChange() {
    return State().onLanguageChange;
}

void Languages::SetCurrentLanguage(Language language) {
    const std::vector<Language>& offered = LocalisationSettings::Instance().SupportedLanguages;
    if (std::find(offered.begin(), offered.end(), language) == offered.end()) return;
    // Has to come before the selection, which searches the list that this fills. On the first call
    // listeners are therefore told twice, of the device's language and then of the chosen one.
    Initialise(false);
    SetSupportedLanguage(language);
}

// A language outside the list selects -1, and the current language is then en_GB.
void Languages::SetSupportedLanguage(Language language) {
    SelectIndex(IndexOf(language));
}

void Languages::SetSupportedLanguageIndex(int index) {
    // An index past the end wraps to 0, which is what makes cycling work: with three languages, 2
    // is followed by 3 and so by 0.
    SelectIndex(index >= static_cast<int>(State().supportedLanguages.size()) ? 0 : index);
}

void Languages::CycleSupportedLanguage() {
    SetSupportedLanguageIndex(State().currentSupportedLanguageIndex + 1);
}

void Languages::SetCulture() {
    std::string name = GetCurrentLanguageID();
    std::replace(name.begin(), name.end(), '_', '-');
    // The device's country goes before the language: a US device gets "en-US" even when the texts
    // are in French.
    if (GetDeviceCountryString() == "US") {
        name = "en-US";
    } else if (name == "tr-TR") {
        name = "it-IT";
    }
    const Culture* culture = Culture::Find(name);
    // An unknown name falls back to the invariant culture, so the previous language's culture
    // never stays current.
    Culture::SetCurrent(culture ? *culture : Culture::Invariant());
}

std::string Languages::GetCurrentCulture() {
    return std::string(Culture::Current().displayName);
}

// --- The list

void Languages::ClearSupportedLanguages() {
    // The index is left as it is and applies again to whatever is added next.
    State().supportedLanguages.clear();
}
void Languages::AddSupportedLanguage(Language language) {
    State().supportedLanguages.push_back(language);
}
bool Languages::IsSupportedLanguage(Language language) {
    return IndexOf(language) >= 0;
}

// --- File names

std::string Languages::GetFilenameWithLanguage(std::string_view filename) {
    std::string name(filename);
    const std::size_t point = name.rfind('.');
    // A name without a point gets the ID at its end.
    return name.insert(point == std::string::npos ? name.size() : point, GetCurrentLanguageID());
}

std::optional<std::string> Languages::GetStringWithoutLanguageExtension(std::string_view text) {
    for (const DeviceToLanguage& entry : c_languageDictionary) {
        // Cuts at the ID wherever it stands, along with what follows it. In "TextBlock_Main_de_DE"
        // the match is at 14, which leaves "TextBlock_Main".
        const std::size_t found = text.find("_" + GetLanguageID(entry.language));
        if (found != std::string_view::npos) return std::string(text.substr(0, found));
    }
    return std::nullopt;
}

}  // namespace QM
