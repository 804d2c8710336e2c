#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/save/sections/SaveDataBase.h"

namespace game {

// The completed missions, and the progress of the small missions, which the code calls singular missions.
class MissionsData final : public SaveSection<MissionsData> {
 public:
  static constexpr int MaxResetMarkersPerId = 3;
  // Missions whose preferences are read. Add each new mission here, too.
  static constexpr int KnownMissionIds[] = {
      366101,   990223,   792696,   907591,   915597,   901794,   960872,   879104,   426623,   64309295,
      17567094, 21773543, 60815570, 88363326, 92283334, 38649283, 76263000, 41738206, 58209314, 73640195,
      26195873, 87421650, 35968042, 64073918, 19856427, 92317560, 50684231, 78135496, 43290687};
  static constexpr const char* KnownSingularEvents[] = {"BREAK_PLATFORMS", "SCORE_POINTS",    "ACTIVATE_FEVER",
                                                        "FEVER_PLATFORMS", "COMPLETE_LEVELS", "USE_BOOSTERS"};

  struct Completion {
    int Id = 0;
    std::string Value;  // the content of the mission's preference
    static const base::Record& Fields();
    bool operator==(const Completion&) const = default;
  };
  struct SingularEntry {
    std::string Event;
    int Progress = 0, CurrentCount = 0, TargetCount = 0;
    static const base::Record& Fields();
    bool operator==(const SingularEntry&) const = default;
  };

  std::vector<Completion> Completed;    // in ascending order, one entry for each mission
  std::vector<Completion> Uncompleted;  // completions taken back on any device: an older copy must not restore them
  std::vector<SingularEntry> Singular;
  std::string SingularCurrentEvent;
  int SingularCurrentIndex = 0;
  int BoosterRvCount = 0;  // videos watched for boosters

  bool IsCompleted(int id) const;

  std::string Name() const override { return "missions"; }
  bool IsEmpty() const override;
  void Merge(const MissionsData& other);
  bool BringIntoRange() override;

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
  int CountedWith(const MissionsData& other) const;
  // The Pull functions return true if something has changed.
  bool PullCollections();
  bool PullCompletions();
  bool PullSingular(const std::string& event);
};

}  // namespace game
