/*
 * Fills the guild form, watches over what is typed and sends it off. Fill connects each field to
 * its character filter and its end-of-editing handler, then Initialise puts in the values of the
 * given guild or those of a blank one. OnSubmit gathers and checks all of it, and Send locks the
 * buttons and asks for an update or a founding, depending on m_guildProfile. OnSubmitResults marks
 * the refused fields and either closes the form or unlocks the buttons.
 */
#include "game/social/ui/dialogs/configure_guild_dialog.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "engine/text/letters.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/text/text.h"
#include "game/core/text/unicode.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/ui/page/guild_creation_panel.h"
#include "game/ui/input/input_field.h"

namespace {

using FieldState = InputFieldWithErrorStates::State;

enum class Accepts { Digits, LettersAndDigits, Anything };

// One blank at a time, and none at the beginning.
bool MayStandBlank(const std::string& text, int position) {
    // There is no character before position 0, so this test also keeps the index below from going
    // under zero.
    if (position == 0) return false;
    // Positions count characters, not bytes, so the UTF-8 text is split up first. In "My" a blank
    // at 2 follows the y and may stand; in "My " one at 3 follows a blank and may not.
    const char32_t before = engine::CharactersOf(text).at(static_cast<std::size_t>(position) - 1);
    return before != ' ' && before != '\n';
}

bool MayStand(Accepts accepts, const std::string& text, int position, char32_t character) {
    // Blanks are settled before the other kinds, so the rule for them holds even where anything is
    // accepted. Among digits they are refused outright.
    if (character == ' ') return accepts != Accepts::Digits && MayStandBlank(text, position);
    if (accepts == Accepts::Anything) return true;
    return accepts == Accepts::Digits ? engine::IsDigit(character) : engine::IsLetterOrDigit(character);
}

// Turns the yes or no of MayStand into the answer that a validation of the text field gives: the
// character itself, or c_emptyChar.
char32_t Filter(Accepts accepts, const std::string& text, int position, char32_t character) {
    return MayStand(accepts, text, position, character) ? character : UIDialog_ConfigureGuild::c_emptyChar;
}

std::string Trimmed(const InputFieldWithErrorStates& field) {
    return std::string(QM::TrimWhiteSpace(field.InputField()->Text()));
}

// None for what is no number, and for more than the player has.
std::optional<int> LeastPoints(const std::string& text) {
    int points = 0;
    const char* const end = text.data() + text.size();
    const auto [read, error] = std::from_chars(text.data(), end, points);
    // The whole text has to be read: "12a" stops at the a and is refused. An empty text and a
    // number too large for an int come back with an error.
    const bool isNumber = error == std::errc() && read == end;
    // With 400 rank points a player can ask for 400 but not for 500.
    return isNumber && points <= PlayerManager::Player().RankPoints() ? std::optional(points) : std::nullopt;
}

}  // namespace

void UIDialog_ConfigureGuild::Describe(engine::TypeBuilder<UIDialog_ConfigureGuild>& type) {
    type.Class<UIDialog>("UIDialog_ConfigureGuild");
    ENGINE_FIELDS(m_dialogTitleText, m_guildNameEntryField, m_guildInfoEntryField, m_guildMinRankThresholdField,
                  m_privacyToggle, m_inputBackgroundValid, m_createButton, m_updateButton, m_createButtonCurrencyText,
                  m_emblemDisplay, m_audioOnGuildSubmitSuccess, m_audioOnInvalidEntry);
    type.Operation("RandomizeEmblem", &UIDialog_ConfigureGuild::RandomizeEmblem);
    type.Operation("OnSubmit", &UIDialog_ConfigureGuild::OnSubmit);
}

// --- Filling in

void UIDialog_ConfigureGuild::Fill(const DialogDefinition_ConfigureGuild& definition) {
    using Dialog = UIDialog_ConfigureGuild;
    SetUpField(m_guildNameEntryField, &OnValidateNameInput, &Dialog::OnFinishEditingNameField);
    SetUpField(m_guildInfoEntryField, &OnValidateInfoInput, &Dialog::OnFinishEditingInfoField);
    SetUpField(m_guildMinRankThresholdField, &OnValidateMinRankInput, &Dialog::OnFinishEditingRankField);
    // Send leaves both buttons locked, so a form that is filled again has to unlock them.
    LetSubmit(true);
    Initialise(definition.DisplayedGuild);
}

// Both ways of ending an entry lead to the one finish handler, which learns through its flag
// whether the entry was cancelled.
void UIDialog_ConfigureGuild::SetUpField(const engine::Ref<InputFieldWithErrorStates>& field,
                                         engine::TextInput::Validation validation, FinishEditing finish) {
    engine::TextInput& input = *field->InputField();
    input.SetValidation(std::move(validation));
    auto* const editing = input.GetComponent<InputFieldEventWrapper>();
    // The handlers hang on the text field and not on the dialog, so they hold a reference to the
    // dialog and test it before each call.
    const auto tell = [dialog = engine::Ref(this), finish](bool cancel) {
        if (dialog) (dialog.Get()->*finish)(cancel);
    };
    editing->OnSubmit().Add([tell, typed = engine::Ref(&input)](const std::string& /*text*/) {
        // A submit event can also come from a cancelled entry, so the way the field last ended
        // decides, not the event alone.
        tell(typed->LastEnd() == engine::EditEnd::Cancelled);
    });
    editing->OnCancel().Add([tell] { tell(true); });
}

// A null profile means founding, and the same steps then run on a blank one. Whether there is a
// profile also decides the title, the visible button and, later, the request that Send makes.
void UIDialog_ConfigureGuild::Initialise(const GuildProfilePtr& existingGuildProfile) {
    m_guildProfile = existingGuildProfile;
    const bool edits = m_guildProfile != nullptr;
    // This is a copy, so the profile itself stays unchanged while the form is being edited.
    const GuildProfile shown = edits ? *m_guildProfile : GuildProfile("");
    m_emblemInstance = edits ? GuildEmblemInstance(shown.EmblemConfig()) : GuildEmblemInstance();
    m_emblemDisplay->Refresh(m_emblemInstance);
    m_dialogTitleText->SetText(
        QM::Text::Get(edits ? "STR_DIALOG_GUILDCONFIG_TITLE_EDIT" : "STR_DIALOG_GUILDCONFIG_TITLE_CREATE"));
    m_guildNameEntryField->InputField()->SetText(shown.GuildDisplayName());
    m_guildInfoEntryField->InputField()->SetText(shown.InfoText());
    m_guildInfoEntryField->SetState(FieldState::Default);
    m_guildMinRankThresholdField->InputField()->SetText(std::to_string(shown.MinRankPointsToJoin()));
    m_privacyToggle->SetOn(shown.IsPrivate());
    m_createButton->sceneObject().SetActive(!edits);
    m_updateButton->sceneObject().SetActive(edits);
    // Only founding has a price. If there is none, the label on the button is left as it is.
    const auto price = edits ? std::nullopt : PriceOfFounding();
    if (price) m_createButtonCurrencyText->SetText(LabelOf(*price));
}

void UIDialog_ConfigureGuild::RandomizeEmblem() {
    // Only the form's own emblem changes; it is encoded into the request when the player submits.
    m_emblemInstance.Randomize();
    m_emblemDisplay->Refresh(m_emblemInstance);
}

// --- Typing

char32_t UIDialog_ConfigureGuild::OnValidateNameInput(const std::string& text, int charIndex, char32_t addedChar) {
    return Filter(Accepts::LettersAndDigits, text, charIndex, addedChar);
}

char32_t UIDialog_ConfigureGuild::OnValidateInfoInput(const std::string& text, int charIndex, char32_t addedChar) {
    return Filter(Accepts::Anything, text, charIndex, addedChar);
}

char32_t UIDialog_ConfigureGuild::OnValidateMinRankInput(const std::string& text, int charIndex, char32_t addedChar) {
    return Filter(Accepts::Digits, text, charIndex, addedChar);
}

// A cancelled entry is emptied, not put back to what it was before. The background goes back to
// the valid picture either way, if the field has an image to carry it.
void UIDialog_ConfigureGuild::FinishEditingField(const InputFieldWithErrorStates& field, bool cancel) const {
    if (cancel) field.InputField()->SetText({});
    if (auto* const background = field.InputField()->GetComponent<engine::Image>())
        background->SetSprite(m_inputBackgroundValid);
}

void UIDialog_ConfigureGuild::OnFinishEditingRankField(bool cancel) {
    FinishEditingField(*m_guildMinRankThresholdField, cancel);
    engine::TextInput& field = *m_guildMinRankThresholdField->InputField();
    // Runs after the shared part, because a cancel has just emptied the field. LeastPoints takes
    // an empty text for no number, so without the 0 the form could not be submitted.
    if (field.Text().empty()) field.SetText("0");
}

// --- Sending

void UIDialog_ConfigureGuild::OnSubmit() {
    // Kept as an optional, so that a typed 0, which is a valid limit, differs from a text that is
    // no usable number.
    const std::optional<int> leastPoints = LeastPoints(Trimmed(*m_guildMinRankThresholdField));
    // The 0 that stands in for a missing number is never sent, since isValid fails without
    // leastPoints.
    const GuildConfig config{.guildName = Trimmed(*m_guildNameEntryField),
                             .infoText = Trimmed(*m_guildInfoEntryField),
                             .isPrivate = m_privacyToggle->IsOn(),
                             .minRankPoints = leastPoints.value_or(0),
                             .emblemConfig = m_emblemInstance.EncodeToString()};
    // All three fields are marked before anything is decided, so the player sees every missing or
    // wrong entry at once, and marks from an earlier attempt disappear.
    m_guildNameEntryField->SetState(config.guildName.empty() ? FieldState::Missing : FieldState::Default);
    m_guildInfoEntryField->SetState(config.infoText.empty() ? FieldState::Missing : FieldState::Default);
    m_guildMinRankThresholdField->SetState(leastPoints ? FieldState::Default : FieldState::Invalid);
    const bool isValid = !config.guildName.empty() && !config.infoText.empty() && leastPoints;
    if (isValid && GameServerBackend::IsSignedIn()) return Send(config);
    AudioController::Play(m_audioOnInvalidEntry);
}

void UIDialog_ConfigureGuild::Send(const GuildConfig& config) {
    // Locked before the request goes out, so that a second tap cannot found or update the guild
    // twice while the answer is awaited.
    LetSubmit(false);
    const auto onResults = WhileAlive(this, &UIDialog_ConfigureGuild::OnSubmitResults);
    GuildsProvider& guilds = *GuildsProvider::Instance();
    m_guildProfile ? guilds.RequestUpdate(config, onResults) : guilds.RequestCreate(config, onResults);
}

// Both buttons are switched together, though only one is visible, so no caller has to know whether
// the form founds or edits.
void UIDialog_ConfigureGuild::LetSubmit(bool mayBeTapped) {
    m_createButton->SetInteractable(mayBeTapped);
    m_updateButton->SetInteractable(mayBeTapped);
}

void UIDialog_ConfigureGuild::OnSubmitResults(bool succeeded, const std::vector<std::string>& badFields) {
    const auto markIfBad = [&](const char* name, const engine::Ref<InputFieldWithErrorStates>& field) {
        // A field is marked only if its name is in the list; names other than the two below have
        // no mark in this form.
        if (std::ranges::find(badFields, name) != badFields.end()) field->SetState(FieldState::ProfanityFiltered);
    };
    markIfBad("guildName", m_guildNameEntryField);
    markIfBad("infoText", m_guildInfoEntryField);
    AudioController::Play(succeeded ? m_audioOnGuildSubmitSuccess : m_audioOnInvalidEntry);
    // Refused fields keep the form open for correction, and the buttons that Send locked must then
    // work again.
    badFields.empty() ? CloseNow() : LetSubmit(true);
}
