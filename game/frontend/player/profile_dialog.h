#pragma once

#include "game/audio/playback/ui_audio_type.h"
#include "game/core/messages/listening.h"
#include "game/ui/dialogs/dialog.h"
#include "game/widgets/dialogs/account_dialogs.h"

// The player's own profile. Its template binds what it shows.
class UIDialog_PlayerProfile : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_PlayerProfile>& type);

    static void Enqueue() { DialogDefinition_PlayerProfile().EnqueueNow(); }

    void Close() { OnCloseClicked(CloseType::CloseNow); }
    void OnNextTierDetailsClicked();

    void OnShow() override;

private:
    engine::Ref<UIButtonAudioType> m_audioOnNextTierClicked;
    QM::Listening m_listening;
};
