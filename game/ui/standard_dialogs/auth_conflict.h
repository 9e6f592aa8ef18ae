#pragma once

#include <string>

#include "game/core/data/data_object.h"
#include "game/ui/dialogs/dialog.h"

using DialogInstance_AuthConflict = DialogInstance<class UIDialog_AuthConflict, class DialogDefinition_AuthConflict>;

// A sign-in leads to another player than the one on this device. Answers "UseMine", "UseTheirs", "LogOut" or "Cancel".
class DialogDefinition_AuthConflict : public DialogDefinition_Base<DialogInstance_AuthConflict> {
public:
    // An empty title or subtitle means the usual one.
    DialogDefinition_AuthConflict(bool preLocalised, float delayBeforeTweenIn, QM::QMDataObjectPtr conflictedPlayer,
                                  bool canCancelResolution = true, std::string title = {}, std::string subtitle = {});

    std::string TitleStringID = "STR_AUTH_CONFLICT_TITLE";
    std::string SubtitleStringID = "STR_AUTH_CONFLICT_BODY";
    std::string Button0StringID = "STR_USE_MINE";
    std::string Button1StringID = "STR_USE_THEIRS";
    std::string Button2StringID = "STR_LOG_OUT";
    QM::QMDataObjectPtr ConflictedPlayer;  // none: the player can only log out
    float DelayBeforeTweenIn;
    bool CanCancelResolution;
};

class UIDialog_AuthConflict : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_AuthConflict>& type);

    const QM::QMDataObjectPtr& ConflictingPlayerData() const { return m_conflictingPlayerData; }

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnShow() override;

private:
    engine::Ref<UIText> m_title, m_subtitle;
    engine::Ref<engine::SceneObject> m_logOutPrompt, m_otherPlayer, m_cancelButton;

    QM::QMDataObjectPtr m_conflictingPlayerData;
    float m_tweenInDelay = 0;
};
