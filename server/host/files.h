#pragma once

#include <cstdint>
#include <filesystem>
#include <istream>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace server {

// What is served at the file address: the files below some named folders, and nothing else.
class Files {
public:
    struct Answer {
        std::string contentType;
        std::unique_ptr<std::istream> content;
        std::uint64_t size = 0;
        std::uint64_t sizeToSend = 0;  // less than the size only for a file that a test has cut
    };

    // The first folder that holds a path answers it.
    explicit Files(std::vector<std::filesystem::path> folders) : m_folders(std::move(folders)) {}

    // The target as a request names it: "/a/b%20c.json?query". Nothing means 404. With "lang=de_de" in the query
    // "b.de_de.html" goes before "b.html".
    std::optional<Answer> Get(std::string_view target) const;

    // Levers for tests. Paths are without the first "/"; each holds until Restore.
    void Replace(const std::string& path, std::string content) { m_replaced[path] = std::move(content); }
    void Hide(const std::string& path) { m_hidden.insert(path); }
    void Cut(const std::string& path, std::uint64_t afterBytes) { m_cut[path] = afterBytes; }
    void Restore(const std::string& path);

private:
    std::optional<Answer> Read(const std::string& path) const;

    std::vector<std::filesystem::path> m_folders;
    std::map<std::string, std::string> m_replaced;
    std::set<std::string> m_hidden;
    std::map<std::string, std::uint64_t> m_cut;
};

}  // namespace server
