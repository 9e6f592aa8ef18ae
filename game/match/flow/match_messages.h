#pragma once

#include "game/core/messages/application_messages.h"
#include "game/match/flow/quit_type.h"
#include "game/match/players/player_deck.h"
#include "game/sim/entities/entity_faction.h"
#include "game/units/kinds/general_unit.h"

// What a match tells everybody.
namespace Messages {

inline constexpr QM::Message<> OnPrepareGameComplete{"OnPrepareGameComplete"};
inline constexpr QM::Message<> OnMatchStart{"OnMatchStart"};
inline constexpr QM::Message<> OnGameplayStart{"OnGameplayStart"};
inline constexpr QM::Message<> OnMatchConfigChanged{"OnMatchConfigChanged"};
inline constexpr QM::Message<QuitType> OnQuitMatch{"OnQuitMatch"};  // once a match
inline constexpr QM::Message<Player*> OnPerfectMatchWin{"OnPerfectMatchWin"};
inline constexpr QM::Message<Player*> OnTimeLimitMatchWin{"OnTimeLimitMatchWin"};

// From the tutorial.
inline constexpr QM::Message<std::string> OnTutorialDrivenEvent{"OnTutorialDrivenEvent"};
inline constexpr QM::Message<std::string> OnSetPauseOnFinishingGame{"OnSetPauseOnFinishingGame"};  // "True", "False"

inline constexpr QM::Message<Player*> OnMatchEnded{"OnMatchEnded"};  // the winner; none for a draw
inline constexpr QM::Message<> OnOvertimeReached{"OnOvertimeReached"};
inline constexpr QM::Message<bool> OnResourceCountChange{"OnResourceCountChange"};  // as the HUD shows it; is it full?
inline constexpr QM::Message<> OnExtraPowerGranted{"OnExtraPowerGranted"};
inline constexpr QM::Message<> OnRequestExtraPower{"OnRequestExtraPower"};
// Whose side scored, its new points, and the general or tower that was damaged.
inline constexpr QM::Message<EntityFaction, int, LockstepEntityReference*> OnScoreChanged{"OnScoreChanged"};

inline constexpr QM::Message<PlayerDeck::CardSlot*> OnCardSlotPopulated{"OnCardSlotPopulated"};
inline constexpr QM::Message<PlayerDeck::CardSlot*> OnAttemptPlayCard{"OnAttemptPlayCard"};  // its command was queued
inline constexpr QM::Message<std::string> OnPlayerUsedCard{"OnPlayerUsedCard"};  // "Ability", or the unit type's name
inline constexpr QM::Message<> OnFTUE_CardUsed{"OnFTUE_CardUsed"};
inline constexpr QM::Message<Player*> OnPlayerUsedHeroAbility{"OnPlayerUsedHeroAbility"};
inline constexpr QM::Message<> OnFTUE_CardSelected{"OnFTUE_CardSelected"};
inline constexpr QM::Message<PlayerDeck::CardSlot*> OnPlayCard{"OnPlayCard"};  // its command ran
inline constexpr QM::Message<std::string, Player*> OnAfterBonusCardPlayed{"OnAfterBonusCardPlayed"};
inline constexpr QM::Message<PlayerDeck::CardSlot*> OnHeroAbilityLost{"OnHeroAbilityLost"};
inline constexpr QM::Message<Player*> OnPlayerTriggeredEmote{"OnPlayerTriggeredEmote"};  // by whoever shows it

}  // namespace Messages
