#include "game/platform/ui/capture/screen_photographer.h"

#include <utility>

#include "engine/device/data_folder.h"
#include "engine/shown/pictures/picture_edits.h"
#include "engine/window/window.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/session/ar_controller.h"
#include "game/ar/session/ar_orientation.h"
#include "game/ar/session/ar_view.h"
#include "game/core/settings/settings.h"
#include "game/core/text/device_time.h"
#include "game/core/text/text.h"
#include "game/frontend/details/details_screen.h"
#include "game/match/flow/game_manager.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/requests/log_requests.h"
#include "game/online/requests/request_tracker.h"
#include "game/platform/model/sharing/attribution_provider.h"
#include "game/platform/model/sharing/share_sheet.h"
#include "game/platform/recording/screen_recording.h"
#include "game/platform/ui/capture/capture_preview_dialog.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/standard_dialogs/ask.h"
#include "game/ui/ui_surroundings.h"
#include "game/units/kinds/general_unit.h"
#include "services/gallery.h"

namespace {

// The card's page, while the player looks at it.
const UnitDetailsScreen* ShownDetails() {
    const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
    return screens ? dynamic_cast<const UnitDetailsScreen*>(screens->CurrentScreen()) : nullptr;
}

bool IsReplay() {
    return GameManager::IsInstanceCreated() && GameManager::Instance()->IsReplayMode();
}

std::string NameOfOwnGeneral() {
    const Player* const player = GameManager::Instance()->GetLocalPlayer();
    const GeneralUnit* const general = player ? player->GetGeneralUnit() : nullptr;
    const UnitDefinition* const definition =
        general ? GameConfigurationProvider::GetUnitDefinition(general->UnitId()) : nullptr;
    return definition ? definition->UnitName() : player ? player->DisplayName() : "";
}

void ReportPhoto(const std::string& type) {
    const UnitDetailsScreen* const details = ShownDetails();
    if (!details || !details->ActiveUnitDefinition()) return;
    const bool copiesPerson = ARModeManager::Instance() && ARModeManager::Instance()->IsMocapActive();
    GSRequestTracker::Send(Tideglass_Analytics_EventRequest(type, details->ActiveUnitDefinition()->UnitId(),
                                                            copiesPerson ? "true" : "false", 0, 0));
}

// "Corvane 2026-12-27 18.30.00"
std::string NameOfPhoto() {
    std::string time = QM::DeviceTime::ToText(QM::DeviceTime::Now());
    std::ranges::replace(time, 'T', ' ');
    std::ranges::replace(time, ':', '.');
    return QM::Settings::Instance().GameName + " " + time;
}

}  // namespace

void ScreenPhotographer::Describe(engine::TypeBuilder<ScreenPhotographer>& type) {
    type.Class<Component>("ScreenImageCapture");
    ENGINE_FIELDS(m_watermark, m_watermarkCinderfall, OnCaptureStart, OnCaptureProcessComplete,
                  m_locId_shareTitleScreenshot, m_locId_shareBodyScreenshot, m_locId_shareInstallForFree,
                  m_locId_shareTitleReplay, m_locId_shareBodyReplay, m_stringId_camMediaFailed_title,
                  m_stringId_camMediaFailed_body);
    type.Operation("OnCaptureScreenPressed", &ScreenPhotographer::OnCaptureScreenPressed);
}

void ScreenPhotographer::OnEnabled() {
    ScreenImageCapture::Set(this);
}

void ScreenPhotographer::OnDisabled() {
    if (&ScreenImageCapture::Get() == this) ScreenImageCapture::Set(nullptr);
    // A picture that is being taken never comes. Later the flow goes on, and ends by itself.
    if (m_isRunning && !m_capturedScreenImage) OnPreviewClosed("cancel");
}

// --- Taking it

ScreenPhotographer::Region ScreenPhotographer::RegionOf(int screenWidth, int screenHeight) {
    constexpr double c_shape = 1.777777;
    const int height = static_cast<int>(screenWidth / c_shape);
    if (screenHeight >= height) return {0, (screenHeight - height) / 2, screenWidth, height};
    const int width = static_cast<int>(screenHeight * c_shape);
    return {(screenWidth - width) / 2, 0, width, screenHeight};
}

void ScreenPhotographer::OnCaptureScreenPressed() {
    if (m_isRunning || ScreenRecording::IsRecording()) return;
    m_isRunning = true;
    GameManager::Instance()->PauseReplayPlayback();
    OnCaptureStart.Raise();
    const bool isOnTable = ARController::IsSupported() && ARView::IsOn();
    const AROrientation::Holding holding =
        isOnTable ? AROrientation::GetArDeviceOrientation() : AROrientation::Holding{};
    m_horizontalImage = holding.isHorizontal;
    m_clockwise = holding.clockwise;
    StartRoutine(TakePicture());
}

// A frame later, when what doesn't belong on it is gone.
engine::Routine ScreenPhotographer::TakePicture() {
    co_await engine::NextFrame{};
    co_await engine::NextFrame{};
    if (!engine::Window::IsOpen()) {
        OnPreviewClosed("cancel");
        co_return;
    }
    const engine::Picture screen = engine::Window::TakePicture();
    const Region region = RegionOf(screen.width, screen.height);
    OnScreenshotTaken(engine::PartOf(screen, region.x, region.y, region.width, region.height));
}

void ScreenPhotographer::OnScreenshotTaken(engine::Picture picture) {
    if (!m_horizontalImage) picture = engine::TurnedByQuarter(picture, m_clockwise);
    const int margin = picture.height / 40;
    if (m_watermark) {
        const engine::Picture stamp = engine::PictureOf(*m_watermark);
        engine::Stamp(picture, stamp, picture.width - stamp.width - margin, margin);
    }
    if (m_watermarkCinderfall) engine::Stamp(picture, engine::PictureOf(*m_watermarkCinderfall), margin, margin);

    engine::Texture& photo = engine::Texture::New(picture.width, picture.height);
    photo.SetPixels(std::move(picture.pixels));
    m_capturedScreenImage = photo;
    DialogDefinition_CapturePreview(m_capturedScreenImage, m_horizontalImage)
        .EnqueueNow([self = engine::Ref(this)](const DialogChoice& choice) {
            if (self) self->OnPreviewClosed(choice);
        });
}

// --- What becomes of it

void ScreenPhotographer::OnPreviewClosed(const DialogChoice& choice) {
    if (choice == "save") {
        Save();
    } else if (choice == "share") {
        Share();
    } else {
        End();
    }
    GameManager::Instance()->ResetReplaySpeed();
}

void ScreenPhotographer::Save() {
    ReportPhoto("ArUnitPhotoSave");
    const auto onSaved = [self = engine::Ref(this)](const std::optional<std::filesystem::path>& saved) {
        if (!self) return;
        if (!saved) return self->ShowPermissionFailure();
        Ask({.title = "STR_PHOTO_SAVED_TITLE",
             .body = {"STR_PHOTO_SAVED_BODY", Words(saved->string())},
             .buttons = {Yes("STR_OK")}});
        self->End();
    };
    services::Gallery::Get().Save(NameOfPhoto(), ".jpg", engine::ToJpeg(engine::PictureOf(*m_capturedScreenImage)),
                                  onSaved);
}

void ScreenPhotographer::MediaPermissionCallback(const std::string& permissionWasGranted) {
    permissionWasGranted == "false" ? ShowPermissionFailure() : Save();
}

void ScreenPhotographer::ShowPermissionFailure() {
    Ask({.title = Wording(m_stringId_camMediaFailed_title),
         .body = Wording(m_stringId_camMediaFailed_body),
         .buttons = {Yes("STR_OK")}},
        [self = engine::Ref(this)](bool) {
            if (self) self->End();
        });
}

void ScreenPhotographer::Share() {
    if (ShownDetails()) ReportPhoto("ArUnitPhotoShare");
    const char* const campaign = ShownDetails() ? "InGameUnitDetailsARPhotoShare"
                                 : IsReplay()   ? "InGameReplayPhotoShare"
                                                : "InGamePhotoShare";
    AttributionProvider::GenerateUserInviteLink(campaign, [self = engine::Ref(this)](const std::string& link) {
        if (self) self->OnInviteLinkReady(link);
    });
}

void ScreenPhotographer::OnInviteLinkReady(const std::string& link) {
    if (!m_capturedScreenImage) return;
    std::string body, subject;
    if (const UnitDetailsScreen* const details = ShownDetails()) {
        body = QM::Text::GetFormatted(m_locId_shareBodyScreenshot, details->UnitName());
        subject = QM::Text::GetFormatted(m_locId_shareTitleScreenshot, details->UnitName());
    } else if (IsReplay()) {
        body = QM::Text::GetFormatted(m_locId_shareBodyReplay, NameOfOwnGeneral());
        subject = QM::Text::Get(m_locId_shareTitleReplay);
    }
    const std::filesystem::path file = engine::DataFolder::Path() / "cache" / "Cinderfall_Photo_Share.jpg";
    try {
        engine::WriteFileSafely(file, engine::ToJpeg(engine::PictureOf(*m_capturedScreenImage)));
    } catch (const engine::Error&) {
        return ShowPermissionFailure();
    }
    ShareSheet::Open({.title = NameOfPhoto(),
                      .subject = subject,
                      .text = body + "\n" + QM::Text::Get(m_locId_shareInstallForFree) + " " + link,
                      .file = file});
    End();
}

void ScreenPhotographer::End() {
    m_isRunning = false;
    OnCaptureProcessComplete.Raise();
    engine::Destroy(m_capturedScreenImage.Get());
    m_capturedScreenImage = nullptr;
    UIAssetRelease::Get().RequestUnloadUnusedAssets();
}
