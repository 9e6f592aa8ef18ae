#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/appflow/units/loaded_unit.h"
#include "game/match/surroundings/match_units.h"
#include "game/player/catalogue/unit_catalogue.h"

// Brings every unit that a match can need out of its bundle, and spawns them. Where no boot has asked for a manifest,
// it opens the packaged one.
class UnitLoader : public MatchUnits {
public:
    using UnitData = LoadedUnit;
    static constexpr const char* c_generalEntranceVOAudioControllerGroup = "EntranceVO";

    UnitLoader();
    ~UnitLoader() override;

    void Flush();
    bool UnitIdIsValid(const std::string& unitId) const { return m_preparedUnits.contains(unitId); }
    const UnitData* GetUnitData(const std::string& unitId) const;
    // With an empty id, the point's own unit.
    LockstepEntity* SpawnUnitAtSpawnPoint(const SpawnPoint& point, LockstepEntity* parent,
                                          const std::string& unitId = {});
    LockstepEntity* SpawnUnitWithOrientation(const std::string& unitId, LockstepEntity* parent, FixedVec3 pos,
                                             Fixed orient, EntitySpawnType spawnType, int playerIdx);

    // --- MatchUnits
    bool InitOfflineGame(int remoteDeckCopyTarget) override;
    bool InitOnlineGame(QM::QMDataObject& players) override;
    void BeginLoadingUnits() override { UpdateLoadingProcess(); }
    bool AreUnitsLoaded() override { return !UpdateLoadingProcess(); }
    std::string LoadingFailure() const override;
    void SpawnStartingUnits(const std::vector<SpawnPoint*>& points) override;
    const DeckData* GetDeckData(int peerId) const override;
    const UnitAIData* GetAIData(const std::string& unitId) const override;
    const engine::SceneObject* GetUnitTemplate(const std::string& unitId) const override;
    const TowerContainer* GetTowerData() const override;

    // --- UnitSource
    const UnitDefinition* GetUnitDefinition(const std::string& unitId) const override {
        return m_catalogue.Find(unitId);
    }
    LockstepEntity* SpawnUnit(const std::string& unitId, LockstepEntity* parent, FixedVec3 pos,
                              EntitySpawnType spawnType, int playerIdx, UnitStatsInfoPtr overrideStats,
                              const StatsData_Container* parentStatsDataContainer) override;
    StatsData_Container* GetUnitContainer(const std::string& unitId) const override;
    std::unique_ptr<EntityStats> CreateStats(LockstepEntity& entity, UnitStatsInfoPtr given) const override;
    bool HasUnitInPlayerDeck(int peerId, const std::string& unitId) const override;
    UnitStatsInfoPtr GetStatsForUnit(int peerId, const std::string& unitId, int notInDeckLevelOverride) const override;
    std::string CardSprite(const std::string& unitId) const override;
    std::string HeroAbilityCardSprite(const std::string& unitId) const override;

private:
    static constexpr int c_allPlayersBitfield = 3;

    // Each is false when something can't be played; the log says what.
    bool AddUnit(const std::string& unitId, int playersBitfield);
    bool AddCard(const std::string& unitId, int playersBitfield);  // which must be in the catalogue
    bool AddWhatEveryMatchNeeds();
    bool AddDeck(int peerId, int playerIdx, const DeckData& deck);
    bool Refuse(const std::string& unitId);
    engine::SceneObject& GetUnitCategoryRoot(const std::string& category);
    void CheckLocalDeck(const std::vector<QM::QMDataObjectPtr>& players) const;

    bool UpdateLoadingProcess();  // true while it goes on
    bool AreEntrancesLoading();
    void FillDeck(PlayerDeck& deck);

    const UnitCatalogue& m_catalogue;         // the one that the match began with
    engine::Ref<engine::SceneObject> m_root;  // inactive, so that the templates below it get no notices
    std::map<std::string, LoadedUnit> m_preparedUnits;
    std::optional<ContainerLoad> m_towerData;
    std::map<int, DeckData> m_playerDeckData;  // by peer id
    std::vector<std::string> m_generals;       // the local player's first
    std::optional<std::vector<AudioControllerLoaderPtr>> m_generalEntranceVOLoaders;
    std::string m_refusal;
};
