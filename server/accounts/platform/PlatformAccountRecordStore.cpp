#include "server/accounts/platform/PlatformAccountRecordStore.h"

#include "base/Errors.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
namespace {
using Type = NakamaLoginType;

// A record's format: player's user id, line feed, platform's user id.
struct Record {
  std::string nakamaUserId, platformUserId;
};
std::optional<Record> Parse(const std::string& value) {
  const std::size_t end = value.find('\n');
  if (end == std::string::npos || end == 0 || end + 1 == value.size()) return std::nullopt;
  return Record{value.substr(0, end), value.substr(end + 1)};
}
}  // namespace

PlatformAccountRecordStore::PlatformAccountRecordStore(std::shared_ptr<sdk::IKeychainService> keychainService)
    : keychain_(std::move(keychainService)) {
  if (!keychain_) throw base::ArgumentNullError("keychainService");
}

std::string PlatformAccountRecordStore::KeyFor(Type loginType) {
  return "nakama.platform_account." + NakamaLoginTypeNames::ToName(loginType);
}
bool PlatformAccountRecordStore::IsMalformed(const std::string& value) { return !value.empty() && !Parse(value); }

void PlatformAccountRecordStore::Save(Type loginType, const std::string& nakamaUserId,
                                      const std::string& platformUserId) const {
  if (nakamaUserId.empty() || platformUserId.empty()) return;
  keychain_->SetString(KeyFor(loginType), nakamaUserId + "\n" + platformUserId);
}

std::optional<std::string> PlatformAccountRecordStore::TryRead(Type loginType, const std::string& nakamaUserId) const {
  if (nakamaUserId.empty()) return std::nullopt;
  const std::optional<Record> record = Parse(keychain_->GetString(KeyFor(loginType)));
  return record && record->nakamaUserId == nakamaUserId ? std::optional(record->platformUserId) : std::nullopt;
}

std::vector<Type> PlatformAccountRecordStore::RecordedFor(const std::string& nakamaUserId) const {
  std::vector<Type> recorded;
  for (const Type loginType : AllLoginTypes) {
    const std::string value = keychain_->GetString(KeyFor(loginType));
    const std::optional<Record> record = Parse(value);
    if (record && record->nakamaUserId == nakamaUserId) recorded.push_back(loginType);
    if (record || value.empty()) continue;
    NakamaLogger::Auth().WarnTag("PlatformAccountRecordStore",
                                 "The {} platform account record is malformed; it is deleted.",
                                 NakamaLoginTypeNames::ToName(loginType));
    Delete(loginType);
  }
  return recorded;
}

void PlatformAccountRecordStore::Delete(Type loginType) const { keychain_->DeleteKey(KeyFor(loginType)); }
void PlatformAccountRecordStore::Clear() const {
  for (const Type loginType : AllLoginTypes) Delete(loginType);
}

}  // namespace server
