/*
 * Fills the dialog that lets a player settle a sign-in conflict. Setup takes the texts, the other
 * player and the delay from the definition; OnShow, which comes later, applies the delay.
 */
#include "game/ui/standard_dialogs/auth_conflict.h"

#include "game/ui/text/ui_text.h"

DialogDefinition_AuthConflict::DialogDefinition_AuthConflict(bool preLocalised, float delayBeforeTweenIn,
                                                             QM::QMDataObjectPtr conflictedPlayer,
                                                             bool canCancelResolution, std::string title,
                                                             std::string subtitle)
    : DialogDefinition_Base(preLocalised),
      ConflictedPlayer(std::move(conflictedPlayer)),
      DelayBeforeTweenIn(delayBeforeTweenIn),
      CanCancelResolution(canCancelResolution) {
    // The member initialisers have already set the default ids, so an empty argument must not be
    // assigned over them.
    if (!title.empty()) TitleStringID = std::move(title);
    if (!subtitle.empty()) SubtitleStringID = std::move(subtitle);
}

void UIDialog_AuthConflict::Describe(engine::TypeBuilder<UIDialog_AuthConflict>& type) {
    type.Class<UIDialog>("UIDialog_AuthConflict");
    ENGINE_FIELDS(m_title, m_subtitle, m_logOutPrompt, m_otherPlayer, m_cancelButton);
}

void UIDialog_AuthConflict::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const conflict = dynamic_cast<const DialogDefinition_AuthConflict*>(&definition);
    // With a definition of another kind, only the base part is set up.
    if (!conflict) return;
    m_tweenInDelay = conflict->DelayBeforeTweenIn;
    PopulateOptionalText(m_title, Localize(conflict->TitleStringID));
    PopulateOptionalText(m_subtitle, Localize(conflict->SubtitleStringID));
    m_conflictingPlayerData = conflict->ConflictedPlayer;
    // The presence of the other player decides between two parts of the dialog, of which exactly
    // one is asked for.
    ShowIf(m_otherPlayer, m_conflictingPlayerData != nullptr);
    ShowIf(m_logOutPrompt, m_conflictingPlayerData == nullptr);
    ShowIf(m_cancelButton, conflict->CanCancelResolution);
}

void UIDialog_AuthConflict::OnShow() {
    // The delay must be set first, so that it is in place when the base class shows the dialog.
    SetTweenDelay(m_tweenInDelay);
    UIDialog::OnShow();
}
