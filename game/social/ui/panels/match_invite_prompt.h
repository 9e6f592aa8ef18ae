#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/social/model/feeds/feed.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener.h"

// A strip over the main menu that tells who challenges the player, one after the other. While anybody holds one of the
// MatchInviteLocks its buttons do nothing.
class PrivateUnrankedMatchInvitePrompt : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PrivateUnrankedMatchInvitePrompt>& type);

    void OnSelectionMade(bool accepted);

    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    using Invite = std::shared_ptr<FeedEventPrivateMatchInvite>;

    void OnPrivateUnrankedMatchInviteReceived(const Invite& invite);
    void OnDialogShown(const std::string& panelId);
    void OnDialogHidden(const std::string& panelId);
    void Show(const Invite& invite);
    void RefreshVisibility();
    void Slide(Tweener::Direction direction);
    bool IsOver(const FeedEventPrivateMatchInvite& invite) const;

    static constexpr float c_localExpiryTimeBuffer = 2;  // seconds in which the server tells first

    engine::Ref<engine::SceneObject> m_rootObject;
    engine::Ref<Tweener> m_positionTweener;
    engine::Ref<UIText> m_messageText;
    engine::Ref<UIText> m_messageTextAlt;  // may be none; for names that the other's font can't write
    engine::Color m_messageTextColor;
    std::vector<engine::Ref<UIButton_Base>> m_buttons;
    std::string m_audioOnShown;

    Invite m_shownFeedEvent;
    std::deque<Invite> m_waitingFeedEvents;
    std::optional<Tweener::Direction> m_direction;  // asked for last: a second call would start it anew
    QM::Listening m_listening;
};
