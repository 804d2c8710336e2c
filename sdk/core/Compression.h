#pragma once
#include <string>
#include <string_view>

#include "base/Record.h"

namespace sdk {

enum class CompressionAlgo { None, GZip, Deflate, Base64, Brotli };  // the numbers are stored in files
const base::EnumNames& NamesOf(CompressionAlgo);

std::string Compress(CompressionAlgo algo, std::string_view bytes);

// Throws InvalidData if the bytes are damaged, or if the result has more than `limit` bytes. Base64 ignores the limit.
// With None or an unknown algorithm, both functions return the bytes unchanged.
std::string Decompress(CompressionAlgo algo, std::string_view bytes, std::size_t limit);

}  // namespace sdk
