#include "game/master/run/VortelMasterCore.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/config/BallConfigs.h"
#include "game/config/LookConfigs.h"
#include "game/config/MetaConfigs.h"
#include "game/master/bus/GSEvents.h"
#include "game/master/data/PlayerInfo.h"
#include "game/master/data/SymbolCollectionEvent.h"
#include "game/master/run/ChunkSetting.h"
#include "game/master/run/CollectibleItem.h"
#include "game/master/run/Disk.h"
#include "game/master/run/FinalDiskLuck.h"
#include "game/master/run/FinalDiskSkill.h"
#include "game/master/run/GameCamera.h"
#include "game/master/run/InputControl.h"
#include "game/master/run/Player.h"
#include "game/master/run/Tower.h"
#include "game/meta/rewards/skins/SkinDatabase.h"
#include "game/meta/rewards/skins/SkinVisual.h"
#include "game/tower/RingBreak.h"
#include "game/tower/Tags.h"
#include "game/tower/ball/BallVisualMotion.h"

namespace game {
using RewardType = DiskLuckReward::RewardType;
using Placement = TransactionPlacementID;

namespace {
constexpr int mostShields = 3;

const SkinData* SkinOf(int id) {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  return skins ? skins->GetSkinData(id) : nullptr;
}

std::string PlaceText(Vec3 position) { return Format("{:.2f};{:.2f};0", position.x, position.y); }
std::string PitchText(int count) { return Format("{:.1f}", static_cast<float>(count) * 0.2f + 1); }  // rises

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
  _events->TriggerEvent(channel, action, parameter);
}
void VortelMasterCore::FlyIn(const std::string& kind, int amount, const std::string& place) {
  Send("UI", "COLLECT_ITEM", Format("{}|{}|{}|false|true|true", kind, amount, place));
}

void VortelMasterCore::OnCreated() {
  _events = &GSEvents::Tower();
  _playerInfo = &PlayerInfo::Instance();
  _chunkSetting = &ChunkSetting::Instance();
  PrepareRingBreaks();
  _player->onHitDisk = [this](const Contact& contact, float x, float z, Color color) {
    OnHitDisk(contact, x, z, color);
  };
  _player->onCollectible = [this](CollectibleItem& item) { OnCollectible(item); };
  SetBetterSkin(0);
}

void VortelMasterCore::SetBetterSkin(int id) {
  constexpr float scale = 1.0f / 6;
  if (m_CurrentMeshSkin) m_CurrentMeshSkin->Destroy();
  const SkinData* const skin = SkinOf(id);
  if (!skin || !skin->m_MeshSkinData.m_MeshSkinPrefab) return;
  m_CurrentMeshSkin =
      skin->m_MeshSkinData.m_MeshSkinPrefab.Copy(_player->GetSkinRoot(), {.scale = {scale, scale, scale}});
  if (const Ref<SkinVisual> visual = m_CurrentMeshSkin->Get<SkinVisual>()) visual->SetGameMaterial(mcMat);
}

// ---- the view ----

void VortelMasterCore::Reset() {
  IsGameStarted = IsGameFinishing = false;
  _player->SetAutoPlay(false);
  _player->_maxSpeed = _chunkSetting->autoPlayMaxSpeed;
  _player->_startDrag = _chunkSetting->autoPlayStartDrag;
  _player->_finalDrag = _chunkSetting->autoPlayStopDrag;
  _tower->Reset();
  ResetPosition();
}

void VortelMasterCore::ResetPosition() {
  _camera->ResetPosition();
  _player->ResetPosition();
  _tower->ResetPosition();
}

void VortelMasterCore::SetPositionX(float x, float time) { _camera->SetPositionX(x, time); }
void VortelMasterCore::SetCameraTarget() { _camera->SetTarget(_player->Object()); }

// Fog, shadows and the fire of the ball, as in every tower.
void VortelMasterCore::Light() {
  constexpr float glide = 8, feverSeconds = 0.25f, besideTower = 45;
  if (std::abs(_camera->PositionX()) > besideTower) return;
  const float seconds = Clock::FrameTime();
  const Ref<GameObject> next = _tower->GetLastDisk();
  const float wanted = next ? next->Place().Position().y : lightHeight;
  const bool jumps = wanted > lightHeight + 1;
  lightHeight = jumps ? wanted : lightHeight + (wanted - lightHeight) * (1 - std::exp(-glide * seconds));
  const float step = seconds / feverSeconds;
  fever = std::clamp(fever + (_player->IsGlowing ? step : -step), 0.0f, 1.0f);
  Vec3 center = _player->Place().Position();
  if (const Ref<BallVisualMotion> motion = _player->Get<BallVisualMotion>()) center.y = motion->PositionHeight();
  Graphics::LightRun({.ball = center,
                      .ballRadius = ballRadius,
                      .height = lightHeight,
                      .fever = fever,
                      .clouds = Config<ImprovedGraphicsConfig>().UseClouds()});
}

// ---- a round ----

void VortelMasterCore::Play() {
  _player->_maxSpeed = _chunkSetting->autoPlayMaxSpeed;
  _player->_startDrag = _chunkSetting->autoPlayStartDrag;
  _player->_finalDrag = _chunkSetting->autoPlayStopDrag;
  IsGameStarted = true;
  _player->Play();
  ForceDiskDestroy();
  IsGameAutoPlayed = _playerInfo->IsAutoPlayRequested && CanAutoPlay();
  StartAutoPlay();
  round = {};
  Analytics::GameStartEvent(IsGameAutoPlayed);
}

void VortelMasterCore::Pause(bool val) {
  val ? _player->Pause() : _player->Play();
  IsInputBlocked = val;
}

void VortelMasterCore::Freeze() {
  _player->Pause();
  IsInputBlocked = true;
}

void VortelMasterCore::Resume() {
  ResetPosition();
  ProcessFinish();
  PlayerNormalHit();
}

void VortelMasterCore::OnFrame() {
  if (IsInputBlocked) {
    _inputControl->LetGo();
  } else {
    _tower->Place().SetLocalRotation(_inputControl->UpdateInput());
  }
  const Ref<GameObject> object = _tower->GetLastDisk();
  const Ref<Disk> disk = object ? object->Get<Disk>() : nullptr;
  const float height = _player->Place().Position().y;
  if (_player->GetAutoPlay()) {
    constexpr float reach = 15;
    if (!std::exchange(IsFeverSoundPlayed, true)) PlaySound("FEVER");
    const bool breaks = disk && disk->diskType != Disk::DiskType::Start && disk->diskType != Disk::DiskType::Finish;
    if (breaks && height < object->Place().Position().y + reach) {
      ForceDiskDestroy();
      _player->KeepAutoPlay();
    }
  } else {
    IsFeverSoundPlayed = false;
    if (disk && disk->IsDestructible && height < object->Place().Position().y) {
      OnDiskPassed();
      Break(*object, false);
    }
  }
  UpdateDamping();
}

void VortelMasterCore::OnLateFrame() { Light(); }

void VortelMasterCore::UpdateDamping() {
  const float progress = _tower->GetCurrentDiskDragValue();
  const bool autoPlay = _player->GetAutoPlay();
  if (progress == _lastAppliedDragValue && autoPlay == _lastAppliedAutoPlayState) return;
  _lastAppliedDragValue = progress;
  _lastAppliedAutoPlayState = autoPlay;
  _player->SetDragValue(progress);
}

// ---- the disks on its way ----

void VortelMasterCore::OnDiskPassed() {
  constexpr int passesToFever = 2, passesToGlow = 3;
  ++_diskPassedCounter;
  if (_diskPassedCounter == passesToFever) _player->SetFever(true);
  if (_diskPassedCounter == passesToGlow) _player->GlowOn();
  PlaySound("PASS|" + PitchText(_diskPassedCounter));
  const int passesToToken = _chunkSetting->autoPlayTokenPassAmount;
  if (passesToToken < 1 || _diskPassedCounter % passesToToken != 0) return;
  FlyIn("AUTOPLAY", 1, PlaceText(_player->Place().Position()));
  _playerInfo->tokenResource.Add(1);
}

void VortelMasterCore::Break(GameObject& disk, bool smashed) {
  StartRoutine(disk.Get<Disk>()->destroyLayerCoroutine(_player->Place(), smashed,
                                                       [this] { _tower->chunkGenerator->KeepDecals(); }));
  _tower->RemoveLastDisk();
}

void VortelMasterCore::ForceDiskDestroy() {
  const Ref<GameObject> disk = _tower->GetLastDisk();
  if (!disk || !disk->Get<Disk>()) return;
  for (const Ref<Renderer>& piece : disk->FindAllBelow<Renderer>()) {
    if (piece->ShownMesh() && piece->ShownMesh()->arc.angle > 0) piece->SetMaterial(brokenMat);
  }
  ++_diskForceDestroyCounter;
  PlaySound("PASS|" + PitchText(_diskForceDestroyCounter) + "|-1|1");
  Break(*disk, true);
}

// ---- what it touches ----

void VortelMasterCore::OnHitDisk(const Contact& contact, float x, float z, Color color) {
  if (!contact.other) return;
  const bool isNew = std::exchange(_diskPassedCounter, 0) > 0;
  _tower->SetDecal(contact, x, z, color, SkinOf(0));
  const std::string& tag = contact.other->Object().Tag();
  if (!_player->IsGlowing && tag == tags::Fail) {
    OnPlayerDeath();
    return _player->OnDeath();
  }
  if (IsGameStarted || IsGameFinishing) Send("SOUND", "PLAY_HAPTIC", isNew ? "2" : "1");
  if (tag == "Start") return OnHitStart();
  if (tag == tags::Finish) return OnHitFinish(contact);
  PlaySound("SPLASH");
  if (!_player->IsGlowing) return _player->OnNormalHit();
  const FeverCameraShakeConfig& shake = Config<FeverCameraShakeConfig>();
  if (shake.IsEnabled) _camera->Shake(shake.Duration, shake.Frequency, 2 * shake.Intensity);
  _player->OnGlowHit();
  ForceDiskDestroy();
}

void VortelMasterCore::PlayerNormalHit() {
  if (_player->GetAutoPlay()) return;
  PlaySound("SPLASH");
  _player->OnNormalHit();
}

void VortelMasterCore::OnHitStart() {
  if (!_tower->IsStay() && IsGameStarted) {
    IsGameStarted = false;
    _player->SetAutoPlay(false);
    ShowPlayPanel();
  }
  PlayerNormalHit();
}

void VortelMasterCore::OnHitFinish(const Contact& contact) {
  const Ref<FinalDiskLuck> luck = contact.other->FindAbove<FinalDiskLuck>();
  const Ref<FinalDiskSkill> skill = contact.other->FindAbove<FinalDiskSkill>();
  if (IsGameStarted) {
    IsGameStarted = false;
    IsInputBlocked = IsGameFinishing = true;
    _diskForceDestroyCounter = 0;
    const DiskSkillItemData* const item = skill ? skill->OnHitCollision(contact) : nullptr;
    const bool isTaken = item && OnHitDiskSkillItem(*item);
    if (luck) {
      luck->SetTargetIndex();
      luck->OnStop = [this](const DiskLuckReward& reward, RewardType) { OnLuckDiskStop(reward); };
      _player->SetAutoPlay(false);
      return PlayerNormalHit();
    }
    if (isTaken) return;
    CallAfter(this, RealSeconds(0.8f), [this] { ProcessFinish(); });  // the player sees what he got
  }
  PlayerNormalHit();
  if (luck) luck->OnBounced(contact);
}

void VortelMasterCore::OnCollectible(CollectibleItem& item) {
  using enum CollectibleItem::CollectibleType;
  PlaySound("COLLECT");
  const int coins = item.collectibleType == COIN ? 5 : item.collectibleType == COINS ? 15 : 0;
  const int amount = coins * _playerInfo->betMultiplier.GetActualMultiplier();
  if (IsGameStarted && amount > 0) {
    Send("SYSTEM", "ADD", Format("CASH|{}", amount));
    FlyIn("CASH", amount, PlaceText(_player->Place().Position()));
    Analytics::CurrencyTransactionEvent(amount, Placement::GAME_FINISH);
    round.cashEarned += amount;
  }
  _tower->RemoveCollectible(item);
}

// ---- a lost round ----

void VortelMasterCore::OnPlayerDeath() {
  Send("UI", "FRONT_BLOCKER", "SHOW");
  IsGameStarted = false;
  IsInputBlocked = true;
  PlaySound("DEATH");
  CallAfter(this, RealSeconds(1), [this] { Send("UI", "FADE", "true|CORE|RESET_LOST"); });
}

void VortelMasterCore::ResetLost() {
  Analytics::GameFinishEvent(Result(false));
  Send("SYSTEM", "AD_IS", "FSOnMasterMode|CORE|AFTER_ISAD|CORE_FAIL");
}

void VortelMasterCore::ResetLostAfterIS() {
  Graphics::Dissolve(0.3f);
  Send("CORE", "MODE", "lobby");
  _player->ResetPosition();
  _tower->ResetCurrentChunk();
  _tower->ResetPosition();
  _camera->ResetPosition();
  IsInputBlocked = false;
  Send("UI", "FADE", "false");
}

RoundResult VortelMasterCore::Result(bool won) const {
  RoundResult result = round;
  result.IsWin = won;
  result.IsAutoPlay = IsGameAutoPlayed;
  result.eventsData = SymbolEventText();
  return result;
}

// ---- what it wins ----

void VortelMasterCore::OnLuckDiskStop(const DiskLuckReward& reward) {
  if (OnHitDiskLuckItem(reward)) return;
  const bool isLearning = _playerInfo->attackTutorial != "DONE" || _playerInfo->stealTutorial != "DONE" ||
                          _playerInfo->autoPlayTutorial.empty();
  if (isLearning) return ProcessFinish();
  Send("SYSTEM", "AD_IS", "FSOnMasterMode|CORE|AFTER_ISAD|AFTER_LUCK_DISK");
}

bool VortelMasterCore::OnHitDiskLuckItem(const DiskLuckReward& reward) {
  const Ref<GameObject> disk = _tower->GetLastDisk();
  const std::string place = PlaceText(disk ? disk->Place().Position() : Vec3{});
  const int amount = _playerInfo->betMultiplier.GetActualMultiplier() * reward.amount;
  const std::string steal = _playerInfo->stealTutorial;
  round.luckyRewardAmount = reward.amount;
  round.luckyRewardType = NameOf(reward.rewardType);
  _playerInfo->IncreaseSuccessfulPlayCount();

  switch (reward.rewardType) {
    case RewardType::ATTACK:
      if (_playerInfo->attackTutorial == "attack_0") {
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
      Send("SYSTEM", "ADD", Format("CASH|{}", amount));
      FlyIn("CASH", amount, place);
      Analytics::WheelTransactionEvent(TransactionItemID::CASH, amount, Placement::GAME_FINISH);
      round.cashEarned += amount;
      Send("UI", "COLLECT_COUNTER", Format("{}", amount));
      if (steal == "steal_0") Send("TUTORIAL", "PLAY", "steal_1");
      return false;
    case RewardType::TOKEN:
      if (steal == "steal_7") Send("TUTORIAL", "PLAY", "DONE");
      Send("SYSTEM", "ADD", Format("TOKEN|{}", amount));
      FlyIn("AUTOPLAY_REWARD", amount, place);
      round.lightningEarned += amount;
      Send("UI", "COLLECT_COUNTER", Format("{}", amount));
      if (!_playerInfo->autoPlayTutorial.empty()) return false;
      ProcessFinish();
      return true;
    case RewardType::SHIELD:
      if (_playerInfo->attackTutorial == "attack_3") Send("TUTORIAL", "PLAY", "attack_4");
      PayShields(amount, place);
      return false;
    case RewardType::SYMBOL:
      round.symbolsEarned += amount;
      CollectSymbol(amount);
      return true;
  }
  return false;
}

void VortelMasterCore::PayEnergy(int amount, const std::string& place, Placement placement) {
  Send("SYSTEM", "ADD", Format("ENERGY|{}", amount));
  FlyIn("ENERGY", amount, place);
  Analytics::WheelTransactionEvent(TransactionItemID::ENERGY, amount, placement);
  round.batteryEarned += amount;
  Send("UI", "COLLECT_COUNTER", Format("{}", amount));
}

// What finds no place is paid as energy.
void VortelMasterCore::PayShields(int amount, const std::string& place) {
  const int room = std::max(mostShields - _playerInfo->shieldResource.amount, 0);
  const int shields = std::min(amount, room), energy = amount - shields;
  if (shields > 0) {
    Send("SYSTEM", "ADD", Format("SHIELD|{}", shields));
    FlyIn("SHIELD", shields, place);
    Analytics::WheelTransactionEvent(TransactionItemID::SHIELD, shields, Placement::GAME_FINISH);
    round.shieldEarned += shields;
    if (energy == 0) Send("UI", "COLLECT_COUNTER", Format("{}", shields));
  }
  if (energy > 0) {
    PayEnergy(energy, place, Placement::SHIELD_CONVERTED);
    round.convertedEnergyEarned += energy;
  }
}

bool VortelMasterCore::OnHitDiskSkillItem(const DiskSkillItemData& item) {
  using enum DiskSkillItemData::SkillCategory;
  const std::string place = PlaceText(_player->Place().Position());
  switch (item.category) {
    case ATTACK:
    case STEAL:
      Freeze();
      Send("CORE", "MODE", item.category == ATTACK ? "attack" : "steal");
      return true;
    case ENERGY:
      Send("SYSTEM", "ADD", Format("ENERGY|{}", item.amount));
      FlyIn("ENERGY", item.amount, place);
      Analytics::EnergyTransactionEvent(item.amount, Placement::GAME_FINISH);
      return false;
    case COIN:
      Send("SYSTEM", "ADD", Format("CASH|{}", item.amount));
      FlyIn("CASH", item.amount, place);
      Analytics::CurrencyTransactionEvent(item.amount, Placement::GAME_FINISH);
      return false;
    case TOKEN:
      Send("SYSTEM", "ADD", Format("TOKEN|{}", item.amount));
      FlyIn("AUTOPLAY_REWARD", item.amount, place);
      return false;
  }
  return false;
}

void VortelMasterCore::CollectSymbol(int amount) {
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  const int before = event.currentRewardIndex;
  const std::vector<SymbolEventReward> rewards = event.Collect(amount);
  Freeze();
  ToNextTop();  // there the ball bounces on
  std::string text = Format("PanelMenu|SYMBOL_ACQUIRED|{}|{}", amount, before);
  if (rewards.empty()) {
    Send("UI", "SET_DATA_TO", text);
    CallAfter(this, RealSeconds(0.35f), [this] { Send("CORE", "MODE", "ingame_resume_symbol_collect"); });
    return;
  }
  const std::string& name = event.GetCurrentSymbolEvent().eventName;
  for (const SymbolEventReward& reward : rewards) {
    const bool isCash = reward.GetRewardType() == RewardType::CASH;
    const int level = _playerInfo->currentTowerLevel;
    const int worth = isCash ? static_cast<int>(Economy::Current().RewardOf(level).energyToCoinRatio) : 1;
    const int won = reward.GetRewardAmount() * worth;
    if (isCash) {
      Analytics::CurrencyTransactionEvent(won, Placement::COLLECTION_EVENT, name);
    } else {
      Analytics::EnergyTransactionEvent(won, Placement::COLLECTION_EVENT, name);
    }
    const std::string entry = Format("{}|{}", NameOf(reward.GetRewardType()), won);
    Send("SYSTEM", "ADD", entry);
    text += "|" + entry;
  }
  Send("UI", "SET_DATA_TO", text);
}

void VortelMasterCore::OnAttackDone(int lastAttackRewards) {
  round.cashEarned += lastAttackRewards;
  ProcessFinish();
}
void VortelMasterCore::OnStealDone(int lastStealRewards, int lastStealRewardsMultiplied) {
  round.cashEarned += lastStealRewardsMultiplied;
  round.actualCashSteal = lastStealRewards;
  ProcessFinish();
}

// ---- the end of a round ----

// The rewards become a start disk, and it comes to the top with everything below it.
void VortelMasterCore::ToNextTop() {
  Graphics::Dissolve(0.3f);
  _player->ResetPosition();
  _tower->ResetNextChunk();
  _tower->ResetPosition();
  _camera->ResetPosition();
}

void VortelMasterCore::ProcessFinish() {
  const SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  const bool wasUnlocked = event.IsUnlocked;
  Send("SYSTEM", "CHECK_REMOTE_CONFIG", "SYMBOL_EVENT_UNLOCKED");
  const bool changes = wasUnlocked != event.IsUnlocked || (HasSymbolEvent() && event.IsShouldEventEnd);
  if (changes) ToggleAutoPlay(false);
  ToNextTop();
  CloseRound(changes);
}

void VortelMasterCore::ProcessFinishSymbol() {
  const bool ends = HasSymbolEvent() && SymbolCollectionEvent::Instance().IsShouldEventEnd;
  if (ends) ToggleAutoPlay(false);
  CloseRound(ends);
}

void VortelMasterCore::CloseRound(bool eventChanged) {
  Send("UI", "SET_DATA_TO", "PanelStart|CHECK_AUTOPLAY");
  IsGameFinishing = false;
  Analytics::GameFinishEvent(Result(true));
  if (_playerInfo->attackTutorial == "core_1") {
    ToggleAutoPlay(false);
    Send("TUTORIAL", "PLAY", "core_2");
  }
  if (!_tower->IsStay() && !eventChanged) {  // on into the next chunk
    ForceDiskDestroy();
    if (_playerInfo->IsAutoPlayRequested) {
      _player->SetAutoPlay(false);
      _player->SetAutoPlay(true);
    }
    IsGameStarted = true;
    return;
  }
  _player->SetAutoPlay(false);
  ShowPlayPanel();
}

void VortelMasterCore::ShowPlayPanel() {
  Send("CORE", "MODE", "lobby");
  IsInputBlocked = false;
  if (!_playerInfo->IsAutoPlayRequested || !CanAutoPlay()) return;
  if (!_playerInfo->ConsumeEnergy(_playerInfo->betMultiplier.GetMultiplier())) {
    return Send("CORE", "TOGGLE_AUTOPLAY", "false");
  }
  Analytics::EnergyTransactionEvent(-_playerInfo->betMultiplier.GetActualMultiplier(), Placement::INGAME);
  Send("CORE", "MODE", "ingame");
  Play();
}

// ---- by itself ----

bool VortelMasterCore::CanAutoPlay() const {
  return _playerInfo->IsAutoplayEnabled ||
         _playerInfo->tokenResource.amount >= _playerInfo->betMultiplier.GetMultiplier();
}

void VortelMasterCore::ToggleAutoPlay(bool val) {
  _playerInfo->SetIsAutoPlayRequested(val);
  if (CanAutoPlay()) StartAutoPlay();
}

void VortelMasterCore::StartAutoPlay() {
  if (IsGameFinishing || !_playerInfo->IsAutoPlayRequested || _player->GetAutoPlay()) return;
  if (!IsGameStarted) return Send("CORE", "PLAY");
  if (!CanAutoPlay()) return;
  if (!_playerInfo->IsAutoplayEnabled) {
    const int price = _playerInfo->betMultiplier.GetMultiplier();
    _playerInfo->tokenResource.Add(-price);
    _playerInfo->tokenResource.UpdateVisibleAmount(-price, true);
  }
  _player->SetAutoPlay(true);
  IsGameAutoPlayed = true;
}

}  // namespace game
