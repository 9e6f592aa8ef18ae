/*
 * Fetches the unit catalogue from the backend, makes it the current one and answers lookups from
 * it. Request sends, OnAnswer hands the data to Take, and a failure there sets m_retry, which
 * PerformOperation polls. Until a catalogue has come, Received gives an empty one, so lookups need
 * no null check. The hash functions at the end work on their arguments alone.
 */
#include "game/player/model/cards/unit_definitions_provider.h"

#include <algorithm>

#include "engine/base/letter_case.h"
#include "game/core/data/json.h"
#include "game/core/text/unicode.h"
#include "game/online/requests/auto_refetch_provider.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/catalogue/card_catalogue.h"
#include "game/player/model/player_requests.h"

namespace {

// Decimals are read from their text, as those of the content's own file are: both must give the same match.
UnitCatalogue ReadServedCatalogue(std::string_view cardsJson, int revision) {
    try {
        return UnitCatalogue(QM::Json::Deserialize(cardsJson, true), revision);
    } catch (const engine::Error& error) {
        LogUnreadable(error);
        // The empty catalogue is the sign of failure that Take looks for.
        return {};
    }
}

}  // namespace

void UnitDefinitionsProvider::Describe(engine::TypeBuilder<UnitDefinitionsProvider>& type) {
    type.Class<QM::Provider<UnitDefinitionsProvider>>("UnitDefinitionsProvider");
}

void UnitDefinitionsProvider::OnCreated() {
    Provider::OnCreated();
    ReceivedCatalogue::Set(this);
    // Being static, this adapter outlives the provider. It asks for the received catalogue anew at
    // each call, so it follows whichever provider is registered then.
    static struct : CardCatalogue {
        const UnitDefinition* FindDefinition(const std::string& unitId) const override {
            return ReceivedCatalogue::Get().GetUnitDefinition(unitId);
        }
    } forThoseBelow;
    CardCatalogue::Set(&forThoseBelow);
}

void UnitDefinitionsProvider::OnDestroyed() {
    // Another provider may have registered itself meanwhile, and its registration has to stay.
    if (&ReceivedCatalogue::Get() == this) ReceivedCatalogue::Set(nullptr);
    Provider::OnDestroyed();
}

const UnitCatalogue& UnitDefinitionsProvider::Received() const {
    static const UnitCatalogue none;
    return m_catalogue ? *m_catalogue : none;
}

std::vector<const UnitDefinition*> UnitDefinitionsProvider::GetAllUnitDefinitions() const {
    std::vector<const UnitDefinition*> all;
    for (const UnitDefinition& unit : Received().Definitions()) all.push_back(&unit);
    return all;
}

bool UnitDefinitionsProvider::IsUnitPlayable(const UnitDefinition& definition) const {
    return definition.PlayerSpawnableDef() != nullptr;
}

// --- Fetching

bool UnitDefinitionsProvider::ShouldRun() const {
    return UnitBundles::Get().AreContentsKnown() && FetchGate::Get().IsOpen();
}

void UnitDefinitionsProvider::BeginPerformOperation() {
    m_retry.Reset();
    Request();
}

void UnitDefinitionsProvider::PerformOperation() {
    // A failed fetch is repeated only while there is no catalogue at all; an earlier one goes on
    // serving.
    if (m_retry.TakeIfDue() && !HasGotUnitDefinitions()) Request();
}

void UnitDefinitionsProvider::Request() {
    GSRequestTracker::Send(GetUnitDefinitionsRequest(), WhileAlive(this, &UnitDefinitionsProvider::OnAnswer), true);
}

void UnitDefinitionsProvider::OnAnswer(const services::BackendAnswer& answer) {
    if (answer.HasErrors() || !Take(answer.ScriptData())) return m_retry.OnFailure();
    GameServerBackend::Instance()->RefreshPlayerDetails();  // and with them the decks, now that their cards are known
}

bool UnitDefinitionsProvider::Take(const services::Json& answer) {
    const auto revision = static_cast<int>(answer["versionRevision"].AsInt(-1));
    std::string cardsJson = answer["results"].ToText();
    // The revision alone isn't enough: cards that changed under the same number are still read.
    if (revision == Received().Revision() && cardsJson == m_cardsJson) return true;
    UnitCatalogue catalogue = ReadServedCatalogue(cardsJson, revision);
    // Nothing has been stored yet, so after a failure the former catalogue and its text stay in
    // place together.
    if (catalogue.IsEmpty()) return false;
    m_catalogue = &UnitCatalogue::MakeCurrent(std::move(catalogue));
    m_cardsJson = std::move(cardsJson);
    return true;
}

// --- Hashes

int UnitDefinitionsProvider::GetDefHash(std::vector<QM::QMDataObjectPtr> definitions) {
    // The vector is a copy, so sorting it leaves the caller's order alone.
    std::ranges::stable_sort(definitions, [](const QM::QMDataObjectPtr& a, const QM::QMDataObjectPtr& b) {
        return engine::CompareIgnoringCase(a->GetString("unitId"), b->GetString("unitId")) < 0;
    });
    return StringDevHash(QM::Json::Serialize(std::make_shared<QM::DataList>(definitions.begin(), definitions.end())));
}

int UnitDefinitionsProvider::StringDevHash(std::string_view text) {
    std::uint32_t hash = 0;
    // Unsigned arithmetic wraps at 32 bits, as intended for a hash. "ab" gives 97 * 31 + 98 =
    // 3105.
    const auto add = [&hash](std::uint32_t utf16Unit) { hash = hash * 31 + utf16Unit; };
    for (std::size_t at = 0; at < text.size();) {
        const char32_t character = QM::NextCharacter(text, at);
        if (character > 0xffff) {
            // Characters beyond 16 bits are added as their UTF-16 surrogate pair: 0x1f600 becomes
            // 0xd83d and 0xde00. Backslashes are left out below, so text with and without them
            // hashes alike.
            add(0xd7c0 + (character >> 10));
            add(0xdc00 + (character & 0x3ff));
        } else if (character != '\\') {
            add(character);
        }
    }
    // Dropping the top bit keeps the result from being negative.
    return static_cast<int>(hash & 0x7fffffff);
}
