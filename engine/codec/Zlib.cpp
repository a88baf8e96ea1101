/*
 * Packs bytes into a zlib stream and unpacks them again, on a stream that belongs to the calling
 * thread and is reset before each use. Stream holds only pointers into the input and the result;
 * zlib's own total_out tells how far the result is filled.
 */
#include "engine/codec/Zlib.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <new>
#include <zlib.h>

namespace {

constexpr int Level = 6;

// Each thread keeps one stream to compress and one to decompress: creating a stream takes longer than compressing most messages.
struct Stream : z_stream {
    using Function = int (*)(z_stream*);

    Stream(Function begin, Function end) : z_stream{}, End(end) {
        if (begin(this) != Z_OK)
            throw std::bad_alloc();
    }
    ~Stream() { End(this); }
    Stream(const Stream&) = delete;

    void Take(std::string_view bytes) {
        next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
        avail_in = static_cast<uInt>(bytes.size());
    }
    // Points zlib at the part of the result that is still free. Has to be called again after each
    // resize, which may move the string's memory.
    void WriteInto(std::string& result) {
        next_out = reinterpret_cast<Bytef*>(result.data()) + total_out;
        avail_out = static_cast<uInt>(result.size() - total_out);
    }

    Function End;
};

}  // namespace

std::string Zlib::Compress(std::string_view bytes) {
    thread_local Stream stream([](z_stream* z) { return deflateInit(z, Level); }, deflateEnd);
    deflateReset(&stream);
    // deflateBound gives an upper limit for the output, so a single deflate call with Z_FINISH has
    // room to complete the stream.
    std::string result(deflateBound(&stream, bytes.size()), '\0');
    stream.Take(bytes);
    stream.WriteInto(result);
    deflate(&stream, Z_FINISH);
    result.resize(stream.total_out);
    return result;
}

std::string Zlib::Decompress(std::string_view bytes) {
    thread_local Stream stream([](z_stream* z) { return inflateInit(z); }, inflateEnd);
    inflateReset(&stream);
    stream.Take(bytes);
    // The final size isn't known: 10 bytes start with room for 64, which doubles to 128, 256 and
    // so on until the stream ends.
    std::string result(std::max<std::size_t>(bytes.size() * 4, 64), '\0');
    for (;;) {
        stream.WriteInto(result);
        const int state = inflate(&stream, Z_NO_FLUSH);
        if (state == Z_STREAM_END)
            break;
        if (state != Z_OK || stream.avail_out != 0)  // with room left, the stream has ended too early
            throw FormatError("These bytes are no zlib stream.");
        result.resize(result.size() * 2);
    }
    result.resize(stream.total_out);
    return result;
}
