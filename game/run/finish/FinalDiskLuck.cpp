/*
 * Turns a wheel of reward slots, draws a reward when a slot is first hit, and brakes the wheel.
 * OnStart colours the slots and gives each a label. The first hit leads to SetTargetIndex, which
 * draws the reward, starts the reel on the label and arms the brake shortly afterwards.
 * OnPhysicsStep then waits for the target sector, slows the wheel down and finally has Report pass
 * the result to OnStop. The physics steps own the angle, and OnLateFrame only displays it, so
 * other code should not turn the wheel directly.
 */
#include "game/run/finish/FinalDiskLuck.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/config/MasterConfigs.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/finish/DiskSkillLabel.h"

namespace game {
using RewardType = DiskLuckReward::RewardType;

namespace {
constexpr float firstSlot = 86.4f;  // degrees from +X toward +Z
constexpr float labelRadius = 8.2f;
constexpr float degree = std::numbers::pi_v<float> / 180;
constexpr int mostDraws = 20;

bool IsSymbolEventOn() { return Config<VortelMasterConfig>().IsSymbolEventEnabled; }

std::vector<DiskSkillLabel::InputData> PicturesOf(const std::vector<std::string>& sprites) {
  std::vector<DiskSkillLabel::InputData> pictures;
  for (const std::string& sprite : sprites) pictures.push_back({"", sprite});
  return pictures;
}

// The pictures for a small, a medium and a large amount of symbols.
DiskSkillLabel::Entry SymbolEntry() {
  const std::string icon = "icons/" + SymbolCollectionEvent::Instance().GetCurrentSymbolEvent().iconAsString;
  return {RewardType::SYMBOL, PicturesOf({icon, icon + "2", icon + "3"})};
}

// Skips items that cannot be drawn, and `count` leaves them out as well. With percents 0, 50, 50
// and amounts 10, 20, 30, the amount 30 has index 1 of 2. Returns -1 if the amount is missing; the
// first of equal amounts wins.
int IndexInPayTable(const std::vector<PayTableItem>& table, int amount, int& count) {
  int index = -1;
  count = 0;
  for (const PayTableItem& item : table) {
    if (item.percent <= 0) continue;
    if (index < 0 && item.amount == amount) index = count;
    ++count;
  }
  return index;
}
}  // namespace

// The minus sign turns the direction round: the result counts from +X toward -Z, as Report needs
// it. AddLabel negates it again to place the label.
float FinalDiskLuck::AngleOfSlot(int slot) { return -(firstSlot + slotAngle * static_cast<float>(slot)); }

// ---- the slots ----

void FinalDiskLuck::OnStart() {
  Place().SetRotation({});  // removes the rotation of the tower
  const Vec3 ahead = Place().LocalRotation() * Vec3::Forward;
  // Both angles start equal, so the first frames have no false movement to blend.
  angle_ = angleBefore_ = std::atan2(ahead.x, ahead.z) / degree;
  const std::size_t count = std::min(diskItems.size(), diskLuckItemDataList.size());
  for (std::size_t slot = 0; slot < count; ++slot) {
    if (const Ref<Renderer> look = diskItems[slot]->Get<Renderer>()) {
      for (const char* part : {"_SpecColor", "_ColorMain", "_MidColor"}) {
        look->overrides.SetColor(part, diskLuckItemDataList[slot].color);
      }
    }
    AddLabel(static_cast<int>(slot));
  }
}

void FinalDiskLuck::AddLabel(int slot) {
  const DiskLuckItemData& data = diskLuckItemDataList[static_cast<std::size_t>(slot)];
  const bool isFree = PlayerInfo::Instance().IsAutoplayEnabled;
  const bool hasSymbols = IsSymbolEventOn() && SymbolCollectionEvent::Instance().IsUnlocked;
  std::vector<DiskSkillLabel::Entry> entries;
  if (data.rewardType != RewardType::TOKEN || !isFree) {
    entries.push_back({data.rewardType, PicturesOf(data.sprites)});
  } else if (!hasSymbols) {  // tokens are useless in this case, so shows cash in their place
    const auto cash = std::ranges::find(diskLuckItemDataList, RewardType::CASH, &DiskLuckItemData::rewardType);
    const bool found = cash != diskLuckItemDataList.end() && !cash->sprites.empty();
    // The entry keeps the kind TOKEN although it shows cash, so that a token reward still finds
    // its picture in the label.
    entries.push_back({RewardType::TOKEN, PicturesOf(found ? std::vector{cash->sprites.front()} : data.sprites)});
  }
  if (data.rewardType == RewardType::TOKEN && hasSymbols) entries.push_back(SymbolEntry());

  GameObject& object = diskLabelPrefab.Copy(Place());
  const float at = -AngleOfSlot(slot) * degree;
  // Slot 0 lies at 86.4 degrees, so x is about 0.5 and z about 8.2, and the label is turned by
  // 176.4 degrees.
  const Vec3 position = {labelRadius * std::cos(at), object.Place().LocalPosition().y, labelRadius * std::sin(at)};
  object.Place().SetLocalPosition(position);
  object.Place().SetLocalRotation(Rotation::Euler(90, 0, std::atan2(position.x, -position.z) / degree));
  // The position was set relative to the wheel. Keeping the world pose while changing the parent
  // leaves the label in place, and from then on it dips together with its slot.
  object.Place().SetParent(diskItems[static_cast<std::size_t>(slot)]->Place(), Transform::Keep::World);
  const Ref<DiskSkillLabel> label = object.Get<DiskSkillLabel>();
  label->SetData(entries);
  labels_.push_back(label);
}

// ---- turning ----

float FinalDiskLuck::WorldAngle() const {
  const Ref<Transform> tower = Place().Parent();
  const Vec3 ahead = (tower ? tower->Rotation() : Rotation()) * Vec3::Forward;
  // The wheel's own angle is relative to the tower, so the tower's yaw is added. fmod keeps the
  // sign: 30 and -100 give -70, which becomes 290.
  const float sum = std::fmod(angle_ + std::atan2(ahead.x, ahead.z) / degree, 360.0f);
  return sum < 0 ? sum + 360 : sum;
}

void FinalDiskLuck::OnPhysicsStep() {
  // Comes before the return, so that a stopped wheel has two equal angles and stands still on the
  // screen.
  angleBefore_ = angle_;
  if (isStopped_) return;
  // A tiny negative angle plus 360 can round to exactly 360, which would give a sector past the
  // last one.
  const int sector = std::min(static_cast<int>(WorldAngle() / slotAngle), slotCount - 1);
  if (std::exchange(heardSector_, sector) != sector && isHeard_) {
    SagaMapSoundManager::Play(SagaMapSoundEffectType::Select, 1.5f);
  }
  // Closes a fixed share of the gap to the target in each step. With the braking values below, a
  // speed of 10 falls to 9.35 in one step and below 0.7 after about 40. Speeds are in degrees per
  // physics step.
  currentRotationSpeed += (targetRotationSpeed - currentRotationSpeed) * rotationSpeed;
  constexpr float slowest = 0.7f;
  if (currentRotationSpeed < slowest) {
    // The braking speed only approaches 0.001, so without this limit the wheel would creep on and
    // never report.
    isStopped_ = true;
    CallAfter(this, Seconds(1), [this] { Report(); });
    return;
  }
  angle_ += currentRotationSpeed;
  if (angle_ > 360) {  // a large sum would be too inexact for the last slow turns
    angle_ -= 360;
    // Both angles move together: 358 and 363 become -2 and 3. If only one changed, the wheel would
    // spin back for a frame.
    angleBefore_ -= 360;
  }
  if (!isStopping_) return;
  // If the wheel is already in the target sector, it must leave it once first. Braking then begins
  // at the sector's edge and not somewhere inside it.
  if (IsSkipFirstMatch && sector != targetIndex_) IsSkipFirstMatch = false;
  if (IsSkipFirstMatch || sector != targetIndex_) return;
  isStopping_ = false;
  rotationSpeed = 0.065f;
  targetRotationSpeed = 0.001f;
}

// Shows the wheel between the positions of the last two physics steps.
void FinalDiskLuck::OnLateFrame() {
  const auto share = static_cast<float>((Clock::GameTime() - Clock::StepStart()) / Clock::StepTime);
  Place().SetLocalRotation(Rotation::Yaw(Mix(angleBefore_, angle_, share)));
}

// ---- the reward ----

std::pair<DiskLuckReward, int> FinalDiskLuck::GetRewardItem() const {
  const PlayerInfo& player = PlayerInfo::Instance();
  return Economy::Current().GetDiskLuckReward(player.currentTowerLevel, player.fixedRewardCount,
                                              player.successfulPlayCount);
}

// Attack and steal share a slot, as do tokens and symbols. Takes the first slot that fits, or slot
// 0 if none does.
int FinalDiskLuck::SlotOf(RewardType kind) const {
  const auto stands = [kind](const DiskLuckItemData& slot) {
    return slot.rewardType == kind || (slot.rewardType == RewardType::ATTACK && kind == RewardType::STEAL) ||
           (slot.rewardType == RewardType::TOKEN && kind == RewardType::SYMBOL);
  };
  const auto slot = std::ranges::find_if(diskLuckItemDataList, stands);
  return slot == diskLuckItemDataList.end() ? 0 : static_cast<int>(slot - diskLuckItemDataList.begin());
}

DiskLuckReward FinalDiskLuck::SetTargetIndex() {
  auto [reward, baseAmount] = GetRewardItem();
  const bool isLocked = IsSymbolEventOn() && !SymbolCollectionEvent::Instance().IsUnlocked;
  // Allows 20 draws in all, counting the one above, so the loop ends even if each draw brings a
  // symbol.
  for (int draws = 1; isLocked && reward.rewardType == RewardType::SYMBOL; ++draws) {
    if (draws == mostDraws) {  // gives cash, since the economy seems to have only symbols
      reward = {.amount = 100, .rewardType = RewardType::CASH};
      baseAmount = 0;
      break;
    }
    std::tie(reward, baseAmount) = GetRewardItem();
  }
  rewardItem_ = reward;
  isHeard_ = true;
  const int slot = SlotOf(reward.rewardType);
  // The offset of 2 belongs to the angles in AngleOfSlot and Report: slot 0 is at the ball at 86.4
  // + 90 = 176.4 degrees, which is in sector 2 if sectors are 72 degrees wide. This is where
  // braking begins; the wheel still coasts on.
  targetIndex_ = (slot + 2) % slotCount;
  CallAfter(this, Seconds(0.1), [this] { isStopping_ = true; });
  if (static_cast<std::size_t>(slot) < labels_.size()) {
    labels_[static_cast<std::size_t>(slot)]->StartShuffle(reward.rewardType,
                                                          GetFinalShuffleSprite(reward.rewardType, baseAmount));
  }
  return reward;
}

void FinalDiskLuck::Report() {
  constexpr float ball = 90;  // degrees from +X toward -Z
  // Measures where the wheel really stands, since the coasting decides that. The result can be
  // negative, so slotCount is added before the remainder is taken.
  const long turned = std::lround((WorldAngle() + AngleOfSlot(0) - ball) / slotAngle);
  const auto slot = static_cast<std::size_t>((turned + slotCount) % slotCount);
  const RewardType kind =
      slot < diskLuckItemDataList.size() ? diskLuckItemDataList[slot].rewardType : rewardItem_.rewardType;
  // Clears OnStop before the call, so it is told once, and the callback may set a new one.
  if (const auto tell = std::exchange(OnStop, nullptr)) tell(rewardItem_, kind);
}

int FinalDiskLuck::GetFinalShuffleSprite(RewardType kind, int baseAmount) const {
  const Economy& economy = Economy::Current();
  int count = 0;
  if (kind == RewardType::SYMBOL) return IndexInPayTable(economy.symbolPayTable, baseAmount, count);
  if (kind != RewardType::TOKEN && kind != RewardType::CASH) return 0;
  // Many amounts share three pictures: five amounts map to 0, 1, 1, 1, 2, and three map to 0, 1,
  // 1. An unknown amount gives picture 1, but for symbols it gives -1, which leaves the label
  // blank.
  const int index =
      IndexInPayTable(kind == RewardType::TOKEN ? economy.tokenPayTable : economy.cashPayTable, baseAmount, count);
  if (index == 0) return 0;
  return index == count - 1 && count > 3 ? 2 : 1;
}

// ---- contacts ----

Ref<GameObject> FinalDiskLuck::TouchedSlot(const Contact& contact) const {
  // The collider may belong to a child of a slot, so this climbs through the parents until it
  // meets a slot or runs out of them.
  for (Ref<Transform> at = contact.other ? Ref<Transform>(contact.other->Place()) : nullptr; at; at = at->Parent()) {
    const auto slot = std::ranges::find(diskItems, Ref<GameObject>(at->Object()));
    if (slot != diskItems.end()) return *slot;
  }
  return nullptr;
}

void FinalDiskLuck::OnHitCollision(const Contact& contact) {
  // Later hits must not draw a second reward, and parts of the wheel that are no slots do not
  // count.
  if (isStopTriggered_ || !TouchedSlot(contact)) return;
  isStopTriggered_ = true;
  SetTargetIndex();
}

void FinalDiskLuck::OnBounced(const Contact& contact) {
  Ref<GameObject> slot = TouchedSlot(contact);
  if (!slot && contact.other) slot = contact.other->Object();  // another part of the wheel; its own colour is white
  const Ref<Renderer> look = slot ? slot->Get<Renderer>() : nullptr;
  if (!look) return;
  const auto index = static_cast<std::size_t>(std::ranges::find(diskItems, slot) - diskItems.begin());
  const Color color = index < diskLuckItemDataList.size() ? diskLuckItemDataList[index].color : Color::White;
  const Color bright = Mix(color, Color::White, 0.6f);
  const auto read = [](Renderer& renderer) { return renderer.overrides.Color("_MidColor"); };
  const auto write = [](Renderer& renderer, Color now) {
    for (const char* part : {"_SpecColor", "_ColorMain", "_MidColor"}) renderer.overrides.SetColor(part, now);
  };
  // An earlier fade that is still running would overwrite the bright colour.
  StopTweens(look);
  write(*look, bright);
  TweenTo(*look, read, write, color, 0.5f).Ease(Ease::InBack).Play(this);

  constexpr float depth = 2, seconds = 0.6f;
  Transform& place = slot->Place();
  // Must come before the rest position is read. A position taken in the middle of an earlier dip
  // would leave the slot lower after each bounce.
  FinishTweens(Ref<Transform>(place));
  const Vec3 rest = place.LocalPosition();
  Sequence()
      .Then(place.MoveTo(rest - Vec3::Up * depth, seconds / 2).Ease(Ease::OutQuad))
      .Then(place.MoveTo(rest, seconds / 2).Ease(Ease::InQuad))
      .Play(this);
}

}  // namespace game
