#pragma once

#include "game/ui/dialogs/dialog_instance.h"
#include "game/ui/overlays/locked_screen_overlay.h"
#include "game/ui/screens/base_screen.h"

// Opens each standard dialog, and locks its own page.
class GalleryDialogsScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<GalleryDialogsScreen>& type);

    void Open(const std::string& kind);  // "General" for DLG_General
    void ToggleLock();

    void Process(float timeStep) override;

private:
    engine::Ref<LockedScreenOverlay> m_cover;
    DialogInstancePtr m_unanswerable;  // a dialog that only code can close
    float m_secondsLeft = 0;           // until it does
};
