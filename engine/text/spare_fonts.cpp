/*
 * Finds a font for a character by asking fontconfig for the machine's fonts, sorted by how well
 * they fit a sans-serif style, the weight and the language. Sorting happens at the first search
 * for each weight, and the lists stay in the process state. A search goes through its list from
 * the best on and opens only fonts that are listed with an outline of the character. Setting the
 * language drops both lists.
 */
#include "engine/text/spare_fonts.h"

#include <fontconfig/fontconfig.h>

#include <array>
#include <span>

#include "engine/base/error.h"
#include "engine/base/process_state.h"

namespace engine {
namespace {

struct DestroyFonts {
    void operator()(FcFontSet* fonts) const { FcFontSetDestroy(fonts); }
};
struct DestroyPattern {
    void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
};

struct SortedFonts {
    std::string language = "en";
    std::array<std::unique_ptr<FcFontSet, DestroyFonts>, 2> fonts;  // regular and bold, the best first
};

const FcChar8* AsFontText(const char* text) {
    return reinterpret_cast<const FcChar8*>(text);
}

FcFontSet* SortFonts(const std::string& language, bool bold) {
    const std::unique_ptr<FcPattern, DestroyPattern> wish(FcPatternCreate());
    FcPatternAddString(wish.get(), FC_FAMILY, AsFontText("sans-serif"));
    FcPatternAddInteger(wish.get(), FC_WEIGHT, bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
    if (FcChar8* const code = FcLangNormalize(AsFontText(language.c_str()))) {
        // The pattern keeps its own copy, so the code can be freed at once.
        FcPatternAddString(wish.get(), FC_LANG, code);
        FcStrFree(code);
    }
    // Both substitutions must precede the sorting, which relies on the values they fill in.
    FcConfigSubstitute(nullptr, wish.get(), FcMatchPattern);
    FcDefaultSubstitute(wish.get());
    FcResult result = FcResultMatch;
    // Not trimmed: a font that adds no characters to the better ones is still needed when one of
    // those cannot be opened. The caller owns the set.
    return FcFontSort(nullptr, wish.get(), FcFalse, nullptr, &result);
}

// Fonts that are pictures have no outlines.
bool HasOutlineOf(const FcPattern* font, char32_t character) {
    // Belongs to the pattern and must not be destroyed here.
    FcCharSet* characters = nullptr;
    FcBool outlines = FcFalse;
    return FcPatternGetCharSet(font, FC_CHARSET, 0, &characters) == FcResultMatch &&
           FcCharSetHasChar(characters, character) &&
           FcPatternGetBool(font, FC_OUTLINE, 0, &outlines) == FcResultMatch && outlines;
}

const FontFile* OpenSpareFont(const FcPattern* font) {
    FcChar8* file = nullptr;
    int face = 0;
    if (FcPatternGetString(font, FC_FILE, 0, &file) != FcResultMatch) return nullptr;
    // Without an index in the pattern the face stays 0.
    FcPatternGetInteger(font, FC_INDEX, 0, &face);
    try {
        return &FontFile::Open(reinterpret_cast<const char*>(file), face);
    } catch (const Error&) {
        return nullptr;  // damaged, or gone since the machine listed it: the next one will do
    }
}

}  // namespace

const FontFile* SpareFonts::With(char32_t character, bool bold) {
    auto& [language, sorted] = ProcessState<SortedFonts>();
    auto& fonts = sorted[bold ? 1 : 0];
    if (!fonts) fonts.reset(SortFonts(language, bold));
    // Nothing is stored in this case, so the next search sorts again.
    if (!fonts) return nullptr;
    for (const FcPattern* const font : std::span(fonts->fonts, static_cast<std::size_t>(fonts->nfont))) {
        const FontFile* const file = HasOutlineOf(font, character) ? OpenSpareFont(font) : nullptr;
        // The opened file has the last word, as the list may not agree with it.
        if (file && file->Has(character)) return file;
    }
    return nullptr;
}

void SpareFonts::SetLanguage(std::string language) {
    ProcessState<SortedFonts>() = {std::move(language), {}};
}

}  // namespace engine
