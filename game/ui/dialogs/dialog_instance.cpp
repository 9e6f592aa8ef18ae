/*
 * Links one dialog to the manager, which completes it, and to the audio, which follows its
 * definition while it is up.
 */
#include "game/ui/dialogs/dialog_instance.h"

#include "game/audio/mix/audio_mixer_manager.h"
#include "game/audio/playback/audio_controller.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/dialogs/dialog_manager.h"

std::string DialogInstance<>::DialogObjectName() const {
    return BaseDefinition() ? BaseDefinition()->GetDialogObjectName() : std::string();
}

bool DialogInstance<>::IsVisible() const {
    return UIDialogManager::IsInstanceValid() && UIDialogManager::Instance()->CurrentDialog().get() == this;
}

void DialogInstance<>::CloseNow(const DialogChoice& choice) {
    // shared_from_this needs an instance that a shared pointer already owns. Without a manager
    // nothing happens, and the callback is not run.
    if (const auto manager = UIDialogManager::Instance()) manager->CompleteDialog(shared_from_this(), choice);
}

void DialogInstance<>::BindToUIDialog(UIDialog& panel) {
    m_boundDialogUI = panel;
}

void DialogInstance<>::OnShow() {
    const DialogDefinition_Base<>* const definition = BaseDefinition();
    if (!definition) return;
    if (!definition->AudioMixerSnapshotID.empty()) {
        AudioMixerManager& mixers = *AudioMixerManager::Instance();
        // Read before the transition, which changes the current snapshot. It is kept only if the
        // transition was accepted, so OnClose goes back only from a snapshot that this dialog has
        // set.
        std::string previous = mixers.CurrentSnapshot();
        if (mixers.TransitionToSnapshot(definition->AudioMixerSnapshotID, definition->SnapshotTransitionTime)) {
            m_previousAudioSnapshot = std::move(previous);
        }
    }
    AudioController::Play(definition->AudioOnShow);
}

void DialogInstance<>::OnClose() {
    if (m_previousAudioSnapshot) AudioMixerManager::Instance()->TransitionToSnapshot(*m_previousAudioSnapshot, 1);
}
