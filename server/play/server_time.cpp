#include "server/play/server_time.h"

namespace server {

void ServerTime::Load(Database& database) {
    static constexpr Sql tables[] = {"CREATE TABLE server_time (latest INTEGER, ahead INTEGER)",
                                     "INSERT INTO server_time VALUES (0, 0)"};
    database.Upgrade("server time", tables);
    const Row row = database.First("SELECT latest, ahead FROM server_time").value();
    m_latest = row.Int(0);
    m_ahead = row.Int(1);
}

void ServerTime::Keep(Database& database) const {
    database.Run("UPDATE server_time SET latest = ?, ahead = ?", {m_latest, m_ahead});
}

}  // namespace server
