#pragma once

#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/core/services/installed.h"
#include "game/core/services/provider.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/retry_timer.h"
#include "game/online/session/blocking_spinner.h"

class UnitDefinition;

namespace Messages {
inline constexpr QM::Message<> OnVirtualGoodsRecievedFromServer{"OnVirtualGoodsRecievedFromServer"};
}

// The unit catalogue that the server sent. Without one, no definitions have arrived.
class ReceivedCatalogue : public QM::Installed<ReceivedCatalogue> {
public:
    virtual ~ReceivedCatalogue() = default;

    virtual bool GotUnitDefs() const { return false; }
    virtual int GetUnitDefinitionsVersionRevisionId() const { return 0; }
    virtual std::vector<std::string> GetAllUnitIDs() const { return {}; }
    virtual const UnitDefinition* GetUnitDefinition(const std::string& /*id*/) const { return nullptr; }
    virtual bool IsUnitPlayable(const UnitDefinition& /*definition*/) const { return false; }  // it can go into decks
};

// Watches for changes of the server's data and offers a reload; asks for the store's catalogue; knows whether the game
// is reloading.
class GameConfigurationProvider : public QM::Provider<GameConfigurationProvider> {
public:
    static void Describe(engine::TypeBuilder<GameConfigurationProvider>& type);

    // From "OnReloadGame" until "OnBootStart". Providers stand still meanwhile.
    static bool GameIsReloading() { return HasInstance() && Instance()->m_gameIsReloading; }

    bool IsReloadCheckInProgress() const { return m_reloadCheckInProgress; }
    void CheckForServerChangesReloadIfNeeded();

    static int GetUnitDefinitionsVersionRevisionId() { return Catalogue().GetUnitDefinitionsVersionRevisionId(); }
    static bool GotUnitDefs() { return Catalogue().GotUnitDefs(); }
    static int GetNumUnitDefinitions() { return static_cast<int>(GetAllUnitIDs().size()); }
    static std::vector<std::string> GetAllUnitIDs() { return Catalogue().GetAllUnitIDs(); }
    static const UnitDefinition* GetUnitDefinition(const std::string& id) { return Catalogue().GetUnitDefinition(id); }
    static bool IsUnitPlayable(const UnitDefinition* unit) { return unit && Catalogue().IsUnitPlayable(*unit); }
    static bool IsUnitPlayable(const std::string& unitId) { return IsUnitPlayable(GetUnitDefinition(unitId)); }

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override;
    void OnCreated() override;

private:
    static const ReceivedCatalogue& Catalogue() { return ReceivedCatalogue::Get(); }

    void RequestVirtualGoods();
    void OnVirtualGoodsReceived(const services::BackendAnswer& answer);
    void OnReloadGame() { m_gameIsReloading = true; }
    void OnBootStart() { m_gameIsReloading = false; }
    void OnFocusChanged(bool hasFocus);
    void OnReloadCheckAnswered(const services::BackendAnswer& answer);

    RetryTimer m_catalogueRetry;
    bool m_gameIsReloading = false;
    bool m_reloadCheckInProgress = false;
    OpenDialog<> m_question;    // whether to reload now
    QM::Listening m_listening;  // only while it runs
};
