#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/canvas/graphic.h"
#include "engine/canvas/layout_element.h"
#include "engine/canvas/layout_group.h"
#include "engine/text/text_layout.h"

namespace engine {

// The numbers are stored.
enum class FontStyle {
    Normal = 0,
    Bold = 1,
    Italic = 2,
    Underline = 4,
    LowerCase = 8,
    UpperCase = 16,
    SmallCaps = 32,
    Strikethrough = 64,
};
const EnumTable& EnumTableOf(FontStyle);

struct CornerColors {
    Color topLeft, topRight, bottomLeft, bottomRight;
    bool operator==(const CornerColors&) const = default;
};

// A line around each glyph, centred on its edge and lying under it.
struct TextOutline {
    Color color{0, 0, 0, 1};
    float width = 0;  // in parts of the font size, a fifth at most; 0: none
    bool operator==(const TextOutline&) const = default;
    static void Describe(TypeBuilder<TextOutline>& type);
};

// A text on the canvas. With markup, tags change how it looks:
//     <sprite="atlas" name="x"> <color=#RRGGBBAA> <color=Gold> <#RRGGBB> <size=80%> <voffset=0.2em> <cspace=0.4em> <b>
// Texts that players wrote go through EscapeMarkup first, or are shown without markup.
class TextLabel : public Graphic, public LayoutSource {
public:
    static void Describe(TypeBuilder<TextLabel>& type);

    const std::string& Text() const { return m_text; }
    void SetText(std::string text);
    bool HasMarkup() const { return m_markup; }
    void SetMarkup(bool markup) { Set(m_markup, markup); }
    static std::string EscapeMarkup(std::string_view text) { return engine::EscapeMarkup(text); }

    FontAsset* Font() const { return m_font.Get(); }  // without one it is written in the default font
    void SetFont(Ref<FontAsset> font) { Set(m_font, font); }
    float FontSize() const { return m_fontSize; }  // with automatic size: the one that was found
    void SetFontSize(float size) { Set(m_fontSize, size); }
    bool IsAutoSized() const { return m_autoSize; }
    void SetAutoSize(bool automatic) { Set(m_autoSize, automatic); }
    float MinFontSize() const { return m_minFontSize; }
    void SetMinFontSize(float size) { Set(m_minFontSize, size); }
    float MaxFontSize() const { return m_maxFontSize; }
    void SetMaxFontSize(float size) { Set(m_maxFontSize, size); }
    FontStyle Style() const { return m_style; }  // flags
    void SetStyle(FontStyle style) { Set(m_style, style); }

    // In hundredths of the font size, added to the font's own.
    void SetCharacterSpacing(float spacing) { Set(m_characterSpacing, spacing); }
    void SetLineSpacing(float spacing) { Set(m_lineSpacing, spacing); }
    void SetParagraphSpacing(float spacing) { Set(m_paragraphSpacing, spacing); }
    Alignment TextAlignment() const { return m_alignment; }
    void SetTextAlignment(Alignment alignment) { Set(m_alignment, alignment); }
    void SetWrap(bool wraps) { Set(m_wrap, wraps); }

    bool HasGradient() const { return m_hasGradient; }  // multiplies the colour
    void SetHasGradient(bool has) { Set(m_hasGradient, has); }
    const CornerColors& Gradient() const { return m_gradient; }
    void SetGradient(const CornerColors& gradient) { Set(m_gradient, gradient); }
    const TextOutline& Outline() const { return m_outline; }
    void SetOutline(const TextOutline& outline) { Set(m_outline, outline); }

    void SetUnderlined(int begin, int end);  // these characters, whatever the style

    void PrepareGlyphs(std::string_view text) const;  // so that a text made of them shows without a delay

    void MarkPropertiesChanged();  // it is laid out and drawn anew
    bool HasPendingChanges() const { return m_pendingChanges; }
    void LayOutNow();
    // As laid out last: characters without markup, and where their lines begin and end.
    int CharacterCount() const { return static_cast<int>(m_marked.characters.size()); }
    const TextLayout& Layout() const { return m_layout; }
    Vec2 PenAt(int character) const;  // where it stands on its base line, or would: seen from the pivot
    int MaxVisibleCharacters() const { return m_maxVisibleCharacters; }
    void SetMaxVisibleCharacters(int count);
    Vec2 PreferredSize(float width) const;  // wrapped at that width

    Texture* MainTexture() const override;
    void OnRectSizeChanged() override;
    void CalculateHorizontalInputs() override;
    void CalculateVerticalInputs() override;
    float MinWidth() const override { return 0; }
    float PreferredWidth() const override { return m_preferredWidth; }
    float MinHeight() const override { return 0; }
    float PreferredHeight() const override { return m_preferredHeight; }

protected:
    void BuildMesh(VertexStream& stream) override;
    Material& StandardMaterial() const override;

private:
    FontAsset& DrawnFont() const { return m_font ? *m_font : FontAsset::Default(); }
    MarkedText Read(float fontSize) const;
    void ApplyCapitals(std::vector<TextCharacter>& characters) const;
    TextFormat Format(float fontSize, float width) const;
    float FindFontSize(Vec2 room) const;
    Vec2 StartOf(const TextLine& line) const;
    Color32 ColorOf(const TextCharacter& character, const Color& corner) const;
    enum class Coat { Outline, Face };
    void AddCoat(VertexStream& stream, Coat coat);
    void AddCharacter(VertexStream& stream, int index, Vec2 pen, Coat coat);
    void AddBox(VertexStream& stream, const Rect& box, const Rect& uv, const TextCharacter& character, float base,
                Coat coat);
    void AddPicture(const TextCharacter& character, Vec2 pen);
    void AddRules(VertexStream& stream, const TextLine& line, Vec2 start);

    template <class T>
    void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        MarkPropertiesChanged();
    }

    std::string m_text;
    bool m_markup = true;
    Ref<FontAsset> m_font;
    float m_fontSize = 36;
    bool m_autoSize = false;
    float m_minFontSize = 18;
    float m_maxFontSize = 72;
    FontStyle m_style = FontStyle::Normal;
    float m_characterSpacing = 0;
    float m_lineSpacing = 0;
    float m_paragraphSpacing = 0;
    Alignment m_alignment = Alignment::UpperLeft;
    bool m_wrap = true;
    bool m_hasGradient = false;
    CornerColors m_gradient;
    TextOutline m_outline;
    int m_maxVisibleCharacters = 99999;
    int m_underlinedFrom = 0, m_underlinedTo = 0;

    bool m_pendingChanges = true;
    MarkedText m_marked;
    TextLayout m_layout;
    bool m_measured = false;
    std::optional<float> m_measuredWidth;  // for which the preferred height holds
    float m_preferredWidth = 0;
    float m_preferredHeight = 0;
};

}  // namespace engine
