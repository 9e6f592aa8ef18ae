/*
 * Packs the files of a bundle into a zip archive and unpacks them again, both in memory.
 * WriteArchive leaves out whatever would make equal files differ, since ArchiveHash is taken over
 * the bytes. ReadArchive believes nothing the archive says of itself: it checks the name and kind
 * of an entry before unpacking it, and counts its bytes meanwhile. Much of the rest is about who
 * frees the library's objects.
 */
#include "services/bundles/archive.h"

#include <sys/stat.h>
#include <zip.h>

#include <algorithm>
#include <memory>

#include "engine/base/error.h"
#include "services/crypto.h"

namespace services {
namespace {

using ZipSource = std::unique_ptr<zip_source_t, decltype(&zip_source_free)>;
using Zip = std::unique_ptr<zip_t, decltype(&zip_discard)>;

// The library would write no file at all for an archive without entries: this is its end record alone.
const std::string c_emptyArchive = std::string("PK\5\6") + std::string(18, '\0');

Zip OpenZip(const ZipSource& source, int flags) {
    Zip zip(source ? zip_open_from_source(source.get(), flags, nullptr) : nullptr, zip_discard);
    if (!zip) throw engine::Error("the archive is damaged");
    // A second reference: the zip frees one when it is closed or discarded, and the ZipSource the
    // other. WriteArchive also needs it to read the memory after closing.
    zip_source_keep(source.get());  // both give it up
    return zip;
}

bool StaysInside(std::string_view name) {
    if (name.find('\\') != name.npos) return false;
    // Up to and including the size, so that a slash at the end leaves an empty last part. "a/b"
    // passes; "a/", "/a", "a//b", "../a" and the empty name don't.
    for (std::size_t begin = 0; begin <= name.size();) {
        const std::size_t end = std::min(name.find('/', begin), name.size());
        const std::string_view part = name.substr(begin, end - begin);
        if (part.empty() || part == "." || part == "..") return false;
        begin = end + 1;
    }
    return true;
}

bool IsPlainFile(zip_t* zip, zip_uint64_t index) {
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    if (zip_file_get_external_attributes(zip, index, 0, &system, &attributes) != 0) return false;
    // The upper half holds the Unix mode, if there is one. Zero means that none was written, which
    // passes as a plain file; a link or a folder has another kind.
    const auto kind = (attributes >> 16) & S_IFMT;
    return kind == 0 || kind == S_IFREG;
}

// Counts what comes out: headers may lie.
std::string ReadEntry(zip_t* zip, zip_uint64_t index, const std::string& name, std::uint64_t mostBytes) {
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(zip, index, 0), zip_fclose);
    std::string bytes;
    char piece[1 << 14];
    while (true) {
        const zip_int64_t count = file ? zip_fread(file.get(), piece, sizeof piece) : -1;
        if (count < 0) throw engine::Error("the archive's " + name + " is damaged");
        if (count == 0) return bytes;
        bytes.append(piece, static_cast<std::size_t>(count));
        // Checked after each piece, so at most one piece beyond the limit is ever held.
        if (bytes.size() > mostBytes) throw engine::Error("the archive's " + name + " is too large");
    }
}

void AddEntry(zip_t* zip, const std::string& name, const std::string& bytes) {
    // The first of January 1980, where DOS dates begin. With the current time, equal files would
    // give different archives.
    constexpr zip_uint16_t c_firstDay = (1 << 5) | 1;
    // The library neither copies nor frees the bytes: they must stay in place until zip_close has
    // read them.
    ZipSource source(zip_source_buffer(zip, bytes.data(), bytes.size(), 0), zip_source_free);
    const zip_int64_t index = source ? zip_file_add(zip, name.c_str(), source.get(), ZIP_FL_ENC_UTF_8) : -1;
    if (index < 0) throw engine::Error(name + " can't be packed: " + zip_strerror(zip));
    // Once added, the source belongs to the archive. When adding fails, it's still freed here.
    static_cast<void>(source.release());
    zip_file_set_dostime(zip, static_cast<zip_uint64_t>(index), 0, c_firstDay, 0);
}

}  // namespace

std::string WriteArchive(const engine::BundleFiles& files) {
    if (files.empty()) return c_emptyArchive;
    const ZipSource memory(zip_source_buffer_create(nullptr, 0, 0, nullptr), zip_source_free);
    Zip zip = OpenZip(memory, ZIP_TRUNCATE);
    for (const auto& [name, bytes] : files) AddEntry(zip.get(), name, bytes);
    // Only here are the entries read and written. On failure the zip still exists, and its deleter
    // discards it.
    if (zip_close(zip.get()) != 0) throw engine::Error(std::string("no archive: ") + zip_strerror(zip.get()));
    // A successful close has freed it already, so the deleter must not run.
    static_cast<void>(zip.release());

    zip_stat_t written;
    if (zip_source_stat(memory.get(), &written) != 0 || zip_source_open(memory.get()) != 0)
        throw engine::Error("the archive can't be read back");
    std::string archive(written.size, '\0');
    zip_source_read(memory.get(), archive.data(), archive.size());
    zip_source_close(memory.get());
    return archive;
}

engine::BundleFiles ReadArchive(std::string_view archive, const ArchiveLimits& limits) {
    // Not the same as an archive without entries, which still has its end record of 22 bytes.
    if (archive.empty()) throw engine::Error("the archive is damaged");
    if (archive.size() > limits.archiveBytes) throw engine::Error("the archive is too large");
    const ZipSource memory(zip_source_buffer_create(archive.data(), archive.size(), 0, nullptr), zip_source_free);
    const Zip zip = OpenZip(memory, ZIP_RDONLY);
    const auto count = static_cast<zip_uint64_t>(zip_get_num_entries(zip.get(), 0));
    if (count > limits.entries) throw engine::Error("the archive has too many entries");

    engine::BundleFiles files;
    std::uint64_t room = limits.allBytes;
    for (zip_uint64_t index = 0; index < count; ++index) {
        // The name as stored, without conversion. A null one becomes empty, which StaysInside
        // refuses.
        const char* const written = zip_get_name(zip.get(), index, ZIP_FL_ENC_RAW);
        const std::string name = written ? written : "";
        if (!StaysInside(name)) throw engine::Error("the archive has a name that leads elsewhere");
        if (!IsPlainFile(zip.get(), index)) throw engine::Error("the archive's " + name + " is no plain file");
        if (files.contains(name)) throw engine::Error("the archive has " + name + " twice");
        // No entry can be larger than the room left, so the subtraction never wraps. With the
        // default limits, eight entries of 64 MiB use up all 512, and a ninth must be empty.
        room -= (files[name] = ReadEntry(zip.get(), index, name, std::min(room, limits.entryBytes))).size();
    }
    return files;
}

std::string ArchiveHash(std::string_view archive) {
    // The manifest and the cache both expect 32 characters, so another length here would break
    // them.
    return ToHex(Sha256(archive).substr(0, 16));
}

}  // namespace services
