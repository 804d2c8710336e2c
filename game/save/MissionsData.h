#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/save/SaveDataBase.h"

namespace game {

// Missions done, and how far the singular ones are.
class MissionsData final : public SaveSection<MissionsData> {
 public:
  static constexpr int MaxResetMarkersPerId = 3;

  struct Completion {
    int Id = 0;
    std::string Value;  // what the mission's preference held
    static const base::Record& Fields();
    bool operator==(const Completion&) const = default;
  };
  struct SingularEntry {
    std::string Event;
    int Progress = 0, CurrentCount = 0, TargetCount = 0;
    static const base::Record& Fields();
    bool operator==(const SingularEntry&) const = default;
  };

  std::vector<Completion> Completed;    // ascending, one for each mission
  std::vector<Completion> Uncompleted;  // taken back on this device; an older copy must not bring them back
  std::vector<SingularEntry> Singular;
  std::string SingularCurrentEvent;
  int SingularCurrentIndex = 0;
  int BoosterRvCount = 0;  // videos watched for boosters

  bool IsCompleted(int id) const;

  std::string Name() const override { return "missions"; }
  bool IsEmpty() const override;
  void Merge(const MissionsData& other);

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;

  static const base::Record& Fields();

 private:
  bool IsReset(const Completion& completion) const;
  void AddResetMarker(const Completion& completion);
  bool HasSingularState() const;
  std::int64_t SingularProgress() const;
  bool PullCollections();  // true when something changed, as the next two
  bool PullCompletions();
  bool PullSingular(const std::string& event);
};

}  // namespace game
