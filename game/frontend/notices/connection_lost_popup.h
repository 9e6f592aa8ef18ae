#pragma once

#include <string>

#include "engine/objects/scene_object.h"
#include "game/core/services/singleton.h"
#include "game/ui/overlays/simple_canvas_fader.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener_group.h"
#include "game/ui/ui_surroundings.h"

// Covers everything while the server can't be reached. It comes with the dialogs. While it moves in or out it takes no
// orders: the caller tries again.
class ConnectionLostPopup : public QM::SceneSingleton<ConnectionLostPopup>, public UIConnectionLostPopup {
public:
    static void Describe(engine::TypeBuilder<ConnectionLostPopup>& type);

    enum class TweeningState { None, TweeningIn, TweeningOut };

    void Show(bool preLocalized, const std::string& titleText, const std::string& bodyText) override;
    void Hide() override;
    bool IsShown() const override { return m_isShown; }
    bool IsTweeningIn() const { return m_tweeningState == TweeningState::TweeningIn; }
    bool IsTweeningOut() const override { return m_tweeningState == TweeningState::TweeningOut; }

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    engine::Ref<engine::SceneObject> m_content;
    engine::Ref<UIText> m_title, m_body;
    engine::Ref<SimpleCanvasFader> m_fader;
    engine::Ref<TweenerGroup> m_tweenerGroup;

    TweeningState m_tweeningState = TweeningState::None;
    bool m_isShown = false;
};
