#pragma once

#include "game/core/messages/listening.h"
#include "game/social/model/feeds/feed.h"
#include "game/ui/dialogs/dialog.h"
#include "game/widgets/dialogs/message_box.h"
#include "game/widgets/display/bars/notification_counter.h"

// The player's own feed. What its panels ask, they ask in its message box, as a queued dialog would come after it.
class UIDialog_PlayerFeed : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_PlayerFeed>& type);

    UIMessageBox* MessageBox() const { return m_messageBox.Get(); }

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnCloseClicked(CloseType closeType) override;

private:
    engine::Ref<UIMessageBox> m_messageBox;
};

// Counts the guilds that invite the player, on the button that opens it.
class PlayerFeedButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PlayerFeedButton>& type);

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDestroyed() override { m_listening.Stop(); }

private:
    void OnFeedEventListUpdate(FeedType feedType, const std::string& feedId);
    void OnPlayerGuildStateChanged();
    void RefreshCount() const;

    engine::Ref<UINotificationCounter> m_notificationCounter;

    bool m_pendingRefresh = false;
    QM::Listening m_listening;
};
