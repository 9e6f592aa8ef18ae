/*
 * Get and Set share one installed host, held by QM::Installed.
 */
#include "game/abilities/general_ability_host.h"

#include "game/core/installed.h"

GeneralAbilityHost& GeneralAbilityHost::Get() {
    return QM::Installed<GeneralAbilityHost>::Get();
}
void GeneralAbilityHost::Set(GeneralAbilityHost* host) {
    QM::Installed<GeneralAbilityHost>::Set(host);
}
