#include "sdk/identity/stickyid/LocalIdentityPlugin.h"

#include <filesystem>
#include <map>

#include "base/Log.h"
#include "base/Record.h"
#include "base/Text.h"
#include "engine/platform/Files.h"
#include "engine/platform/Journal.h"

namespace sdk {
namespace {

struct Values {
  std::map<std::string, std::string> values;
  static const base::Record& Fields();
};
RECORD_FIELDS(Values, values)

// Each entry holds the whole content, so that any one is enough.
class JournalFile : public PrivateFile {
 public:
  explicit JournalFile(const std::string& path)
      : journal_(
            path, [this](std::string_view content) { base::FromJson(content, all_); },
            [this] { return base::ToJson(all_); }) {
    Write(true);  // repairs a damaged file
  }

  std::string GetText(const std::string& name) const override {
    const auto found = all_.values.find(name);
    return found == all_.values.end() ? "" : found->second;
  }
  std::int64_t GetNumber(const std::string& name, std::int64_t otherwise) const override {
    base::FromJsonValue(GetText(name), otherwise);
    return otherwise;
  }
  void Set(const std::string& name, const std::string& text) override {
    all_.values[name] = text;
    isChanged_ = true;
    Write(false);
  }
  void Set(const std::string& name, std::int64_t number) override { Set(name, std::to_string(number)); }
  void Delete(const std::string& name) override {
    if (all_.values.erase(name) == 0) return;
    isChanged_ = true;
    Write(false);
  }
  bool Commit() override { return Write(true); }

 private:
  bool Write(bool toDisk) {
    try {
      if (isChanged_) journal_.Append(base::ToJson(all_));
      isChanged_ = false;
      if (toDisk) journal_.ToDisk();
      isFailing_ = false;
      return true;
    } catch (...) {  // logged once, not at each attempt
      if (!std::exchange(isFailing_, true)) base::LogException("the ids of this device could not be stored");
      return false;
    }
  }

  bool isChanged_ = false, isFailing_ = false;
  Values all_;
  engine::Journal journal_;
};

std::string MachineId() {
  try {
    return engine::Files::Read("/etc/machine-id");
  } catch (const std::exception&) {
    return "";
  }
}

std::string FolderOn(const std::string& machine) {
  return base::Fingerprint(machine + ":" + engine::Files::PlayerFolder());
}

}  // namespace

// Throws if the file exists but cannot be read now, since it must not count as empty.
std::shared_ptr<PrivateFile> LocalIdentityPlugin::OpenFile(const std::string& name) {
  const std::string path = engine::Files::PlayerFolder() + "/" + name;
  for (const std::string& copy : {path, path + ".bak"}) {
    if (std::filesystem::is_regular_file(copy)) engine::Files::Read(copy);
  }
  return std::make_shared<JournalFile>(path);
}

StickyIdBlockStoreState LocalIdentityPlugin::GetRetrieveState() {
  using enum StickyIdBlockStoreState;
  if (!askedAt_) return Idle;
  return base::Uptime() - *askedAt_ < Debug::blockStoreSeconds.value_or(0) ? Pending : Empty;
}

std::string LocalIdentityPlugin::GetAndroidId() {
  const std::string machine = MachineId();
  return machine.empty() ? "" : FolderOn(machine);
}
std::string LocalIdentityPlugin::GetDeviceUniqueIdentifier() { return FolderOn("device"); }

}  // namespace sdk
