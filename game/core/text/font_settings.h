/*
 * Describes font families as data and derives file names from that data. The settings hold a list
 * of fonts, each with its variants, and a list of width adjustments by character set. Static
 * functions build names from plain strings and need no Font object, while the path functions are
 * called on a Font and use its Name. Names given here therefore decide which files are found.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content.h"
#include "game/core/text/languages.h"

namespace QM {

// The font families of the game and how their files are named, the asset "QMFontSettings". The game itself needs only
// GetFontResourceName; the rest is for the tools that build fonts.
class FontSettings : public engine::Asset {
public:
    // One family. Its variants share a folder, and each has a font asset and a material named
    // after it.
    struct Font {
        struct FontVariant {
            static void Describe(engine::TypeBuilder<FontVariant>& type);
            std::string GetTextShader() const;  // its own, else that of the settings; empty without either

            // The middle part of the resource name, "Regular" in "BodyFont_Regular_Latin".
            std::string Name;
            // Left empty to follow DefaultTextShader.
            std::string ShaderOverride;
        };

        static void Describe(engine::TypeBuilder<Font>& type);

        // "BodyFont_Regular_Latin"
        static std::string GetFontResourceName(const std::string& fontName, const std::string& fontVariant,
                                               CharSet charset);
        static std::string GetMaterianResourceName(const std::string& fontName, const std::string& fontVariant,
                                                   CharSet charset);
        // Takes no variant, because the name covers all variants of the font in that character
        // set.
        static std::string GetPatchFontAssetName(const std::string& fontName, CharSet charset);

        std::string FontAssetName() const { return Name + "Font"; }
        std::string GetFontAssetFolderPath(CharSet charset) const;
        std::string GetFontAssetResourceFolderPath(CharSet charset) const;
        std::string GetFontAssetFilepath_FontAsset(CharSet charset, const std::string& fontVariantName) const;
        std::string GetFontAssetFilepath_Material(CharSet charset, const std::string& fontVariantName) const;
        std::string GetFontAssetFilepath_Atlas(const CharSetInfo& charsetInfo) const;

        // Without the ending "Font", which the naming functions add: "Body" becomes "BodyFont".
        std::string Name;
        float ScaleBodge = 1;
        float GlyphAlignmentBodge = 1;
        std::vector<FontVariant> Variants;
    };

    struct NumberWidthAdjustment {
        static void Describe(engine::TypeBuilder<NumberWidthAdjustment>& type);
        CharSet CharacterSet = CharSet::Latin;
        float Adjustment = 0;
    };

    // Both the initial value of FontAssetsRoot and the root used when the asset is missing. It has
    // no slash at the end, as CharSetFolder adds one.
    static constexpr const char* c_defaultRoot = "Assets/Game/Fonts";

    static void Describe(engine::TypeBuilder<FontSettings>& type);
    static FontSettings* Instance();  // or none
    static std::string CharSetFolder(CharSet charset);

    // Refers into this object, so it must not be kept longer than the settings.
    const std::vector<Font>& GetFontsAndVariants() const { return FontsAndStyles; }
    std::vector<std::string> GetFontNames() const;
    std::vector<std::string> GetVariantNames(std::string_view fontName) const;
    const std::vector<NumberWidthAdjustment>& NumberWidthAdjustments() const { return NumberWidths; }

    std::string FontAssetsRoot = c_defaultRoot;
    std::string DefaultTextShader = "CanvasText";
    // Names should be unique, since a search by name stops at the first match.
    std::vector<Font> FontsAndStyles;
    std::vector<NumberWidthAdjustment> NumberWidths;
};

}  // namespace QM
