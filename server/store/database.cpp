#include "server/store/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <limits>
#include <memory>
#include <stdexcept>
#include <utility>

namespace server {
namespace {

// The first that a statement names; none for one that only begins or ends a transaction.
std::string TableOf(std::string_view sql) {
    for (const std::string_view before : {"FROM ", "INTO ", "UPDATE "}) {
        const size_t found = sql.find(before);
        if (found == sql.npos) continue;
        const std::string_view table = sql.substr(found + before.size());
        return std::string(table.substr(0, table.find_first_of(" \n(,")));
    }
    return "";
}

// SQLite would make the file readable by all. Its journals take the rights that the file has.
void CreateForOwnerOnly(const std::filesystem::path& file) {
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    const int descriptor = ::open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (descriptor >= 0) ::close(descriptor);
}

int BindValue(sqlite3_stmt* statement, int place, const std::variant<int64_t, std::string_view>& value) {
    if (const auto* number = std::get_if<int64_t>(&value)) return sqlite3_bind_int64(statement, place, *number);
    const std::string_view text = std::get<std::string_view>(value);
    return sqlite3_bind_text64(statement, place, text.empty() ? "" : text.data(), text.size(), SQLITE_STATIC,
                               SQLITE_UTF8);
}

std::variant<int64_t, std::string> ColumnValue(sqlite3_stmt* statement, int column) {
    if (sqlite3_column_type(statement, column) != SQLITE_TEXT) return int64_t{sqlite3_column_int64(statement, column)};
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
    return std::string(text, static_cast<size_t>(sqlite3_column_bytes(statement, column)));
}

}  // namespace

Database::Database(const std::filesystem::path& file) {
    if (!file.empty()) CreateForOwnerOnly(file);
    try {
        const std::string name = file.empty() ? ":memory:" : std::filesystem::absolute(file).string();
        if (sqlite3_open_v2(name.c_str(), &m_connection, SQLITE_OPEN_READWRITE, nullptr) != SQLITE_OK) Fail(name);
        sqlite3_busy_timeout(m_connection, 2000);  // somebody may be looking into it, or copying it
        RequireSound(name);
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = FULL");
        Run("CREATE TABLE IF NOT EXISTS versions (feature TEXT PRIMARY KEY, version INTEGER NOT NULL)");
    } catch (...) {
        Close();
        throw;
    }
}

Database::~Database() {
    Close();
}

void Database::Close() {
    for (const auto& [sql, statement] : m_statements) sqlite3_finalize(statement.prepared);
    sqlite3_close(m_connection);
    if (m_claim >= 0) ::close(m_claim);  // last: closing any descriptor of the file ends SQLite's own locks
}

void Database::Claim() {
    const char* const file = sqlite3_db_filename(m_connection, "main");
    if (!file || !*file) return;  // in memory
    m_claim = ::open(file, O_RDONLY | O_CLOEXEC);
    // A file system without locks keeps nobody out.
    if (::flock(m_claim, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    throw std::runtime_error("another server already uses " + std::string(file));
}

// Before anything is written. Not even the journal is folded into a damaged file: both are left for who can save them.
// A large one is not read through: everybody would wait for minutes. To copy it fails where a table is damaged.
void Database::RequireSound(const std::string& name) {
    constexpr std::uintmax_t kMostBytesToCheck = 256 * 1024 * 1024;
    std::error_code error;  // in memory: there is no file
    const std::uintmax_t bytes = std::filesystem::file_size(name, error);
    const bool isLarge = !error && bytes > kMostBytesToCheck;
    const char* const check = isLarge ? "SELECT 'ok' FROM sqlite_schema LIMIT 1" : "PRAGMA quick_check(1)";
    sqlite3_db_config(m_connection, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    bool isSound = false;
    const auto readVerdict = [](void* verdict, int, char** row, char**) {
        *static_cast<bool*>(verdict) = row[0] && std::string_view(row[0]) == "ok";
        return 0;
    };
    const int result = sqlite3_exec(m_connection, check, readVerdict, &isSound, nullptr);
    if (result != SQLITE_OK && result != SQLITE_CORRUPT && result != SQLITE_NOTADB) Fail(name);
    if (result != SQLITE_OK || !isSound) {
        throw std::runtime_error(name +
                                 " is damaged; it holds all progress: move it away, together with the -wal and -shm "
                                 "beside it; then put a copy back, or begin anew");
    }
    sqlite3_db_config(m_connection, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 0, nullptr);
}

void Database::Fail(std::string_view doing) const {
    throw std::runtime_error("database: " + std::string(sqlite3_errmsg(m_connection)) + ": " + std::string(doing));
}

sqlite3_stmt* Database::Prepared(Sql sql) {
    auto& [statement, runs] = m_statements[sql.text];
    if (!statement && sqlite3_prepare_v2(m_connection, sql.text, -1, &statement, nullptr) != SQLITE_OK) Fail(sql.text);
    ++runs;
    return statement;
}

std::map<std::string, int> Database::TakeQueryCounts() {
    std::map<std::string, int> counts;
    for (auto& [sql, statement] : m_statements) {
        const int runs = std::exchange(statement.runs, 0);
        const std::string table = runs > 0 ? TableOf(sql) : "";
        if (!table.empty()) counts[table] += runs;
    }
    return counts;
}

int64_t Database::TakeSteps() {
    int64_t steps = 0;
    for (const auto& [sql, statement] : m_statements) {
        steps += sqlite3_stmt_status(statement.prepared, SQLITE_STMTSTATUS_VM_STEP, 1);
    }
    return steps;
}

std::vector<Row> Database::Read(Sql sql, Values values, size_t most) {
    sqlite3_stmt* statement = Prepared(sql);
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> resetAtTheEnd(statement, sqlite3_reset);
    if (sqlite3_bind_parameter_count(statement) != static_cast<int>(values.size())) Fail(sql.text);
    int place = 0;
    for (const auto& value : values) {
        if (BindValue(statement, ++place, value) != SQLITE_OK) Fail(sql.text);
    }
    std::vector<Row> rows;
    while (rows.size() < most) {
        const int step = sqlite3_step(statement);
        if (step == SQLITE_DONE) break;
        if (step != SQLITE_ROW) Fail(sql.text);
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            row.m_values.push_back(ColumnValue(statement, column));
        }
    }
    return rows;
}

std::vector<Row> Database::All(Sql sql, Values values) {
    return Read(sql, values, std::numeric_limits<size_t>::max());
}

std::optional<Row> Database::First(Sql sql, Values values) {
    std::vector<Row> rows = Read(sql, values, 1);
    if (rows.empty()) return std::nullopt;
    return std::move(rows.front());
}

int Database::Run(Sql sql, Values values) {
    All(sql, values);
    return sqlite3_changes(m_connection);
}

int Database::ChangesSoFar() const {
    return sqlite3_total_changes(m_connection);
}

void Database::Upgrade(std::string_view feature, std::span<const Sql> steps) {
    const std::optional<Row> stored = First("SELECT version FROM versions WHERE feature = ?", {feature});
    const auto version = static_cast<size_t>(stored ? stored->Int(0) : 0);
    if (version == steps.size()) return;
    if (version > steps.size()) {
        throw std::runtime_error("a newer version of Corvane has written the progress (" + std::string(feature) +
                                 "): update this one, too");
    }
    for (const Sql& step : steps.subspan(version)) Run(step);
    Run("INSERT OR REPLACE INTO versions VALUES (?, ?)", {feature, std::ssize(steps)});
}

Database::Transaction::Transaction(Database& database) : m_database(database) {
    m_database.Run("BEGIN IMMEDIATE");
}

Database::Transaction::~Transaction() {
    sqlite3* connection = m_database.m_connection;
    if (!sqlite3_get_autocommit(connection)) sqlite3_exec(connection, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit() {
    m_database.Run("COMMIT");
}

}  // namespace server
