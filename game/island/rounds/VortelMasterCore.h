#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/Orders.h"
#include "game/island/rounds/ChunkSetting.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/OwedRound.h"
#include "game/parts/islanddata/PlayerInfo.h"

namespace game {
class CollectibleItem;
class FinalDiskLuck;
class FinalDiskSkill;
class GameCamera;
class InputControl;
class Player;
class Tower;
struct DiskSkillItemData;

// A round of the second mode: the ball falls through the disks of a chunk, which is the part of the tower for one
// round, and lands on the rewards. Handles contacts, pays rewards and reports the round. VortelMaster starts rounds and
// decides what follows.
class VortelMasterCore : public Component {
 public:
  // ---- set in the scene ----
  const ChunkSetting* chunkSetting = &ChunkSetting::Instance();  // default: the game's setting
  Ref<InputControl> inputControl;
  Ref<Player> player;
  Ref<Tower> tower;
  Ref<GameCamera> camera;
  Ref<Material> mcMat;             // of the ball
  Ref<Material> brokenMat;         // of smashed disks; null: mcMat
  float ballRadius = 1.7f;         // of the visible ball
  Ref<Renderer> spot;              // a splat below the ball; may be null
  std::vector<int> spotMaterials;  // shapes of the splat; the first one is used
  bool feelsContacts = false;      // true: the device vibrates at each landing
  float secondsOnSkillDisk = 0;    // delay before the round closes, so that the player sees the reward

  // ---- rounds ----
  void Play();                           // the caller has already taken the energy
  void PlayFall(const OwedRound& fall);  // begins an interrupted fall again; takes neither energy nor tokens
  void Pause(bool val);                  // call with true while another screen is visible
  void Resume();                         // for the command RESUME: moves the ball to the top, then calls ProcessFinish
  void ProcessFinish();                  // call when the reward is paid: prepares the next round
  void ProcessFinishSymbol();            // call when the symbols were shown: prepares the next round
  // Call after an attack or a steal. They add its cash to the report of the round, and prepare the next round. They pay
  // nothing. `lastStealRewards` is the stolen cash before the bet multiplied it.
  void OnAttackDone(int lastAttackRewards);
  void OnStealDone(int lastStealRewards, int lastStealRewardsMultiplied);
  void PayOwed(const OwedRound& owed);  // pays the reward of an interrupted round
  // Call when the screen is covered. Reports the lost round, and shows an advert if one is due. Then, also without an
  // advert, a command calls ResetLostAfterIS.
  void ResetLost();
  void ResetLostAfterIS();  // moves the ball to the top, and uncovers the screen
  void ToggleAutoPlay(bool val);

  // ---- view ----
  void Reset();          // creates a new tower
  void ResetPosition();  // moves the ball, the camera and the remaining disks to the top
  void SetPositionX(float x, float time);
  void SetCameraTarget();  // makes the camera follow the ball again
  void SetBetterSkin(int id);

  void ResetForceDiskDestroyCount() { diskForceDestroyCounter_ = 0; }
  void ResetDiskPassedCounter() { diskPassedCounter_ = 0; }
  bool IsRunning() const { return isGameStarted_; }
  bool IsFinishing() const { return isGameFinishing_; }  // true from the landing until all rewards are paid

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterCamera; }
  void Light();

  // Disks on the ball's way.
  bool PassDisk();
  void BringToNewTower();
  void PassDisksAbove(const Collider& touched);
  void OnDiskPassed();
  void Break(GameObject& disk, bool smashed);
  void ForceDiskDestroy();
  void UpdateDamping();

  // Contacts.
  void OnHitDisk(const Contact& contact, float x, float z, Color color);
  void OnHitStart();
  void OnHitFinish(const Contact& contact);
  void OnCollectible(CollectibleItem& item);
  void OnPlayerDeath();
  void PlayerNormalHit();

  // Give rewards. OnHitDiskLuckItem and OnHitDiskSkillItem return true if the round is closed elsewhere.
  void OnLuckDiskStop(const DiskLuckReward& reward);
  bool OnHitDiskLuckItem(const DiskLuckReward& reward);
  bool OnHitDiskSkillItem(const DiskSkillItemData& item);
  void PayEnergy(int amount, const std::string& place, TransactionPlacementID placement);
  void PayShields(int amount, const std::string& place);
  void CollectSymbol(int amount);

  // End of a round.
  void EndFall();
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
  void Pay(const std::string& resource, int amount, const std::string& place);  // such as "CASH"; flies from `place`

  GSEvents* events_ = &GSEvents::Tower();
  PlayerInfo* playerInfo_ = &PlayerInfo::Instance();
  Ref<GameObject> currentMeshSkin_;

  int diskPassedCounter_ = 0;        // since the last contact
  int diskForceDestroyCounter_ = 0;  // smashed disks since the last rewards
  bool isFeverSoundPlayed_ = false;
  bool isInputBlocked_ = false;
  bool isGameFinishing_ = false;  // the ball is on the rewards
  bool isGameStarted_ = false;
  bool isGameAutoPlayed_ = false;
  RoundResult round_;                  // the current result
  OwedRound fall_;                     // the current fall, as it is stored; `from` is empty after the fall
  int paidCash_ = 0, paidTokens_ = 0;  // paid before the fall was interrupted, and not collected again yet

  float lastAppliedDragValue_ = -1;
  bool lastAppliedAutoPlayState_ = false;
  float lightHeight_ = 0, fever_ = 0;
};

}  // namespace game
