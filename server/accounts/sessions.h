#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "server/store/database.h"

// Who is signed in. Only a token's hash is stored, and is what the server calls the session.
namespace server::sessions {

std::string HashOf(std::string_view token);
std::string Open(Database& database, std::string_view userId);  // the new token
std::optional<std::string> UserOf(Database& database, std::string_view session);
void End(Database& database, std::string_view session);
void EndOthersOf(Database& database, std::string_view userId, std::string_view session);  // all but this one
void EndAllOf(Database& database, std::string_view userId);

}  // namespace server::sessions
