#include "game/save/merging/CloudWallet.h"

#include <algorithm>
#include <optional>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/SavedRecord.h"
#include "game/save/SaveData.h"
#include "game/save/merging/CloudSyncState.h"
#include "sdk/identity/IdentityPackage.h"

namespace game {
using engine::Preferences;
using Amounts = std::vector<std::int64_t>;

RECORD_FIELDS(CloudWallet::Brought, uploads, amounts)
RECORD_FIELDS_WITH_BASE(CloudWallet, WalletData, _brought, _progressId)

static constexpr const char* ShareKey = "VTL_CloudWallet";

// What a device remembers about its uploads.
struct WalletUploads {
  // All ids that this device has had since the cloud's last answer. Each change of player gives the device a new id.
  std::vector<std::string> devices;
  std::int64_t uploads = 0;  // uploads that this device has begun
  // What this device has added to the cloud, as last confirmed. Kept here because earlier releases drop it from the
  // cloud.
  Amounts brought;
  static const base::Record& Fields();
};
RECORD_FIELDS(WalletUploads, devices, uploads, brought)

// What the phone from which this one was set up had added in total at that time. Both phones know this amount, and the
// first one that goes online brings what the cloud lacks of it.
struct CopiedShare : WalletUploads {
  Amounts own;
  static const base::Record& Fields();
};
RECORD_FIELDS_WITH_BASE(CopiedShare, WalletUploads, own)

// What this device remembers about the wallet of one account. Stored together with each change that a merge with the
// cloud makes to the local wallet.
struct WalletShare : WalletUploads {
  std::string account;
  Amounts fromElsewhere;   // the part of the balances here that comes from other devices; the rest is this device's own
  std::string copiedFrom;  // IdentityPackage::CopiedFromKey when this was written
  std::vector<CopiedShare> copied;
  static const base::Record& Fields();
};
RECORD_FIELDS_WITH_BASE(WalletShare, WalletUploads, account, fromElsewhere, copiedFrom, copied)

static Amounts Sum(Amounts amounts, const Amounts& others, int sign = 1) {
  amounts.resize(std::max(amounts.size(), others.size()));
  for (std::size_t i = 0; i < others.size(); ++i) amounts[i] += sign * others[i];
  return amounts;
}
static Amounts Difference(Amounts amounts, const Amounts& others) { return Sum(std::move(amounts), others, -1); }
static bool IsNothing(const Amounts& amounts) { return std::ranges::count(amounts, 0) == std::ssize(amounts); }

static std::optional<WalletShare> ShareOf(const std::string& account) {
  WalletShare share;
  const bool isKnown = SavedRecord::Read(ShareKey, share) && share.account == account;
  return isKnown && !account.empty() ? std::optional(share) : std::nullopt;
}
static void Remember(const WalletShare& share) { SavedRecord::Write(ShareKey, share); }
static std::string CopiedFrom() { return Preferences::GetText(sdk::IdentityPackage::CopiedFromKey); }
void CloudWallet::NotePhone(const std::string& device) {
  WalletShare share;
  if (!SavedRecord::Read(ShareKey, share) || share.account.empty()) return;
  if (share.copiedFrom == CopiedFrom()) return;
  share.copiedFrom = CopiedFrom();
  const Amounts balances = SaveData::Wallet().Balances();
  CopiedShare copied;
  static_cast<WalletUploads&>(copied) = share;
  copied.own = Difference(balances, share.fromElsewhere);
  share.copied.push_back(copied);
  share.devices = {device};
  share.brought.clear();
  share.fromElsewhere = balances;
  Remember(share);
  Preferences::Save();
}
void CloudWallet::ForgetShare() { Preferences::Delete(ShareKey); }
void CloudWallet::Forget() {
  ForgetShare();
  CloudSyncState::Clear(WalletData().Name());
}

std::string CloudWallet::Json() const { return base::ToJson(*this); }
bool CloudWallet::ReadJson(std::string_view text, bool* isWhole) {
  constexpr std::int64_t most = std::int64_t{1} << 40;  // far beyond what any device can bring
  base::FromJson(text, *this);  // a failure is ignored: damaged shares are no reason to refuse the balances
  for (auto& [device, brought] : _brought) {
    brought.uploads = std::clamp<std::int64_t>(brought.uploads, 0, most);
    for (std::int64_t& amount : brought.amounts) amount = std::clamp(amount, -most, most);
  }
  return WalletData::ReadJson(text, isWhole);
}

CloudWallet::Brought CloudWallet::BroughtBy(const std::string& device) const {
  const auto known = _brought.find(device);
  return known == _brought.end() ? Brought() : known->second;
}

// Returns the part of a device's amounts that these balances already contain.
Amounts CloudWallet::ArrivedOf(const WalletUploads& share) const {
  const Brought* latest = nullptr;
  for (const std::string& device : share.devices) {
    const auto known = _brought.find(device);
    if (known == _brought.end() || known->second.uploads > share.uploads) continue;
    if (!latest || known->second.uploads > latest->uploads) latest = &known->second;
  }
  return latest ? latest->amounts : share.brought;
}

// Returns what these balances lack of the amounts that both phones had. That is nothing as soon as the other phone has
// uploaded its wallet again.
Amounts CloudWallet::MissingOf(const CopiedShare& copied) const {
  for (const std::string& device : copied.devices) {
    if (BroughtBy(device).uploads > copied.uploads) return {};
  }
  return Difference(copied.own, ArrivedOf(copied));
}

// Returns what these balances lack of the local wallet.
Amounts CloudWallet::MissingOf(const WalletShare& share) const {
  const Amounts own = Difference(SaveData::Wallet().Balances(), share.fromElsewhere);
  Amounts missing = Difference(own, ArrivedOf(share));
  for (const CopiedShare& copied : share.copied) missing = Sum(missing, MissingOf(copied));
  return missing;
}

// If the cloud counts more uploads of this device than the device remembers, the device was set up from a backup.
// Amounts that it had not uploaded at the time of the backup stay in its own share.
void CloudWallet::Renew(WalletShare& share, const Side& side) const {
  const Brought known = BroughtBy(side.Device);
  if (known.uploads <= share.uploads) return;
  share.fromElsewhere = Sum(share.fromElsewhere, Difference(share.brought, known.amounts));
  share.brought = known.amounts;
  share.uploads = known.uploads;
}

// Starts a new share: every difference between the local wallet and these balances counts as this device's own.
WalletShare CloudWallet::BeginShare(const Side& side) const {
  const Brought brought = BroughtBy(side.Device);
  WalletShare share;
  share.account = side.Account;
  share.devices = {side.Device};
  share.uploads = brought.uploads;
  share.brought = brought.amounts;
  share.fromElsewhere = Difference(Balances(), brought.amounts);
  share.copiedFrom = CopiedFrom();
  return share;
}

// For wallets that have both changed since an earlier release, which remembered no balances. Takes the larger of each
// balance, so that nothing bought is lost.
static ReconcileResult TakeTheMostOf(const WalletData& local, const WalletData& cloud) {
  Amounts amounts = local.Balances();
  const Amounts others = cloud.Balances();
  std::ranges::transform(amounts, others, amounts.begin(), std::ranges::max);
  WalletData most(local);
  most.SetBalances(amounts);
  const ReconcileResult result{.LocalChanged = !most.ContentEquals(&local),
                               .UploadNeeded = !most.ContentEquals(&cloud)};
  if (result.LocalChanged) SaveData::Replace(most);
  return result;
}

// Returns these balances together with everything of this device that they lack.
WalletData CloudWallet::SumWith(const WalletShare& share) const {
  WalletData sum(*this);
  sum.SetBalances(Sum(Balances(), MissingOf(share)));
  return sum;
}

bool CloudWallet::HasNews(const Side& side, const CloudWallet* cloud) {
  if (!cloud || cloud->IsOfLaterRelease()) return false;
  std::optional<WalletShare> share = ShareOf(side.Account);
  if (!share || cloud->isLegacy) return !SaveData::Wallet().ContentEquals(cloud);
  cloud->Renew(*share, side);
  return !cloud->SumWith(*share).ContentEquals(&SaveData::Wallet());
}

ReconcileResult CloudWallet::Restore(const Side& side, const CloudWallet* cloud, bool replaceLocal) {
  if (cloud && cloud->IsOfLaterRelease()) return {};
  WalletData& local = SaveData::Wallet();
  std::optional<WalletShare> share = ShareOf(side.Account);
  const bool isOvertaken = share && share->uploads > 0 && !replaceLocal;
  if (cloud && cloud->isLegacy && isOvertaken) cloud = nullptr;  // a newer wallet exists, but cannot be read now
  if (!cloud || replaceLocal || !share) {
    const bool isChanged = CloudSyncState::LocalChangedSinceSync(side.Account, local);
    if (cloud || replaceLocal || !share) Remember((cloud ? *cloud : CloudWallet()).BeginShare(side));
    if (!cloud) return CloudReconcile::Restore(local, nullptr, false, replaceLocal, isChanged);
    const WalletData balances(*cloud);
    const bool areBothChanged =
        cloud->isLegacy ? !local.IsEmpty() : isChanged && CloudSyncState::LocalChangedSinceSync(side.Account, balances);
    if (areBothChanged && !replaceLocal && !CloudSyncState::IsKept(side.Account)) return TakeTheMostOf(local, balances);
    return CloudReconcile::Restore(local, &balances, true, replaceLocal, isChanged);
  }
  cloud->Renew(*share, side);
  const Amounts own = Difference(local.Balances(), share->fromElsewhere), missing = cloud->MissingOf(*share);
  const WalletData sum = cloud->SumWith(*share);
  const ReconcileResult result{.LocalChanged = !sum.ContentEquals(&local), .UploadNeeded = !IsNothing(missing)};
  share->fromElsewhere = Difference(sum.Balances(), own);
  Remember(*share);
  if (result.LocalChanged) SaveData::Replace(sum);
  return result;
}

std::shared_ptr<const CloudWallet> CloudWallet::MergeForUpload(const Side& side, const CloudWallet* cloud,
                                                               const std::string& progressId) {
  if (cloud && cloud->IsOfLaterRelease()) return nullptr;
  const CloudWallet before = cloud ? *cloud : CloudWallet();
  WalletShare share = ShareOf(side.Account).value_or(before.BeginShare(side));
  before.Renew(share, side);
  const WalletData& local = SaveData::Wallet();
  const Amounts own = Difference(local.Balances(), share.fromElsewhere), missing = before.MissingOf(share);
  // Uploads these even if the sum stays the same: the other phone has to know.
  const bool hasCopied =
      std::ranges::any_of(share.copied, [&](const CopiedShare& one) { return !IsNothing(before.MissingOf(one)); });
  const bool hasNews =
      !progressId.empty() || hasCopied || (cloud ? !IsNothing(missing) : !local.IsEmpty() || !IsNothing(own));
  if (hasNews) ++share.uploads;
  if (!std::ranges::count(share.devices, side.Device)) share.devices.push_back(side.Device);
  Remember(share);
  if (!hasNews) return nullptr;
  Preferences::Save();  // the record of this upload must be on the disk before the upload can reach the server
  const auto merged = std::make_shared<CloudWallet>(local);
  if (cloud) merged->SetBalances(Sum(before.Balances(), missing));
  merged->TakeLaterStamp(before);
  merged->_brought = before._brought;
  merged->_progressId = progressId.empty() ? before._progressId : progressId;
  for (const CopiedShare& copied : share.copied) {
    if (!IsNothing(before.MissingOf(copied))) merged->_brought[copied.devices.back()] = {copied.uploads, copied.own};
  }
  merged->_brought[side.Device] = {.uploads = share.uploads, .amounts = own};
  return merged;
}

std::shared_ptr<CloudWallet> CloudWallet::LastKnown(const Side& side) {
  auto wallet = std::make_shared<CloudWallet>();
  if (const auto share = ShareOf(side.Account)) wallet->SetBalances(Sum(share->fromElsewhere, share->brought));
  return wallet;
}

void CloudWallet::NoteUploaded(const Side& side, const CloudWallet& cloud) {
  std::optional<WalletShare> share = ShareOf(side.Account);
  if (!share) return;
  share->brought = cloud.ArrivedOf(*share);
  share->copied.clear();
  if (cloud._brought.contains(side.Device)) share->devices = {side.Device};
  Remember(*share);
}

}  // namespace game
