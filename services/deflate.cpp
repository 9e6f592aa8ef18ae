/*
 * Packs and unpacks whole texts in memory with zlib. Deflate can size its output beforehand and
 * needs one call; Inflate can't know the size, so it grows its buffer step by step up to the
 * caller's limit.
 */
#include "services/deflate.h"

#include <zlib.h>

#include <algorithm>
#include <stdexcept>

namespace services {
namespace {

// A negative window size is how zlib is told to leave out header and checksum; both directions
// have to use the same form.
constexpr int c_withoutHeader = -MAX_WBITS;
constexpr std::size_t c_step = 64 * 1024;

Bytef* Bytes(std::string_view bytes) {
    return reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
}

}  // namespace

std::string Deflate(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, c_withoutHeader, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("Deflate is not available");
    // deflateBound is the worst case, so a single call with Z_FINISH has room for everything.
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = Bytes(bytes);
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = Bytes(packed);
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<std::string> Inflate(std::string_view bytes, std::size_t most) {
    z_stream stream{};
    if (inflateInit2(&stream, c_withoutHeader) != Z_OK) return std::nullopt;
    stream.next_in = Bytes(bytes);
    stream.avail_in = static_cast<uInt>(bytes.size());
    std::string unpacked;
    int result = Z_OK;
    while (result == Z_OK && stream.total_out <= most) {
        // One byte more than allowed, to tell a full result from one too long: with most = 100, a
        // 101st byte ends the loop and is refused below.
        unpacked.resize(std::min<std::size_t>(stream.total_out + c_step, most + 1));
        // Worked out anew in each round, as resize may have moved the buffer.
        stream.next_out = Bytes(unpacked) + stream.total_out;
        stream.avail_out = static_cast<uInt>(unpacked.size() - stream.total_out);
        result = inflate(&stream, Z_NO_FLUSH);
    }
    unpacked.resize(stream.total_out);
    inflateEnd(&stream);
    if (result != Z_STREAM_END || unpacked.size() > most) return std::nullopt;
    return unpacked;
}

}  // namespace services
