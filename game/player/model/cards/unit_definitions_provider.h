#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/online/providers/game_configuration_provider.h"
#include "game/online/requests/retry_timer.h"
#include "game/player/catalogue/unit_catalogue.h"

// Fetches the catalogue after every sign-in, reconnection and reload, and makes it the current one. A logout keeps it.
class UnitDefinitionsProvider : public QM::Provider<UnitDefinitionsProvider>, public ReceivedCatalogue {
public:
    static void Describe(engine::TypeBuilder<UnitDefinitionsProvider>& type);

    bool HasGotUnitDefinitions() const { return m_catalogue != nullptr; }
    int GetNumUnitDefinitions() const { return static_cast<int>(Received().Definitions().size()); }
    std::vector<const UnitDefinition*> GetAllUnitDefinitions() const;

    bool GotUnitDefs() const override { return HasGotUnitDefinitions(); }
    int GetUnitDefinitionsVersionRevisionId() const override { return Received().Revision(); }
    std::vector<std::string> GetAllUnitIDs() const override { return Received().UnitIds(); }
    const UnitDefinition* GetUnitDefinition(const std::string& id) const override { return Received().Find(id); }
    bool IsUnitPlayable(const UnitDefinition& definition) const override;

    static int GetDefHash(std::vector<QM::QMDataObjectPtr> definitions);  // the same in any order
    static int StringDevHash(std::string_view text);

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override {}
    void OnCreated() override;
    void OnDestroyed() override;

private:
    const UnitCatalogue& Received() const;
    void Request();
    void OnAnswer(const services::BackendAnswer& answer);
    bool Take(const services::Json& answer);

    const UnitCatalogue* m_catalogue = nullptr;
    std::string m_cardsJson;  // catalogues are kept for good, so one that comes again is not made again
    RetryTimer m_retry;
};
