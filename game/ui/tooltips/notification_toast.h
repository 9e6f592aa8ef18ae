#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/time/routine.h"
#include "game/core/messages/listening.h"
#include "game/core/messages/messaging.h"
#include "game/ui/screens/show_request.h"

class Tweenable_Base;
class UIText;

namespace Messages {
inline constexpr QM::Message<> OnHideAllToasts{"OnHideAllToasts"};
}

template <class T = void>
class AbstractNotificationToast;

// A bubble that tells, for a few seconds, that something on another screen wants attention. It waits for loading
// screens to go, and time under one doesn't count.
template <>
class AbstractNotificationToast<> : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AbstractNotificationToast>& type);

    virtual std::string ToastId() const = 0;

    // Both are kept for the whole run, for each id and screen.
    bool ToastSeen() const;
    bool ToastSuppressed() const;
    void SetToastSuppressed(bool suppress);  // one that is up stays up

    void RequestRefreshUI();  // not while the player is on that screen
    void SetVisible(bool visible);
    void SetFlipped(bool flipped);

    // Overrides call them.
    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

protected:
    bool IsShown() const { return !m_autoDismiss.IsDone(); }
    // None: it should not show. An empty text keeps the one that it has.
    virtual std::optional<std::string> DetermineMessageToShow() = 0;
    virtual ScreenType AssociatedScreen() const = 0;

private:
    void RefreshUI();
    void OnHideAllToasts() { SetVisible(false); }
    static engine::Routine LayOutAfresh(engine::Ref<engine::LayoutGroup> group);
    engine::Routine AutoDismiss();

    engine::Ref<UIText> m_messageText;
    engine::Ref<Tweenable_Base> m_rootTween;
    float m_secondsBeforeAutoDismiss = 4;
    bool m_allowDisplayIfAlreadyOnAssociatedScreen = false;
    std::vector<engine::Ref<engine::RectTransform>> m_flippableTransforms;

    engine::Ref<engine::LayoutGroup> m_childLayoutGroup;
    bool m_pendingUiRefresh = false;
    engine::RoutineHandle m_autoDismiss;
    QM::Listening m_listening;
};

// Base of a toast that points to the screen T. It describes itself with Class<AbstractNotificationToast<>>.
template <class T>
class AbstractNotificationToast : public AbstractNotificationToast<> {
protected:
    ScreenType AssociatedScreen() const final { return &engine::TypeInfo::Of<T>(); }
};
