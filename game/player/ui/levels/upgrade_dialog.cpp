/*
 * Runs the dialog for a card upgrade from the offer to the end of a possible level-up. Setup shows
 * either an offer or a level-up that is already known. A click sends the request, and OnAnswer
 * hands out the card, then closes the dialog or leads through the XP animation to the level-up
 * panel. RequestState decides what is visible and clickable meanwhile. The dialog can end at any
 * of these waits, so the later steps test m_hasEnded, and GiveBack hands out whatever is still
 * owed.
 */
#include "game/player/ui/levels/upgrade_dialog.h"

#include <utility>

#include "game/core/text/text.h"
#include "game/core/utilities/saturated.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/player/model/cards/inventory_provider.h"
#include "game/player/model/for_asker.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/button_handler.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/parts.h"

void UIDialog_UpgradeUnit::Describe(engine::TypeBuilder<UIDialog_UpgradeUnit>& type) {
    using Self = UIDialog_UpgradeUnit;
    type.Class<UIDialog>("UIDialog_UpgradeUnit");
    ENGINE_FIELDS(m_title, m_description, m_xpText, m_closeButton, m_requestInProgressPanel, m_clickthroughBlocker,
                  m_viewingPanel, m_viewingPanelAlphaDuringPurchase, m_levelUpPanel, m_upgradeStats, m_upgradeButton,
                  m_cardArt, m_panelTransition);
    type.Operation("OnUpgradeClicked", &Self::OnUpgradeClicked);
}

void UIDialog_UpgradeUnit::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    ShowPart(m_clickthroughBlocker, false);
    // A definition of another kind gets the base setup and nothing more.
    const auto* const upgrade = dynamic_cast<const DialogDefinition_UpgradeUnit*>(&definition);
    if (!upgrade) return;
    m_levelUpInfo = upgrade->LevelUpInfo();
    // Here the level-up comes with the definition, so there is no CardUpgrade to give out and the
    // panel appears without a transition.
    if (m_levelUpInfo) return ShowLevelUpPanel(true);
    if (upgrade->UnitDefinition()) ShowOffer(*upgrade);
}

void UIDialog_UpgradeUnit::ShowOffer(const DialogDefinition_UpgradeUnit& offer) {
    const UnitDefinition& unit = *offer.UnitDefinition();
    m_unitId = unit.UnitId();
    m_upgradeMethod = offer.UpgradeMethod();
    m_upgradeStats->SetCurrentUnit(&unit, offer.UnitContainerFrontend(), m_upgradeMethod);
    sceneObject().SetActive(true);

    const PlayerData::InventoryItem card = PlayerManager::Player().GetUnitOrDefault(m_unitId);
    // Kept for the request, which names the level whose price the player saw even if the card has
    // changed since.
    m_offeredFromLevel = card.level;
    const UnitUpgradeSettings& prices = UnitUpgradeSettings::Current();
    if (m_upgradeMethod == UpgradeMethod::Level) {
        PopulateText(m_title, QM::Text::GetFormatted("STR_UNITDETAILS_UPGRADE_LEVEL", unit.UnitName()));
        // The description is that of the level to be bought: a card at level 4 is described at 5.
        PopulateText(m_description, unit.GetLevelAndQualityDescription(QM::SaturatedSum(card.level, 1)));
        m_upgradeButton->SetTextManual(
            QM::Text::GetFormatted("STR_UNITDETAILS_UPGRADE_WITH_COST", prices.GetLevelUpgradeCurrencyCost(card),
                                   CurrencyAssets::GetInlineSprite(CurrencyType::softCurrency)));
    }
    PopulateText(m_xpText,
                 QM::Text::GetFormatted("STR_PLAYER_PROFILE_LEVEL_PROGRESS", prices.GetLevelUpgradeCardXPReward(card)));
    auto* const art =
        UnitMetaDataIndex::Instance() ? UnitMetaDataIndex::Instance()->GetUnitMetaData(m_unitId) : nullptr;
    PopulateOptionalImage(m_cardArt, art ? art->GetCardSprite() : nullptr);
    SetUIState(RequestState::Viewing);
}

void UIDialog_UpgradeUnit::SetUIState(RequestState state) {
    m_state = state;
    const bool isViewing = state == RequestState::Viewing, isWaiting = state == RequestState::Waiting;
    // While waiting, the offer stays visible but dimmed, by default to 0.4. In AnimatingXP its
    // alpha is 0 though the part is still on; LevelUp switches it off altogether.
    m_viewingPanel->SetAlpha(isViewing ? 1 : isWaiting ? m_viewingPanelAlphaDuringPurchase : 0);
    m_viewingPanel->SetInteractable(isViewing);
    m_upgradeButton->SetInteractable(isViewing);
    ShowPart(m_closeButton, isViewing);
    ShowPart(m_viewingPanel, state != RequestState::LevelUp);
    ShowPart(m_requestInProgressPanel, isWaiting);
    // Switching the panel on makes it read its LevelUpInfo, so that has to be set before the state
    // becomes LevelUp.
    ShowPart(m_levelUpPanel, state == RequestState::LevelUp);
}

// --- The upgrade

void UIDialog_UpgradeUnit::OnUpgradeClicked() {
    // A second click finds the state at Waiting and sends no second request.
    if (m_state != RequestState::Viewing || m_hasEnded) return;
    SetUIState(RequestState::Waiting);
    const PlayerDataPtr player = PlayerManager::Instance()->PlayerData();
    const UpgradeMethod method = m_upgradeMethod;
    // The card is looked up again, as the inventory may have changed since the offer was drawn.
    if (!player->IsUnitOwned(m_unitId) || !player->GetUnitOrDefault(m_unitId).UpgradeAvailable(method)) {
        UIDialogManager::Instance()->EnqueueGeneralDialog(
            false, "STR_ERROR", "STR_USER_ERROR_LEVEL_PROGRESS_TOO_LOW_SUBTITLE",
            "STR_USER_ERROR_LEVEL_PROGRESS_TOO_LOW_BODY", "STR_OK", false);
        // Closing this way keeps OnUpgradeDialogClosed back, so the opener hears just
        // OnUpgradeComplete.
        CloseInternally();
        return Messaging::Dispatch(Messages::OnUpgradeComplete, method);
    }
    // The method is copied and the dialog held by a Ref, because the answer can come after the
    // window has gone.
    const auto onAnswer = [dialog = engine::Ref(this), method](const PlayerDataPtr& asker,
                                                               const services::BackendAnswer& answer) {
        const std::shared_ptr<CardUpgrade> upgrade = asker ? CardUpgrade::Read(answer, *asker) : nullptr;
        if (asker && !upgrade) {  // it may have happened all the same
            PlayerInventoryProvider::FetchAgain();
            GameServerBackend::Instance()->RefreshPlayerDetails();
        }
        OnAnswer(dialog, method, upgrade);
    };
    GSRequestTracker::Send(Player_UpgradeUnitRequest(method, m_unitId, m_offeredFromLevel), ForAsker(onAnswer));
}

void UIDialog_UpgradeUnit::OnAnswer(engine::Ref<UIDialog_UpgradeUnit> dialog, UpgradeMethod method,
                                    const std::shared_ptr<CardUpgrade>& upgrade) {
    // Asked anew before each use: GiveCard and the messages run other code, which may end the
    // dialog in between.
    const auto isOpen = [&dialog] { return dialog && !dialog->m_hasEnded; };
    if (upgrade) {
        // Set before any closing, since OnDismiss reads it to decide on the upgrade animation.
        if (isOpen()) dialog->m_didUpgrade = true;
        upgrade->GiveCard();
        Messaging::Dispatch(Messages::OnFENotificationCountChange, "DeckScreen");
        Messaging::Dispatch(Messages::OnUpgradeProcessed);
    }
    // An open dialog celebrates a level-up itself, and its opener hears of the end through
    // GiveBack. If the dialog has ended, the level-up gets no celebration: everything left is
    // given at once below and OnUpgradeComplete follows.
    if (upgrade && upgrade->LevelUp() && isOpen()) return dialog->BeginLevelUp(upgrade);
    if (isOpen()) dialog->CloseInternally();
    if (upgrade && !upgrade->LevelUp()) return FinishWithoutLevelUp(method, upgrade);
    if (upgrade) upgrade->GiveTheRest();
    Messaging::Dispatch(Messages::OnUpgradeComplete, method);
}

void UIDialog_UpgradeUnit::FinishWithoutLevelUp(UpgradeMethod method, const std::shared_ptr<CardUpgrade>& upgrade) {
    upgrade->GiveBalancesAndLevel();
    // Both callbacks hold copies and no dialog, so they still work when the window has closed.
    const auto giveXP = [upgrade] { upgrade->GiveXP(); };
    const auto complete = [method] { Messaging::Dispatch(Messages::OnUpgradeComplete, method); };
    if (upgrade->IsOfLevel()) return CardUpgrade::ConveyXP(giveXP, complete);
    giveXP();
    complete();
}

// --- A level-up

void UIDialog_UpgradeUnit::BeginLevelUp(std::shared_ptr<CardUpgrade> upgrade) {
    m_upgrade = std::move(upgrade);
    m_levelUpInfo = m_upgrade->LevelUp();
    ShowPart(m_panelTransition, false);
    ButtonHandler::DisallowAllButtons();
    // Remembers that the block on the buttons is ours, so that whichever comes first,
    // LeadToLevelUp or GiveBack, lifts it once.
    m_disallowsButtons = true;
    StepAside(true);
    CardUpgrade::ConveyXP(
        [self = engine::Ref(this)] {
            // If the dialog ended while the XP was on its way, GiveBack has already given the rest
            // and there is nothing to lead to.
            if (self && !self->m_hasEnded) self->StartRoutine(self->LeadToLevelUp());
        },
        {});
}

engine::Routine UIDialog_UpgradeUnit::LeadToLevelUp() {
    if (std::exchange(m_disallowsButtons, false)) ButtonHandler::ClearLimitations();
    // The XP is given before the counter is asked, so that a count it sets off is waited for.
    // Where nothing counts, the routine goes straight on to the panel.
    m_upgrade->GiveXP();
    if (PlayerXpCounter::Get().IsCounting()) {
        SetUIState(RequestState::AnimatingXP);
        co_await engine::Until([] { return !PlayerXpCounter::Get().IsCounting(); });
    }
    // The dialog may have ended during the wait, and then the panel must not appear.
    if (m_hasEnded) co_return;
    StepAside(false);
    // This has to precede the panel, which takes its tower figures from the player's current
    // level.
    m_upgrade->GiveBalancesAndLevel();
    ShowLevelUpPanel(false);
}

void UIDialog_UpgradeUnit::ShowLevelUpPanel(bool instant) {
    m_levelUpPanel->SetLevelUpInfo(m_levelUpInfo);
    if (instant) {
        RevealLevelUp(true);
    } else {
        StartRoutine(RevealLevelUpAfterPause());
    }
    // Going from 7 to 8 sends the message; an info whose two levels are equal shows the panel
    // without it.
    if (m_levelUpInfo->newLevel > m_levelUpInfo->previousLevel) Messaging::Dispatch(Messages::OnPlayerLeveledUp);
}

// The window needn't be played out first: it went when the XP set off.
engine::Routine UIDialog_UpgradeUnit::RevealLevelUpAfterPause() {
    constexpr float c_pause = 0.3f;  // seconds
    co_await engine::Seconds{c_pause};
    if (!m_hasEnded) RevealLevelUp(false);
}

void UIDialog_UpgradeUnit::RevealLevelUp(bool instant) {
    ShowPart(m_panelTransition, true);
    SetUIState(RequestState::LevelUp);
    if (!instant) m_panelTransition->Reset();
    m_panelTransition->PlayOrSkip(true, instant);
}

// So that the player sees the XP arrive, and can't touch what lies behind meanwhile.
void UIDialog_UpgradeUnit::StepAside(bool aside) {
    // Acts on a change alone, so OnDismiss may call it with false even if the dialog never stepped
    // aside.
    if (std::exchange(m_isAside, aside) == aside) return;
    ShowPart(m_clickthroughBlocker, aside);
    if (DialogDisplayer::IsLoaded()) DialogDisplayer::Instance()->ToggleBackgroundVisisble(!aside);
}

// --- The end

void UIDialog_UpgradeUnit::CloseInternally() {
    // Set first, because closing can lead to GiveBack, which reads it.
    m_dialogClosedInternally = true;
    OnCloseClicked(CloseType::CloseNow);
}

void UIDialog_UpgradeUnit::OnDismiss() {
    UIDialog::OnDismiss();
    // Needed when the dialog is dismissed while the XP is still arriving, or the blocker would
    // stay up and the background hidden.
    StepAside(false);
    if (m_didUpgrade) Messaging::Dispatch(Messages::OnPlayUpgradeAnimation, m_upgradeMethod);
    // An upgrade goes on without its window, and could be bought twice: "OnUpgradeComplete" comes with its answer.
    const bool isUnanswered = m_state == RequestState::Waiting && !m_didUpgrade;
    GiveBack(!isUnanswered);
}

void UIDialog_UpgradeUnit::OnDestroyed() {
    // Covers a dialog destroyed without being dismissed. After OnDismiss this call does nothing.
    GiveBack(true);
    UIDialog::OnDestroyed();
}

// However the dialog ends.
void UIDialog_UpgradeUnit::GiveBack(bool tells) {
    if (std::exchange(m_hasEnded, true)) return;
    if (std::exchange(m_disallowsButtons, false)) ButtonHandler::ClearLimitations();
    // Only the level-up path sets m_upgrade; the other paths give everything out in OnAnswer.
    if (m_upgrade) m_upgrade->GiveTheRest();
    if (m_levelUpInfo) {
        // The panel may not have been shown yet, or not have reached its payment. If it has paid,
        // the call is relied on to do nothing more.
        m_levelUpInfo->AwardCurrencyIfNotYetAwarded();
        m_levelUpInfo->SendAttributionAnalyticsIfNotYetSent();
    }
    if (tells && !m_dialogClosedInternally) Messaging::Dispatch(Messages::OnUpgradeDialogClosed, m_upgradeMethod);
}
