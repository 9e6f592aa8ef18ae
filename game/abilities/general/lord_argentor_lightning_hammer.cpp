/*
 * Keeps the list of units already picked on the general's ability component, where the hammers
 * look it up and extend it.
 */
#include "game/abilities/general/lord_argentor_lightning_hammer.h"

#include <algorithm>

void GeneralAbilityComp_LordArgentorLightningHammer::Describe(
    engine::TypeBuilder<GeneralAbilityComp_LordArgentorLightningHammer>& type) {
    type.Class<GeneralAbilityComp_SpawnUnits>("GeneralAbilityComp_LordArgentorLightningHammer");
}

void GeneralAbilityComp_LordArgentorLightningHammer::Init(HeroUnit& general) {
    GeneralAbilityComp_SpawnUnits::Init(general);
    // Cleared for each use, so units picked last time can be picked again.
    m_alreadyTargettedUnits.clear();
}

bool GeneralAbilityComp_LordArgentorLightningHammer::HasAlreadyBeenTargetted(const LockstepEntity& entity) const {
    return std::find(m_alreadyTargettedUnits.begin(), m_alreadyTargettedUnits.end(), &entity) !=
           m_alreadyTargettedUnits.end();
}
