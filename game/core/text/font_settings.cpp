/*
 * Reads the font settings and builds the names and paths of font files from them. Names are joined
 * from font, variant and character set; paths put them under the folder that CharSetFolder gives
 * for the set. The longer functions are built on the shorter ones, so a change to
 * GetFontResourceName or GetFontAssetFolderPath moves every file that depends on it. Lookups that
 * need the settings also work without the asset.
 */
#include "game/core/text/font_settings.h"

#include <algorithm>

#include "game/core/settings/settings_asset.h"
#include "game/core/text/localisation_settings.h"

namespace QM {

namespace {

// The enumerator's own name becomes part of folders and files, so renaming one changes where its
// fonts are looked for.
std::string NameOfCharSet(CharSet charset) {
    return std::string(engine::EnumName(charset));
}

// Serves fonts and variants alike, as both have a Name; the order of the entries is kept.
template <class Named>
std::vector<std::string> NamesOfAll(const std::vector<Named>& entries) {
    std::vector<std::string> names;
    for (const Named& entry : entries) names.push_back(entry.Name);
    return names;
}

}  // namespace

void FontSettings::Font::FontVariant::Describe(engine::TypeBuilder<FontVariant>& type) {
    type.Record("FontSettings.Font.FontVariant");
    ENGINE_FIELDS(Name, ShaderOverride);
}

void FontSettings::Font::Describe(engine::TypeBuilder<Font>& type) {
    type.Record("FontSettings.Font");
    ENGINE_FIELDS(Name, ScaleBodge, GlyphAlignmentBodge, Variants);
}

void FontSettings::NumberWidthAdjustment::Describe(engine::TypeBuilder<NumberWidthAdjustment>& type) {
    type.Record("FontSettings.NumberWidthAdjustment");
    ENGINE_FIELDS(CharacterSet, Adjustment);
}

void FontSettings::Describe(engine::TypeBuilder<FontSettings>& type) {
    type.Class<engine::Asset>("FontSettings");
    ENGINE_FIELDS(FontAssetsRoot, DefaultTextShader, FontsAndStyles, NumberWidths);
}

FontSettings* FontSettings::Instance() {
    return SettingsAssetUtility::FindOrCreateSettingsAsset<FontSettings>("QMFontSettings");
}

// Static, so it asks for the asset itself and falls back to the default root without it:
// "Assets/Game/Fonts/Latin", with no slash at the end.
std::string FontSettings::CharSetFolder(CharSet charset) {
    const FontSettings* const settings = Instance();
    return (settings ? settings->FontAssetsRoot : c_defaultRoot) + "/" + NameOfCharSet(charset);
}

std::vector<std::string> FontSettings::GetFontNames() const {
    return NamesOfAll(FontsAndStyles);
}

std::vector<std::string> FontSettings::GetVariantNames(std::string_view fontName) const {
    const auto font = std::ranges::find(FontsAndStyles, fontName, &Font::Name);
    // An unknown font gives an empty list, just as a font without variants does. Of two fonts with
    // one name the first is used.
    return font == FontsAndStyles.end() ? std::vector<std::string>() : NamesOfAll(font->Variants);
}

std::string FontSettings::Font::FontVariant::GetTextShader() const {
    const FontSettings* const settings = Instance();
    // The condition groups as (override empty and settings present); otherwise the override is
    // returned, even when it is empty.
    return ShaderOverride.empty() && settings ? settings->DefaultTextShader : ShaderOverride;
}

// --- Names

std::string FontSettings::Font::GetFontResourceName(const std::string& fontName, const std::string& fontVariant,
                                                    CharSet charset) {
    return fontName + "Font_" + fontVariant + "_" + NameOfCharSet(charset);
}

std::string FontSettings::Font::GetMaterianResourceName(const std::string& fontName, const std::string& fontVariant,
                                                        CharSet charset) {
    // Extends the font's resource name, so the two stay paired: "BodyFont_Regular_Latin_Material".
    return GetFontResourceName(fontName, fontVariant, charset) + "_Material";
}

std::string FontSettings::Font::GetPatchFontAssetName(const std::string& fontName, CharSet charset) {
    const CharSetInfo* const info = LocalisationSettings::Instance().GetCharsetInfoFromCharset(charset);
    // With a shared atlas one patch serves all fonts of the set, "Shared_Latin_Patch"; otherwise,
    // or when the set is unknown, each has its own, "BodyFont_Latin_Patch".
    return (info && info->FontStylesShareAtlas ? "Shared" : fontName + "Font") + "_" + NameOfCharSet(charset) +
           "_Patch";
}

std::string FontSettings::Font::GetFontAssetFolderPath(CharSet charset) const {
    // Ends in a slash, which the functions below rely on when they append:
    // "Assets/Game/Fonts/Latin/BodyFont/".
    return CharSetFolder(charset) + "/" + FontAssetName() + "/";
}

std::string FontSettings::Font::GetFontAssetResourceFolderPath(CharSet charset) const {
    return GetFontAssetFolderPath(charset) + "Resources/";
}

std::string FontSettings::Font::GetFontAssetFilepath_FontAsset(CharSet charset,
                                                               const std::string& fontVariantName) const {
    // The font asset lies in the "Resources/" subfolder, unlike the material and the atlas:
    // ".../BodyFont/Resources/BodyFont_Regular_Latin.asset".
    return GetFontAssetResourceFolderPath(charset) + GetFontResourceName(Name, fontVariantName, charset) + ".asset";
}

std::string FontSettings::Font::GetFontAssetFilepath_Material(CharSet charset,
                                                              const std::string& fontVariantName) const {
    return GetFontAssetFolderPath(charset) + GetMaterianResourceName(Name, fontVariantName, charset) + ".asset";
}

std::string FontSettings::Font::GetFontAssetFilepath_Atlas(const CharSetInfo& charsetInfo) const {
    const std::string set = NameOfCharSet(charsetInfo.Set);
    // A shared atlas belongs to no single font, so it lies in the folder of the set itself:
    // ".../Latin/Latin_Shared_Atlas.png". A font's own is
    // ".../Latin/BodyFont/BodyFont_Latin_Atlas.png".
    if (charsetInfo.FontStylesShareAtlas) return CharSetFolder(charsetInfo.Set) + "/" + set + "_Shared_Atlas.png";
    return GetFontAssetFolderPath(charsetInfo.Set) + FontAssetName() + "_" + set + "_Atlas.png";
}

}  // namespace QM
