#include "game/save/merging/CloudSyncState.h"

#include <charconv>
#include <iterator>

#include "engine/platform/Preferences.h"
#include "game/save/SaveData.h"
#include "game/save/merging/CloudWallet.h"

namespace game {
using engine::Preferences;

static const std::string StampPrefix = "VTL_CloudSynced_";

static std::string Stamp(const std::string& accountId, const SaveDataBase& section) {
  // FNV-1a of the bytes. Earlier releases hash units of UTF-16, with the same result: a wallet's JSON is plain ASCII.
  std::uint64_t hash = 0xcbf29ce484222325;
  for (const char c : section.ContentJson()) hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001b3;
  char digits[16];  // base::Format takes no unsigned numbers of 64 bits
  char* const end = std::to_chars(digits, std::end(digits), hash, 16).ptr;
  return accountId + "|" + std::string(digits, static_cast<std::size_t>(end - digits));
}

// Returns a stamp that fits no content. A section with this stamp counts as changed since the last sync.
static std::string Kept(const std::string& accountId) { return accountId + "|kept"; }
void CloudSyncState::NoteKept(const std::string& accountId) {
  for (const auto& section : SaveData::All()) {
    if (section->CloudWinsUnlessLocalChanged()) Preferences::Set(StampPrefix + section->Name(), Kept(accountId));
  }
  CloudWallet::ForgetShare();
  Preferences::Save();
}
bool CloudSyncState::IsKept(const std::string& accountId) {
  return Preferences::GetText(StampPrefix + WalletData().Name()) == Kept(accountId);
}

void CloudSyncState::MarkSynced(const std::string& accountId, const SaveDataBase* section) {
  if (!section || !section->CloudWinsUnlessLocalChanged()) return;
  Preferences::Set(StampPrefix + section->Name(), Stamp(accountId, *section));
  Preferences::Save();
}

bool CloudSyncState::LocalChangedSinceSync(const std::string& accountId, const SaveDataBase& section) {
  const std::string stored = Preferences::GetText(StampPrefix + section.Name());
  if (accountId.empty() || !stored.starts_with(accountId + "|")) return false;
  return stored != Stamp(accountId, section);
}

void CloudSyncState::Clear(const std::string& sectionName) { Preferences::Delete(StampPrefix + sectionName); }

}  // namespace game
