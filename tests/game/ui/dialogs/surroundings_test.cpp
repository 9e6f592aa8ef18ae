#include "engine/canvas/image.h"
#include "engine/canvas/tap_series.h"
#include "engine/device/input.h"
#include "engine/time/clock.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/audio/mix/audio_mixer_manager.h"
#include "game/core/services/bundle_delivery.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/standard_dialogs/ftue.h"
#include "game/ui/standard_dialogs/update_required.h"
#include "tests/game/ui/test_widgets.h"

namespace {

// What a dialog does to the sound and to the screen behind it. The dialogs themselves: tests/game/client/dialogs.
class AroundADialog : public WidgetsTest {
protected:
    AroundADialog() {
        Write("mixer.json", R"({"asset": "AudioMixer", "snapshots": ["Default", "Muffled"]})");
        Write("resources/guide_audioController.json", R"({"components": [{"class": "AudioController"}]})");
        Write("resources/Dialogs/Muffling.json", R"({"asset": "DialogDefinitionAsset_General",
            "Definition": {"AudioMixerSnapshotID": "Muffled", "AudioOnShow": "Gong", "BackgroundMaxAlpha": 0}})");
        Write("resources/DLG_General.json",
              R"({"place": "fill", "components": [{"class": "UIDialog_General", "m_overrideSortingOrder": 30}]})");
        Write("resources/DialogStyles/Frost.json", R"({"asset": "UIStyle_Dialog"})");
        Write("resources/Dialogs/DLG_General_Frost.json",
              R"({"place": "fill", "components": [{"class": "UIDialog_General",
            "m_image_left": "*/Left", "m_image_right": "*/Right", "m_image_top": "*/Top", "m_image_bottom": "*/Bottom"}],
            "children": [{"name": "Left", "place": "fill", "components": [{"class": "Image"}]},
                         {"name": "Right", "place": "fill", "components": [{"class": "Image"}]},
                         {"name": "Top", "place": "fill", "components": [{"class": "Image"}]},
                         {"name": "Bottom", "place": "fill", "components": [{"class": "Image"}]}]})");
        Write("notices/DLG_Info.json", R"({"place": "fill", "components": [{"class": "UIDialog_Info"}]})");
        Write("resources/Dialogs/DLG_Guidance.json",
              R"({"components": [{"class": "UIDialog_Guidance", "m_dismissOnTapAnywhere": true}]})");
        Write("resources/DLG_FTUE.json", R"({"place": "fill", "components": [{"class": "UIDialog_FTUE"}]})");
        Make(R"({"place": "fill", "components": [{"class": "Canvas"},
            {"class": "DialogDisplayer", "m_backgroundCanvasGroup": "*/Dim"},
            {"class": "DialogObjectTracker", "m_dialogDefinitions": ["DLG_General", "DLG_FTUE", "notices:DLG_Info"]}], "children": [
            {"components": [{"class": "AudioMixerManager", "m_mixers": ["mixer"]}]},
            {"name": "Dim", "place": "fill", "components": [{"class": "Canvas"}, {"class": "CanvasGroup"}, {"class": "Image"},
                {"class": "SimpleCanvasFader", "m_disableWhenHidden": true}]}]})");
        DialogDisplayer::Instance()->SetStopOperations(false);
    }
};

TEST_F(AroundADialog, TheMixAndTheDimmingFollowItAndGoWithIt) {
    const DialogInstancePtr dialog = UIDialogManager::Instance()->EnqueueDialog_ByName("Muffling");
    Frames(8);
    EXPECT_EQ(AudioMixerManager::Instance()->CurrentSnapshot(), "Muffled");
    EXPECT_THAT(SoundsAskedFor(), testing::ElementsAre("Gong", "UI_Dialog_Show"));
    EXPECT_EQ(dialog->BoundDialogUI()->GetComponent<engine::Canvas>()->SortingOrder(), 30);
    EXPECT_EQ(The<engine::Canvas>("Dim").SortingOrder(), 29);
    EXPECT_FLOAT_EQ(The<engine::CanvasGroup>("Dim").Alpha(), 0.01f);
    EXPECT_EQ(DialogInstance_General({}, "Muffling").Definition()->AudioOnShow, "Gong");

    DialogDisplayer::Instance()->ToggleBackgroundVisisble(false);
    Frames(8);
    EXPECT_TRUE(m_made->FindChild("Dim")->IsActive());
    dialog->CloseNow();
    Frames(2);
    EXPECT_FALSE(m_made->FindChild("Dim")->IsActive());
    EXPECT_EQ(AudioMixerManager::Instance()->CurrentSnapshot(), "Default");
}

TEST_F(AroundADialog, ItsTemplateMayLieInABundle) {
    struct Notices : QM::BundleDelivery {
        engine::Object* LoadAssetSync(const std::string& bundle, const std::string& asset,
                                      const engine::TypeInfo*) override {
            return engine::Content::Load(bundle + "/" + asset);
        }
    } notices;
    QM::BundleDelivery::Set(&notices);
    const auto dialog = UIDialogManager::Instance()->EnqueueInfoDialog(true, "Title", "Body");
    Frames(2);
    EXPECT_TRUE(dialog->BoundDialogUI());
    QM::BundleDelivery::Set(nullptr);
}

TEST_F(AroundADialog, ItsTemplateIsFoundByItsNameWithoutBeingListed) {
    const auto shown = UIDialogManager::Instance()->EnqueueGuidanceDialog(true, "", "Drag");
    Frames(2);
    EXPECT_TRUE(shown->BoundDialogUI());
    shown->CloseNow();
    Frames(2);
    EXPECT_THAT(m_errors, testing::IsEmpty());
    const auto missing = DialogDefinition_UpdateRequired(true, "", "").EnqueueNow();
    Frames(2);
    EXPECT_TRUE(missing->IsCompleted());
    EXPECT_THAT(std::exchange(m_errors, {}), testing::ElementsAre(testing::HasSubstr("\"DLG_UpdateRequired\"")));
}

TEST_F(AroundADialog, QuickTapsThatBeganBeforeItDontCloseWhatClosesByATapAnywhere) {
    const auto tap = [] {
        // As the input module does.
        engine::TapSeries::Latest().Add(nullptr, {}, 40,
                                        {engine::Clock::SinceStartUnscaled(), engine::Clock::FrameCount()});
        engine::InputSource::Press(engine::MouseButton::Left);
        Frames();
        engine::InputSource::Release(engine::MouseButton::Left);
        Frames();
    };
    tap();
    const auto shown = UIDialogManager::Instance()->EnqueueGuidanceDialog(true, "", "Drag");
    Frames();
    tap();
    EXPECT_FALSE(shown->IsCompleted());
    Frames(4);
    tap();
    EXPECT_TRUE(shown->IsCompleted());
}

TEST_F(AroundADialog, ANoticeMayHaveASkinAndAPictureOnEachSide) {
    std::vector<engine::Ref<engine::Sprite>> pictures;
    for (int side = 0; side < 4; ++side) {
        pictures.emplace_back(engine::Sprite::New(engine::Texture::New(4, 4), {0, 0, 4, 4}));
    }
    UIDialogManager& manager = *UIDialogManager::Instance();
    const auto notice =
        manager.EnqueueGeneralDialog(true, "Title", "", "Body", "OK", "", pictures[0], pictures[1], pictures[2],
                                     pictures[3], manager.StyleFromName("Frost"), {}, false);
    Frames(2);
    ASSERT_TRUE(notice->BoundDialogUI());
    const char* const sides[] = {"Left", "Right", "Top", "Bottom"};
    for (int side = 0; side < 4; ++side) {
        const engine::SceneObject* const part = notice->BoundDialogUI()->sceneObject().FindChild(sides[side]);
        EXPECT_EQ(part->GetComponent<engine::Image>()->GetSprite(), pictures[side].Get()) << sides[side];
    }
}

TEST_F(AroundADialog, AParagraphIsSpokenOnceItsVoiceIsLoaded) {
    DialogDefinition_FTUE(false, "Title", "One", {"Two"}, true, "guide_audioController").EnqueueNow();
    const AudioControllerLoaderPtr voice = AudioControllerAssistant::Instance()->LoadAudioController(
        QM::AssetResource::OfFile("resources/guide_audioController"), "lessons");
    DialogDisplayer::Instance()->PerformOperation();
    ASSERT_FALSE(voice->IsLoaded() || SoundsAskedFor().contains("One"));
    Frames(10);
    EXPECT_TRUE(SoundsAskedFor().contains("One"));
    engine::InputSource::Press(engine::MouseButton::Left);
    Frames();
    EXPECT_TRUE(SoundsAskedFor().contains("Two"));
}

}  // namespace
