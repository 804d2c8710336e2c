#pragma once
#include "base/Event.h"
#include "base/Turn.h"
#include "game/Game.h"
#include "game/meta/saga/race/Race.h"
#include "sdk/analytics/Properties.h"

namespace game {
class RaceModePopupStart;
class RaceModeRaceProgressUI;

// Where a race goes on: on the map, and in the levels. Both offer one, let the rivals run while the player is there,
// and show how it stands. They hand it to each other through the preferences.
class RaceHost : public Component {
 public:
  static constexpr const char* startPopup = "race-start";

  // ---- placed by the author ----
  Ref<RaceModeRaceProgressUI> progressUI;
  Ref<RaceModePopupStart> raceStartPopup;  // lies in a scene without that popup; else only while it is there

  // ---- how it stands ----
  Race race;
  PlayerProfile realPlayerProfile;
  Event<int> updateRaceUI;  // this rival has won a level; -1: the player looks otherwise
  void SetRacerDatasFromSave();
  void SaveRacerDatas() const;                                                    // while it runs here
  int GetRacerProgress(int racer) const { return race.GetRacerProgress(racer); }  // levels won
  int GetPlayerProgress() const { return race.GetPlayerProgress(); }
  void UpdateRaceUI(int racer) { updateRaceUI.Raise(racer); }

  // ---- the offer ----
  bool CanOfferRace() const;  // the player has come to a level with one
  void ShowStartPopup();
  bool GetPopupStatus() const;      // it is there
  void PlayClicked();               // for a video after the first race, unless all are free
  void PlayRaceClicked(bool isRV);  // isRV: for a video
  void CloseStartPopup();

 protected:
  void OnStart() override;
  void OnPause(bool paused) override;

  virtual int CurrentLevel() const = 0;                   // from 0
  virtual bool IsBetweenLevels() const { return false; }  // nothing is offered or answered then
  virtual void OnOfferAnswered() {}
  virtual void OnRacerWonLevel(int racer) { UpdateRaceUI(racer); }

  void RunRace();                   // the rivals run, and the player sees it
  void HoldRace();                  // until the next RunRace, wherever that is
  sdk::Properties Context() const;  // for analytics
  static void Track(const char* event, const sdk::Properties& context);

  // A view that lies in the scene, which has no such popup.
  void ShowPlaced(Component& view);
  void HideView(const char* popup, const Ref<Component>& placed, bool showsBar);  // whichever the scene has
  void HideStartPopup(bool showsBar);

  Turn stay_;  // of the player in this place: what he asked for in an earlier one comes to nothing

 private:
  void RefreshOwnProfile();
  static bool NeedsVideo();
  void Offer(RaceModePopupStart& popup);
  void Accept();
  bool CanAnswer();
  Routine Run();

  std::vector<PlayerProfile> racersProfiles_;  // of the latest offer
  RoutineHandle raceLoop_;
  bool runsHere_ = false;    // the loop itself has ended when the scene does
  bool isWatching_ = false;  // the video that the race costs
};

}  // namespace game
