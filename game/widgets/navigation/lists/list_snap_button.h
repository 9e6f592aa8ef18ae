#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/sprite.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/event.h"
#include "engine/types/type_info.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/display/bars/notification_counter.h"

// Leads to one section of a list, and is lit while that is in view. Sections have their pivot at their top left.
class ListSnapButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ListSnapButton>& type);

    using ClickCallback = std::function<void(engine::Vec2 contentPosition)>;

    // An empty label or id, and no icon, leave what it has. Without a list it can't be selected.
    void Init(const std::string& label, engine::Ref<engine::Sprite> icon) { Init(label, {}, icon, {}, {}, {}); }
    virtual void Init(const std::string& label, const std::string& sectionId, engine::Ref<engine::Sprite> icon,
                      engine::Ref<engine::ScrollView> scrollView, engine::Ref<engine::RectTransform> targetContent,
                      ClickCallback onClickCallback);
    void RebindToList(engine::Ref<engine::ScrollView> scrollView, engine::Ref<engine::RectTransform> targetContent,
                      ClickCallback onClickCallback) {
        Init({}, {}, {}, scrollView, targetContent, std::move(onClickCallback));
    }

    void SetHighlighted(bool highlighted);  // the one before goes dark
    static void Clear();                    // forgets which are lit

    const std::string& GetSnapSectionId() const { return m_sectionId; }
    UINotificationCounter* SnapButtonUINotification() const { return m_notificationCounter.Get(); }
    bool IsSelectable() const { return static_cast<bool>(m_scrollContainer); }

    // Where in the view the line lies that chooses the section, for a place in the list; both from 0 to 1. It reaches
    // either edge at the list's ends, so that the first and the last section can be lit.
    static float GetFocusPoint(float normScrollPos);

    void OnEnabled() override { HighlightIfInView(); }
    void OnStarted() override { StartDark(); }
    void OnDestroyed() override { StopListening(); }

private:
    void Listen();
    void StopListening();
    void OnClick();
    void StartDark();
    void HighlightIfInView();
    bool IsInFocus(engine::Axis axis) const;

    engine::Ref<UIText> m_label;
    engine::Ref<engine::Image> m_iconImage;
    std::string m_audioOnClicked;
    engine::Ref<engine::SceneObject> m_enableWhenSelected, m_enableWhenUnselected, m_enableWhenNotSelectable;

    std::string m_sectionId;
    engine::Ref<engine::ScrollView> m_scrollContainer;
    engine::Ref<engine::RectTransform> m_targetContent;
    ClickCallback m_onClickCallback;
    engine::Ref<UINotificationCounter> m_notificationCounter;
    engine::Event<engine::Vec2>::Token m_scrollListener = 0;
    bool m_hearsClicks = false;
};
