// Rounds of the second mode in its own scene, with a replacement for the controller.
#include "Rounds.h"
#include "engine/input/Input.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Device.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/tween/Animator.h"
#include "game/island/rounds/ChunkSetting.h"
#include "game/island/rounds/CollectibleItem.h"
#include "game/island/rounds/Disk.h"
#include "game/island/rounds/InputControl.h"
#include "game/levels/rings/Tags.h"
#include "game/parts/islanddata/OwedRound.h"
#include "game/run/finish/FinalDiskLuck.h"

namespace game {
namespace {
// Looked up at each call, so no test holds on to a ball that may be gone.
Player& Ball() { return *First<Player>(); }
float Height() { return Ball().Place().Position().y; }
// GetLastDisk() gives the disk that the ball meets next, not the lowest one. At the end of a fall
// it is the disk with the wheel.
float HeightOfNextDisk() { return First<Tower>()->GetLastDisk()->Place().Position().y; }

struct RunTest : RoundTest {
  // Returns false if the round still runs after 60 seconds. True means only that the fall is over:
  // the wheel may still turn and the reward is not yet paid. The player needs energy for the bet,
  // since a round that does not start is not running either. Autoplay is shared by the program and
  // is therefore switched off in both cases.
  bool PlayToTheWheel() {
    Play();
    Autoplay::isOn = true;
    const bool lands = RunUntil(60, [&] { return !rounds->run->IsRunning(); });
    Autoplay::isOn = false;
    return lands;
  }
  // Makes the given reward the next one by setting the level and the count of fixed rewards to 0
  // and leaving one entry in the list. Before a second win the caller has to clear `sent`, or the
  // old lobby command ends the wait immediately.
  void Win(DiskLuckReward::RewardType kind, int amount) {
    PlayerInfo::Instance().currentTowerLevel = 0;
    PlayerInfo::Instance().fixedRewardCount = 0;
    Economy::Current().fixedDiskLuckReward = {{.amount = amount, .rewardType = kind}};
    EXPECT_TRUE(PlayToTheWheel());
    EXPECT_TRUE(RunUntil(10, [&] { return rounds->Count("CORE MODE lobby") > 0; }));
  }
};

TEST_F(RunTest, ARoundEndsOnTheWheelAndIsPaidWithTheBet) {
  PlayerInfo& player = PlayerInfo::Instance();
  ChooseBet(3);
  // Coins met on the way would change the cash compared below. The reset applies the empty list to
  // the tower.
  Disks().chunkGenerator->collectiblePrefabs.clear();
  rounds->run->Reset();
  const int cash = player.cashResource.amount, energy = player.energyResource.amount;
  Win(DiskLuckReward::RewardType::CASH, 200);
  // The reward is multiplied by the bet, 200 * 3 = 600, and the bet itself has cost 3 energy.
  EXPECT_EQ(player.cashResource.amount, cash + 600);
  EXPECT_EQ(player.energyResource.amount, energy - 3);
  EXPECT_EQ(rounds->Count("UI COLLECT_COUNTER 600"), 1);
  EXPECT_EQ(player.fixedRewardCount, 1);
  // The ball waits on a new start disk at the top.
  Run(0.5);
  EXPECT_NEAR(HeightOfNextDisk(), 15, 0.01f);
  EXPECT_GT(Height(), 15);
  EXPECT_FALSE(rounds->run->IsRunning());
  rounds->sent.clear();
  EXPECT_TRUE(PlayToTheWheel());
}

TEST_F(RunTest, TheWheelStopsWithTheRewardUnderTheBall) {
  using Kind = DiskLuckReward::RewardType;
  for (const Kind kind : {Kind::ATTACK, Kind::ENERGY, Kind::CASH, Kind::TOKEN, Kind::SHIELD, Kind::STEAL}) {
    rounds->sent.clear();
    PlayerInfo::Instance().fixedRewardCount = 0;
    Economy::Current().fixedDiskLuckReward = {{.amount = 1, .rewardType = kind}};
    ASSERT_TRUE(PlayToTheWheel());
    // Fetched anew in each pass, because each round ends on the wheel of its own tower.
    const Ref<FinalDiskLuck> wheel = Disks().GetLastDisk()->FindBelow<FinalDiskLuck>();
    // SYMBOL is not among the tested kinds, so a callback that is never called shows up as a
    // difference below.
    Kind told = Kind::SYMBOL;
    // The old callback is copied into `pay` before the assignment replaces it. It has to be
    // called, because it pays the reward and so brings the round back to the lobby.
    wheel->OnStop = [&told, pay = wheel->OnStop](const DiskLuckReward& reward, Kind slot) {
      told = slot;
      pay(reward, slot);
    };
    ASSERT_TRUE(RunUntil(5, [&] { return wheel->IsStopped(); }));
    // Finds the segment by geometry, independently of what the wheel reports: the parent of the
    // collider below the ball is one of the wheel's items, and its index also selects the item's
    // data.
    const Hit below = CastRay(Ball().Place().Position(), -Vec3::Up, 30, Layer::Platform);
    ASSERT_TRUE(below);
    const auto slot = std::ranges::find(wheel->diskItems, Ref<GameObject>(below.collider->Place().Parent()->Object()));
    const Kind shown =
        wheel->diskLuckItemDataList[static_cast<std::size_t>(slot - wheel->diskItems.begin())].rewardType;
    // A steal has no segment of its own; the wheel stops at an attack.
    EXPECT_EQ(shown, kind == Kind::STEAL ? Kind::ATTACK : kind) << static_cast<int>(kind);
    ASSERT_TRUE(RunUntil(10, [&] { return rounds->Count("CORE MODE lobby") > 0; }));
    EXPECT_EQ(told, shown);
    Run(0.2);
  }
}

TEST_F(RunTest, OnlyAnUnlockedEventRebuildsTheTower) {
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  ASSERT_TRUE(PlayToTheWheel());
  // 1e7 seconds are about 116 days, long enough for the event to be over.
  event.eventStartedDateTime = Date::UtcNow().AddSeconds(-1e7);
  const int theme = event.currentEventIndex;
  // Reading the remaining time has a side effect: it moves an expired event on to another theme.
  // The round on the wheel must still reach the lobby after that.
  event.GetRemainingTime();  // called all the time by the event's button
  EXPECT_NE(event.currentEventIndex, theme);
  EXPECT_TRUE(RunUntil(20, [&] { return rounds->Count("CORE MODE lobby") > 0; }));
  const Ref<GameObject> disk = Disks().GetLastDisk();
  event.Unlock();
  Run(0.1);
  // The reference becomes false when its object is destroyed, which shows that unlocking has
  // replaced the tower.
  EXPECT_FALSE(disk);
}

TEST_F(RunTest, AWheelRemovedWithItsTowerPaysImmediately) {
  PlayerInfo& player = PlayerInfo::Instance();
  player.currentTowerLevel = player.fixedRewardCount = 0;
  Economy::Current().fixedDiskLuckReward = {{.amount = 7, .rewardType = DiskLuckReward::RewardType::ENERGY}};
  ASSERT_TRUE(PlayToTheWheel());
  // The fall has ended but its reward is still open, so the tower is replaced at the moment when a
  // payment could get lost or happen twice.
  EXPECT_TRUE(rounds->run->IsFinishing());
  // Read after the round has taken its energy, so the difference below is the reward alone.
  const int energy = player.energyResource.amount;
  player.OnTowerInfoChanged.Raise();
  Run(5);
  EXPECT_EQ(player.energyResource.amount, energy + 7);
  EXPECT_EQ(rounds->Count("CORE MODE lobby"), 1);
  EXPECT_FALSE(rounds->run->IsFinishing());
  EXPECT_TRUE(PlayToTheWheel());
}

TEST_F(RunTest, TheRewardOfADestroyedRunWaitsForTheNextStart) {
  const PlayerInfo& player = PlayerInfo::Instance();
  ASSERT_TRUE(PlayToTheWheel());
  const int paid = player.successfulPlayCount;
  rounds->run->Object().Destroy();  // the ball and the wheel still exist
  Run(6);
  EXPECT_EQ(player.successfulPlayCount, paid);
  // Without a run to receive it, the reward is not counted as paid but stays stored as an owed
  // round of the wheel.
  EXPECT_EQ(OwedRound::Load().from, "luck");
  OwedRound::Settle();
}

TEST_F(RunTest, ARepeatedFallPaysOnlyForNewCoins) {
  const PlayerInfo& player = PlayerInfo::Instance();
  Play();
  const int cash = player.cashResource.amount;
  // Gives any item of the scene the wanted kind and hands it to the ball's callback directly, so
  // no real collision is needed.
  const auto collect = [](CollectibleItem::CollectibleType kind) {
    const Ref<CollectibleItem> item = First<CollectibleItem>();
    item->collectibleType = kind;
    Ball().onCollectible(*item);
  };
  collect(CollectibleItem::CollectibleType::COIN);
  EXPECT_EQ(player.cashResource.amount, cash + 5);
  // Play() has stored the running fall; loading it here starts the same fall again after 5 cash
  // have been paid. The next item then brings the total to 15, so 10 are added.
  rounds->run->PlayFall(OwedRound::Load());
  collect(CollectibleItem::CollectibleType::COINS);
  EXPECT_EQ(player.cashResource.amount, cash + 15);
}

TEST_F(RunTest, EverySegmentOfTheSkillDiskEndsTheRound) {
  // A copy, so the change does not reach the settings shared with other tests. The reset below
  // builds the tower with it.
  ChunkSetting setting = ChunkSetting::Instance();
  setting.IsFinishDiskLuck = false;
  First<Tower>()->chunkGenerator->chunkSetting = &setting;
  rounds->run->Reset();
  for (int round = 0; round < 12; ++round) {
    // Old commands stay in `sent`, so without this the wait for the lobby would end before the new
    // round is paid.
    rounds->sent.clear();
    ASSERT_TRUE(PlayToTheWheel());
    ASSERT_TRUE(RunUntil(5, [&] { return rounds->Count("CORE MODE lobby") > 0; }));
  }
  EXPECT_EQ(PlayerInfo::Instance().fixedRewardCount, 12);
}

TEST_F(RunTest, ABallThatFallsIntoTheNextChunkRestsOnItsStartDisk) {
  using Kind = DiskLuckReward::RewardType;
  ChunkSetting setting = ChunkSetting::Instance();
  // The ball then does not return to a new tower at the top but falls on into the next chunk.
  setting.IsEndChunkStay = false;
  First<Tower>()->chunkGenerator->chunkSetting = &setting;
  rounds->run->Reset();
  // The kinds return to the lobby in different ways. An attack, for example, first asks for the
  // raid mode, which Rounds answers half a second later.
  for (const Kind kind : {Kind::CASH, Kind::SYMBOL, Kind::ATTACK}) {
    rounds->sent.clear();
    Win(kind, 1);
    EXPECT_FALSE(rounds->run->IsRunning());
    Run(1);
    EXPECT_EQ(Disks().GetLastDisk()->Get<Disk>()->diskType, Disk::DiskType::Start);
    // A ball that had missed the start disk would be below it by now.
    EXPECT_GT(Height(), HeightOfNextDisk());
  }
}

TEST_F(RunTest, ABallWaitingFurtherDownIsMovedToANewTower) {
  ChunkSetting setting = ChunkSetting::Instance();
  setting.IsEndChunkStay = false;
  First<Tower>()->chunkGenerator->chunkSetting = &setting;
  rounds->run->Reset();
  Win(DiskLuckReward::RewardType::CASH, 1);
  // A new tower has its start disk at a height of 15, so a ball left down here would be far below
  // it.
  ASSERT_LT(Height(), 0);
  rounds->run->Pause(true);  // as when a raid is shown
  PlayerInfo::Instance().OnTowerInfoChanged.Raise();
  Run(0.5);
  // Replacing the tower must not release the ball during the pause. It may move again only after
  // Pause(false).
  EXPECT_TRUE(Ball().Get<Body>()->IsKinematic());
  rounds->run->Pause(false);
  Run(1);
  EXPECT_EQ(Disks().GetLastDisk()->Get<Disk>()->diskType, Disk::DiskType::Start);
  EXPECT_GT(Height(), HeightOfNextDisk());
  EXPECT_TRUE(PlayToTheWheel());
}

TEST_F(RunTest, PayingAnOldRewardStartsNoFreeRound) {
  ChunkSetting setting = ChunkSetting::Instance();
  setting.IsEndChunkStay = false;
  First<Tower>()->chunkGenerator->chunkSetting = &setting;
  rounds->run->Reset();
  // The reward comes from an earlier round, so no ball has landed here. It must be paid and
  // reported to the lobby once, without sending the waiting ball down.
  rounds->run->PayOwed({.from = "luck", .isDrawn = true, .reward = {.amount = 5}});
  EXPECT_FALSE(rounds->run->IsRunning());
  EXPECT_EQ(rounds->Count("CORE MODE lobby"), 1);
}

TEST_F(RunTest, ShieldsWithoutRoomBecomeEnergy) {
  PlayerInfo& player = PlayerInfo::Instance();
  player.shieldResource.Add(2, true);
  const int energy = player.energyResource.amount;
  // There is room for 3 shields and 2 are taken. One of the 3 won is added and the other 2 become
  // energy, which gives -1 for the bet and +2. The counter shows these 2 instead of the one
  // shield.
  Win(DiskLuckReward::RewardType::SHIELD, 3);
  EXPECT_EQ(player.shieldResource.amount, 3);
  EXPECT_EQ(player.energyResource.amount, energy - 1 + 2);
  EXPECT_EQ(rounds->Count("UI COLLECT_COUNTER 1"), 0);
  EXPECT_EQ(rounds->Count("UI COLLECT_COUNTER 2"), 1);
}

TEST_F(RunTest, ABrokenDiskChangesItsPiecesMaterialButNotItsSplats) {
  GameObject& disk = *Disks().GetLastDisk();
  disk.AddChild("Flag").Add<Renderer>();
  Run(1);
  std::vector<std::pair<Ref<Renderer>, bool>> looks;
  for (const Ref<Renderer>& look : disk.FindAllBelow<Renderer>()) {
    // Renderers directly below the disk are its pieces, while splats lie deeper. This is noted
    // before the disk breaks, so the check does not depend on what breaking does to the hierarchy.
    looks.emplace_back(look, look->Place().Parent() == Ref<Transform>(disk.Place()));
  }
  // Breaks the start disk immediately; no frame runs before the check.
  Play();
  for (const auto& [look, isPiece] : looks) {
    EXPECT_EQ(look->SharedMaterial() == rounds->run->brokenMat, isPiece) << look->Object().Name();
  }
}

TEST_F(RunTest, TheBallAlwaysWearsOneSkin) {
  for (const int id : {99, 0}) {  // 99 does not exist
    rounds->run->SetBetterSkin(id);
    Run(0.1);
    // An unknown skin must not leave the ball bare, and a known one must replace the old skin
    // instead of joining it.
    EXPECT_EQ(Ball().GetSkinRoot().Children().size(), 1u) << id;
  }
}

TEST_F(RunTest, ALostRoundIsRepeatedOnTheSameDisks) {
  Run(1);
  Play();
  Run(0.3);
  const std::size_t count = Disks().chunkGenerator->Chunks().front().size();
  // RunUntil calls this before each frame, so it marks each disk that becomes the next one until
  // the ball has died.
  const auto kill = [&] {  // makes the next disk deadly
    for (const Ref<MeshCollider>& surface : Disks().GetLastDisk()->FindAllBelow<MeshCollider>()) {
      surface->Object().SetTag(tags::Fail);
    }
    return rounds->Count("SOUND PLAY_SFX DEATH") > 0;
  };
  EXPECT_EQ(OwedRound::Load().from, "fall");
  ASSERT_TRUE(RunUntil(20, kill));
  EXPECT_EQ(OwedRound::Load().from, "") << "the end of the program must not bring a lost round back";
  EXPECT_TRUE(Ball().Get<Body>()->IsKinematic());
  const Ref<Collider> beside = Disks().GetLastDisk()->FindBelow<MeshCollider>();
  // A second deadly piece below the ball must not kill it again.
  Ball().onHitDisk({*beside, beside, {}, {}}, 0, 0, Color::Black);
  // The count is still 1, so a dead ball ignores further hits.
  EXPECT_EQ(rounds->Count("SOUND PLAY_SFX DEATH"), 1);
  // The fade back means that the repeated round is visible, so its disks can be examined.
  ASSERT_TRUE(RunUntil(5, [&] { return rounds->Count("UI FADE false") > 0; }));
  const ChunkGenerator::Chunk& chunk = Disks().chunkGenerator->Chunks().front();
  // The chunk is as long as before and each of its disks exists unbroken, although the ball had
  // already broken some.
  EXPECT_EQ(chunk.size(), count);
  for (const ChunkData& data : chunk) EXPECT_TRUE(data.disk && !data.IsDestroyed);
  EXPECT_EQ(Disks().GetLastDisk()->Get<Disk>()->diskType, Disk::DiskType::Start);
  EXPECT_FALSE(Ball().Get<Body>()->IsKinematic());
  EXPECT_TRUE(PlayToTheWheel());
}

TEST_F(RunTest, ASwipeTurnsTheTowerEquallyFarInLongFrames) {
  using Touch = engine::Input::Touch;
  const auto report = [](Touch touch, float x) {
    engine::Input::Report(touch, {x * Device::ScreenSize().x, 0.6f * Device::ScreenSize().y});
  };
  const auto ahead = [] { return Disks().Place().LocalRotation() * Vec3::Forward; };
  std::vector<float> turns;
  // Both passes move the finger from 0.3 to 0.42 of the width in six frames' time, once in six
  // steps of one frame and once in two steps of three frames.
  for (const int frames : {1, 3}) {
    Run(1);
    const Vec3 before = ahead();
    report(Touch::Press, 0.3f);
    Loop::RunFrame(frame);
    for (int passed = frames; passed <= 6; passed += frames) {
      report(Touch::Move, 0.3f + 0.02f * static_cast<float>(passed));
      Loop::RunFrame(frame * frames);
    }
    report(Touch::Release, 0.44f);
    Run(2);  // continues to glide
    // The dot product is the cosine of the angle turned since `before`, so the two passes can be
    // compared although they start from different rotations.
    turns.push_back(Dot(before, ahead()));
  }
  EXPECT_NEAR(turns[0], turns[1], 0.03f);
}

TEST_F(RunTest, ASwipeOfTheLastRoundDoesNotTurnTheNextTower) {
  using Touch = engine::Input::Touch;
  const auto turn = [] { return Disks().Place().LocalRotation() * Vec3::Forward; };
  Run(1);
  float way = 0.3f;
  // Positions are 0.3, 0.4, 0.5 and 0.6 of the width, one per frame, so the finger is still fast
  // when it is released.
  for (const Touch touch : {Touch::Press, Touch::Move, Touch::Move, Touch::Release}) {
    engine::Input::Report(touch, {way * Device::ScreenSize().x, 0.6f * Device::ScreenSize().y});
    way += 0.1f;
    Loop::RunFrame(frame);
  }
  const Vec3 released = turn();
  Loop::RunFrame(frame);
  const Vec3 held = turn();
  EXPECT_GT((held - released).Length(), 0.01f);  // continues to glide
  rounds->run->Pause(true);
  Run(0.5);
  rounds->run->Pause(false);
  Run(0.5);
  // The pause has to end the glide itself. If it only delayed it, the tower would turn on during
  // the last half second.
  EXPECT_LT((turn() - held).Length(), 0.001f);

  // A thumb that rests on the tower turns the next tower from its place, while the other thumb starts the round. The
  // same if only dragging is disabled.
  const auto report = [](Touch touch, float x) {
    engine::Input::Report(touch, {x * Device::ScreenSize().x, 0.6f * Device::ScreenSize().y});
    Loop::RunFrame(frame);
  };
  const auto pause = [&](bool val) { rounds->run->Pause(val); };
  const auto switchOff = [&](bool val) { rounds->run->inputControl->IsInputEnabled = !val; };
  // Each pass disables input in another way: by pausing the run or by the switch of the input
  // control.
  for (const std::function<void(bool)>& ignore : {std::function<void(bool)>(pause), {switchOff}}) {
    const Vec3 before = turn();
    report(Touch::Press, 0.3f);
    ignore(true);
    report(Touch::Move, 0.5f);
    ignore(false);
    // The finger moved from 0.3 to 0.5 while input was ignored. This frame would show a jump if
    // that way were made up for afterwards.
    Loop::RunFrame(frame);
    EXPECT_LT((turn() - before).Length(), 0.001f);
    report(Touch::Move, 0.6f);
    // The finger was never lifted, so its next move has to turn the tower without a new press.
    EXPECT_GT((turn() - before).Length(), 0.01f);
    report(Touch::Release, 0.6f);
    // Lets the glide end, or it would disturb the next pass.
    Run(2);
  }
}

TEST_F(RunTest, AutomaticPlayContinuesWhileThereAreTokens) {
  PlayerInfo& player = PlayerInfo::Instance();
  player.tokenResource.Add(2, true);
  // Eight equal entries, more than the two rounds need.
  Economy::Current().fixedDiskLuckReward = {8, {.amount = 1, .rewardType = DiskLuckReward::RewardType::SHIELD}};
  player.fixedRewardCount = 0;
  player.currentTowerLevel = 0;
  rounds->run->ToggleAutoPlay(true);
  EXPECT_TRUE(Ball().GetAutoPlay());
  // The first round takes its token immediately, and the second takes the other one without
  // another command.
  EXPECT_EQ(player.tokenResource.amount, 1);
  ASSERT_TRUE(RunUntil(60, [&] { return player.playCount == 2; }));
  EXPECT_EQ(player.tokenResource.amount, 0);
  ASSERT_TRUE(RunUntil(60, [&] { return rounds->Count("CORE MODE lobby") == 2; }));
  // Time in which a third round could start. Without tokens none does, and automatic play has
  // switched itself off.
  Run(3);
  EXPECT_EQ(player.playCount, 2);
  EXPECT_FALSE(rounds->run->IsRunning());
  EXPECT_FALSE(Ball().GetAutoPlay());
}

TEST_F(RunTest, WithoutItsGlowTheBallHasItsOwnColours) {
  Run(0.1);
  const Color own = Ball().GetSplashColor();
  Ball().SetFeverColor();
  ASSERT_NE(Ball().GetSplashColor(), own);
  // Restores the colours although GlowOn() was not called: the fever colour alone must be undone
  // too.
  Ball().GlowOff();
  EXPECT_EQ(Ball().GetSplashColor(), own);
  Ball().GlowOn();
  ASSERT_NE(Ball().GetSplashColor(), own);
  Ball().GlowOff();
  EXPECT_EQ(Ball().GetSplashColor(), own);
  // The material changes while nothing glows. GlowOff() then has to keep the new colour and not
  // bring back one remembered from an earlier glow.
  Ball().playerCurrentMat->SetColor("_MidColor", Color::Black);
  Ball().GlowOff();
  EXPECT_EQ(Ball().GetSplashColor(), Color::Black);
}

TEST_F(RunTest, ABallKeepsItsScaleAfterItsDeath) {
  Ball().Place().SetScale(2);
  // Without a death the reset must change nothing. Two deaths in a row must not make the ball take
  // its shrunken size for its own.
  for (int deaths = 0; deaths < 3; ++deaths) {
    for (int i = 0; i < deaths; ++i) Ball().OnDeath();
    EXPECT_EQ(Ball().Place().Scale().y < 2, deaths > 0);
    Ball().ResetPosition();
    EXPECT_EQ(Ball().Place().Scale(), (Vec3{2, 2, 2}));
  }
}

TEST_F(RunTest, TheBallBurnsInEachFeverButNotWhenDead) {
  const auto burns = [&] { return Ball().psBurn->IsAlive() && Ball().psBurn1->IsAlive(); };
  // The second pass shows that the flames light again after a death has switched them off.
  for (int i = 0; i < 2; ++i) {
    Ball().SetFever(true);  // two disks in a row
    Run(frame);             // a landing ends each fever
    EXPECT_TRUE(burns());
    EXPECT_FALSE(Ball().psGlow->Object().IsActive());
    Ball().GlowOn();  // three
    Run(frame);
    EXPECT_TRUE(burns() && Ball().psGlow->IsAlive());
    Ball().GlowOff();
    Ball().SetFever(true);
    Ball().OnDeath();
    EXPECT_FALSE(Ball().psBurn->Object().IsActive());
  }
}

TEST_F(RunTest, ADeadBallLiesStillAlsoAcrossTwoPieces) {
  Run(0.5);
  const Vec3 place = Ball().Place().Position();
  for (const float aside : {-1.0f, 1.0f}) {
    // The spheres have a radius of 1 and centres 2 apart, so they touch exactly below the ball,
    // which drops between them from 5 units higher and meets both.
    GameObject& piece = Scenes::Active().AddObject("Piece", {.position = {place.x + aside, 40, place.z}});
    piece.SetTag(tags::Fail);
    piece.Add<engine::SphereCollider>().SetRadius(1);
  }
  Ball().Place().SetPosition({place.x, 45, place.z});
  ASSERT_TRUE(RunUntil(2, [] { return Ball().rigidBody->IsKinematic(); }));
  Run(0.1);
  const Vec3 before = Ball().anim->Place().Rotation() * Vec3::Forward;
  Run(0.3);
  // Compared exactly, since any turning after the death would be a movement of the dead ball.
  EXPECT_EQ(Ball().anim->Place().Rotation() * Vec3::Forward, before);
}

TEST_F(RunTest, InALongFrameAGlowingBallBreaksItsLandingDisk) {
  Run(1);
  Play();
  const ChunkGenerator::Chunk& chunk = Disks().chunkGenerator->Chunks().front();
  // The ball falls through the second disk without landing, so it nears the third one, chunk[2],
  // at a higher speed.
  for (const Ref<MeshCollider>& surface : chunk[1].disk->FindAllBelow<MeshCollider>()) surface->SetEnabled(false);
  ASSERT_TRUE(RunUntil(5, [&] { return Height() < HeightOfNextDisk() + 2; }));
  Ball().GlowOn();
  // One step of a third of a second, about 20 normal frames, covers the landing. The glowing ball
  // must still break chunk[2] and have chunk[3] as its next disk.
  Loop::RunFrame(0.33);
  EXPECT_TRUE(chunk[2].IsDestroyed);
  EXPECT_EQ(Disks().GetLastDisk(), chunk[3].disk);
}

}  // namespace
}  // namespace game
