#include "game/match/surroundings/match_surroundings.h"

#include "game/core/services/installed.h"

const engine::EnumTable& EnumTableOf(GameStates) {
    static constexpr engine::EnumMember members[] = {{"None", -1},           {"PrepareGame", 8},  {"ArenaLoader", 9},
                                                     {"WaitForPlayers", 10}, {"InGame", 11},      {"ExitingGame", 12},
                                                     {"Disconnected", 13},   {"GameResults", 14}, {"FrontEnd", 15}};
    static constexpr engine::EnumTable table{"GameStates", members};
    return table;
}

ApplicationFlow& ApplicationFlow::Get() {
    return QM::Installed<ApplicationFlow>::Get();
}
void ApplicationFlow::Set(ApplicationFlow* flow) {
    QM::Installed<ApplicationFlow>::Set(flow);
}

BattleCameras& BattleCameras::Get() {
    return QM::Installed<BattleCameras>::Get();
}
void BattleCameras::Set(BattleCameras* cameras) {
    QM::Installed<BattleCameras>::Set(cameras);
}

MatchDialogs& MatchDialogs::Get() {
    return QM::Installed<MatchDialogs>::Get();
}
void MatchDialogs::Set(MatchDialogs* dialogs) {
    QM::Installed<MatchDialogs>::Set(dialogs);
}

MatchBackend& MatchBackend::Get() {
    return QM::Installed<MatchBackend>::Get();
}
void MatchBackend::Set(MatchBackend* backend) {
    QM::Installed<MatchBackend>::Set(backend);
}

BattleQuests& BattleQuests::Get() {
    return QM::Installed<BattleQuests>::Get();
}
void BattleQuests::Set(BattleQuests* quests) {
    QM::Installed<BattleQuests>::Set(quests);
}

MatchBystanders& MatchBystanders::Get() {
    return QM::Installed<MatchBystanders>::Get();
}
void MatchBystanders::Set(MatchBystanders* bystanders) {
    QM::Installed<MatchBystanders>::Set(bystanders);
}
