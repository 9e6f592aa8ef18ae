#pragma once

#include <string>

#include "engine/canvas/text_label.h"
#include "game/core/services/singleton.h"
#include "game/ui/overlays/simple_canvas_fader.h"
#include "game/ui/tweens/tweener_group.h"

// Tells the player that a download found no room. It goes by itself once there is some.
class AssetBundlePopupErrorOverlay : public QM::SceneSingleton<AssetBundlePopupErrorOverlay> {
public:
    static void Describe(engine::TypeBuilder<AssetBundlePopupErrorOverlay>& type);

    // Both do nothing while it moves; while it is shown, the first message stays.
    void Show(bool preLocalized, const std::string& titleText, const std::string& bodyText);
    void Hide();
    bool IsShown() const { return m_isShown; }

    void OnCreated() override { OnAwake(this); }
    void OnUpdate() override;

private:
    enum class TweeningState { None, TweeningIn, TweeningOut };
    static constexpr float c_timeToShowFor = 3;  // seconds between two looks at the storage

    engine::Ref<engine::SceneObject> m_content;
    engine::Ref<engine::TextLabel> m_title;
    engine::Ref<engine::TextLabel> m_body;
    engine::Ref<SimpleCanvasFader> m_fader;
    engine::Ref<TweenerGroup> m_tweenerGroup;

    float m_timeShownFor = 0;
    TweeningState m_tweeningState = TweeningState::None;
    bool m_isShown = false;
};
