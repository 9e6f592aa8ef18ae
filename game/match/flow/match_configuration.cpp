/*
 * Describes match configurations to the engine's type system, checks them, changes them and finds
 * them by entry point or id. Both lookups return copies, and a miss gives a default configuration,
 * which IsValid rejects because its mode is Invalid. Changes go through Turn, which also hands the
 * configuration to GameManager, or through Override, which does not; both then announce
 * OnMatchConfigChanged.
 */
#include "game/match/flow/match_configuration.h"

#include <algorithm>

#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"

const engine::EnumTable& EnumTableOf(MatchConfiguration::MatchType) {
    // Invalid is -1 here, so Unranked is 0; for the game mode below, 0 itself is Invalid. The
    // numbers must agree with the enums in the header.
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
    type.Record("MatchConfiguration");
    // The offline player index and the bot data are not in this list, so a configuration read
    // through it keeps their defaults.
    ENGINE_FIELDS(m_type, m_mode, m_localPlayerType, m_remotePlayerType, m_isFtueMatch, m_useFtueArena, m_useFtueTimer,
                  m_blockRiftdoorPath, m_capturePointsEnabled, m_deckEnabled, m_scoreBarEnabled,
                  m_generalAbilityEnabled, m_generalAbilityTimersEnabled, m_preventResourceGain, m_isBluetoothArMatch,
                  m_returnToScreenAfterMatch, m_localGeneralHealthOverride, m_remoteGeneralHealthOverride,
                  m_localGeneralDamagePerHitOverride, m_remoteGeneralDamagePerHitOverride, m_localGeneralAbilityDamage,
                  m_localGeneralAbilityCooldownOverride, m_localSpireHealthOverride, m_remoteSpireHealthOverride,
                  m_trackDailyQuests, m_snapDistanceModifier, m_maxSnapDistance);
}

// A type and a mode are required, and the tutorial's arena and health overrides are refused
// outside the tutorial. The damage and ability overrides are not looked at.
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
    // Only PvP is restricted further: a Ranked or Event match against a Scripted remote player is
    // invalid, while an Unranked one passes. PvE passes with every kind of remote player.
    return m_mode != MatchGameMode::PvP || m_type == MatchType::Unranked || m_remotePlayerType != MatchPlayer::Scripted;
}

std::string MatchConfiguration::ToString() const {
    const auto name = [](auto value) { return std::string(engine::EnumName(value)); };
    return "Type: " + name(m_type) + "; Game Mode: " + name(m_mode) + "; Local Player: " + name(m_localPlayerType) +
           "; Remote Player: " + name(m_remotePlayerType);
}

// The flag is a member of this same object, so it must be written before the object is handed
// over. The message goes last, because listeners such as MatchConfigConditionalEnable read the
// configuration from GameManager when it arrives. Setting a flag to the value it already has is
// announced too.
void MatchConfiguration::Turn(bool& flag, bool on) {
    flag = on;
    GameManager::Instance()->SetMatchConfig(*this);
    QM::Messaging::Dispatch(Messages::OnMatchConfigChanged);
}

// Writes to this object alone. Whoever works on a copy must hand it back to GameManager before the
// match can use the value.
void MatchConfiguration::Override(Fixed& field, Fixed value) {
    field = value;
    QM::Messaging::Dispatch(Messages::OnMatchConfigChanged);
}

// --- Collections of them

void MatchConfigurationLibrary::MatchEntryPointMapping::Describe(engine::TypeBuilder<MatchEntryPointMapping>& type) {
    type.Record("MatchConfigurationLibrary.MatchEntryPointMapping");
    ENGINE_FIELDS(entryPoint, matchConfig);
}

void MatchConfigurationLibrary::Describe(engine::TypeBuilder<MatchConfigurationLibrary>& type) {
    type.Class<QM::SingletonSettingsAsset<MatchConfigurationLibrary>>("MatchConfigurationLibrary");
    ENGINE_FIELDS(m_matchConfigurationMap);
}

MatchConfiguration MatchConfigurationLibrary::Lookup(MatchEntryPoint entryPoint) const {
    // If an entry point is mapped twice, the first mapping counts.
    const auto found = std::ranges::find(m_matchConfigurationMap, entryPoint, &MatchEntryPointMapping::entryPoint);
    return found == m_matchConfigurationMap.end() ? MatchConfiguration() : found->matchConfig;
}

void MatchConfigurationSerializable::MatchConfigField::Describe(engine::TypeBuilder<MatchConfigField>& type) {
    type.Record("MatchConfigurationSerializable.MatchConfigField");
    ENGINE_FIELDS(m_id, m_config);
}

void MatchConfigurationSerializable::Describe(engine::TypeBuilder<MatchConfigurationSerializable>& type) {
    type.Class<engine::Asset>("MatchConfigurationSerializable");
    ENGINE_FIELDS(m_matchConfigs);
}

// The id must match exactly, including case, and the first of several equal ids is taken.
MatchConfiguration MatchConfigurationSerializable::FindMatchConfigById(const std::string& id) const {
    const auto found = std::ranges::find(m_matchConfigs, id, &MatchConfigField::m_id);
    return found == m_matchConfigs.end() ? MatchConfiguration() : found->m_config;
}
