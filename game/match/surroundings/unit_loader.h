#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/data/data_object.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/host/match_host.h"

class SpawnPoint;
class TowerContainer;
class UnitAIData;
class UnitContainer;

// Prepares and spawns the units of one match. The application flow brings the one that downloads content; until then
// LocalUnitLoader knows the definitions and templates of the project itself.
class UnitLoader : public UnitSource {
public:
    // What makes one; LocalUnitLoader when nobody said otherwise.
    using Factory = std::unique_ptr<UnitLoader> (*)();
    static std::unique_ptr<UnitLoader> Create();
    static void SetFactory(Factory factory);

    // False when a deck can't be played: no general, or a unit without definition or template.
    virtual bool InitOfflineGame(int remoteDeckCopyTarget) = 0;
    virtual bool InitOnlineGame(QM::QMDataObject& players) = 0;

    virtual void BeginLoadingUnits() = 0;
    virtual bool AreUnitsLoaded() const = 0;

    // Decks, generals, towers and the match's own logic, in the order of the points: it decides the order of draws.
    virtual void SpawnStartingUnits(const std::vector<SpawnPoint*>& points) = 0;

    virtual std::vector<const UnitContainer*> PreparedUnits() const { return {}; }  // all that the match can need
    virtual const DeckData* GetDeckData(int peerId) const = 0;
    virtual const UnitAIData* GetAIData(const std::string& unitId) const = 0;  // of a prepared unit that has any
    virtual const engine::SceneObject* GetUnitTemplate(const std::string& /*unitId*/) const { return nullptr; }
    virtual const TowerContainer* GetTowerData() const { return nullptr; }  // of the match's environment group
};
