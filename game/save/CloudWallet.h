#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/save/CloudReconcile.h"
#include "game/save/WalletData.h"

namespace game {
struct WalletShare;

// The wallet in the cloud, to which all devices of a player add what they earn and spend. It also says how much each of
// them has brought to it in all. So a device finds what of its own is missing there, and adds it once, whether an
// answer was lost, another device has written since, or its copy had to give way. Compared with any other wallet, only
// the balances count.
//
// The cloud save uses it as it uses CloudReconcile for the other sections.
class CloudWallet final : public WalletData {
 public:
  struct Side {
    std::string Account, Device;  // who adds
  };

  CloudWallet() = default;
  explicit CloudWallet(const WalletData& balances) : WalletData(balances) {}
  bool isLegacy = false;  // only coins and gems, as an earlier release left them: what is here does not give way to it

  // There may be no copy in the cloud. What a device has not been in step with before is decided as a whole.
  static ReconcileResult Restore(const Side& side, const CloudWallet* cloud, bool replaceLocal);
  // What the cloud should get, or none. The wallet of this device stays as it is until the next restore. With a
  // `progressId`, the account gets a progress of that name.
  static std::shared_ptr<const CloudWallet> MergeForUpload(const Side& side, const CloudWallet* cloud,
                                                           const std::string& progressId = "");
  static void NoteUploaded(const Side& side, const CloudWallet& cloud);  // the server has confirmed this one
  // What is in the wallet of this device counts as a whole, or may be of another time than what is remembered of it.
  static void ForgetShare();
  static void Forget();  // what is here is a new player's, and no change of the one before

  // Changes when the player puts another progress into the account; empty at first, and after earlier releases.
  const std::string& ProgressId() const { return _progressId; }
  bool IsOfLaterRelease() const { return SchemaVersion() > CurrentSchemaVersion(); }  // then it is left alone
  std::string Json() const override;
  bool ReadJson(std::string_view text, bool* isWhole = nullptr) override;
  static const base::Record& Fields();

 private:
  // What a device has brought in all, in the order of WalletData::Balances, and with how many uploads.
  struct Brought {
    std::int64_t uploads = 0;
    std::vector<std::int64_t> amounts;
    static const base::Record& Fields();
  };
  Brought BroughtBy(const std::string& device) const;
  std::vector<std::int64_t> ArrivedOf(const WalletShare& share) const;
  void Renew(WalletShare& share, const Side& side) const;
  WalletShare BeginShare(const Side& side) const;

  std::map<std::string, Brought> _brought;  // by device
  std::string _progressId;
};

}  // namespace game
