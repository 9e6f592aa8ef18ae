/*
 * Declares the announcement queue and the data it works on. Init empties it, callers add messages
 * through QueueMessage, and OnUpdate moves them from m_messages to m_activeMessage and out again.
 * Text and numbers share one record, HUDMessage, so both pass through the same queue and timing.
 */
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/animator.h"
#include "game/ui/tweens/tweener.h"

enum class HUDInfoMessageStyle { None, Positive, Negative };
// Tweener is the one value that ends by a duration. The others name an animator bool that stays
// true while the message lasts.
enum class HUDMessageAnimation { FastCountdown, SlowCountdown, SuddenDeath, MatchOver, Tweener };
const engine::EnumTable& EnumTableOf(HUDMessageAnimation);

// Announcements, one at a time. A number gives way to whatever comes next; a text is never cut short.
class HUDMessages : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDMessages>& type);

    // One row of a table that is searched by m_number.
    struct HUDNumberIconData {
        static void Describe(engine::TypeBuilder<HUDNumberIconData>& type);

        int m_number = 0;
        // Icon i goes to m_numberImages[i], so the order is that of the images on screen.
        std::vector<engine::Ref<engine::Sprite>> m_numberIcons;
        // Only red, green and blue reach the glows; the alpha here has no effect.
        engine::Color m_glowColor = {1, 0, 0, 1};
        engine::Color m_altGlowColor = {1, 0, 0, 1};
    };
    static constexpr float c_usualDuration = 3;

    void Init();
    // A delay runs once the message is the next.
    void QueueMessage(std::string msg, HUDInfoMessageStyle style, HUDMessageAnimation anim, float delay,
                      std::string audioId, bool allowAfterGameEnd);
    void QueueMessage(std::string msg, float duration, float delay, HUDInfoMessageStyle style, std::string audioId,
                      bool allowAfterGameEnd);
    void QueueMessage(int value, HUDMessageAnimation anim, float delay, std::string audioId, bool allowAfterGameEnd);
    // Drops only the active message. Those that wait remain and follow on a later update.
    void HideMessage();

    std::string Showing() const;  // the text or the number; empty: nothing

    void OnUpdate() override;

private:
    // Queue is called with values in this order, so moving a field means changing those calls too.
    struct HUDMessage {
        std::string m_audioId;
        float m_delay = 0;
        HUDMessageAnimation m_anim = HUDMessageAnimation::Tweener;
        bool m_allowAfterGameEnd = false;
        std::string m_messageText = {};
        HUDInfoMessageStyle m_style = HUDInfoMessageStyle::None;
        float m_timeLeft = 0;             // of one that is tweened
        // Being set is what marks a number, so 0 can be shown like any other value.
        std::optional<int> m_value = {};  // of a number
    };

    static bool IsTooLate(const HUDMessage& message);
    void Queue(HUDMessage message);
    void PickNextMessage();
    void ShowMessage(const HUDMessage& message);
    void ShowDigits(int value);
    // Takes the message as non-const because it counts down m_timeLeft, and may start the reverse
    // tween.
    bool HasEnded(HUDMessage& message);

    engine::Ref<engine::TextLabel> m_messageText;
    // May be unset, unlike m_messageText, which ShowMessage uses without a check.
    engine::Ref<engine::TextLabel> m_messageTextShadow;
    engine::Ref<engine::SceneObject> m_root;
    engine::Ref<engine::SceneObject> m_messageElements;
    engine::Ref<engine::SceneObject> m_negativeMessageElements;
    engine::Ref<engine::SceneObject> m_positiveMessageElements;
    engine::Ref<engine::SceneObject> m_numberMessageElements;
    std::vector<engine::Ref<engine::Image>> m_numberImages;
    std::vector<engine::Ref<engine::Image>> m_numberGlows;
    std::vector<engine::Ref<engine::Image>> m_numberGlowsAlt;
    engine::Ref<Tweener> m_messageTweener;
    engine::Ref<engine::Animator> m_animator;
    std::vector<HUDNumberIconData> m_numberIconData;

    std::deque<HUDMessage> m_messages;
    std::optional<HUDMessage> m_activeMessage;
    // Belongs to the active message, so HideMessage resets both together.
    bool m_isTweeningOut = false;
};
