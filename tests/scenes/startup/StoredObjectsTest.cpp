#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "scenes/startup/StartupTemplates.h"
#include "server/storage/StorageDefinitions.h"
#include "server/storage/StorageLocalPersistence.h"
#include "tests/base/support/FakeTime.h"

namespace scenes {
namespace {
using server::StorageLocalPersistence;

// Earlier releases stored paid claims in the folder that a sign-out deletes.
TEST(StoredObjects, PaidClaimsOfAnEarlierReleaseSurviveASignOut) {
  const std::set<std::string> paid =
      server::StorageDefinitions(server::StorageTypeRegistry(StoredObjects())).KeysOfAllAccounts();
  EXPECT_THAT(paid, testing::ElementsAre("endlessoffersdiscardedpaidclaims", "endlessofferspaidclaimpins",
                                         "singleoffersdiscardedpaidclaims", "singleofferspaidclaimpins"));
  FakeTime time;
  const auto files = std::make_shared<sdk::CompressedFileSystem>();
  constexpr auto compression = sdk::CompressionAlgo::Brotli;
  StorageLocalPersistence earlier(files, compression, {});
  for (const std::string& key : paid) time.Finish(earlier.WriteTextAsync(key, "paid: " + key, false));
  StorageLocalPersistence now(files, compression, paid);
  now.ResetStorageDirectory();
  for (const std::string& key : paid) EXPECT_EQ(time.Finish(now.ReadTextAsync(key)), "paid: " + key);
}

}  // namespace
}  // namespace scenes
