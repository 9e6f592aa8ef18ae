/*
 * Turns a list of unit data into definitions that can be found by id, and keeps a sequence of
 * catalogues whose last one is current. Find goes from an id through m_places to an index in
 * m_definitions, so Add has to grow both together. MakeCurrent appends instead of replacing, so
 * pointers into older catalogues hold until a reset clears them.
 */
#include "game/player/catalogue/unit_catalogue.h"

#include <deque>

#include "engine/base/reset.h"
#include "game/core/data/data_file.h"
#include "game/core/services/module_log.h"

namespace {

// The last is the current one.
std::deque<UnitCatalogue>& AllCatalogues() {
    // A deque, because emplace_back leaves references to its present elements valid; a growing
    // vector would move them.
    static std::deque<UnitCatalogue> all;
    [[maybe_unused]] static const bool forgottenOnReset = (engine::OnReset([] { all.clear(); }), true);
    return all;
}

}  // namespace

UnitCatalogue::UnitCatalogue(const QM::DataValue& definitions, int revision) : m_revision(revision) {
    const auto* const list = std::get_if<QM::DataListPtr>(&definitions);
    if (!list) return;
    for (const QM::DataValue& entry : **list) {
        try {
            if (!entry.Map()) throw engine::Error("it is no object");
            Add(*entry.Map());
        } catch (const engine::Error& error) {
            QM::ModuleLog::Get("UnitDefinitionsProvider").Warning(std::string("Skipped a unit: ") + error.what());
        }
    }
}

void UnitCatalogue::Add(const QM::DataMap& entry) {
    UnitDefinition unit(std::make_shared<QM::QMDataObject>(entry));
    // The size is taken before the push, so it is the new unit's index. Ids a, b, a give a=0 and
    // b=1, and the third entry is dropped.
    if (m_places.emplace(unit.UnitId(), m_definitions.size()).second) m_definitions.push_back(std::move(unit));
}

const UnitCatalogue& UnitCatalogue::Current() {
    static const UnitCatalogue none;
    return AllCatalogues().empty() ? none : AllCatalogues().back();
}

const UnitCatalogue& UnitCatalogue::MakeCurrent(UnitCatalogue catalogue) {
    return AllCatalogues().emplace_back(std::move(catalogue));
}

const UnitCatalogue& UnitCatalogue::CurrentOrLocal() {
    if (!Current().IsEmpty()) return Current();
    const auto* const file = engine::Resources::Load<QM::DataFile>("units/definitions");
    return file ? MakeCurrent(UnitCatalogue(file->data, 0)) : Current();
}

const UnitDefinition* UnitCatalogue::Find(std::string_view unitId) const {
    const auto found = m_places.find(unitId);
    return unitId.empty() || found == m_places.end() ? nullptr : &m_definitions[found->second];
}

std::vector<std::string> UnitCatalogue::UnitIds() const {
    std::vector<std::string> ids;
    for (const UnitDefinition& unit : m_definitions) ids.push_back(unit.UnitId());
    return ids;
}
