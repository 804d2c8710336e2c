#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// Records that survive a kill at any moment and damage at any place. Each record is stored completely or not at all,
// and everything is stored twice, in PATH and PATH.bak. Main thread only.
class Journal {
 public:
  // Passes all stored records to `apply`, the oldest first. `everything` returns one record with all present data.
  // Append and ToDisk may write it in place of all other records, even of the one that is being appended: change the
  // data first, then append the change. Throws if the journal exists but neither file can be read now.
  Journal(const std::string& path, const std::function<void(std::string_view record)>& apply,
          std::function<std::string()> everything);

  bool IsWhole() const { return isWhole_; }  // true if the journal existed and no record was lost

  void Append(std::string_view record);  // throws if the disk is full; the caller can then try again
  void ToDisk();                         // blocks until all records are on the disk; throws if the disk fails
  // Makes the next ToDisk rewrite the files with the record from `everything`, without all earlier records.
  void ForgetFormer();

 private:
  class Copy {
   public:
    ~Copy();
    bool Open();
    bool Add(std::string_view entry);
    // Needs no free disk space. Returns false if the file is too small for `content` and `slack` more bytes.
    bool Overwrite(std::string_view content, std::size_t slack);
    bool ToDisk();
    void Close();

    std::string path;
    // End of the last undamaged entry. 0 if the file does not begin with a complete record: it then takes no entries.
    std::size_t size = 0;
    bool isComplete = false;  // this file alone has every record
    int failure = 0;          // errno of the last failed Open or Add

   private:
    void Reserve() const;
    bool Write(std::string_view bytes);  // appends
    int file_ = -1;
  };
  // Replaces both files by new ones with only the record from `everything`. Throws if a file cannot be written.
  void BeginAnew(std::uint32_t number);
  // Does the same without free disk space: overwrites the present files, one after the other, so that one is undamaged
  // at every moment. Returns false if neither file is large enough. With little `slack`, they are soon full again.
  bool WriteOver(std::uint32_t number, std::size_t slack = 2048);

  std::array<Copy, 2> copies_;
  std::function<std::string()> everything_;
  std::string entry_;
  std::size_t beginning_ = 0;
  std::uint32_t number_ = 0;  // of the last record
  bool isWhole_ = false, needsRepair_ = false;
  bool isCramped_ = false;  // the files should have been rewritten, but the disk was full
};

}  // namespace engine
