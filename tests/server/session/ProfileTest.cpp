// The profile that an earlier release has left stays only with its owner.
#include <gtest/gtest.h>

#include "sdk/core/PersistenceRoots.h"
#include "tests/server/support/TestDevice.h"

using namespace server;

TEST(PlayerProfile, StaysOnlyWithItsOwner) {
  TestDevice device;
  const auto files = std::make_shared<sdk::CompressedFileSystem>(device.keychain);
  const std::string folder = sdk::PersistenceRoots::Primary() + "/PlayerProfile", path = folder + "/own.dat";
  files->CreateDirectory(folder);
  const std::string anna = R"({"schemaVersion":1,"Profile":{"id":"anna","Points":3}})";
  struct Case {
    std::string contents, signedIn;  // nobody: a sign-out
    bool stays;
  };
  const Case cases[] = {{anna, "anna", true},
                        {anna, "ben", false},
                        {anna, "", false},
                        {R"({"SchemaVersion":2,"Profile":{"Id":"anna"}})", "ben", true},
                        {R"({"SchemaVersion":1,"Profile":{"Id":""}})", "ben", true},
                        {"no JSON", "ben", true}};
  const auto profiles = std::make_shared<PlayerProfileService>(files);
  for (const Case& one : cases) {
    files->Write(path, one.contents);
    one.signedIn.empty() ? profiles->DropPersistedProfile() : profiles->AcceptOwner(one.signedIn);
    device.time.Pass(1);
    EXPECT_EQ(files->Exists(path), one.stays) << one.contents << one.signedIn;
  }
}
