#include "engine/device/data_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <sstream>

#include "engine/base/error.h"
#include "engine/base/reset.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

class OpenFile {
public:
    OpenFile(const fs::path& path, int flags, mode_t mode = 0)
        : m_file(::open(path.c_str(), flags | O_CLOEXEC, mode)) {}
    ~OpenFile() {
        if (m_file >= 0) ::close(m_file);
    }
    OpenFile(const OpenFile&) = delete;

    bool Write(std::string_view content) {
        while (!content.empty()) {
            const ssize_t written = ::write(m_file, content.data(), content.size());
            if (written < 0 && errno != EINTR) return false;
            if (written > 0) content.remove_prefix(static_cast<std::size_t>(written));
        }
        return true;
    }
    bool Flush() { return ::fsync(m_file) == 0; }
    // False only when another holds it: a file system without locks keeps nobody out.
    bool Lock() { return ::flock(m_file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }
    explicit operator bool() const { return m_file >= 0; }

private:
    int m_file;
};

bool WriteWhole(const fs::path& path, std::string_view content, Readers readers) {
    ::unlink(path.c_str());  // one that was left over would keep its readers
    OpenFile file(path, O_WRONLY | O_CREAT | O_TRUNC, readers == Readers::OwnerOnly ? 0600 : 0644);
    return file && file.Write(content) && file.Flush();
}

struct FolderState {
    fs::path folder;
    bool temporary = false;
    std::optional<OpenFile> claim;

    ~FolderState() { Forget(); }
    void Forget() {
        std::error_code ignored;
        if (temporary) fs::remove_all(folder, ignored);
        folder.clear();
        temporary = false;
        claim.reset();
    }
};

// Unlike other process state destroyed at the end, for the temporary folder's sake.
FolderState& TheFolder() {
    static FolderState state;
    static const bool resets = (OnReset([] { state.Forget(); }), true);
    static_cast<void>(resets);
    return state;
}

}  // namespace

void WriteFileSafely(const fs::path& file, std::string_view content, Readers readers) {
    std::error_code ignored;  // a folder that can't be made shows in the writing
    fs::create_directories(file.parent_path(), ignored);
    fs::path unfinished = file;
    unfinished += ".new";
    if (!WriteWhole(unfinished, content, readers) || ::rename(unfinished.c_str(), file.c_str()) != 0) {
        throw Error("cannot write " + file.string() + ": " + std::strerror(errno));
    }
    // The new name must outlive a power cut, too. Some file systems can't promise it; the file is whole all the same.
    OpenFile(file.parent_path(), O_RDONLY | O_DIRECTORY).Flush();
}

std::optional<std::string> ReadFile(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) return std::nullopt;
    std::ostringstream content;
    content << stream.rdbuf();
    return std::move(content).str();
}

fs::path DataFolder::OfPlayer() {
    const auto setting = [](const char* name) { return std::getenv(name) ? std::getenv(name) : std::string(); };
    if (const fs::path own = setting("CORVANE_DATA"); !own.empty()) {
        return own.has_filename() ? own : own.parent_path();  // a shell completes a folder with "/"
    }
    if (const std::string data = setting("XDG_DATA_HOME"); !data.empty()) return fs::path(data) / "corvane";
    if (const std::string home = setting("HOME"); !home.empty()) return fs::path(home) / ".local/share/corvane";
    throw Error("no folder for the player's data: set CORVANE_DATA");
}

void DataFolder::Open(fs::path folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) throw Error("cannot use " + folder.string() + " for the player's data: " + error.message());
    TheFolder().Forget();
    TheFolder().folder = std::move(folder);
}

void DataFolder::Claim() {
    if (TheFolder().claim.emplace(Path(), O_RDONLY | O_DIRECTORY).Lock()) return;
    throw Error("the game already runs with the data in " + Path().string() +
                "; to start a second one, give it another folder with CORVANE_DATA=FOLDER");
}

const fs::path& DataFolder::Path() {
    FolderState& state = TheFolder();
    if (!state.folder.empty()) return state.folder;
    std::string name = (fs::temp_directory_path() / "corvane-XXXXXX").string();
    if (!::mkdtemp(name.data())) throw Error("cannot make a temporary folder: " + std::string(std::strerror(errno)));
    state.folder = name;
    state.temporary = true;
    return state.folder;
}

}  // namespace engine
