#include "sdk/core/Compression.h"

#include <brotli/decode.h>
#include <brotli/encode.h>
#include <zlib.h>

#include <memory>

#include "base/Errors.h"
#include "sdk/core/Crypto.h"

namespace sdk {
ENUM_NAMES(CompressionAlgo, None, GZip, Deflate, Base64, Brotli)

namespace {
constexpr int gzipWindow = 15 + 16, rawWindow = -15;

Bytef* Input(std::string_view bytes) { return reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data())); }

[[noreturn]] void FailDamaged() { throw base::InvalidData("The compressed data is damaged."); }

std::string Deflate(std::string_view bytes, int window) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, window, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
    throw base::InvalidOperation("The compression library failed.");
  }
  std::string result(deflateBound(&stream, bytes.size()), '\0');
  stream.next_in = Input(bytes);
  stream.avail_in = static_cast<uInt>(bytes.size());
  stream.next_out = reinterpret_cast<Bytef*>(result.data());
  stream.avail_out = static_cast<uInt>(result.size());
  deflate(&stream, Z_FINISH);
  result.resize(stream.total_out);
  deflateEnd(&stream);
  return result;
}

// Calls `more` with a free output buffer until it writes nothing. `more` returns the part that it has written.
template <class More>
std::string Collect(std::size_t limit, More more) {
  std::string result;
  char piece[16384];
  while (const std::size_t count = more(piece, sizeof piece)) {
    if (result.size() + count > limit) throw base::InvalidData("The data is longer than its header says.");
    result.append(piece, count);
  }
  return result;
}

std::string Inflate(std::string_view bytes, int window, std::size_t limit) {
  z_stream stream{};
  if (inflateInit2(&stream, window) != Z_OK) throw base::InvalidOperation("The compression library failed.");
  const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, inflateEnd);
  stream.next_in = Input(bytes);
  stream.avail_in = static_cast<uInt>(bytes.size());
  int state = Z_OK;
  std::string result = Collect(limit, [&](char* piece, std::size_t size) -> std::size_t {
    if (state == Z_STREAM_END) return 0;
    stream.next_out = reinterpret_cast<Bytef*>(piece);
    stream.avail_out = static_cast<uInt>(size);
    state = inflate(&stream, Z_NO_FLUSH);
    if (state != Z_OK && state != Z_STREAM_END) FailDamaged();
    return size - stream.avail_out;
  });
  if (state != Z_STREAM_END || stream.avail_in != 0) FailDamaged();
  return result;
}

std::string BrotliPack(std::string_view bytes) {
  std::size_t size = BrotliEncoderMaxCompressedSize(bytes.size());
  std::string result(size, '\0');
  const bool done = BrotliEncoderCompress(0, BROTLI_DEFAULT_WINDOW, BROTLI_MODE_GENERIC, bytes.size(), Input(bytes),
                                          &size, reinterpret_cast<uint8_t*>(result.data()));
  if (!done) throw base::InvalidOperation("The compression library failed.");
  result.resize(size);
  return result;
}

std::string BrotliUnpack(std::string_view bytes, std::size_t limit) {
  const std::unique_ptr<BrotliDecoderState, decltype(&BrotliDecoderDestroyInstance)> decoder(
      BrotliDecoderCreateInstance(nullptr, nullptr, nullptr), BrotliDecoderDestroyInstance);
  std::size_t left = bytes.size();
  const uint8_t* next = Input(bytes);
  std::string result = Collect(limit, [&](char* piece, std::size_t size) {
    std::size_t room = size;
    auto* out = reinterpret_cast<uint8_t*>(piece);
    const auto state = BrotliDecoderDecompressStream(decoder.get(), &left, &next, &room, &out, nullptr);
    if (state == BROTLI_DECODER_RESULT_ERROR || state == BROTLI_DECODER_RESULT_NEEDS_MORE_INPUT) FailDamaged();
    return size - room;
  });
  if (!BrotliDecoderIsFinished(decoder.get()) || left != 0) FailDamaged();
  return result;
}
}  // namespace

std::string Compress(CompressionAlgo algo, std::string_view bytes) {
  switch (algo) {
    case CompressionAlgo::GZip:
      return Deflate(bytes, gzipWindow);
    case CompressionAlgo::Deflate:
      return Deflate(bytes, rawWindow);
    case CompressionAlgo::Base64:
      return Crypto::ToBase64(bytes);
    case CompressionAlgo::Brotli:
      return BrotliPack(bytes);
    default:
      return std::string(bytes);
  }
}

std::string Decompress(CompressionAlgo algo, std::string_view bytes, std::size_t limit) {
  switch (algo) {
    case CompressionAlgo::GZip:
      return Inflate(bytes, gzipWindow, limit);
    case CompressionAlgo::Deflate:
      return Inflate(bytes, rawWindow, limit);
    case CompressionAlgo::Base64:
      return Crypto::FromBase64(bytes);
    case CompressionAlgo::Brotli:
      return BrotliUnpack(bytes, limit);
    default:
      return std::string(bytes);
  }
}

}  // namespace sdk
