#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/scene_object.h"
#include "game/match/surroundings/unit_loader.h"
#include "game/player/catalogue/unit_catalogue.h"

class StatsData_Container;
class UnitContainer;

// Plays with what lies in the content folder: the current catalogue (else resources/units/definitions), one
// UnitContainer for each unit in resources/units, decks in resources/decks, and the towers of an environment in
// resources/towers.
class LocalUnitLoader : public UnitLoader {
public:
    // Decks for players who have none: "A", "B" ... Nothing for a name without a file.
    static std::optional<DeckData> LoadDeck(const std::string& name);

    LocalUnitLoader();
    ~LocalUnitLoader() override;

    // --- UnitLoader
    bool InitOfflineGame(int remoteDeckCopyTarget) override;
    bool InitOnlineGame(QM::QMDataObject& players) override;
    void BeginLoadingUnits() override;
    bool AreUnitsLoaded() const override { return m_loaded; }
    void SpawnStartingUnits(const std::vector<SpawnPoint*>& points) override;
    std::vector<const UnitContainer*> PreparedUnits() const override;
    const DeckData* GetDeckData(int peerId) const override;
    const UnitAIData* GetAIData(const std::string& unitId) const override;
    const engine::SceneObject* GetUnitTemplate(const std::string& unitId) const override;
    const TowerContainer* GetTowerData() const override { return m_towers.Get(); }

    // --- UnitSource
    const UnitDefinition* GetUnitDefinition(const std::string& unitId) const override;
    LockstepEntity* SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 pos,
                              EntitySpawnType spawnType, int playerIdx, UnitStatsInfoPtr overrideStats,
                              const StatsData_Container* parentStatsDataContainer) override;
    StatsData_Container* GetUnitContainer(const std::string& unitId) const override;
    std::unique_ptr<EntityStats> CreateStats(LockstepEntity& entity, UnitStatsInfoPtr given) const override;
    bool HasUnitInPlayerDeck(int peerId, const std::string& unitId) const override;
    UnitStatsInfoPtr GetStatsForUnit(int peerId, const std::string& unitId, int notInDeckLevelOverride) const override;

private:
    // A unit that this match can need.
    struct Unit {
        engine::Ref<UnitContainer> container;
        const StatsData_Container* stats = nullptr;  // a parent may lend its own, which then stay
    };

    // The unit and all that it spawns. False when one of them can't be played; the log says which.
    bool Prepare(const std::string& unitId);
    bool PrepareMatch();
    bool PrepareDeck(int peerId, const DeckData& deck);
    std::optional<DeckData> OfflineDeckOf(const Player& player, int remoteDeckCopyTarget) const;
    LockstepEntity* Spawn(const std::string& unitId, LockstepEntity* parent, FixedVec3 pos, EntitySpawnType spawnType,
                          int playerIdx, std::optional<Fixed> heading, UnitStatsInfoPtr overrideStats,
                          const StatsData_Container* parentStats);
    void SpawnAt(const SpawnPoint& point);
    void FillDeck(PlayerDeck& deck);

    const UnitCatalogue& m_catalogue;  // the one that the match began with
    std::map<std::string, Unit> m_units;
    std::map<int, DeckData> m_decks;  // by peer id
    engine::Ref<TowerContainer> m_towers;
    bool m_loaded = false;
};
