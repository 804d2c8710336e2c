#include "game/accounts/CloudObjects.h"
#include "scenes/startup/StartupTemplates.h"
#include "server/accounts/linking/LinkedAuthProvidersCache.h"
#include "server/liveops/battlepass/BattlePassDataCache.h"
#include "server/liveops/battlepass/BattlePassPendingUnlockCache.h"
#include "server/liveops/dailyrewards/DailyRewardData.h"
#include "server/liveops/lavaquest/LavaQuestData.h"
#include "server/liveops/streaktournament/StreakTournamentData.h"
#include "server/offers/common/OfferPaidClaimPin.h"
#include "server/offers/endless/EndlessOffersCache.h"
#include "server/offers/single/SingleOfferClaimReportsCache.h"
#include "server/storage/StorageKeyValueStore.h"
#include "server/storage/StorageObject.h"

namespace scenes {
using namespace game;
using namespace server;

// Stored only on this device, encrypted.
template <class T>
static StorageObjectDefinition Local(const char* key) {
  return {.Key = key, .Type = StorageType::Of<T>(), .Encryption = true, .LocalOnly = true};
}
template <class T>
static StorageObjectDefinition Synced(const char* key) {
  return {.Key = key, .Type = StorageType::Of<T>()};
}

// The order of synced objects is part of the data for the server. Never change a key. Each class may have only one key:
// a second would neither be loaded nor synced.
std::vector<StorageObjectDefinition> StoredObjects() {
  return {
      Local<StreakTournamentDataCache>("streaktournamentdatacache"),
      Synced<StorageKeyValueStore>(StorageKeyValueStore::Key),
      Local<SingleOfferClaimReportsCache>("singleofferclaimreports"),
      Local<SingleOfferPaidClaimPinsCache>("singleofferspaidclaimpins"),
      Local<SingleOffersDiscardedPaidClaimsCache>("singleoffersdiscardedpaidclaims"),
      Local<EndlessOffersCache>("endlessofferscache"),
      Local<EndlessOfferPaidClaimPinsCache>("endlessofferspaidclaimpins"),
      Local<EndlessOffersDiscardedPaidClaimsCache>("endlessoffersdiscardedpaidclaims"),
      Local<LavaQuestDataCache>("lavaquestdatacache"),
      Local<LinkedAuthProvidersCache>("linkedauthproviders"),
      Local<DailyRewardDataCache>("dailyrewarddatacache"),
      Local<PendingDailyRewardClaimsCache>("pendingdailyrewardclaims"),
      Local<BattlePassDataCache>("battlepassdatacache"),
      Local<BattlePassPendingUnlockCache>("battlepasspendingunlock"),
      Synced<LeagueCloudObject>("vtlsaveleague"),
      Synced<MissionsCloudObject>("vtlsavemissions"),
      Synced<RaceCloudObject>("vtlsaverace"),
      Synced<StatsCloudObject>("vtlsavestats"),
      Synced<CollectionsCloudObject>("vtlsavecollections"),
      Synced<OnboardingCloudObject>("vtlsaveonboarding"),
      Synced<SkinsCloudObject>("vtlsaveskins"),
      Synced<VortelCloudProgress>("vortelprogress"),
      Synced<ProfileCloudObject>("vtlsaveprofile"),
      Synced<ProgressCloudObject>("vtlsaveprogress"),
      Synced<WalletCloudObject>("vtlsavewallet"),
  };
}

}  // namespace scenes
