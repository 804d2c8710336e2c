#include "sdk/core/HttpProfiling.h"

#include <algorithm>
#include <atomic>

namespace sdk {

BlittableString128::BlittableString128(std::string_view text) {
  const auto continues = [](char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; };
  std::size_t length = std::min(text.size(), bytes_.size());
  while (length > 0 && length < text.size() && continues(text[length])) --length;
  std::copy_n(text.begin(), length, bytes_.begin());
}

std::string BlittableString128::ToString() const { return {bytes_.begin(), std::ranges::find(bytes_, '\0')}; }

std::size_t BlittableString128::GetHashCode() const {
  return std::hash<std::string_view>()({bytes_.data(), bytes_.size()});
}

std::int64_t HttpProfilerMeta::NextRequestId() {
  static std::atomic<std::int64_t> latest = 0;
  return ++latest;
}

}  // namespace sdk
