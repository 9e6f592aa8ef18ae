/*
 * Declares the queue of dialogs and its entry points, for callers that know a definition, an asset
 * name or just the texts. The methods that create a dialog return its instance or report through a
 * callback; the displayer then drives it with PeekDialog, NextDialog and CompleteDialog. A dialog
 * is in the queue or current, not both, and leaves both when it is completed. EnqueueDialog is a
 * thinner way in, which reports answers through one shared event.
 */
#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "engine/types/event.h"
#include "game/core/messages/listening.h"
#include "game/core/services/match_dialogs.h"
#include "game/core/services/singleton.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/standard_dialogs/general.h"
#include "game/ui/standard_dialogs/guidance.h"
#include "game/ui/standard_dialogs/info.h"

// The one queue through which every dialog goes. The DialogDisplayer takes them from it, one at a time.
class UIDialogManager : public QM::Singleton<UIDialogManager>, public MatchDialogs {
public:
    static void Describe(engine::TypeBuilder<UIDialogManager>& type);

    using QueuePosition = DialogQueuePosition;
    using DialogResultCallback = ::DialogResultCallback;

    // Also the one button text that is looked up when the other texts are final.
    static constexpr const char* c_defaultButtonID = "STR_OK";

    // --- Queueing. Unless told otherwise the new one is shown next.
    DialogInstancePtr EnqueueDialog_FromDef(const DialogDefinition_Base<>& definition,
                                            DialogResultCallback callback = {},
                                            QueuePosition queuePosition = QueuePosition::FrontOfQueue);
    // Chosen when the kind of the definition is known at compile time, and gives back an instance
    // of that type. A definition known only by its common base, such as the one from
    // DefinitionBase() of an asset, takes the overload above and gives the plain pointer.
    template <class InstanceType>
    std::shared_ptr<InstanceType> EnqueueDialog_FromDef(
        const DialogDefinition_Base<InstanceType>& definition, DialogResultCallback callback = {},
        QueuePosition queuePosition = QueuePosition::FrontOfQueue) requires(!std::is_void_v<InstanceType>) {
        return definition.EnqueueNow(std::move(callback), queuePosition);
    }
    // None, and no callback, without such an asset.
    DialogInstancePtr EnqueueDialog_ByName(const std::string& definitionName, DialogResultCallback callback = {});

    // With preLocalised the title and text are shown as given; otherwise they are ids.
    std::shared_ptr<DialogInstance_Info> EnqueueInfoDialog(bool preLocalised, const std::string& title,
                                                           const std::string& infoText,
                                                           const std::string& buttonText = c_defaultButtonID,
                                                           DialogResultCallback callback = {});
    std::shared_ptr<DialogInstance_Guidance> EnqueueGuidanceDialog(bool preLocalised, const std::string& title,
                                                                   const std::string& infoText,
                                                                   DialogResultCallback callback = {});
    // The overloads of this name take 13, 8, 6 and 5 arguments, and that number keeps them apart.
    // Keep it so when adding one: a string literal converts to bool, so a title could otherwise
    // pass for preLocalised.
    std::shared_ptr<DialogInstance_General> EnqueueGeneralDialog(
        bool preLocalised, const std::string& title, const std::string& subtitle, const std::string& bodyText,
        const std::string& button1text, const std::string& button2text, engine::Ref<engine::Sprite> left,
        engine::Ref<engine::Sprite> right, engine::Ref<engine::Sprite> top, engine::Ref<engine::Sprite> bottom,
        engine::Ref<UIStyle_Dialog> skin, DialogResultCallback callback, bool showDismissButton);
    std::shared_ptr<DialogInstance_General> EnqueueGeneralDialog(bool preLocalised, const std::string& title,
                                                                 const std::string& subtitle,
                                                                 const std::string& bodyText,
                                                                 const std::string& button1text,
                                                                 const std::string& button2text,
                                                                 DialogResultCallback callback, bool showDismissButton);
    // One button and no callback. A caller that needs the answer takes the overload with eight
    // arguments and an empty second text.
    std::shared_ptr<DialogInstance_General> EnqueueGeneralDialog(bool preLocalised, const std::string& title,
                                                                 const std::string& subtitle,
                                                                 const std::string& bodyText,
                                                                 const std::string& button1text,
                                                                 bool showDismissButton);

    // --- For a match, which must not wait for ever: a name without an asset is answered at once
    void EnqueueGeneralDialog(const std::string& title, const std::string& subtitle, const std::string& body,
                              const std::string& button, Answered answered) override;
    // Without the asset the answer, an empty one, comes before this call returns, so the caller
    // must be ready for it by then.
    void Enqueue(const std::string& dialogDefinition, Answered answered) override;

    // --- Showing and answering
    DialogInstancePtr PeekDialog() const { return m_queuedDialogs.empty() ? nullptr : m_queuedDialogs.back(); }
    // Empties one place in the queue, makes that dialog current and runs its OnShow. The result is
    // null for an empty queue, and may be completed already if OnShow closed it.
    DialogInstancePtr NextDialog();  // for the displayer
    // Tells the displayer, then the callback. Of a dialog that is complete already: nothing.
    void CompleteDialog(DialogInstancePtr dialog, DialogChoice choice);
    // The pointer is passed by value on purpose: CompleteDialog clears m_CurrentDialog half way,
    // and its copy keeps the dialog alive to the end.
    void CompleteCurrentDialog(const DialogChoice& choice) { CompleteDialog(m_CurrentDialog, choice); }

    // A reference to the member, which becomes null once the dialog is answered. Copy it to keep
    // the dialog.
    const DialogInstancePtr& CurrentDialog() const { return m_CurrentDialog; }
    // The second test matters while OnActiveDialogCompleted is raised: the dialog is still current
    // then, but answered.
    bool IsDialogActive() const override { return m_CurrentDialog && !m_CurrentDialog->IsCompleted(); }
    bool IsDialogActiveOrQueued() const { return IsDialogActive() || !m_queuedDialogs.empty(); }
    template <class InstanceType>
    bool IsDialogActiveOrQueued() const {
        // Matches by dynamic_cast, so a base type also finds the kinds derived from it. With a
        // general dialog up and an info dialog waiting, DialogInstance_Info gives true and
        // DialogInstance_Guidance false.
        const auto isOfKind = [](const DialogInstancePtr& dialog) {
            return dynamic_cast<const InstanceType*>(dialog.get()) != nullptr;
        };
        return (IsDialogActive() && isOfKind(m_CurrentDialog)) || std::ranges::any_of(m_queuedDialogs, isOfKind);
    }

    // --- Content. It stays loaded: there is nothing to give back.
    static DialogDefinitionAsset_Base* FindDefinitionByName(const std::string& definitionId);
    // Null for a name that was not among the skins loaded in OnCreated.
    UIStyle_Dialog* StyleFromName(const std::string& styleAssetName) const;

    void OnCreated() override;
    void OnDestroyed() override;

    // Raised for the current dialog only, before its callback; one that is completed while it
    // waits raises nothing.
    engine::Event<const DialogInstancePtr&> OnActiveDialogCompleted;

private:
    friend class DialogDefinition_Base<>;

    void Insert(const DialogInstancePtr& instance, QueuePosition queuePosition);
    void OnReloadGame();

    std::vector<DialogInstancePtr> m_queuedDialogs;  // the last is shown next
    // Set by NextDialog and cleared by CompleteDialog.
    DialogInstancePtr m_CurrentDialog;
    std::map<std::string, engine::Ref<UIStyle_Dialog>> m_skins;
    QM::Listening m_listening;
};

// Queues a dialog by the name of its asset, for whoever only wants to know that it was answered.
class EnqueueDialog {
public:
    static void Enqueue(const std::string& dialogDefinitionName);
    // Shared by all dialogs queued through this class. It carries no name or choice, so a listener
    // cannot tell which dialog was answered.
    static engine::Event<>& OnDialogClick();
};
