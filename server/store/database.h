#pragma once

#include <cstdint>
#include <filesystem>
#include <initializer_list>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace server {

// A statement's text. Only a literal becomes one, so nothing that a client sent can.
struct Sql {
    consteval Sql(const char* literal) : text(literal) {}
    const char* text;
};

// One row of a query's result, by column.
class Row {
public:
    int64_t Int(size_t column) const { return std::get<int64_t>(m_values.at(column)); }
    const std::string& Text(size_t column) const { return std::get<std::string>(m_values.at(column)); }

private:
    friend class Database;
    std::vector<std::variant<int64_t, std::string>> m_values;  // NULL reads as 0
};

// What lasts, in a SQLite file that only its owner can read. Every failure raises std::runtime_error.
class Database {
public:
    using Values = std::initializer_list<std::variant<int64_t, std::string_view>>;

    explicit Database(const std::filesystem::path& file);  // empty: in memory. One found damaged is left as it is
    Database(const Database&) = delete;
    ~Database();

    // Keeps other servers off the file until this object ends, but nobody who reads or copies it. Raises an error when
    // another has claimed it.
    void Claim();

    int Run(Sql sql, Values values = {});  // how many rows it changed
    std::vector<Row> All(Sql sql, Values values = {});
    std::optional<Row> First(Sql sql, Values values = {});
    int ChangesSoFar() const;                      // grows with each row that is written
    std::map<std::string, int> TakeQueryCounts();  // how often each table was asked since the last call
    int64_t TakeSteps();                           // of SQLite's machine since the last call: work without a clock

    // Runs the steps that this file hasn't seen yet: the version of a feature's tables is the number of its steps.
    void Upgrade(std::string_view feature, std::span<const Sql> steps);

    // All or nothing: what was not committed is undone at the end of the scope.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        Transaction(const Transaction&) = delete;
        ~Transaction();
        void Commit();  // on disk when it returns

    private:
        Database& m_database;
    };

private:
    std::vector<Row> Read(Sql sql, Values values, size_t most);
    sqlite3_stmt* Prepared(Sql sql);
    void RequireSound(const std::string& name);
    [[noreturn]] void Fail(std::string_view doing) const;
    void Close();

    sqlite3* m_connection = nullptr;
    int m_claim = -1;  // a descriptor
    struct Statement {
        sqlite3_stmt* prepared = nullptr;
        int runs = 0;  // since they were last taken
    };
    std::unordered_map<const char*, Statement> m_statements;
};

}  // namespace server
