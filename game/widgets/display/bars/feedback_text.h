#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/objects/component.h"
#include "engine/time/moment.h"
#include "engine/types/type_info.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener.h"

// One line of coloured status: it fades in, stays for a while and fades out. The next message waits for that fade.
class UIColoredFeedbackText : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIColoredFeedbackText>& type);

    static constexpr float c_untilReplaced = 1e8f;  // seconds

    enum class State { Off, TweenIn, Displayed, TweenOut };

    struct MessageDef {
        static void Describe(engine::TypeBuilder<MessageDef>& type);

        static constexpr const char* CLEAR_ID = "";

        std::string ID;
        std::string StringID;
        engine::Color Color;
    };

    // An id that it doesn't know only switches the label off.
    void SetFeedbackState(const std::string& messageId, float displayDuration);
    void Clear() { SetFeedbackState(MessageDef::CLEAR_ID, c_untilReplaced); }
    void HideCurrentMsg();
    State DisplayState() const { return m_displayState; }

    void OnCreated() override;
    void OnUpdate() override;

private:
    void Reveal(const MessageDef& message, float duration);

    engine::Ref<UIText> m_text;
    engine::Ref<Tweener> m_fadeTweener;
    engine::Ref<Tweener> m_textRevealTweener;
    std::vector<MessageDef> m_messages;

    State m_displayState = State::Off;
    std::optional<MessageDef> m_pendingMsg;
    float m_pendingDuration = 0;
    std::optional<engine::Moment> m_hideMsgTime;
};
