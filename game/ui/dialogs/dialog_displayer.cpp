/*
 * Runs a dialog's life on the screen as a small state machine. While nothing is shown,
 * PerformOperation takes the next dialog from UIDialogManager, ShowDialog fetches and fills its
 * panel, and the panel's tweens move the state on. Taps and buttons do not close the panel
 * directly: they complete the dialog in the manager, whose event comes back to OnDialogCompleted
 * and starts the tween out. Two members carry the state: m_shownUIDialog, emptied as soon as the
 * dialog is answered, and m_dialogUIState, which holds back the next dialog until the old panel is
 * cleaned up.
 */
#include "game/ui/dialogs/dialog_displayer.h"

#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/canvas/button.h"
#include "engine/device/input.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/dialogs/dialog_object_tracker.h"
#include "game/ui/input/button_handler.h"

void DialogDisplayer::Describe(engine::TypeBuilder<DialogDisplayer>& type) {
    type.Class<Provider>("DialogDisplayer");
    ENGINE_FIELDS(m_backgroundCanvasGroup, m_dialogsRoot);
}

DialogInstancePtr DialogDisplayer::CurrentDialogInstance() {
    return HasInstance() ? Instance()->m_lastShown : nullptr;
}

// --- Its life

void DialogDisplayer::OnCreated() {
    Provider::OnCreated();
    if (m_dialogsRoot) {
        // Panels placed in the scene are switched off before the root is switched on, or they
        // would be active with no dialog behind them.
        for (UIDialog* placed : m_dialogsRoot->GetComponentsBelow<UIDialog>(engine::Inactive::Include)) {
            placed->sceneObject().SetActive(false);
        }
        m_dialogsRoot->SetActive(true);
    }
    SetupBackground();

    UIDialogManager& manager = *UIDialogManager::Instance();
    m_listening =
        manager.OnActiveDialogCompleted.Add([this](const DialogInstancePtr& done) { OnDialogCompleted(done); });
    MatchDialogs::Set(&manager);
}

void DialogDisplayer::OnDestroyed() {
    // Stops listening to buttons here too, so that the consumer does not outlive a displayer
    // destroyed while running.
    EndPerformOperation();
    MatchDialogs::Set(nullptr);
    // The manager may have gone first, and its event with it.
    if (UIDialogManager::IsInstanceValid()) UIDialogManager::Instance()->OnActiveDialogCompleted.Remove(m_listening);
    Provider::OnDestroyed();
}

void DialogDisplayer::BeginPerformOperation() {
    Messaging::AddConsumer(Messages::OnButtonClicked, this, &DialogDisplayer::OnButtonClicked);
}

void DialogDisplayer::EndPerformOperation() {
    Messaging::RemoveConsumer(Messages::OnButtonClicked, this, &DialogDisplayer::OnButtonClicked);
}

void DialogDisplayer::PerformOperation() {
    const engine::Ref<UIDialogManager> manager = UIDialogManager::Instance();
    // Stopped, it returns ahead of everything: taps dismiss nothing, the queue waits and the
    // background keeps its state.
    if (m_stoppedOperations || !manager) return;
    if (m_shownUIDialog) {
        const bool isTapped = engine::Input::PointerPressed() && !m_shown.IsStillTapped();
        if (isTapped && m_shownUIDialog->DismissOnTapAnywhere()) manager->CompleteCurrentDialog("");
    } else if (m_dialogUIState == DialogUIState::NothingShown) {
        if (manager->PeekDialog()) ShowDialog(manager->NextDialog());
    } else if (!DialogObjectTracker::Instance() || !DialogObjectTracker::Instance()->TrackedDialog()) {
        m_dialogUIState = DialogUIState::NothingShown;  // someone has destroyed the panel
        // The caller still gets an answer: none. If the dialog was answered before its panel
        // vanished, there is no current dialog and this does nothing.
        manager->CompleteCurrentDialog(std::nullopt);
    }
    UpdateBackground();
}

// --- The background

void DialogDisplayer::SetupBackground() {
    engine::SceneObject& background = m_backgroundCanvasGroup->sceneObject();
    m_backgroundFader = background.GetComponent<SimpleCanvasFader>();
    m_backgroundFadeCanvas = background.GetComponent<engine::Canvas>();
    m_backgroundImage = background.GetComponent<engine::Image>();
    if (!background.GetComponent<engine::Button>()) background.AddComponent<engine::Button>();
    m_backgroundFadeCanvas->SetOverrideSorting(false);
    m_backgroundFader->HideImmediately();
    m_backgroundImage->SetSprite(nullptr);
}

void DialogDisplayer::UpdateBackground() {
    const bool isWanted = UIDialogManager::Instance()->IsDialogActive();
    // Acts only on a change. So a background hidden by ToggleBackgroundVisisble under an active
    // dialog is not brought back by the next run.
    if (std::exchange(m_backgroundShown, isWanted) == isWanted) return;
    if (isWanted) return m_backgroundFader->Show();
    m_backgroundFader->RestoreDisableWhenHidden();  // a dialog that took the dimming away may not have brought it back
    m_backgroundFader->Hide();
}

void DialogDisplayer::SortBackgroundBelow(const UIDialog& panel) {
    // A panel with sorting order 10 puts the background at 9, over whatever sorts lower. Order 0
    // means the panel has none of its own, and the background drops its override too.
    const bool hasOwnOrder = panel.OverrideSortingOrder() != 0;
    m_backgroundFadeCanvas->SetOverrideSorting(hasOwnOrder);
    if (hasOwnOrder) m_backgroundFadeCanvas->SetSortingOrder(panel.OverrideSortingOrder() - 1);
}

void DialogDisplayer::ToggleBackgroundVisisble(bool isVisible) {
    if (isVisible) {
        m_backgroundFader->RestoreDisableWhenHidden();
        m_backgroundFader->Show();
    } else {
        m_backgroundFader->OverrideDisableWhenHidden(false);
        m_backgroundFader->Hide();
    }
}

// --- One dialog. Each step runs code of others, which may answer it: then it goes no further.

void DialogDisplayer::ShowDialog(const DialogInstancePtr& dialogInstance) {
    // NextDialog has already run the dialog's OnShow, which may have closed it.
    if (dialogInstance->IsCompleted()) return;
    m_lastShown = dialogInstance;
    m_shown.Note();
    const engine::Ref<DialogObjectTracker> tracker = DialogObjectTracker::Instance();
    m_shownUIDialog = tracker ? tracker->GetDialog_Sync(*dialogInstance) : nullptr;
    if (!m_shownUIDialog) {
        engine::Log(engine::LogLevel::Error,
                    "there is no dialog template \"" + dialogInstance->DialogObjectName() + "\"");
        // m_shownUIDialog is empty here, so OnDialogCompleted returns at once and the state stays
        // NothingShown: the next run can take another dialog.
        return dialogInstance->CloseNow();
    }
    // Answered while its panel was being fetched, when m_shownUIDialog was still empty and the
    // manager's event found nothing to close. This second call cleans the panel up.
    if (dialogInstance->IsCompleted()) return OnDialogCompleted(dialogInstance);

    dialogInstance->BindToUIDialog(*m_shownUIDialog);
    const bool isSetUp = engine::Guarded(m_shownUIDialog.Get(), "setting up a dialog", [&] {
        m_shownUIDialog->DisplayInstance(dialogInstance);
        if (m_shownUIDialog) m_shownUIDialog->OnShow();
        if (m_shownUIDialog) TweenInDialogUINow();
    });
    // If the setup failed, the caller is answered with none. A dialog answered during the setup
    // keeps its first answer.
    if (!isSetUp) dialogInstance->CloseNow();
    if (m_shownUIDialog) Messaging::Dispatch(Messages::OnDialogOpened, dialogInstance);
}

void DialogDisplayer::TweenInDialogUINow() {
    m_shownUIDialog->SetupBackground(*m_backgroundImage);
    SortBackgroundBelow(*m_shownUIDialog);
    m_shownUIDialog->OnTweenInFinish = [displayer = engine::Ref<DialogDisplayer>(this)] {
        if (displayer) displayer->m_dialogUIState = DialogUIState::DialogShown;
    };
    // Set before the tween starts: should TweenPanelIn finish within the call, DialogShown must be
    // the last value written.
    m_dialogUIState = DialogUIState::TweeningIn;
    m_shownUIDialog->TweenPanelIn();
}

void DialogDisplayer::OnDialogCompleted(const DialogInstancePtr& dialogInstance) {
    // Emptied first, so that a repeated call finds no panel and returns.
    const engine::Ref<UIDialog> panel = std::exchange(m_shownUIDialog, nullptr);
    if (!panel) return;
    // Still NothingShown means that the tween in never began: the panel then goes without a tween,
    // and no OnDialogClosed is sent.
    const bool wasSeen = m_dialogUIState != DialogUIState::NothingShown;
    m_dialogUIState = DialogUIState::TweeningOut;
    if (wasSeen) {
        panel->OnTweenOutFinish = [displayer = engine::Ref<DialogDisplayer>(this)] {
            if (displayer) displayer->OnDialogTweenOutFinished();
        };
        panel->TweenPanelOut();
    } else {
        OnDialogTweenOutFinished();
    }
    engine::Guarded(panel.Get(), "dismissing a dialog", [&] { panel->OnDismiss(); });
    if (wasSeen) Messaging::Dispatch(Messages::OnDialogClosed, dialogInstance);
}

void DialogDisplayer::OnDialogTweenOutFinished() {
    m_dialogUIState = DialogUIState::NothingShown;
    if (DialogObjectTracker::Instance()) DialogObjectTracker::Instance()->CleanupDialog();
}

bool DialogDisplayer::OnButtonClicked(const std::string& buttonID, ButtonHandler* button) {
    // Held as a Ref because OnButtonPress may destroy the panel, which is why it is tested again
    // afterwards.
    const engine::Ref<UIDialog> panel = m_shownUIDialog;
    if (!panel || !button) return false;
    const engine::SceneObject& pressed = button->sceneObject();
    if (!pressed.GetComponentAbove<DialogsScene>(engine::Inactive::Include) &&
        !pressed.GetComponentAbove<DialogObjectTracker>(engine::Inactive::Include)) {
        return false;
    }
    panel->OnButtonPress(buttonID);
    if (!panel || !panel->DismissOnButtonPress()) return false;
    // If OnButtonPress has answered the dialog itself, that answer stands and this one is ignored.
    m_lastShown->CloseNow(buttonID);
    return true;
}
