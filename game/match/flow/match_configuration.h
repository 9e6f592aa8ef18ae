#pragma once

#include <string>
#include <vector>

#include "engine/content/content.h"
#include "game/core/settings/settings_asset.h"
#include "game/player/catalogue/deck_data.h"

// The computer opponent of one match, as the backend chose it.
struct BotInitData {
    std::string aiDef;
    std::string botDisplayName;
    std::string botGuildName;
    std::string botGuildEmblem;
    int botRank = 0;
    int botLevel = 0;
    int botTier = 0;
    int difficultyIndex = 0;
    std::optional<DeckData> botDeck;
    std::string botMatchSessionId;
};

// What kind of match is played, who plays it, and which features are on. A value: whoever changes the match's own hands
// the changed copy back to the match manager, which announces it.
struct MatchConfiguration {
    static void Describe(engine::TypeBuilder<MatchConfiguration>& type);

    enum class MatchType { Invalid = -1, Unranked, Ranked, Event };
    enum class MatchGameMode { Invalid, PvP, PvE };
    enum class MatchPlayer { Scripted, AI, Human };  // who controls a side

    bool IsValid() const;
    std::string ToString() const;
    MatchPlayer GetPlayerType(bool localPlayer) const { return localPlayer ? m_localPlayerType : m_remotePlayerType; }
    void SetPlayerType(bool localPlayer, MatchPlayer player) {
        (localPlayer ? m_localPlayerType : m_remotePlayerType) = player;
    }
    bool ResourceGainEnabled() const { return !m_preventResourceGain; }
    void ResetBotInitData() { m_botInitData = {}; }

    // Switches that the tutorial turns during a match: this configuration becomes the match's own, and all hear of it.
    void SetIsFtueMatch(bool on) { Turn(m_isFtueMatch, on); }
    void SetCapturePointsEnabled(bool on) { Turn(m_capturePointsEnabled, on); }
    void SetDeckEnabled(bool on) { Turn(m_deckEnabled, on); }
    void SetScoreBarEnabled(bool on) { Turn(m_scoreBarEnabled, on); }
    void SetGeneralAbilityEnabled(bool on) { Turn(m_generalAbilityEnabled, on); }
    void SetGeneralAbilityTimersEnabled(bool on) { Turn(m_generalAbilityTimersEnabled, on); }
    void SetResourceGainEnabled(bool on) { Turn(m_preventResourceGain, !on); }

    // These are only announced.
    void SetLocalGeneralHealthOverride(Fixed value) { Override(m_localGeneralHealthOverride, value); }
    void SetRemoteGeneralHealthOverride(Fixed value) { Override(m_remoteGeneralHealthOverride, value); }
    void SetLocalGeneralDamagePerHitOverride(Fixed value) { Override(m_localGeneralDamagePerHitOverride, value); }
    void SetRemoteGeneralDamagePerHitOverride(Fixed value) { Override(m_remoteGeneralDamagePerHitOverride, value); }
    void SetLocalGeneralAbilityDamage(Fixed value) { Override(m_localGeneralAbilityDamage, value); }
    void SetLocalGeneralAbilityCooldownOverride(Fixed value) { Override(m_localGeneralAbilityCooldownOverride, value); }
    void SetLocalSpireHealthOverride(Fixed value) { Override(m_localSpireHealthOverride, value); }
    void SetRemoteSpireHealthOverride(Fixed value) { Override(m_remoteSpireHealthOverride, value); }

    MatchType m_type = MatchType::Unranked;
    MatchGameMode m_mode = MatchGameMode::Invalid;
    MatchPlayer m_localPlayerType = MatchPlayer::Scripted;
    MatchPlayer m_remotePlayerType = MatchPlayer::Scripted;
    int m_offlineLocalPlayerIdx = 0;  // not stored: 1 shows a developer the arena as the second player online sees it
    bool m_isFtueMatch = false;       // of the tutorial
    bool m_useFtueArena = false;
    bool m_useFtueTimer = false;
    bool m_blockRiftdoorPath = false;
    bool m_capturePointsEnabled = false;
    bool m_deckEnabled = false;
    bool m_scoreBarEnabled = false;
    bool m_generalAbilityEnabled = false;
    bool m_generalAbilityTimersEnabled = false;
    bool m_preventResourceGain = false;
    bool m_isBluetoothArMatch = false;
    std::string m_returnToScreenAfterMatch;
    // Of the generals and towers; each counts only above 0.
    Fixed m_localGeneralHealthOverride;
    Fixed m_remoteGeneralHealthOverride;
    Fixed m_localGeneralDamagePerHitOverride;
    Fixed m_remoteGeneralDamagePerHitOverride;
    Fixed m_localGeneralAbilityDamage;
    Fixed m_localGeneralAbilityCooldownOverride;
    Fixed m_localSpireHealthOverride;
    Fixed m_remoteSpireHealthOverride;
    bool m_trackDailyQuests = false;
    BotInitData m_botInitData;  // not stored
    float m_snapDistanceModifier = 0;
    float m_maxSnapDistance = 0;

private:
    void Turn(bool& flag, bool on);
    void Override(Fixed& field, Fixed value);
};
const engine::EnumTable& EnumTableOf(MatchConfiguration::MatchType);
const engine::EnumTable& EnumTableOf(MatchConfiguration::MatchGameMode);
const engine::EnumTable& EnumTableOf(MatchConfiguration::MatchPlayer);

// The configuration of each way into a match.
class MatchConfigurationLibrary : public QM::SingletonSettingsAsset<MatchConfigurationLibrary> {
public:
    static void Describe(engine::TypeBuilder<MatchConfigurationLibrary>& type);

    enum class MatchEntryPoint {
        LocalPvp,
        DeckTest,
        LocalPve,
        RemotePvp,
        RemotePve,
        Replay,
        Ftue,
        RemotePvpUnranked,
        BluetoothArMatch,
        RemotePvpEvent,
    };
    struct MatchEntryPointMapping {
        static void Describe(engine::TypeBuilder<MatchEntryPointMapping>& type);
        MatchEntryPoint entryPoint = MatchEntryPoint::LocalPvp;
        MatchConfiguration matchConfig;
    };

    MatchConfiguration Lookup(MatchEntryPoint entryPoint) const;  // an invalid one when none matches

private:
    std::vector<MatchEntryPointMapping> m_matchConfigurationMap;
};
const engine::EnumTable& EnumTableOf(MatchConfigurationLibrary::MatchEntryPoint);

// Configurations by name, for the tutorial.
class MatchConfigurationSerializable : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<MatchConfigurationSerializable>& type);

    struct MatchConfigField {
        static void Describe(engine::TypeBuilder<MatchConfigField>& type);
        std::string m_id;
        MatchConfiguration m_config;
    };

    MatchConfiguration FindMatchConfigById(const std::string& id) const;

private:
    std::vector<MatchConfigField> m_matchConfigs;
};
