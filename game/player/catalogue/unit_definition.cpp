/*
 * Reads a unit's data object once, in the constructor, into plain members, and derives kinds,
 * texts and rarity rules from them afterwards. Kind names are matched against small constant
 * tables through KindOf, with a fallback for unknown text. Localised texts are not stored: the
 * members hold keys, and each getter looks its text up when called. The EnumTableOf overloads give
 * the enums' names and numbers to the engine.
 */
#include "game/player/catalogue/unit_definition.h"

#include <algorithm>

#include "engine/base/letter_case.h"
#include "game/core/services/module_log.h"
#include "game/core/text/text.h"
#include "game/core/text/text_format.h"

namespace {

using Type = UnitDefinition::UnitType;

// Pairs a spelling in the data with its enum value, so that one search serves all three tables
// below.
template <class Kind>
struct KindText {
    std::string_view text;
    Kind kind;
};

// "none" is not listed: missing and unknown text both end as Type::None through the fallback.
constexpr KindText<Type> c_types[] = {
    {"general", Type::General}, {"hero", Type::Hero},           {"summon", Type::Summon}, {"group", Type::Group},
    {"minion", Type::Minion},   {"structure", Type::Structure}, {"spell", Type::Spell}};
constexpr KindText<UnitDefinition::CollectableState> c_collectableStates[] = {
    {"GACHA_DROP", UnitDefinition::CollectableState::GachaDrop},
    {"EVENT_REWARD", UnitDefinition::CollectableState::EventReward}};
constexpr KindText<UnitDefinition::Alliance> c_alliances[] = {{"dawn", UnitDefinition::Alliance::Dawn},
                                                              {"storm", UnitDefinition::Alliance::Storm},
                                                              {"grave", UnitDefinition::Alliance::Grave},
                                                              {"ruin", UnitDefinition::Alliance::Ruin}};

// By exact text; anything else is `none`.
template <class Kind, std::size_t Count>
Kind KindOf(std::string_view text, const KindText<Kind> (&kinds)[Count], Kind none) {
    // The comparison respects case: "hero" gives Hero, while "Hero" gives the fallback.
    const auto found =
        std::find_if(std::begin(kinds), std::end(kinds), [&](const auto& kind) { return kind.text == text; });
    return found == std::end(kinds) ? none : found->kind;
}

}  // namespace

const engine::EnumTable& EnumTableOf(UnitDefinition::UnitType) {
    // These numbers repeat those of the enum in the header, so a change to one needs the same
    // change in the other.
    static constexpr engine::EnumMember members[] = {{"None", 1},   {"General", 2}, {"Hero", 4},       {"Summon", 8},
                                                     {"Group", 16}, {"Minion", 32}, {"Structure", 64}, {"Spell", 128}};
    static constexpr engine::EnumTable table{"UnitDefinition.UnitType", members, true};
    return table;
}

const engine::EnumTable& EnumTableOf(UnitDefinition::Alliance) {
    // The enum numbers its members implicitly from 0, so a member inserted in the middle shifts
    // the later ones and this list must follow.
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"Dawn", 1}, {"Storm", 2}, {"Grave", 3}, {"Ruin", 4}};
    static constexpr engine::EnumTable table{"UnitDefinition.Alliance", members};
    return table;
}

const engine::EnumTable& EnumTableOf(CardEnums::Rarity) {
    static constexpr engine::EnumMember members[] = {{"Common", 0}, {"Rare", 1}, {"Epic", 2}, {"Legendary", 3}};
    static constexpr engine::EnumTable table{"CardEnums.Rarity", members};
    return table;
}

const engine::EnumTable& EnumTableOf(CardEnums::UnitType) {
    // Positions, not the bits of UnitDefinition::UnitType: Hero is 1 here and 4 there.
    static constexpr engine::EnumMember members[] = {
        {"General", 0}, {"Hero", 1}, {"Summon", 2}, {"Spell", 3}, {"Troop", 4}};
    static constexpr engine::EnumTable table{"CardEnums.UnitType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(CardEnums::DEV_UnitCategoryFilter) {
    static constexpr engine::EnumMember members[] = {{"All", 0}, {"Rarity", 1}, {"Tier", 2}, {"Type", 3}};
    static constexpr engine::EnumTable table{"CardEnums.DEV_UnitCategoryFilter", members};
    return table;
}

UnitDefinition::UnitDefinition(QM::QMDataObjectPtr data) : m_baseData(std::move(data)) {
    // Without data the member defaults stay, so the id reads "Unassigned"; data that lacks an id
    // gets an empty one instead.
    if (!m_baseData) return;
    QM::QMDataObject& unit = *m_baseData;
    m_unitId = unit.GetString("unitId", "");
    m_usdzFileName = unit.GetString("usdzFileName", "");
    m_nameLocId = unit.GetString("name", "");
    m_category = unit.GetString("category", "");
    m_virtualGoodId = unit.GetString("virtualGood", "");
    m_alliance = unit.GetString("alliance", "");
    // Taken from the category alone; m_typeOverride is kept apart, so that the Is... tests still
    // see the unit's own kind.
    m_unitType = KindOf(m_category, c_types, Type::None);
    m_autoEquip = unit.GetBool("autoEquip", false);
    m_unitDescLocId = unit.GetString("unitDesc", "");
    m_unitTooltipDescLocId = unit.GetString("unitTooltipDesc", "");
    m_abilityNameLocId = unit.GetString("abilityName", "");
    m_abilityDescLocId = unit.GetString("abilityDesc", "");
    m_rarity = unit.GetInt("rarity", 0);
    // Keeps m_rarity within 0 to 3 for the text keys and frame colours built from it. A 4 is
    // logged and becomes 0, and the unit itself stays usable. The id has to be read before this,
    // as the warning names it.
    if (m_rarity < 0 || m_rarity > static_cast<int>(CardEnums::Rarity::Legendary)) {
        QM::ModuleLog::Get("UnitDefinitionsProvider").Warning(m_unitId + " has no rarity " + std::to_string(m_rarity));
        m_rarity = 0;
    }
    m_statsUnitId = unit.GetString("statsUnitId", "");
    m_unlockedAtTier = unit.GetInt("unlockedAtTier", 0);
    m_collectableState =
        KindOf(unit.GetString("collectableState", ""), c_collectableStates, CollectableState::Uncollectable);
    m_tutorialUnit = unit.GetBool("tutorialUnit", false);
    // None here means no override, and Type() then falls back to m_unitType.
    m_typeOverride = KindOf(unit.GetString("catOverride", ""), c_types, Type::None);

    m_unitData = unit.GetQMDataObject("unitData");
    m_attackableDef = unit.GetQMDataObject("attackable");
    m_movementCompDef = unit.GetQMDataObject("behaviourMove");
    m_attackCompDef = unit.GetQMDataObject("behaviourAttack");
    m_capturableDef = unit.GetQMDataObject("capturable");
    m_targeterCompDef = unit.GetQMDataObject("behaviourTargetter");
    m_healCompDef = unit.GetQMDataObject("behaviourHeal");
    m_resourceBarDef = unit.GetQMDataObject("resourceBar");
    m_playerSpawnableDef = unit.GetQMDataObject("playerSpawnable");
    m_projectileDef = unit.GetQMDataObject("projectile");
    m_heroAbilityDef = unit.GetQMDataObject("heroAbility");
    m_targetZoneDef = unit.GetQMDataObject("targetZone");
    // The cost lies inside the spawnable part, so a unit without that part keeps the default of 0.
    if (m_playerSpawnableDef) m_resourceCost = m_playerSpawnableDef->GetInt("resourceCost");
}

UnitDefinition::Alliance UnitDefinition::GetAlliance() const {
    // Worked out from the text at each call; an unknown alliance gives None, though AllianceId
    // still returns its text.
    return KindOf(m_alliance, c_alliances, Alliance::None);
}

bool UnitDefinition::UsesRarity() const {
    // The kinds are single bits, so the mask is 4 + 8 + 128 + 32 + 16 = 188. Hero gives 4 & 188 =
    // 4, which is true; General (2), Structure (64) and None (1) give 0.
    constexpr auto withRarity = static_cast<int>(Type::Hero) | static_cast<int>(Type::Summon) |
                                static_cast<int>(Type::Spell) | static_cast<int>(Type::Minion) |
                                static_cast<int>(Type::Group);
    return (static_cast<int>(m_unitType) & withRarity) != 0;
}

std::string UnitDefinition::UnitName() const {
    return QM::Text::Get(m_nameLocId);
}
std::string UnitDefinition::UnitDesc() const {
    return QM::Text::GetIfNotNullOrEmpty(m_unitDescLocId);
}
std::string UnitDefinition::UnitTooltipDesc() const {
    // A unit without a tooltip text of its own shows its general description.
    return m_unitTooltipDescLocId.empty() ? UnitDesc() : QM::Text::Get(m_unitTooltipDescLocId);
}
std::string UnitDefinition::AbilityName() const {
    return QM::Text::GetIfNotNullOrEmpty(m_abilityNameLocId);
}
std::string UnitDefinition::AbilityDesc() const {
    return QM::Text::GetIfNotNullOrEmpty(m_abilityDescLocId);
}

std::string UnitDefinition::LocalizedAllianceName() const {
    // Without this the lookup would use the bare prefix as its key. "dawn" leads to
    // "STR_ALLIANCE_DAWN"; the text need not be in c_alliances.
    if (m_alliance.empty()) return {};
    return QM::Text::Get("STR_ALLIANCE_" + engine::UpperCase(m_alliance));
}

std::string UnitDefinition::GetLevelAndQualityDescription(int level) const {
    // Rarity 2 reads "STR_RARITY_2". UsesRarity goes by the unit's own kind, while the switch
    // below goes by the override if there is one.
    const std::string quality = UsesRarity() ? QM::Text::Get(QM::Format("STR_RARITY_{0}", m_rarity)) : std::string();
    switch (Type()) {
        case UnitType::General:
            return QM::Text::GetFormatted("STR_UNITDETAILS_LVQ_GENERAL", level);
        case UnitType::Hero:
            return QM::Text::GetFormatted("STR_UNITDETAILS_LVQ_HERO", quality, level);
        case UnitType::Summon:
            return QM::Text::GetFormatted("STR_UNITDETAILS_LVQ_SUMMON", quality, level);
        case UnitType::Spell:
            return QM::Text::GetFormatted("STR_UNITDETAILS_LVQ_SPELL", quality, level);
        // Group, Minion, Structure and None share this text; for the last two the quality is
        // empty, as they have no rarity.
        default:
            return QM::Text::GetFormatted("STR_UNITDETAILS_LVQ_TROOP", quality, level);
    }
}
