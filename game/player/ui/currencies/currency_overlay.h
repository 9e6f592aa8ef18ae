#pragma once

#include <vector>

#include "game/core/messages/listening.h"
#include "game/meta/chests/opening/chest_messages.h"
#include "game/ui/overlays/base_overlay.h"

// The balances and the options button, over the top of the menus.
class CurrencyOverlay : public BaseOverlay {
public:
    static void Describe(engine::TypeBuilder<CurrencyOverlay>& type);

    void OnOptionsClicked();

    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    static bool AreOptionsInReach();  // from the current screen
    void OnPlayerDataRefreshed();

    engine::Ref<engine::SceneObject> m_panelRoot;
    engine::Ref<engine::SceneObject> m_optionsButton;
    QM::Listening m_listening;
};

// Hides the buttons that buy currency while a dialog is up or a chest opens, and switches them off until it is left.
class CurrencyOverlayButtonDisabler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CurrencyOverlayButtonDisabler>& type);

    void OnCreated() override;
    void OnUpdate() override;

private:
    void OnGachaSequenceStarted(const Gacha3DOpeningSetup* /*chest*/) { m_inGachaSequence = true; }
    void OnGachaSequenceEnded() { m_inGachaSequence = false; }

    std::vector<engine::Ref<engine::SceneObject>> m_currencyButtons;
    bool m_inGachaSequence = false;
};
