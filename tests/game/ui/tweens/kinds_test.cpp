/*
 * Checks what concrete tweeners write to the components they drive. The tests build an object from
 * JSON, then either set the tween value by hand with EditorSetTweenValue or start the tween and
 * let Frames run, and read the property back from the driven component. A tweener with default
 * settings needs four default frames from start to end, so two frames stand for half way.
 */
#include "game/ui/tweens/driven.h"
#include "game/ui/tweens/kinds/color.h"
#include "game/ui/tweens/kinds/progress.h"
#include "game/ui/tweens/kinds/text.h"
#include "tests/game/ui/test_widgets.h"

namespace {

using TweenKindsTest = WidgetsTest;

TEST_F(TweenKindsTest, EachWritesItsProperty) {
    using engine::Color, engine::Vec2, engine::Vec3, engine::Quat;
    // The tween column holds the quoted class name and any fields after it, because it is pasted
    // in right behind the class key below. Several rows show where limits apply: brightness times
    // 2 takes (0.25, 0.75, 0) to (0.5, 1, 0), green being held at 1, so the midpoint is (0.375,
    // 0.875, 0). A curve of 7 stops at the end alpha of 0.5 but carries scale on to 7.
    const struct {
        std::string target, tween, member;
        engine::Value halfWay;
    } cases[] = {
        {"CanvasGroup", R"("TweenAlpha")", "alpha", 0.5f},
        {"Image", R"("TweenAlpha", "m_alphaEnd": 0.5)", "color", Color{1, 1, 1, 0.25f}},
        {"UIText", R"("TweenColor")", "color", Color{0.5f, 1, 1, 1}},
        {"UIText", R"("TweenTextAlpha", "m_alphaEnd": 0.5, "m_animType": "Curve", "m_curve": 7)", "color",
         Color{1, 1, 1, 0.5f}},
        {"Image", R"("TweenImageFill", "m_fillStart": 0.5)", "fillAmount", 0.75f},
        {"Image", R"("TweenScaleAndBrightness", "m_colorStart": [0.25, 0.75, 0], "m_brightnessEndMultiplier": 2)",
         "color", Color{0.375f, 0.875f, 0, 1}},
        {"Image", R"("TweenScaleAndLightness", "m_colorStart": [0.25, 0.75, 0], "m_lightnessEndAddition": 0.5)",
         "color", Color{0.5f, 0.875f, 0.25f, 1}},
        {"Image", R"("TweenerScaleAndAlpha", "m_alphaTweenType": "Curve", "m_alphaCurve": 0.25)", "color",
         Color{1, 1, 1, 0.25f}},
        {"LayoutElement", R"("TweenerUILayoutElement", "m_preferredWidth": "SmoothStep", "m_targetPreferredWidth": 80)",
         "preferredWidth", 40.0f},
        {"", R"("TweenPosition", "m_endPosition": [10, 10])", "anchoredPosition", Vec2{-90, 10}},
        {"", R"("TweenPosition", "m_movement": [0, 50])", "anchoredPosition", Vec2{0, 25}},
        {"", R"("TweenRectAnchors")", "anchorMax", Vec2{0.5f, 1}},
        {"", R"("TweenRectSize", "m_sizeEnd": [10, 20])", "sizeDelta", Vec2{5, 10}},
        {"", R"("TweenSize", "m_vertical": true, "m_sizeEnd_y": 60)", "sizeDelta", Vec2{100, 30}},
        {"", R"("TweenScale", "m_animType": "Curve", "m_curve": 7)", "scale", Vec3{7, 7, 7}},
        {"", R"("TweenRotation")", "rotation", Quat::Euler({0, 0, -22.5f})},
        {"", R"("TweenRotation", "m_editorBaseState": "ShowStart")", "rotation", Quat::Euler({0, 0, 22.5f})},
        {"UIText", R"("TweenNumberValue", "m_endValue": 2468, "m_textFormat": "{0}")", "text", std::string("1,234")},
    };
    for (const auto& [target, tween, member, halfWay] : cases) {
        const std::string beside = target.empty() ? "" : R"({"class": ")" + target + R"("},)";
        MakeWith<Tweener>(R"({"class": "RectTransform"},)" + beside + R"({"class": )" + tween + "}")
            .EditorSetTweenValue(0.5f);
        // RectTransform comes first in the JSON, so a component beside it sits at index 1. A row
        // without a target is about the RectTransform itself, at index 0.
        const engine::Component& written = *m_made->Components()[beside.empty() ? 0 : 1];
        EXPECT_TRUE(written.Type().FindMember(member)->read(written) == halfWay) << tween;
    }
}

// Walks the type registry instead of a list, so a newly registered concrete tweener is covered
// without a change here. The test adds nothing but the tweener to the object, and its value must
// still reach 1 in four frames.
TEST_F(TweenKindsTest, WithoutItsTargetEachStillComesToAnEnd) {
    int kinds = 0;
    for (const auto& module : engine::TypeRegistry::Modules()) {
        for (const engine::TypeInfo* type : module.types) {
            if (type->IsAbstract() || !type->IsA(engine::TypeInfo::Of<Tweener>())) continue;
            auto& tweener = static_cast<Tweener&>(engine::SceneObject::New().AddComponent(*type));
            tweener.Play(Tweener::Direction::Forward);
            Frames(4);
            EXPECT_EQ(tweener.GetTweenValue(), 1) << type->FullName();
            ++kinds;
        }
    }
    // Guards against a loop that passes because the registry gave it too little to check.
    EXPECT_GE(kinds, 18);
}

// Within its run the bounce rises above 1, but past the end it must give exactly 1, or a finished
// tween would rest beside its target.
TEST_F(TweenKindsTest, ABounceOvershootsAndSettlesExactly) {
    EXPECT_NEAR(TweenerUtil::BounceIn(0.76923f), 1.1223f, 1e-4);
    EXPECT_EQ(TweenerUtil::BounceIn(2), 1);
    EXPECT_NEAR(TweenerUtil::EaseIn(0.5f), 0.7071f, 1e-4);
}

TEST_F(TweenKindsTest, MaterialsAndTimelinesFollow) {
    Write("glow.json", R"({"asset": "Material", "shader": "Unlit"})");
    Write("scene.json", R"({"asset": "Timeline", "duration": 4})");
    Make(R"({"components": [{"class": "MeshRenderer", "materials": ["glow"]}, {"class": "TweenAlpha"},
        {"class": "TweenerMaterialAlpha", "m_tweenObj": "glow", "m_alphaTweenType": "Linear"},
        {"class": "TimelinePlayer", "timeline": "scene"}, {"class": "TweenTimeline", "m_alphaStart": 0.5}]})");
    // TweenAlpha writes the renderer's own material and TweenerMaterialAlpha the shared asset, so
    // the later 0.75 must leave the earlier 0.25 alone. The timeline tween starts at 0.5, so a
    // value of 0.5 means 0.75 of the way: second 3 of 4.
    The<TweenAlpha>().EditorSetTweenValue(0.25f);
    The<TweenerMaterialAlpha>().EditorSetTweenValue(0.75f);
    The<TweenTimeline>().EditorSetTweenValue(0.5f);
    EXPECT_EQ(The<engine::Renderer>().OwnMaterial()->MainColor().a, 0.25f);
    EXPECT_EQ(The<engine::Renderer>().SharedMaterial()->MainColor().a, 0.75f);
    EXPECT_EQ(The<engine::TimelinePlayer>().Time(), 3);
}

TEST_F(TweenKindsTest, ANewEndColourIsReachedFromThePresentOne) {
    auto& tween = MakeWith<TweenColor>(R"({"class": "RectTransform"}, {"class": "Image", "color": [1, 0, 0]},
                                          {"class": "TweenColor"})");
    // This starts the tween without a call to Play. Two frames later red and blue are mixed half
    // and half.
    tween.BlendFromCurrentToNewEndColor({0, 0, 1, 1});
    Frames(2);
    EXPECT_EQ(The<engine::Graphic>().GetColor(), (engine::Color{0.5f, 0, 0.5f, 1}));
}

// The end value exceeds 32 bits, and floats of that size lie 512 apart, so the final digit 1
// survives only in wider arithmetic. Before the first frame the label shows a dash and no sound
// has been asked for.
TEST_F(TweenKindsTest, ALargeNumberIsCountedToItsLastDigit) {
    auto& tween = MakeWith<TweenNumberValue>(R"({"class": "RectTransform"}, {"class": "UIText"},
        {"class": "TweenNumberValue", "m_endValue": 5000000001, "m_overrideInitialValue": true, "m_tweenAudio": "Tick"})");
    tween.Play(Tweener::Direction::Forward);
    EXPECT_EQ(The<engine::TextLabel>().Text(), "-");
    EXPECT_THAT(SoundsAskedFor(), testing::IsEmpty());
    Frames(4);
    EXPECT_EQ(The<engine::TextLabel>().Text(), "5,000,000,001");
    EXPECT_THAT(SoundsAskedFor(), testing::ElementsAre("Tick"));
    // The forced text must outlast the next frame, so the finished tween may not write its number
    // again.
    tween.ForceText("Full");
    Frames();
    EXPECT_EQ(The<engine::TextLabel>().Text(), "Full");
}

// The string has 15 characters, 7 of them markup. Half of the 8 that remain is 4, while counting
// the tags would give at least 7.
TEST_F(TweenKindsTest, ARevealedTextCountsItsMarkupOnlyUntilItIsLaidOut) {
    auto& tween = MakeWith<Tweener>(R"({"class": "RectTransform"}, {"class": "UIText", "text": "<b>Charge!!</b>"},
                                       {"class": "TweenTextReveal"})");
    tween.Play(Tweener::Direction::Forward);
    Frames(2);
    EXPECT_EQ(The<engine::TextLabel>().MaxVisibleCharacters(), 4);
}

TEST_F(TweenKindsTest, ADrivenGroupReachesInactiveChildrenAndHidesWhatIsTransparent) {
    Make(R"({"components": [{"class": "DrivenTweenerGroup"}], "children": [
        {"name": "Glow", "components": [{"class": "RectTransform"}, {"class": "Image"}, {"class": "DrivenTweenAlpha"}]},
        {"name": "Icon", "active": false, "components": [{"class": "DrivenTweenPosition"}, {"class": "DrivenTweenScale"}]}]})");
    // NaN must act as 0, and 1.7 further down as 1. At 0 the image is transparent and gets
    // disabled, and the inactive child is moved all the same.
    The<DrivenTweenerGroup>().SetBlend(std::nanf(""));
    EXPECT_FALSE(The<engine::Image>("Glow").Enabled());
    EXPECT_EQ(The<engine::Transform>("Icon").LocalPosition().x, -10);
    The<DrivenTweenerGroup>().SetBlend(1.7f);
    EXPECT_TRUE(The<engine::Image>("Glow").Enabled());
    EXPECT_EQ(The<engine::Transform>("Icon").LocalScale().x, 1);
}

}  // namespace
