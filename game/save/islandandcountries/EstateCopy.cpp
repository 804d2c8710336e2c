#include "game/save/islandandcountries/EstateCopy.h"

#include <exception>

#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "game/save/PrefsDates.h"
#include "sdk/core/Compression.h"
#include "sdk/core/Crypto.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS(EstateCopy, time, phone, texts, numbers, shares)

void EstateCopy::Add(const std::string& key) {
  // The preferences return the given value if the stored one has another type.
  if (Preferences::GetInt(key, 0) == Preferences::GetInt(key, 1)) {
    numbers[key] = Preferences::GetInt(key);
  } else if (Preferences::GetFloat(key, 0) == Preferences::GetFloat(key, 1)) {
    shares[key] = Preferences::GetFloat(key);
  } else {
    texts[key] = Preferences::GetText(key);
  }
}

// Packed, since the world map is long, and since a row of the cloud would double its many quotes again and again.
std::string EstateCopy::Pack() const {
  return sdk::Crypto::ToBase64(sdk::Compress(sdk::CompressionAlgo::GZip, base::ToJson(*this)));
}

EstateCopy EstateCopy::Unpack(const std::string& text) {
  constexpr std::size_t most = 4'000'000;  // bytes
  EstateCopy copy;
  if (text.empty()) return copy;
  try {
    base::FromJson(sdk::Decompress(sdk::CompressionAlgo::GZip, sdk::Crypto::FromBase64(text), most), copy);
  } catch (const std::exception& error) {
    base::LogWarning("[Estate] A copy is damaged, and is ignored: {}", error.what());
  }
  if (!PrefsDates::IsMoment(copy.time)) copy.time = 0;
  return copy;
}

}  // namespace game
