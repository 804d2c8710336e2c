#include "game/island/rounds/VortelMasterCore.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/island/rounds/CollectibleItem.h"
#include "game/island/rounds/Disk.h"
#include "game/island/rounds/FinalDiskSkill.h"
#include "game/island/rounds/GameCamera.h"
#include "game/island/rounds/InputControl.h"
#include "game/island/rounds/Player.h"
#include "game/island/rounds/Tower.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/run/ball/BallVisualMotion.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/ballskins/SkinVisual.h"
#include "game/run/finish/FinalDiskLuck.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/RingBreak.h"

namespace game {
using RewardType = DiskLuckReward::RewardType;
using Placement = TransactionPlacementID;

namespace {
const SkinData* SkinOf(int id) {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  return skins ? skins->GetSkinData(id) : nullptr;
}

std::string PlaceText(Vec3 position) { return Format("{};{};0", position.x, position.y); }
std::string PitchText(int count) { return Format("{:g}", static_cast<float>(count) * 0.2f + 1); }  // rises with `count`

// Returns the part of `amount` that exceeds `paid`, and reduces `paid` by the other part.
int TakePaid(int amount, int& paid) {
  const int again = std::min(amount, paid);
  paid -= again;
  return amount - again;
}

bool HasSymbolEvent() {
  return Config<VortelMasterConfig>().IsSymbolEventEnabled && SymbolCollectionEvent::Instance().IsUnlocked;
}

std::string SymbolEventText() {
  const SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  constexpr const char* pattern = "[event_id:{},event_name:{},step_id:{},current_step_percentage:{}]";
  if (!HasSymbolEvent()) return Format(pattern, -1, "NULL", -1, 0);
  const SymbolCollectionData& data = event.GetCurrentSymbolEvent();
  const int effort = std::max(data.GetSymbolEventReward(event.currentRewardIndex).effort, 1);
  return Format(pattern, event.actualEventID, data.eventName, event.currentRewardIndex,
                event.currentRewardCollected * 100 / effort);
}
}  // namespace

void VortelMasterCore::Send(const char* channel, const char* action, const std::string& parameter) {
  events_->TriggerEvent(channel, action, parameter);
}
void VortelMasterCore::FlyIn(const std::string& kind, int amount, const std::string& place) {
  Send("UI", "COLLECT_ITEM", Format("{}|{}|{}|false|true|true", kind, amount, place));
}
void VortelMasterCore::Pay(const std::string& resource, int amount, const std::string& place) {
  Send("SYSTEM", "ADD", Format("{}|{}", resource, amount));
  FlyIn(resource == "TOKEN" ? "AUTOPLAY_REWARD" : resource, amount, place);
}

void VortelMasterCore::OnCreated() {
  PrepareRingBreaks();
  const Ref<VortelMasterCore> self = this;  // the ball may outlive this object
  player->onHitDisk = [self](const Contact& contact, float x, float z, Color color) {
    if (self) self->OnHitDisk(contact, x, z, color);
  };
  player->onCollectible = [self](CollectibleItem& item) {
    if (self) self->OnCollectible(item);
  };
  SetBetterSkin(0);
}

void VortelMasterCore::SetBetterSkin(int id) {
  constexpr float scale = 1.0f / 6;
  if (spot && !spotMaterials.empty()) spot->overrides.SetNumber("_Shape", static_cast<float>(spotMaterials.front()));
  const SkinData* const skin = SkinOf(id);
  if (!skin || !skin->meshSkinData.meshSkinPrefab) return;  // keeps the current skin
  if (currentMeshSkin_) currentMeshSkin_->Destroy();
  currentMeshSkin_ = skin->meshSkinData.meshSkinPrefab.Copy(player->GetSkinRoot(), {.scale = {scale, scale, scale}});
  if (const Ref<SkinVisual> visual = currentMeshSkin_->Get<SkinVisual>()) visual->SetGameMaterial(mcMat);
}

// ---- view ----

void VortelMasterCore::Reset() {
  isGameStarted_ = isGameFinishing_ = false;
  player->SetAutoPlay(false);
  player->SetMaxSpeed(chunkSetting->autoPlayMaxSpeed, chunkSetting->autoPlayStartDrag, chunkSetting->autoPlayStopDrag);
  tower->Reset();
  ResetPosition();
}

void VortelMasterCore::ResetPosition() {
  camera->ResetPosition();
  player->ResetPosition();
  tower->ResetPosition();
}

void VortelMasterCore::SetPositionX(float x, float time) { camera->SetPositionX(x, time); }
void VortelMasterCore::SetCameraTarget() { camera->SetTarget(player->Object()); }

// Updates fog, shadows and the ball's fire, as in every tower.
void VortelMasterCore::Light() {
  constexpr float glide = 8, feverSeconds = 0.25f, besideTower = 45;
  if (std::abs(camera->PositionX()) > besideTower) return;
  const float seconds = Clock::FrameTime();
  const Ref<GameObject> next = tower->GetLastDisk();
  const float wanted = next ? next->Place().Position().y : lightHeight_;
  const bool jumps = wanted > lightHeight_ + 1;
  lightHeight_ = jumps ? wanted : lightHeight_ + (wanted - lightHeight_) * (1 - std::exp(-glide * seconds));
  const float step = seconds / feverSeconds;
  fever_ = std::clamp(fever_ + (player->IsGlowing ? step : -step), 0.0f, 1.0f);
  Vec3 center = player->Place().Position();
  if (const Ref<BallVisualMotion> motion = player->Get<BallVisualMotion>()) center.y = motion->Position().y;
  Graphics::LightRun({.ball = center,
                      .ballRadius = ballRadius,
                      .height = lightHeight_,
                      .fever = fever_,
                      .clouds = Config<ImprovedGraphicsConfig>().UseClouds()});
}

// ---- rounds ----

void VortelMasterCore::Play() {
  PlayFall({.from = "fall",
            .bet = playerInfo_->betMultiplier.GetActualMultiplier(),
            .cash = playerInfo_->cashResource.amount,
            .tokens = playerInfo_->tokenResource.amount});
}

void VortelMasterCore::PlayFall(const OwedRound& fall) {
  fall_ = fall;
  fall_.Save();
  paidCash_ = std::max(playerInfo_->cashResource.amount - fall.cash, 0);
  paidTokens_ = std::max(playerInfo_->tokenResource.amount - fall.tokens, 0);
  player->SetMaxSpeed(chunkSetting->autoPlayMaxSpeed, chunkSetting->autoPlayStartDrag, chunkSetting->autoPlayStopDrag);
  isGameStarted_ = true;
  player->Play();
  ForceDiskDestroy();
  isGameAutoPlayed_ = fall.isAutoPlayed || (playerInfo_->IsAutoPlayRequested && CanAutoPlay());
  if (fall.isAutoPlayed) player->SetAutoPlay(true);
  StartAutoPlay();
  round_ = {};
  Analytics::GameStartEvent(isGameAutoPlayed_);
}

void VortelMasterCore::Pause(bool val) {
  val ? player->Pause() : player->Play();
  isInputBlocked_ = val;
}

void VortelMasterCore::Freeze() {
  player->Pause();
  isInputBlocked_ = true;
}

void VortelMasterCore::Resume() {
  ResetPosition();
  ProcessFinish();
  PlayerNormalHit();
}

void VortelMasterCore::OnFrame() {
  if (isInputBlocked_) {
    inputControl->LetGo();
  } else {
    tower->Place().SetLocalRotation(inputControl->UpdateInput());
  }
  if (player->GetAutoPlay()) {
    constexpr float reach = 15;
    if (!std::exchange(isFeverSoundPlayed_, true)) PlaySound("FEVER");
    const Ref<GameObject> object = tower->GetLastDisk();
    const Ref<Disk> disk = object ? object->Get<Disk>() : nullptr;
    const bool breaks = disk && disk->diskType != Disk::DiskType::Start && disk->diskType != Disk::DiskType::Finish;
    if (breaks && player->Place().Position().y < object->Place().Position().y + reach) {
      ForceDiskDestroy();
      player->KeepAutoPlay();
    }
  } else {
    isFeverSoundPlayed_ = false;
    PassDisk();
  }
  UpdateDamping();
}

void VortelMasterCore::OnLateFrame() { Light(); }

void VortelMasterCore::UpdateDamping() {
  const float progress = tower->GetCurrentDiskDragValue();
  const bool autoPlay = player->GetAutoPlay();
  if (progress == lastAppliedDragValue_ && autoPlay == lastAppliedAutoPlayState_) return;
  lastAppliedDragValue_ = progress;
  lastAppliedAutoPlayState_ = autoPlay;
  player->SetDragValue(progress);
}

// ---- disks on the ball's way ----

// Removes the next disk if the ball has fallen past it.
bool VortelMasterCore::PassDisk() {
  const Ref<GameObject> object = tower->GetLastDisk();
  const Ref<Disk> disk = object ? object->Get<Disk>() : nullptr;
  if (!disk || !disk->IsDestructible || player->Place().Position().y >= object->Place().Position().y) return false;
  if (!isGameStarted_ && disk->diskType == Disk::DiskType::Start) {
    BringToNewTower();
    return false;
  }
  OnDiskPassed();
  Break(*object, false);
  return true;
}

// Moves the ball to the top of a rebuilt tower. The ball was on the rewards, or waited further down.
void VortelMasterCore::BringToNewTower() {
  const bool isPaused = player->rigidBody->IsKinematic();
  ResetPosition();
  if (isPaused) player->Pause();
  const OwedRound owed = OwedRound::Load();
  if (isGameFinishing_ && owed.from == "luck") PayOwed(owed);  // the wheel was destroyed with the old tower
}

// Counts the disks that the ball has passed before this contact. In a long frame there may be several disks, which can
// make the ball glow.
void VortelMasterCore::PassDisksAbove(const Collider& touched) {
  const Ref<Disk> disk = touched.FindAbove<Disk>();
  if (!disk || player->GetAutoPlay()) return;
  while (tower->GetLastDisk() != Ref<GameObject>(disk->Object()) && PassDisk()) {
  }
}

void VortelMasterCore::OnDiskPassed() {
  constexpr int passesToFever = 2, passesToGlow = 3;
  ++diskPassedCounter_;
  if (diskPassedCounter_ == passesToFever) player->SetFever(true);
  if (diskPassedCounter_ == passesToGlow) player->GlowOn();
  PlaySound("PASS|" + PitchText(diskPassedCounter_));
  const int passesToToken = chunkSetting->autoPlayTokenPassAmount;
  if (passesToToken < 1 || diskPassedCounter_ % passesToToken != 0) return;
  if (TakePaid(1, paidTokens_) == 0) return;
  FlyIn("AUTOPLAY", 1, PlaceText(player->Place().Position()));
  playerInfo_->tokenResource.Add(1);
}

void VortelMasterCore::Break(GameObject& disk, bool smashed) {
  StartRoutine(disk.Get<Disk>()->destroyLayerCoroutine(player->Place(), smashed,
                                                       [this] { tower->chunkGenerator->KeepDecals(); }));
  tower->RemoveLastDisk();
}

void VortelMasterCore::ForceDiskDestroy() {
  const Ref<GameObject> disk = tower->GetLastDisk();
  if (!disk || !disk->Get<Disk>()) return;
  for (Transform* piece : disk->Place().Children()) {
    if (const Ref<Renderer> look = piece->Get<Renderer>()) look->SetMaterial(brokenMat ? brokenMat : mcMat);
  }
  ++diskForceDestroyCounter_;
  PlaySound("PASS|" + PitchText(diskForceDestroyCounter_) + "|-1|1");
  Break(*disk, true);
}

// ---- contacts ----

void VortelMasterCore::OnHitDisk(const Contact& contact, float x, float z, Color color) {
  const bool isFrozen = player->rigidBody->IsKinematic();  // the ball touches two pieces, and the first one was deadly
  if (!contact.other || isFrozen) return;
  PassDisksAbove(*contact.other);
  const bool isNew = std::exchange(diskPassedCounter_, 0) > 0;
  tower->SetDecal(contact, x, z, color, SkinOf(0));
  const std::string& tag = contact.other->Object().Tag();
  if (!player->IsGlowing && tag == tags::Fail) {
    OnPlayerDeath();
    return player->OnDeath();
  }
  if (feelsContacts && (isGameStarted_ || isGameFinishing_)) Send("SOUND", "PLAY_HAPTIC", isNew ? "2" : "1");
  if (tag == "Start") return OnHitStart();
  if (tag == tags::Finish) return OnHitFinish(contact);
  PlaySound("SPLASH");
  if (!player->IsGlowing) return player->OnNormalHit();
  const FeverCameraShakeConfig& shake = Config<FeverCameraShakeConfig>();
  if (shake.IsEnabled) camera->Shake(shake.Duration, shake.Frequency, 2 * shake.Intensity);
  player->OnGlowHit();
  ForceDiskDestroy();
}

void VortelMasterCore::PlayerNormalHit() {
  if (player->GetAutoPlay()) return;
  PlaySound("SPLASH");
  player->OnNormalHit();
}

void VortelMasterCore::OnHitStart() {
  if (!tower->IsStay() && isGameStarted_) {
    isGameStarted_ = false;
    player->SetAutoPlay(false);
    ShowPlayPanel();
  }
  PlayerNormalHit();
}

void VortelMasterCore::OnHitFinish(const Contact& contact) {
  const Ref<FinalDiskLuck> luck = contact.other->FindAbove<FinalDiskLuck>();
  const Ref<FinalDiskSkill> skill = contact.other->FindAbove<FinalDiskSkill>();
  if (isGameStarted_) {
    isGameStarted_ = false;
    isInputBlocked_ = isGameFinishing_ = true;
    diskForceDestroyCounter_ = 0;
    EndFall();
    const DiskSkillItemData* const item = skill ? skill->OnHitCollision(contact) : nullptr;
    const bool isTaken = item && OnHitDiskSkillItem(*item);
    if (luck) {
      const int bet = playerInfo_->betMultiplier.GetActualMultiplier();
      OwedRound{.from = "luck", .isDrawn = true, .bet = bet, .reward = luck->SetTargetIndex()}.Save();
      luck->OnStop = [self = Ref<VortelMasterCore>(this)](const DiskLuckReward& reward, RewardType) {
        if (self) self->OnLuckDiskStop(reward);
      };
      player->SetAutoPlay(false);
      return PlayerNormalHit();
    }
    if (isTaken) return;
    if (secondsOnSkillDisk > 0) {
      CallAfter(this, RealSeconds(secondsOnSkillDisk), [this] { ProcessFinish(); });
    } else {
      ProcessFinish();
    }
  }
  PlayerNormalHit();
  if (luck) luck->OnBounced(contact);
}

void VortelMasterCore::OnCollectible(CollectibleItem& item) {
  using enum CollectibleItem::CollectibleType;
  PlaySound("COLLECT");
  const int coins = item.collectibleType == COIN ? 5 : item.collectibleType == COINS ? 15 : 0;
  const int found = coins * playerInfo_->betMultiplier.GetActualMultiplier();
  const int amount = isGameStarted_ ? TakePaid(found, paidCash_) : 0;
  if (amount > 0) {
    Pay("CASH", amount, PlaceText(player->Place().Position()));
    Analytics::CurrencyTransactionEvent(amount, Placement::GAME_FINISH);
    round_.cashEarned += amount;
  }
  tower->RemoveCollectible(item);
}

// Call when the ball has reached the rewards, or is lost: from now on, an interruption does not repeat the fall.
void VortelMasterCore::EndFall() {
  fall_ = {};
  paidCash_ = paidTokens_ = 0;
  OwedRound::Settle();
}

// ---- a lost round ----

void VortelMasterCore::OnPlayerDeath() {
  EndFall();
  Send("UI", "FRONT_BLOCKER", "SHOW");
  isGameStarted_ = false;
  isInputBlocked_ = true;
  PlaySound("DEATH");
  CallAfter(this, RealSeconds(1), [this] { Send("UI", "FADE", "true|CORE|RESET_LOST"); });
}

void VortelMasterCore::ResetLost() {
  Analytics::GameFinishEvent(Result(false));
  Send("SYSTEM", "AD_IS", "FSOnMasterMode|CORE|AFTER_ISAD|CORE_FAIL");
}

void VortelMasterCore::ResetLostAfterIS() {
  Graphics::Dissolve(0.3f);
  player->ResetPosition();
  tower->ResetCurrentChunk();
  tower->ResetPosition();
  camera->ResetPosition();
  isInputBlocked_ = false;
  Send("CORE", "MODE", "lobby");  // news may pause the ball again
  Send("UI", "FADE", "false");
}

RoundResult VortelMasterCore::Result(bool won) const {
  RoundResult result = round_;
  result.IsWin = won;
  result.IsAutoPlay = isGameAutoPlayed_;
  result.eventsData = SymbolEventText();
  result.level = Base::levelNumber();
  result.analyticsLevel = Base::analyticsLevel();
  result.isEndless = EndlessGenerator::IsActive();
  return result;
}

// ---- rewards ----

void VortelMasterCore::PayOwed(const OwedRound& owed) {
  round_ = {};
  if (owed.from == "luck") {
    if (!OnHitDiskLuckItem(owed.reward)) ProcessFinish();
    return;
  }
  const int amount = owed.reward.amount * owed.bet;
  OwedRound::Settle();
  Pay("CASH", amount, PlaceText(player->Place().Position()));
  Send("UI", "COLLECT_COUNTER", Format("{}", amount));
  Analytics::CurrencyTransactionEvent(amount, owed.from == "steal" ? Placement::STEAL : Placement::ATTACK, owed.from);
  if (owed.from != "revenge") playerInfo_->IncreaseFixedRewardCount();  // this reward, too, completes a round
}

void VortelMasterCore::OnLuckDiskStop(const DiskLuckReward& reward) {
  if (OnHitDiskLuckItem(reward)) return;
  if (!playerInfo_->HasLearnedToFight() || playerInfo_->autoPlayTutorial.empty()) return ProcessFinish();
  Send("SYSTEM", "AD_IS", "FSOnMasterMode|CORE|AFTER_ISAD|AFTER_LUCK_DISK");
}

bool VortelMasterCore::OnHitDiskLuckItem(const DiskLuckReward& reward) {
  const Ref<GameObject> disk = tower->GetLastDisk();
  const std::string place = PlaceText(disk ? disk->Place().Position() : Vec3{});
  const int amount = playerInfo_->betMultiplier.GetActualMultiplier() * reward.amount;
  const std::string steal = playerInfo_->stealTutorial;
  round_.luckyRewardAmount = reward.amount;
  round_.luckyRewardType = NameOf(reward.rewardType);
  playerInfo_->IncreaseSuccessfulPlayCount();
  OwedRound::Settle();  // the reward is paid below; a fight stores what it owes when it begins

  switch (reward.rewardType) {
    case RewardType::ATTACK:
      if (playerInfo_->attackTutorial == "attack_0") {
        Send("TUTORIAL", "PLAY", "attack_1");
      } else {
        Send("CORE", "MODE", "attack");
      }
      return true;
    case RewardType::STEAL:
      Freeze();
      Send("CORE", "MODE", "steal");
      return true;
    case RewardType::ENERGY:
      PayEnergy(amount, place, Placement::GAME_FINISH);
      return false;
    case RewardType::CASH:
      if (steal == "steal_7") Send("TUTORIAL", "PLAY", "DONE");
      Pay("CASH", amount, place);
      Analytics::WheelTransactionEvent(TransactionItemID::CASH, amount, Placement::GAME_FINISH);
      round_.cashEarned += amount;
      Send("UI", "COLLECT_COUNTER", Format("{}", amount));
      if (steal == "steal_0") Send("TUTORIAL", "PLAY", "steal_1");
      return false;
    case RewardType::TOKEN:
      if (steal == "steal_7") Send("TUTORIAL", "PLAY", "DONE");
      Pay("TOKEN", amount, place);
      round_.lightningEarned += amount;
      Send("UI", "COLLECT_COUNTER", Format("{}", amount));
      if (!playerInfo_->autoPlayTutorial.empty()) return false;
      ProcessFinish();
      return true;
    case RewardType::SHIELD:
      if (playerInfo_->attackTutorial == "attack_3") Send("TUTORIAL", "PLAY", "attack_4");
      PayShields(amount, place);
      return false;
    case RewardType::SYMBOL:
      round_.symbolsEarned += amount;
      CollectSymbol(amount);
      return true;
  }
  return false;
}

void VortelMasterCore::PayEnergy(int amount, const std::string& place, Placement placement) {
  Pay("ENERGY", amount, place);
  Analytics::WheelTransactionEvent(TransactionItemID::ENERGY, amount, placement);
  round_.batteryEarned += amount;
  Send("UI", "COLLECT_COUNTER", Format("{}", amount));
}

// Pays shields above the limit as energy.
void VortelMasterCore::PayShields(int amount, const std::string& place) {
  const int room = std::max(PlayerInfo::MostShields - playerInfo_->shieldResource.amount, 0);
  const int shields = std::min(amount, room), energy = amount - shields;
  if (shields > 0) {
    Pay("SHIELD", shields, place);
    Analytics::WheelTransactionEvent(TransactionItemID::SHIELD, shields, Placement::GAME_FINISH);
    round_.shieldEarned += shields;
    if (energy == 0) Send("UI", "COLLECT_COUNTER", Format("{}", shields));
  }
  if (energy > 0) {
    PayEnergy(energy, place, Placement::SHIELD_CONVERTED);
    round_.convertedEnergyEarned += energy;
  }
}

bool VortelMasterCore::OnHitDiskSkillItem(const DiskSkillItemData& item) {
  using enum DiskSkillItemData::SkillCategory;
  const std::string place = PlaceText(player->Place().Position());
  switch (item.category) {
    case ATTACK:
    case STEAL:
      Freeze();
      Send("CORE", "MODE", item.category == ATTACK ? "attack" : "steal");
      return true;
    case ENERGY:
      Pay("ENERGY", item.amount, place);
      Analytics::EnergyTransactionEvent(item.amount, Placement::GAME_FINISH);
      return false;
    case COIN:
      Pay("CASH", item.amount, place);
      Analytics::CurrencyTransactionEvent(item.amount, Placement::GAME_FINISH);
      return false;
    case TOKEN:
      Pay("TOKEN", item.amount, place);
      return false;
  }
  return false;
}

void VortelMasterCore::CollectSymbol(int amount) {
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  const int before = event.currentRewardIndex;
  const std::vector<SymbolEventReward> rewards = event.Collect(amount);
  Freeze();
  ToNextTop();  // the ball continues to bounce at the top
  std::string text = Format("PanelMenu|SYMBOL_ACQUIRED|{}|{}", amount, before);
  if (rewards.empty()) {
    Send("UI", "SET_DATA_TO", text);
    CallAfter(this, RealSeconds(0.35f), [this] { Send("CORE", "MODE", "ingame_resume_symbol_collect"); });
    return;
  }
  const std::string& name = event.GetCurrentSymbolEvent().eventName;
  for (const SymbolEventReward& reward : rewards) {
    const bool isCash = reward.GetRewardType() == RewardType::CASH;
    const int level = playerInfo_->currentTowerLevel;
    const int worth = isCash ? static_cast<int>(Economy::Current().RewardOf(level).energyToCoinRatio) : 1;
    const int won = reward.GetRewardAmount() * worth;
    const std::string entry = Format("{}|{}", NameOf(reward.GetRewardType()), won);
    Send("SYSTEM", "ADD", entry);  // before the report, which contains the balance
    if (isCash) {
      Analytics::CurrencyTransactionEvent(won, Placement::COLLECTION_EVENT, name);
    } else {
      Analytics::EnergyTransactionEvent(won, Placement::COLLECTION_EVENT, name);
    }
    text += "|" + entry;
  }
  Send("UI", "SET_DATA_TO", text);
}

void VortelMasterCore::OnAttackDone(int lastAttackRewards) {
  round_.cashEarned += lastAttackRewards;
  ProcessFinish();
}
void VortelMasterCore::OnStealDone(int lastStealRewards, int lastStealRewardsMultiplied) {
  round_.cashEarned += lastStealRewardsMultiplied;
  round_.actualCashSteal = lastStealRewards;
  ProcessFinish();
}

// ---- the end of a round ----

// Replaces the rewards by a start disk, and moves it to the top with everything below it.
void VortelMasterCore::ToNextTop() {
  Graphics::Dissolve(0.3f);
  player->ResetPosition();
  tower->ResetNextChunk();
  tower->ResetPosition();
  camera->ResetPosition();
}

void VortelMasterCore::ProcessFinish() {
  const SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  const bool wasUnlocked = event.IsUnlocked;
  Send("SYSTEM", "CHECK_REMOTE_CONFIG", "SYMBOL_EVENT_UNLOCKED");
  const bool changes = wasUnlocked != event.IsUnlocked || (HasSymbolEvent() && event.IsShouldEventEnd);
  CheckAutoPlay(changes);
  ToNextTop();
  CloseRound();
  if (playerInfo_->attackTutorial == "core_1") {
    ToggleAutoPlay(false);
    Send("TUTORIAL", "PLAY", "core_2");
  }
  GoOn(changes);
}

void VortelMasterCore::ProcessFinishSymbol() {
  const bool ends = HasSymbolEvent() && SymbolCollectionEvent::Instance().IsShouldEventEnd;
  CheckAutoPlay(ends);
  CloseRound();
  GoOn(ends);
}

void VortelMasterCore::CheckAutoPlay(bool ends) {
  if (ends) ToggleAutoPlay(false);
  Send("UI", "SET_DATA_TO", "PanelStart|CHECK_AUTOPLAY");
}

void VortelMasterCore::CloseRound() {
  isGameFinishing_ = false;
  Analytics::GameFinishEvent(Result(true));
}

void VortelMasterCore::GoOn(bool eventChanged) {
  // False for a reward of an earlier session, which is paid at the top.
  const bool isBelow = tower->GetCurrentDiskDragValue() >= 1;
  if (!tower->IsStay() && isBelow && !eventChanged) {  // continues into the next chunk
    ForceDiskDestroy();
    if (playerInfo_->IsAutoPlayRequested) {
      player->SetAutoPlay(false);
      player->SetAutoPlay(true);
    }
    isGameStarted_ = true;
    return;
  }
  player->SetAutoPlay(false);
  ShowPlayPanel();
}

void VortelMasterCore::ShowPlayPanel() {
  isInputBlocked_ = false;
  Send("CORE", "MODE", "lobby");  // news may block the ball again
  if (!playerInfo_->IsAutoPlayRequested || !CanAutoPlay()) return;
  if (!playerInfo_->ConsumeEnergy(playerInfo_->betMultiplier.GetMultiplier())) {
    return Send("CORE", "TOGGLE_AUTOPLAY", "false");
  }
  Analytics::EnergyTransactionEvent(-playerInfo_->betMultiplier.GetActualMultiplier(), Placement::INGAME);
  Send("CORE", "MODE", "ingame");
  Play();
}

// ---- automatic play ----

bool VortelMasterCore::CanAutoPlay() const {
  return playerInfo_->IsAutoplayEnabled ||
         playerInfo_->tokenResource.amount >= playerInfo_->betMultiplier.GetMultiplier();
}

void VortelMasterCore::ToggleAutoPlay(bool val) {
  playerInfo_->SetIsAutoPlayRequested(val);
  if (CanAutoPlay()) StartAutoPlay();
}

void VortelMasterCore::StartAutoPlay() {
  if (isGameFinishing_ || !playerInfo_->IsAutoPlayRequested || player->GetAutoPlay()) return;
  if (!isGameStarted_) return Send("CORE", "PLAY");
  if (!CanAutoPlay()) return;
  if (!playerInfo_->IsAutoplayEnabled) {
    const int price = playerInfo_->betMultiplier.GetMultiplier();
    fall_.tokens -= price;
    playerInfo_->tokenResource.Add(-price);
    playerInfo_->tokenResource.UpdateVisibleAmount(-price, true);
  }
  player->SetAutoPlay(true);
  isGameAutoPlayed_ = fall_.isAutoPlayed = true;
  if (!fall_.from.empty()) fall_.Save();
}

}  // namespace game
