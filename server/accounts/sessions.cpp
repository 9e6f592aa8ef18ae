/*
 * Keeps sign-ins in a table of token hashes. Open hands out the token itself, while the other
 * calls work with its hash, so callers pass a token through HashOf first.
 */
#include "server/accounts/sessions.h"

#include "services/crypto.h"

namespace server::sessions {

std::string HashOf(std::string_view token) {
    return services::ToHex(services::Sha256(token));
}

std::string Open(Database& database, std::string_view userId) {
    constexpr int kKeptForEachPlayer = 20;
    std::string token = services::RandomHex(32);
    database.Run("INSERT INTO sessions (hash, player) VALUES (?, ?)", {HashOf(token), userId});
    // The new row is inserted first and counts among the 20 kept. Newest come first by rowid, the
    // offset skips 20, and LIMIT -1 takes all the rest: a 21st sign-in deletes the oldest.
    database.Run(
        "DELETE FROM sessions WHERE rowid IN "
        "(SELECT rowid FROM sessions WHERE player = ? ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
        {userId, kKeptForEachPlayer});
    return token;
}

std::optional<std::string> UserOf(Database& database, std::string_view session) {
    // Nothing is returned for an unknown or ended session.
    const std::optional<Row> row = database.First("SELECT player FROM sessions WHERE hash = ?", {session});
    return row ? std::optional(row->Text(0)) : std::nullopt;
}

void End(Database& database, std::string_view session) {
    database.Run("DELETE FROM sessions WHERE hash = ?", {session});
}

void EndOthersOf(Database& database, std::string_view userId, std::string_view session) {
    database.Run("DELETE FROM sessions WHERE player = ? AND hash != ?", {userId, session});
}

void EndAllOf(Database& database, std::string_view userId) {
    database.Run("DELETE FROM sessions WHERE player = ?", {userId});
}

}  // namespace server::sessions
