#pragma once
#include <string>
#include <vector>

#include "game/Game.h"
#include "game/kits/Orders.h"
#include "game/master/bus/GSEvents.h"
#include "game/master/data/Analytics.h"
#include "game/master/data/Economy.h"
#include "game/master/data/PlayerInfo.h"
#include "game/master/run/ChunkSetting.h"

namespace game {
class CollectibleItem;
class FinalDiskLuck;
class FinalDiskSkill;
class GameCamera;
class InputControl;
struct OwedRound;
class Player;
class Tower;
struct DiskSkillItemData;

// A round of the second mode: the ball falls through the disks of a chunk and lands on its rewards. It decides what a
// contact means, pays what was won and reports the round. VortelMaster says when it begins and what comes after it.
class VortelMasterCore : public Component {
 public:
  // ---- placed by the author ----
  const ChunkSetting* chunkSetting = &ChunkSetting::Instance();  // that of the game
  Ref<InputControl> inputControl;
  Ref<Player> player;
  Ref<Tower> tower;
  Ref<GameCamera> camera;
  Ref<Material> mcMat;             // the ball's
  Ref<Material> brokenMat;         // of disks that it smashes; none: the same
  float ballRadius = 1.7f;         // as drawn
  Ref<Renderer> spot;              // a splat that stays with the ball; may be missing
  std::vector<int> spotMaterials;  // its shapes: it shows the first one
  bool feelsContacts = false;      // the phone vibrates as the ball lands
  float secondsOnSkillDisk = 0;    // until the round closes, so that the player sees what he got

  // ---- a round ----
  void Play();           // the caller has taken the energy for it
  void Pause(bool val);  // while something else is in view
  void Resume();
  void ProcessFinish();        // what was won is paid: on to the next one
  void ProcessFinishSymbol();  // the same, after the player was shown his symbols
  void OnAttackDone(int lastAttackRewards);
  void OnStealDone(int lastStealRewards, int lastStealRewardsMultiplied);  // without and with the bet
  void PayOwed(const OwedRound& owed);                                     // of a round before the start
  void ResetLost();                                                        // the screen is covered after a lost round
  void ResetLostAfterIS();                                                 // and can be shown again, after the advert
  void ToggleAutoPlay(bool val);

  // ---- the view ----
  void Reset();          // a new tower
  void ResetPosition();  // to its top
  void SetPositionX(float x, float time);
  void SetCameraTarget();  // the ball, after something else was
  void SetBetterSkin(int id);

  void ResetForceDiskDestroyCount() { diskForceDestroyCounter_ = 0; }
  void ResetDiskPassedCounter() { diskPassedCounter_ = 0; }
  bool IsRunning() const { return isGameStarted_; }
  bool IsFinishing() const { return isGameFinishing_; }  // from the landing until all that it won is paid

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterCamera; }
  void Light();

  // The disks on the ball's way.
  bool PassDisk();
  void BringToNewTower();
  void PassDisksAbove(const Collider& touched);
  void OnDiskPassed();
  void Break(GameObject& disk, bool smashed);
  void ForceDiskDestroy();
  void UpdateDamping();

  // What it touches.
  void OnHitDisk(const Contact& contact, float x, float z, Color color);
  void OnHitStart();
  void OnHitFinish(const Contact& contact);
  void OnCollectible(CollectibleItem& item);
  void OnPlayerDeath();
  void PlayerNormalHit();

  // What it wins. True: something else closes the round.
  void OnLuckDiskStop(const DiskLuckReward& reward);
  bool OnHitDiskLuckItem(const DiskLuckReward& reward);
  bool OnHitDiskSkillItem(const DiskSkillItemData& item);
  void PayEnergy(int amount, const std::string& place, TransactionPlacementID placement);
  void PayShields(int amount, const std::string& place);
  void CollectSymbol(int amount);

  // The end.
  void CheckAutoPlay(bool ends);
  void CloseRound();
  void GoOn(bool eventChanged);
  void ToNextTop();
  void ShowPlayPanel();
  void StartAutoPlay();
  bool CanAutoPlay() const;
  void Freeze();
  RoundResult Result(bool won) const;

  void Send(const char* channel, const char* action, const std::string& parameter = "");
  void PlaySound(const std::string& sound) { Send("SOUND", "PLAY_SFX", sound); }
  void FlyIn(const std::string& kind, int amount, const std::string& place);
  void Pay(const std::string& resource, int amount, const std::string& place);  // "CASH", which flies in from there

  GSEvents* events_ = &GSEvents::Tower();
  PlayerInfo* playerInfo_ = &PlayerInfo::Instance();
  Ref<GameObject> currentMeshSkin_;

  int diskPassedCounter_ = 0;        // since the ball touched one
  int diskForceDestroyCounter_ = 0;  // smashed since the last rewards
  bool isFeverSoundPlayed_ = false;
  bool isInputBlocked_ = false;
  bool isGameFinishing_ = false;  // it lies on the rewards
  bool isGameStarted_ = false;
  bool isGameAutoPlayed_ = false;
  RoundResult round_;  // what it has brought so far

  float lastAppliedDragValue_ = -1;
  bool lastAppliedAutoPlayState_ = false;
  float lightHeight_ = 0, fever_ = 0;
};

}  // namespace game
