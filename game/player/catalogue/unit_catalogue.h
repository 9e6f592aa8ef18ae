#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/services/installed.h"
#include "game/player/catalogue/unit_definition.h"

// One revision of all unit definitions. It never changes, and once it was the current one it lasts as long as the
// process: entities, cards and dialogs may keep pointers to its definitions while a newer one arrives.
class UnitCatalogue {
public:
    UnitCatalogue() = default;
    // Of entries with one id the first counts; one that can't be read is logged and skipped.
    UnitCatalogue(const QM::DataValue& definitions, int revision);

    static const UnitCatalogue& Current();  // empty until there is one
    static const UnitCatalogue& MakeCurrent(UnitCatalogue catalogue);
    // For matches without a backend: an empty one is replaced by the file that the server serves.
    static const UnitCatalogue& CurrentOrLocal();

    const UnitDefinition* Find(std::string_view unitId) const;
    const std::vector<UnitDefinition>& Definitions() const { return m_definitions; }  // in the order received
    std::vector<std::string> UnitIds() const;
    bool IsEmpty() const { return m_definitions.empty(); }
    int Revision() const { return m_revision; }

private:
    void Add(const QM::DataMap& entry);

    std::vector<UnitDefinition> m_definitions;
    std::map<std::string, std::size_t, std::less<>> m_places;
    int m_revision = 0;
};

// What the content delivery knows of units. Until it is there, everything came with the program.
class UnitBundles : public QM::Installed<UnitBundles> {
public:
    virtual ~UnitBundles() = default;

    virtual bool AreContentsKnown() const { return true; }
    virtual bool HasInGameBundle(const std::string& /*unitId*/) const { return true; }
};
