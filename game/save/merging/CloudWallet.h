#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/save/merging/CloudReconcile.h"
#include "game/save/sections/WalletData.h"

namespace game {
struct CopiedShare;
struct WalletShare;
struct WalletUploads;

// The wallet in the cloud. All devices of a player add to it what they earn and spend. It also records how much each
// device has added in total. From that, a device finds which of its own amounts are missing, and adds them exactly
// once, even after a lost answer or a write of another device. ContentEquals compares only the balances.
//
// The cloud save uses it as it uses CloudReconcile for the other sections.
class CloudWallet final : public WalletData {
 public:
  struct Side {
    std::string Account, Device;  // the account, and the id of the device that adds
  };

  CloudWallet() = default;
  explicit CloudWallet(const WalletData& balances) : WalletData(balances) {}
  bool isLegacy = false;  // written by an earlier release, with coins and gems only

  // Brings the local wallet and the cloud's in step; `cloud` may be null. Amounts are added up only if this device has
  // been in step with the account before. Otherwise one of the wallets is taken as a whole, or the larger of each
  // balance if both wallets have changed.
  static ReconcileResult Restore(const Side& side, const CloudWallet* cloud, bool replaceLocal);
  // Returns true if Restore would change the local wallet, or might change it. Changes nothing.
  static bool HasNews(const Side& side, const CloudWallet* cloud);
  // Returns the wallet to upload, or null if there is nothing to upload. The local wallet stays as it is until the next
  // Restore. If `progressId` is not empty, it becomes the ProgressId of the account.
  static std::shared_ptr<const CloudWallet> MergeForUpload(const Side& side, const CloudWallet* cloud,
                                                           const std::string& progressId = "");
  // Returns the account's balances as this device has last seen them, or an empty wallet.
  static std::shared_ptr<CloudWallet> LastKnown(const Side& side);
  // Call it when the server has confirmed `cloud`.
  static void NoteUploaded(const Side& side, const CloudWallet& cloud);
  // Call it at each start, before the player wins anything. If this phone was set up from a copy of another one, both
  // have the same amounts that the cloud may lack. They are then added only once.
  static void NotePhone(const std::string& device);
  // Forgets what this device has added to the cloud, so that the next Restore adds no amounts up. Call it when the
  // player has chosen the progress of this device, or when preferences were lost.
  static void ForgetShare();
  // Call it for a new player. Like ForgetShare, but also forgets the last state that device and cloud had in common.
  // Otherwise the new wallet would look like a change that the former player has made.
  static void Forget();

  // Identifies the progress in the account. Changes when the player replaces that progress by another one. Empty at
  // first, and after an upload by an earlier release.
  const std::string& ProgressId() const { return _progressId; }
  bool IsOfLaterRelease() const { return SchemaVersion() > CurrentSchemaVersion(); }  // such a wallet is left alone
  std::string Json() const override;
  bool ReadJson(std::string_view text, bool* isWhole = nullptr) override;
  static const base::Record& Fields();

 private:
  // What one device has added in total, in the order of WalletData::Balances, and in how many uploads.
  struct Brought {
    std::int64_t uploads = 0;
    std::vector<std::int64_t> amounts;
    static const base::Record& Fields();
  };
  Brought BroughtBy(const std::string& device) const;
  std::vector<std::int64_t> ArrivedOf(const WalletUploads& share) const;
  std::vector<std::int64_t> MissingOf(const CopiedShare& copied) const;
  std::vector<std::int64_t> MissingOf(const WalletShare& share) const;
  void Renew(WalletShare& share, const Side& side) const;
  WalletShare BeginShare(const Side& side) const;
  WalletData SumWith(const WalletShare& share) const;

  std::map<std::string, Brought> _brought;  // by device id
  std::string _progressId;
};

}  // namespace game
