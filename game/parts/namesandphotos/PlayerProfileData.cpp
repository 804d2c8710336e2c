/*
 * Keeps the player's name and picture in the preferences, the picture as Base64 text of a PNG. The
 * setters write, save and then raise Changed, so subscribers read the new values. GetPicture
 * decodes the stored text only when it differs from the text decoded last.
 */
#include "game/parts/namesandphotos/PlayerProfileData.h"

#include <string_view>

#include "base/Letters.h"
#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Photo.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/save/players/CurrentPlayer.h"
#include "sdk/core/Crypto.h"

namespace game {
using engine::Photo;
using engine::Preferences;

namespace {
constexpr const char* sprite = "the player's picture";
std::string shown;  // text of the current sprite, even if it is no picture
}  // namespace

bool PlayerProfileData::HasName() {
  const std::string name = Preferences::GetText(NameKey, DefaultName);
  // The stored default counts as no name, so Name can translate it when it is read.
  return !name.empty() && name != DefaultName;
}
std::string PlayerProfileData::Name() {
  return HasName() ? Preferences::GetText(NameKey) : LocalizationManager::GetString("YOU");
}

void PlayerProfileData::SetName(const std::string& name) {
  // Trimmed again because the cut may end at a space: "Alexander Maria Lopez" is cut to the 16
  // units "Alexander Maria ", which becomes "Alexander Maria".
  const std::string_view cut = base::Trim(base::CutToUtf16(base::Trim(name), MaxNameLength));
  const bool isDefault = cut.empty() || cut == LocalizationManager::GetString("YOU");
  // Must come before the new name is stored, because HasName and Name read the old one from the
  // preferences.
  if (HasName() && cut != Name()) CurrentPlayer::NoteOtherName();
  Preferences::Set(NameKey, isDefault ? DefaultName : std::string(cut));
  Preferences::Save();
  Changed.Raise();
}

bool PlayerProfileData::HasPicture() { return !Preferences::GetText(PictureKey).empty(); }

std::string PlayerProfileData::GetPicture() {
  static bool isPicture = false;
  const std::string stored = Preferences::GetText(PictureKey);
  if (stored.empty()) return "";
  if (stored == shown) return isPicture ? sprite : "";
  // Remembered before decoding, so that an unreadable text is tried and logged once, not at each
  // call.
  shown = stored;
  isPicture = false;
  try {
    if (const std::optional<Photo> photo = Photo::Read(sdk::Crypto::FromBase64(stored))) {
      photo->Square(PictureSize).ShowAs(sprite);
      isPicture = true;
    }
  } catch (const std::exception& error) {
    base::LogWarning("The player's picture cannot be read: {}", error.what());
  }
  return isPicture ? sprite : "";
}

void PlayerProfileData::SetPicture(const Photo& photo) {
  Preferences::Set(PictureKey, sdk::Crypto::ToBase64(photo.Square(PictureSize).ToPng()));
  Preferences::Save();
  Changed.Raise();
}

void PlayerProfileData::ClearPicture() {
  Preferences::Delete(PictureKey);
  Preferences::SaveAnew();  // also removes the photo from the file
  Changed.Raise();
}

}  // namespace game
