// A profile from an earlier release is kept only for its owner.
#include <gtest/gtest.h>

#include "sdk/core/PersistenceRoots.h"
#include "server/profiles/PlayerProfileService.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

static const auto client = std::make_shared<GrpcPlayerProfileClient>();

TEST(PlayerProfile, IsKeptOnlyForItsOwner) {
  TestDevice device;
  const auto files = std::make_shared<sdk::CompressedFileSystem>(device.keychain);
  const std::string folder = sdk::PersistenceRoots::Primary() + "/PlayerProfile", path = folder + "/own.dat";
  files->CreateDirectory(folder);
  const std::string anna = R"({"schemaVersion":1,"Profile":{"id":"anna","Points":3}})";
  struct Case {
    std::string contents, signedIn;  // empty: a sign-out
    bool stays;
  };
  const Case cases[] = {{anna, "anna", true},
                        {anna, "ben", false},
                        {anna, "", false},
                        {R"({"SchemaVersion":2,"Profile":{"Id":"anna"}})", "ben", true},
                        {R"({"SchemaVersion":1,"Profile":{"Id":""}})", "ben", true},
                        {R"({"SchemaVersion":1,"Profile":{"Id":"anna","Points":"many"}})", "ben", true},
                        {"no JSON", "ben", true}};
  for (const bool isEarly : {true, false}) {  // true: before the file was read
    for (const Case& one : cases) {
      files->Write(path, one.contents);
      const auto profiles = std::make_shared<PlayerProfileService>(client, device.settings,
                                                                   std::make_shared<OwnPlayerProfileFileStore>(files));
      if (!isEarly) device.time.Pass(1);
      one.signedIn.empty() ? profiles->DropPersistedProfile() : profiles->AcceptOwner(one.signedIn);
      device.time.Pass(1);
      EXPECT_EQ(files->Exists(path), one.stays) << one.contents << one.signedIn;
    }
  }
}

TEST(PlayerProfile, FieldNamesAreReadInAnyLetterCase) {
  TestDevice device;
  const auto files = std::make_shared<sdk::CompressedFileSystem>(device.keychain);
  const std::string folder = sdk::PersistenceRoots::Primary() + "/PlayerProfile";
  files->CreateDirectory(folder);
  files->Write(folder + "/own.dat",
               R"({"schemaversion":1,"profile":{"id":"anna","displayName":"Anna","POINTS":3,"FrameId":null}})");
  const auto profile = device.time.Finish(std::make_shared<OwnPlayerProfileFileStore>(files)->TryReadAsync());
  ASSERT_TRUE(profile);
  EXPECT_EQ(profile->Id + profile->DisplayName, "annaAnna");
  EXPECT_EQ(profile->Points, 3);
  EXPECT_FALSE(device.log.Has("PlayerData")) << "null must be allowed for a missing value: " << device.log.text;
}

TEST(PlayerProfile, IsReadOnceTheKeychainIsReady) {
  struct SlowKeychain : TestKeychain {
    base::SharedTask<> WaitForReady(double, base::CancellationToken token) override {
      co_await base::Delay(3000, token);
      isReady = true;
    }
    bool IsReady() const override { return isReady; }
    std::atomic<bool> isReady = true;
  };
  TestDevice device;
  const auto keychain = std::make_shared<SlowKeychain>();
  const auto files = std::make_shared<sdk::CompressedFileSystem>(keychain);
  const std::string folder = sdk::PersistenceRoots::Primary() + "/PlayerProfile", path = folder + "/own.dat";
  files->CreateDirectory(folder);
  files->Write(path, R"({"SchemaVersion":1,"Profile":{"Id":"anna"}})", sdk::CompressionAlgo::None, true);
  keychain->isReady = false;
  PlayerProfileService profiles(client, device.settings, std::make_shared<OwnPlayerProfileFileStore>(files));
  profiles.AcceptOwner("ben");
  device.time.Pass(4);
  EXPECT_FALSE(files->Exists(path));
}

TEST(PlayerProfile, ProfilesOfOthersAreCachedUntilCleared) {
  const auto settings = std::make_shared<NakamaSettingsAsset>();
  PlayerProfileService profiles(client, settings, nullptr);
  profiles.Lookup().Keep({.Id = "ben", .Points = 3});
  EXPECT_EQ(profiles.Lookup().Find("ben")->Points, 3);
  profiles.ClearCache();
  EXPECT_FALSE(profiles.Lookup().Find("ben"));
  profiles.Dispose();
  profiles.AcceptOwner("anna");
  EXPECT_THROW(profiles.ClearCache(), base::ObjectDisposed);

  settings->playerProfileCacheCapacity = 0;
  EXPECT_THROW(PlayerProfileService(client, settings, nullptr), base::ArgumentRangeError);
  settings->playerProfileCacheTtlSeconds = 0;
  PlayerProfileService(client, settings, nullptr).Lookup().Keep({.Id = "ben"});
}
