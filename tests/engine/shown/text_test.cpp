#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>

#include "engine/base/reset.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/text_label.h"
#include "engine/engine.h"
#include "engine/text/outline_distances.h"
#include "engine/text/spare_fonts.h"
#include "engine/text/text_layout.h"
#include "engine/text/utf8.h"

namespace engine {
namespace {

// One font for each character set.
constexpr struct {
    const char* characterSet;
    const char* asset;
} c_fonts[] = {
    {"Latin", R"({"asset": "FontAsset", "file": "NotoSans-Regular.ttf"})"},
    {"Russian", R"({"asset": "FontAsset", "file": "NotoSans-Regular.ttf"})"},
    {"Japanese", R"({"asset": "FontAsset", "file": "NotoSansCJK-Regular.ttc"})"},
    {"Korean", R"({"asset": "FontAsset", "file": "NotoSansCJK-Regular.ttc", "face": 1})"},
    {"ChineseSimp", R"({"asset": "FontAsset", "file": "NotoSansCJK-Regular.ttc", "face": 2})"},
    {"ChineseTrad", R"({"asset": "FontAsset", "file": "NotoSansCJK-Regular.ttc", "face": 3})"},
};

class TextTest : public testing::Test {
protected:
    void SetUp() override {
        RegisterEngineTypes();
        for (const auto& font : c_fonts) Write(font.characterSet, font.asset);
        Content::Open(m_folder);
    }
    void TearDown() override {
        ResetProcess();
        std::filesystem::remove_all(m_folder);
    }

    void Write(const std::string& resource, std::string_view text) {
        const std::filesystem::path file = m_folder / "resources" / (resource + ".json");
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << text;
    }

    static FontAsset& Font(const std::string& characterSet) { return *Resources::Load<FontAsset>(characterSet); }

    static std::string Shown(const MarkedText& text, int begin, int end) {
        std::string shown;
        for (int i = begin; i < end; ++i) AppendCharacter(shown, text.characters[i].character);
        while (shown.ends_with(' ') || shown.ends_with('\n')) shown.pop_back();
        return shown;
    }

    static std::vector<std::string> LinesOf(const std::string& text, const TextFormat& format) {
        const MarkedText marked = ReadMarkup(text, format.size);
        std::vector<std::string> lines;
        for (const TextLine& line : LayOutText(marked, format).lines) {
            lines.push_back(Shown(marked, line.begin, line.end));
        }
        return lines;
    }

    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("text_test_" + std::to_string(getpid()));
};

using Lines = std::vector<std::string>;

TEST_F(TextTest, LinesWrapWhereTheLanguageAllowsIt) {
    SetLineBreakRules("(「『", ".,)。、」』!ー");
    const struct {
        const char* characterSet;
        const char* text;
        float ems;  // room, in font sizes
        Lines lines;
    } cases[] = {
        {"Latin", "Deploy the footmen near the gate", 8, {"Deploy the", "footmen near", "the gate"}},
        {"Latin", "a half-finished tower", 5, {"a half-", "finished", "tower"}},
        {"Latin", "first\n\nthird", 9, {"first", "", "third"}},
        {"Latin", "Unstoppable", 3, {"Unsto", "ppabl", "e"}},
        {"Russian", "Лучники уже у ворот", 7, {"Лучники уже", "у ворот"}},
        {"Korean", "궁수가 성문을 지킨다", 5, {"궁수가", "성문을", "지킨다"}},
        {"Japanese", "弓兵が門を守る。", 7, {"弓兵が門を", "守る。"}},
        {"Japanese", "門で「弓兵」だ", 3, {"門で", "「弓", "兵」だ"}},
        {"ChineseSimp", "弓箭手守卫城门", 4, {"弓箭手守", "卫城门"}},
        {"ChineseTrad", "弓箭手守衛城門", 4, {"弓箭手守", "衛城門"}},
    };
    for (const auto& test : cases) {
        TextFormat format{&Font(test.characterSet), 20};
        format.width = test.ems * format.size;
        EXPECT_EQ(LinesOf(test.text, format), test.lines) << test.characterSet;
    }
}

TEST_F(TextTest, ATextFitsIntoTheWidthThatWasMeasuredForIt) {
    TextFormat format{&Font("Latin"), 17.3f};
    const std::string text = "AVATAR, Tower & Co. of 1,250 gold";
    format.width = LayOutText(ReadMarkup(text, format.size), format).size.x;
    EXPECT_EQ(LinesOf(text, format).size(), 1u);
}

TEST_F(TextTest, TagsChangeWhatTheyEnclose) {
    const MarkedText text = ReadMarkup(
        "a<size=80%><voffset=0.5em><#FF000080>b</size>c</voffset></color><size=40>d</size><cspace=10><b>e</b>", 20);
    ASSERT_EQ(text.characters.size(), 5u);
    const TextCharacter &a = text.characters[0], &b = text.characters[1], &c = text.characters[2],
                        &d = text.characters[3], &e = text.characters[4];
    EXPECT_EQ(a.scale, 1);
    EXPECT_EQ(b.scale, 0.8f);
    EXPECT_EQ(b.raise, 0.4f);  // of the smaller size
    EXPECT_EQ(ToColor32(b.color.value()), (Color32{255, 0, 0, 128}));
    EXPECT_EQ(c.scale, 1);
    EXPECT_EQ(c.raise, 0.4f);
    EXPECT_EQ(d.scale, 2);
    EXPECT_FALSE(d.color);
    EXPECT_EQ(e.spacing, 0.5f);
    EXPECT_TRUE(e.bold);
}

TEST_F(TextTest, PlayersCannotWriteTags) {
    for (const std::string name :
         {"<b>", "<#FF0000>x</color>", "a < b > c", "<<size=900%>>", "<sprite=\"a\" name=\"b\">", "<\n<b>", "<"}) {
        const MarkedText shown = ReadMarkup("<b>" + EscapeMarkup(name) + "b>", 20);
        EXPECT_EQ(Shown(shown, 0, static_cast<int>(shown.characters.size())), name + "b>");
        EXPECT_TRUE(shown.pictures.empty());
        for (const TextCharacter& character : shown.characters) {
            EXPECT_EQ(character.scale, 1);
            EXPECT_FALSE(character.color);
        }
    }
    EXPECT_EQ(CharactersOf("<3 2>1 </ <size> <color=red>").size(),
              ReadMarkup("<3 2>1 </ <size> <color=red>", 20).characters.size())
        << "what is no tag stays";
}

TEST_F(TextTest, BrokenUtf8ReadsAsMarksOfItsOwn) {
    const struct {
        std::string bytes;
        std::u32string characters;
    } cases[] = {
        {"aж門😀", U"aж門😀"},
        {"\xE9\x96", U"\xFFFD\xFFFD"},
        {"\xC0\xAF", U"\xFFFD\xFFFD"},
        {"\xED\xA0\x80", U"\xFFFD\xFFFD\xFFFD"},
        {"\xF0\x9F\x98z", U"\xFFFD\xFFFD\xFFFDz"},
    };
    for (const auto& test : cases) EXPECT_EQ(CharactersOf(test.bytes), test.characters);
}

TEST_F(TextTest, AFontKnowsItsCharactersAndDrawsThem) {
    EXPECT_TRUE(Font("Latin").HasCharacters("Größe, 20 €"));
    EXPECT_FALSE(Font("Latin").HasCharacters("門"));
    EXPECT_TRUE(Font("Japanese").HasCharacters("門。"));

    FontAsset& font = Font("Latin");
    const FontAsset::Picture& picture = font.PictureOf('I');
    const AlphaTexture& page = *picture.texture;
    const auto alphaAt = [&](float u, float v) {
        const int x = static_cast<int>((picture.uv.x + picture.uv.width * u) * static_cast<float>(page.Width()));
        const int y = static_cast<int>((picture.uv.y + picture.uv.height * v) * static_cast<float>(page.Height()));
        return page.Alphas()[static_cast<std::size_t>(y * page.Width() + x)];
    };
    EXPECT_GT(alphaAt(0.5f, 0.5f), 140);
    EXPECT_LT(alphaAt(0.02f, 0.5f), 40);
    EXPECT_FALSE(font.PictureOf(' ').texture);
    EXPECT_GT(font.GlyphOf('I', true).advance, font.GlyphOf('I').advance);
}

// What a character looks like, row by row.
std::vector<std::uint8_t> InkOf(const FontAsset::Picture& picture) {
    if (!picture.texture) return {};
    const AlphaTexture& page = *picture.texture;
    const auto side = static_cast<float>(page.Width());
    const auto left = static_cast<int>(picture.uv.x * side), right = static_cast<int>(picture.uv.XMax() * side);
    std::vector<std::uint8_t> ink;
    for (int y = static_cast<int>(picture.uv.y * side); y < static_cast<int>(picture.uv.YMax() * side); ++y) {
        const auto row = page.Alphas().begin() + y * page.Width();
        ink.insert(ink.end(), row + left, row + right);
    }
    return ink;
}

TEST_F(TextTest, NamesOfAnyScriptShowNoBoxes) {
    FontAsset& font = Font("Latin");
    const std::vector<std::uint8_t> box = InkOf(font.PictureOf(U'\x10FFFD'));  // no font has this one
    ASSERT_FALSE(box.empty());
    for (const char* name : {"明日", "민준", "สมชาย", "प्रिया", "محمد", "נועה", "🐉"}) {
        EXPECT_FALSE(font.HasCharacters(name)) << "stand-in labels ask for the font's own";
        for (const char32_t character : CharactersOf(name)) {
            const std::vector<std::uint8_t> ink = InkOf(font.PictureOf(character));
            EXPECT_TRUE(!ink.empty() && ink != box) << name << ": U+" << std::hex << std::uint32_t{character};
        }
    }
}

TEST_F(TextTest, ACharacterOfTwoLanguagesLooksAsItsReadersKnowIt) {
    constexpr char32_t bone = U'骨';
    SpareFonts::SetLanguage("ja_JP");
    const std::vector<std::uint8_t> japanese = InkOf(Font("Latin").PictureOf(bone));
    EXPECT_EQ(japanese, InkOf(Font("Japanese").PictureOf(bone)));
    SpareFonts::SetLanguage("zh_CN");
    EXPECT_EQ(InkOf(Font("Russian").PictureOf(bone)), InkOf(Font("ChineseSimp").PictureOf(bone)));
    EXPECT_NE(InkOf(Font("Russian").PictureOf(bone)), japanese);
}

TEST_F(TextTest, InvisibleCharactersShowNothing) {
    FontAsset& font = Font("Latin");
    for (const char32_t character : std::u32string(U"\a\x7F\xAD\x200D\x2060\xFE0F\xE0067")) {
        EXPECT_FALSE(font.PictureOf(character).texture) << std::hex << std::uint32_t{character};
        EXPECT_EQ(font.GlyphOf(character).advance, 0) << std::hex << std::uint32_t{character};
    }
    for (const char32_t blank : std::u32string(U" \xA0\x2003\x3000")) {
        EXPECT_FALSE(font.PictureOf(blank).texture) << std::hex << std::uint32_t{blank};
        EXPECT_GT(font.GlyphOf(blank).advance, 0.1f) << std::hex << std::uint32_t{blank};
    }
}

TEST_F(TextTest, AThousandChineseCharactersTakeFewPages) {
    std::set<const AlphaTexture*> pages;
    for (char32_t character = 0x4E00; character < 0x4E00 + 1000; ++character) {
        pages.insert(Font("Latin").PictureOf(character).texture.Get());
    }
    EXPECT_LE(pages.size(), 5u);
    for (const AlphaTexture* page : pages) EXPECT_LE(page->Alphas().size(), 1u << 20);
}

// What a disc covers of each pixel, and how far that lies from its edge.
TEST(OutlineDistancesTest, FollowTheEdgeOfADisc) {
    constexpr int c_width = 20, c_reach = 5, c_all = c_width + 2 * c_reach, c_fine = 16;
    constexpr float c_radius = 9.3f, c_middle = c_width / 2.0f;
    std::vector<std::uint8_t> coverage;
    for (int pixel = 0; pixel < c_width * c_width; ++pixel) {
        int covered = 0;
        for (int part = 0; part < c_fine * c_fine; ++part) {
            const Vec2 point{pixel % c_width + (part % c_fine + 0.5f) / c_fine,
                             pixel / c_width + (part / c_fine + 0.5f) / c_fine};
            covered += Length(point - Vec2{c_middle, c_middle}) < c_radius;
        }
        coverage.push_back(static_cast<std::uint8_t>(covered * 255 / (c_fine * c_fine)));
    }
    const std::vector<std::uint8_t> distances = OutlineDistances(coverage, c_width, c_reach);
    ASSERT_EQ(distances.size(), static_cast<std::size_t>(c_all * c_all));
    for (int pixel = 0; pixel < c_all * c_all; ++pixel) {
        const Vec2 middle{pixel % c_all + 0.5f - c_reach, pixel / c_all + 0.5f - c_reach};
        const float inside = c_radius - Length(middle - Vec2{c_middle, c_middle});
        const float expected = std::clamp(128 + inside / c_reach * 128, 0.0f, 255.0f);
        EXPECT_NEAR(distances[static_cast<std::size_t>(pixel)], expected, 4) << middle.x << ", " << middle.y;
    }
}

// --- Labels

class TextLabelTest : public TextTest {
protected:
    static TextLabel& NewLabel(const std::string& text, Vec2 size) {
        SceneObject& screen = SceneObject::New("screen");
        screen.AddComponent<RectTransform>();
        screen.AddComponent<Canvas>();
        SceneObject& object = SceneObject::New("label", &screen);
        object.AddComponent<RectTransform>().SetSizeDelta(size);
        auto& label = object.AddComponent<TextLabel>();
        label.SetFontSize(20);
        label.SetText(text);
        CanvasUpdate::UpdateNow();
        return label;
    }
};

TEST_F(TextLabelTest, ShowsOneQuadForEachVisibleCharacter) {
    TextLabel& label = NewLabel("Fort <#FF0000>12</color>", {400, 50});
    EXPECT_EQ(label.CharacterCount(), 7);
    ASSERT_EQ(label.Mesh().VertexCount(), 6 * 4);
    EXPECT_EQ(label.Mesh().Vertex(4 * 4).color, (Color32{255, 0, 0, 255}));

    label.SetMaxVisibleCharacters(2);
    CanvasUpdate::UpdateNow();
    EXPECT_EQ(label.Mesh().VertexCount(), 2 * 4);
    EXPECT_EQ(label.CharacterCount(), 7);
}

TEST_F(TextLabelTest, OutlinesLieUnderAllGlyphsAndReachFurther) {
    TextLabel& label = NewLabel("AV", {400, 50});
    label.SetOutline({{1, 0, 0, 1}, 1 / 7.0f});
    CanvasUpdate::UpdateNow();
    ASSERT_EQ(label.Mesh().VertexCount(), 16);
    EXPECT_EQ(label.Mesh().Vertex(7).color, (Color32{255, 0, 0, 255}));
    EXPECT_EQ(label.Mesh().Vertex(8).color, Color32{});

    const auto covered = [&](int quad) {
        const auto& page = dynamic_cast<const AlphaTexture&>(*label.MainTexture());
        const auto side = static_cast<float>(page.Width());
        const Vec2 low = label.Mesh().Vertex(quad * 4).uv0 * side, high = label.Mesh().Vertex(quad * 4 + 2).uv0 * side;
        int pixels = 0;
        for (int y = static_cast<int>(low.y); y < static_cast<int>(high.y); ++y) {
            for (int x = static_cast<int>(low.x); x < static_cast<int>(high.x); ++x) {
                pixels += page.Alphas()[y * page.Width() + x] >= 128;
            }
        }
        return pixels;
    };
    EXPECT_GT(covered(0), covered(2) * 2);
}

TEST_F(TextLabelTest, LiesWhereItsAlignmentSays) {
    TextLabel& label = NewLabel("x", {200, 100});
    const auto firstCorner = [&](Alignment alignment) {
        label.SetTextAlignment(alignment);
        CanvasUpdate::UpdateNow();
        return label.Mesh().Vertex(0).position;
    };
    const Vec2 text = label.PreferredSize(200);
    const Vec3 upperLeft = firstCorner(Alignment::UpperLeft), middle = firstCorner(Alignment::MiddleCenter),
               lowerRight = firstCorner(Alignment::LowerRight);
    EXPECT_NEAR(lowerRight.x - upperLeft.x, 200 - text.x, 0.01f);
    EXPECT_NEAR(upperLeft.y - lowerRight.y, 100 - text.y, 0.01f);
    EXPECT_NEAR(middle.x, (upperLeft.x + lowerRight.x) / 2, 0.01f);
}

TEST_F(TextLabelTest, TakesTheLargestSizeThatFits) {
    TextLabel& label = NewLabel("Reinforcements arrive", {200, 60});
    label.SetMinFontSize(5);
    label.SetMaxFontSize(60);
    label.SetAutoSize(true);
    CanvasUpdate::UpdateNow();
    const float size = label.FontSize();
    EXPECT_GT(size, 15);
    EXPECT_LT(size, 30);
    EXPECT_LE(label.Layout().size.y, 60);
    EXPECT_FALSE(label.Layout().splitsWords);

    label.rectTransform().SetSizeDelta({400, 120});
    CanvasUpdate::UpdateNow();
    EXPECT_NEAR(label.FontSize(), 2 * size, 1);
}

TEST_F(TextLabelTest, ShowsPicturesFromTheirOwnTexture) {
    Write("Currency", R"({"asset": "SpriteAtlas", "sprites": ["resources/gold"]})");
    Write("gold", R"({"asset": "Sprite", "texture": "resources/coins", "rect": [0, 0, 32, 16]})");
    Write("coins", R"({"asset": "Texture", "width": 64, "height": 16})");
    Content::Open(m_folder);
    TextLabel& label = NewLabel("<sprite=\"Currency\" name=\"gold\"> 5", {400, 50});
    ASSERT_EQ(label.Insets().size(), 1u);
    EXPECT_EQ(label.Insets()[0].texture->Width(), 64);
    const VertexStream& picture = label.Insets()[0].mesh;
    EXPECT_EQ(picture.Vertex(2).position.x - picture.Vertex(0).position.x, 40) << "twice as wide as high";
    EXPECT_EQ(picture.Vertex(2).uv0, (Vec2{0.5f, 1}));
    EXPECT_GE(label.Mesh().Vertex(0).position.x, picture.Vertex(2).position.x);
}

}  // namespace
}  // namespace engine
