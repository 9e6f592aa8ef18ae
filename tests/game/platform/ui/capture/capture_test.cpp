/*
 * Takes screenshots as a player would and follows each one to its end. One test checks the crop
 * arithmetic alone; the rest run the game, press for a photo, wait for the preview dialog and then
 * cancel, save, share or meet a refusal. A replay has to stand still while the preview is up and
 * run on afterwards, which RunsAgain checks after each way out. Tests that need a picture open a
 * small offscreen window first, because without a window there is nothing to photograph.
 */
#include "engine/device/data_folder.h"
#include "engine/window/clipboard.h"
#include "game/appflow/consent/permission_handler.h"
#include "game/frontend/details/details_screen.h"
#include "game/match/flow/game_manager.h"
#include "game/platform/screen_image_capture.h"
#include "game/platform/ui/capture/screen_photographer.h"
#include "services/gallery.h"
#include "services/permissions.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

using Region = ScreenPhotographer::Region;

TEST(PhotoRegion, IsSixteenToNineInTheMiddle) {
    // A screen wider than 16:9 keeps its height and loses its sides. 1080 * 16 / 9 is 1920, which
    // leaves (2400 - 1920) / 2 = 240 at the left; the expected width is 1919, so the rounding is
    // pinned here too.
    EXPECT_EQ(ScreenPhotographer::RegionOf(2400, 1080), (Region{240, 0, 1919, 1080}));
    EXPECT_EQ(ScreenPhotographer::RegionOf(1920, 1080), (Region{0, 0, 1920, 1080}));
    // A taller screen keeps its width instead: 2048 * 9 / 16 = 1152, and (1536 - 1152) / 2 = 192
    // is cut off above.
    EXPECT_EQ(ScreenPhotographer::RegionOf(2048, 1536), (Region{0, 192, 2048, 1152}));
}

class Photos : public FrontEndClient {
protected:
    void WatchReplay() {
        frameSeconds = 0.1;  // each is drawn from the photo on
        EnterFrontEnd();
        WatchOwnBattle(10);  // it must outlast all that is done while it plays
        Wait(6);
    }
    static void PressPhoto() {
        Wait(0.5);  // until the last dialog has gone, which may lie over an open drawer
        // The clock is tapped only if the photo button is out of reach, so a drawer still open
        // from the photo before is used as it stands.
        if (!FindInReach("Drawer/Photo")) Tap("Toolbar/Clock");
        Tap("Drawer/Photo");
    }
    static void TakePhoto() {
        PressPhoto();
        Await("the preview", [] { return Dialog() == "DLG_CapturePreview"; });
        Wait(0.5);
    }
    static std::vector<std::filesystem::path> Saved() {
        std::vector<std::filesystem::path> files;
        // With an error code a folder that doesn't exist yet yields no files instead of throwing,
        // so "nothing saved" can be checked before the first photo.
        std::error_code none;
        for (const auto& file : std::filesystem::directory_iterator(services::Gallery::Folder(), none))
            files.push_back(file.path());
        return files;
    }
    static bool RunsAgain() {
        // A replay that was left paused, a toolbar that stayed hidden and a dialog that stayed
        // open each make this false.
        return GameManager::Instance()->ReplaySpeed() == 1 && Find("Toolbar/Clock") && Dialog().empty();
    }
};

TEST_F(Photos, OfAReplayAreSavedAndShared) {
    WatchReplay();
    engine::Window::Open({.width = 320, .height = 180, .offscreen = true});
    TakePhoto();
    EXPECT_EQ(GameManager::Instance()->ReplaySpeed(), 0);
    // Pressed again while the preview is up. The single Cancel below must then be enough to bring
    // the replay back.
    ScreenImageCapture::Get().OnCaptureScreenPressed();  // one at a time
    Step("photo");
    Tap("DLG_CapturePreview/Cancel");
    Wait(0.5);
    EXPECT_TRUE(RunsAgain());
    EXPECT_TRUE(Saved().empty());

    using Device = services::Permissions;
    // Writing starts out denied, so the first Save has to pass the PermissionHandler/Allow dialog
    // before a file appears. The later Share meets no such question.
    Device::Set(PermissionHandler::c_writeStorage, {Device::State::Denied, false, Device::State::Granted});
    TakePhoto();
    Tap("DLG_CapturePreview/Save");
    Wait(0.5);
    Tap("PermissionHandler/Allow");
    Await("the news of it", [] { return Dialog() == "DLG_General"; });
    Step("photo saved");
    // Asserted, not merely expected, because front() of an empty list below would be undefined.
    ASSERT_EQ(Saved().size(), 1u);
    EXPECT_THAT(TextAt("DLG_General/Body"), testing::HasSubstr("pictures/Corvane"));
    const auto photo = engine::Picture::Decode(*engine::ReadFile(Saved().front()));
    ASSERT_TRUE(photo);
    // The window of 320 by 180 is 16:9 already, so the picture keeps its full width.
    EXPECT_EQ(photo->width, 320);
    Tap("DLG_General/First");

    TakePhoto();
    Tap("DLG_CapturePreview/Share");
    Await("the news of it", [] { return Dialog() == "DLG_General"; });
    Step("photo shared");
    // Sharing leaves a file as well: one from Save and one from Share.
    EXPECT_EQ(Saved().size(), 2u);
    EXPECT_THAT(engine::Clipboard::Text(), testing::HasSubstr("https://corvane.example/download"));
    Tap("DLG_General/First");
    Wait(0.5);
    EXPECT_TRUE(RunsAgain());
}

TEST_F(Photos, OfACardsFigureNameIt) {
    frameSeconds = 0.1;
    EnterFrontEnd();
    engine::Window::Open({.width = 320, .height = 180, .offscreen = true});
    ScreenManager::Instance()->Show("UnitDetailsScreen", UnitDetailsScreen::TransitionPayload{.UnitId = "uFootman"});
    Wait(2);
    // Called directly, since the toolbar's drawer that PressPhoto uses belongs to the replay.
    ScreenImageCapture::Get().OnCaptureScreenPressed();
    Await("the preview", [] { return Dialog() == "DLG_CapturePreview"; });
    Wait(0.5);
    Step("photo of a card");
    Tap("DLG_CapturePreview/Share");
    Await("the news of it", [] { return Dialog() == "DLG_General"; });
    EXPECT_THAT(engine::Clipboard::Text(), testing::HasSubstr(The<UnitDetailsScreen>().UnitName()));
    Tap("DLG_General/First");
    Wait(0.5);
    EXPECT_TRUE(FindInReach("UnitDetailsScreen/Back"));

    ScreenImageCapture::Get().OnCaptureScreenPressed();
    const engine::Ref<ScreenPhotographer> photographer = The<ScreenPhotographer>();
    // Switching the photographer off and on straight after the press abandons the photo before its
    // preview. The card must be usable again at once, and the next press must still reach a
    // preview.
    photographer->sceneObject().SetActive(false);  // it is left at once
    photographer->sceneObject().SetActive(true);
    EXPECT_TRUE(FindInReach("UnitDetailsScreen/Back"));
    ScreenImageCapture::Get().OnCaptureScreenPressed();
    Await("the preview", [] { return Dialog() == "DLG_CapturePreview"; });
    GoHome();
}

TEST_F(Photos, EachFailureEndsTheFlow) {
    struct Full : services::Gallery {
        void Save(const std::string&, const std::string&, const std::string&,
                  std::function<void(const std::optional<std::filesystem::path>&)> answered) override {
            // The answer is handed to the loop and not called from within Save; nullopt stands for
            // a photo that couldn't be stored.
            engine::Loop::Deliver([answered] { answered(std::nullopt); });
        }
    } full;
    WatchReplay();
    engine::Window::Open({.width = 320, .height = 180, .offscreen = true});
    services::Gallery::Set(&full);
    // Both buttons end in Gallery::Save, so the same full gallery must refuse both with the same
    // dialog.
    for (const char* const way : {"Save", "Share"}) {
        TakePhoto();
        Tap(std::string("DLG_CapturePreview/") + way);
        Await("the refusal", [] { return Dialog() == "DLG_General"; });
        EXPECT_EQ(TextAt("DLG_General/Title"), QM::Text::Get("STR_AR_CAMERAPERMISSION_TITLE"));
        Tap("DLG_General/First");
        Wait(0.5);
        EXPECT_TRUE(RunsAgain()) << way;
    }
    engine::Window::Close();
    // Not TakePhoto, which would wait for a preview that can't come without a window.
    PressPhoto();
    Wait(0.5);
    EXPECT_TRUE(RunsAgain()) << "there was no picture";
    // The answer arrives as text, here with no photo under way, and must still end in the refusal
    // and a running replay.
    The<ScreenPhotographer>().MediaPermissionCallback("false");
    Await("the refusal", [] { return Dialog() == "DLG_General"; });
    Tap("DLG_General/First");
    Wait(0.5);
    EXPECT_TRUE(RunsAgain());
}

}  // namespace
