#include "game/units/spawning/battle_host.h"

#include "game/core/services/installed.h"

BattleHost& BattleHost::Get() {
    return QM::Installed<BattleHost>::Get();
}
void BattleHost::Set(BattleHost* host) {
    QM::Installed<BattleHost>::Set(host);
}
