#include "game/accounts/cloudsave/CloudSaveUpload.h"

#include "game/accounts/cloudsave/CloudSaveCluster.h"
#include "game/save/SaveData.h"
#include "game/save/merging/CloudSyncState.h"

namespace game {
using base::SharedTask;
using server::FlushResult;
using Flush = CloudSaveCluster::Flush;

static SharedTask<bool> PushWallet(const CloudSaveCluster& cluster, CloudSaveWork work, ClusterRead read, Flush flush,
                                   std::string progressId) {
  const auto cloud = std::static_pointer_cast<const CloudWallet>(read.Data);
  const WalletData local = SaveData::Wallet();  // a copy: changes during the upload are not in it
  const CloudWallet::Side side = work.WalletSide();
  std::shared_ptr<const CloudWallet> upload = CloudWallet::MergeForUpload(side, cloud.get(), progressId);
  if (!upload && read.IsDamaged) upload = cloud;
  if (!upload && (!cloud || cloud->IsOfLaterRelease())) co_return true;
  co_await cluster.WriteAsync(work, upload, read, flush);
  work.token.ThrowIfCancelled();
  CloudWallet::NoteUploaded(side, upload ? *upload : *cloud);
  CloudSyncState::MarkSynced(work.account, &local);
  co_return true;
}

// Returns false if the server could not be asked for the cloud's copy.
static SharedTask<bool> PushOne(const CloudSaveCluster& cluster, CloudSaveWork work, Flush flush,
                                std::string progressId) {
  const ClusterRead cloud = co_await cluster.ReadAsync(work);
  work.token.ThrowIfCancelled();
  if (!cloud.Known) co_return false;
  if (cloud.IsBlocked) co_return true;
  if (cluster.IsWallet()) co_return co_await PushWallet(cluster, work, cloud, flush, progressId);
  const SaveDataBase& local = *SaveData::Find(cluster.Name);
  // A copy: changes during the upload are not in it.
  std::shared_ptr<const SaveDataBase> upload =
      progressId.empty() ? CloudReconcile::MergeForUpload(local, cloud.Data.get(), cloud.HasData)
                         : CloudReconcile::ReplaceForUpload(local, cloud.Data.get());
  if (!upload && cloud.IsDamaged) upload = cloud.Data;  // without the damaged values
  const bool isEqual = !upload && cloud.HasData && local.ContentEquals(cloud.Data.get());
  if (upload || isEqual) co_await cluster.WriteAsync(work, upload, cloud, flush);
  co_return true;
}

static SharedTask<FlushResult> FlushAsync(CloudSaveWork work) {
  work.token.ThrowIfCancelled();
  co_return co_await work.storage->FlushDirty();
}

using Pushes = std::vector<std::pair<const CloudSaveCluster*, SharedTask<bool>>>;

// Uploads all clusters with one call of the server, which begins when the last one lies in the storage. Ends when each
// upload has ended.
static SharedTask<Pushes> PushTogetherAsync(std::vector<const CloudSaveCluster*> clusters, CloudSaveWork work,
                                            std::string progressId) {
  const base::SharedCompletion<FlushResult> flushed;
  Pushes pushes;
  bool isAnyWaiting = false;
  for (const CloudSaveCluster* cluster : clusters) {
    const base::SharedCompletion<> isStored;
    const Flush flush = [=](const auto&) {
      isStored.TrySucceed();
      return flushed.Task();
    };
    const SharedTask<bool> pushing = PushOne(*cluster, work, flush, progressId);
    pushes.emplace_back(cluster, pushing);
    co_await base::FirstOf({pushing, isStored.Task()});
    isAnyWaiting |= !pushing.HasEnded();
  }
  if (isAnyWaiting) {
    const auto flushing = co_await base::Settled(FlushAsync(work));
    flushed.TryEndAs(flushing);
  }
  for (const auto& [cluster, pushing] : pushes) co_await base::Settled(pushing);
  co_return pushes;
}

SharedTask<std::vector<CloudSaveUpload::Unsent>> CloudSaveUpload::RunAsync(CloudSaveWork work,
                                                                           std::set<std::string> sections,
                                                                           std::string progressId) {
  std::vector<const CloudSaveCluster*> clusters = CloudSaveCluster::Enabled();
  std::erase_if(clusters, [&](const CloudSaveCluster* cluster) { return !sections.contains(cluster->Name); });
  std::vector<Unsent> unsent;
  for (auto [cluster, pushing] : co_await PushTogetherAsync(clusters, work, progressId)) {
    if (base::As<MustUploadAgain>(pushing.Failure())) {  // again at once: the player may be about to leave the game
      const Flush flush = [work](const auto& object) { return work.storage->Flush(object); };
      pushing = PushOne(*cluster, work, flush, progressId);
      co_await base::Settled(pushing);
    }
    if (!pushing.HasSucceeded() || !pushing.Result()) unsent.push_back({cluster->Name, pushing.Failure()});
  }
  co_return unsent;
}

}  // namespace game
