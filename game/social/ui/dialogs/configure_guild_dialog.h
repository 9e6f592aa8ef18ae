/*
 * Declares a form that serves both founding and editing, with m_guildProfile telling the two
 * apart. The static validations need no dialog and judge one character at a time, while the finish
 * handlers are members, as they change the fields. What is typed stays in the input fields until
 * OnSubmit reads it; only the emblem has its own state here.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/toggle.h"
#include "game/social/model/guilds/guild_dialogs.h"
#include "game/social/model/guilds/guild_requests.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/buttons/button.h"
#include "game/widgets/controls/input_field_with_error_states.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"

// The form of a guild's leader: founds one, or edits the one that there is.
class UIDialog_ConfigureGuild : public UIDialogOf<DialogDefinition_ConfigureGuild> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ConfigureGuild>& type);

    void RandomizeEmblem();
    void OnSubmit();

    // The typed character, or c_emptyChar to refuse it.
    static constexpr char32_t c_emptyChar = 0;
    // The three share a signature, so that SetUpField can take any of them as the validation of a
    // field.
    static char32_t OnValidateNameInput(const std::string& text, int charIndex, char32_t addedChar);
    static char32_t OnValidateInfoInput(const std::string& text, int charIndex, char32_t addedChar);
    static char32_t OnValidateMinRankInput(const std::string& text, int charIndex, char32_t addedChar);

private:
    using FinishEditing = void (UIDialog_ConfigureGuild::*)(bool cancel);

    void Fill(const DialogDefinition_ConfigureGuild& definition) override;
    void Initialise(const GuildProfilePtr& existingGuildProfile);
    // The finish handler is a pointer to a member, so one function connects all three fields and
    // each still gets its own ending.
    void SetUpField(const engine::Ref<InputFieldWithErrorStates>& field, engine::TextInput::Validation validation,
                    FinishEditing finish);
    void LetSubmit(bool mayBeTapped);

    void OnFinishEditingNameField(bool cancel) { FinishEditingField(*m_guildNameEntryField, cancel); }
    void OnFinishEditingInfoField(bool cancel) { FinishEditingField(*m_guildInfoEntryField, cancel); }
    // Not a mere call of FinishEditingField like the two above, because this field must not stay
    // empty.
    void OnFinishEditingRankField(bool cancel);
    void FinishEditingField(const InputFieldWithErrorStates& field, bool cancel) const;

    void Send(const GuildConfig& config);
    void OnSubmitResults(bool succeeded, const std::vector<std::string>& badFields);

    engine::Ref<UIText> m_dialogTitleText;
    engine::Ref<InputFieldWithErrorStates> m_guildNameEntryField, m_guildInfoEntryField, m_guildMinRankThresholdField;
    engine::Ref<engine::Toggle> m_privacyToggle;
    engine::Ref<engine::Sprite> m_inputBackgroundValid;
    engine::Ref<UIButton_Cor> m_createButton, m_updateButton;
    engine::Ref<UIText> m_createButtonCurrencyText;
    engine::Ref<GuildEmblemDisplay> m_emblemDisplay;
    std::string m_audioOnGuildSubmitSuccess = "UI_Proceed";
    std::string m_audioOnInvalidEntry = "UI_Error";

    GuildProfilePtr m_guildProfile;  // none while founding
    // Holds the emblem as the player sees it, including random ones not yet sent; m_emblemDisplay
    // has to be refreshed after each change.
    GuildEmblemInstance m_emblemInstance{""};
};
