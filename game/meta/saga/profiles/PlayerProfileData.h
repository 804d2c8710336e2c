#pragma once
#include <string>

#include "base/Event.h"
#include "game/kits/PlayerPrefsKeys.h"

namespace engine {
class Photo;
}

namespace game {

// The player's name and picture, as he chose them. Main thread.
class PlayerProfileData {
 public:
  static constexpr const char *NameKey = PlayerPrefsKeys::PROFILE_NAME, *PictureKey = PlayerPrefsKeys::PROFILE_PICTURE;
  static constexpr const char* DefaultName = "You";  // is stored, and shown in the player's language
  static constexpr int MaxNameLength = 16;           // in UTF-16
  static constexpr int PictureSize = 128;

  inline static base::Event<> Changed;

  static bool HasName();  // of his own
  static std::string Name();
  static void SetName(const std::string& name);  // without spaces around it, and cut; without any it is the default

  static bool HasPicture();
  static std::string GetPicture();                     // a sprite; empty when there is none
  static void SetPicture(const engine::Photo& photo);  // its middle
  static void ClearPicture();
};

}  // namespace game
