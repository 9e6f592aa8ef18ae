#pragma once

#include <string>

#include "engine/canvas/sprite.h"
#include "engine/shown/pictures/picture.h"
#include "engine/time/routine.h"
#include "engine/types/event.h"
#include "game/platform/screen_image_capture.h"
#include "game/ui/dialogs/dialog_instance.h"

// Takes a picture of a battle or of a card's figure, and asks the player what becomes of it. One picture at a time:
// content hides what shall not be on it, and shows that again when the flow has ended, in whichever way.
class ScreenPhotographer : public engine::Component, private ScreenImageCapture {
public:
    static void Describe(engine::TypeBuilder<ScreenPhotographer>& type);

    struct Region {
        int x = 0, y = 0, width = 0, height = 0;
        bool operator==(const Region&) const = default;
    };
    static Region RegionOf(int screenWidth, int screenHeight);  // 16:9, in the middle

    void OnCaptureScreenPressed() override;
    engine::Texture* GetScreenCapturedImage() const { return m_capturedScreenImage.Get(); }
    // How a device answers that checks by itself, in its own words.
    void MediaPermissionCallback(const std::string& permissionWasGranted);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    engine::Routine TakePicture();
    void OnScreenshotTaken(engine::Picture picture);
    void OnPreviewClosed(const DialogChoice& choice);
    void Save();
    void Share();
    void OnInviteLinkReady(const std::string& link);
    void ShowPermissionFailure();
    void End();

    engine::Ref<engine::Texture> m_watermark, m_watermarkCinderfall;
    engine::Event<> OnCaptureStart, OnCaptureProcessComplete;
    std::string m_locId_shareTitleScreenshot = "STR_AR_CAPTURESHARE_SUBJECT";
    std::string m_locId_shareBodyScreenshot = "STR_AR_CAPTURESHARE_BODY3";
    std::string m_locId_shareInstallForFree = "STR_SHARE_INSTALL_FOR_FREE";
    std::string m_locId_shareTitleReplay = "STR_AR_CAPTURESHARE_TITLE_REPLAY";
    std::string m_locId_shareBodyReplay = "STR_AR_CAPTURESHARE_BODY_REPLAY";
    std::string m_stringId_camMediaFailed_title = "STR_AR_CAMERAPERMISSION_TITLE";
    std::string m_stringId_camMediaFailed_body = "STR_MEDIA_PERMISSION_BODY";

    bool m_isRunning = false;
    engine::Ref<engine::Texture> m_capturedScreenImage;
    bool m_horizontalImage = true, m_clockwise = false;
};
