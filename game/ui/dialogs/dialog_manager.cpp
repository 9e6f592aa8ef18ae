/*
 * Queues dialogs, hands them out and delivers their answers. The Enqueue methods build a
 * definition or load one by name, and turn it into an instance that waits in m_queuedDialogs.
 * NextDialog moves the last of these to m_CurrentDialog, and CompleteDialog ends a dialog, current
 * or still waiting, exactly once. Callbacks may queue or complete further dialogs, so the state is
 * brought up to date before they run.
 */
#include "game/ui/dialogs/dialog_manager.h"

#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/base/process_state.h"
#include "game/core/messages/messaging.h"
#include "game/core/text/text.h"

namespace {

// Callers with final texts still name the usual button by its id.
std::string DialogButtonText(bool preLocalised, const std::string& text) {
    // With final texts, "STR_OK" is looked up here while "Buy" passes unchanged. With ids,
    // "STR_OK" passes unchanged as well.
    return preLocalised && text == UIDialogManager::c_defaultButtonID ? QM::Text::Get(text) : text;
}

DialogResultCallback AsResultCallback(MatchDialogs::Answered answered) {
    // An empty function stays empty, so that CompleteDialog can skip it; wrapped, it would be
    // called and throw. The wrapper turns none into "", so a match cannot tell a closed dialog
    // from one dismissed by a tap.
    if (!answered) return {};
    return [answered = std::move(answered)](const DialogChoice& choice) { answered(choice.value_or("")); };
}

struct DialogClickListeners {
    engine::Event<> event;
};

}  // namespace

void UIDialogManager::Describe(engine::TypeBuilder<UIDialogManager>& type) {
    type.Class<Singleton>("UIDialogManager");
}

void UIDialogManager::OnCreated() {
    for (UIStyle_Dialog* skin : engine::Resources::LoadAll<UIStyle_Dialog>(UIStyle_Dialog::ResourcesFolderName)) {
        // Of two skins with the same name the one loaded last stays.
        m_skins[skin->Name()] = skin;
    }
    m_listening.To("OnReloadGame", this, &UIDialogManager::OnReloadGame);
}

void UIDialogManager::OnDestroyed() {
    m_listening.Stop();
    // Withdraws only itself: another implementation may have been set since.
    if (&MatchDialogs::Get() == this) MatchDialogs::Set(nullptr);
    Singleton::OnDestroyed();
}

// Those that wait are dropped without a word: their callers are about to go.
void UIDialogManager::OnReloadGame() {
    m_queuedDialogs.clear();
    // Answers the dialog on the screen with none; without a current one it does nothing.
    CompleteCurrentDialog(std::nullopt);
    m_queuedDialogs.clear();  // what its caller has asked for in answer
}

DialogDefinitionAsset_Base* UIDialogManager::FindDefinitionByName(const std::string& definitionId) {
    return engine::Resources::Load<DialogDefinitionAsset_Base>("Dialogs/" + definitionId);
}

UIStyle_Dialog* UIDialogManager::StyleFromName(const std::string& styleAssetName) const {
    const auto found = m_skins.find(styleAssetName);
    return found == m_skins.end() ? nullptr : found->second.Get();
}

// --- Queueing

void UIDialogManager::Insert(const DialogInstancePtr& instance, QueuePosition queuePosition) {
    // The end of the vector is the front of the queue. With [C, B] waiting, B is next: X goes in
    // as [C, B, X] for FrontOfQueue, [X, C, B] for BackOfQueue and [C, X, B] for BehindNext. In an
    // empty queue all three give [X], and the test for empty keeps the iterator from stepping
    // before the beginning.
    auto place = m_queuedDialogs.end();
    if (queuePosition == QueuePosition::BackOfQueue) place = m_queuedDialogs.begin();
    if (queuePosition == QueuePosition::BehindNext && !m_queuedDialogs.empty()) --place;
    m_queuedDialogs.insert(place, instance);
}

DialogInstancePtr UIDialogManager::EnqueueDialog_FromDef(const DialogDefinition_Base<>& definition,
                                                         DialogResultCallback callback, QueuePosition queuePosition) {
    const DialogInstancePtr instance = definition.GetNewInstanceBase(std::move(callback));
    Insert(instance, queuePosition);
    return instance;
}

DialogInstancePtr UIDialogManager::EnqueueDialog_ByName(const std::string& definitionName,
                                                        DialogResultCallback callback) {
    const DialogDefinitionAsset_Base* const asset = FindDefinitionByName(definitionName);
    // Without an asset the callback is dropped uncalled; the null result is the only sign of it.
    return asset ? EnqueueDialog_FromDef(asset->DefinitionBase(), std::move(callback)) : nullptr;
}

std::shared_ptr<DialogInstance_Info> UIDialogManager::EnqueueInfoDialog(bool preLocalised, const std::string& title,
                                                                        const std::string& infoText,
                                                                        const std::string& buttonText,
                                                                        DialogResultCallback callback) {
    // The definition is a temporary that dies with this statement; the instance lives on with its
    // own copy.
    return DialogDefinition_Info(preLocalised, title, infoText, DialogButtonText(preLocalised, buttonText))
        .EnqueueNow(std::move(callback));
}

std::shared_ptr<DialogInstance_Guidance> UIDialogManager::EnqueueGuidanceDialog(bool preLocalised,
                                                                                const std::string& title,
                                                                                const std::string& infoText,
                                                                                DialogResultCallback callback) {
    return DialogDefinition_Guidance(preLocalised, title, infoText).EnqueueNow(std::move(callback));
}

std::shared_ptr<DialogInstance_General> UIDialogManager::EnqueueGeneralDialog(
    bool preLocalised, const std::string& title, const std::string& subtitle, const std::string& bodyText,
    const std::string& button1text, const std::string& button2text, engine::Ref<engine::Sprite> left,
    engine::Ref<engine::Sprite> right, engine::Ref<engine::Sprite> top, engine::Ref<engine::Sprite> bottom,
    engine::Ref<UIStyle_Dialog> skin, DialogResultCallback callback, bool showDismissButton) {
    return DialogDefinition_General(skin, preLocalised, title, subtitle, bodyText, button1text, button2text, left,
                                    right, top, bottom, false, true, showDismissButton)
        .EnqueueNow(std::move(callback));
}

std::shared_ptr<DialogInstance_General> UIDialogManager::EnqueueGeneralDialog(
    bool preLocalised, const std::string& title, const std::string& subtitle, const std::string& bodyText,
    const std::string& button1text, const std::string& button2text, DialogResultCallback callback,
    bool showDismissButton) {
    return DialogDefinition_General(preLocalised, title, subtitle, bodyText, button1text, button2text,
                                    showDismissButton)
        .EnqueueNow(std::move(callback));
}

std::shared_ptr<DialogInstance_General> UIDialogManager::EnqueueGeneralDialog(
    bool preLocalised, const std::string& title, const std::string& subtitle, const std::string& bodyText,
    const std::string& button1text, bool showDismissButton) {
    // No callback is passed on, so the answer to this dialog is reported to no caller.
    return EnqueueGeneralDialog(preLocalised, title, subtitle, bodyText, DialogButtonText(preLocalised, button1text),
                                "", {}, showDismissButton);
}

void UIDialogManager::EnqueueGeneralDialog(const std::string& title, const std::string& subtitle,
                                           const std::string& body, const std::string& button, Answered answered) {
    // The texts of a match are ids, so they count as not localised, and the button's id needs no
    // lookup here.
    EnqueueGeneralDialog(false, title, subtitle, body, button, "", AsResultCallback(std::move(answered)), false);
}

void UIDialogManager::Enqueue(const std::string& dialogDefinition, Answered answered) {
    // The callback is copied, not moved, because it is needed again below when there is no such
    // asset.
    if (EnqueueDialog_ByName(dialogDefinition, AsResultCallback(answered))) return;
    engine::Log(engine::LogLevel::Error, "there is no dialog \"Dialogs/" + dialogDefinition + "\"");
    if (answered) answered({});
}

// --- Showing and answering

DialogInstancePtr UIDialogManager::NextDialog() {
    const DialogInstancePtr next = PeekDialog();
    if (!next) return nullptr;
    m_queuedDialogs.pop_back();
    // Made current before OnShow runs, so that code called from there sees it as visible and can
    // close it. The previous current dialog is replaced without an answer, so this must be called
    // only when none is up.
    m_CurrentDialog = next;
    engine::Guarded(this, "showing a dialog", [&] { next->OnShow(); });
    return next;
}

void UIDialogManager::CompleteDialog(DialogInstancePtr dialog, DialogChoice choice) {
    // The flag is set before anything else runs. A listener or callback that completes the same
    // dialog again returns here, and the first choice stands.
    if (!dialog || std::exchange(dialog->m_completed, true)) return;
    if (dialog == m_CurrentDialog) {
        // Raised while CurrentDialog() still gives this dialog, though IsDialogActive() is already
        // false. The pointer is cleared before the callback, which therefore finds no current
        // dialog.
        OnActiveDialogCompleted.Raise(dialog);
        m_CurrentDialog = nullptr;
    }
    // Covers a dialog answered while it still waits: it must not be shown later.
    std::erase(m_queuedDialogs, dialog);

    // Taken out: a callback often holds its own dialog.
    if (const DialogResultCallback callback = std::exchange(dialog->m_callback, {})) {
        engine::Guarded(this, "the answer to a dialog", [&] { callback(choice); });
    }
    // Runs after the callback, and also for a dialog that was never shown; the base OnClose then
    // has no snapshot to go back to.
    engine::Guarded(this, "closing a dialog", [&] { dialog->OnClose(); });
    dialog->UnbindFromUIDialog();
}

// --- By name

void EnqueueDialog::Enqueue(const std::string& dialogDefinitionName) {
    if (dialogDefinitionName.empty()) return;
    // With an unknown name nothing is queued and the event is not raised.
    UIDialogManager::Instance()->EnqueueDialog_ByName(dialogDefinitionName,
                                                      [](const DialogChoice&) { OnDialogClick().Raise(); });
}

engine::Event<>& EnqueueDialog::OnDialogClick() {
    return engine::ProcessState<DialogClickListeners>().event;
}
