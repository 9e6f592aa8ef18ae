/*
 * Checks what a label ends up showing: fonts, sizes and colours from a style, texts found by id
 * and block, ticking numbers and character counts, and besides these the lookup of tags and the
 * search for missing texts. A test writes its styles, texts and settings first, because making an
 * object opens the content folder; then it changes components and reads the label. Time passes
 * only through Frames, at an eighth of a second each, which the running tickers depend on.
 */
#include "game/core/text/font_settings.h"
#include "game/ui/skin/text_check.h"
#include "game/ui/text/entry_length_label.h"
#include "game/ui/text/number_ticker.h"
#include "game/ui/text/string_id.h"
#include "game/ui/text/tag.h"
#include "tests/game/ui/test_widgets.h"

namespace {

class LabelsTest : public WidgetsTest {
protected:
    // A font is looked up by family, variant and character set, so each set that a test selects
    // needs a file of its own here.
    LabelsTest() {
        Write("resources/BodyFont_Regular_Latin.json", R"({"asset": "FontAsset", "file": "NotoSans-Regular.ttf"})");
        Write("resources/BodyFont_Regular_Russian.json", R"({"asset": "FontAsset", "file": "NotoSans-Regular.ttf"})");
    }
    // Both arguments are bare JSON fields, one for the style asset and one for the label. The
    // style file is overwritten on each call, so a loop can try one style after another.
    UIText& Styled(const std::string& style, const std::string& label = "") {
        Write("resources/TextStyles/Body.json", R"({"asset": "UITextStyle", )" + style + "}");
        return MakeWith<UIText>(R"({"class": "RectTransform"},
            {"class": "UIText", "m_textStyle": "resources/TextStyles/Body", )" +
                                label + "}");
    }
    // The component lands on the same object as the label, which is why the tests can point it at
    // its label with "./".
    UIText& LabelWith(const std::string& component) {
        return MakeWith<UIText>(R"({"class": "RectTransform"}, {"class": "UIText"}, )" + component);
    }
};

TEST_F(LabelsTest, AStyleGivesFontSizesAndColoursAndFollowsTheCharacterSet) {
    // Style and label disagree on purpose: the style's bold wins over the label's italic, while
    // the label's blue stays until one of the style's colours is chosen.
    UIText& label = Styled(R"("m_useNewSettings": true, "m_useBold": true, "m_styleDefs": [{"m_size": 44}],
                              "m_styleColors": [{"m_name": "Red", "m_col": [1, 0, 0], "m_useGradient": true}])",
                           R"("style": "Italic", "color": [0, 0, 1])");
    EXPECT_EQ(label.Font()->Name(), "BodyFont_Regular_Latin");
    EXPECT_EQ(label.Style(), engine::FontStyle::Bold);
    EXPECT_EQ(label.GetColor(), (engine::Color{0, 0, 1, 1}));
    label.SetStyleColorIndex(label.textStyle()->GetStyleIndex("Red"));
    EXPECT_EQ(label.GetColor(), (engine::Color{1, 0, 0, 1}));
    EXPECT_TRUE(label.HasGradient());
    EXPECT_EQ(label.textStyle()->GetStyleColorNames().at(label.styleColorIndex() + 1), "Red");  // after "<Ignore>"
    // The style has one colour, so 9 is out of range and gives the default colour without a
    // gradient, not the last valid one.
    label.SetStyleColorIndex(9);
    EXPECT_EQ(label.GetColor(), engine::Color{});
    EXPECT_FALSE(label.HasGradient());

    // A size set by hand survives an unforced ApplyStyle and setting the same style again. Only
    // the new character set makes the unforced call apply the style once more, which brings back
    // 44.
    label.SetFontSize(10);
    label.ApplyStyle(false);
    label.SetTextStyle(label.textStyle());
    EXPECT_EQ(label.FontSize(), 10);
    QM::TextStylesAndFontsManager::SelectCharSet(QM::CharSet::Russian);
    label.ApplyStyle(false);
    EXPECT_EQ(label.Font()->Name(), "BodyFont_Regular_Russian");
    EXPECT_EQ(label.FontSize(), 44);

    // With the style's scale off even a forced ApplyStyle keeps 10. Turning it on again applies 44
    // at once, with no further call.
    label.SetUseStyleScale(false);
    label.SetFontSize(10);
    label.ApplyStyle(true);
    EXPECT_EQ(label.FontSize(), 10);
    label.SetUseStyleScale(true);
    EXPECT_EQ(label.FontSize(), 44);
}

// A largest size of 28 comes from the style, 72 from the label itself. Zeros in the style mean
// that it has no say: with m_maxSize 0 the label keeps its 72, and with m_size 0 the style's auto
// sizing is ignored, too. A style with a plain size turns the label's own auto sizing off, as the
// last row shows.
TEST_F(LabelsTest, ALabelKeepsItsOwnSizeWhereTheStyleSaysNone) {
    const struct {
        const char *def, *label;
        bool autoSized;
        float maxSize;
    } cases[] = {
        {R"({"m_autoSize": true})", "", true, 28},
        {R"({"m_autoSize": true})", R"("m_useStyleSize": false)", false, 72},
        {R"({"m_minSize": 0, "m_maxSize": 0})", R"("autoSize": true)", true, 72},
        {R"({"m_size": 0, "m_maxSize": 0, "m_autoSize": true})", "", false, 72},
        {"{}", R"("autoSize": true)", false, 72},
    };
    for (const auto& [def, fields, autoSized, maxSize] : cases) {
        const UIText& label = Styled(R"("m_styleDefs": [)" + std::string(def) + "]", fields);
        EXPECT_EQ(label.IsAutoSized(), autoSized) << def << fields;
        EXPECT_EQ(label.MaxFontSize(), maxSize) << def << fields;
    }
}

TEST_F(LabelsTest, AMissingFontLeavesTheRestOfTheStyleAndAPlaceholderLeavesAll) {
    // No file exists for this family. The font is then null, with no other font in its place, and
    // the label still has a usable size.
    UIText& label = Styled(R"("m_fontName": "Runes")");
    EXPECT_EQ(label.Font(), nullptr);
    EXPECT_EQ(label.FontSize(), 30);
    label.SetFontSize(10);
    // The cast is to a reference, so a placeholder of another type would throw here and not pass a
    // null on. The size of 10 shows that a placeholder changes nothing, though it is a new style
    // for the label.
    label.SetTextStyle(dynamic_cast<UITextStyle&>(QM::TextStylesAndFontsManager::CreatePlaceholderTextStyle()));
    EXPECT_EQ(label.FontSize(), 10);
}

TEST_F(LabelsTest, FontFilesAreNamedAfterFamilyVariantAndCharacterSet) {
    Write("resources/QMFontSettings.json", R"({"asset": "FontSettings", "FontAssetsRoot": "f",
        "FontsAndStyles": [{"Name": "Title", "Variants": [{"Name": "Bold"}]}]})");
    // The object itself doesn't matter; making it opens the content, so that Instance finds the
    // settings written above.
    Make("{}");
    const QM::FontSettings& settings = *QM::FontSettings::Instance();
    const QM::FontSettings::Font& font = settings.GetFontsAndVariants().at(0);
    constexpr auto korean = QM::CharSet::Korean;
    EXPECT_EQ(font.GetFontAssetFilepath_FontAsset(korean, "Bold"),
              "f/Korean/TitleFont/Resources/TitleFont_Bold_Korean.asset");
    EXPECT_EQ(font.GetFontAssetFilepath_Material(korean, "Bold"),
              "f/Korean/TitleFont/TitleFont_Bold_Korean_Material.asset");
    // A set made without arguments is Latin. Each family has its own atlas until the styles share
    // one, and then the family's folder and name both drop out of the path.
    QM::CharSetInfo set;
    EXPECT_EQ(font.GetFontAssetFilepath_Atlas(set), "f/Latin/TitleFont/TitleFont_Latin_Atlas.png");
    set.FontStylesShareAtlas = true;
    EXPECT_EQ(font.GetFontAssetFilepath_Atlas(set), "f/Latin/Latin_Shared_Atlas.png");
    EXPECT_EQ(font.GetPatchFontAssetName("Title", QM::CharSet::Latin), "TitleFont_Latin_Patch");
    EXPECT_EQ(font.Variants.at(0).GetTextShader(), "CanvasText");
    EXPECT_THAT(settings.GetFontNames(), testing::ElementsAre("Title"));
    EXPECT_THAT(settings.GetVariantNames("Title"), testing::ElementsAre("Bold"));
    // An unknown family gives an empty list, not an error.
    EXPECT_THAT(settings.GetVariantNames("Runes"), testing::IsEmpty());
}

TEST_F(LabelsTest, ADisabledStringIdWaitsButANewValueShowsAnyway) {
    WriteTexts(R"(<Str ID="STR_HI" Loc="Hello"/><Str ID="STR_OF" Loc="{0} of {1}"/>)");
    const UIText& label = LabelWith(R"({"class": "UIStringID", "m_stringID": "STR_HI", "m_values": ["3"]})");
    auto& id = The<UIStringID>();
    EXPECT_TRUE(id.EditorRefreshTextFromStringID());
    id.SetEnabled(false);
    // While disabled, neither a new id nor a value equal to the present one touches the label: "3"
    // was already the first value. The second value is new, so it refreshes the label and shows
    // the waiting id as well.
    id.SetStringID("STR_OF");
    id.SetValue1("3");
    EXPECT_EQ(label.Text(), "Hello");
    id.SetValue2("5");
    EXPECT_EQ(label.Text(), "3 of 5");
    // An unknown id shows a marker in the label and makes the refresh return false. It may not log
    // an error, since the fixture would fail the test for it.
    id.SetStringID("STR_NONE");
    id.SetEnabled(true);
    UIStringID::RefreshAll();
    EXPECT_EQ(label.Text(), "[MISSING!]");
    EXPECT_FALSE(id.EditorRefreshTextFromStringID());
}

TEST_F(LabelsTest, AnotherBlockHasOtherTextsWhichARefreshShowsEvenWhileDisabled) {
    WriteTexts(R"(<Str ID="STR_HI" Loc="Hello"/>)");
    Write("resources/Rules_en_GB.xml", R"(<XmlResourceContainer><TextBlock ResourceName="Rules" Type="TextBlock">
        <TextList Platform="all"><Str ID="STR_HI" Loc="Be kind"/></TextList></TextBlock></XmlResourceContainer>)");
    const UIText& label = LabelWith(R"({"class": "UIStringID", "m_stringID": "STR_HI"})");
    auto& id = The<UIStringID>();
    // Both blocks have the same id, so the text shows which block was asked. While enabled, the
    // switch is seen at once.
    id.SetTextBlock("Rules");
    EXPECT_EQ(label.Text(), "Be kind");
    id.SetEnabled(false);
    id.SetTextBlock(QM::Text::c_mainBlock);
    EXPECT_EQ(label.Text(), "Be kind");
    // This refresh includes the object it is given, not just its children, and passes over the
    // disabled state, so the block chosen above takes effect now.
    QM::TextStylesAndFontsManager::RefreshTextOnChildren(m_made.Get());
    EXPECT_EQ(label.Text(), "Hello");
}

// The id is the text itself here, as it isn't localized, and its brace is never closed. It is
// formatted when made and again for the new value, yet just one error may be logged; it is taken
// out so that the fixture doesn't fail.
TEST_F(LabelsTest, ABrokenPlaceholderIsLoggedOnceAndShownAsItStands) {
    const UIText& label =
        LabelWith(R"({"class": "UIStringID", "m_stringID": "{0 gold", "m_doNotLocalize": true, "m_values": ["3"]})");
    The<UIStringID>().SetValue1("4");
    EXPECT_EQ(label.Text(), "{0 gold");
    EXPECT_THAT(std::exchange(m_errors, {}), testing::ElementsAre(testing::HasSubstr("{0 gold")));
}

TEST_F(LabelsTest, OfTwoTagsWithOneNameTheFirstThatIsEnabledIsFound) {
    Make(R"({"children": [{"name": "A", "components": [{"class": "UITag", "m_tagName": "Play"}]},
                          {"name": "B", "components": [{"class": "UITag", "m_tagName": "Play"}]}]})");
    UITag* removed = nullptr;
    // The callback writes to a local of this test, so it has to be removed before the test ends:
    // tags that go away with the fixture would call it afterwards.
    UITag::OnTagRemoved().Add([&removed](UITag* tag) { removed = tag; });
    EXPECT_EQ(UITag::Find("Play"), &The<UITag>("A"));
    The<UITag>("A").SetEnabled(false);
    EXPECT_EQ(removed, &The<UITag>("A"));
    EXPECT_EQ(UITag::Find("Play"), &The<UITag>("B"));
    UITag* added = nullptr;
    UITag::OnTagAdded().Add([&added](UITag* tag) { added = tag; });
    // A tag that is enabled again joins the end of the list. B has moved to the front meanwhile
    // and goes on being found.
    The<UITag>("A").SetEnabled(true);
    EXPECT_EQ(added, &The<UITag>("A"));
    EXPECT_EQ(UITag::Find("Play"), &The<UITag>("B"));
    ASSERT_EQ(UITag::ActiveTags().size(), 2u);
    EXPECT_EQ(UITag::ActiveTags().back().Get(), &The<UITag>("A"));
    UITag::OnTagRemoved().RemoveAll();
}

TEST_F(LabelsTest, ATickerCountsToTheExactNumberWithItsSounds) {
    Write("ticks.json",
          R"({"asset": "UITextNumberTickerAudioType", "AudioID_TickerStart": "Start", "AudioID_TickerEnd": "End",
                            "AudioID_TickUpSound": "Up", "AudioID_TickDownSound": "Down"})");
    const UIText& label = LabelWith(
        R"({"class": "UITextNumberTicker", "m_text": "./", "m_tickDuration": 1, "m_tickerAudioType": "ticks"})");
    auto& ticker = The<UITextNumberTicker>();
    // The duration is 1 second and four frames take 0.5, so the label is halfway from 0 to 5000,
    // at 2,500.
    ticker.TickToValue(5000, false);
    Frames(4);
    EXPECT_EQ(label.Text(), "2,500");
    EXPECT_THAT(SoundsAskedFor(), testing::UnorderedElementsAre("Start", "Up"));

    // This is 2^53 + 1, which a double would round to an even neighbour, so the last step has to
    // show the target itself and not a computed value.
    ticker.TickToValue(9'007'199'254'740'993, true);
    Frames(3);
    EXPECT_EQ(label.Text(), "9,007,199,254,740,993");
    Frames();
    EXPECT_THAT(SoundsAskedFor(), testing::UnorderedElementsAre("Start", "Up", "End"));

    // Eight frames make up the full second. The target, 2^24 + 1, is the first whole number that a
    // float can't hold, and it lies below the present one, which asks for the other tick sound.
    ticker.TickToValue(16'777'217, false);
    Frames(8);
    EXPECT_EQ(label.Text(), "16,777,217");
    EXPECT_FALSE(ticker.IsTicking());
    EXPECT_THAT(SoundsAskedFor(), testing::Contains("Down"));
}

// The targets go up, stay equal and go down, and only the last may start the timeline. That case
// has to come last, as the timeline's time would stay above 0 after it. Three frames outlast the
// tick of 0.25 seconds but not the timeline's 4.
TEST_F(LabelsTest, ATickerIsAnimatedOnlyInItsDirection) {
    LabelWith(R"({"class": "TimelinePlayer", "timeline": {"asset": "Timeline", "duration": 4}},
        {"class": "UITextNumberTicker", "m_text": "./", "m_tickDuration": 0.25, "m_tickAnimDirector": "./",
         "m_animateDirection": "Decreasing"})");
    for (const int target : {10, 10, 5}) {
        The<UITextNumberTicker>().TickToValue(target, false);
        Frames(3);
        EXPECT_EQ(The<engine::TimelinePlayer>().Time() > 0, target == 5);
    }
}

TEST_F(LabelsTest, TheCheckFindsATextThatOneLanguageLacksAndAnIdThatAllLack) {
    Write("resources/QMLocSettings.json",
          R"({"asset": "LocalisationSettings", "SupportedLanguages": ["en_GB", "de_DE"]})");
    WriteTexts(R"(<Str ID="STR_YES" Loc="Yes"/><Str ID="STR_NO" Loc="No"/>)");
    Write("resources/TextBlock_Main_de_DE.xml", R"(<Str ID="STR_YES" Loc="Ja"/>)");
    // The check reads ids out of any such content, not only out of labels. The one with a
    // placeholder isn't reported, since its full name isn't known before it is filled in.
    Write("server/leagues.json", R"({"names": ["STR_YES", "STR_LEAGUE", "STR_TIER_{0}"]})");
    // This writes made.json, which the check reads as well. A disabled component is no excuse for
    // an id without a text.
    LabelWith(R"({"class": "UIStringID", "enabled": false, "m_stringID": "STR_MAYBE"})");
    EXPECT_THAT(CheckTexts(),
                testing::UnorderedElementsAre(R"(content/resources/TextBlock_Main_de_DE.xml: no text "STR_NO")",
                                              R"(content/resources/made.json: no text "STR_MAYBE")",
                                              R"(content/server/leagues.json: no text "STR_LEAGUE")"));
}

// As a feature brings its texts: in files of its own, which become part of the main block.
TEST_F(LabelsTest, TextsBesideTheMainOnesJoinThemAndMayNotStandTwice) {
    // Each call replaces the whole file of one language, so entries from an earlier call are gone.
    const auto writeChests = [&](const std::string& language, const std::string& entries) {
        Write("resources/TextBlock_Chests_" + language + ".xml",
              R"(<XmlResourceContainer><TextBlock ResourceName="TextBlock_Chests" Type="TextBlock"><TextList>)" +
                  entries + "</TextList></TextBlock></XmlResourceContainer>");
    };
    Write("resources/QMLocSettings.json",
          R"({"asset": "LocalisationSettings", "SupportedLanguages": ["en_GB", "de_DE"]})");
    WriteTexts(R"(<Str ID="STR_YES" Loc="Yes"/>)");
    Write("resources/TextBlock_Main_de_DE.xml", R"(<Str ID="STR_YES" Loc="Ja"/>)");
    writeChests("en_GB", R"(<Str ID="STR_OPEN" Loc="Open"/>)");
    writeChests("de_DE", R"(<Str ID="STR_OPEN" Loc="Öffnen"/>)");
    // The label names no block, so it finds this text only if the extra file has joined the main
    // block.
    EXPECT_EQ(LabelWith(R"({"class": "UIStringID", "m_stringID": "STR_OPEN"})").Text(), "Open");
    EXPECT_THAT(CheckTexts(), testing::IsEmpty());

    // STR_YES now stands in both blocks, and German has lost STR_OPEN. The double text is reported
    // once for all languages, the missing one for its own file.
    writeChests("en_GB", R"(<Str ID="STR_OPEN" Loc="Open"/><Str ID="STR_YES" Loc="Aye"/>)");
    writeChests("de_DE", R"(<Str ID="STR_YES" Loc="Jawohl"/>)");
    // Making an object again opens the changed content, and it replaces the label in made.json.
    Make("{}");
    EXPECT_THAT(
        CheckTexts(),
        testing::UnorderedElementsAre(
            R"(content/resources/TextBlock_Chests_de_DE.xml: no text "STR_OPEN")",
            R"(content/resources/TextBlock_Main_*.xml: the text "STR_YES" stands in resources/TextBlock_Chests, too)"));
}

TEST_F(LabelsTest, ATickerWithoutADurationShowsItsTargetAtOnce) {
    const UIText& label = LabelWith(R"({"class": "UITextNumberTicker", "m_text": "./"})");
    // No frame is run, so the text has to be there when the call returns.
    The<UITextNumberTicker>().TickToValue(7, false);
    EXPECT_EQ(label.Text(), "7");
}

TEST_F(LabelsTest, ALengthLabelCountsCharactersNotBytes) {
    const UIText& label = LabelWith(R"({"class": "TextInput", "characterLimit": 20},
                                       {"class": "UITextEntryLengthLabel", "m_referencedInputField": "./"})");
    // The first count is there after a frame; a later SetText updates it with no frame between.
    Frames();
    EXPECT_EQ(label.Text(), "0 / 20");
    // Six Cyrillic letters of two bytes each in UTF-8 and one mark make 13 bytes but 7 characters.
    The<engine::TextInput>().SetText("Дракон!");
    EXPECT_EQ(label.Text(), "7 / 20");
}

}  // namespace
