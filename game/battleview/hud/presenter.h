/*
 * Gathers everything outside code may ask of one HUD behind three interfaces. The overrides are
 * private, so callers go through MatchView, PlacementView or BattlePresentation, and holding the
 * concrete type gives them nothing but construction and destruction. Bars, warnings and combat
 * text are addressed by LockstepEntity, so the simulation needs no knowledge of the widgets.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/content/content.h"
#include "engine/shown/bodies/collider.h"
#include "game/match/placement/view.h"
#include "game/match/players/player.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/entities/entity.h"
#include "game/sim/host/battle_presentation.h"
#include "game/units/kinds/unit_base.h"

// A forward declaration is enough for a reference member and keeps the HUD's own header out of
// everything that includes this one.
class HUD;

// The HUD as the match, the player's input and the simulation know it. It is handed in for as long as it lives.
class HUDPresenter final : public MatchView, public PlacementView, public BattlePresentation {
public:
    explicit HUDPresenter(HUD& hud);
    ~HUDPresenter() override;

private:
    void Show(HUDState state) override;
    void Hide() override;
    void TriggerIntroPhase(HUDIntroPhase phase) override;
    void SetFreeCameraFadeSettings(const std::vector<engine::Collider*>& allowed, float maxFade) override;
    void HideWorldSpaceBars() override;
    void InitDeck(PlayerDeck& deck) override;
    void ShowEmote(const std::string& emoteId, EmoteType type, Player& player) override;
    void PlayBonusCardSequence(PlayerDeck& deck, const std::string& unitId) override;
    void OnRiftdoorClaimed(Player& owner) override;
    engine::Vec3 CrownPositionOf(UnitBase& unit) const override;
    void OnTimeRemainingThresholdReached(int seconds) override;
    void OnExtraTimeReached() override;
    void OnOpponentLeft(Player& opponent) override;
    void OnGameFinished() override;

    HUDState CurrentState() const override;
    void ShowPlacementUnitInfo(const PlayerDeck::CardSlot* card) override;

    void ShowBar(LockstepEntity& entity, HUDBarType type) override;
    void ReleaseBar(LockstepEntity& entity) override;
    void TintBar(LockstepEntity& entity, engine::Color fill, engine::Color secondary) override;
    void ResetBarTint(LockstepEntity& entity) override;
    void HideEmotesPicker() override;
    void ShowGeneralFrozen(LockstepEntity& general, bool frozen) override;
    void WarnOfGeneralAbility(LockstepEntity& general) override;
    void ShowAbilityBar(LockstepEntity& general, engine::Asset& config) override;
    // An empty result differs from a height of 0, so test it before using the value.
    std::optional<float> AbilityButtonHeight(LockstepEntity& general) override;
    // The text is a view into the caller's string: whatever has to outlast the call needs a copy.
    void SpawnCombatText(LockstepEntity& entity, engine::Vec3 position, std::string_view text, HUDCombatTextStyle style,
                         bool isCritical) override;

    // Belongs to none of the three interfaces, and being private it can be called from this class
    // alone.
    void Withdraw();

    // The HUD has to outlive the presenter. A reference can't be pointed elsewhere, so a presenter
    // stays with one HUD.
    HUD& m_hud;
};
