#include "engine/platform/Journal.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <stdexcept>
#include <vector>

#include "base/Log.h"
#include "engine/platform/Files.h"

namespace engine {
namespace {
struct Header {
  std::uint32_t length = 0, number = 0;
  std::uint64_t checksum = 0;
};

struct Entry {
  std::uint32_t number;
  std::string_view record;
};

// The whole entries of a file, up to the first damaged one behind the beginning.
struct Found {
  bool hasBeginning = false;
  std::size_t lostBytes = 0;
  std::vector<Entry> entries;
};

std::uint64_t Checksum(std::uint32_t number, std::string_view record) {
  std::uint64_t sum = 0xcbf29ce484222325 ^ number;
  for (const char c : record) sum = (sum ^ static_cast<unsigned char>(c)) * 0x100000001b3;
  return sum;
}

void AddEntry(std::string& file, std::uint32_t number, std::string_view record) {
  const Header header{static_cast<std::uint32_t>(record.size()), number, Checksum(number, record)};
  file.append(reinterpret_cast<const char*>(&header), sizeof header);
  file += record;
}

Found Split(std::string_view file) {
  Found found;
  for (bool first = true; file.size() >= sizeof(Header); first = false) {
    Header header;
    std::memcpy(&header, file.data(), sizeof header);
    if (header.length > file.size() - sizeof header) break;
    const std::string_view record = file.substr(sizeof header, header.length);
    const bool whole = Checksum(header.number, record) == header.checksum;
    if (!whole && !first) break;
    if (whole) found.entries.push_back({header.number, record});
    if (whole && first) found.hasBeginning = true;
    file.remove_prefix(sizeof header + record.size());
  }
  found.lostBytes = file.size();
  return found;
}

std::string ReadIfThere(const std::string& path) {
  return std::filesystem::exists(path) ? Files::Read(path) : std::string();
}

[[noreturn]] void Fail(const std::string& path, const char* what) {
  throw std::runtime_error(path + ": " + what + ": " + std::strerror(errno));
}
}  // namespace

Journal::Journal(std::string path, const std::function<void(std::string_view)>& apply) : path_(std::move(path)) {
  const std::string present = ReadIfThere(path_);
  const Found found = Split(present);
  std::string older, good;
  const auto take = [&](const Entry& entry) {
    apply(entry.record);
    number_ = entry.number;
    AddEntry(good, entry.number, entry.record);
  };

  if (!found.hasBeginning) {
    older = ReadIfThere(path_ + ".bak");
    for (const Entry& entry : Split(older).entries) take(entry);
    if (!present.empty() || !older.empty()) {
      base::LogError("{}: the beginning is damaged, {}", path_, good.empty() ? "all is lost" : "using the backup");
      std::rename(path_.c_str(), (path_ + ".damaged").c_str());
    }
  }
  // The backup ends where the lost beginning stood: what follows goes on from there.
  for (const Entry& entry : found.entries) {
    if (good.empty() ? found.hasBeginning : entry.number == number_ + 1) take(entry);
  }
  if (found.lostBytes > 0) base::LogWarning("{}: cut off {} damaged bytes at the end", path_, found.lostBytes);
  if (good != present || present.empty()) Files::Replace(path_, good);
  size_ = good.size();
  beginning_ = good.empty() ? 0 : sizeof(Header) + Split(good).entries.front().record.size();
  Open();
}

Journal::~Journal() { close(file_); }

void Journal::Open() {
  if (file_ >= 0) close(file_);
  file_ = open(path_.c_str(), O_WRONLY | O_CLOEXEC);
  if (file_ < 0) Fail(path_, "cannot open");
}

void Journal::Append(std::string_view record) {
  entry_.clear();
  AddEntry(entry_, number_ + 1, record);
  // Always behind the last whole entry: what a failed attempt left there is written over.
  for (std::size_t done = 0; done < entry_.size();) {
    const ssize_t count = pwrite(file_, entry_.data() + done, entry_.size() - done, static_cast<off_t>(size_ + done));
    if (count < 0 && errno != EINTR) Fail(path_, "cannot write");
    if (count > 0) done += static_cast<std::size_t>(count);
  }
  size_ += entry_.size();
  ++number_;
}

void Journal::ToDisk() {
  if (fdatasync(file_) != 0) Fail(path_, "cannot reach the disk");
}

bool Journal::IsLong() const { return size_ > 4 * beginning_ + 16'384; }

void Journal::Restart(std::string_view everything) {
  std::string content;
  AddEntry(content, number_, everything);
  Files::Replace(path_, content);
  size_ = beginning_ = content.size();
  Open();
}

}  // namespace engine
