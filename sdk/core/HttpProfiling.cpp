#include "sdk/core/HttpProfiling.h"

#include <algorithm>
#include <atomic>

#include "base/Letters.h"

namespace sdk {

BlittableString128::BlittableString128(std::string_view text) {
  std::size_t end = std::min(text.size(), bytes_.size());
  while (end > 0 && end < text.size() && !base::BeginsLetter(text[end])) --end;
  std::ranges::copy(text.substr(0, end), bytes_.begin());
}

std::string BlittableString128::ToString() const { return {bytes_.begin(), std::ranges::find(bytes_, '\0')}; }

std::size_t BlittableString128::GetHashCode() const {
  constexpr std::size_t half = 64;
  const std::hash<std::string_view> hash;
  return hash({bytes_.data(), half}) ^ hash({bytes_.data() + half, half});
}

std::int64_t HttpProfilerMeta::NextRequestId() {
  static std::atomic<std::int64_t> latest = 0;
  return ++latest;
}

}  // namespace sdk
