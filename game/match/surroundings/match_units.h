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

// Prepares and spawns the units of one match. The application flow brings the one that does: UnitLoader.
class MatchUnits : public UnitSource {
public:
    // What makes one. Like the names of classes, it outlasts a reset of the process.
    using Factory = std::unique_ptr<MatchUnits> (*)();
    static std::unique_ptr<MatchUnits> Create();
    static void SetFactory(Factory factory);

    // False when a deck can't be played: no general, or a unit without definition or bundle.
    virtual bool InitOfflineGame(int remoteDeckCopyTarget) = 0;
    virtual bool InitOnlineGame(QM::QMDataObject& players) = 0;

    virtual void BeginLoadingUnits() = 0;
    virtual bool AreUnitsLoaded() = 0;  // each call takes the loading a step further
    // Not empty: the loading won't end, unless a failed download is tried again.
    virtual std::string LoadingFailure() const { return {}; }

    // Decks, generals, towers and the match's own logic, in the order of the points: it decides the order of draws.
    virtual void SpawnStartingUnits(const std::vector<SpawnPoint*>& points) = 0;

    virtual const DeckData* GetDeckData(int peerId) const = 0;
    virtual const UnitAIData* GetAIData(const std::string& unitId) const = 0;  // of a prepared unit that has any
    virtual const engine::SceneObject* GetUnitTemplate(const std::string& /*unitId*/) const { return nullptr; }
    virtual const TowerContainer* GetTowerData() const { return nullptr; }  // of the match's environment group
};
