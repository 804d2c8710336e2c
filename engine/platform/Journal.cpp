#include "engine/platform/Journal.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <stdexcept>
#include <utility>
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

// The undamaged entries of a file.
struct Found {
  std::vector<Entry> entries;
  std::size_t end = 0;  // end of the last undamaged entry
  bool hasBeginning = false, isWhole = true;
  bool hasGap = false;  // entries are missing between others; a damaged end alone is no gap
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
  for (std::size_t at = 0; file.size() - at >= sizeof(Header);) {
    Header header;
    std::memcpy(&header, file.data() + at, sizeof header);
    const std::size_t start = at + sizeof header;
    if (header.length > file.size() - start) break;
    const std::string_view record = file.substr(start, header.length);
    const bool whole = Checksum(header.number, record) == header.checksum;
    if (at == 0) found.hasBeginning = whole;
    at = start + record.size();
    // An older entry behind a newer one remains from before the file was overwritten.
    if (!whole || (!found.entries.empty() && header.number <= found.entries.back().number)) {
      found.isWhole = false;
      continue;
    }
    if (!found.entries.empty() && header.number != found.entries.back().number + 1) found.hasGap = true;
    found.entries.push_back({header.number, record});
    found.end = at;
  }
  if (found.end < file.size() || found.hasGap) found.isWhole = false;
  return found;
}

// Returns an empty text if the file does not exist. If it exists but cannot be read now, sets `refusal` to the reason.
std::string ReadIfThere(const std::string& path, std::string& refusal) {
  std::error_code unsure;
  if (!std::filesystem::exists(path, unsure) && !unsure) return "";
  try {
    std::string content = Files::Read(path);
    if (content.empty()) base::LogWarning("{} is empty", path);  // can happen after a power cut
    return content;
  } catch (const std::exception& error) {
    refusal = error.what();
    return "";
  }
}

[[noreturn]] void Fail(const std::string& path, const char* what, int error) {
  throw std::runtime_error(path + ": " + what + ": " + std::strerror(error));
}
}  // namespace

Journal::Journal(const std::string& path, const std::function<void(std::string_view)>& apply,
                 std::function<std::string()> everything)
    : everything_(std::move(everything)) {
  copies_[0].path = path;
  copies_[1].path = path + ".bak";
  std::array<std::string, 2> files;
  std::array<Found, 2> found;
  std::map<std::uint32_t, std::string_view> records;
  const Entry* latest = nullptr;        // the later one of the two files' first entries
  std::array<std::string, 2> refusals;  // empty if the file could be read
  for (std::size_t i = 0; i < copies_.size(); ++i) {
    files[i] = ReadIfThere(copies_[i].path, refusals[i]);
    found[i] = Split(files[i]);
    for (const Entry& entry : found[i].entries) records.emplace(entry.number, entry.record);
    if (!found[i].hasBeginning) continue;
    copies_[i].size = found[i].end;
    const Entry& beginning = found[i].entries.front();
    if (!latest || beginning.number > latest->number) latest = &beginning;
  }
  // The file may be readable at the next start. An empty journal would overwrite it.
  for (const std::string& refusal : refusals) {
    if (!latest && !refusal.empty()) throw std::runtime_error(path + " exists, but cannot be read now: " + refusal);
  }
  for (std::size_t i = 0; i < copies_.size(); ++i) {
    if (refusals[i].empty()) continue;
    base::LogError("{}", refusals[i]);
    Files::SetAside(copies_[i].path);
  }
  if (latest) {
    records.erase(records.begin(), records.upper_bound(latest->number));
    records.emplace(latest->number, latest->record);
  }

  isWhole_ = latest != nullptr;
  for (const auto& [number, record] : records) {
    if (number_ != 0 && number != number_ + 1) isWhole_ = false;
    apply(record);
    number_ = number;
  }
  for (std::size_t i = 0; i < copies_.size(); ++i) {
    if (!found[i].isWhole) base::LogWarning("{} is damaged", copies_[i].path);
    Copy& copy = copies_[i];
    copy.isComplete = found[i].hasBeginning && !found[i].hasGap && found[i].entries.back().number == number_;
    if (number_ != 0 && !(copy.isComplete && found[i].isWhole)) needsRepair_ = true;
  }
  if (!isWhole_ && files[0].size() + files[1].size() > 0)
    base::LogError("{}: the file was damaged, and some values are lost", path);
  if (found[0].hasBeginning) beginning_ = sizeof(Header) + found[0].entries.front().record.size();
}

void Journal::Append(std::string_view record) {
  const std::uint32_t number = number_ + 1;
  entry_.clear();
  AddEntry(entry_, number, record);
  // A file that lacks an entry gets no further entries while the other file is complete. It will be rewritten.
  const bool isAnyComplete = copies_[0].isComplete || copies_[1].isComplete;
  std::array<bool, 2> isIn{};
  for (std::size_t i = 0; i < copies_.size(); ++i) {
    isIn[i] = (copies_[i].isComplete || !isAnyComplete) && copies_[i].Add(entry_);
    if (!isIn[i]) needsRepair_ = true;
  }
  if (isIn[0] || isIn[1]) {
    for (std::size_t i = 0; i < copies_.size(); ++i) copies_[i].isComplete = copies_[i].isComplete && isIn[i];
  } else if (copies_[0].size + copies_[1].size == 0) {
    BeginAnew(number);
  } else {
    const int error = copies_[0].failure != 0 ? copies_[0].failure : copies_[1].failure;  // WriteOver may change it
    // A file that a backup has restored may have no reserved space at all.
    if (!WriteOver(number) && !WriteOver(number, 0)) Fail(copies_[0].path, "cannot write", error);
  }
  number_ = number;
}

void Journal::ForgetFormer() {
  needsRepair_ = true;
  std::error_code ignored;
  for (const Copy& copy : copies_) std::filesystem::remove(copy.path + Files::damaged, ignored);
}

void Journal::ToDisk() {
  for (Copy& copy : copies_) {
    if (!copy.ToDisk()) Fail(copy.path, "cannot be written through to the disk", errno);
  }
  if (!needsRepair_ && copies_[0].size <= 4 * beginning_ + 16'384) return;
  try {
    BeginAnew(number_);
    isCramped_ = false;
  } catch (const std::exception& error) {  // on a full disk; all records are still in the present files
    if (WriteOver(number_)) return;
    if (std::exchange(isCramped_, true)) return;
    base::LogWarning("{} cannot be rewritten and stays as it is: {}", copies_[0].path, error.what());
  }
}

void Journal::BeginAnew(std::uint32_t number) {
  std::string content;
  AddEntry(content, number, everything_());
  for (Copy& copy : copies_) {
    copy.Close();
    Files::Write(copy.path, content);
    copy.size = content.size();
    copy.isComplete = true;
    copy.Open();  // reserves disk space now, in case the disk fills up before the next start
    number_ = number;
  }
  beginning_ = content.size();
  needsRepair_ = false;
}

bool Journal::WriteOver(std::uint32_t number, std::size_t slack) {
  std::string content;
  AddEntry(content, number, everything_());
  std::array<bool, 2> isNew{};
  for (const std::size_t i : {0U, 1U, 0U}) {  // tries the second file first if only that one may be overwritten
    Copy& other = copies_[1 - i];
    if (!isNew[i] && other.isComplete && other.Open() && other.ToDisk())
      isNew[i] = copies_[i].Overwrite(content, slack);
  }
  if (!isNew[0] && !isNew[1]) return false;
  for (std::size_t i = 0; i < copies_.size(); ++i) {
    if (!isNew[i] && number != number_) copies_[i].isComplete = false;
  }
  beginning_ = content.size();
  needsRepair_ = !isNew[0] || !isNew[1];
  return true;
}

Journal::Copy::~Copy() { Close(); }

void Journal::Copy::Close() {
  if (file_ >= 0) close(file_);
  file_ = -1;
}

bool Journal::Copy::Open() {
  if (file_ >= 0) return true;
  file_ = open(path.c_str(), O_WRONLY | O_CLOEXEC);
  if (file_ < 0) {
    failure = errno;
    return false;
  }
  const auto end = static_cast<off_t>(size);
  // Cuts off a damaged end before the next entry. Truncating nothing would free the reserved space.
  if (lseek(file_, 0, SEEK_END) != end && ftruncate(file_, end) != 0) {
    failure = errno;
    Close();
    return false;
  }
  Reserve();
  return true;
}

// Reserves disk space for later entries, where the system can. Takes only a part of an almost full disk, or less
// important files would soon have no space.
void Journal::Copy::Reserve() const {
  constexpr std::uintmax_t least = 16 * 1024, most = 256 * 1024;
  std::error_code error;
  const std::uintmax_t available = std::filesystem::space(path, error).available;
  auto reserve = static_cast<off_t>(error ? most : std::clamp(available / 3, least, most));
  while (fallocate(file_, FALLOC_FL_KEEP_SIZE, static_cast<off_t>(size), reserve) != 0 && errno == ENOSPC) {
    if ((reserve /= 2) == 0) return;
  }
}

bool Journal::Copy::Write(std::string_view bytes) {
  for (std::size_t done = 0; done < bytes.size();) {
    const ssize_t count = pwrite(file_, bytes.data() + done, bytes.size() - done, static_cast<off_t>(size + done));
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) {
      failure = count < 0 ? errno : ENOSPC;
      Close();  // the next Open cuts off a partly written entry
      return false;
    }
    done += static_cast<std::size_t>(count);
  }
  size += bytes.size();
  return true;
}

bool Journal::Copy::Add(std::string_view entry) { return size > 0 && Open() && Write(entry); }

bool Journal::Copy::Overwrite(std::string_view content, std::size_t slack) {
  constexpr std::size_t block = 512;  // bytes
  struct stat status{};
  if (!Open() || fstat(file_, &status) != 0) return false;
  if (static_cast<std::size_t>(status.st_blocks) * block < content.size() + slack) return false;
  isComplete = false;
  size = 0;
  if (!Write(content)) {
    size = 0;
    return false;
  }
  if (ftruncate(file_, static_cast<off_t>(size)) != 0)
    base::LogWarning("{} could not be shortened, and keeps old records at its end", path);
  Reserve();
  isComplete = ToDisk();
  return isComplete;
}

// Also writes the data of an earlier start: if the program was killed, they may still be only in the system's memory.
bool Journal::Copy::ToDisk() { return size == 0 || !Open() || fdatasync(file_) == 0; }

}  // namespace engine
