#pragma once
#include <any>
#include <map>
#include <memory>
#include <string>

namespace game {
class PopupHandle;

// Opens popups that do not belong to a scene.
class GamePopupRequests {
 public:
  static constexpr const char* Settings = "settings";
  static constexpr const char* Privacy = "privacy";
  static constexpr const char* Survey = "survey";
  static constexpr const char* WorldNews = "world-news";
  static constexpr const char* ArcadeCrossPromo = "arcade-cross-promo";
  static constexpr const char* PlayerProfile = "player-profile";
  static constexpr const char* SeasonalWordHunt = "seasonal-word-hunt";
  static constexpr const char* SeasonalWordHuntTutorial = "seasonal-word-hunt-tutorial";

  static bool CanShow(const std::string& id);  // true if there is such a popup
  static bool IsOpen(const std::string& id);   // true if the popup is on the screen, also below others
  // Opens the popup, or returns the request that is already under way. Returns null while popups are suspended.
  static std::shared_ptr<PopupHandle> Show(const std::string& id, std::shared_ptr<PopupHandle> parent = nullptr);
  static void ResetRequests() { requests.clear(); }                      // forgets all requests; for a new start
  static std::shared_ptr<PopupHandle> ShowAbove(const std::string& id);  // like Show, but above the topmost popup
  // Always opens a new popup above the open one, with data for its view. Returns null while popups are suspended.
  static std::shared_ptr<PopupHandle> Push(const std::string& id, std::any data = {});
  // The same for popups that the player must see: also opens while the present popup closes.
  static std::shared_ptr<PopupHandle> Insist(const std::string& id, std::any data = {});

 private:
  inline static std::map<std::string, std::shared_ptr<PopupHandle>> requests;  // requests of Show, by id
};

}  // namespace game
