#include "game/accounts/cloudsave/CloudSaveWork.h"

#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/identity/IIdentityService.h"

namespace game {

CloudWallet::Side CloudSaveWork::WalletSide() const {
  const auto identity = sdk::MorvikTevlaServices::TryGet<sdk::IIdentityService>();
  return {account, identity ? identity->GetInstallationId() : ""};
}

}  // namespace game
