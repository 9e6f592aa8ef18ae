/*
 * Declares the toolbar's clock, which remembers the second and the alert state it last showed, so
 * that an update can tell a change from a repeat.
 */
#pragma once

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"

// The match's clock, in minutes and seconds.
class HUDTimer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDTimer>& type);

    void Init();

    void OnUpdate() override;

private:
    void SetAlert(bool alert);

    engine::Ref<engine::TextLabel> m_timerText;
    engine::Ref<engine::Image> m_burgerIcon;
    engine::Ref<engine::Image> m_backgroundImage;
    engine::Ref<engine::Sprite> m_normalBgSprite;
    engine::Ref<engine::Sprite> m_alertBgSprite;
    engine::Color m_timeRunningOutColor;

    bool m_alert = false;
    // -1 stands for nothing shown yet; shown values are 0 or more.
    int m_displayedtime = -1;
};
