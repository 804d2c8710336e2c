#include "tests/server/support/TestStorage.h"

#include "sdk/core/TextExtensions.h"

using namespace server;
RECORD_FIELDS(Purse, coins, name, skins, counts)
RECORD_FIELDS(Claims, ids)

static std::string Fresh(const std::string& name) {
  const char* scratch = std::getenv("TEST_TMPDIR");
  const std::string folder = std::string(scratch ? scratch : "/tmp/") + "storage" + std::to_string(getpid()) + name;
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  return folder;
}

TestDevice::TestDevice(std::shared_ptr<INakamaApiService> api, std::string name)
    : folder(Fresh(name)), api_(std::move(api)) {
  Restart();
}

void TestDevice::Restart() {
  engine::Files::SetPlayerFolder(folder);
  const std::vector<StorageObjectDefinition> types = {
      {.Key = "purse", .Type = StorageType::Of<Purse>()},
      {.Key = "claims", .Type = StorageType::Of<Claims>(), .Encryption = true, .LocalOnly = true}};
  storage = StorageService::Create(
      {.settings = settings,
       .types = std::make_shared<StorageTypeRegistry>(types),
       .files = std::make_shared<sdk::CompressedFileSystem>(keychain_, folder, folder + "/copies"),
       .api = api_,
       .identity = identity_,
       .client = client,
       .ownerPreference = folder});
}

std::string TestDevice::FileOf(const std::string& key) const {
  return folder + "/CloudStorage/" + sdk::ToSha1(key) + ".dat";
}
