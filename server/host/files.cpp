/*
 * Finds the file that a request's target names, below one of the configured folders. Get decodes
 * the target, tries the variant in the wanted language and then the plain path, and adds the
 * content type and the number of bytes to send. Read prefers a replaced text to the disk, and
 * earlier folders to later ones. A path is tested twice, as text in PathOf and with its links
 * resolved in FileInside, and a failure at either step ends as an empty answer.
 */
#include "server/host/files.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <sstream>

namespace server {
namespace {

namespace fs = std::filesystem;

constexpr std::pair<std::string_view, const char*> c_contentTypes[] = {{".json", "application/json"},
                                                                       {".html", "text/html; charset=utf-8"},
                                                                       {".rss", "application/rss+xml"},
                                                                       {".xml", "application/xml"},
                                                                       {".png", "image/png"}};

// The case of the letters counts: "a.PNG" goes out as plain bytes.
std::string ContentTypeOf(std::string_view path) {
    for (const auto& [ending, type] : c_contentTypes) {
        if (path.ends_with(ending)) return type;
    }
    return "application/octet-stream";
}

// Nothing for a target that could name anything but a visible file further down.
std::optional<std::string> PathOf(std::string_view target) {
    // Cut off before decoding, so that "%3F" remains a question mark within a name and starts no
    // query.
    target = target.substr(0, target.find_first_of("?#"));
    std::string path;
    for (size_t i = 0; i < target.size(); ++i) {
        unsigned char byte = target[i];
        if (byte == '%') {
            const char* digits = target.data() + i + 1;
            // The count includes the percent sign, hence 3. Both digits must be consumed, which
            // refuses "%2" at the end as well as "%2g".
            if (target.size() - i < 3 || std::from_chars(digits, digits + 2, byte, 16).ptr != digits + 2) return {};
            i += 2;
        }
        // Tested after decoding, so "%00" and "%5c" are refused like the bytes themselves.
        if (byte < ' ' || byte == '\\') return {};
        path += static_cast<char>(byte);
    }
    // Also on the decoded text, so "%2e%2e" counts as "..". A double slash has to go because
    // "//etc" would leave "/etc" below, and joining an absolute path to a folder discards the
    // folder.
    if (!path.starts_with('/') || path.find("/.") != path.npos || path.find("//") != path.npos) return {};
    return path.substr(1);
}

// "a/b.html" for "?lang=de_de" is "a/b.de_de.html"; empty for none, and for what is no name of a language.
std::string PathInLanguage(std::string_view target, const std::string& path) {
    constexpr std::string_view c_parameter = "lang=", c_letters = "abcdefghijklmnopqrstuvwxyz_";
    // Without a "?" the search begins at the target's end and finds nothing, so "lang=" in a
    // file's name isn't taken for the parameter.
    const std::size_t start = target.find(c_parameter, std::min(target.find('?'), target.size()));
    const std::size_t ending = path.rfind('.');
    if (start == target.npos || ending == path.npos) return {};
    std::string_view language = target.substr(start + c_parameter.size());
    // Ends at the first other character, such as "&". No dot or slash can get through, so the
    // language can't lead to another folder.
    language = language.substr(0, language.find_first_not_of(c_letters));
    return language.empty() ? "" : path.substr(0, ending + 1) + std::string(language) + path.substr(ending);
}

// With all links followed.
std::optional<fs::path> FileInside(const fs::path& folder, const std::string& path) {
    std::error_code error;
    const fs::path root = fs::canonical(folder, error);
    if (error) return {};
    const fs::path file = fs::canonical(root / path, error);
    if (error || !fs::is_regular_file(file, error)) return {};
    // Compares whole components, and the root must be used up: a link that leads outside fails,
    // and "/data/files2" doesn't pass for something inside "/data/files".
    if (std::ranges::mismatch(root, file).in1 != root.end()) return {};
    return file;
}

}  // namespace

std::optional<Files::Answer> Files::Get(std::string_view target) const {
    const std::optional<std::string> path = PathOf(target);
    // Hiding a path hides its variants in other languages too, since the plain path is tested
    // before they are tried.
    if (!path || m_hidden.contains(*path)) return {};
    const std::string inLanguage = PathInLanguage(target, *path);
    std::optional<Answer> answer = inLanguage.empty() ? std::nullopt : Read(inLanguage);
    if (!answer) answer = Read(*path);
    if (!answer) return {};
    answer->contentType = ContentTypeOf(*path);
    // Looked up by the plain path even when a variant is sent. The full size stays in the answer,
    // so a receiver can tell that bytes are lacking.
    const auto cut = m_cut.find(*path);
    answer->sizeToSend = cut == m_cut.end() ? answer->size : std::min(cut->second, answer->size);
    return answer;
}

std::optional<Files::Answer> Files::Read(const std::string& path) const {
    if (const auto replaced = m_replaced.find(path); replaced != m_replaced.end()) {
        return Answer{{}, std::make_unique<std::istringstream>(replaced->second), replaced->second.size()};
    }
    for (const fs::path& folder : m_folders) {
        const std::optional<fs::path> file = FileInside(folder, path);
        if (!file) continue;
        std::error_code error;
        Answer answer{{}, std::make_unique<std::ifstream>(*file, std::ios::binary), fs::file_size(*file, error)};
        // A file that can't be opened or measured leaves the turn to the next folder.
        if (!error && *answer.content) return answer;
    }
    return {};
}

// Undoes all three levers for the path at once; those that weren't set are no matter.
void Files::Restore(const std::string& path) {
    m_replaced.erase(path);
    m_hidden.erase(path);
    m_cut.erase(path);
}

}  // namespace server
