/*
 * Turns a deck into the set of bundles for its units by looking up each unit id in the bundle
 * contents; the equipped deck goes the same way, with its general's id added.
 */
#include "game/appflow/downloads/deck_bundles.h"

#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/match/surroundings/match_services.h"

BundlesSet_QM BundlesSet::FromEquippedDeck() {
    const DeckData* const deck = LocalProfile::Get().EquippedDeck();
    if (!deck) return BundlesSet_QM::Empty();
    std::vector<std::string> unitIds = deck->UnitIds();
    unitIds.push_back(deck->GeneralUnitId());
    return FromDeck(unitIds);
}

BundlesSet_QM BundlesSet::FromDeck(const std::vector<std::string>& unitIds) {
    BundlesSet_QM set = BundlesSet_QM::Empty();
    const BundleContents* const contents = BundleContents::Instance();
    for (const std::string& unitId : unitIds) {
        // Units without a bundle are skipped, and without contents the set stays empty.
        if (const auto* const unit = contents ? contents->FindBundleForUnitInGame(unitId) : nullptr)
            set.Set(unit->m_bundleName, true);
    }
    return set;
}
