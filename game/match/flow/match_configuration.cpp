#include "game/match/flow/match_configuration.h"

#include <algorithm>

#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"

const engine::EnumTable& EnumTableOf(MatchConfiguration::MatchType) {
    static constexpr engine::EnumMember members[] = {{"Invalid", -1}, {"Unranked", 0}, {"Ranked", 1}, {"Event", 2}};
    static constexpr engine::EnumTable table{"MatchConfiguration.MatchType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(MatchConfiguration::MatchGameMode) {
    static constexpr engine::EnumMember members[] = {{"Invalid", 0}, {"PvP", 1}, {"PvE", 2}};
    static constexpr engine::EnumTable table{"MatchConfiguration.MatchGameMode", members};
    return table;
}

const engine::EnumTable& EnumTableOf(MatchConfiguration::MatchPlayer) {
    static constexpr engine::EnumMember members[] = {{"Scripted", 0}, {"AI", 1}, {"Human", 2}};
    static constexpr engine::EnumTable table{"MatchConfiguration.MatchPlayer", members};
    return table;
}

const engine::EnumTable& EnumTableOf(MatchConfigurationLibrary::MatchEntryPoint) {
    static constexpr engine::EnumMember members[] = {
        {"LocalPvp", 0}, {"DeckTest", 1}, {"LocalPve", 2},          {"RemotePvp", 3},        {"RemotePve", 4},
        {"Replay", 5},   {"Ftue", 6},     {"RemotePvpUnranked", 7}, {"BluetoothArMatch", 8}, {"RemotePvpEvent", 9}};
    static constexpr engine::EnumTable table{"MatchConfigurationLibrary.MatchEntryPoint", members};
    return table;
}

// --- One configuration

void MatchConfiguration::Describe(engine::TypeBuilder<MatchConfiguration>& type) {
    using Config = MatchConfiguration;
    type.Record("MatchConfiguration");
    type.Field("m_type", &Config::m_type);
    type.Field("m_mode", &Config::m_mode);
    type.Field("m_localPlayerType", &Config::m_localPlayerType);
    type.Field("m_remotePlayerType", &Config::m_remotePlayerType);
    type.Field("m_isFtueMatch", &Config::m_isFtueMatch);
    type.Field("m_useFtueArena", &Config::m_useFtueArena);
    type.Field("m_useFtueTimer", &Config::m_useFtueTimer);
    type.Field("m_blockRiftdoorPath", &Config::m_blockRiftdoorPath);
    type.Field("m_capturePointsEnabled", &Config::m_capturePointsEnabled);
    type.Field("m_deckEnabled", &Config::m_deckEnabled);
    type.Field("m_scoreBarEnabled", &Config::m_scoreBarEnabled);
    type.Field("m_generalAbilityEnabled", &Config::m_generalAbilityEnabled);
    type.Field("m_generalAbilityTimersEnabled", &Config::m_generalAbilityTimersEnabled);
    type.Field("m_preventResourceGain", &Config::m_preventResourceGain);
    type.Field("m_isBluetoothArMatch", &Config::m_isBluetoothArMatch);
    type.Field("m_returnToScreenAfterMatch", &Config::m_returnToScreenAfterMatch);
    type.Field("m_localGeneralHealthOverride", &Config::m_localGeneralHealthOverride);
    type.Field("m_remoteGeneralHealthOverride", &Config::m_remoteGeneralHealthOverride);
    type.Field("m_localGeneralDamagePerHitOverride", &Config::m_localGeneralDamagePerHitOverride);
    type.Field("m_remoteGeneralDamagePerHitOverride", &Config::m_remoteGeneralDamagePerHitOverride);
    type.Field("m_localGeneralAbilityDamage", &Config::m_localGeneralAbilityDamage);
    type.Field("m_localGeneralAbilityCooldownOverride", &Config::m_localGeneralAbilityCooldownOverride);
    type.Field("m_localSpireHealthOverride", &Config::m_localSpireHealthOverride);
    type.Field("m_remoteSpireHealthOverride", &Config::m_remoteSpireHealthOverride);
    type.Field("m_trackDailyQuests", &Config::m_trackDailyQuests);
    type.Field("m_snapDistanceModifier", &Config::m_snapDistanceModifier);
    type.Field("m_maxSnapDistance", &Config::m_maxSnapDistance);
}

bool MatchConfiguration::IsValid() const {
    if (m_type == MatchType::Invalid || m_mode == MatchGameMode::Invalid) return false;
    if (!m_isFtueMatch) {
        const Fixed forTutorialsOnly[] = {m_localGeneralHealthOverride, m_localSpireHealthOverride,
                                          m_remoteGeneralHealthOverride, m_remoteSpireHealthOverride};
        if (m_useFtueArena ||
            std::ranges::any_of(forTutorialsOnly, [](Fixed health) { return health > Fixed::Zero; })) {
            return false;
        }
    }
    return m_mode != MatchGameMode::PvP || m_type == MatchType::Unranked || m_remotePlayerType != MatchPlayer::Scripted;
}

std::string MatchConfiguration::ToString() const {
    const auto name = [](auto value) { return std::string(engine::EnumName(value)); };
    return "Type: " + name(m_type) + "; Game Mode: " + name(m_mode) + "; Local Player: " + name(m_localPlayerType) +
           "; Remote Player: " + name(m_remotePlayerType);
}

void MatchConfiguration::Turn(bool& flag, bool on) {
    flag = on;
    GameManager::Instance()->SetMatchConfig(*this);
    QM::Messaging::Dispatch(Messages::OnMatchConfigChanged);
}

void MatchConfiguration::Override(Fixed& field, Fixed value) {
    field = value;
    QM::Messaging::Dispatch(Messages::OnMatchConfigChanged);
}

// --- Collections of them

void MatchConfigurationLibrary::MatchEntryPointMapping::Describe(engine::TypeBuilder<MatchEntryPointMapping>& type) {
    type.Record("MatchConfigurationLibrary.MatchEntryPointMapping");
    type.Field("entryPoint", &MatchEntryPointMapping::entryPoint);
    type.Field("matchConfig", &MatchEntryPointMapping::matchConfig);
}

void MatchConfigurationLibrary::Describe(engine::TypeBuilder<MatchConfigurationLibrary>& type) {
    type.Class<QM::SingletonSettingsAsset<MatchConfigurationLibrary>>("MatchConfigurationLibrary");
    type.Field("m_matchConfigurationMap", &MatchConfigurationLibrary::m_matchConfigurationMap);
}

MatchConfiguration MatchConfigurationLibrary::Lookup(MatchEntryPoint entryPoint) const {
    const auto found = std::ranges::find(m_matchConfigurationMap, entryPoint, &MatchEntryPointMapping::entryPoint);
    return found == m_matchConfigurationMap.end() ? MatchConfiguration() : found->matchConfig;
}

void MatchConfigurationSerializable::MatchConfigField::Describe(engine::TypeBuilder<MatchConfigField>& type) {
    type.Record("MatchConfigurationSerializable.MatchConfigField");
    type.Field("m_id", &MatchConfigField::m_id);
    type.Field("m_config", &MatchConfigField::m_config);
}

void MatchConfigurationSerializable::Describe(engine::TypeBuilder<MatchConfigurationSerializable>& type) {
    type.Class<engine::Asset>("MatchConfigurationSerializable");
    type.Field("m_matchConfigs", &MatchConfigurationSerializable::m_matchConfigs);
}

MatchConfiguration MatchConfigurationSerializable::FindMatchConfigById(const std::string& id) const {
    const auto found = std::ranges::find(m_matchConfigs, id, &MatchConfigField::m_id);
    return found == m_matchConfigs.end() ? MatchConfiguration() : found->m_config;
}
