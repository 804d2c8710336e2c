/*
 * Declares the gRPC form of the synced storage's client, which joins the calling code of
 * GrpcNakamaClientBase with the operations of ISyncedStorageClient. Its only fields are three
 * constant deadlines, so no call leaves anything behind in this class for the next one.
 */
#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/storage/ISyncedStorageClient.h"

namespace server {

class GrpcSyncedStorageClient : public GrpcNakamaClientBase, public ISyncedStorageClient {
 public:
  // Deadlines in milliseconds: for a call that stores objects, for one that reads them, and for each call of a
  // synchronization. Below 1: no deadline.
  GrpcSyncedStorageClient(int shortDeadlineMs, int longDeadlineMs, int syncDeadlineMs);

  // Arguments are passed by value, here and below, because the work is done in coroutines: these
  // then own the data until the answer arrives, even if the caller's variables are gone.
  base::FreeTask<PutObjectsAtomicResult> PutObjectsAtomicAsync(std::string installationId,
                                                               std::vector<SyncedStorageObject> objects,
                                                               base::CancellationToken token) override;
  base::FreeTask<ServerRows> GetObjectsAsync(std::vector<std::string> keys, base::CancellationToken token,
                                             std::optional<std::string> sessionToken) override;
  base::FreeTask<std::optional<SyncedStorageObject>> GetObjectAsync(std::string key, base::CancellationToken token,
                                                                    std::optional<std::string> sessionToken) override;
  base::FreeTask<ServerRows> GetObjectsForSyncAsync(std::vector<std::string> keys,
                                                    base::CancellationToken token) override;
  base::FreeTask<SynchronizeResult> SynchronizeAsync(std::string installationId, std::vector<std::string> keyScope,
                                                     base::CancellationToken token) override;
  base::FreeTask<CompleteSyncResult> CompleteSyncAsync(std::string installationId,
                                                       std::map<std::string, std::string> overrideTokens,
                                                       std::vector<SyncedStorageObject> objects,
                                                       base::CancellationToken token) override;

 private:
  // Sends the request for all three public reads, which differ in the deadline and the session
  // token they hand over. `deadline` is in seconds.
  base::FreeTask<ServerRows> ReadAsync(std::vector<std::string> keys, base::CancellationToken token,
                                       std::optional<std::string> sessionToken, double deadline);
  // Infinity if there is no deadline.
  const double short_, long_, sync_;  // seconds
};

}  // namespace server
