/*
 * Packs and unpacks whole texts in memory with zlib, as raw DEFLATE or as gzip. The four public
 * functions differ only in the window they pass to Pack or Unpack. Both check the input's size
 * before a Stream narrows it to zlib's uInt, and Stream's destructor ends the zlib state, also
 * when an exception is thrown.
 */
#include "framework/encoding/Deflate.h"

#include <zlib.h>

#include <algorithm>
#include <stdexcept>

namespace quillon {

// By the size of its window, the library is told which form a stream has.
static constexpr int RawWindow = -MAX_WBITS;
static constexpr int GzipWindow = MAX_WBITS + 16;

/// One packing or unpacking, which frees its memory on every way out.
struct Stream : z_stream {
  // `end` must fit the init call that follows: deflateEnd for deflateInit2, inflateEnd for
  // inflateInit2. Zeroing z_stream selects zlib's own allocator.
  Stream(std::string_view input, int (*end)(z_stream*)) : z_stream(), End(end) {
    next_in = reinterpret_cast<Bytef*>(const_cast<char*>(input.data()));
    avail_in = uInt(input.size());
  }
  // A copy would share zlib's state, which may be freed only once.
  Stream(const Stream&) = delete;
  ~Stream() { End(this); }

  /// Has the library fill the text from `filled` on.
  void FillFrom(std::size_t filled, std::string& text) {
    next_out = reinterpret_cast<Bytef*>(text.data() + filled);
    avail_out = uInt(text.size() - filled);
  }

  int (*End)(z_stream*);
};

static std::string Pack(std::string_view bytes, int window) {
  if (bytes.size() > LargestInflated) throw std::runtime_error("the text is too large to be packed");
  Stream stream(bytes, deflateEnd);
  if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, window, 8, Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::bad_alloc();
  // Asked after the init, because the bound depends on the window and header chosen there. With
  // that much room, one deflate call with Z_FINISH completes the stream.
  std::string packed(deflateBound(&stream, uLong(bytes.size())), '\0');
  stream.FillFrom(0, packed);
  if (deflate(&stream, Z_FINISH) != Z_STREAM_END) throw std::runtime_error("the text can't be packed");
  packed.resize(stream.total_out);
  return packed;
}

static std::string Unpack(std::string_view packed, std::size_t largest, int window) {
  if (packed.size() > LargestInflated) throw std::runtime_error("the packed text is too large");
  Stream stream(packed, inflateEnd);
  if (inflateInit2(&stream, window) != Z_OK) throw std::bad_alloc();

  std::string bytes(std::min(packed.size() * 8 + 64, largest), '\0');
  stream.FillFrom(0, bytes);
  int state;
  // A full buffer is doubled up to `largest`: 100 packed bytes begin with 864, then get 1728.
  // Resizing may move the text, so FillFrom must set next_out again.
  while ((state = inflate(&stream, Z_NO_FLUSH)) == Z_OK && stream.avail_out == 0) {
    if (bytes.size() == largest) throw std::runtime_error("the packed text grows too large");
    const std::size_t filled = bytes.size();
    bytes.resize(std::min(filled * 2, largest));
    stream.FillFrom(filled, bytes);
  }
  if (state != Z_STREAM_END) {
    throw std::runtime_error(state == Z_DATA_ERROR ? "this is no packed text" : "the packed text is cut off");
  }
  bytes.resize(stream.total_out);
  return bytes;
}

std::string Deflate(std::string_view bytes) { return Pack(bytes, RawWindow); }
std::string Inflate(std::string_view stream, std::size_t largest) { return Unpack(stream, largest, RawWindow); }
std::string Gzip(std::string_view bytes) { return Pack(bytes, GzipWindow); }
std::string Gunzip(std::string_view stream, std::size_t largest) { return Unpack(stream, largest, GzipWindow); }

}  // namespace quillon
