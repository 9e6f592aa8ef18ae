#pragma once

#include "game/platform/model/rating.h"
#include "game/ui/dialogs/dialog.h"

// Asks for a rating in the store. Nobody hears of the answer.
class UIDialog_ReviewGame : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ReviewGame>& type) {
        type.Class<UIDialog>("UIDialog_ReviewGame");
        type.Operation("OnPositivePressed", &UIDialog_ReviewGame::OnPositivePressed);
        type.Operation("OnNegativePressed", &UIDialog_ReviewGame::OnNegativePressed);
    }

    void OnPositivePressed() {
        Rating::GoToReviewPage();
        CloseNow();
    }
    void OnNegativePressed() { CloseNow(); }
};
