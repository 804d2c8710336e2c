#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// A file of records that survives a kill at any moment: a record is there as a whole or not at all. It begins with a
// record that holds everything; later ones hold changes. Main thread only.
class Journal {
 public:
  // Opens the file, or begins it, and gives all records to `apply`, the oldest first. A damaged end is cut off; when
  // the beginning is damaged, the records up to it come from the backup. The log says so. Throws when nothing can be
  // written.
  Journal(std::string path, const std::function<void(std::string_view record)>& apply);
  ~Journal();
  Journal(const Journal&) = delete;
  Journal& operator=(const Journal&) = delete;

  void Append(std::string_view record);  // throws when the disk is full; can then be tried again
  void ToDisk();                         // returns when all records are there

  // When changes have piled up, begin anew with a record that holds everything. The old file stays as the backup.
  bool IsLong() const;
  void Restart(std::string_view everything);

 private:
  void Open();

  std::string path_, entry_;
  int file_ = -1;
  std::size_t size_ = 0, beginning_ = 0;
  std::uint32_t number_ = 0;
};

}  // namespace engine
