// A rival's island: the shot with the slingshot, and what it pays.
#include <algorithm>
#include <cmath>

#include "base/Random.h"
#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/master/base/BallInAttack.h"
#include "game/master/base/Diorama.h"
#include "game/master/base/IslandPlace.h"
#include "game/master/base/SlingShot.h"
#include "game/master/base/VortelBase.h"
#include "game/master/data/Analytics.h"
#include "game/master/data/RaidData.h"
#include "game/master/run/GameCamera.h"
#include "game/master/ui/RewardCounter.h"

namespace game {

namespace {
constexpr Vec3 slingShotPlace = {0, -35, 0};
PlayerInfo& Player() { return PlayerInfo::Instance(); }

Tween FlyTo(Transform& ball, Vec3 place, float seconds) {
  return TweenTo(ball, &Transform::Position, &Transform::SetPosition, place, seconds);
}

// Whole numbers with a half go to the even one, as everywhere in the tables.
int HalfOf(int amount) { return static_cast<int>(std::nearbyint(amount / 2.0)); }

std::vector<int> RandomLevels(const std::vector<SegmentCost>& segments) {
  std::vector<int> levels;
  for (std::size_t i = 0; i < 5; ++i) {
    const int top = i < segments.size() ? static_cast<int>(segments[i].costs.size()) : 1;
    levels.push_back(Random::Shared().Between(1, std::max(top, 2)));
  }
  return levels;
}
}  // namespace

void VortelBase::ShowEnemy(bool isRevenge) {
  _isRevengeAttack = isRevenge;
  SetCameraTarget();
  Send("WORLD", "SHOW", "false");
  _slingShot->Object().SetActive(true);
  _slingShot->Place().SetLocalPosition(slingShotPlace);
  _slingShot->Idle();
  _ball->Object().SetActive(true);
  _ball->Init();
  _shield->SetActive(false);
  _dioramaContainer->room = IslandPlace::Room::BelowTitle;

  Random& random = Random::Shared();
  _currentEnemyTowerLevel = random.Between(0, static_cast<int>(Dioramas::Instance().dioramas.size()));
  std::vector<int>& levels = _currentEnemyTowerSegmentLevels;
  levels = RandomLevels(Economy::Current().SegmentsOf(_currentEnemyTowerLevel));
  _damagedBuilding.clear();
  if (Player().attackTutorial == "DONE") {
    const auto isRare = [&] { return random.Between(0.0f, 1.0f) > 0.9f; };
    for (std::size_t i = 0; i < 2; ++i) {
      if (isRare()) levels[i] = 0;
    }
    for (int i = 4; i > 0; --i) {
      std::swap(levels[static_cast<std::size_t>(i)], levels[static_cast<std::size_t>(random.Between(0, i + 1))]);
    }
    for (int i = 0; i < 5; ++i) {
      if (levels[static_cast<std::size_t>(i)] != 0 && isRare())
        _damagedBuilding.push_back({_currentEnemyTowerLevel, i, ""});
    }
  }
  const auto standing = std::ranges::count_if(levels, [](int level) { return level > 0; });
  if (static_cast<long>(_damagedBuilding.size()) == standing) _damagedBuilding.clear();  // something has to be hit
  if (standing == 0) levels[0] = 1;
  ShowDiorama(_currentEnemyTowerLevel, levels, _damagedBuilding);
  _diorama->IsAttackMode = true;
}

// ---- the shot ----

void VortelBase::Attack(int segmentIndex) {
  const PlayerInfo& player = Player();
  const Economy& economy = Economy::Current();
  const int level = _currentEnemyTowerSegmentLevels.at(static_cast<std::size_t>(segmentIndex));
  _tempAttackEventParam = {{"diorama_id", player.currentTowerLevel},
                           {"round_id", player.playCount},
                           {"user_stars", player.starResource.amount},
                           {"attack_type", "attack"},
                           {"opponent_type", "bot"},
                           {"opponent_id", "NULL"},
                           {"attacked_part_id", segmentIndex},
                           {"attacked_part_level", level},
                           {"shield_balance", player.shieldResource.amount}};
  const bool isScripted =
      player.currentTowerLevel == 0 && player.fixedRewardCount < static_cast<int>(economy.fixedDiskLuckReward.size());
  IsShield = isScripted ? economy.IsForceAttackFail(player.currentTowerLevel, player.fixedRewardCount)
                        : economy.attackFailRate > Random::Shared().Between(0.0f, 1.0f);
  _tempSegmentIndex = segmentIndex;
  Shoot();
}

void VortelBase::Shoot() {
  _shield->SetActive(false);
  _slingShot->Object().SetActive(true);
  _slingShot->Place().SetLocalPosition(slingShotPlace);
  _ball->Object().SetActive(true);
  _ball->Init();
  _diorama->KillTween();
  _diorama->Place().SetScale(1);
  _slingShot->Attack();
  CallAfter(this, RealSeconds(0.1), [this] {
    Send("SOUND", "PLAY_SFX", "SLINGSHOT_RELEASE");
    Send("SOUND", "PLAY_HAPTIC", "1|0|0");
  });
  Transform& ball = _ball->Place();
  Sequence steps;
  steps.Then(ball.MoveTo({0, -25, -2}, 0.33f).Ease(Ease::InQuad));
  steps.Call([this] { _ball->Launched(); });
  steps.Then(ball.MoveTo({0, -12, -2}, 0.1f).Ease(Ease::InQuad));
  steps.Call([this] { FlyUp(); });
  steps.Play(this);
}

void VortelBase::FlyUp() {
  _ball->Shake();
  _diorama->Shake(false);
  Transform& ball = _ball->Place();
  const Vec3 half = Mix(ball.Position(), _diorama->MiddleOf(_tempSegmentIndex), 0.5f);
  FlyTo(ball, {half.x, 10, half.z}, 0.5f).Ease(Ease::OutQuad).Play(this);
  _diorama->Place().ScaleTo(1.2f, 1).Ease(Ease::Linear).Play(this);
  if (IsShield) {
    _shield->SetActive(true);
    SpringUp(_shield->Place(), 0.35f, 0.5f).Play(this);
  }
  IsStartRV = IsShield && !_isRevengeAttack && Player().attackTutorial == "DONE" && Player().stealTutorial == "DONE";
  IsRVWatched = false;
  if (!IsStartRV) return ContinueAttack();
  CallAfter(this, RealSeconds(0.7), [this] { Send("UI", "OPEN", "PanelAttackRV"); });
}

void VortelBase::RVDone(bool isWatched) {
  IsRVWatched = isWatched;
  if (isWatched) IsShield = false;
  ContinueAttack();
}

void VortelBase::ContinueAttack() {
  const auto segment = static_cast<std::size_t>(_tempSegmentIndex);
  const auto& segments = Economy::Current().SegmentsOf(_currentEnemyTowerLevel);
  const int repair =
      IsShield || segment >= segments.size()
          ? 0
          : RaidData::Current().GetRepairCost(_currentEnemyTowerSegmentLevels.at(segment), 1, segments[segment].costs);
  _tempAttackEventParam["attack_result"] = IsShield ? "false" : "true";
  _tempAttackEventParam["broken_shield_count"] = IsShield ? 1 : 0;
  _tempAttackEventParam["part_repair_cost"] = repair;
  _tempAttackEventParam["continued_with_ad"] = IsStartRV && IsRVWatched ? "true" : "false";
  _tempAttackEventParam["revenge_with_ad"] = _isRevengeAttack ? "true" : "false";
  if (!IsShield && _shield->IsActive()) BreakShield();
  Sequence steps;
  steps.Pause(0.5f);
  steps.Call([this] { IsShield ? HitShield() : HitBuilding(); });
  steps.Play(this);
}

void VortelBase::BreakShield() {
  _shield->SetActive(false);
  ShowForAWhile(_vfxHit, _shield->Place().Position());
  Send("SOUND", "PLAY_SFX", "SHIELD_IMPACT");
}

void VortelBase::HitShield() {
  _ball->Splash();
  Send("SOUND", "PLAY_SFX", "SHIELD_IMPACT");
  _camera->Shake(0.3f, 12, 1.2f);
  StopTweens(_shield->Place());
  _shield->Place().SetScale(1);
  _shield->Place().ScaleTo(1.15f, 0.3f).Punch(8).Play(this);
  CallAfter(this, RealSeconds(0.3), [this] { OnReward(false); });
}

void VortelBase::HitBuilding() {
  Send("SOUND", "PLAY_HAPTIC", "2|0|0");
  _ball->SpeedUp();
  _diorama->Place().ScaleTo(1.5f, 0.6f).Delay(0.3f).Ease(Ease::Linear).Play(this);
  const Vec3 aside = _diorama->MiddleOf(_tempSegmentIndex) - _diorama->Place().Position();
  _diorama->Place().MoveTo({-0.5f * aside.x, 0, 0}, 0.6f).Delay(0.3f).Ease(Ease::InOutSine).Play(this);
  // The island comes nearer meanwhile.
  const auto fly = [this, from = _ball->Place().Position()](double part) {
    _ball->Place().SetPosition(Mix(from, _diorama->MiddleOf(_tempSegmentIndex), static_cast<float>(part)));
  };
  Sequence steps;
  steps.Pause(0.3f);
  steps.Then(Change(0, 1, 0.6f, fly).Ease(Ease::InQuad));
  steps.With(_ball->Place().ScaleTo(2, 0.6f).Ease(Ease::Linear));
  steps.Call([this] { Destroy(_tempSegmentIndex); });
  steps.Play(this);
}

void VortelBase::Destroy(int segmentIndex) {
  _damagedBuilding.push_back({_currentEnemyTowerLevel, segmentIndex, ""});
  const float near = _diorama->Place().Scale().x;
  const Vec3 place = _diorama->Place().LocalPosition();
  ShowDiorama(_currentEnemyTowerLevel, _currentEnemyTowerSegmentLevels, _damagedBuilding);
  _diorama->IsAttackMode = true;
  _diorama->Place().SetScale(near);
  _diorama->Place().SetLocalPosition(place);
  _diorama->Place().ScaleTo(1, 0.7f).Ease(Ease::InOutCubic).Delay(0.25f).Play(this);
  _diorama->Place().MoveTo({}, 0.7f).Ease(Ease::InOutCubic).Delay(0.25f).Play(this);
  _ball->Splash();
  Send("SOUND", "PLAY_SFX", "ATTACK_IMPACT");
  _camera->Shake(0.4f, 14, 1.2f);
  ShowForAWhile(_vfxHit, _diorama->MiddleOf(segmentIndex) + Vec3{0, 0, -1});
  Send("SOUND", "PLAY_SFX", "SEGMENT");
  CallAfter(this, RealSeconds(0.4), [this] { OnReward(true); });
}

// ---- its reward ----

void VortelBase::OnReward(bool isHit) {
  const PlayerInfo& player = Player();
  const int full = Economy::Current().GetAttackReward(player.currentTowerLevel).rewardCash;
  const int base = isHit ? full : HalfOf(full), bet = player.betMultiplier.GetActualMultiplier();
  const int payment = base * bet;
  const Vec3 ball = _ball->Place().Position();
  const Vec3 from = isHit ? _diorama->MiddleOf(_tempSegmentIndex) : Vec3{ball.x, ball.y, 0};
  if (!_isRevengeAttack) PlayerInfo::SetRival("", 1);
  Send("SYSTEM", "ADD", Format("CASH|{}", payment));
  Send("UI", "COLLECT_ITEM", Format("CASH|{}|{};{};{}|false|true|true", payment, from.x, from.y, from.z));
  Send("UI", "COLLECT_COUNTER", bet == 1 ? Format("{}", base) : Format("{}|{}", base, bet));
  Analytics::CurrencyTransactionEvent(payment,
                                      isHit ? TransactionPlacementID::ATTACK : TransactionPlacementID::ATTACK_BLOCKED,
                                      _isRevengeAttack ? "revenge" : "normal");
  _lastAttackReward = payment;
  sdk::Properties& properties = _tempAttackEventParam;
  properties["before_ad_earned_cash"] = bet * (IsRVWatched ? HalfOf(full) : base);
  properties["cash_earned"] = payment;
  properties["cash_balance"] = player.cashResource.amount;
  properties["battery_balance"] = player.energyResource.amount;
  properties["shield_balance"] = player.shieldResource.amount;
  properties["diorama_percentage"] = player.GetTowerProgress(player.currentTowerSegmentLevels);
  properties["battery_multiplier "] = bet;  // its name ends with a blank wherever it is read
  properties["user_level"] = PlayerInfo::GetSagaMaxPlayedLevel();
  properties["diorama_name"] = Dioramas::Instance().At(player.currentTowerLevel).dioramaName;
  Analytics::CustomEvent("attack", properties);
  CallAfter(this, RealSeconds(RewardCounter::SecondsFor(bet)), [this] { Send("CORE", "MODE", "ingame_resume"); });
}

}  // namespace game
