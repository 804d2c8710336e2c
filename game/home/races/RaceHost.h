#pragma once
#include "base/Event.h"
#include "base/Turn.h"
#include "game/common/Game.h"
#include "game/home/races/Race.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "sdk/analytics/Properties.h"

namespace game {
class RaceModePopupEnd;
class RaceModePopupStart;
class RaceModeRaceProgressUI;

// Base class for the two hosts of a race: the map and the levels. Each host offers a race, runs the rivals while the
// player is there, shows the progress, and can give the prize. The stored race continues in the other host.
class RaceHost : public Component {
 public:
  static constexpr const char *startPopup = GamePopupRequests::RaceStart, *podiumPopup = GamePopupRequests::RacePodium,
                              *noPodiumPopup = GamePopupRequests::RaceNoPodium;

  // ---- set in the scene ----
  Ref<RaceModeRaceProgressUI> progressUI;
  // Null unless their popups are open. Set them only in a scene without these popups.
  Ref<RaceModePopupStart> raceStartPopup;
  Ref<RaceModePopupEnd> endPopupPodium, endPopupNoPodium;

  // ---- progress ----
  Race race;
  PlayerProfile realPlayerProfile;
  Event<int> updateRaceUI;  // with the index of the rival that has won a level; -1: the player's profile has changed
  void SetRacerDatasFromSave();
  void SaveRacerDatas() const;  // does nothing unless this host runs the race
  int GetRacerProgress(int racer) const { return race.GetRacerProgress(racer); }  // number of levels won
  int GetPlayerProgress() const { return race.GetPlayerProgress(); }
  void UpdateRaceUI(int racer) { updateRaceUI.Raise(racer); }

  // ---- the offer ----
  bool CanOfferRace() const;  // no race is running, and the player has reached the level for the next one
  static bool CanAccept();    // false while the race costs a video and none is loaded
  void ShowStartPopup();
  bool GetPopupStatus() const;      // the offer is shown
  void PlayClicked();               // accepts the offer; after the first race this costs a video, unless races are free
  void PlayRaceClicked(bool isRV);  // accepts the offer; `isRV`: only after the player has watched a video
  void CloseStartPopup();

  // ---- the result ----
  // Pays `coins` as the prize of the race. Returns false if the prize was already paid. `doubled` is for analytics
  // only.
  bool TryClaimResultReward(int coins, bool doubled);
  void CloseEndPopup();

 protected:
  void OnStart() override;
  void OnPause(bool paused) override;

  virtual int CurrentLevel() const = 0;                   // counts from 0
  virtual bool IsBetweenLevels() const { return false; }  // true: no race can be offered or answered
  virtual void OnRaceChanged() {}                         // a race has begun, or its prize is paid
  virtual void OnOfferClosed() {}                         // the player has closed the offer without beginning the race
  virtual void OnRacerWonLevel(int racer) { UpdateRaceUI(racer); }

  void RunRace();                   // runs the rivals and shows the race
  void HoldRace();                  // pauses the race until the next RunRace of any host
  sdk::Properties Context() const;  // properties for analytics events

  // True while the popup, or the view that the scene places instead, is shown or waits to open.
  bool IsShown(const char* popup, const Ref<Component>& placed) const;
  // Shows a view that the scene places instead of a popup.
  void ShowPlaced(Component& view);
  // Hides the popup, or the view that the scene places instead. `showsBar`: the navigation bar returns after that view.
  void HideView(const char* popup, const Ref<Component>& placed, bool showsBar);
  void HideStartPopup(bool showsBar);
  void ShowEndPopup();  // of the loaded race
  void HideResults(bool showsBar);

  Turn stay_;  // ends when the player leaves this scene; pending requests then have no effect

 private:
  void RefreshOwnProfile();
  static bool NeedsVideo();
  void Offer(RaceModePopupStart& popup);
  void Accept();
  bool CanAnswer();
  Routine Run();

  std::vector<PlayerProfile> racersProfiles_;  // rivals of the latest offer
  RoutineHandle raceLoop_;
  bool runsHere_ = false;    // from RunRace to HoldRace, even if `raceLoop_` has ended with the scene
  bool isWatching_ = false;  // the video for the race is running
};

}  // namespace game
