#include "spare/common/CompressionUtils.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "base/Errors.h"

// The compressed text consists of two kinds of pieces:
//   000LLLLL                      the next L + 1 bytes are copied unchanged
//   LLLDDDDD [LLLLLLLL] DDDDDDDD  L + 2 bytes are repeated from D + 1 bytes back
// The second L exists only if the first L is 7, and is added to it.
namespace game {
namespace {
constexpr std::size_t longestPlain = 32, longestRepeat = 264, farthest = 8192, shortestRepeat = 3;

void AddPlain(std::string_view text, std::vector<std::uint8_t>& packed) {
  for (; !text.empty(); text.remove_prefix(std::min(text.size(), longestPlain))) {
    const std::string_view piece = text.substr(0, longestPlain);
    packed.push_back(static_cast<std::uint8_t>(piece.size() - 1));
    packed.insert(packed.end(), piece.begin(), piece.end());
  }
}

void AddRepeat(std::size_t length, std::size_t back, std::vector<std::uint8_t>& packed) {
  const std::size_t more = length - 2, distance = back - 1;
  packed.push_back(static_cast<std::uint8_t>(std::min<std::size_t>(more, 7) << 5 | distance >> 8));
  if (more >= 7) packed.push_back(static_cast<std::uint8_t>(more - 7));
  packed.push_back(static_cast<std::uint8_t>(distance & 255));
}
}  // namespace

std::vector<std::uint8_t> CompressionUtils::Compress(std::string_view text) {
  std::vector<std::uint8_t> packed;
  std::unordered_map<std::string_view, std::size_t> seen;  // last position of each group of three letters
  std::size_t plain = 0, at = 0;  // the first letter that is not compressed yet, and the current letter
  while (at + shortestRepeat <= text.size()) {
    const auto [entry, isNew] = seen.try_emplace(text.substr(at, shortestRepeat), at);
    const std::size_t before = std::exchange(entry->second, at);
    if (isNew || at - before > farthest) {
      ++at;
      continue;
    }
    const std::size_t limit = std::min(longestRepeat, text.size() - at);
    std::size_t length = shortestRepeat;
    while (length < limit && text[before + length] == text[at + length]) ++length;
    AddPlain(text.substr(plain, at - plain), packed);
    AddRepeat(length, at - before, packed);
    plain = at += length;
  }
  AddPlain(text.substr(plain), packed);
  return packed;
}

std::string CompressionUtils::Uncompress(const std::vector<std::uint8_t>& bytes) {
  std::string text;
  std::size_t at = 0;
  const auto next = [&]() -> std::size_t {
    if (at == bytes.size()) throw base::InvalidData("The packed text ends too early.");
    return bytes[at++];
  };
  while (at < bytes.size()) {
    const std::size_t head = next();
    if (head < longestPlain) {
      for (std::size_t i = 0; i <= head; ++i) text += static_cast<char>(next());
      continue;
    }
    std::size_t length = (head >> 5) + 2;
    if (length == 9) length += next();
    const std::size_t back = ((head & 31) << 8 | next()) + 1;
    if (back > text.size()) throw base::InvalidData("The packed text refers to a position before its beginning.");
    for (; length > 0; --length) text += text[text.size() - back];
  }
  return text;
}

}  // namespace game
