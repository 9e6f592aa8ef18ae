/*
 * Keeps the menu's currency bar in step with the rest of the game. The overlay shows its panel by
 * the sign-in state whenever player data is refreshed, and on each update it works out anew
 * whether the options button may be used. The disabler does the same for a list of buttons, from a
 * flag that the chest messages set and clear and from the state of the dialogs and the comet. Both
 * switch buttons through one helper.
 */
#include "game/player/ui/currencies/currency_overlay.h"

#include "game/core/services/tutorial_progress.h"
#include "game/meta/chests/opening/opening_comet.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_messages.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/parts.h"

namespace {

// A button that does nothing looks so.
void SwitchOverlayButton(const engine::Ref<engine::SceneObject>& button, bool on) {
    // A missing button, or one without a StyledButton, is passed over.
    auto* const face = button ? button->GetComponent<StyledButton>() : nullptr;
    // This runs on every update, so the button is touched only when its state really changes.
    if (face && face->Interactable() != on) face->SetInteractable(on);
}

}  // namespace

void CurrencyOverlay::Describe(engine::TypeBuilder<CurrencyOverlay>& type) {
    type.Class<BaseOverlay>("CurrencyOverlay");
    ENGINE_FIELDS(m_panelRoot, m_optionsButton);
    type.Operation("OnOptionsClicked", &CurrencyOverlay::OnOptionsClicked);
}

void CurrencyOverlay::OnEnabled() {
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &CurrencyOverlay::OnPlayerDataRefreshed);
}

void CurrencyOverlay::OnDisabled() {
    m_listening.Stop();
}

void CurrencyOverlay::OnPlayerDataRefreshed() {
    ShowPart(m_panelRoot, GameServerBackend::IsSignedIn());
}

void CurrencyOverlay::OnUpdate() {
    BaseOverlay::OnUpdate();
    // Asked on every update, because the current screen and the tutorial can change without a
    // message that this class listens to.
    SwitchOverlayButton(m_optionsButton, AreOptionsInReach());
}

bool CurrencyOverlay::AreOptionsInReach() {
    const BaseScreen* const screen =
        ScreenManager::IsInstanceCreated() ? ScreenManager::Instance()->CurrentScreen() : nullptr;
    const std::string_view shown = screen ? screen->Type().ShortName() : "";
    return TutorialProgress::Get().IsLastSetComplete() && shown != "CometScreen" && shown != "TierProgressionScreen";
}

void CurrencyOverlay::OnOptionsClicked() {
    const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
    const ScreenType options = engine::TypeRegistry::Find("OptionsMenuScreen");
    // All conditions come before TweenOut, so the overlay does not leave unless the options screen
    // can be asked for. The reach is checked again because the button shows the state of the last
    // update, and a dialog does not switch it off.
    if (!screens || !options || UIDialogManager::Instance()->IsDialogActive() || !AreOptionsInReach()) return;
    TweenOut("CurrencyOverlay", true);
    screens->Show(options);
}

void CurrencyOverlayButtonDisabler::Describe(engine::TypeBuilder<CurrencyOverlayButtonDisabler>& type) {
    type.Class<engine::Component>("CurrencyOverlayButtonDisabler");
    ENGINE_FIELDS(m_currencyButtons);
}

void CurrencyOverlayButtonDisabler::OnCreated() {
    using Self = CurrencyOverlayButtonDisabler;
    Messaging::AddListener(Messages::OnGachaSequenceStarted, this, &Self::OnGachaSequenceStarted);
    Messaging::AddListener(Messages::OnGachaSequenceEnded, this, &Self::OnGachaSequenceEnded);
}

void CurrencyOverlayButtonDisabler::OnUpdate() {
    const bool shown = !m_inGachaSequence && !UIDialogManager::Instance()->IsDialogActive();
    for (const engine::Ref<engine::SceneObject>& button : m_currencyButtons) {
        ShowPart(button, shown);
        // Apart from being hidden, a button that is still shown cannot be pressed while the comet
        // opens.
        SwitchOverlayButton(button, !OpeningComet::IsOpeningComet());
    }
}
