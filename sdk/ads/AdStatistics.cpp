#include "sdk/ads/AdStatistics.h"

#include "engine/platform/Preferences.h"

namespace sdk {

void StoredAdCounter::Set(int count) { engine::Preferences::Set(key_, count); }
int StoredAdCounter::Get() const { return engine::Preferences::GetInt(key_); }

}  // namespace sdk
