#pragma once
#include <string>
#include <string_view>

#include "base/Record.h"

namespace sdk {

enum class CompressionAlgo { None, GZip, Deflate, Base64, Brotli };  // the numbers are in stored files
const base::EnumNames& NamesOf(CompressionAlgo);

std::string Compress(CompressionAlgo algo, std::string_view bytes);

// InvalidData when it is damaged or has more than `limit` bytes. Unknown algorithms leave the bytes as they are.
std::string Decompress(CompressionAlgo algo, std::string_view bytes, std::size_t limit);

}  // namespace sdk
