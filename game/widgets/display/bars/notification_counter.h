#pragma once

#include <optional>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"
#include "game/ui/text/ui_text.h"

// The badge on a button or tab: a number or a small picture, shown while there is something to count.
class UINotificationCounter : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UINotificationCounter>& type);

    static constexpr int c_maxValue = 9;  // from here on "9+"

    struct NotificationDisplay {
        int count = 0;
        std::optional<engine::Color> backgroundColor{};
        engine::Ref<engine::Sprite> optionalSprite{};  // in place of the number
    };

    void SetNotificationCounterDisplay(int count) { SetNotificationCounterDisplay(NotificationDisplay{count}); }
    void SetNotificationCounterDisplay(std::optional<NotificationDisplay> display);
    void SetCounterVisible(bool visible);

    void OnCreated() override { Refresh(); }

private:
    void FindParts();
    void Refresh();

    engine::Ref<engine::SceneObject> m_notificationParent;

    engine::Ref<UIText> m_notificationText;
    engine::Ref<engine::Image> m_notificationBackground;
    engine::Ref<engine::Image> m_notificationSprite;
    std::optional<engine::Color> m_defaultBackgroundColor;  // known with the parts
    std::optional<NotificationDisplay> m_activeDisplay;
    bool m_isVisible = true;
};
