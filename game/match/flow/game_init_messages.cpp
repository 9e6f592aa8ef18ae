/*
 * Writes the client's match request into numbered fields and reads the server's answer back out of
 * them.
 */
#include "game/match/flow/game_init_messages.h"

#include "game/core/settings/settings.h"

void NetMessageClientGameInit::Pack(NetData& data) const {
    // Field 1 is left out altogether when there is no override.
    if (!m_arenaOverride.empty()) data.SetText(1, m_arenaOverride);
    data.SetText(2, QM::Settings::Instance().ReleaseVersion);
    data.SetInt(4, static_cast<int>(m_matchType));
    data.SetText(5, m_eventInstanceId);
}

std::shared_ptr<NetMessage> NetMessageServerGameInit::Unpack(const NetData& data) {
    return std::make_shared<NetMessageServerGameInit>(data.GetText(1), data.GetText(2));
}
