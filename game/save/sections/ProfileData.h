#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/save/sections/SaveDataBase.h"

namespace game {

// The player's name, and the levels won at the first try.
class ProfileData final : public SaveSection<ProfileData> {
 public:
  std::string PlayerName;
  int FirstTryWins = 0;
  std::int64_t NameTime = 0;  // when the player chose the name, Unix seconds

  std::string Name() const override { return "profile"; }
  bool IsEmpty() const override { return PlayerName.empty() && FirstTryWins < 1; }
  void Merge(const ProfileData& other);
  bool BringIntoRange() override { return KeepMoment(NameTime); }

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;

  static const base::Record& Fields();

 private:
  void ClearStamps() override;
};

}  // namespace game
