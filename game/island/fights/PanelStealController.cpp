#include "game/island/fights/PanelStealController.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/Random.h"
#include "base/Text.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Slider.h"
#include "game/island/fights/VideoOffer.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islandcommands/RewardCounter.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/OwedRound.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/parts/texts/Formatter.h"
#include "game/parts/widgets/Parts.h"

namespace game {

namespace {
PlayerInfo& Player() { return PlayerInfo::Instance(); }
float ShareOf(Safe::RewardType content) {
  const RaidData& raids = RaidData::Current();
  const std::array shares = {0.0f, raids.CashLowAmount, raids.CashMidAmount, raids.CashHighAmount, 1.0f};
  return shares[static_cast<std::size_t>(content)];
}
}  // namespace

void PanelStealController::OnCreated() {
  for (const Ref<Safe>& safe : safes) safe->OnTrySafeOpen.Add(this, &PanelStealController::OnTrySafeOpen);
}
void PanelStealController::OnDisabled() { Send("UI", "FRONT_BLOCKER", "HIDE"); }

void PanelStealController::Init(const std::vector<std::string>&) {
  StopTweens(this);
  isDone_ = isStartRv_ = isRvWatched_ = false;
  Show(prize, false);
  Show(backdrop, false);
  slider->Object().SetActive(false);
  StopTweens(*slider);
  slider->Place().SetScale(1);
  Show(jackpot, false);
  CallAfter(this, RealSeconds(0.5), [this] {  // by then, the clouds cover the screen
    Show(backdrop, true);
    slider->Object().SetActive(true);
  });
  for (std::size_t i = 0; i < safes.size(); ++i) safes[i]->Init(0.5f + 0.05f * static_cast<float>(i));
  const OwedRound owed = OwedRound::Load();  // what an interrupted steal has collected
  const int had = owed.reward.amount;
  const int most = owed.most > 0 ? owed.most : Economy::Current().GetStealReward(Player().currentTowerLevel).rewardCash;
  maxRewardCash_ = std::max({most, had, 1});
  currentCollectCash_ = landedCash_ = actualCollectCash_ = had;
  slider->SetValue(static_cast<float>(had) / static_cast<float>(maxRewardCash_));
  SetText(textBar, Formatter::FormatNumber(had));
  SetText(textJackpot, Formatter::FormatNumber(maxRewardCash_));
  Owe();  // the jackpot keeps its amount if the program ends before the first safe is open
}

void PanelStealController::OnFrame() {
  const int missing = (fillsWithCoins ? landedCash_ : actualCollectCash_) - currentCollectCash_;
  if (missing == 0) return;
  const int step = static_cast<int>(std::ceil(0.3f * static_cast<float>(std::abs(missing))));
  currentCollectCash_ += missing > 0 ? step : -step;
  slider->SetValue(static_cast<float>(currentCollectCash_) / static_cast<float>(maxRewardCash_));
  SetText(textBar, Formatter::FormatNumber(currentCollectCash_));
}

// ---- content of safes ----

int PanelStealController::OpenSafes() const {
  return static_cast<int>(std::ranges::count_if(safes, [](const Ref<Safe>& safe) { return safe->IsSafeOpen; }));
}

Safe::RewardType PanelStealController::GetRewardIndex() const {
  const RaidData& raids = RaidData::Current();
  const std::array chances = {raids.BombChance, raids.CashLowChance, raids.CashMidChance, raids.CashHighChance};
  const float drawn = Random::Shared().Between(0.0f, 1.0f);
  float sum = 0;
  for (std::size_t i = 0; i < chances.size(); ++i) {
    sum += chances[i];
    if (drawn <= sum) return static_cast<RewardType>(i);
  }
  return RewardType::Bomb;
}

bool PanelStealController::MayExplode() const {
  return static_cast<float>(actualCollectCash_) / static_cast<float>(maxRewardCash_) > bombShowLimit;
}

void PanelStealController::OnTrySafeOpen(int index) {
  if (isDone_) return;
  const bool mayExplode = MayExplode();
  RewardType content = GetRewardIndex();
  for (int i = 0; content == RewardType::Bomb && !mayExplode && i < 1000; ++i) content = GetRewardIndex();
  // for a table in which all safes have bombs
  if (content == RewardType::Bomb && !mayExplode) content = RewardType::CashLow;
  OnReward(index, content);
}

void PanelStealController::OnReward(int index, RewardType content) {
  const std::string& lesson = Player().stealTutorial;
  if (lesson == "steal_4" || lesson == "steal_5" || lesson == "steal_6") content = RewardType::CashHigh;
  tempSafeImageIndex_ = index;
  Send("SOUND", "PLAY_SFX", "SAFE_OPEN");
  if (content == RewardType::Bomb) return OpenBomb(index);
  const int cash = static_cast<int>(ShareOf(content) * static_cast<float>(maxRewardCash_));
  IsJackpot(cash) ? OpenJackpot(index) : OpenCash(index, content, cash);
}

bool PanelStealController::IsJackpot(int cash) const {
  const int closed = static_cast<int>(safes.size()) - OpenSafes();
  return Player().stealTutorial == "steal_6" || actualCollectCash_ + cash >= maxRewardCash_ || closed <= 1;
}

void PanelStealController::OpenCash(int index, RewardType content, int cash) {
  SafeAt(index).OpenSafe(content, secondsToOpen, cash);
  actualCollectCash_ = std::min(actualCollectCash_ + cash, maxRewardCash_);
  Owe();
  CallAfter(this, RealSeconds(secondsToOpen), [this, index, cash] {
    Send("SOUND", "PLAY_SFX", "CASH_STEAL");
    FlyCoins(index, cash);
  });
}

void PanelStealController::Owe() const {
  OwedRound{.from = "steal",
            .isDrawn = isDone_,
            .bet = Player().betMultiplier.GetActualMultiplier(),
            .reward = {.amount = actualCollectCash_},
            .most = maxRewardCash_}
      .Save();
}

void PanelStealController::OpenJackpot(int index) {
  isDone_ = true;
  Send("UI", "FRONT_BLOCKER", "SHOW");
  const int missing = maxRewardCash_ - actualCollectCash_;
  actualCollectCash_ = maxRewardCash_;
  Owe();
  SafeAt(index).OpenSafe(RewardType::Jackpot, secondsToOpen, missing);
  CallAfter(this, RealSeconds(secondsToOpen), [this, index, missing] { ShowJackpot(index, missing); });
}

void PanelStealController::ShowJackpot(int index, int missing) {
  Send("SOUND", "PLAY_SFX", "JACKPOT");
  Send("UI", "SET_DATA_TO", "PanelOpponent|HIDE");
  Send("SOUND", "PLAY_HAPTIC", "2|0.6|0.2");
  ShowPrize("icons/cash3!", index, 0.4f);
  Graphics::Dissolve(0.2f);
  Show(jackpot, true);
  Send("UI", "EFFECT_TAGGED", "jackpot");
  Send("UI", "EFFECT", "SegmentUpgrade|2");
  CallAfter(this, RealSeconds(0.5), [this, index, missing] {
    FlyCoins(index, missing);
    ThrowPrize();
  });
  CallAfter(this, RealSeconds(1.6), [] { Send("UI", "EFFECT", "SegmentUpgrade|2"); });
  CallAfter(this, RealSeconds(3), [this] {
    Graphics::Dissolve(0.2f);
    Show(jackpot, false);
    OnRewardEnd("jackpot");
  });
}

// ---- bomb ----

void PanelStealController::OpenBomb(int index) {
  isDone_ = true;
  Send("UI", "FRONT_BLOCKER", "SHOW");
  Owe();
  SafeAt(index).OpenSafe(RewardType::Bomb, secondsToOpen);
  CallAfter(this, RealSeconds(secondsToOpen), [this, index] {
    Send("UI", "SET_DATA_TO", "PanelOpponent|HIDE");
    ShowPrize("icons/bomb!", index, 0.3f);
  });
  CallAfter(this, RealSeconds(secondsToOpen + 0.7), [this] {
    isStartRv_ = true;
    isRvWatched_ = false;
    collectedBeforeRv_ = actualCollectCash_;
    Send("UI", "FRONT_BLOCKER", "HIDE");
    const char* const offer = "PanelStealRV";
    GSUIEventHandler::HasPanel(offer) ? Send("UI", "OPEN", offer) : SetData({"RV_DONE", "false"});
  });
}

void PanelStealController::SetData(const std::vector<std::string>& arguments) {
  if (arguments.at(0) != "RV_DONE") return;
  isRvWatched_ = GSEvents::IsTrue(arguments.at(1));
  Send("UI", "FRONT_BLOCKER", "SHOW");
  SafeAt(tempSafeImageIndex_).HideBomb();
  if (!isRvWatched_) return Explode();
  Send("SOUND", "PLAY_SFX", "SAFE_OPEN");  // opens the same safe again
  OpenJackpot(tempSafeImageIndex_);
}

void PanelStealController::Explode() {
  Send("UI", "EFFECT_TAGGED", "jackpot");
  BurstPrize();
  CallAfter(this, RealSeconds(0.7), [this] {
    Send("SOUND", "PLAY_SFX", "BOMB_STEAL");
    Send("SOUND", "PLAY_HAPTIC", "2|0.4|0.2");
    Place().MoveTo({22, 14, 0}, 0.6f).Relative().Shake(20, true, 0.9f).Play(this);
  });
  CallAfter(this, RealSeconds(2), [this] { Show(prize, false); });
  CallAfter(this, RealSeconds(2.5), [this] { OnRewardEnd("bomb"); });
}

// ---- flights ----

static Vec2 MiddleIn(const Component& panel, const Component& thing) {
  const Ref<Rect> area = panel.Get<Rect>();
  return area->FromCanvas(thing.Get<Rect>()->Center()) - area->Size() * 0.5f;
}

void PanelStealController::ShowPrize(const std::string& sprite, int index, float seconds) {
  if (!prize) return;
  const Vec2 from = MiddleIn(*this, SafeAt(index));
  Transform& place = prize->Place();
  StopTweens(place);
  prize->SetSprite(sprite);
  prize->Object().SetActive(true);
  place.SetLocalPosition({from.x, from.y, 0});
  place.SetScale(0.3f);
  place.MoveTo({}, seconds).Ease(Ease::OutQuad).Play(this);
  Sequence size;
  size.Then(place.ScaleTo(1.3f, seconds).Ease(Ease::OutQuad));
  size.Then(place.ScaleTo(1.42f, 0.35f).Ease(Ease::InOutSine).BackAndForth(Tween::Forever));
  size.Play(this);
}

void PanelStealController::BurstPrize() {
  if (!prize) return;
  Transform& bomb = prize->Place();
  StopTweens(bomb);
  Sequence steps;
  steps.Then(bomb.ScaleTo(1.5f, 0.7f).Ease(Ease::InBack));
  steps.Call([this] { prize->SetSprite("icons/collision!"); });
  steps.Then(bomb.ScaleTo(2.2f, 0.35f).Ease(Ease::OutBack));
  steps.Then(bomb.ScaleTo(2.6f, 0.65f)).Then(bomb.ScaleTo(0, 0.3f).Ease(Ease::InBack));
  steps.Play(this);
}

// Flies the picture in an arc from the middle to the bar.
void PanelStealController::ThrowPrize() {
  if (!prize) return;
  Transform& place = prize->Place();
  StopTweens(place);
  const auto jump = [&place, to = MiddleIn(*this, *slider)](double share) {
    const auto part = static_cast<float>(share);
    place.SetLocalPosition({to.x * part, to.y * part + 800 * part * (1 - part), 0});
  };
  Sequence steps;
  steps.Then(Change(0, 1, 0.8f, jump).Ease(Ease::InQuad)).With(place.ScaleTo(0.6f, 0.8f).Ease(Ease::InQuad));
  steps.Call([this] { prize->Object().SetActive(false); });
  steps.Play(place);
}

void PanelStealController::FlyCoins(int index, int cash) {
  const Vec2 from = MiddleIn(*this, SafeAt(index)), to = MiddleIn(*this, *slider);
  const int count = std::min(cash, 10);
  for (int i = 0; i < count; ++i) {
    Picture& coin = Get<Rect>()->AddChild<Picture>("Coin", Layout::Center({84, 84}, from));
    coin.SetSprite("icons/cash");
    const Vec2 aside = Random::OfDecoration().InUnitDisc() * 120;
    Sequence steps;
    steps.Then(coin.Place().MoveTo({aside.x, aside.y, 0}, 0.25f).Ease(Ease::OutQuad))
        .Pause(0.04f * static_cast<float>(i));
    steps.Then(coin.Place().MoveTo({to.x - from.x, to.y - from.y, 0}, 0.4f).Ease(Ease::InQuad));
    const int worth = cash * (i + 1) / count - cash * i / count;
    steps.Call([this, thing = Ref<GameObject>(coin.Object()), worth, isLast = i + 1 == count] {
      Send("SOUND", "PLAY_SFX", "REWARD_FLY");
      if (isLast) Send("SOUND", "PLAY_SFX", "REWARD_EARNED");
      landedCash_ = std::min(landedCash_ + worth, actualCollectCash_);
      thing->Destroy();
    });
    steps.Play(coin);
  }
}

// ---- end ----

void PanelStealController::OnRewardEnd(const std::string& result) {
  const int collected = std::min(actualCollectCash_, maxRewardCash_);
  const int bet = Player().betMultiplier.GetActualMultiplier(), payment = collected * bet;
  const Vec2 bar = slider->Area().Center();
  slider->Place().ScaleTo(0, 0.2f).Ease(Ease::InBack).Play(*slider);  // the counter shows the sum in its place
  OwedRound::Settle();
  Send("SYSTEM", "ADD", Format("CASH|{}", payment));
  Send("UI", "COLLECT_ITEM", Format("CASH|{}|{};{};0|true|true|true", payment, bar.x, bar.y));
  Send("UI", "COLLECT_COUNTER", bet == 1 ? Format("{}", collected) : Format("{}|{}", collected, bet));
  Analytics::CurrencyTransactionEvent(payment, TransactionPlacementID::STEAL, result);
  const bool isContinued = isStartRv_ && isRvWatched_;
  Analytics::FightEvent("steal", {{"steal_type", "attack"},
                                  {"steal_result", result},
                                  {"cash_amount", collected},
                                  {"safe_open_count", OpenSafes()},
                                  {"cash_fill_bar", static_cast<float>(collected) / static_cast<float>(maxRewardCash_)},
                                  {"cash_earned", payment},
                                  {"battery_multiplier ", bet},  // analytics expects a trailing blank in these names
                                  {"continued_with_ad ", isContinued ? "true" : "false"},
                                  {"before_ad_earned_cash ", isContinued ? collectedBeforeRv_ * bet : payment}});
  CallAfter(this, RealSeconds(RewardCounter::SecondsFor(bet)), [collected, payment] {
    Send("CORE", "SET", Format("steal|{}|{}", collected, payment));
    Send("CORE", "MODE", "ingame_resume_steal");
  });
}

}  // namespace game
