#pragma once

#include "engine/canvas/text_input.h"
#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/audio/playback/audio_id.h"
#include "game/widgets/display/bars/feedback_text.h"

struct PromoCodeFeedback;

// Where the player types a code that is worth a comet, and reads what became of it.
class UIPromoCodeEntry : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIPromoCodeEntry>& type);

    void OnPromoTextEntry_Ended();
    void OnPromoTextEntry_Confirmed();
    void OnPromoTextEntry_Cancelled();

    void OnCreated() override;

private:
    void OnAnswer(const PromoCodeFeedback& feedback);

    engine::Ref<UIColoredFeedbackText> m_feedbackText;
    engine::Ref<engine::TextInput> m_inputField;
    AudioID m_successAudioId, m_failureAudioId;
};
