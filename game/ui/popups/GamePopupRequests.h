#pragma once
#include <any>
#include <map>
#include <memory>
#include <string>

namespace game {
class PopupHandle;

// Opens the popups that belong to no scene.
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

  static bool CanShow(const std::string& id);  // there is such a popup
  static bool IsOpen(const std::string& id);   // it is on the screen, if only below others
  // The request that is already under way, when there is one. None while popups are suspended.
  static std::shared_ptr<PopupHandle> Show(const std::string& id, std::shared_ptr<PopupHandle> parent = nullptr);
  static void ResetRequests() { requests.clear(); }  // nothing is under way any more, for a new start
  static std::shared_ptr<PopupHandle> ShowAbove(const std::string& id);  // the one that is open, if there is one
  // Always a new one, above the one that is open, with data for its view. None while popups are suspended.
  static std::shared_ptr<PopupHandle> Push(const std::string& id, std::any data = {});
  // The same for what nobody may miss: it comes also when the open one is just closing.
  static std::shared_ptr<PopupHandle> Insist(const std::string& id, std::any data = {});

 private:
  inline static std::map<std::string, std::shared_ptr<PopupHandle>> requests;  // that Show has begun, by id
};

}  // namespace game
