/*
 * Opens a sample of each standard dialog by the name of its kind, and covers or uncovers the page
 * with the lock overlay. Two kinds are closed by code: Open keeps their handle and starts a
 * countdown, and Process closes the dialog when the time has run out. The lock works apart from
 * this and keeps its state in the overlay.
 */
#include "game/client/gallery/dialogs.h"

#include "game/core/text/text.h"
#include "game/ui/standard_dialogs/auth_conflict.h"
#include "game/ui/standard_dialogs/ftue.h"
#include "game/ui/standard_dialogs/general.h"
#include "game/ui/standard_dialogs/guidance.h"
#include "game/ui/standard_dialogs/info.h"
#include "game/ui/standard_dialogs/server.h"
#include "game/ui/standard_dialogs/server_maintenance.h"
#include "game/ui/standard_dialogs/update_required.h"

void GalleryDialogsScreen::Describe(engine::TypeBuilder<GalleryDialogsScreen>& type) {
    type.Class<BaseScreen>("GalleryDialogsScreen");
    ENGINE_FIELDS(m_cover);
    type.Operation("Open", &GalleryDialogsScreen::Open);
    type.Operation("ToggleLock", &GalleryDialogsScreen::ToggleLock);
}

// The names are compared exactly, case included. An unknown one opens nothing, yet still restarts
// the countdown.
void GalleryDialogsScreen::Open(const std::string& kind) {
    const std::string title = "STR_GALLERY_NOTICE", news = "STR_GALLERY_NEWS", tip = "STR_GALLERY_TIP";
    const std::string away = "STR_GALLERY_AWAY";
    if (kind == "General") {
        DialogDefinition_General(false, "STR_GALLERY_LEAVE_TITLE", "", "STR_GALLERY_LEAVE_BODY", "STR_GALLERY_STAY",
                                 "STR_GALLERY_LEAVE", true)
            .EnqueueNow();
    } else if (kind == "Info") {
        // The cast gives null when the loaded content is not a sprite.
        auto* const chest = dynamic_cast<engine::Sprite*>(engine::Content::Load("ui/icons/chest"));
        DialogDefinition_Info(false, title, news, "STR_OK", "", chest).EnqueueNow();
    } else if (kind == "Guidance") {
        DialogDefinition_Guidance(false, title, tip).EnqueueNow();
    } else if (kind == "FTUE") {
        DialogDefinition_FTUE(false, title, tip, {news}, false, "").EnqueueNow();
    } else if (kind == "AuthConflict") {
        DialogDefinition_AuthConflict(false, 0, nullptr).EnqueueNow();
    } else if (kind == "Server") {
        DialogDefinition_Server(false, title, "", away, "STR_OK", "", 0, 1, 0.2f).EnqueueNow();
    } else if (kind == "ServerMaintenance") {
        m_unanswerable = DialogDefinition_ServerMaintenance(false, title, away, "STR_OK").EnqueueNow();
    } else if (kind == "UpdateRequired") {
        m_unanswerable = DialogDefinition_UpdateRequired(false, title, "STR_GALLERY_UPDATE").EnqueueNow();
    }
    constexpr float c_secondsToLook = 5;
    // Set for every kind, not just for those that wait to be closed. If another dialog is opened
    // when 2 seconds are left, the waiting one gets 5 again.
    m_secondsLeft = c_secondsToLook;
}

void GalleryDialogsScreen::Process(float timeStep) {
    m_secondsLeft -= timeStep;
    // The handle is taken out of the member before the dialog closes, so that later frames find
    // none and don't close it twice. The time runs on below zero, which is why the handle is
    // tested too.
    if (m_unanswerable && m_secondsLeft <= 0) std::exchange(m_unanswerable, nullptr)->CloseNow();
}

void GalleryDialogsScreen::ToggleLock() {
    m_cover->Init(QM::Text::Get("STR_GALLERY_LOCKED"), QM::Text::Get("STR_GALLERY_LOCKED_BODY"));
    m_cover->ToggleScreenOverlay(!m_cover->OverlayActive());
}
