/*
 * Lets the player choose a display name, in a dialog or directly in a text field, and tells the
 * permitted length on a label. Both ways filter what is typed through DisplayNameRules, trim the
 * result, check it with IsWorthSending and send it through RequestRename. They differ in what
 * follows: the dialog waits, repeats after a time-out and explains a refusal, while the field just
 * goes back to the current name. The limits come from PropertyProvider and may be absent, in which
 * case no name passes.
 */
#include "game/frontend/account/display_name.h"

#include <algorithm>
#include <functional>

#include "engine/device/on_screen_keyboard.h"
#include "engine/text/letters.h"
#include "game/core/text/text.h"
#include "game/core/text/unicode.h"
#include "game/online/providers/property_provider.h"
#include "game/online/requests/failure_words.h"
#include "game/online/session/game_server_backend.h"
#include "game/online/session/requests_handler.h"
#include "game/player/model/player_manager.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/ui/text/string_id.h"
#include "game/ui/text/ui_text.h"

namespace {

// The name is taken over even when whoever asked has gone meanwhile.
void RequestRename(const std::string& name, std::function<void(const services::BackendAnswer&)> onAnswer) {
    // The local name is set before onAnswer runs, so a callback that reads it back, as the
    // in-place field does, already finds the new one.
    GSRequestsHandler::RenamePlayer(name, [name, onAnswer](const services::BackendAnswer& answer) {
        if (!answer.HasErrors()) PlayerManager::Instance()->SetLocalDisplayName(name);
        // After a time-out it's unknown whether the server has renamed the player, so the details
        // are fetched again.
        if (GSRequestTracker::IsTimeout(answer)) GameServerBackend::Instance()->RefreshPlayerDetails();
        onAnswer(answer);
    });
}

void FilterTyping(engine::TextInput& field, DisplayNameRules::DoubleSpaces doubleSpaces) {
    field.SetValidation([doubleSpaces](const std::string& text, int position, char32_t character) {
        return DisplayNameRules::Filter(text, position, character, doubleSpaces);
    });
}

}  // namespace

char32_t DisplayNameRules::Filter(const std::string& text, int position, char32_t character,
                                  DoubleSpaces doubleSpaces) {
    const DisplayNameValidation* const limits = PropertyProvider::DisplayNameValidation();
    // Length is counted in UTF-16 units, as in IsInputLengthValid. With a maximum of 12, a text of
    // 12 units takes nothing more.
    if (!limits || static_cast<int>(QM::Utf16Length(text)) >= limits->maxLength) return 0;
    if (engine::IsLetterOrDigit(character)) return character;
    if (character != ' ' || position == 0) return 0;
    // The position is above 0 here, so there is a character before it. It counts characters and
    // not bytes, hence CharactersOf. A space typed at position 3 of "Al " is refused or kept,
    // depending on doubleSpaces.
    const bool followsSpace = engine::CharactersOf(text).at(position - 1) == ' ';
    return followsSpace && doubleSpaces == DoubleSpaces::Refused ? 0 : character;
}

bool DisplayNameRules::IsInputLengthValid(std::string_view name) {
    const DisplayNameValidation* const limits = PropertyProvider::DisplayNameValidation();
    const int length = static_cast<int>(QM::Utf16Length(name));
    // Both bounds are included: with limits 3 and 12, a name of 3 units passes and one of 2
    // doesn't.
    return limits && length >= limits->minLength && length <= limits->maxLength;
}

// Expects a name that is already trimmed; outer spaces would count towards the length and make the
// present name look new.
bool DisplayNameRules::IsWorthSending(const std::string& name) {
    return IsInputLengthValid(name) && name != GameServerBackend::Instance()->DisplayName();
}

// --- The dialog

void UIDialog_RenamePlayer::Describe(engine::TypeBuilder<UIDialog_RenamePlayer>& type) {
    type.Class<UIDialog>("UIDialog_RenamePlayer");
    ENGINE_FIELDS(m_inputField, m_inputFieldEventWrapper, m_renameGroup, m_waitingGroup, m_invalidInputIndicator,
                  m_failureIndicator, m_tooShortIndicator, m_closeDialogButtons);
    type.Operation("OnSubmit", &UIDialog_RenamePlayer::OnSubmit);
    type.Operation("Confirm", &UIDialog_RenamePlayer::Confirm);
    type.Operation("RefreshInputValidityIndicator", &UIDialog_RenamePlayer::RefreshInputValidityIndicator);
}

void UIDialog_RenamePlayer::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    SetPageState(PageState::Renaming);
    const bool hasName = PlayerManager::Player().HasName();
    // A player without a name gets no close buttons, so that the dialog stays until a name is
    // accepted.
    for (const auto& button : m_closeDialogButtons) ShowIf(button, hasName);
    m_inputField->SetText(hasName ? GameServerBackend::Instance()->DisplayName() : "");
    FilterTyping(*m_inputField, DisplayNameRules::DoubleSpaces::Allowed);
    RefreshInputValidityIndicator(m_inputField->Text());
    ShowIf(m_failureIndicator, false);
}

void UIDialog_RenamePlayer::OnShow() {
    UIDialog::OnShow();
    m_inputFieldEventWrapper->BeginEditing();
}

void UIDialog_RenamePlayer::RefreshInputValidityIndicator(const std::string& text) {
    ShowIf(m_invalidInputIndicator, DisplayNameRules::IsInputLengthValid(QM::TrimWhiteSpace(text)));
    // Typing on takes back an earlier complaint; it returns only with the next attempt to send.
    ShowIf(m_tooShortIndicator, false);
}

void UIDialog_RenamePlayer::OnSubmit(const std::string& text) {
    if (!IsCurrentlyVisible()) return;  // closing ends the editing too, and what was half typed is not meant
    ShowIf(m_failureIndicator, false);
    const std::string name(QM::TrimWhiteSpace(text));
    if (!DisplayNameRules::IsWorthSending(name)) return RefuseAfterEnter();
    // Has to come before Send, because the answer is dropped unless the waiting group is active.
    SetPageState(PageState::WaitingForServer);
    Send(name);
}

// Until there is an answer: a time-out refuses nothing.
void UIDialog_RenamePlayer::Send(const std::string& name) {
    RequestRename(name, [dialog = engine::Ref(this), name](const services::BackendAnswer& answer) {
        // The dialog may be gone or no longer waiting. That loses only the display of the answer:
        // RequestRename has already taken over an accepted name.
        if (!dialog || !dialog->m_waitingGroup->IsActive()) return;
        if (GSRequestTracker::IsTimeout(answer)) return dialog->Send(name);
        // Runs for an accepted name too, which does no harm to the display, as OnAnswer then hides
        // the indicator.
        dialog->SayWhyNot(FailureWords::Of(answer, {"", "STR_RENAME_REFUSED"}).body);
        dialog->OnAnswer(!answer.HasErrors());
    });
}

void UIDialog_RenamePlayer::SayWhyNot(const std::string& textId) {
    // The indicator is optional, and so is the text id component on it.
    auto* const words = m_failureIndicator ? m_failureIndicator->GetComponent<UIStringID>() : nullptr;
    if (words) words->SetStringID(textId);
}

// Whoever only leaves the field has not asked for anything yet.
void UIDialog_RenamePlayer::RefuseAfterEnter() {
    // Enter both complains and resumes the editing. If the editing ended otherwise, a complaint
    // comes only on devices with an on-screen keyboard, and the field is left alone.
    const bool wasEnter = m_inputField->LastEnd() == engine::EditEnd::Submitted;
    if (wasEnter || engine::OnScreenKeyboard::IsSupported()) SayIfTooShort();
    if (wasEnter) m_inputFieldEventWrapper->BeginEditing();  // who goes on typing shall not type into the void
}

void UIDialog_RenamePlayer::SayIfTooShort() {  // the field takes none that is too long
    ShowIf(m_tooShortIndicator, !DisplayNameRules::IsInputLengthValid(QM::TrimWhiteSpace(m_inputField->Text())));
}

// Its press ends the editing, and so has sent a name that can be sent.
void UIDialog_RenamePlayer::Confirm() {
    OnSubmit(m_inputField->Text());
    // OnSubmit hides this group when it sends a name. If it still shows, the name was not sent,
    // and the player gets the reason and the field back.
    if (!m_renameGroup->IsActive()) return;
    SayIfTooShort();
    m_inputFieldEventWrapper->BeginEditing();
}

void UIDialog_RenamePlayer::OnAnswer(bool accepted) {
    // Closing matches neither group, so both are hidden while the dialog goes away.
    SetPageState(accepted ? PageState::Closing : PageState::Renaming);
    ShowIf(m_failureIndicator, !accepted);
    if (accepted) OnCloseClicked(CloseType::CloseNow);
}

// The state itself isn't stored: the groups' visibility is what Send and Confirm later read, so
// both must be switched here together.
void UIDialog_RenamePlayer::SetPageState(PageState state) {
    ShowIf(m_renameGroup, state == PageState::Renaming);
    ShowIf(m_waitingGroup, state == PageState::WaitingForServer);
}

// --- In place

void RenamePlayerInputField::Describe(engine::TypeBuilder<RenamePlayerInputField>& type) {
    type.Class<engine::Component>("RenamePlayerInputField");
}

void RenamePlayerInputField::OnCreated() {
    m_inputField = GetComponent<engine::TextInput>();
    m_inputFieldEventWrapper = GetComponent<InputFieldEventWrapper>();
    m_placeholderText = dynamic_cast<engine::TextLabel*>(m_inputField->Placeholder());
    // Names are shown here as plain text, so that characters which look like markup aren't
    // interpreted.
    if (m_placeholderText) m_placeholderText->SetMarkup(false);
    FilterTyping(*m_inputField, DisplayNameRules::DoubleSpaces::Refused);
    // The handlers hold a Ref and test it, since the event could be raised after this component
    // has gone.
    m_inputFieldEventWrapper->OnSubmit().Add([field = engine::Ref(this)](const std::string& text) {
        if (field) field->OnSubmit(text);
    });
    m_inputFieldEventWrapper->OnCancel().Add([field = engine::Ref(this)] {
        if (field) field->Reset();
    });
}

void RenamePlayerInputField::OnSubmit(const std::string& text) {
    const std::string name(QM::TrimWhiteSpace(text));
    if (!DisplayNameRules::IsWorthSending(name)) return Reset();
    RequestRename(name, [field = engine::Ref(this)](const services::BackendAnswer& answer) {
        // Stands outside the test of the field: the guild's member list shall show the new name
        // even if the field has gone.
        if (!answer.HasErrors()) GuildsProvider::Instance()->RefreshMembers();
        // Runs after success and failure alike, and shows whichever name is now the player's. A
        // time-out isn't repeated here.
        if (field) field->Reset();
    });
}

void RenamePlayerInputField::Reset() {
    const std::string name = PlayerManager::Player().DisplayName();
    // With a text label as placeholder the field is emptied and the name shows behind it, so
    // typing starts from nothing. Without one the name goes into the field to be edited.
    m_inputField->SetText(m_placeholderText ? "" : name);
    if (m_placeholderText) m_placeholderText->SetText(name);
}

// --- The hint

void DisplayNameHint::Describe(engine::TypeBuilder<DisplayNameHint>& type) {
    type.Class<engine::Component>("DisplayNameHint");
    ENGINE_FIELDS(m_field);
}

void DisplayNameHint::OnEnabled() {
    const DisplayNameValidation* const limits = PropertyProvider::DisplayNameValidation();
    // The label keeps its text until a later enabling finds the limits.
    if (!limits) return;
    const int ownLimit = m_field ? m_field->CharacterLimit() : 0;
    // The stricter limit wins, and a field limit of 0 or less counts as none: 10 in the field and
    // 14 from the server give 10, while 0 and 14 give 14. Label and field then agree on the same
    // number.
    const int longest = ownLimit > 0 ? std::min(ownLimit, limits->maxLength) : limits->maxLength;
    if (m_field) m_field->SetCharacterLimit(longest);
    GetComponent<UIText>()->SetText(QM::Text::GetFormatted("STR_NAME_HINT", limits->minLength, longest));
}
