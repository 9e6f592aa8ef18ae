#include "engine/canvas/text_label.h"

#include <algorithm>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/base/work_done.h"
#include "engine/canvas/late_atlases.h"
#include "engine/canvas/sprite.h"
#include "engine/text/capitals.h"
#include "engine/text/utf8.h"

namespace engine {
namespace {

constexpr float c_smallCapitals = 0.8f;   // the size of capitals that stand for small letters
constexpr float c_slant = 0.2f;           // of italics: to the right for each unit up
constexpr float c_ruleThickness = 0.06f;  // in parts of the font size

bool Has(FontStyle styles, FontStyle style) {
    return (static_cast<int>(styles) & static_cast<int>(style)) != 0;
}

const Sprite* SpriteOf(const TextPicture& picture) {
    const SpriteAtlas* atlas = Resources::Load<SpriteAtlas>(picture.atlas);
    if (!atlas) atlas = LateAtlases::Find(picture.atlas);
    return atlas ? atlas->Find(picture.name) : nullptr;
}

}  // namespace

const EnumTable& EnumTableOf(FontStyle) {
    static constexpr EnumMember members[] = {{"Normal", 0},     {"Bold", 1},          {"Italic", 2},
                                             {"Underline", 4},  {"LowerCase", 8},     {"UpperCase", 16},
                                             {"SmallCaps", 32}, {"Strikethrough", 64}};
    static constexpr EnumTable table{"FontStyle", members, true};
    return table;
}

void TextOutline::Describe(TypeBuilder<TextOutline>& type) {
    type.Record("TextOutline");
    ENGINE_FIELDS(color, width);
}

void TextLabel::Describe(TypeBuilder<TextLabel>& type) {
    type.Class<Graphic>("TextLabel");
    type.Field("text", &TextLabel::m_text);
    type.Field("markup", &TextLabel::m_markup);
    type.Field("font", &TextLabel::m_font);
    type.Field("fontSize", &TextLabel::m_fontSize);
    type.Field("autoSize", &TextLabel::m_autoSize);
    type.Field("minFontSize", &TextLabel::m_minFontSize);
    type.Field("maxFontSize", &TextLabel::m_maxFontSize);
    type.Field("style", &TextLabel::m_style);
    type.Field("characterSpacing", &TextLabel::m_characterSpacing);
    type.Field("lineSpacing", &TextLabel::m_lineSpacing);
    type.Field("paragraphSpacing", &TextLabel::m_paragraphSpacing);
    type.Field("alignment", &TextLabel::m_alignment);
    type.Field("wrap", &TextLabel::m_wrap);
    type.Field("outline", &TextLabel::m_outline);
    type.Member("text", &TextLabel::Text, &TextLabel::SetText);
    type.Member("font", &TextLabel::Font, &TextLabel::SetFont);
    type.Member("fontSize", &TextLabel::FontSize, &TextLabel::SetFontSize);
    type.Member("style", &TextLabel::Style, &TextLabel::SetStyle);
    type.Member("alignment", &TextLabel::TextAlignment, &TextLabel::SetTextAlignment);
}

void TextLabel::SetText(std::string text) {
    ++WorkDone::SoFar().textsSet;
    if (text == m_text) return;
    m_text = std::move(text);
    MarkPropertiesChanged();
}

void TextLabel::MarkPropertiesChanged() {
    m_pendingChanges = true;
    m_measured = false;
    m_measuredWidth.reset();
    MarkLayout();
    MarkVertices();
}

void TextLabel::OnRectSizeChanged() {
    m_pendingChanges = true;
    Graphic::OnRectSizeChanged();
}

void TextLabel::SetMaxVisibleCharacters(int count) {
    if (count == m_maxVisibleCharacters) return;
    m_maxVisibleCharacters = count;
    MarkVertices();
}

void TextLabel::SetUnderlined(int begin, int end) {
    if (begin == m_underlinedFrom && end == m_underlinedTo) return;
    m_underlinedFrom = begin;
    m_underlinedTo = end;
    MarkVertices();
}

// --- Reading

MarkedText TextLabel::Read(float fontSize) const {
    MarkedText marked = m_markup ? ReadMarkup(m_text, fontSize) : WithoutMarkup(m_text);
    for (TextPicture& picture : marked.pictures) {
        const Sprite* const sprite = SpriteOf(picture);
        const Rect rect = sprite ? sprite->Rect() : Rect{};
        if (rect.height > 0) picture.aspect = rect.width / rect.height;
    }
    if (Has(m_style, FontStyle::Bold)) {
        for (TextCharacter& character : marked.characters) character.bold = true;
    }
    ApplyCapitals(marked.characters);
    return marked;
}

void TextLabel::ApplyCapitals(std::vector<TextCharacter>& characters) const {
    const bool small = Has(m_style, FontStyle::SmallCaps);
    const bool upper = small || Has(m_style, FontStyle::UpperCase);
    if (!upper && !Has(m_style, FontStyle::LowerCase)) return;
    for (TextCharacter& character : characters) {
        const char32_t before = character.character;
        character.character = upper ? CapitalOf(before) : SmallOf(before);
        if (character.character == before) continue;
        if (small) character.scale *= c_smallCapitals;
    }
}

// --- Layout

TextFormat TextLabel::Format(float fontSize, float width) const {
    TextFormat format{&DrawnFont(), fontSize, m_characterSpacing, m_lineSpacing, m_paragraphSpacing};
    if (m_wrap) format.width = width;
    return format;
}

void TextLabel::LayOutNow() {
    const Rect rect = rectTransform().GetRect();
    if (m_autoSize) m_fontSize = FindFontSize({rect.width, rect.height});
    m_marked = Read(m_fontSize);
    m_layout = LayOutText(m_marked, Format(m_fontSize, rect.width));
    // A line without markup is what a player wrote, and may have any length: when it can shrink no further, it is cut.
    if (m_autoSize && !m_markup && !m_wrap && rect.width > 0) {
        while (m_layout.size.x > rect.width && m_marked.characters.size() > 1) {
            const auto fitting = std::ranges::count_if(m_layout.pens, [&](float pen) { return pen <= rect.width; });
            m_marked.characters.resize(std::clamp<std::size_t>(fitting, 1, m_marked.characters.size() - 1));
            m_marked.characters.back().character = U'\u2026';
            m_layout = LayOutText(m_marked, Format(m_fontSize, rect.width));
        }
    }
    m_pendingChanges = false;
}

// The largest that fits, to about a hundredth of the range.
float TextLabel::FindFontSize(Vec2 room) const {
    const auto fits = [&](float size) {
        const TextLayout layout = LayOutText(Read(size), Format(size, room.x));
        return layout.size.x <= room.x && layout.size.y <= room.y && !layout.splitsWords;
    };
    float low = m_minFontSize, high = m_maxFontSize;
    if (high <= low || fits(high)) return std::max(low, high);
    for (int halvings = 0; halvings < 7; ++halvings) {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    return low;
}

Vec2 TextLabel::PreferredSize(float width) const {
    const float size = m_autoSize ? m_maxFontSize : m_fontSize;
    return LayOutText(Read(size), Format(size, width)).size;
}

void TextLabel::CalculateHorizontalInputs() {
    if (std::exchange(m_measured, true)) return;
    m_preferredWidth = PreferredSize(std::numeric_limits<float>::infinity()).x;
}

void TextLabel::CalculateVerticalInputs() {
    const float width = rectTransform().GetRect().width;
    if (width == m_measuredWidth) return;
    m_measuredWidth = width;
    m_preferredHeight = PreferredSize(width).y;
}

// --- Drawing

Texture* TextLabel::MainTexture() const {
    return &DrawnFont().FirstPage();
}

void TextLabel::PrepareGlyphs(std::string_view text) const {
    const bool bold = Has(m_style, FontStyle::Bold);
    for (const char32_t character : CharactersOf(text)) {
        DrawnFont().PictureOf(character, bold);
        if (m_outline.width > 0) DrawnFont().PictureOf(character, bold, m_outline.width / 2);
    }
}

Material& TextLabel::StandardMaterial() const {
    struct Made {
        Ref<Material> material;
    };
    Ref<Material>& material = ProcessState<Made>().material;
    if (!material) material = &Material::New("CanvasText");
    return *material;
}

Vec2 TextLabel::StartOf(const TextLine& line) const {
    const Rect rect = rectTransform().GetRect();
    const int alignment = static_cast<int>(m_alignment);
    const float right = static_cast<float>(alignment % 3) / 2, down = static_cast<float>(alignment / 3) / 2;
    const float height = m_layout.lines.empty() ? DrawnFont().LineHeight() * m_fontSize : m_layout.size.y;
    return {rect.x + (rect.width - line.width) * right, rect.YMax() - (rect.height - height) * down - line.baseline};
}

Vec2 TextLabel::PenAt(int character) const {
    TextLine line{.baseline = DrawnFont().Ascender() * m_fontSize};  // of a text without characters
    for (const TextLine& candidate : m_layout.lines) {
        if (candidate.begin <= character) line = candidate;
    }
    return StartOf(line) + Vec2{m_layout.lines.empty() ? 0 : m_layout.pens.at(character), 0};
}

void TextLabel::BuildMesh(VertexStream& stream) {
    if (m_pendingChanges) LayOutNow();
    if (m_outline.width > 0) AddCoat(stream, Coat::Outline);
    // Insets lie over the mesh: with outlines among them, the faces go into insets of their own, which come later.
    const bool facesLater = !Insets().empty();
    if (facesLater) BeginInsetLayer();
    VertexStream faces;
    AddCoat(facesLater ? faces : stream, Coat::Face);
    if (facesLater) InsetFor(DrawnFont().FirstPage()) = std::move(faces);
}

void TextLabel::AddCoat(VertexStream& stream, Coat coat) {
    for (const TextLine& line : m_layout.lines) {
        const Vec2 start = StartOf(line);
        for (int i = line.begin; i < std::min(line.end, m_maxVisibleCharacters); ++i) {
            AddCharacter(stream, i, {start.x + m_layout.pens[i], start.y}, coat);
        }
        if (coat == Coat::Face) AddRules(stream, line, start);
    }
}

void TextLabel::AddCharacter(VertexStream& stream, int index, Vec2 pen, Coat coat) {
    const TextCharacter& character = m_marked.characters[index];
    pen.y += character.raise * m_fontSize;
    if (character.picture >= 0) {
        if (coat == Coat::Face) AddPicture(character, pen);
        return;
    }
    const float grown = coat == Coat::Outline ? m_outline.width / 2 : 0;
    const FontAsset::Picture& picture = DrawnFont().PictureOf(character.character, character.bold, grown);
    if (!picture.texture) return;
    const float size = m_fontSize * character.scale;
    const Rect box{pen.x + picture.box.x * size, pen.y + picture.box.y * size, picture.box.width * size,
                   picture.box.height * size};
    const bool isOnFirstPage = picture.texture == &DrawnFont().FirstPage();
    AddBox(isOnFirstPage ? stream : InsetFor(*picture.texture), box, picture.uv, character, pen.y, coat);
}

void TextLabel::AddBox(VertexStream& stream, const Rect& box, const Rect& uv, const TextCharacter& character,
                       float base, Coat coat) {
    Color outline = m_outline.color;
    outline.a *= GetColor().a * (character.color ? character.color->a : 1);
    const float slant = Has(m_style, FontStyle::Italic) ? c_slant : 0;
    const auto corner = [&](float x, float y, float u, float v, const Color& gradient) {
        CanvasVertex vertex;
        vertex.position = {x + (y - base) * slant, y, 0};
        vertex.color = coat == Coat::Outline ? ToColor32(outline) : ColorOf(character, gradient);
        vertex.uv0 = {u, v};
        return vertex;
    };
    stream.AddQuad({corner(box.x, box.y, uv.x, uv.y, m_gradient.bottomLeft),
                    corner(box.x, box.YMax(), uv.x, uv.YMax(), m_gradient.topLeft),
                    corner(box.XMax(), box.YMax(), uv.XMax(), uv.YMax(), m_gradient.topRight),
                    corner(box.XMax(), box.y, uv.XMax(), uv.y, m_gradient.bottomRight)});
}

Color32 TextLabel::ColorOf(const TextCharacter& character, const Color& corner) const {
    Color color = GetColor();
    if (character.color)
        color = {character.color->r, character.color->g, character.color->b, character.color->a * color.a};
    if (!m_hasGradient) return ToColor32(color);
    return ToColor32({color.r * corner.r, color.g * corner.g, color.b * corner.b, color.a * corner.a});
}

// In its own colours, but as transparent as the text.
void TextLabel::AddPicture(const TextCharacter& character, Vec2 pen) {
    const TextPicture& picture = m_marked.pictures[character.picture];
    const Sprite* const sprite = SpriteOf(picture);
    if (!sprite || !sprite->GetTexture()) return;
    const float size = m_fontSize * character.scale;
    const Vec2 low{pen.x, pen.y - TextPictureDepth * size};
    const Edges uv = sprite->OuterUv();
    InsetFor(*sprite->GetTexture(), DefaultMaterial())
        .AddQuad(low, low + Vec2{picture.aspect, 1} * (TextPictureHeight * size), ToColor32({1, 1, 1, GetColor().a}),
                 {uv.left, uv.bottom}, {uv.right, uv.top});
}

// Lines under and through the text.
void TextLabel::AddRules(VertexStream& stream, const TextLine& line, Vec2 start) {
    const auto penAt = [&](int character) {
        return character < line.end ? std::min(line.width, m_layout.pens[character]) : line.width;
    };
    const auto add = [&](int begin, int end, float height) {
        begin = std::max(begin, line.begin);
        end = std::min({end, line.end, m_maxVisibleCharacters});
        if (begin >= end) return;
        const Rect box{start.x + penAt(begin), start.y + height * m_fontSize, penAt(end) - penAt(begin),
                       c_ruleThickness * m_fontSize};
        AddBox(stream, box, DrawnFont().SolidPicture().uv, {}, box.y, Coat::Face);
    };
    const bool underlinesAll = Has(m_style, FontStyle::Underline);
    add(underlinesAll ? line.begin : m_underlinedFrom, underlinesAll ? line.end : m_underlinedTo, -0.12f);
    if (Has(m_style, FontStyle::Strikethrough)) add(line.begin, line.end, 0.28f);
}

}  // namespace engine
