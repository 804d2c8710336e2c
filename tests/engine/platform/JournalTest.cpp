#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Journal.h"
#include "tests/engine/platform/Unreadable.h"

using namespace engine;

namespace {

// A journal of texts. `everything` is a record with all of them.
struct Notes {
  explicit Notes(const std::string& path)
      : journal(
            path,
            [this](std::string_view record) {
              text = record.starts_with("=") ? record.substr(1) : text + std::string(record);
            },
            [this] { return "=" + text; }) {}
  void Add(const std::string& note) {
    text += note;
    journal.Append(note);
  }
  std::string text;
  Journal journal;
};

class JournalTest : public testing::Test {
 protected:
  ~JournalTest() override { std::filesystem::remove_all(folder); }
  static std::string Make() {
    std::string path = testing::TempDir() + "journal-XXXXXX";
    return mkdtemp(path.data());
  }
  const std::string folder = Make(), path = folder + "/notes";
  const base::LogCapture quiet;
};

TEST_F(JournalTest, OneDamagedByteLosesNothing) {
  std::string all;
  {
    Notes notes(path);
    EXPECT_FALSE(notes.journal.IsWhole());
    for (const char* note : {"one ", "two ", "three "}) notes.Add(note);
    all = notes.text;
  }
  const std::string whole = Files::Read(path);
  ASSERT_EQ(Files::Read(path + ".bak"), whole);
  for (const std::string& file : {path, path + ".bak"}) {
    for (std::size_t at = 0; at < whole.size(); ++at) {
      for (const int change : {0x01, 0xFF, 0}) {  // 0: cuts off the file here
        std::string damaged = whole;
        damaged[at] = static_cast<char>(damaged[at] ^ change);
        if (change == 0) damaged.resize(at);
        std::ofstream(file, std::ios::binary) << damaged;
        const Notes notes(path);
        ASSERT_TRUE(notes.text == all && notes.journal.IsWhole()) << file << " byte " << at << ": " << notes.text;
      }
    }
    Notes(path).journal.ToDisk();
    EXPECT_EQ(Files::Read(path), Files::Read(path + ".bak")) << "both copies must be complete again";
    EXPECT_EQ(Notes(path).text, all);
    for (const char* copy : {"", ".bak"}) std::ofstream(path + copy, std::ios::binary) << whole;
  }
}

TEST_F(JournalTest, AFileThatCannotBeReadIsNeverOverwritten) {
  Notes(path).Add("one ");
  for (const std::string& file : {path, path + ".bak"}) Unreadable::Refuse(file);
  EXPECT_THROW(Notes{path}, std::runtime_error);
  Unreadable::GiveBack(path + ".bak");
  Notes(path).Add("two ");
  EXPECT_TRUE(std::filesystem::is_symlink(path + ".damaged"))
      << "the copy that cannot be read must be renamed, not overwritten";
  EXPECT_EQ(Notes(path).text, "one two ");
}

// Happens after a kill between the two writes, or after an update from versions whose two files began differently.
TEST_F(JournalTest, FilesWithDifferentBeginningsCompleteEachOther) {
  {
    Notes notes(path);
    for (const char* note : {"one ", "two "}) notes.Add(note);
  }
  const std::string older = Files::Read(path);
  std::filesystem::remove(path + ".bak");
  Notes(path).journal.ToDisk();  // rewrites both files
  ASSERT_NE(Files::Read(path), older);
  std::ofstream(path + ".bak", std::ios::binary) << older;
  Notes(path).Add("three ");
  const std::string newer = Files::Read(path);
  EXPECT_EQ(Notes(path).text, "one two three ");
  std::ofstream(path, std::ios::binary) << std::string(20, '?') + newer.substr(20);
  const Notes notes(path);
  EXPECT_TRUE(notes.text == "one two three " && notes.journal.IsWhole()) << notes.text;
}

}  // namespace
