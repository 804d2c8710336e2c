// The part of VortelBase for rivals' islands: the shot and its reward.
#include <algorithm>
#include <cmath>

#include "base/Random.h"
#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "game/island/buildings/Diorama.h"
#include "game/island/buildings/IslandPlace.h"
#include "game/island/buildings/VortelBase.h"
#include "game/island/fights/BallInAttack.h"
#include "game/island/fights/SlingShot.h"
#include "game/island/rounds/GameCamera.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islandcommands/RewardCounter.h"
#include "game/parts/islanddata/OwedRound.h"
#include "game/parts/islanddata/RaidData.h"

namespace game {

namespace {
constexpr Vec3 slingShotPlace = {0, -33, 0};
PlayerInfo& Player() { return PlayerInfo::Instance(); }

Tween FlyTo(Transform& ball, Vec3 place, float seconds) {
  return TweenTo(ball, &Transform::Position, &Transform::SetPosition, place, seconds);
}

// Rounds halves to the even number, as the tables do.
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
  isRevengeAttack_ = isRevenge;
  SetCameraTarget();
  Send("WORLD", "SHOW", "false");
  if (slingShot) {  // null in a scene with steals only
    LoadSlingShot();
    slingShot->Idle();
  }
  dioramaContainer->room = IslandPlace::Room::BelowTitle;

  Random& random = Random::Shared();
  currentEnemyTowerLevel_ = random.Between(0, static_cast<int>(Dioramas::Instance().dioramas.size()));
  std::vector<int>& levels = currentEnemyTowerSegmentLevels_;
  levels = RandomLevels(Economy::Current().SegmentsOf(currentEnemyTowerLevel_));
  damagedBuilding_.clear();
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
        damagedBuilding_.push_back({currentEnemyTowerLevel_, i, ""});
    }
  }
  const auto standing = std::ranges::count_if(levels, [](int level) { return level > 0; });
  // at least one building must be left as a target
  if (static_cast<long>(damagedBuilding_.size()) == standing) damagedBuilding_.clear();
  ShowDiorama(currentEnemyTowerLevel_, levels, damagedBuilding_);
  diorama_->IsAttackMode = true;
}

// ---- shot ----

void VortelBase::Attack(int segmentIndex) {
  const PlayerInfo& player = Player();
  const Economy& economy = Economy::Current();
  const int level = currentEnemyTowerSegmentLevels_.at(static_cast<std::size_t>(segmentIndex));
  tempAttackEventParam_ = {
      {"attack_type", "attack"}, {"attacked_part_id", segmentIndex}, {"attacked_part_level", level}};
  const bool isScripted =
      player.currentTowerLevel == 0 && player.fixedRewardCount < static_cast<int>(economy.fixedDiskLuckReward.size());
  isShield_ = isScripted ? economy.IsForceAttackFail(player.currentTowerLevel, player.fixedRewardCount)
                         : economy.attackFailRate > Random::Shared().Between(0.0f, 1.0f);
  tempSegmentIndex_ = segmentIndex;
  fullReward_ = economy.GetAttackReward(player.currentTowerLevel).rewardCash;
  Owe();
  Shoot();
}

int VortelBase::RewardOf(bool isHit) const { return isHit ? fullReward_ : HalfOf(fullReward_); }

void VortelBase::Owe() const {
  OwedRound{.from = isRevengeAttack_ ? "revenge" : "attack",
            .isDrawn = true,
            .bet = Player().betMultiplier.GetActualMultiplier(),
            .reward = {.amount = RewardOf(!isShield_)}}
      .Save();
}

void VortelBase::LoadSlingShot() {
  shield->Object().SetActive(false);
  slingShot->Object().SetActive(true);
  slingShot->Place().SetLocalPosition(slingShotPlace);
  ball->Init();
}

void VortelBase::Shoot() {
  LoadSlingShot();
  diorama_->KillTween();
  diorama_->Place().SetScale(1);
  slingShot->Attack();
  CallAfter(this, RealSeconds(0.1), [this] {
    Send("SOUND", "PLAY_SFX", "SLINGSHOT_RELEASE");
    Send("SOUND", "PLAY_HAPTIC", "1|0|0");
  });
  Transform& place = ball->Place();
  Sequence steps;
  steps.Then(place.MoveTo({0, -23, -2}, 0.33f).Ease(Ease::InQuad));
  steps.Call([this] { ball->Launched(); });
  steps.Then(place.MoveTo({0, -10, -2}, 0.1f).Ease(Ease::InQuad));
  steps.Call([this] { FlyUp(); });
  steps.Play(this);
}

void VortelBase::FlyUp() {
  ball->Shake();
  diorama_->Shake(false);
  Transform& place = ball->Place();
  const Vec3 half = Mix(place.Position(), diorama_->MiddleOf(tempSegmentIndex_), 0.5f);
  FlyTo(place, {half.x, 10, half.z}, 0.5f).Ease(Ease::OutQuad).Play(this);
  diorama_->Place().ScaleTo(1.2f, 1).Ease(Ease::Linear).Play(this);
  if (isShield_) {
    shield->Object().SetActive(true);
    shield->Play("Base Layer.Init");
  }
  const char* const offer = "PanelAttackRV";
  isStartRv_ = isShield_ && !isRevengeAttack_ && Player().HasLearnedToFight() && GSUIEventHandler::HasPanel(offer);
  isRvWatched_ = false;
  if (!isStartRv_) return ContinueAttack();
  CallAfter(this, RealSeconds(0.7), [this, offer] { Send("UI", "OPEN", offer); });
}

void VortelBase::RVDone(bool isWatched) {
  isRvWatched_ = isWatched;
  if (isWatched) isShield_ = false;
  Owe();
  ContinueAttack();
}

void VortelBase::ContinueAttack() {
  const auto segment = static_cast<std::size_t>(tempSegmentIndex_);
  const auto& segments = Economy::Current().SegmentsOf(currentEnemyTowerLevel_);
  const int repair =
      isShield_ || segment >= segments.size()
          ? 0
          : RaidData::Current().GetRepairCost(currentEnemyTowerSegmentLevels_.at(segment), 1, segments[segment].costs);
  tempAttackEventParam_["attack_result"] = isShield_ ? "false" : "true";
  tempAttackEventParam_["broken_shield_count"] = isShield_ ? 1 : 0;
  tempAttackEventParam_["part_repair_cost"] = repair;
  tempAttackEventParam_["continued_with_ad"] = isStartRv_ && isRvWatched_ ? "true" : "false";
  tempAttackEventParam_["revenge_with_ad"] = isRevengeAttack_ ? "true" : "false";
  if (!isShield_ && shield->Object().IsActive()) BreakShield();
  Sequence steps;
  steps.Then(slingShot->Place().MoveTo(slingShotPlace + Vec3{0, 0, -30}, 0.5f).Ease(Ease::Linear));  // off the screen
  steps.Call([this] {
    slingShot->Object().SetActive(false);
    isShield_ ? HitShield() : HitBuilding();
  });
  steps.Play(this);
}

void VortelBase::BreakShield() {
  shield->Object().SetActive(false);
  ShowForAWhile(vfxHit, shield->Place().Position());
  Send("SOUND", "PLAY_SFX", "SHIELD_IMPACT");
}

void VortelBase::HitShield() {
  shield->Play("Base Layer.Continue");
  ball->Splash();
  Send("SOUND", "PLAY_SFX", "SHIELD_IMPACT");
  if (camera) camera->Shake(0.3f, 12, 1.2f);
  CallAfter(this, RealSeconds(0.3), [this] { OnReward(false); });
}

void VortelBase::HitBuilding() {
  Send("SOUND", "PLAY_HAPTIC", "2|0|0");
  ball->SpeedUp();
  diorama_->Place().ScaleTo(1.5f, 0.6f).Delay(0.3f).Ease(Ease::Linear).Play(this);
  const Vec3 aside = diorama_->MiddleOf(tempSegmentIndex_) - diorama_->Place().Position();
  diorama_->Place().MoveTo({-0.5f * aside.x, 0, 0}, 0.6f).Delay(0.3f).Ease(Ease::InOutSine).Play(this);
  // The island moves closer during the flight.
  const auto fly = [this, from = ball->Place().Position()](double part) {
    ball->Place().SetPosition(Mix(from, diorama_->MiddleOf(tempSegmentIndex_), static_cast<float>(part)));
  };
  Sequence steps;
  steps.Pause(0.3f);
  steps.Then(Change(0, 1, 0.6f, fly).Ease(Ease::InQuad));
  steps.With(ball->Place().ScaleTo(2, 0.6f).Ease(Ease::Linear));
  steps.Call([this] { Destroy(tempSegmentIndex_); });
  steps.Play(this);
}

void VortelBase::Destroy(int segmentIndex) {
  damagedBuilding_.push_back({currentEnemyTowerLevel_, segmentIndex, ""});
  const float near = diorama_->Place().Scale().x;
  const Vec3 place = diorama_->Place().LocalPosition();
  ShowDiorama(currentEnemyTowerLevel_, currentEnemyTowerSegmentLevels_, damagedBuilding_);
  diorama_->IsAttackMode = true;
  diorama_->KillTween();  // a swaying island would return to its old position
  diorama_->Place().SetScale(near);
  diorama_->Place().SetLocalPosition(place);
  diorama_->Place().ScaleTo(1, 0.7f).Ease(Ease::InOutCubic).Delay(0.25f).Play(this);
  diorama_->Place().MoveTo({}, 0.7f).Ease(Ease::InOutCubic).Delay(0.25f).Play(this);
  ball->Splash();
  Send("SOUND", "PLAY_SFX", "ATTACK_IMPACT");
  diorama_->Shake(true);
  ShowForAWhile(vfxHit, diorama_->MiddleOf(segmentIndex) + Vec3{0, 0, -1});
  ShowBuildEffect(segmentIndex);
  OnReward(true);
}

// ---- reward ----

void VortelBase::OnReward(bool isHit) {
  const PlayerInfo& player = Player();
  const int base = RewardOf(isHit), bet = player.betMultiplier.GetActualMultiplier();
  const int payment = base * bet;
  const Vec3 place = ball->Place().Position();
  const Vec3 from = isHit ? diorama_->MiddleOf(tempSegmentIndex_) : Vec3{place.x, place.y, 0};
  OwedRound::Settle();
  Send("SYSTEM", "ADD", Format("CASH|{}", payment));
  Send("UI", "COLLECT_ITEM", Format("CASH|{}|{};{};{}|false|true|true", payment, from.x, from.y, from.z));
  Send("UI", "COLLECT_COUNTER", bet == 1 ? Format("{}", base) : Format("{}|{}", base, bet));
  Analytics::CurrencyTransactionEvent(payment,
                                      isHit ? TransactionPlacementID::ATTACK : TransactionPlacementID::ATTACK_BLOCKED,
                                      isRevengeAttack_ ? "revenge" : "normal");
  lastAttackReward_ = payment;
  sdk::Properties& properties = tempAttackEventParam_;
  properties["before_ad_earned_cash"] = bet * (isRvWatched_ ? RewardOf(false) : base);
  properties["cash_earned"] = payment;
  properties["battery_multiplier "] = bet;  // analytics expects a trailing blank in this name
  properties["user_level"] = PlayerInfo::GetSagaMaxPlayedLevel();
  properties["diorama_name"] = Dioramas::Instance().At(player.currentTowerLevel).dioramaName;
  Analytics::FightEvent("attack", properties);
  CallAfter(this, RealSeconds(RewardCounter::SecondsFor(bet)), [this] { Send("CORE", "MODE", "ingame_resume"); });
}

}  // namespace game
