/*
 * Connects the match, the player's input and the simulation with the HUD, so that they need not
 * know its panels. The constructor registers the presenter in three view slots, and calls arriving
 * there are forwarded to the HUD, its game mode section or its bar manager. Entities are
 * translated on the way into owner, side and team colours. Since the section and individual bars
 * may be absent, calls meant for them are dropped or given a substitute. Hide ends the service by
 * cleaning up the HUD and withdrawing from the slots.
 */
#include "game/battleview/hud/presenter.h"

#include "game/battleview/bars/bar_config.h"
#include "game/battleview/bars/health_bar.h"
#include "game/battleview/hand/general_ability_button.h"
#include "game/battleview/hud/game_mode.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud_parts.h"
#include "game/battleview/notices/messages.h"
#include "game/core/text/text.h"
#include "game/match/players/team_colors.h"
#include "game/ui/text/wording.h"
#include "game/units/stats/unit_stats.h"

namespace {

// The cast is unchecked: the owner of an entity has to be a Player of the game. Null stays null
// for an entity without an owner.
Player* OwnerOf(const LockstepEntity& entity) {
    return static_cast<Player*>(entity.Player());
}

// An entity without an owner is not the local player's, so it is treated like an opponent's.
bool IsOwn(const LockstepEntity& entity) {
    return entity.Player() && entity.Player()->IsLocalPlayer();
}

const TeamColors* ColoursOf(const LockstepEntity& entity) {
    return OwnerOf(entity) ? OwnerOf(entity)->GetTeamColors() : nullptr;
}

}  // namespace

HUDPresenter::HUDPresenter(HUD& hud) : m_hud(hud) {
    MatchView::Set(this);
    PlacementView::Set(this);
    BattlePresentation::Set(this);
}

HUDPresenter::~HUDPresenter() {
    Withdraw();
}

// Each slot is cleared only while it still holds this presenter, so that a newer one is left in
// place. This also allows the two calls, one from Hide and one from the destructor.
void HUDPresenter::Withdraw() {
    if (&MatchView::Get() == this) MatchView::Set(nullptr);
    if (&PlacementView::Get() == this) PlacementView::Set(nullptr);
    if (&BattlePresentation::Get() == this) BattlePresentation::Set(nullptr);
}

// --- The match

void HUDPresenter::Show(HUDState state) {
    m_hud.Show(state);
}

// The match is being unloaded.
void HUDPresenter::Hide() {
    // The section is first hidden instantly, then cleaned up. The presenter withdraws last but
    // lives on until the HUD is destroyed.
    m_hud.Hide();
    m_hud.CleanUp();
    Withdraw();
}

void HUDPresenter::TriggerIntroPhase(HUDIntroPhase phase) {
    m_hud.TriggerIntroPhase(phase);
}

void HUDPresenter::SetFreeCameraFadeSettings(const std::vector<engine::Collider*>& allowed, float maxFade) {
    m_hud.SetFreeCameraFadeSettings(allowed, maxFade);
}

void HUDPresenter::HideWorldSpaceBars() {
    for (const auto& bar : m_hud.HealthBarManager().Bars()) bar->ForceHideBar();
}

void HUDPresenter::InitDeck(PlayerDeck& deck) {
    m_hud.InitDeck(deck);
}

void HUDPresenter::ShowEmote(const std::string& emoteId, EmoteType type, Player& player) {
    m_hud.ShowEmote({emoteId, type}, player);
}

void HUDPresenter::PlayBonusCardSequence(PlayerDeck& deck, const std::string& unitId) {
    // The section arrives with a scene of its own. Until then this call, like the time and result
    // messages below, is dropped and not stored.
    if (HUDGameMode* const mode = m_hud.GameModeHUD()) mode->PlayBonusCardSequence(deck, unitId);
}

void HUDPresenter::OnRiftdoorClaimed(Player& owner) {
    // The announcement waits half a second, whereas the other messages here are queued without
    // delay.
    constexpr float c_delay = 0.5f;
    const bool own = owner.IsLocalPlayer();
    m_hud.Announcements().QueueMessage(QM::Text::Get(own ? "STR_YOU_CONTROL_RIFTDOOR" : "STR_ENEMY_CONTROLS_RIFTDOOR"),
                                       HUDMessages::c_usualDuration, c_delay,
                                       own ? HUDInfoMessageStyle::Positive : HUDInfoMessageStyle::Negative, "", false);
}

// Prefers the crown on the unit's health bar. Without one, the unit's position goes from world to
// screen and from there onto the canvas. If there is no camera either, the screen origin is used,
// which gives the canvas's first corner.
engine::Vec3 HUDPresenter::CrownPositionOf(UnitBase& unit) const {
    const HUDHealthBar* const bar = m_hud.HealthBarManager().HealthBarOf(&unit);
    if (bar && bar->CrownTransform()) return bar->CrownTransform()->Position();
    return m_hud.ScreenPosToHUDWorldPos(BattleCamera() ? BattleCamera()->WorldToScreen(unit.transform().Position())
                                                       : engine::Vec3{});
}

void HUDPresenter::OnTimeRemainingThresholdReached(int seconds) {
    if (HUDGameMode* const mode = m_hud.GameModeHUD()) mode->OnTimeRemainingThresholdReached(seconds);
}

void HUDPresenter::OnExtraTimeReached() {
    if (HUDGameMode* const mode = m_hud.GameModeHUD()) mode->OnExtraTimeReached();
}

void HUDPresenter::OnGameFinished() {
    if (HUDGameMode* const mode = m_hud.GameModeHUD()) mode->OnGameFinished();
}

void HUDPresenter::OnOpponentLeft(Player& opponent) {
    m_hud.Announcements().QueueMessage(Wording("STR_OPPONENT_LEFT", ShortName(opponent.DisplayName())).ForLabel(),
                                       HUDMessages::c_usualDuration, 0, HUDInfoMessageStyle::Positive, "", true);
}

// --- The player's input

HUDState HUDPresenter::CurrentState() const {
    // The phase the section reports, not the one last passed to HUD::Show, so input sees Hidden
    // until the section is there.
    return m_hud.CurrentState();
}

void HUDPresenter::ShowPlacementUnitInfo(const PlayerDeck::CardSlot* card) {
    if (HUDGameMode* const mode = m_hud.GameModeHUD()) mode->ShowPlacementUnitInfo(card);
}

// --- The simulation

void HUDPresenter::ShowBar(LockstepEntity& entity, HUDBarType type) {
    m_hud.HealthBarManager().ShowBar(entity, type);
}

void HUDPresenter::ReleaseBar(LockstepEntity& entity) {
    // A unit may have no bar, for example if it was released before, and then there is nothing to
    // do.
    if (HUDHealthBar* const bar = m_hud.HealthBarManager().HealthBarOf(&entity))
        m_hud.HealthBarManager().ReleaseBar(*bar);
}

void HUDPresenter::TintBar(LockstepEntity& entity, engine::Color fill, engine::Color secondary) {
    HUDHealthBar* const bar = m_hud.HealthBarManager().HealthBarOf(&entity);
    // A bar whose colour is already overridden is left as it is, so a second effect does not paint
    // over the first.
    if (bar && !bar->ColorOverridden()) bar->SetBarTintOverride(fill, secondary);
}

void HUDPresenter::ResetBarTint(LockstepEntity& entity) {
    if (HUDHealthBar* const bar = m_hud.HealthBarManager().HealthBarOf(&entity)) bar->ResetBarFillTint();
}

void HUDPresenter::HideEmotesPicker() {
    m_hud.HideEmotesPicker();
}

void HUDPresenter::ShowGeneralFrozen(LockstepEntity& general, bool frozen) {
    // The simulation names the general, while the HUD wants to know whose side it is on.
    m_hud.OnGeneralFrozenStateChange(frozen, IsOwn(general));
}

void HUDPresenter::WarnOfGeneralAbility(LockstepEntity& general) {
    // The warning is addressed to a player, so a general without an owner triggers none.
    if (Player* const owner = OwnerOf(general)) m_hud.TriggerGeneralAbilityWarning(*owner);
}

void HUDPresenter::ShowAbilityBar(LockstepEntity& general, engine::Asset& config) {
    auto* const barConfig = dynamic_cast<UnitInfoBarConfig*>(&config);
    // The simulation passes the configuration as a plain asset. One of another type shows no bar.
    if (!barConfig) return;
    // This bar is placed by a position and not tied to the entity. The colours may be null, and
    // the stats must be UnitStats, as that cast is unchecked.
    m_hud.HealthBarManager().ShowFakeBar(general.transform().Position(), *barConfig, ColoursOf(general),
                                         static_cast<const UnitStats*>(general.Stats()), IsOwn(general),
                                         HUDBarType::LevelQualityBar);
}

// The vertical scale of the button's material controller, not a size in pixels. No value means
// that the section, the button or its controller is missing, which the caller can tell apart from
// a scale of 0.
std::optional<float> HUDPresenter::AbilityButtonHeight(LockstepEntity& general) {
    const HUDGameMode* const mode = m_hud.GameModeHUD();
    const HUDGeneralAbilityButton* const button = mode ? mode->GetGeneralAbilityButton(IsOwn(general)) : nullptr;
    if (!button || !button->GetButtonMaterialController()) return std::nullopt;
    return button->GetButtonMaterialController()->transform().LocalScale().y;
}

void HUDPresenter::SpawnCombatText(LockstepEntity& entity, engine::Vec3 position, std::string_view text,
                                   HUDCombatTextStyle style, bool isCritical) {
    // The view is copied into a string because the HUD takes ownership of the text. An entity
    // without an owner passes null colours.
    m_hud.SpawnCombatText(position, std::string(text), style, ColoursOf(entity), isCritical);
}
