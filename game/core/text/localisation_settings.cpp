/*
 * Holds the lookups of the localisation settings and describes their types and fields to the
 * engine. Instance gives the shared asset or, without one, a built-in object with default values,
 * so callers need no null check for the settings themselves. The lookups do return null when
 * nothing matches, and their pointers lead into the vectors of the settings object. The atlas part
 * turns a short textual reference into a character set and a font.
 */
#include "game/core/text/localisation_settings.h"

#include <algorithm>

#include "game/core/services/module_log.h"
#include "game/core/settings/settings_asset.h"
#include "game/core/text/font_settings.h"
#include "game/core/text/unicode.h"

namespace QM {

namespace {

// The pointer is to the element itself, so it holds only until the vector is changed or destroyed.
// Among duplicates the earliest entry wins.
template <class Entry, class Matches>
const Entry* FirstOf(const std::vector<Entry>& entries, Matches matches) {
    const auto found = std::find_if(entries.begin(), entries.end(), matches);
    return found == entries.end() ? nullptr : &*found;
}

SharedAsset<LocalisationSettings>& Shared() {
    static SharedAsset<LocalisationSettings> shared("QMLocSettings");
    return shared;
}

}  // namespace

void LanguageInfo::Describe(engine::TypeBuilder<LanguageInfo>& type) {
    type.Record("LanguageInfo");
    ENGINE_FIELDS(ID, Lang, FileName, CharSet);
}

void CharSetInfo::Describe(engine::TypeBuilder<CharSetInfo>& type) {
    type.Record("CharSetInfo");
    ENGINE_FIELDS(Set, FontStylesShareAtlas, LineBreakLeadingChars, LineBreakFollowingChars);
}

std::string CharSetInfo::AssetFolderPath() const {
    return FontSettings::CharSetFolder(Set);
}

// For the Japanese set this is "Japanese_Used_Chars.txt" in the folder of that set.
std::string CharSetInfo::UsedCharsFilePath() const {
    return AssetFolderPath() + "/" + ToString() + "_Used_Chars.txt";
}

void LocalisationSettings::FontMetaData::Describe(engine::TypeBuilder<FontMetaData>& type) {
    type.Record("FontMetaData");
    ENGINE_FIELDS(Fonts, RelativeScale);
}

void LocalisationSettings::FontAlignmentValues::Describe(engine::TypeBuilder<FontAlignmentValues>& type) {
    type.Record("FontAlignmentValues");
    ENGINE_FIELDS(BaseLine, Ascender, Descender, Underline);
}

void LocalisationSettings::FontAlignmentAdjustment::Describe(engine::TypeBuilder<FontAlignmentAdjustment>& type) {
    type.Record("FontAlignmentAdjustment");
    ENGINE_FIELDS(Fonts, Values);
}

void LocalisationSettings::FontAlignmentData::Describe(engine::TypeBuilder<FontAlignmentData>& type) {
    type.Record("FontAlignmentData");
    ENGINE_FIELDS(Basic48ptValues, Adjustments);
}

void LocalisationSettings::AtlasCreationSetting::Describe(engine::TypeBuilder<AtlasCreationSetting>& type) {
    type.Record("AtlasCreationSetting");
    ENGINE_FIELDS(SelectedForRebuild, ValidForRebuild, PendingPatchCharacters, Reference, Charset, Shared, QMFont,
                  CharacterSetFile, fontSourcePath, fontSizingMode, fontSize, fontPadding, fontPackingMode,
                  fontAtlasWidth, fontAtlasHeight, fontCharacterSet, fontStyle, fontStlyeModifier, fontRenderMode,
                  fontKerning);
}

void LocalisationSettings::Describe(engine::TypeBuilder<LocalisationSettings>& type) {
    type.Class<engine::Asset>("LocalisationSettings");
    ENGINE_FIELDS(AllLanguages, CharSets, ForcedCharacters, ForcedCharacters_Latin, SupportedLanguages, FontsMetaData,
                  FontAlignments, DEV_LanguageOverride, LocSpreadsheetID, GoogleServiceAccount, P12KeyFilePath,
                  AtlasSetups);
}

// Gives the forced characters their defaults, which also hold when no asset exists.
LocalisationSettings::LocalisationSettings() {
    // Runs over printable ASCII from 33 to 126, without the space. The loop ends with c at 127,
    // which still fits a signed char.
    for (char c = '!'; c <= '~'; ++c) {
        // Left out here because the literal below adds '$', which would otherwise appear twice.
        if (c != '$') ForcedCharacters += c;
    }
    ForcedCharacters += "®©€¥$£àáâæçèéêìíîòóôùúû";
    ForcedCharacters_Latin = "₫₺₹₽₩₲₴₱₪฿₼₾₦";
}

// The asset is asked for on each call, so a reference kept from before it was set may still be to
// the defaults. Those have empty language and character set lists: Languages then falls back to
// en_GB and finds no LanguageInfo.
LocalisationSettings& LocalisationSettings::Instance() {
    static LocalisationSettings defaults;
    LocalisationSettings* asset = Shared().Get();
    return asset ? *asset : defaults;
}

// Asks about the asset alone; Instance answers with the defaults even when this is false.
bool LocalisationSettings::HasInstance() {
    return Shared().IsLoaded();
}

void LocalisationSettings::SetInstance(LocalisationSettings* settings) {
    Shared().Set(settings);
}

const LanguageInfo* LocalisationSettings::GetLanguageInfo(Language lang) const {
    return FirstOf(AllLanguages, [=](const LanguageInfo& info) { return info.Lang == lang; });
}

// Compares with the enum's name of Lang, not with the ID field, so an entry is found by its
// language even if its ID is empty.
const LanguageInfo* LocalisationSettings::GetLanguageInfoFromID(std::string_view id) const {
    return FirstOf(AllLanguages,
                   [=](const LanguageInfo& info) { return FoldCase(engine::EnumName(info.Lang)) == FoldCase(id); });
}

const LanguageInfo* LocalisationSettings::GetLanguageInfoFromFilename(std::string_view name) const {
    return FirstOf(AllLanguages, [=](const LanguageInfo& info) { return FoldCase(info.FileName) == FoldCase(name); });
}

// The name here is that of the character set in the enum: "chinesesimp" finds the entry for
// ChineseSimp.
const CharSetInfo* LocalisationSettings::GetCharsetInfoFromFilename(std::string_view name) const {
    return FirstOf(CharSets, [=](const CharSetInfo& info) { return FoldCase(info.ToString()) == FoldCase(name); });
}

const CharSetInfo* LocalisationSettings::GetCharsetInfoFromCharset(CharSet set) const {
    return FirstOf(CharSets, [=](const CharSetInfo& info) { return info.Set == set; });
}

LocalisationSettings::FontAlignmentValues LocalisationSettings::FontAlignmentValues::operator+(
    const FontAlignmentValues& b) const {
    // The values are given by position and have to keep the order in which the header declares the
    // fields.
    return {BaseLine + b.BaseLine, Ascender + b.Ascender, Descender + b.Descender, Underline + b.Underline};
}

// --- Font atlases

LocalisationSettings::AtlasCreationSetting::AtlasCreationSetting(std::string reference)
    : Reference(std::move(reference)) {
    // Reads the member, since the parameter has been moved from. The result isn't kept: after a
    // bad reference the object has the Latin set, no font and Shared as false, while Reference
    // still holds the text.
    DecryptReference(Reference, Charset, Shared, QMFont);
}

// Splits the reference at its only space. "Japanese (FontName)" has it at 8, which gives the set
// Japanese and, without the brackets, the font "FontName".
bool LocalisationSettings::AtlasCreationSetting::DecryptReference(const std::string& reference, QM::CharSet& charset,
                                                                  bool& shared, std::string& font) {
    // The outputs are reset first, so a failure never leaves values from an earlier reference in
    // them.
    charset = QM::CharSet::Latin;
    shared = false;
    font.clear();
    const std::size_t space = reference.find(' ');
    // Exactly one space is allowed, so a font name that contains a space is refused. The first
    // test also keeps the second search from starting at npos + 1, which is 0.
    const bool twoParts = space != std::string::npos && reference.find(' ', space + 1) == std::string::npos;
    const std::optional<QM::CharSet> named =
        twoParts ? engine::EnumFromName<QM::CharSet>(reference.substr(0, space)) : std::nullopt;
    // Empty both for a wrong number of parts and for a first part that names no character set.
    if (!named) {
        ModuleLog::Get("LocalisationSettings").Error("invalid atlas reference: " + reference);
        return false;
    }
    charset = *named;
    const std::string second = reference.substr(space + 1);
    shared = second.find("shared") != std::string::npos;
    // A shared atlas belongs to no single font, so the font stays empty.
    if (shared) return true;
    std::copy_if(second.begin(), second.end(), std::back_inserter(font), [](char c) { return c != '(' && c != ')'; });
    return true;
}

}  // namespace QM
