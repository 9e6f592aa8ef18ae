#pragma once

#include <string>

#include "engine/canvas/canvas_group.h"
#include "game/core/data/data_object.h"
#include "game/core/messages/listening.h"
#include "game/ui/dialogs/dialog_instance.h"
#include "game/ui/input/buttons/slide_toggle.h"
#include "game/ui/panels/panel.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/text/ui_text.h"

// The player's name and id, and the switches of this device. Each acts at once and is stored.
class OptionsMenuScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<OptionsMenuScreen>& type);

    enum class State { Normal, ShowingPromoCodeOverlay };

    void Trigger_ToggleMusic();
    void Trigger_ToggleSFX();
    void Trigger_ToggleBatterySaver();
    void Trigger_ToggleGeneralAbilityCamera();
    void Trigger_IncGraphicsQuality() { StepGraphicsQuality(1); }
    void Trigger_DecGraphicsQuality() { StepGraphicsQuality(-1); }

    void OnDisplayNameChanged(const std::string& newName);
    void CopyPlayerID();
    void OnLogOutClicked();

    void RequestShowPromoCodePanel();
    void RequestHidePromoCodePanel();
    void OpenCreditsScreen();
    void Trigger_WhatsNew();

    void OnLoaded(ScreenManager& screenManager) override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void Process(float /*timeStep*/) override { RefreshLogOutButtons(); }
    void GoBack() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static void OnLogOutConfirmation(const DialogChoice& choice);
    void OnAccountDetailsUpdated(const QM::QMDataObjectPtr& /*details*/) { RefreshPlayer(); }
    void StepGraphicsQuality(int steps);
    void HidePromoCodePanelAtOnce();

    void RefreshDisplay();
    void RefreshPlayer();
    void RefreshLogOutButtons();
    void RefreshAudio();
    void RefreshGraphics();
    void RefreshGeneralAbilityCamera();

    engine::Ref<UISlideToggle> m_musicToggle, m_sfxToggle;
    engine::Ref<UIText> m_playerID_UIText;
    engine::Ref<UISlideToggle> m_batterySaverToggle;
    engine::Ref<engine::SceneObject> m_batterySaverTogglePanel;
    engine::Ref<UIText> m_batterySaverInfoText;
    engine::Ref<engine::SceneObject> m_graphicsQualityPanel;
    engine::Ref<UIText> m_graphicsQualityInfoText;
    engine::Ref<UIPanel> m_promoCodePanel;                   // optional
    engine::Ref<engine::SceneObject> m_promoCodeButtonRoot;  // optional
    engine::Ref<UISlideToggle> m_generalAbilityCameraToggle;
    engine::Ref<UIText> m_generalAbilityCameraInfoText;
    engine::Ref<engine::SceneObject> m_logoutFacebookButton, m_logoutNativeButton, m_logoutBothButton;
    engine::Ref<engine::CanvasGroup> m_logoutFacebookCanvasGroup, m_logoutNativeCanvasGroup;
    engine::Ref<engine::SceneObject> m_regionalStoreButton, m_whatsNewButton;

    std::string m_playerName;
    std::string m_playerID;
    bool m_copyID = false;
    State m_State = State::Normal;
    engine::Color m_fontColor;  // of the id, until it is copied
    QM::Listening m_listening;
};
