#pragma once

#include "game/audio/playback/ui_audio_type.h"
#include "game/ui/dialogs/dialog.h"

using DialogInstance_PlayerProfile = DialogInstance<class UIDialog_PlayerProfile, class DialogDefinition_PlayerProfile>;

class DialogDefinition_PlayerProfile : public DialogDefinition_Base<DialogInstance_PlayerProfile> {
public:
    explicit DialogDefinition_PlayerProfile(engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(false, skin) {}
};

// The player's own profile. Its template binds what it shows.
class UIDialog_PlayerProfile : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_PlayerProfile>& type);

    static void Enqueue() { DialogDefinition_PlayerProfile().EnqueueNow(); }

    void Close() { OnCloseClicked(CloseType::CloseNow); }
    void OnNextTierDetailsClicked();

private:
    engine::Ref<UIButtonAudioType> m_audioOnNextTierClicked;
};
