#pragma once

#include "server/store/database.h"
#include "tests/server/rules/test_server.h"

namespace server_test {

// So many guilds of 14 people each, which is one fewer than they may have. The server stops for it, and starts anew.
inline void AddGuilds(TestServer& host, int64_t count) {
    host.server.reset();
    {
        server::Database database(host.settings.database);
        database.Run(R"(WITH RECURSIVE count(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM count WHERE n < ?)
                         INSERT INTO guilds SELECT 'g' || n, 'Owls ' || n, 'owls ' || n, '', 'V1:020A00101F00', 0, 0, n
                         FROM count)",
                     {count});
        database.Run(R"(WITH RECURSIVE count(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM count WHERE n + 1 < ?)
                         INSERT INTO players (id, display_name, rank_points) SELECT 'p' || n, 'P', 200 + n * 7919 % 4000
                         FROM count)",
                     {count * 14});
        database.Run(R"(INSERT INTO guild_members SELECT id, 'g' || (substr(id, 2) / 14 + 1), 0,
                         CASE substr(id, 2) % 14 WHEN 0 THEN 3 ELSE 0 END, 0 FROM players WHERE display_name = 'P')");
    }
    host.Restart();
}

}  // namespace server_test
