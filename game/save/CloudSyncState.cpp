#include "game/save/CloudSyncState.h"

#include <charconv>
#include <iterator>

#include "engine/platform/Preferences.h"
#include "game/save/CloudWallet.h"
#include "game/save/SaveData.h"

namespace game {
using engine::Preferences;

static const std::string ReplaceKey = "VTL_CloudReplaceFor", StampPrefix = "VTL_CloudSynced_", unknownAccount = "1",
                         chosenKey = "VTL_CloudChosen", ownerKey = "VTL_CloudOwner";

static std::string Stamp(const std::string& accountId, const SaveDataBase& section) {
  // FNV-1a. Earlier releases take units of UTF-16, which are these bytes: a wallet has only numbers.
  std::uint64_t hash = 0xcbf29ce484222325;
  for (const char c : section.ContentJson()) hash = (hash ^ static_cast<unsigned char>(c)) * 0x100000001b3;
  char digits[16];  // Format knows no numbers of 64 bits without a sign
  char* const end = std::to_chars(digits, std::end(digits), hash, 16).ptr;
  return accountId + "|" + std::string(digits, static_cast<std::size_t>(end - digits));
}

std::string CloudSyncState::ReplacePendingFor() { return Preferences::GetText(ReplaceKey); }
void CloudSyncState::SetReplacePendingFor(const std::string& accountId) {
  accountId.empty() ? Preferences::Delete(ReplaceKey) : Preferences::Set(ReplaceKey, accountId);
  Preferences::Save();
}
bool CloudSyncState::IsReplacePendingFor(const std::string& accountId) {
  const std::string pending = ReplacePendingFor();
  return !pending.empty() && (pending == accountId || pending == unknownAccount);
}

void CloudSyncState::NoteChoiceOf(const std::string& accountId) {
  Preferences::Set(chosenKey, accountId.empty() ? unknownAccount : accountId);
  Preferences::Save();
}
void CloudSyncState::ForgetChoice() { Preferences::Delete(chosenKey); }
bool CloudSyncState::IsChosen(const std::string& accountId) {
  const std::string chosen = Preferences::GetText(chosenKey);
  return !chosen.empty() && (chosen == accountId || chosen == unknownAccount);
}
std::string CloudSyncState::Owner() { return Preferences::GetText(ownerKey); }
bool CloudSyncState::IsOwner(const std::string& accountId) { return Owner() == accountId; }
bool CloudSyncState::IsTakenOverBy(const std::string& accountId) { return IsChosen(accountId) && !IsOwner(accountId); }
void CloudSyncState::NoteOwner(const std::string& accountId) {
  Preferences::Delete(chosenKey);
  Preferences::Delete(ReplaceKey);
  Preferences::Set(ownerKey, accountId);
  Preferences::Save();
}

// A stamp of nothing that the device has ever held: all of it has changed since.
static std::string Kept(const std::string& accountId) { return accountId + "|kept"; }
void CloudSyncState::NoteKept(const std::string& accountId) {
  ForgetChoice();
  SetReplacePendingFor("");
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
