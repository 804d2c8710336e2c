#pragma once
#include <string>

#include "base/Event.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace engine {
class Photo;
}

namespace game {

// The name and picture that the player has chosen. Main thread only.
class PlayerProfileData {
 public:
  static constexpr const char *NameKey = PlayerPrefsKeys::PROFILE_NAME, *PictureKey = "PlayerProfile.picture";
  static constexpr const char* DefaultName = "You";  // stored as it is; shown in the player's language
  static constexpr int MaxNameLength = 16;           // UTF-16 units
  static constexpr int PictureSize = 128;

  inline static base::Event<> Changed;

  static bool HasName();  // true if the player has chosen a name
  static std::string Name();
  static void SetName(const std::string& name);  // trimmed and cut; an empty name restores the default

  static std::string GetPicture();                     // name of a sprite; empty if there is no picture
  static void SetPicture(const engine::Photo& photo);  // uses the middle of the photo
  static void ClearPicture();

  // ---- for callers outside this game ----
  static bool HasPicture();
};

}  // namespace game
