#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// Records that survive a kill at any moment, and damage at any place: a record is there as a whole or not at all, and
// everything is there twice, in PATH and PATH.bak. Main thread only.
class Journal {
 public:
  // Gives the records that are there to `apply`, the oldest first. `everything` makes a record that stands for all of
  // them: the files begin anew with it when changes have piled up or one of them is damaged. Throws when the journal
  // exists, and neither of its files can be read now.
  Journal(const std::string& path, const std::function<void(std::string_view record)>& apply,
          std::function<std::string()> everything);

  bool IsWhole() const { return isWhole_; }  // it was there, and no record was lost

  void Append(std::string_view record);  // throws when the disk is full; can then be tried again
  void ToDisk();                         // returns when all records are there
  void ForgetFormer();                   // the next ToDisk leaves nothing in the files but everything of then

 private:
  class Copy {
   public:
    ~Copy();
    bool Open();
    bool Add(std::string_view entry);
    bool Overwrite(std::string_view content);  // needs no new place on the disk; false when the file has too little
    bool ToDisk();
    void Close();

    std::string path;
    // Up to the end of the last whole entry. 0 when the file does not begin with everything: it takes no changes then.
    std::size_t size = 0;
    bool isComplete = false;  // it alone has every record
    int failure = 0;          // errno of the last Open or Add that failed

   private:
    void Reserve() const;
    bool Write(std::string_view bytes);  // at its end
    int file_ = -1;
  };
  void BeginAnew(std::uint32_t number);
  // The same on a full disk, in the place that the files have. One of them is whole at every moment.
  bool WriteOver(std::uint32_t number);

  std::array<Copy, 2> copies_;
  std::function<std::string()> everything_;
  std::string entry_;
  std::size_t beginning_ = 0;
  std::uint32_t number_ = 0;  // of the last record
  bool isWhole_ = false, needsRepair_ = false;
  bool isCramped_ = false;  // the files should have begun anew, but found no place
};

}  // namespace engine
