#include "game/meta/chests/ui/home/promo_code_entry.h"

#include "engine/device/on_screen_keyboard.h"
#include "game/audio/playback/audio_controller.h"
#include "game/meta/chests/model/claims/promo_codes.h"
#include "game/online/providers/property_provider.h"

void UIPromoCodeEntry::Describe(engine::TypeBuilder<UIPromoCodeEntry>& type) {
    type.Class<engine::Component>("UIPromoCodeEntry");
    ENGINE_FIELDS(m_feedbackText, m_inputField, m_successAudioId, m_failureAudioId);
    type.Operation("OnPromoTextEntry_Ended", &UIPromoCodeEntry::OnPromoTextEntry_Ended);
    type.Operation("OnPromoTextEntry_Confirmed", &UIPromoCodeEntry::OnPromoTextEntry_Confirmed);
    type.Operation("OnPromoTextEntry_Cancelled", &UIPromoCodeEntry::OnPromoTextEntry_Cancelled);
}

void UIPromoCodeEntry::OnCreated() {
    const PromoCodes* const settings = PropertyProvider::PromoCodes();
    if (!settings) return;
    m_inputField->SetCharacterLimit(settings->characterLimit);
    if (settings->forceNumeric) m_inputField->SetContentType(engine::ContentType::Integer);
    if (settings->forceAlphaNumeric) m_inputField->SetContentType(engine::ContentType::Alphanumeric);
}

void UIPromoCodeEntry::OnPromoTextEntry_Confirmed() {
    const std::string& code = m_inputField->Text();
    if (code.empty()) return m_feedbackText->Clear();
    const bool isSent = ClaimPromoCode(code, [self = engine::Ref(this)](const PromoCodeFeedback& feedback) {
        if (self) self->OnAnswer(feedback);
    });
    if (isSent) m_feedbackText->SetFeedbackState("PROCESSING", UIColoredFeedbackText::c_untilReplaced);
}

// A press elsewhere, as on "Cancel", ends it too.
void UIPromoCodeEntry::OnPromoTextEntry_Ended() {
    const bool isMeant =
        m_inputField->LastEnd() == engine::EditEnd::Submitted || engine::OnScreenKeyboard::IsSupported();
    if (isMeant) OnPromoTextEntry_Confirmed();
}

void UIPromoCodeEntry::OnPromoTextEntry_Cancelled() {
    m_feedbackText->Clear();
}

void UIPromoCodeEntry::OnAnswer(const PromoCodeFeedback& feedback) {
    constexpr float c_secondsOfSuccess = 5;
    AudioController::Play(feedback.isGood ? m_successAudioId : m_failureAudioId);
    m_feedbackText->SetFeedbackState(feedback.messageId,
                                     feedback.isGood ? c_secondsOfSuccess : UIColoredFeedbackText::c_untilReplaced);
}
