/*
 * Holds one unit in parsed form, along with the enums that describe it and the declarations of
 * their name tables. The constructor fills the members from the data object and there are no
 * setters, so what the getters return changes only when a whole definition is assigned. Simple
 * values are copied out of the data, while component settings stay data objects that are handed on
 * by reference. Two families of kinds exist side by side: the bit values of UnitDefinition and the
 * plain positions of CardEnums.
 */
#pragma once

#include <cstdint>
#include <string>

#include "engine/types/enum_table.h"
#include "game/core/data/data_object.h"

// One card of the game as the backend describes it: its texts and kind, and the settings that each simulated component
// reads from its own part of the data.
class UnitDefinition {
public:
    // One bit each, so that several kinds fit in a mask, as in UsesRarity. None has a bit too:
    // test for it by comparing with None, not with 0.
    enum class UnitType : std::int32_t {
        None = 1,
        General = 2,
        Hero = 4,
        Summon = 8,
        Group = 16,
        Minion = 32,
        Structure = 64,
        Spell = 128,
    };
    enum class CollectableState { Uncollectable, GachaDrop, EventReward };
    enum class Alliance { None, Dawn, Storm, Grave, Ruin };

    // Null data is allowed and gives a placeholder with kind None, rarity 0 and no component
    // settings.
    explicit UnitDefinition(QM::QMDataObjectPtr data = nullptr);

    const std::string& UnitId() const { return m_unitId; }
    const std::string& USDZFileName() const { return m_usdzFileName; }
    const std::string& Category() const { return m_category; }
    const std::string& VirtualGoodId() const { return m_virtualGoodId; }
    // The text as received, which also forms the key of the localised name; GetAlliance maps it to
    // the enum.
    const std::string& AllianceId() const { return m_alliance; }
    Alliance GetAlliance() const;
    bool AutoEquip() const { return m_autoEquip; }
    int Rarity() const { return m_rarity; }              // 0 to 3
    // 0 also stands for a unit that has no spawnable part.
    int ResourceCost() const { return m_resourceCost; }  // to play it
    const std::string& StatsUnitId() const { return m_statsUnitId; }
    int UnlockedAtTier() const { return m_unlockedAtTier; }
    CollectableState ColState() const { return m_collectableState; }
    bool IsCollectable() const { return m_collectableState != CollectableState::Uncollectable; }
    bool TutorialUnit() const { return m_tutorialUnit; }

    // The kind that is shown: the override, where there is one. The tests below ignore it.
    UnitType Type() const { return m_typeOverride != UnitType::None ? m_typeOverride : m_unitType; }
    // The kind from the category, without the override. A minion whose override is "hero" gives
    // Minion here and Hero from Type(), and IsHero() is false for it.
    UnitType GetUnitType() const { return m_unitType; }
    bool IsGeneral() const { return m_unitType == UnitType::General; }
    bool IsHero() const { return m_unitType == UnitType::Hero; }
    bool IsSummon() const { return m_unitType == UnitType::Summon; }
    bool IsSpell() const { return m_unitType == UnitType::Spell; }
    bool IsMinion() const { return m_unitType == UnitType::Minion; }
    bool IsGroup() const { return m_unitType == UnitType::Group; }
    bool IsStructure() const { return m_unitType == UnitType::Structure; }
    // True for heroes, summons, spells, minions and groups.
    bool UsesRarity() const;

    // --- Texts in the player's language
    std::string UnitName() const;
    std::string UnitDesc() const;
    // Falls back to UnitDesc() if the unit has no tooltip key.
    std::string UnitTooltipDesc() const;
    std::string AbilityName() const;
    std::string AbilityDesc() const;
    std::string LocalizedAllianceName() const;
    // Type() picks the sentence, so an override changes the wording.
    std::string GetLevelAndQualityDescription(int level) const;

    // The colour of its frame, from the front end's RarityColors.
    template <class Colors>
    auto GetRarityColor(const Colors& rarityColors) const {
        // A general is coloured as such whatever its rarity says. For the others the constructor
        // has already limited m_rarity to 0 to 3, so GetColorForRarity gets no other number.
        return IsGeneral() ? rarityColors.GetGeneralColor() : rarityColors.GetColorForRarity(m_rarity);
    }

    // --- Settings of its components; none where the unit lacks that part
    const QM::QMDataObjectPtr& BaseData() const { return m_baseData; }
    // These getters return references to members, which last no longer than the definition; copy
    // the pointer to keep a part beyond that. Check it for null before use.
    const QM::QMDataObjectPtr& UnitData() const { return m_unitData; }
    const QM::QMDataObjectPtr& AttackableDef() const { return m_attackableDef; }
    const QM::QMDataObjectPtr& MovementDef() const { return m_movementCompDef; }
    const QM::QMDataObjectPtr& AttackDef() const { return m_attackCompDef; }
    const QM::QMDataObjectPtr& CaptureDef() const { return m_capturableDef; }
    const QM::QMDataObjectPtr& TargeterDef() const { return m_targeterCompDef; }
    const QM::QMDataObjectPtr& HealDef() const { return m_healCompDef; }
    const QM::QMDataObjectPtr& ResourceBarDef() const { return m_resourceBarDef; }
    const QM::QMDataObjectPtr& PlayerSpawnableDef() const { return m_playerSpawnableDef; }
    const QM::QMDataObjectPtr& ProjectileDef() const { return m_projectileDef; }
    const QM::QMDataObjectPtr& HeroAbilityDef() const { return m_heroAbilityDef; }
    const QM::QMDataObjectPtr& TargetZoneDef() const { return m_targetZoneDef; }

private:
    // This default shows only when the definition was built without data.
    std::string m_unitId = "Unassigned";
    std::string m_usdzFileName;
    std::string m_nameLocId = "Unassigned";
    std::string m_category;
    std::string m_virtualGoodId;
    std::string m_alliance;
    UnitType m_unitType = UnitType::None;
    bool m_autoEquip = false;
    // Keys, not texts, so that the wording is looked up anew at each call.
    std::string m_unitDescLocId;
    std::string m_unitTooltipDescLocId;
    std::string m_abilityNameLocId;
    std::string m_abilityDescLocId;
    int m_rarity = 0;
    int m_resourceCost = 0;
    std::string m_statsUnitId;
    int m_unlockedAtTier = 0;
    CollectableState m_collectableState = CollectableState::Uncollectable;
    bool m_tutorialUnit = false;
    // None means that there is no override.
    UnitType m_typeOverride = UnitType::None;
    QM::QMDataObjectPtr m_baseData;
    QM::QMDataObjectPtr m_unitData;
    QM::QMDataObjectPtr m_attackableDef;
    QM::QMDataObjectPtr m_movementCompDef;
    QM::QMDataObjectPtr m_attackCompDef;
    QM::QMDataObjectPtr m_capturableDef;
    QM::QMDataObjectPtr m_targeterCompDef;
    QM::QMDataObjectPtr m_healCompDef;
    QM::QMDataObjectPtr m_resourceBarDef;
    QM::QMDataObjectPtr m_playerSpawnableDef;
    QM::QMDataObjectPtr m_projectileDef;
    QM::QMDataObjectPtr m_heroAbilityDef;
    QM::QMDataObjectPtr m_targetZoneDef;
};
// The argument only selects the overload; its value is not used.
const engine::EnumTable& EnumTableOf(UnitDefinition::UnitType);
const engine::EnumTable& EnumTableOf(UnitDefinition::Alliance);

// How card screens and developer filters sort cards.
class CardEnums {
public:
    // UnitDefinition::Rarity() uses these numbers, and the constructor takes Legendary as the
    // upper bound. A rarity added after it would be reset to 0 until that bound is raised too.
    enum class Rarity { Common, Rare, Epic, Legendary };
    // Not convertible by a cast from UnitDefinition::UnitType: Spell is 3 here and 128 there.
    enum class UnitType { General, Hero, Summon, Spell, Troop };
    enum class DEV_UnitCategoryFilter { All, Rarity, Tier, Type };
};
const engine::EnumTable& EnumTableOf(CardEnums::Rarity);
const engine::EnumTable& EnumTableOf(CardEnums::UnitType);
const engine::EnumTable& EnumTableOf(CardEnums::DEV_UnitCategoryFilter);
