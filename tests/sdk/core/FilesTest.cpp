#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <set>
#include <thread>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "sdk/core/AndroidKeychainService.h"
#include "sdk/core/Crypto.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/FileKeychainService.h"
#include "sdk/core/IosKeychainService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/PersistenceRoots.h"
#include "sdk/core/TextExtensions.h"
#include "tests/engine/platform/FailingDisk.h"

using namespace sdk;
namespace fs = std::filesystem;
using namespace std::chrono_literals;

namespace {

class ProtectedFiles : public testing::Test {
 protected:
  ProtectedFiles() {
    fs::remove_all(folder);
    fs::create_directories(folder + "/shadow");
    keychain = std::make_shared<FileKeychainService>(std::make_shared<CompressedFileSystem>(), folder + "/keys");
    files = std::make_shared<CompressedFileSystem>(keychain);
  }
  static void Store(const std::string& file, const std::string& bytes) {
    std::ofstream(file, std::ios::binary) << bytes;
  }
  static void Damage(const std::string& file, std::size_t at, int bits) {
    std::string bytes = engine::Files::Read(file);
    bytes[at] = static_cast<char>(bytes[at] ^ bits);
    Store(file, bytes);
  }

  const std::string folder = testing::TempDir() + "protected" + std::to_string(getpid());
  const std::string path = folder + "/file";
  std::shared_ptr<FileKeychainService> keychain;
  std::shared_ptr<CompressedFileSystem> files;
  base::LogCapture log;
};

constexpr CompressionAlgo algorithms[] = {CompressionAlgo::None,    CompressionAlgo::GZip,
                                          CompressionAlgo::Deflate, CompressionAlgo::Base64,
                                          CompressionAlgo::Brotli,  static_cast<CompressionAlgo>(17)};  // like 1

TEST(Crypto, GivesTheKnownDigests) {
  EXPECT_EQ(ToSha1(""), "DA39A3EE5E6B4B0D3255BFEF95601890AFD80709");
  EXPECT_EQ(ToHexString(Crypto::Sha256("abc")), "BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD");
  EXPECT_EQ(ToHexString(Crypto::HmacSha256("key", "The quick brown fox jumps over the lazy dog")),
            "F7BC83F430538424B13298E6AA6FB143EF4D59A14946175997479DBC2D1A3CD8");
  for (const std::string text : {"", "a", "ab", "abc", "abcd"}) {
    EXPECT_EQ(Crypto::FromBase64(Crypto::ToBase64(text)), text);
  }
  EXPECT_EQ(Crypto::ToBase64("ab"), "YWI=");
  for (const char* wrong : {"YWI", "Y=I=", "Y!I=", "====", "YW=J", "YWJj----", "    YWJj"}) {
    EXPECT_THROW(Crypto::FromBase64(wrong), base::InvalidData) << wrong;
  }
  EXPECT_EQ(TruncateToBytes("\u00e4\u00f6\u00fc", 3), "\u00e4");
  EXPECT_EQ(TruncateToBytes("a\ufffdb", 5), "a\ufffdb");
  EXPECT_EQ(TruncateToBytes("a\ufffdbc", 5), "ab");
}

TEST_F(ProtectedFiles, HaveTheKnownLayoutAndCanBeReadBack) {
  files->Write(path, "abc");
  const std::string header{1, 0x20, 3, 0, 0, 0};
  EXPECT_EQ(engine::Files::Read(path), header + Crypto::Sha256(header + "abc") + "abc");
  std::string contents;
  for (int i = 0; i < 5000; ++i) contents += static_cast<char>(i * i % 251);
  for (const CompressionAlgo algo : algorithms) {
    for (const std::string& text : {contents, std::string()}) {
      for (const bool encrypt : {false, true}) {
        files->Write(path, text, algo, encrypt);
        EXPECT_EQ(files->Read(path), text) << static_cast<int>(algo) << encrypt;
      }
    }
  }
  files->Write(path, "same", CompressionAlgo::None, true);
  const std::string first = engine::Files::Read(path);
  files->Write(path, "same", CompressionAlgo::None, true);
  EXPECT_NE(engine::Files::Read(path), first);
  struct stat status{};
  stat(path.c_str(), &status);
  EXPECT_EQ(status.st_mode & 0077, 0u);
  EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 3);  // the file, the keys and the shadow folder

  CompressedFileSystem stranger(
      std::make_shared<FileKeychainService>(std::make_shared<CompressedFileSystem>(), folder + "/other"));
  EXPECT_THROW(stranger.Read(path), base::InvalidOperation);
  EXPECT_THROW(CompressedFileSystem().Write(path, "x", CompressionAlgo::None, true), base::InvalidOperation);
  EXPECT_THROW(CompressedFileSystem(nullptr), base::ArgumentNullError);
  files->Delete(path);
  files->Delete(folder + "/missing/file");
  EXPECT_THROW(files->Read(path), base::FileNotFound);
  EXPECT_THROW(files->Read(" "), base::ArgumentError);
}

TEST_F(ProtectedFiles, AreAccessibleToTheirOwnerOnly) {
  const mode_t before = umask(0);
  keychain->SetString("nakama.token", "secret");
  files->Write(path, "abc");
  umask(before);
  for (const auto& file : fs::recursive_directory_iterator(folder)) {
    if (file.is_directory()) continue;
    EXPECT_EQ(file.status().permissions(), fs::perms::owner_read | fs::perms::owner_write) << file.path();
  }
}

TEST_F(ProtectedFiles, DetectEveryDamagedByteAndEveryWrongLength) {
  const std::string contents = "coins=12;level=7;coins=12;level=7";
  for (const CompressionAlgo algo : algorithms) {
    for (const bool encrypt : {false, true}) {
      files->Write(path, contents, algo, encrypt);
      const std::string whole = engine::Files::Read(path);
      for (std::size_t i = 0; i < whole.size() + 7; ++i) {
        std::string damaged = whole;
        const std::size_t at = i < whole.size() ? i : 1;  // all bits of the options
        damaged[at] = static_cast<char>(damaged[at] ^ (1 << (i < whole.size() ? i % 8 : i - whole.size())));
        Store(path, damaged);
        std::string problem;
        try {
          files->Read(path);
        } catch (const base::InvalidData& error) {
          problem = error.what();
        }
        EXPECT_EQ(problem, "File checksum verification failed. The file may be corrupted or tampered.")
            << "byte " << at << " algorithm " << static_cast<int>(algo);
      }
      for (std::size_t length = 1; length < whole.size(); length += 3) {
        Store(path, whole.substr(0, length));
        EXPECT_THROW(files->Read(path), base::InvalidData) << length;
      }
    }
  }
  Store(path, "");
  EXPECT_EQ(files->Read(path), "");
}

TEST_F(ProtectedFiles, RandomBytesGiveContentsOrAnError) {
  std::mt19937 random(static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed()));
  for (int i = 0; i < 500; ++i) {
    std::string bytes(random() % 80, '\0');
    for (char& byte : bytes) byte = static_cast<char>(random());
    if (bytes.size() > 6 && i % 2) {
      bytes[1] = static_cast<char>(random() % 16);  // without checksum: the decoders see it
      bytes[3] = bytes[4] = bytes[5] = 0;
    }
    Store(path, bytes);
    try {
      EXPECT_LE(files->Read(path).size(), 255u);
    } catch (const base::Error&) {
    }
  }
}

// A child writes one version after another and reports each; it is killed at random moments.
TEST_F(ProtectedFiles, SurviveAKillDuringAWrite) {
  std::mt19937 random(11);
  const auto contents = [](int generation) { return std::string(20000, 'x') + std::to_string(generation); };
  int stored = 0;
  unsigned patience = 4000;  // microseconds; lets about every second child finish a write on any machine
  files->Write(path, contents(0), CompressionAlgo::GZip, true);
  for (int round = 0; round < 200; ++round) {
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    const pid_t child = fork();
    if (child == 0) {
      for (int generation = stored + 1;; ++generation) {
        files->Write(path, contents(generation), CompressionAlgo::GZip, round % 2 == 0);
        if (write(pipes[1], &generation, sizeof generation) < 0) _exit(1);
      }
    }
    close(pipes[1]);
    usleep(static_cast<useconds_t>(random() % patience));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    const int before = stored;
    int said = stored;
    while (read(pipes[0], &said, sizeof said) == sizeof said) stored = said;
    close(pipes[0]);
    const std::string found = files->ReadWithRecovery(path);
    const int generation = std::stoi(found.substr(20000));
    EXPECT_TRUE(generation == stored || generation == stored + 1) << generation << " after " << stored;
    EXPECT_EQ(found, contents(generation));
    patience = generation == before ? patience * 9 / 8 : std::max(patience * 7 / 8, 4000u);
    stored = generation;
  }
  EXPECT_GT(stored, 50);
}

TEST_F(ProtectedFiles, TheShadowCopyRestoresDamagedFilesButNoFailedWrite) {
  CompressedFileSystem mirrored(keychain, folder, folder + "/shadow");
  const std::string shadow = folder + "/shadow/file";
  EXPECT_EQ(mirrored.GetShadowPath(path), shadow);
  EXPECT_EQ(mirrored.GetShadowPath(shadow) + mirrored.GetShadowPath("/elsewhere/file"), "");
  mirrored.Write(path, "old");
  Damage(path, 40, 1);
  EXPECT_EQ(mirrored.ReadWithRecovery(path), "old");
  EXPECT_EQ(mirrored.Read(path), "old");
  fs::remove(path);
  EXPECT_TRUE(mirrored.ExistsWithRecovery(path));
  mirrored.Write(path, "old");
  Damage(path, 1, 0x10);  // now it claims to be encrypted
  EXPECT_EQ(mirrored.ReadWithRecovery(path), "old");
  Damage(shadow, 40, 1);  // now newer than the file, but damaged
  EXPECT_EQ(mirrored.ReadWithRecovery(path), "old");
  Store(path + ".tmp", "left by a crash");
  EXPECT_EQ(mirrored.ReadWithRecovery(path), "old");
  EXPECT_FALSE(fs::exists(path + ".tmp"));
  fs::remove(shadow);
  fs::rename(path, path + ".tmp.bak");  // another release was killed between its two moves
  EXPECT_TRUE(mirrored.ExistsWithRecovery(path) && log.Has("Recovered file from interrupted atomic write: " + path));

  fs::create_directories(folder + "/sub");
  mirrored.Write(folder + "/sub/file", "old");
  fs::remove_all(folder + "/sub");
  EXPECT_THROW(mirrored.Write(folder + "/sub/file", "failed"), base::IoError);
  EXPECT_EQ(mirrored.ReadWithRecovery(folder + "/sub/file"), "old");

  mirrored.Write(path, "old");
  for (const std::string& file : {path, shadow}) fs::create_directories(file + ".tmp/full");  // simulates a full disk
  EXPECT_THROW(mirrored.Write(path, "new"), base::IoError);
  for (const std::string& file : {path, shadow}) fs::remove_all(file + ".tmp");
  Damage(path, 40, 1);
  EXPECT_EQ(mirrored.ReadWithRecovery(path), "old");

  // The player has set the clock back, and there is room for the file only.
  for (const std::string& file : {path, shadow}) fs::last_write_time(file, fs::file_time_type::clock::now() + 24h);
  fs::create_directories(shadow + ".tmp/full");
  mirrored.Write(path, "new");
  fs::remove_all(shadow + ".tmp");
  EXPECT_EQ(mirrored.ReadWithRecovery(path), "new");
}

TEST_F(ProtectedFiles, AFileDeletedWhileCopiesAreOffIsNotRestoredLater) {
  const std::string before = engine::Files::PlayerFolder();
  engine::Files::SetPlayerFolder(folder);
  const auto start = [](bool enableShadowCopy) {
    PersistenceRoots::Configure(enableShadowCopy);
    return CompressedFileSystem(nullptr, PersistenceRoots::Primary(), PersistenceRoots::Shadow());
  };
  start(true).Write(path, "old");
  fs::remove(path);
  EXPECT_TRUE(start(true).ExistsWithRecovery(path));
  fs::rename(PersistenceRoots::Shadow(), folder + "/copies");  // where an earlier release kept them
  start(false).Delete(path);
  EXPECT_FALSE(start(true).ExistsWithRecovery(path));
  start(false);
  engine::Files::SetPlayerFolder(before);
}

TEST_F(ProtectedFiles, DamageTogetherWithDiskErrorsLosesNothing) {
  CompressedFileSystem mirrored(nullptr, folder, folder + "/shadow");
  std::mt19937 random(7);
  std::string latest = "0";
  std::set<std::string> written = {latest};
  mirrored.Write(path, latest);
  for (int i = 1; i < 300; ++i) {
    const bool isDamaged = random() % 3 == 0;
    if (isDamaged) Damage(path, 39 - random() % 30, 1);
    FailingDisk::writes = random() % 2 ? 40 : 0;
    std::string found;
    ASSERT_NO_THROW(found = mirrored.ReadWithRecovery(path)) << i;
    ASSERT_TRUE(found == latest || (isDamaged && written.contains(found))) << i;  // the copy may be older
    latest = found;
    try {
      mirrored.Write(path, std::to_string(i));
      written.insert(latest = std::to_string(i));
    } catch (const base::IoError&) {
    }
    FailingDisk::Work();
  }
}

TEST_F(ProtectedFiles, ReadingDoesNotDisturbWriting) {
  CompressedFileSystem mirrored(nullptr, folder, folder + "/shadow");
  mirrored.Write(path, "0");
  std::jthread reader([&](const std::stop_token& stop) {
    while (!stop.stop_requested()) EXPECT_FALSE(mirrored.ReadWithRecovery(path).empty());
  });
  for (int i = 0; i < 300; ++i) ASSERT_NO_THROW(mirrored.Write(path, std::to_string(i)));
}

TEST_F(ProtectedFiles, DeletingAFolderDeletesItsCopies) {
  CompressedFileSystem mirrored(nullptr, folder, folder + "/shadow");
  const std::string sub = folder + "/sub";
  EXPECT_THROW(mirrored.DeleteDirectory(sub, true), base::IoError);
  mirrored.CreateDirectory(sub);
  mirrored.DeleteIfExists(sub);
  EXPECT_THROW(mirrored.Delete(sub), base::IoError);
  mirrored.Write(path, "abc");
  mirrored.Delete(path + "/below");  // a file is not a folder: nothing to delete
  EXPECT_THROW(mirrored.DeleteDirectory(path, true), base::IoError);
  EXPECT_TRUE(fs::exists(folder + "/shadow/file"));
  mirrored.Write(sub + "/file", "abc");
  EXPECT_THROW(mirrored.DeleteDirectory(sub, false), base::IoError);
  EXPECT_TRUE(mirrored.ExistsWithRecovery(sub + "/file"));
  fs::remove_all(sub);
  mirrored.DeleteDirectoryIfExists(sub, true);
  mirrored.DeleteDirectoryIfExists(sub, true);
  EXPECT_FALSE(fs::exists(folder + "/shadow/sub"));
}

// Becomes ready after a while, as on a phone that was just switched on.
class LateKeychain : public IosKeychainService {
 public:
  std::atomic<bool> isReady = false;

 private:
  bool IsProtectedDataAvailable() const override { return isReady; }
};

TEST_F(ProtectedFiles, ReadingAnEncryptedFileWaitsForTheKeychain) {
  const auto late = std::make_shared<LateKeychain>();
  const auto store = std::make_shared<CompressedFileSystem>(late);
  store->Write(path, "plain");
  EXPECT_THROW(store->Write(path, "secret", CompressionAlgo::None, true), base::InvalidOperation);
  const auto plain = store->ReadAsync(path);
  ASSERT_TRUE(plain.WaitHere(20));
  EXPECT_EQ(plain.Result(), "plain");
  late->isReady = true;
  store->Write(path, "secret", CompressionAlgo::None, true);
  late->isReady = false;
  const auto secret = store->ReadWithRecoveryAsync(path);
  EXPECT_FALSE(secret.WaitHere(0.02));
  late->isReady = true;
  ASSERT_TRUE(secret.WaitHere(20));
  EXPECT_EQ(secret.Result(), "secret");
  late->isReady = false;
  const auto never = late->WaitForReady(0.01);
  ASSERT_TRUE(never.WaitHere(20));
  EXPECT_TRUE(never.WasCancelled());
  EXPECT_EQ(base::MessageOf(never.Failure()), "The keychain was not ready in time.");
  late->SetString("id", "device");
  EXPECT_EQ(late->GetAccountBoundString("id", "none"), "none");
}

TEST_F(ProtectedFiles, AnEncryptedCopyReplacesNoFileBeforeTheKeychainIsReady) {
  const auto late = std::make_shared<LateKeychain>();
  CompressedFileSystem mirrored(late, folder, folder + "/shadow");
  const std::string shadow = folder + "/shadow/file";
  const auto isThereAtOnce = [&] {
    late->isReady = false;
    const bool isThere = mirrored.ExistsWithRecovery(path);
    late->isReady = true;
    return isThere;
  };
  late->isReady = true;
  mirrored.Write(path, "secret", CompressionAlgo::None, true);
  fs::remove(path);
  EXPECT_TRUE(isThereAtOnce());
  EXPECT_EQ(mirrored.Read(path), "secret");
  const auto ahead = fs::file_time_type::clock::now() + 24h;
  fs::last_write_time(shadow, ahead);
  EXPECT_EQ(mirrored.ReadWithRecovery(path), "secret");
  EXPECT_LT(fs::last_write_time(shadow), ahead)
      << "the copy must get a new time, otherwise each read would restore it again";
  Damage(shadow, 50, 1);
  fs::last_write_time(shadow, ahead);
  EXPECT_TRUE(isThereAtOnce());
  EXPECT_EQ(mirrored.ReadWithRecovery(path), "secret");
}

// The end of the program waits for the write on the main thread.
TEST_F(ProtectedFiles, APendingWriteNeedsNoMainThreadAndKeepsItsFileSystemAlive) {
  base::MainThread::Adopt();
  const auto late = std::make_shared<LateKeychain>();
  auto store = std::make_shared<CompressedFileSystem>(late);
  const std::weak_ptr seen = store;
  const base::SharedTask<> write = store->WriteAsync(path, "secret", CompressionAlgo::None, true);
  store.reset();
  EXPECT_FALSE(seen.expired());
  late->isReady = true;
  EXPECT_TRUE(write.WaitHere(20) && write.HasSucceeded() && seen.expired());
  base::MainThread::Abandon();
  EXPECT_EQ(CompressedFileSystem(late).Read(path), "secret");
}

struct BrokenPlugin : KeychainPlugin {
  ~BrokenPlugin() override { ++released; }
  inline static int released = 0;
  bool isReady() override { return true; }
  bool setString(const std::string&, const std::string&) override { return true; }
  bool hasKey(const std::string&) override { return true; }
  std::string getString(const std::string&, const std::string&) override { throw std::runtime_error("locked"); }
  bool deleteKey(const std::string&) override { return true; }
};

TEST_F(ProtectedFiles, ErrorsOfThePhonesKeychainAreLoggedAndNotThrown) {
  KeychainPlugin::Create = [] { return std::make_unique<BrokenPlugin>(); };
  const auto owned = std::make_shared<AndroidKeychainService>();
  AndroidKeychainService& phone = *owned;
  KeychainPlugin::Create = nullptr;
  EXPECT_THROW(CompressedFileSystem(owned).Write(path, "x", CompressionAlgo::None, true), base::IoError)
      << "a new key would make all other files unreadable";
  EXPECT_TRUE(phone.IsReady() && phone.SetString("a", "b"));
  EXPECT_EQ(phone.GetString("a", "none"), "none");
  EXPECT_TRUE(log.Has("[AndroidKeychainService] GetString threw. locked"));
  phone.Dispose();
  phone.Dispose();
  EXPECT_EQ(BrokenPlugin::released, 1);
  EXPECT_FALSE(phone.HasKey("a"));
  EXPECT_TRUE(log.Has("[AndroidKeychainService] HasKey skipped: native KeychainPlugin is not initialized."));
}

TEST_F(ProtectedFiles, AMissingKeychainFailsWritesAndCancelsReads) {
  const auto none = std::make_shared<AndroidKeychainService>();
  const auto write = std::make_shared<CompressedFileSystem>(none)->WriteAsync(path, "x", CompressionAlgo::None, true);
  ASSERT_TRUE(write.WaitHere(20));
  EXPECT_TRUE(write.HasFailed());
  EXPECT_EQ(base::MessageOf(write.Failure()), "Keychain is not ready for encryption.");
  files->Write(path, "x", CompressionAlgo::None, true);
  const auto read = std::make_shared<CompressedFileSystem>(none)->ReadWithRecoveryAsync(path);
  EXPECT_TRUE(read.WaitHere(20) && read.WasCancelled())
      << "the read must be cancelled, since a failure would mean a damaged file";
}

TEST_F(ProtectedFiles, ALogSubscriberMayReadAKeychainThatCannotBeSaved) {
  EXPECT_TRUE(keychain->SetString("a", "1"));
  fs::create_directories(folder + "/keys.tmp/full");
  std::string heard;
  const auto diagnostics = std::make_shared<DiagnosticsService>();
  MorvikTevlaServices::Add<DiagnosticsService>(diagnostics);
  diagnostics->StartListeningForApplicationLogs();
  diagnostics->OnLogReceivedEvent.Add("", [&](const auto&...) { heard = keychain->GetString("a"); });
  EXPECT_FALSE(keychain->SetString("a", "2"));
  MorvikTevlaServices::Remove<DiagnosticsService>();
  EXPECT_EQ(heard, "1");
}

TEST_F(ProtectedFiles, ALogSubscriberMayWriteFilesDuringARecovery) {
  CompressedFileSystem mirrored(nullptr, folder, folder + "/shadow");
  mirrored.Write(path, "old");
  fs::remove(path);
  const auto diagnostics = std::make_shared<DiagnosticsService>();
  MorvikTevlaServices::Add<DiagnosticsService>(diagnostics);
  diagnostics->StartListeningForApplicationLogs();
  diagnostics->OnLogReceivedEvent.Add("", [&](const auto&...) { mirrored.Write(folder + "/log", "heard"); });
  EXPECT_EQ(mirrored.ReadWithRecovery(path), "old");
  MorvikTevlaServices::Remove<DiagnosticsService>();
  EXPECT_EQ(mirrored.Read(folder + "/log"), "heard");
}

TEST_F(ProtectedFiles, TheKeychainKeepsItsValuesAndSetsDamagedFilesAside) {
  const std::string keys = folder + "/keychain.dat";
  const auto open = [&] { return FileKeychainService(std::make_shared<CompressedFileSystem>(), keys); };
  {
    FileKeychainService first = open();
    EXPECT_TRUE(first.SetString("token", "secret") && first.SetString("other", "1") && first.DeleteKey("other"));
    EXPECT_TRUE(first.DeleteKey("missing"));
  }
  EXPECT_EQ(open().GetString("token"), "secret");
  EXPECT_EQ(open().GetString("other", "none"), "none");
  struct stat status{};
  stat(keys.c_str(), &status);
  EXPECT_EQ(status.st_mode & 0077, 0u);
  CompressedFileSystem().Write(keys, R"({"keys":["a","b","c"],"values":["1","2"]})");
  EXPECT_FALSE(open().HasKey("a"));
  EXPECT_TRUE(log.Has("keys.Count=3 != values.Count=2"));
  EXPECT_FALSE(fs::exists(keys));
  Store(keys, "");
  EXPECT_FALSE(open().HasKey("a"));
  const auto isAside = [](const auto& file) { return file.path().string().find(".corrupt-") != std::string::npos; };
  EXPECT_EQ(std::ranges::count_if(fs::directory_iterator(folder), isAside), 2);

  CompressedFileSystem().Write(keys, R"({"keys":["a"],"values":["1"]})");
  const std::string whole = engine::Files::Read(keys);
  for (std::size_t at = 0; at < whole.size(); ++at) {
    for (const int change : {0x01, 0x10, 0xFF}) {
      Store(keys, whole);
      Damage(keys, at, change);
      ASSERT_TRUE(!open().HasKey("a") && !fs::exists(keys)) << "byte " << at;
    }
  }

  // With a shadow copy, nothing is lost.
  const auto copied = std::make_shared<CompressedFileSystem>(nullptr, folder, folder + "/shadow");
  copied->Write(keys, R"({"keys":["a"],"values":["1"]})");
  for (std::size_t at = 0; at < whole.size(); ++at) {
    for (const int change : {0x01, 0x10, 0xFF}) {
      Damage(keys, at, change);
      ASSERT_EQ(FileKeychainService(copied, keys).GetString("a"), "1") << "byte " << at;
      ASSERT_EQ(engine::Files::Read(keys), whole);
    }
  }

  // An invalid file is not restored from its copy either.
  copied->Write(keys, R"({"keys":["a"],"values":[]})");
  EXPECT_FALSE(FileKeychainService(copied, keys).HasKey("a"));
  EXPECT_FALSE(copied->ExistsWithRecovery(keys));
  copied->Write(keys, "null");
  EXPECT_TRUE(FileKeychainService(copied, keys, CompressionAlgo::GZip).SetString("a", "packed") && fs::exists(keys));
  EXPECT_EQ(FileKeychainService(copied, keys).GetString("a"), "packed");

  // A deleted value does not return, even if the disk is full.
  {
    FileKeychainService full = open();
    EXPECT_TRUE(full.SetString("token", "secret") && full.SetString("other", "1"));
    fs::create_directories(keys + ".tmp/full");
    EXPECT_TRUE(full.DeleteKey("token"));
    EXPECT_FALSE(open().HasKey("token"));
    EXPECT_EQ(open().GetString("other"), "1");  // survives a kill, too: it may be the key of encrypted files
    fs::remove_all(keys + ".tmp");
    EXPECT_TRUE(full.SetString("third", "3"));
    EXPECT_EQ(open().GetString("other"), "1");
  }

  // What cannot be stored is not kept in memory.
  FileKeychainService lost(std::make_shared<CompressedFileSystem>(), folder + "/missing/keychain.dat");
  EXPECT_FALSE(lost.SetString("token", "new"));
  EXPECT_EQ(lost.GetString("token", "none"), "none");
  EXPECT_FALSE(log.Has("secret"));
}

}  // namespace
