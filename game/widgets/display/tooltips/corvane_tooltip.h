#pragma once

#include <functional>
#include <span>
#include <string>

#include "engine/base/math.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/sprite.h"
#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "engine/shown/views/camera.h"
#include "engine/types/type_info.h"
#include "game/core/services/singleton.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweenable.h"
#include "game/widgets/display/tooltips/tooltip_target.h"

// The game's general tooltip: a title, perhaps a description, an icon and a button, beside whatever it explains. The
// next tap closes it, and so does any change around it. There is one for the whole run; it comes with the dialogs.
class CorvaneTooltip : public QM::SceneSingleton<CorvaneTooltip> {
public:
    static void Describe(engine::TypeBuilder<CorvaneTooltip>& type);

    enum class TooltipPlacement { Left, Right, Top, Bottom };
    using Callback = std::function<void()>;

    // Dropped while it closes, and when it shows the same already. No target: where it lies itself.
    void ShowStandardMode(const std::string& title, const std::string& description, engine::Ref<engine::Sprite> icon,
                          engine::RectTransform* target, Callback onDismissedCallback = {}, bool preLocalised = false);
    void ShowExtendedMode(const std::string& title, const std::string& description, engine::Ref<engine::Sprite> icon,
                          engine::RectTransform* target, const std::string& actionButtonText,
                          Callback onActionButtonClickedCallback, Callback onDismissedCallback = {},
                          bool preLocalised = false);
    void OnActionButtonClicked();
    bool IsVisible() const { return m_isVisible; }

    // --- Where the middle of a tooltip goes, in the world: on the first side on which it fits the screen, else pushed
    // into the screen on the preferred or the last side.
    static engine::Vec2 CalculateBestPosition(const engine::Rect& target, const engine::Rect& tooltip,
                                              const engine::Camera& uiCamera, TooltipPlacement preferredPlacement,
                                              TooltipPlacement fallbackPlacement);
    static engine::Vec2 CalculateBestPosition(const engine::Rect& target, const engine::Rect& tooltip,
                                              const engine::Camera& uiCamera, TooltipPlacement& chosenPlacement,
                                              TooltipPlacement preferredPlacement,
                                              std::span<const TooltipPlacement> fallbackPlacements);
    static void PlaceOnCanvas(engine::Transform& placed, engine::Vec2 worldPosition);

    static engine::Rect GetScreenRect() { return GetScreenRectWithPixelMargin({}); }
    static engine::Rect GetScreenRectWithPixelMargin(engine::Vec2 pixelMargin);
    static engine::Rect GetScreenRectWithPercentMargin(engine::Vec2 percentMargin);

    void OnCreated() override;
    void OnUpdate() override;

private:
    void Show(std::string title, std::string description, engine::Ref<engine::Sprite> icon,
              engine::RectTransform* target, Callback onDismissed, bool preLocalised);
    bool AlreadyShows(const std::string& title, const std::string& description,
                      const engine::Ref<engine::Sprite>& icon) const;
    void Fill(const std::string& title, const std::string& description, engine::Ref<engine::Sprite> icon);
    void Close();

    engine::Ref<Tweenable_Base> m_rootTween;  // its object is what is placed and seen
    engine::Ref<UIText> m_titleText, m_descriptionText, m_titleOnlyText;
    engine::Ref<engine::Image> m_iconImage;
    engine::Ref<engine::SceneObject> m_normalMode, m_extendedMode;
    engine::Ref<UIText> m_extendedModeButtonText;
    std::string m_audioOnShow = "UI_Dialog_Show";
    std::string m_audioOnDismiss = "UI_Dialog_Dismiss";

    TooltipTarget m_target;
    Callback m_onDismissedCallback;
    Callback m_onActionButtonClickedCallback;
    bool m_isVisible = false;
    bool m_wasTouching = false;
};
