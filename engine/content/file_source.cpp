/*
 * Reads content files, from memory where their bytes are held there, else from the disk.
 */
#include "engine/content/file_source.h"

#include <fstream>
#include <sstream>

namespace engine {

std::unique_ptr<std::istream> FileSource::Open() const {
    if (bytes) return std::make_unique<std::istringstream>(*bytes);
    return std::make_unique<std::ifstream>(path, std::ios::binary);
}

std::string FileSource::Read() const {
    if (bytes) return *bytes;
    std::ostringstream all;
    // Inserting from a missing file only sets failbit on `all`; its text stays empty.
    all << Open()->rdbuf();
    return std::move(all).str();
}

}  // namespace engine
